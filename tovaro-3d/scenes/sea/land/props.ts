/** Trees, rocks and reefs all over the chart: all of a kind are drawn at once. */

import { type BufferGeometry, Object3D } from 'three';
import { trees } from '../../../art/env/plants.ts';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { hash1 } from '../../../core/random.ts';
import { solid } from '../../../core/shapes.ts';
import { patchVegCut, vegCut } from '../../city/veg-cut.ts';
import { type ChunkAt, chunkBounds, chunkKey, TILE } from '../chart/grid.ts';
import type { SeaContext } from '../context.ts';
import { siteOf, surfH } from './ground.ts';

interface Props {
  /** Builds those of a chunk, or builds them anew: its tiles or those beside it have changed. */
  build(chunk: ChunkAt): void;
  /** Hides what lies under the fog; `ctx.layers.fog.version` tells when that has changed. */
  update(): void;
  /** How many there are of each kind. */
  counts(): Record<string, number>;
}

type Kind = 'palm' | 'broad' | 'rock' | 'reef';

interface Prop {
  kind: Kind;
  x: number;
  y: number;
  z: number;
  size: readonly [wide: number, high: number];
  turn: number;
}

const TURN = 6.28;
/** Nothing grows so near to what can be gathered, or to a landing: nobody would find them. */
const KEPT_CLEAR = 2.3;

const reef = () =>
  shapeOf((pieces) => {
    pieces.place(solid(12), 0x5a5a52, [0, 0.05, 0], [1.1, 0.6, 0.9]);
    pieces.place(solid(12), 0x6a665c, [0.4, 0.15, 0.3], [0.6, 0.5, 0.6]);
  });
const rock = () => shapeOf((pieces) => pieces.place(solid(12), 0x8a8278, [0, 0, 0], 1));

export function createProps(ctx: SeaContext): Props {
  const { grid, low, summary, stage } = ctx;
  const { palm, broad } = trees(false);
  const shapes: Record<Kind, BufferGeometry> = { palm, broad, rock: rock(), reef: reef() };
  const plants = copyMaterial(plainMaterial);
  patchVegCut(plants);
  const pools = new Map(
    Object.entries(shapes).map(([kind, shape]) => {
      return [kind, new InstancePool(shape, kind === 'palm' || kind === 'broad' ? plants : plainMaterial)];
    }),
  );
  for (const { mesh } of pools.values()) stage.scene.add(mesh);
  const chunks = new Map<string, Prop[]>();
  const rainforest = summary.islands.find(({ kind }) => kind === 'rainforest')?.bounds;
  const inForest = (x: number, y: number) =>
    !!rainforest && x >= rainforest.x0 && x <= rainforest.x1 && y >= rainforest.y0 && y <= rainforest.y1;
  const landings = summary.islands.flatMap(({ landing }) => landing ?? []);
  let changed = false;
  let seen = -1;

  function tree(x: number, y: number): Prop | undefined {
    const h = hash1(7 * x, 13 * y);
    const jungle = inForest(x, y);
    if ((low && h > 0.55) || h > (jungle ? 0.85 : 0.7)) return undefined;
    const [px, pz] = [x + 0.3 + 0.4 * hash1(x, y), y + 0.3 + 0.4 * hash1(y, x)];
    const kind = jungle && h < 0.62 ? 'broad' : 'palm';
    const size = (kind === 'broad' ? 0.9 : 0.8) + 0.5 * h;
    return { kind, x: px, y: surfH(grid, px, pz) - 0.04, z: pz, size: [size, size], turn: TURN * h };
  }

  function strewn(x: number, y: number, chance: number): Prop | undefined {
    const h = hash1(3 * x + 1, 5 * y + 2);
    if (h > (low ? 0.5 : 1) * chance) return undefined;
    const size = 0.7 + 3 * h;
    return {
      kind: 'palm',
      x: x + 0.5,
      y: surfH(grid, x + 0.5, y + 0.5) - 0.04,
      z: y + 0.5,
      size: [size, size],
      turn: 40 * h,
    };
  }

  function stone(x: number, y: number, kind: 'rock' | 'reef'): Prop | undefined {
    const h = hash1(7 * x, 13 * y);
    if (kind === 'rock' && low && h > 0.6) return undefined;
    const at = { kind, x: x + 0.5, z: y + 0.5, turn: TURN * h };
    if (kind === 'reef') return { ...at, y: 0, size: [0.9 + 0.6 * h, 0.8 + 0.6 * h] };
    return { ...at, y: surfH(grid, x + 0.5, y + 0.5) + 0.15, size: [0.8 + 0.9 * h, 0.6 + 0.6 * h] };
  }

  function propOn(x: number, y: number, clear: boolean): Prop | undefined {
    const code = grid.at(x, y);
    if (code === TILE.reef) return stone(x, y, 'reef');
    if (clear) return undefined;
    if (code === TILE.forest) return tree(x, y);
    if (code === TILE.rock) return stone(x, y, 'rock');
    if (code === TILE.grass) return strewn(x, y, 0.12);
    return code === TILE.beach ? strewn(x, y, 0.05) : undefined;
  }

  const spot = new Object3D();

  /** Trees between the camera and the own pet ashore give way. */
  function clearView(): void {
    const { me } = ctx;
    vegCut.uVOn.value = me?.ashore ? 1 : 0;
    if (!me) return;
    vegCut.uVA.value.set(me.x, 1, me.y);
    vegCut.uVB.value.copy(stage.camera.position);
    for (const slot of vegCut.uVP.value) slot.w = 0;
  }

  return {
    build(chunk) {
      const sites = summary.islands.map((island) => siteOf(grid, island));
      const props: Prop[] = [];
      const { x0, y0, x1, y1 } = chunkBounds(grid, chunk);
      const finds = [...summary.nodes, ...landings].filter(
        ({ x, y }) => x >= x0 - 3 && x <= x1 + 3 && y >= y0 - 3 && y <= y1 + 3,
      );
      for (let y = y0; y <= Math.min(y1, grid.height - 1); y++)
        for (let x = x0; x <= Math.min(x1, grid.width - 1); x++) {
          if (grid.at(x, y) <= TILE.pier) continue;
          const clear =
            sites.some((site) => Math.abs(x - site.x) <= 3.5 && Math.abs(y - site.y) <= 3.5) ||
            finds.some((find) => Math.hypot(x - find.x, y - find.y) < KEPT_CLEAR);
          const prop = propOn(x, y, clear);
          if (prop) props.push(prop);
        }
      chunks.set(chunkKey(chunk.cx, chunk.cy), props);
      changed = true;
    },
    update() {
      clearView();
      const { fog } = ctx.layers;
      if (!changed && seen === fog.version) return;
      changed = false;
      seen = fog.version;
      for (const pool of pools.values()) pool.begin();
      for (const props of chunks.values())
        for (const { kind, x, y, z, size, turn } of props) {
          if (!fog.lit(x, z)) continue;
          spot.position.set(x, y, z);
          spot.rotation.y = turn;
          spot.scale.set(size[0], size[1], size[0]);
          spot.updateMatrix();
          pools.get(kind)!.push(spot.matrix);
        }
      for (const pool of pools.values()) pool.end();
    },
    counts: () => Object.fromEntries([...pools].map(([kind, { count }]) => [kind, count])),
  };
}
