/** What the player has not explored lies under a veil of clouds. A piece that was explored stays so. */

import { DataTexture, LinearFilter, RedFormat } from 'three';
import { list, text } from '../../../core/outside.ts';
import { recall, remember } from '../../../services/storage.ts';
import type { SeaContext } from '../context.ts';
import type { SentId } from '../summary.ts';
import { CLEARINGS } from '../uniforms.ts';
import { createClouds } from './clouds.ts';
import type { OutsideFog } from './pieces.ts';
import { FOG_N, litPieces, PIECE, PIECES } from './pieces.ts';

interface Clearing {
  /** In the world. */
  x: number;
  z: number;
  radius: number;
}

interface Fog {
  /** Rises with every change: whatever hides under the fog looks again. */
  readonly version: number;
  /** Whether a place (tiles or world, with fractions) has been explored or lies in a clearing. */
  lit(x: number, y: number): boolean;
  /** Whether an island is known by name. */
  knows(island: SentId): boolean;
  reveal(x: number, y: number, radius?: number): void;
  /** The clouds part around these, from now on; only the first eight count. */
  part(clearings: readonly Clearing[]): void;
  /** A record of the host. */
  take(record: OutsideFog): void;
  state(): { lit: number; total: number; off: boolean };
  update(): void;
  /** After the camera has been placed. */
  place(): void;
  /** Writes down what is new. */
  save(): void;
}

const EXPLORE_MS = 800;
const SAVE_MS = 2000;
/** How much of a clearing counts as explored: at its rim the clouds are back. */
const CLEAR = 0.8;

/** Red is full where nobody has been. */
export function fogTexture(): DataTexture {
  const texture = new DataTexture(new Uint8Array(PIECES).fill(255), FOG_N, FOG_N, RedFormat);
  texture.magFilter = texture.minFilter = LinearFilter;
  texture.needsUpdate = true;
  return texture;
}

export function createFog(ctx: SeaContext): Fog {
  const { grid, summary, uniforms } = ctx;
  const veil = uniforms.uFog.value;
  const pieces = veil.image.data as Uint8Array;
  const known = new Set(summary.islands.filter(({ discovered }) => discovered).map(({ id }) => String(id)));
  const key = `quil-sea-fog:${summary.iso3}:${ctx.opts.myKey ?? ''}`;
  const clouds = createClouds(ctx);
  let off = false;
  let version = 0;
  let count = 0;
  let exploredAt = Number.NEGATIVE_INFINITY;
  let saveAt = Number.POSITIVE_INFINITY;

  /** Tells whether any of them was dark. */
  function light(which: Iterable<number>): boolean {
    const before = count;
    for (const piece of which)
      if (pieces[piece] !== 0) {
        pieces[piece] = 0;
        count++;
      }
    if (count === before) return false;
    veil.needsUpdate = true;
    changed();
    return true;
  }

  function changed(): void {
    version++;
    uniforms.uFogOn.value = off ? 0 : 1;
    clouds.visible = !off && count < PIECES;
  }

  function reveal(x: number, y: number, radius = 2): void {
    const [ci, cj] = [Math.floor(x / PIECE), Math.floor(y / PIECE)];
    const around: number[] = [];
    for (let j = Math.max(0, cj - radius); j <= Math.min(FOG_N - 1, cj + radius); j++)
      for (let i = Math.max(0, ci - radius); i <= Math.min(FOG_N - 1, ci + radius); i++)
        if ((i - ci) ** 2 + (j - cj) ** 2 <= radius ** 2 + 1) around.push(j * FOG_N + i);
    if (light(around)) saveAt = performance.now() + SAVE_MS;
  }

  function save(): void {
    if (saveAt === Number.POSITIVE_INFINITY) return;
    saveAt = Number.POSITIVE_INFINITY;
    remember(key, Array.from(pieces, (dark) => (dark ? '0' : '1')).join(''));
  }

  light(litPieces({ bits: recall(key)?.replace(/[^1]/g, '0') }));
  reveal(summary.port.x, summary.port.y, 3);
  changed();

  return {
    get version() {
      return version;
    },
    lit(x, y) {
      if (off || x >= grid.width) return true;
      if (uniforms.uClear.value.some((c) => Math.hypot(x - c.x, y - c.y) < CLEAR * c.z)) return true;
      const [i, j] = [Math.floor(x / PIECE), Math.floor(y / PIECE)];
      return i >= 0 && j >= 0 && i < FOG_N && j < FOG_N && pieces[j * FOG_N + i] === 0;
    },
    knows: (island) => known.has(String(island)),
    reveal,
    part(clearings) {
      for (let i = 0; i < CLEARINGS; i++) {
        const { x, z, radius } = clearings[i] ?? { x: 0, z: 0, radius: 0 };
        uniforms.uClear.value[i]!.set(x, z, radius);
      }
    },
    take(record) {
      if (typeof record.off === 'boolean' && record.off !== off) {
        off = record.off;
        changed();
      }
      if (record.off === true) return;
      const islands = list(record.islands).map((id) => text(id));
      if (islands.some((id) => !known.has(id))) version++;
      for (const id of islands) known.add(id);
      light(litPieces(record));
    },
    state: () => ({ lit: count, total: PIECES, off }),
    update() {
      const now = performance.now();
      if (now - exploredAt > EXPLORE_MS) {
        for (const at of [ctx.me, ctx.fleet]) if (at) reveal(at.x, at.y);
        exploredAt = now;
      }
      if (now > saveAt) save();
    },
    place: clouds.place,
    save,
  };
}
