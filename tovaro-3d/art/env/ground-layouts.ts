/** Where the larger things in the painted ground lie: flowers, flagstones and cobbles. */

import { cellValue, FIELD } from './noise-field.ts';

type Rgb = readonly [number, number, number];

/** The heart of every flower, then the colours of their petals. */
export const FLOWER_COLOURS: readonly Rgb[] = [
  [236, 190, 60],
  [246, 244, 236],
  [250, 214, 70],
  [244, 140, 170],
  [190, 150, 236],
];

/** Flowers strewn where `grows` allows: for each pixel 0, or 1 + the number of its colour. */
export function flowerLayout(count: number, draw: () => number, grows: (x: number, y: number) => boolean): Uint8Array {
  const flowers: { x: number; y: number; r: number; colour: number }[] = [];
  for (let tries = 0; tries < 4000 && flowers.length < count; tries++) {
    const [x, y] = [draw() * FIELD, draw() * FIELD];
    if (!grows(x, y)) continue;
    const pick = draw();
    const colour = pick < 0.45 ? 1 : pick < 0.7 ? 2 : pick < 0.88 ? 3 : 4;
    flowers.push({ x, y, colour, r: 2 + 1.6 * draw() });
  }
  const layer = new Uint8Array(FIELD * FIELD);
  // The first flower lies on top of those that came later.
  for (const { x, y, r, colour } of flowers.reverse())
    for (let py = Math.ceil(y - r); py <= y + r; py++)
      for (let px = Math.ceil(x - r); px <= x + r; px++) {
        const distance = Math.hypot(px - x, py - y);
        const petal = r * (0.75 + 0.25 * Math.cos(5 * Math.atan2(py - y, px - x)));
        const at = (py & 255) * FIELD + (px & 255);
        if (distance < 0.38 * r) layer[at] = 1;
        else if (distance < petal) layer[at] = 1 + colour;
      }
  return layer;
}

interface Stone {
  /** The stone's place in its row, and the row's upper edge. */
  index: number;
  top: number;
  /** Pixels from the stone's left side, and to its nearest edge. */
  across: number;
  edge: number;
}

const ROWS = [56, 44, 60, 40, 56];

/** Rows of flagstones of different lengths. The record it answers with is the same each time. */
export function flagstoneLayout(draw: () => number): (x: number, y: number) => Stone {
  let top = 0;
  const rows = ROWS.map((height) => {
    const offset = Math.floor(64 * draw());
    const joints = new Set([offset % FIELD]);
    for (let at = 44 + Math.floor(50 * draw()); at < 216; at += 44 + Math.floor(50 * draw()))
      joints.add((at + offset) % FIELD);
    const row = { top, height, joints: [...joints].sort((a, b) => a - b) };
    top += height;
    return row;
  });
  const stone: Stone = { index: 0, top: 0, across: 0, edge: 0 };
  return (x, y) => {
    let r = 0;
    while (y >= rows[r]!.top + rows[r]!.height) r++;
    const row = rows[r]!;
    const { joints } = row;
    const last = joints.length - 1;
    let index = last;
    while (index >= 0 && joints[index]! > x) index--;
    const left = index < 0 ? joints[last]! - FIELD : joints[index]!;
    const right = index === last ? joints[0]! + FIELD : joints[index + 1]!;
    stone.index = index < 0 ? last : index;
    stone.top = row.top;
    stone.across = x - left;
    stone.edge = Math.min(x - left, right - x, y - row.top, row.top + row.height - 1 - y);
    return stone;
  };
}

/** Round stones on a shaken grid: the nearest one's distance (1 at its rim) and its own tone, 0 to 1. */
export function cobbleLayout(): (x: number, y: number) => { distance: number; tone: number } {
  const stones = Array.from({ length: 256 }, (_, i) => {
    const [kx, ky] = [i % 16, Math.floor(i / 16)];
    return {
      x: 8 + 7 * (cellValue(kx, ky, 1) - 0.5),
      y: 8 + 7 * (cellValue(kx, ky, 2) - 0.5),
      r: 6.5 + 2 * cellValue(kx, ky, 3),
      tone: cellValue(kx, ky, 4),
    };
  });
  const found = { distance: 9, tone: 0 };
  return (x, y) => {
    const cx = Math.floor(x / 16);
    const cy = Math.floor(y / 16);
    found.distance = 9;
    for (let gy = cy - 1; gy <= cy + 1; gy++)
      for (let gx = cx - 1; gx <= cx + 1; gx++) {
        const stone = stones[(gy & 15) * 16 + (gx & 15)]!;
        const dx = 16 * gx + stone.x - x;
        const dy = 16 * gy + stone.y - y;
        const distance = Math.sqrt(dx * dx + dy * dy) / stone.r;
        if (distance >= found.distance) continue;
        found.distance = distance;
        found.tone = stone.tone;
      }
    return found;
  };
}
