/** Ponds in the forest: a muddy rim, water, stones with grass between them, lily pads. */

import { CircleGeometry } from 'three';
import { forestNoise, forestPatch } from '../../../art/env/forest.ts';
import { type LandSite, landOf } from '../../../art/env/outdoor/land.ts';
import { clamp } from '../../../core/motion.ts';
import { tileHash } from '../../../core/random.ts';
import { cone, cylinder, solid } from '../../../core/shapes.ts';
import { clearingsOf } from '../clearings.ts';
import type { ChunkBuild } from './chunk.ts';

const POND = 3;

/** A flat disc with a wavy rim that belongs to its tile. */
function wavyDisc(tx: number, ty: number, radius: number, waviness: number): CircleGeometry {
  const disc = new CircleGeometry(1, 22);
  const at = disc.getAttribute('position');
  for (let i = 1; i < at.count; i++) {
    const a = Math.atan2(at.getY(i), at.getX(i));
    const wave = 0.5 * Math.sin(3 * a + 1.3) + 0.3 * Math.sin(5 * a + 2.6);
    // The last rim point closes the circle and must meet the first.
    const own = 0.3 * (tileHash(tx + (i === at.count - 1 ? 1 : i), ty, 91) - 0.5);
    const r = radius * (1 + waviness * (wave + own));
    at.setXY(i, Math.cos(a) * r, Math.sin(a) * r);
  }
  disc.rotateX(-Math.PI / 2);
  return disc;
}

/** The middle of a pond: no neighbour lies deeper. */
function isCentre(x: number, y: number): boolean {
  const own = forestNoise(x, y);
  for (let dy = -1; dy <= 1; dy++) for (let dx = -1; dx <= 1; dx++) if (forestNoise(x + dx, y + dy) < own) return false;
  return true;
}

function radiusOf(tx: number, ty: number): number {
  let tiles = 0;
  for (let dy = -3; dy <= 3; dy++) for (let dx = -3; dx <= 3; dx++) if (forestPatch(tx + dx, ty + dy) === POND) tiles++;
  return clamp(0.9 * Math.sqrt(tiles / Math.PI) + 0.3, 1, 2.8);
}

/** How far stones and grass reach around the water. */
const RIM = 0.9;

function pond(build: ChunkBuild, tx: number, ty: number, r: number): void {
  const pieces = build.pieces.frame([tx + 0.5, 0, ty + 0.5]);
  pieces.place(wavyDisc(tx, ty, r + 0.35, 0.12), 0x6e5e3e, [0, 0.025, 0]);
  pieces.place(wavyDisc(tx, ty, r, 0.14), 0x4a8ec0, [0, 0.045, 0]);
  const stones = Math.round(5 + 3 * r);
  for (let i = 0; i < stones; i++) {
    const a = (2 * Math.PI * i) / stones + tileHash(tx, ty + i, 92);
    const d = r + 0.2 + 0.25 * tileHash(tx + i, ty, 93);
    const s = 0.18 + 0.2 * tileHash(tx, ty, 94 + i);
    const color = i % 3 === 0 ? 0x7a766e : 0x8a867c;
    pieces.place(solid(12), color, [Math.cos(a) * d, 0.35 * s, Math.sin(a) * d], [1.3 * s, 0.8 * s, s], a);
    if (i % 2 !== 0) continue;
    const [ga, gd] = [a + 0.2, d + 0.15];
    pieces.place(cone(7), 0x5a9a3a, [Math.cos(ga) * gd, 0.18, Math.sin(ga) * gd], [0.16, 0.36, 0.16]);
  }
  for (let i = 0; i < 3; i++) {
    const a = 2 * Math.PI * tileHash(tx, ty, 95 + i);
    const d = 0.6 * r * tileHash(tx, ty, 98 + i);
    pieces.place(cylinder(8), 0x5aa84a, [Math.cos(a) * d, 0.055, Math.sin(a) * d], [0.3, 0.01, 0.3]);
  }
}

/** The tiles and sizes of a chunk's ponds: none reaches where somebody has built, or where people walk. */
export function pondsOf(build: Pick<ChunkBuild, keyof LandSite | 'ctx'>): { x: number; y: number; r: number }[] {
  const { ctx, x0, y0, x1, y1 } = build;
  const found: { x: number; y: number; r: number }[] = [];
  const land = landOf(build);
  const clearings = clearingsOf(ctx);
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      if (build.tileAt(x, y) !== 'F' || forestPatch(x, y) !== POND || !isCentre(x, y)) continue;
      const r = radiusOf(x, y);
      const reach = r + RIM;
      const cleared = clearings.some((at) => Math.max(Math.abs(at.x - x), Math.abs(at.y - y)) <= at.r + reach);
      if (!cleared && land.open(x + 0.5, y + 0.5, 2 * reach, 2 * reach)) found.push({ x, y, r });
    }
  return found;
}

export function buildPonds(build: ChunkBuild): void {
  for (const { x, y, r } of pondsOf(build)) pond(build, x, y, r);
}
