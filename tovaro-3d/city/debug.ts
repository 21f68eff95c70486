/** Page globals for whoever looks into a running city from the browser's console or a test. */

import { Box3, Raycaster, Vector2, type Vector3 } from 'three';
import { tagsOf } from '../model/chunk-site.ts';
import { maxDist } from './camera.ts';
import type { CityContext } from './context.ts';

const round = (v: Vector3) => v.toArray().map((n) => Math.round(n * 100) / 100);

/**
 * The functions read `ctx` when they are called, so each answer is about the moment of the call.
 * Both scans share the one `ray`, which `scan` aims before each `test`.
 */
export function publishDebug(ctx: CityContext): void {
  const ray = new Raycaster();
  const point = new Vector2();

  /** The first point of a grid over the canvas for which `test` finds something. */
  function scan<T>(columns: number, from: number, to: number, rows: number, test: () => T | null) {
    const box = ctx.renderer.domElement.getBoundingClientRect();
    for (let j = from; j <= to; j++)
      for (let i = 1; i < columns; i++) {
        // Grid steps become the -1 to 1 range that the raycaster expects, with y turned round
        // because rows count downwards: of 40 columns and rows, i = 10 and j = 10 give (-0.5,
        // 0.5).
        point.set((2 * i) / columns - 1, 1 - (2 * j) / rows);
        ray.setFromCamera(point, ctx.camera);
        const found = test();
        // The canvas's own offset is added, so x and y are viewport pixels as pointer events use
        // them.
        if (found) return { x: box.left + (i / columns) * box.width, y: box.top + (j / rows) * box.height, ...found };
      }
    return null;
  }

  Object.assign(globalThis, {
    __quilCam() {
      const { free: _free, ...state } = ctx.cam;
      const pet = ctx.pets.get('__me')?.group;
      const box = pet && new Box3().setFromObject(pet);
      return {
        ...state,
        cam: round(ctx.camera.position),
        target: round(ctx.target),
        pet: pet && round(pet.position),
        petBox: box ? [round(box.min), round(box.max)] : null,
        ovOn: ctx.overview,
        far: Math.round(maxDist(ctx) * 100) / 100,
      };
    },
    __quilHarborPt: (kind: string) =>
      scan(40, 1, 39, 40, () => {
        const hit = ctx.layers.harbour.pick(ray);
        return hit?.['kind'] === kind ? { hit } : null;
      }),
    __quilWallPt: () =>
      scan(20, 2, 17, 20, () => {
        const groups = [...ctx.chunks.values()].map((chunk) => chunk.group);
        // Hits come nearest first, so a wall counts only where nothing but sprites lies in front
        // of it.
        const hit = ray.intersectObjects(groups, true).find(({ object }) => object.type !== 'Sprite');
        return hit && tagsOf(hit.object).citywall ? { tile: [Math.floor(hit.point.x), Math.floor(hit.point.z)] } : null;
      }),
  });
}
