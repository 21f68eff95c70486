/** The whole city as a small picture, one or more pixels a tile. */

import { linearRgb } from '../../core/outside.ts';
import type { MapImage } from './api.ts';
import type { CityContext } from './context.ts';
import { groundColor } from './settings.ts';

interface MapDot {
  x: number;
  y: number;
  mine: boolean;
  color: string;
}

const BLANK = 32;
/** "O": the ground that markets lay out. */
const OFFICIAL = 79;

/** The colour of a tile on maps, as the bytes of one pixel. */
function pixelOf({ palette }: CityContext, tile: string): number {
  const [r, g, b] = linearRgb(groundColor(palette, tile)).map((light) => Math.round(light * 255));
  return ((255 << 24) | (b! << 16) | (g! << 8) | r!) >>> 0;
}

/**
 * One pixel a tile, transparent where nothing has arrived. The channels are linear light × 255, darker than
 * the palette: the plane of the overview and the host's map share this look.
 */
export function paintTiles(ctx: CityContext): { canvas: HTMLCanvasElement; missing: number } {
  const { width, height, grid } = ctx.data.city;
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, width);
  canvas.height = Math.max(1, height);
  const g = canvas.getContext('2d')!;
  const image = g.createImageData(canvas.width, canvas.height);
  const pixels = new Uint32Array(image.data.buffer);
  let missing = 0;
  // A large city has half a million tiles, and most are like the one before them.
  let last = -1;
  let pixel = 0;
  for (let y = 0; y < height; y++) {
    const row = grid[y] ?? '';
    for (let x = 0; x < width; x++) {
      const code = x < row.length ? row.charCodeAt(x) : BLANK;
      if (code !== last || code === OFFICIAL) {
        last = code;
        pixel = code === BLANK ? 0 : pixelOf(ctx, code === OFFICIAL ? ctx.tileAt(x, y) : String.fromCharCode(code));
      }
      if (code === BLANK) missing++;
      else pixels[y * canvas.width + x] = pixel;
    }
  }
  g.putImageData(image, 0, 0);
  return { canvas, missing };
}

export function mapImage(ctx: CityContext, dots: readonly MapDot[], size = 1024): MapImage {
  const { width, height, officials } = ctx.data.city;
  const scale = Math.max(1, Math.floor(size / Math.max(width, height, 1)));
  const { canvas: tiles, missing } = paintTiles(ctx);
  const canvas = document.createElement('canvas');
  canvas.width = tiles.width * scale;
  canvas.height = tiles.height * scale;
  const g = canvas.getContext('2d')!;
  g.imageSmoothingEnabled = false;
  g.drawImage(tiles, 0, 0, canvas.width, canvas.height);
  g.fillStyle = 'rgba(70,40,20,0.45)';
  for (const { x, y, w, h } of officials) g.fillRect(x * scale, y * scale, w * scale, h * scale);
  for (const { x, y, mine, color } of dots) {
    g.beginPath();
    g.arc((x + 0.5) * scale, (y + 0.5) * scale, Math.max(2, scale * (mine ? 3 : 2)), 0, 2 * Math.PI);
    g.fillStyle = color;
    g.fill();
    g.lineWidth = Math.max(mine ? 1 : 0.6, scale * (mine ? 1.2 : 0.6));
    g.strokeStyle = mine ? '#fff6a0' : 'rgba(20,10,5,0.8)';
    g.stroke();
  }
  return { width, height, scale, url: canvas.toDataURL('image/png'), missing };
}
