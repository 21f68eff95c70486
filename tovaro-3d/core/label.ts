/** Texts and pictures painted on canvases: plates, tags, boards, bubbles. */

import { CanvasTexture, LinearFilter, Sprite, SpriteMaterial, SRGBColorSpace, type Texture } from 'three';

export type Painter<T> = (g: CanvasRenderingContext2D, value: T, width: number, height: number) => void;

export interface LabelOptions<T> {
  /** Canvas size in pixels. */
  width: number;
  height: number;
  paint: Painter<T>;
  /** Height in world units; the width follows the canvas. */
  size?: number;
  /** Hidden by what stands in front of it. */
  depthTest?: boolean;
  renderOrder?: number;
}

/** A canvas with a texture on it, for signs that are no sprites. */
export function canvasTexture(
  width: number,
  height: number,
  paint: (g: CanvasRenderingContext2D) => void,
): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  paint(canvas.getContext('2d')!);
  return asTexture(canvas);
}

function asTexture(canvas: HTMLCanvasElement): CanvasTexture {
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.generateMipmaps = false;
  texture.minFilter = LinearFilter;
  return texture;
}

/** A sprite whose canvas is painted again only when its key changes. */
export class Label<T> {
  readonly sprite: Sprite;
  private readonly canvas = document.createElement('canvas');
  private readonly texture: Texture;
  private key: string | undefined;

  constructor(private readonly options: LabelOptions<T>) {
    this.canvas.width = options.width;
    this.canvas.height = options.height;
    this.texture = asTexture(this.canvas);
    const depthTest = options.depthTest ?? false;
    this.sprite = new Sprite(
      new SpriteMaterial({ map: this.texture, depthTest, depthWrite: false, transparent: true }),
    );
    const size = options.size ?? 1;
    this.sprite.scale.set((size * options.width) / options.height, size, 1);
    this.sprite.renderOrder = options.renderOrder ?? 0;
  }

  /** Shows a value; `key` names all that the picture depends on. Tells whether it was painted. */
  set(key: string, value: T): boolean {
    if (key === this.key) return false;
    this.key = key;
    const { width, height } = this.canvas;
    const g = this.canvas.getContext('2d')!;
    g.clearRect(0, 0, width, height);
    g.save();
    this.options.paint(g, value, width, height);
    g.restore();
    this.texture.needsUpdate = true;
    return true;
  }

  dispose(): void {
    this.sprite.removeFromParent();
    this.sprite.material.dispose();
    this.texture.dispose();
  }
}

/** One canvas with equal cells, so that many small pictures need one texture. */
export class CanvasAtlas {
  readonly texture: CanvasTexture;
  private readonly canvas = document.createElement('canvas');
  private readonly cells = new Map<string, number>();
  private readonly columns: number;
  private readonly rows: number;

  constructor(
    size: number,
    private readonly cellWidth: number,
    private readonly cellHeight: number,
  ) {
    this.canvas.width = size;
    this.canvas.height = size;
    this.columns = Math.floor(size / cellWidth);
    this.rows = Math.floor(size / cellHeight);
    this.texture = asTexture(this.canvas);
  }

  /**
   * The cell with this key, painted at its first use: its offset and size in texture coordinates. When the
   * atlas is full, the key used longest ago loses its cell.
   */
  cell(key: string, paint: Painter<void>): { u: number; v: number; w: number; h: number } {
    let index = this.cells.get(key);
    if (index === undefined) {
      index = this.cells.size;
      if (index >= this.columns * this.rows) {
        const [oldest, freed] = this.cells.entries().next().value!;
        this.cells.delete(oldest);
        index = freed;
      }
      const g = this.canvas.getContext('2d')!;
      g.save();
      g.translate((index % this.columns) * this.cellWidth, Math.floor(index / this.columns) * this.cellHeight);
      g.clearRect(0, 0, this.cellWidth, this.cellHeight);
      g.beginPath();
      g.rect(0, 0, this.cellWidth, this.cellHeight);
      g.clip();
      paint(g, undefined, this.cellWidth, this.cellHeight);
      g.restore();
      this.texture.needsUpdate = true;
    } else this.cells.delete(key);
    this.cells.set(key, index);
    const w = this.cellWidth / this.canvas.width;
    const h = this.cellHeight / this.canvas.height;
    return { u: (index % this.columns) * w, v: 1 - (Math.floor(index / this.columns) + 1) * h, w, h };
  }

  dispose(): void {
    this.texture.dispose();
  }
}

export interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * Places rectangles that give way to those before them: each takes the first of its offsets at which it
 * overlaps nothing placed so far. Gives the chosen offset of each, or null where it fits nowhere.
 */
export function placeRects(
  rects: readonly Rect[],
  offsets: readonly (readonly [number, number])[] = [[0, 0]],
): (readonly [number, number] | null)[] {
  const placed: Rect[] = [];
  return rects.map((rect) => {
    for (const offset of offsets) {
      const moved = { ...rect, x: rect.x + offset[0], y: rect.y + offset[1] };
      if (placed.some((other) => overlap(moved, other))) continue;
      placed.push(moved);
      return offset;
    }
    return null;
  });
}

function overlap(a: Rect, b: Rect): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}
