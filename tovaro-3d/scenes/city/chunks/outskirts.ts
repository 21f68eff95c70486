/** Farther out than chunks are built, the land around the map goes on in wide sheets. */

import { BufferAttribute, BufferGeometry, Mesh, type MeshBasicMaterial, Vector3 } from 'three';
import { openGround } from '../../../art/env/ground-tiles.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { hook, inject } from '../../../core/material.ts';
import { lerp } from '../../../core/motion.ts';
import { linearRgb } from '../../../core/outside.ts';
import { edgeBeside, tileBeyond } from '../../../model/surroundings.ts';
import type { CityModel, TileBounds } from '../../../model/types.ts';
import type { CityContext } from '../context.ts';
import { createMapMaterial, dim, isPlaneSeen, REBUILD_MS, UNKNOWN } from '../overview/plane.ts';
import { groundColor, LITE_OFF } from '../settings.ts';

/** Farther than any camera sees that does not look at the whole city. */
const FAR = 400;
/** Fog is reckoned at corners: sheets have one at least every so many tiles. */
const CELL = 48;
/**
 * How far out the land around the whole city is lost in the haze, as a share of the map's longer side: no picture that
 * holds the whole map reaches so far.
 */
const REACH = 1.7;
/** Just below the ground of whatever is built there. */
const LEVEL = -0.4;
/** Below the deepest quarry, and above the bare country that lies under everything. */
const DEEP = -2.5;

/** A stretch of land outside the map. */
interface Sheet {
  ground: string;
  x0: number;
  z0: number;
  x1: number;
  z1: number;
}

/** How the ground is drawn: its pattern, and its colour as linear light. */
interface Look {
  kind: number;
  light: readonly number[];
}

/** The stretches up to `far` tiles outside the map, each beside its like at the edge. */
export function sheetsAround(city: CityModel, far: number): Sheet[] {
  const { width, height } = city;
  const out: Sheet[] = [];
  const add = (ground: string, rect: Omit<Sheet, 'ground'>) => out.push({ ground, ...rect });
  /** Bands of wood and meadow would run to the horizon: a side goes on as that of which it has more. */
  const openBeyond = (side: TileBounds) => {
    const edge = edgeBeside(city, side);
    const land = edge.split('F').length > edge.split(/[gP]/).length ? 'F' : 'g';
    return (x: number, y: number) => tileBeyond(city, x, y).replace(/[gPF]/, land);
  };
  const along = (length: number, tileAt: (i: number) => string, rect: (from: number, to: number) => void) => {
    for (let from = 0, to = 1; from < length; from = to++) {
      while (to < length && tileAt(to) === tileAt(from)) to++;
      rect(from, to);
    }
  };
  for (const [x, x0, x1] of [
    [-1, -far, 0],
    [width, width, width + far],
  ] as const) {
    const openAt = openBeyond({ x0: x, y0: 0, x1: x, y1: height - 1 });
    const tileAt = (y: number) => openAt(x, y);
    along(height, tileAt, (z0, z1) => add(tileAt(z0), { x0, z0, x1, z1 }));
    add(tileAt(-1), { x0, z0: -far, x1, z1: 0 });
    add(tileAt(height), { x0, z0: height, x1, z1: height + far });
  }
  for (const [y, z0, z1] of [
    [-1, -far, 0],
    [height, height, height + far],
  ] as const) {
    const openAt = openBeyond({ x0: 0, y0: y, x1: width - 1, y1: y });
    const tileAt = (x: number) => openAt(x, y);
    along(width, tileAt, (x0, x1) => add(tileAt(x0), { x0, z0, x1, z1 }));
  }
  return out;
}

/** Sheets of unlike length that only touch would let single pixels of what is below them through. */
const LAP = 0.03;

/** Narrower than a cell, laps and all. */
const STRIP = CELL - 8;

/** The water on the map: its rows, cut into strips so that those below each other are alike and become one. */
function waterOn({ grid }: CityModel): Sheet[] {
  const out: Sheet[] = [];
  /** The last sheet that begins at each column. */
  const open: Sheet[] = [];
  for (const [y, row] of grid.entries())
    for (const { 0: run, index } of row.matchAll(/([srw])\1*/g)) {
      const [ground, end] = [run[0]!, index + run.length];
      for (let x0 = index, x1 = 0; x0 < end; x0 = x1) {
        x1 = Math.min(end, x0 - (x0 % STRIP) + STRIP);
        const above = open[x0];
        if (above?.z1 === y && above.x1 === x1 && above.ground === ground) above.z1++;
        else out.push((open[x0] = { ground, x0, z0: y, x1, z1: y + 1 }));
      }
    }
  return out.map(({ ground, x0, z0, x1, z1 }) => ({ ground, x0: x0 - LAP, z0: z0 - LAP, x1: x1 + LAP, z1: z1 + LAP }));
}

/** Lets what lies below shine through, the more the farther out; `map` holds the map's size and the reach. */
function hazy(material: MeshBasicMaterial, map: { value: Vector3 }): MeshBasicMaterial {
  material.transparent = true;
  material.depthWrite = false;
  return hook(material, 'lost in the haze', (shader) => {
    shader.uniforms.uMap = map;
    shader.vertexShader = inject(shader.vertexShader, '#include <common>', 'varying vec2 vLand;');
    shader.vertexShader = inject(shader.vertexShader, '#include <begin_vertex>', 'vLand = position.xz;');
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <common>',
      'uniform vec3 uMap;\nvarying vec2 vLand;',
    );
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <color_fragment>',
      'diffuseColor.a *= 1.0 - smoothstep(0.65 * uMap.z, uMap.z, length(max(max(-vLand, vLand - uMap.xy), 0.0)));',
    );
  });
}

interface Outskirts {
  update(): void;
  dispose(): void;
}

export function createOutskirts(ctx: CityContext): Outskirts {
  const map = { value: new Vector3() };
  const material = hazy(createMapMaterial(true), map);
  /** The land under the chunks around the map: one sees it until they stand, and where they end. */
  const near = new Mesh(new BufferGeometry(), ctx.layers.env.ground.material);
  /** The land around the picture of the whole city. */
  const far = new Mesh(new BufferGeometry(), material);
  /** Seen from above, what has not arrived looks like a meadow, not like a hole with straight edges. */
  const under = new Mesh(new BufferGeometry(), near.material);
  /** The map's water beyond the chunks: theirs has the light of the hour, which the picture of the whole city lacks. */
  const water = new Mesh(new BufferGeometry(), near.material);
  let seen: CityModel['grid'] | null = null;
  /** All that the land outside follows from, and what each mesh was made by. */
  let edge = '';
  const made = new Map<Mesh, unknown>();
  let waterAt = Number.NEGATIVE_INFINITY;
  for (const mesh of [near, far, under, water]) {
    mesh.name = 'outskirts';
    mesh.frustumCulled = false;
    mesh.position.y = mesh === under ? DEEP : LEVEL;
  }

  function fill(mesh: Mesh, sheets: readonly Sheet[], lookOf: (ground: string) => Look | null, cell = CELL): void {
    const [position, color, kind, index]: [number[], number[], number[], number[]] = [[], [], [], []];
    for (const { ground, x0, z0, x1, z1 } of sheets) {
      const look = lookOf(ground);
      if (!look) continue;
      const [columns, rows] = [Math.ceil((x1 - x0) / cell), Math.ceil((z1 - z0) / cell)];
      const first = position.length / 3;
      for (let row = 0; row <= rows; row++)
        for (let column = 0; column <= columns; column++) {
          position.push(lerp(x0, x1, column / columns), 0, lerp(z0, z1, row / rows));
          color.push(...look.light, 1);
          kind.push(look.kind);
          if (row === rows || column === columns) continue;
          const at = first + row * (columns + 1) + column;
          const below = at + columns + 1;
          index.push(at, below, at + 1, at + 1, below, below + 1);
        }
    }
    const geometry = new BufferGeometry().setIndex(index);
    for (const [name, values, size] of [
      ['position', position, 3],
      ['normal', position.map((_, i) => (i % 3 === 1 ? 1 : 0)), 3],
      ['color', color, 4],
      ['aKind', kind, 1],
    ] as const)
      geometry.setAttribute(name, new BufferAttribute(Float32Array.from(values), size));
    mesh.geometry.dispose();
    mesh.geometry = geometry;
    ctx.scene.add(mesh);
  }

  /** As the chunks' ground looks; nothing beside what has not arrived. */
  function groundOf(tile: string): Look | null {
    if (tile === ' ') return null;
    const [kind, colour] = openGround(tile, ctx.low);
    return { kind, light: linearRgb(colour >= 0 ? colour : groundColor(ctx.palette, tile)) };
  }

  /** As it looks on the map. */
  const mapOf = (tile: string): Look => ({
    kind: 0,
    light: tile === ' ' ? UNKNOWN.map((light) => light / 255) : linearRgb(groundColor(ctx.palette, tile)),
  });

  function make(mesh: Mesh): void {
    const { city } = ctx.data;
    const { width, height } = city;
    const reach = REACH * Math.max(width, height);
    map.value.set(width, height, reach);
    if (mesh === far) fill(far, sheetsAround(city, reach), mapOf, reach);
    else if (mesh === water) fill(water, waterOn(city), groundOf);
    else if (mesh === near) fill(near, sheetsAround(city, FAR), groundOf);
    else fill(under, [{ ground: 'g', x0: -FAR, z0: -FAR, x1: width + FAR, z1: height + FAR }], groundOf);
  }

  return {
    update() {
      const isFar = ctx.overview && ctx.cam.dist > LITE_OFF;
      near.visible = !isFar;
      far.visible = isFar;
      under.visible = ctx.overview && !isPlaneSeen(ctx);
      water.visible = ctx.overview && !isFar;
      dim(material, ctx.layers.sky.night);
      const { city } = ctx.data;
      const { width, height, grid } = city;
      if (grid !== seen) {
        seen = grid;
        // Most of what arrives lies far from the edge.
        edge = [width, height, edgeBeside(city, { x0: -1, y0: -1, x1: width, y1: height })].join(' ');
      }
      for (const mesh of [near, far, under, water]) {
        const from = mesh === water ? grid : edge;
        if (!mesh.visible || made.get(mesh) === from) continue;
        if (mesh === water) {
          if (performance.now() - waterAt < REBUILD_MS) continue;
          waterAt = performance.now();
        }
        made.set(mesh, from);
        make(mesh);
      }
    },
    dispose() {
      for (const mesh of [near, far, under, water]) disposeTree(mesh);
      material.dispose();
    },
  };
}
