/** Texts and pictures painted on canvases: plates, tags, boards, bubbles. */

import {
  type Camera,
  CanvasTexture,
  LinearFilter,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  type Texture,
  Vector3,
} from 'three';
import { clamp } from './motion.ts';

export type Painter<T> = (g: CanvasRenderingContext2D, value: T, width: number, height: number) => void;

type Box = readonly [x: number, y: number, width: number, height: number];

/** The rounded ground that words stand on; its ends are half circles unless `r` says otherwise. */
export function pill(g: CanvasRenderingContext2D, style: string, [x, y, w, h]: Box, r = h / 2): void {
  g.fillStyle = style;
  g.beginPath();
  g.roundRect(x, y, w, h, r);
  g.fill();
}

export function oval(
  g: CanvasRenderingContext2D,
  style: string,
  [x, y]: readonly [number, number],
  rx: number,
  ry = rx,
  turn = 0,
): void {
  g.fillStyle = style;
  g.beginPath();
  g.ellipse(x, y, rx, ry, turn, 0, 2 * Math.PI);
  g.fill();
}

interface LabelOptions<T> {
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

/** A round light that fades from its middle: its colours at shares of the radius. */
export const lightSpot = (...colours: readonly (readonly [share: number, colour: string])[]): CanvasTexture =>
  canvasTexture(64, 64, (g) => {
    const light = g.createRadialGradient(32, 32, 0, 32, 32, 32);
    for (const [share, colour] of colours) light.addColorStop(share, colour);
    g.fillStyle = light;
    g.fillRect(0, 0, 64, 64);
  });

function asTexture(canvas: HTMLCanvasElement): CanvasTexture {
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.generateMipmaps = false;
  texture.minFilter = LinearFilter;
  return texture;
}

/**
 * A sprite in the very colours of its picture: white stays white, whatever the light of the town. What `depthTest`
 * leaves in front of everything stays clear of haze too.
 */
export function signSprite(map: Texture | null = null, renderOrder = 0, depthTest = false): Sprite {
  const sprite = new Sprite(
    new SpriteMaterial({ map, depthTest, fog: depthTest, depthWrite: false, transparent: true, toneMapped: false }),
  );
  sprite.renderOrder = renderOrder;
  return sprite;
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
    this.sprite = signSprite(this.texture, options.renderOrder, options.depthTest);
    const size = options.size ?? 1;
    this.sprite.scale.set((size * options.width) / options.height, size, 1);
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

const point = new Vector3();
const place = new Vector3();

export interface ScreenRect extends Rect {
  /** How wide and high one unit of the world is there. */
  unit: [wide: number, high: number];
}

/** Where a sprite lies on the picture, which reaches from −1 to 1 to the right and up; null behind the camera. */
export function screenRect(sprite: Sprite, camera: Camera): ScreenRect | null {
  sprite.updateWorldMatrix(true, false);
  const m = sprite.matrixWorld.elements;
  const width = Math.hypot(m[0]!, m[1]!, m[2]!);
  const height = Math.hypot(m[4]!, m[5]!, m[6]!);
  return screenRectAt(place.setFromMatrixPosition(sprite.matrixWorld), width, height, sprite.center, camera);
}

/**
 * The same for whatever looks at the camera; `center` is the share of it that lies left of its place, and below. Who asks
 * for many in each frame gives each an `out`.
 */
export function screenRectAt(
  at: Vector3,
  width: number,
  height: number,
  center: Readonly<{ x: number; y: number }>,
  camera: Camera,
  out: ScreenRect = { x: 0, y: 0, width: 0, height: 0, unit: [0, 0] },
): ScreenRect | null {
  const depth = -point.copy(at).applyMatrix4(camera.matrixWorldInverse).z;
  if (depth <= 0) return null;
  const { projectionMatrix: projection } = camera;
  const { x, y } = point.applyMatrix4(projection);
  out.unit[0] = projection.elements[0]! / depth;
  out.unit[1] = projection.elements[5]! / depth;
  out.width = width * out.unit[0];
  out.height = height * out.unit[1];
  out.x = x - center.x * out.width;
  out.y = y - center.y * out.height;
  return out;
}

/** Whether each rectangle finds its place free of those before it that found theirs. */
export function placeRects(rects: readonly Rect[]): boolean[] {
  const placed: Rect[] = [];
  return rects.map((rect) => {
    if (placed.some((other) => overlap(rect, other))) return false;
    placed.push(rect);
    return true;
  });
}

/** How far each has to rise past those before it, at most so far as `mostOf` says; null where there is no room. */
export function risesOf<R extends Rect>(rects: readonly R[], mostOf: (rect: R) => number): (number | null)[] {
  const placed: Rect[] = [];
  return rects.map((rect) => {
    const { x, y, width, height } = rect;
    const rise = riseOf(rect, placed, mostOf(rect));
    if (rise !== null) placed.push({ x, y: y + rise, width, height });
    return rise;
  });
}

function riseOf(rect: Rect, placed: readonly Rect[], most: number): number | null {
  const gap = 0.05 * rect.height;
  const inColumn = placed.filter((other) => minds(rect, other));
  for (let rise = 0; rise <= most; ) {
    const y = rect.y + rise;
    let isFree = true;
    /** Past the next of those over or under it. */
    let next = Number.POSITIVE_INFINITY;
    for (const other of inColumn) {
      const top = other.y + other.height;
      if (y < top && other.y < y + rect.height) isFree = false;
      const past = top + gap - rect.y;
      if (past > rise && past < next) next = past;
    }
    if (isFree) return rise;
    rise = next;
  }
  return null;
}

function overlap(a: Rect, b: Rect): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

/** The most heights that a rectangle rises: in a dense crowd some cover each other. */
const MOST_LIFT = 7;
/** One that slides behind another has risen fully when it is covered by this share. */
const GENTLY = 0.3;

/** How much two rectangles mind each other: from 0 beside each other to 1. */
function nearness(a: Rect, b: Rect): number {
  const across = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x);
  return clamp(across / (GENTLY * Math.min(a.width, b.width)), 0, 1);
}

/** Whether one stands over or under the other. */
const minds = (a: Rect, b: Rect): boolean => a.x < b.x + b.width && b.x < a.x + a.width;

function mindsAny(one: Rect, rects: readonly Rect[]): boolean {
  for (const rect of rects) if (minds(one, rect)) return true;
  return false;
}

/** A rectangle on its way up, and the height at which it would stand clear. */
interface Rising extends Rect {
  index: number;
  wanted: number;
}

/** Those below one that found no room to rise make room for it. */
function sink(rects: Rising[]): void {
  const held: Rect[] = [];
  for (const rect of rects.sort((a, b) => b.wanted - a.wanted)) {
    for (const above of held) {
      const down = rect.y + rect.height - above.y;
      if (down > 0 && above.y + above.height > rect.y) rect.y -= down * nearness(rect, above);
    }
    if (rect.y < rect.wanted) held.push(rect);
  }
}

/**
 * For rectangles that move while one looks: how far each has to rise, without a jump, to stand clear of those below it,
 * and of those that stay where they are. None reaches out of the picture, which ends at `top`: there the others sink
 * instead.
 */
export function liftsOf(rects: readonly Rect[], fixed: readonly Rect[] = [], top = Number.POSITIVE_INFINITY): number[] {
  if (rects.length === 0) return [];
  const placed: Rect[] = [];
  for (const one of fixed) if (mindsAny(one, rects)) placed.push(one);
  placed.sort((a, b) => a.y - b.y);
  const risen: Rising[] = [];
  const upwards = rects.map((_, index) => index).sort((a, b) => rects[a]!.y - rects[b]!.y);
  for (const index of upwards) {
    const rect = rects[index]!;
    const { x, width, height } = rect;
    let { y } = rect;
    for (const other of placed) {
      if (!minds(rect, other)) continue;
      const up = other.y + other.height - y;
      if (up > 0 && other.y < y + height) y += up * nearness(rect, other);
    }
    const wanted = Math.min(y, rect.y + MOST_LIFT * height);
    y = Math.min(wanted, top - height);
    const rising = { x, y, width, height, index, wanted };
    risen.push(rising);
    const above = placed.findIndex((other) => other.y > y);
    placed.splice(above < 0 ? placed.length : above, 0, rising);
  }
  sink(risen);
  const lifts: number[] = [];
  for (const { index, y } of risen) lifts[index] = y - rects[index]!.y;
  return lifts;
}
