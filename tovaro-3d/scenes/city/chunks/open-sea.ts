/** Where the map ends in sea, the sea goes on to the horizon. */

import { BufferAttribute, BufferGeometry, type Material, Mesh } from 'three';
import { GK } from '../../../art/env/ground-kinds.ts';
import { groundTint } from '../../../art/env/ground-tiles.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { linearRgb } from '../../../core/outside.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import type { CityModel } from '../../../model/types.ts';
import type { CityContext } from '../context.ts';
import { createMapMaterial, dim } from '../overview/plane.ts';
import { groundColor, groundHeight, LITE_OFF } from '../settings.ts';
import { rawTile } from '../tiles.ts';

/** Farther than any camera sees. */
const FAR = 500;
/** The shades of the water along the edge are carried on in strips of this many tiles. */
const STRIP = 4;

type Rect = readonly [x0: number, z0: number, x1: number, z1: number];

/** The stretches of sea outside the map, each beside the sea at its edge; nothing beside what has not arrived. */
export function openSea(city: CityModel): Rect[] {
  const { width, height } = city;
  const wet = (x: number, y: number) => rawTile(city, x, y) === 's';
  const out: Rect[] = [];
  const along = (length: number, isWet: (at: number) => boolean, rect: (from: number, to: number) => Rect): void => {
    for (let from = 0; from < length; from++) {
      if (!isWet(from)) continue;
      let to = from + 1;
      while (to < length && to % STRIP !== 0 && isWet(to)) to++;
      out.push(rect(from, to));
      from = to - 1;
    }
  };
  for (const [edge, x0, x1] of [
    [0, -FAR, 0],
    [width - 1, width, width + FAR],
  ] as const) {
    along(
      height,
      (y) => wet(edge, y),
      (from, to) => [x0, from, x1, to],
    );
    if (wet(edge, 0)) out.push([x0, -FAR, x1, 0]);
    if (wet(edge, height - 1)) out.push([x0, height, x1, height + FAR]);
  }
  for (const [edge, z0, z1] of [
    [0, -FAR, 0],
    [height - 1, height, height + FAR],
  ] as const)
    along(
      width,
      (x) => wet(x, edge),
      (from, to) => [from, z0, to, z1],
    );
  return out;
}

interface OpenSea {
  update(): void;
  dispose(): void;
}

export function createOpenSea(ctx: CityContext): OpenSea {
  const { ground } = ctx.layers.env;
  const near = new Mesh(new BufferGeometry(), ground.material);
  const far = new Mesh<BufferGeometry, Material>(new BufferGeometry(), plainMaterial);
  const map = createMapMaterial(true);
  let seen: CityModel | null = null;
  let drawn = '';
  for (const mesh of [near, far]) {
    mesh.name = 'open sea';
    mesh.frustumCulled = false;
  }

  function fill(
    mesh: Mesh,
    sheets: readonly Rect[],
    colour: number,
    tint: (x: number, z: number) => ArrayLike<number>,
  ) {
    const level = groundHeight('s');
    const base = linearRgb(colour);
    const [position, color, index]: [number[], number[], number[]] = [[], [], []];
    const { width, height } = ctx.data.city;
    for (const [i, [x0, z0, x1, z1]] of sheets.entries()) {
      for (const [x, z] of [
        [x0, z0],
        [x0, z1],
        [x1, z0],
        [x1, z1],
      ] as const) {
        position.push(x, level, z);
        // Everywhere as it is at the nearest edge, so that no line shows there.
        const shade = tint(Math.min(width, Math.max(0, x)), Math.min(height, Math.max(0, z)));
        color.push(...base.map((light, c) => light * shade[c]!), 1);
      }
      index.push(...[0, 1, 2, 2, 1, 3].map((corner) => 4 * i + corner));
    }
    const geometry = new BufferGeometry().setIndex(index);
    const count = position.length / 3;
    for (const [name, values, size] of [
      ['position', position, 3],
      ['normal', Array.from({ length: count }, () => [0, 1, 0]).flat(), 3],
      ['color', color, 4],
      ['aKind', new Array<number>(count).fill(GK.water), 1],
    ] as const)
      geometry.setAttribute(name, new BufferAttribute(Float32Array.from(values), size));
    mesh.geometry.dispose();
    mesh.geometry = geometry;
    ctx.scene.add(mesh);
  }

  return {
    update() {
      near.visible = !ctx.overview && drawn !== '';
      far.visible = ctx.overview && drawn !== '';
      // It looks as the sea on the map does: like the chunks, or like the plane of the whole city.
      far.material = ctx.cam.dist > LITE_OFF ? map : plainMaterial;
      dim(map, ctx.layers.sky.night);
      const { city } = ctx.data;
      if (city === seen) return;
      seen = city;
      const sheets = openSea(city);
      const now = sheets.join();
      if (now === drawn) return;
      drawn = now;
      const colour = groundColor(ctx.palette, 's');
      fill(near, sheets, ctx.low ? colour : 0xffffff, groundTint(ctx.low));
      fill(far, sheets, colour, () => [1, 1, 1]);
    },
    dispose() {
      for (const mesh of [near, far]) disposeTree(mesh);
      map.dispose();
    },
  };
}
