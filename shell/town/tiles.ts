/** The ground of a town: one character per tile, in the letters the server uses on the wire. */

import { clamp } from '../../tovaro-3d/core/motion.ts';

/** Inclusive corner tiles. */
export interface Bounds {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

/** A rectangle with its top-left tile. */
export interface Rect {
  x: number;
  y: number;
  w: number;
  h: number;
}

export const LEGEND = {
  '.': 'grass',
  '=': 'road',
  '#': 'wall',
  G: 'gate',
  O: 'official',
  P: 'plot',
  f: 'farm',
  F: 'forest',
  M: 'mine',
  c: 'beach',
  '~': 'sea',
  w: 'water',
  '^': 'mountain',
  b: 'bridge',
  p: 'seapier',
} as const;

export type Tile = keyof typeof LEGEND;

export const bounds = ({ x, y, w, h }: Rect): Bounds => ({ x0: x, y0: y, x1: x + w - 1, y1: y + h - 1 });
export const rect = ({ x0, y0, x1, y1 }: Bounds): Rect => ({ x: x0, y: y0, w: x1 - x0 + 1, h: y1 - y0 + 1 });
export const grown = ({ x0, y0, x1, y1 }: Bounds, by: number): Bounds => ({
  x0: x0 - by,
  y0: y0 - by,
  x1: x1 + by,
  y1: y1 + by,
});
export const holds = (b: Bounds, x: number, y: number): boolean => x >= b.x0 && x <= b.x1 && y >= b.y0 && y <= b.y1;

/** `T` are the letters of the map: the town's own, or those of its sea chart. */
export class TileMap<T extends string = Tile> {
  private readonly cells: Uint8Array;

  constructor(
    readonly width: number,
    readonly height: number,
    ground = '.' as T,
  ) {
    this.cells = new Uint8Array(width * height).fill(ground.charCodeAt(0));
  }

  /** The tile, or nothing off the map. */
  at(x: number, y: number): T | undefined {
    if (x < 0 || y < 0 || x >= this.width || y >= this.height) return undefined;
    return String.fromCharCode(this.cells[y * this.width + x]!) as T;
  }

  set(x: number, y: number, tile: T): void {
    if (x >= 0 && y >= 0 && x < this.width && y < this.height) this.cells[y * this.width + x] = tile.charCodeAt(0);
  }

  /** Paints a rectangle; with `over` only the tiles that are one of its letters. */
  fill(b: Bounds, tile: T, over?: string): void {
    for (let y = b.y0; y <= b.y1; y++)
      for (let x = b.x0; x <= b.x1; x++) if (!over || over.includes(this.at(x, y) ?? ' ')) this.set(x, y, tile);
  }

  /** Whether the whole rectangle lies on the map and holds only these letters. */
  only(b: Bounds, letters: string): boolean {
    for (let y = b.y0; y <= b.y1; y++)
      for (let x = b.x0; x <= b.x1; x++) if (!letters.includes(this.at(x, y) ?? ' ')) return false;
    return true;
  }

  /** A stretch of one row, run-length coded: "12.3=#" is twelve grass, three road, one wall. */
  runs(x0: number, y: number, w: number): string {
    let text = '';
    for (let x = x0; x < x0 + w; ) {
      const tile = this.at(x, y)!;
      let n = 1;
      while (x + n < x0 + w && this.at(x + n, y) === tile) n++;
      text += (n > 1 ? n : '') + tile;
      x += n;
    }
    return text;
  }

  clip({ x0, y0, x1, y1 }: Bounds): Bounds {
    const w = this.width - 1;
    const h = this.height - 1;
    return { x0: clamp(x0, 0, w), y0: clamp(y0, 0, h), x1: clamp(x1, 0, w), y1: clamp(y1, 0, h) };
  }
}
