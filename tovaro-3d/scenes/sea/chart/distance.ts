/** How far each tile of water lies from the nearest land. */

import type { TileBounds } from '../../../model/types.ts';
import { isOpen, type SeaGrid } from './grid.ts';

/** What lies farther off than asked for. */
export const FAR = 255;

const wholeChart = ({ width, height }: SeaGrid): TileBounds => ({ x0: 0, y0: 0, x1: width - 1, y1: height - 1 });

/**
 * Steps to the nearest tile that no ship can sail, one byte a tile: 0 on it, `FAR` beyond `most`. Of a part of the
 * chart, row by row, when one is given; it must lie on the chart.
 */
export function distField(grid: SeaGrid, most = 8, part: TileBounds = wholeChart(grid)): Uint8Array {
  // Whatever is near enough to count lies within this window.
  const x0 = Math.max(0, part.x0 - most);
  const y0 = Math.max(0, part.y0 - most);
  const width = Math.min(grid.width - 1, part.x1 + most) - x0 + 1;
  const height = Math.min(grid.height - 1, part.y1 + most) - y0 + 1;
  const field = new Uint8Array(width * height).fill(FAR);
  const queue = new Uint32Array(width * height);
  let end = 0;
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++)
      if (!isOpen(grid.tiles[(y0 + y) * grid.width + x0 + x]!)) {
        field[y * width + x] = 0;
        queue[end++] = y * width + x;
      }
  for (let i = 0; i < end; i++) {
    const at = queue[i]!;
    const next = field[at]! + 1;
    if (next > most) break;
    const x = at % width;
    const step = (to: number) => {
      if (field[to]! <= next) return;
      field[to] = next;
      queue[end++] = to;
    };
    if (x > 0) step(at - 1);
    if (x < width - 1) step(at + 1);
    if (at >= width) step(at - width);
    if (at + width < field.length) step(at + width);
  }
  const [w, h] = [part.x1 - part.x0 + 1, part.y1 - part.y0 + 1];
  if (w === width && h === height) return field;
  const out = new Uint8Array(w * h);
  for (let y = 0; y < h; y++) {
    const from = (part.y0 - y0 + y) * width + part.x0 - x0;
    out.set(field.subarray(from, from + w), y * w);
  }
  return out;
}
