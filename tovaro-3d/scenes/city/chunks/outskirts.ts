/** Where the map ends, its sea, its rivers and its meadows go on to the horizon. */

import { BufferAttribute, BufferGeometry, Mesh } from 'three';
import { GK } from '../../../art/env/ground-kinds.ts';
import { groundTint, PLAIN } from '../../../art/env/ground-tiles.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { linearRgb } from '../../../core/outside.ts';
import type { CityModel } from '../../../model/types.ts';
import type { CityContext } from '../context.ts';
import { createMapMaterial, dim } from '../overview/plane.ts';
import { groundColor, groundHeight, LITE_OFF } from '../settings.ts';
import { rawTile } from '../tiles.ts';

/** Farther than any camera sees. */
const FAR = 500;
/** The shades of the ground along the edge are carried on in strips of this many tiles. */
const STRIP = 4;
/** Water reaches so far under the banks beside it. */
const UNDER = 0.5;

/** A stretch of sea, river or meadow outside the map. */
interface Sheet {
  ground: 's' | 'w' | 'g';
  x0: number;
  z0: number;
  x1: number;
  z1: number;
}

/** What goes on beside a tile at the map's edge: whatever is built or grows there ends with the map. */
function groundBeside(city: CityModel, x: number, y: number): Sheet['ground'] | null {
  const tile = rawTile(city, x, y);
  if (tile === ' ') return null;
  return tile === 's' || tile === 'r' ? 's' : tile === 'w' ? 'w' : 'g';
}

/** The stretches outside the map, each beside its like at the edge; nothing beside what has not arrived. */
export function sheetsAround(city: CityModel): Sheet[] {
  const { width, height } = city;
  const out: Sheet[] = [];
  const along = (
    length: number,
    groundAt: (at: number) => Sheet['ground'] | null,
    rect: (from: number, to: number) => Omit<Sheet, 'ground'>,
  ): void => {
    for (let from = 0; from < length; from++) {
      const ground = groundAt(from);
      if (!ground) continue;
      let to = from + 1;
      while (to < length && to % STRIP !== 0 && groundAt(to) === ground) to++;
      const under = (at: number) => {
        const beside = at >= 0 && at < length ? groundAt(at) : null;
        return beside && groundHeight(beside) > groundHeight(ground) ? UNDER : 0;
      };
      out.push({ ground, ...rect(from - under(from - 1), to + under(to)) });
      from = to - 1;
    }
  };
  for (const [edge, x0, x1] of [
    [0, -FAR, 0],
    [width - 1, width, width + FAR],
  ] as const) {
    along(
      height,
      (y) => groundBeside(city, edge, y),
      (z0, z1) => ({ x0, z0, x1, z1 }),
    );
    const [north, south] = [groundBeside(city, edge, 0), groundBeside(city, edge, height - 1)];
    if (north) out.push({ ground: north, x0, z0: -FAR, x1, z1: 0 });
    if (south) out.push({ ground: south, x0, z0: height, x1, z1: height + FAR });
  }
  for (const [edge, z0, z1] of [
    [0, -FAR, 0],
    [height - 1, height, height + FAR],
  ] as const)
    along(
      width,
      (x) => groundBeside(city, x, edge),
      (x0, x1) => ({ x0, z0, x1, z1 }),
    );
  return out;
}

interface Outskirts {
  update(): void;
  dispose(): void;
}

export function createOutskirts(ctx: CityContext): Outskirts {
  const { ground } = ctx.layers.env;
  const near = new Mesh(new BufferGeometry(), ground.material);
  const map = createMapMaterial(true);
  const far = new Mesh(new BufferGeometry(), map);
  let seen: CityModel | null = null;
  let drawn = '';
  for (const mesh of [near, far]) {
    mesh.name = 'outskirts';
    mesh.frustumCulled = false;
  }

  function fill(
    mesh: Mesh,
    sheets: readonly Sheet[],
    colourOf: (ground: string) => number,
    tint: (x: number, z: number) => ArrayLike<number>,
  ) {
    const [position, color, kind, index]: [number[], number[], number[], number[]] = [[], [], [], []];
    const { width, height } = ctx.data.city;
    for (const [i, { ground, x0, z0, x1, z1 }] of sheets.entries()) {
      const level = groundHeight(ground);
      const base = linearRgb(colourOf(ground));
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
        kind.push(ground === 'g' ? GK.grass : GK.water);
      }
      index.push(...[0, 1, 2, 2, 1, 3].map((corner) => 4 * i + corner));
    }
    const geometry = new BufferGeometry().setIndex(index);
    const count = position.length / 3;
    for (const [name, values, size] of [
      ['position', position, 3],
      ['normal', Array.from({ length: count }, () => [0, 1, 0]).flat(), 3],
      ['color', color, 4],
      ['aKind', kind, 1],
    ] as const)
      geometry.setAttribute(name, new BufferAttribute(Float32Array.from(values), size));
    mesh.geometry.dispose();
    mesh.geometry = geometry;
    ctx.scene.add(mesh);
  }

  return {
    update() {
      // It looks as the ground on the map does: like the chunks, or like the plane of the whole city.
      const isFar = ctx.overview && ctx.cam.dist > LITE_OFF;
      near.visible = !isFar && drawn !== '';
      far.visible = isFar && drawn !== '';
      dim(map, ctx.layers.sky.night);
      const { city } = ctx.data;
      if (city === seen) return;
      seen = city;
      const sheets = sheetsAround(city);
      const now = JSON.stringify(sheets);
      if (now === drawn) return;
      drawn = now;
      const colourOf = (ground: string) => groundColor(ctx.palette, ground);
      const nearOf = (ground: string) => (ground === 'g' ? PLAIN[GK.grass]! : colourOf(ground));
      fill(near, sheets, ctx.low ? nearOf : () => 0xffffff, groundTint(ctx.low));
      fill(far, sheets, colourOf, () => [1, 1, 1]);
    },
    dispose() {
      for (const mesh of [near, far]) disposeTree(mesh);
      map.dispose();
    },
  };
}
