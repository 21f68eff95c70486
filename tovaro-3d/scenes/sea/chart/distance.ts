/** How far each tile of water lies from the nearest land. */

import type { TileBounds } from '../../../model/types.ts';
import { isOpen, type SeaGrid } from './grid.ts';

/** What lies farther off than asked for. */
export const FAR = 255;

const wholeChart = ({ width, height }: SeaGrid): TileBounds => ({ x0: 0, y0: 0, x1: width - 1, y1: height - 1 });

/**
 * The way to the nearest tile that no ship can sail, as the crow flies: 0 on it, `FAR` beyond `most`. Of a part of the
 * chart, row by row, when one is given; it must lie on the chart.
 */
export function distField(grid: SeaGrid, most = 8, part: TileBounds = wholeChart(grid)): Float32Array {
  // Whatever is near enough to count lies within this window.
  const x0 = Math.max(0, part.x0 - most);
  const y0 = Math.max(0, part.y0 - most);
  const width = Math.min(grid.width - 1, part.x1 + most) - x0 + 1;
  const height = Math.min(grid.height - 1, part.y1 + most) - y0 + 1;
  // The way to land within each column comes first.
  const upright = new Uint8Array(width * height);
  for (let x = 0; x < width; x++) {
    let steps = most;
    for (let y = 0; y < height; y++) {
      steps = isOpen(grid.tiles[(y0 + y) * grid.width + x0 + x]!) ? Math.min(most + 1, steps + 1) : 0;
      upright[y * width + x] = steps;
    }
    for (let y = height - 1; y >= 0; y--) {
      steps = Math.min(upright[y * width + x]!, steps + 1);
      upright[y * width + x] = steps;
    }
  }
  const field = new Float32Array((part.x1 - part.x0 + 1) * (part.y1 - part.y0 + 1));
  let i = 0;
  for (let y = part.y0 - y0; y <= part.y1 - y0; y++)
    for (let x = part.x0 - x0; x <= part.x1 - x0; x++) {
      let square = most * most + 1;
      for (let k = Math.max(0, x - most); k <= Math.min(width - 1, x + most); k++) {
        const steps = upright[y * width + k]!;
        square = Math.min(square, (k - x) ** 2 + steps * steps);
      }
      field[i++] = square > most * most ? FAR : Math.sqrt(square);
    }
  return field;
}
