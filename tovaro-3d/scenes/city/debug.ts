/** Page globals for whoever looks into a running city from the browser's console or a test. */

import { Box3, Raycaster, Vector2, type Vector3 } from 'three';
import { tagsOf } from '../../model/chunk-site.ts';
import { maxDist } from './camera/state.ts';
import type { CityContext } from './context.ts';

/** The functions stay on the page when the city goes; they must not keep it alive. */
let shown: CityContext | null = null;
const ray = new Raycaster();
const point = new Vector2();

const round = (v: Vector3) => v.toArray().map((n) => Math.round(n * 100) / 100);

function cameraReport(ctx: CityContext) {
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
}

/** The first point on the canvas for which `test` finds something, in steps of one `steps`-th of its sides. */
function scan<T>(steps: number, from: number, to: number, test: (ctx: CityContext) => T | null) {
  if (!shown) return null;
  const box = shown.renderer.domElement.getBoundingClientRect();
  for (let j = from; j <= to; j++)
    for (let i = 1; i < steps; i++) {
      ray.setFromCamera(point.set((2 * i) / steps - 1, 1 - (2 * j) / steps), shown.camera);
      const found = test(shown);
      if (found) return { x: box.left + (i / steps) * box.width, y: box.top + (j / steps) * box.height, ...found };
    }
  return null;
}

export function publishDebug(ctx: CityContext): void {
  shown = ctx;
  ctx.abort.signal.addEventListener('abort', () => {
    if (shown === ctx) shown = null;
  });
  Object.assign(globalThis, {
    __quilCam: () => shown && cameraReport(shown),
    __quilHarborPt: (kind: string) =>
      scan(40, 1, 39, ({ layers }) => {
        const hit = layers.harbour.pick(ray);
        return hit?.kind === kind ? { hit } : null;
      }),
    __quilWallPt: () =>
      scan(20, 2, 17, ({ chunks }) => {
        const groups = [...chunks.values()].map((chunk) => chunk.group);
        const hit = ray.intersectObjects(groups, true).find(({ object }) => object.type !== 'Sprite');
        return hit && tagsOf(hit.object).citywall ? { tile: [Math.floor(hit.point.x), Math.floor(hit.point.z)] } : null;
      }),
  });
}
