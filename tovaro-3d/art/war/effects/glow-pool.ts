/**
 * Particles of light in one draw call: squares that face the camera, lie on the ground or stretch along a direction.
 * Light only adds to the picture, so they need no order.
 */

import { Color, type Mesh, type Object3D } from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import type { Quality } from '../../../core/quality.ts';
import { createQuads } from './glow-quads.ts';
import { FR } from './glow-shapes.ts';

export interface Point3 {
  x: number;
  y: number;
  z: number;
}

export const MODE = { bill: 0, ground: 1, stretch: 2 } as const;

/** One particle. Lengths in world units, times in seconds. */
export interface GlowOptions {
  vel?: Point3;
  life?: number;
  size?: number;
  /** The size at the end. */
  size1?: number;
  rot?: number;
  spin?: number;
  col?: Color | number;
  alpha?: number;
  mode?: number;
  frame?: number;
  /** Downward pull; what falls bounces off the ground. */
  grav?: number;
  drag?: number;
  /** Length per speed of a stretched particle. */
  stretch?: number;
  /** Its brightest part turns white. */
  hot?: boolean;
  /** The part of its life in which it appears. */
  fadeIn?: number;
  /** Where the thing is that it moves along with. */
  follow?: () => Point3 | null | undefined;
  delay?: number;
}

const CAPACITY: Readonly<Record<Quality, number>> = { high: 1400, medium: 900, low: 520 };

/** A particle's numbers, by their places in its row. `F` is where the thing was that it follows. */
const [X, Y, Z, VX, VY, VZ, AGE, LIFE, SIZE0, SIZE1, ROT, SPIN] = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11];
const [RED, GREEN, BLUE, ALPHA, PLACED, FRAME, GRAV, DRAG, STRETCH] = [12, 13, 14, 15, 16, 17, 18, 19, 20];
const [HOT, FADE_IN, DX, DY, DZ, LENGTH, FX, FY, FZ, ROW] = [21, 22, 23, 24, 25, 26, 27, 28, 29, 30];

/** What falls bounces here. */
const GROUND = 0.03;

export interface GlowPool {
  readonly mesh: Mesh;
  /** Seconds at the last `begin`. */
  readonly clock: number;
  /** Starts a particle and tells its slot, which stays its own until the next frame; −1 for one that waits. */
  spawn(at: Point3, options?: GlowOptions): number;
  /** Turns a particle that was just started into a streak. */
  dirOf(slot: number, direction: Point3, length: number): void;
  /** Starts those that waited until now. */
  begin(now: number): void;
  /** Moves all and hands them to the GPU. */
  advance(dt: number): void;
  clear(): void;
  dispose(): void;
}

const tint = new Color();

export function createGlowPool(parent: Object3D, tier: Quality, random: () => number): GlowPool {
  const capacity = CAPACITY[tier];
  const rows = new Float32Array(capacity * ROW);
  const follows: GlowOptions['follow'][] = [];
  let waiting: { due: number; at: Point3; options: GlowOptions }[] = [];
  let live = 0;
  let clock = 0;

  const { mesh, places, ways, colors, looks } = createQuads(capacity);
  parent.add(mesh);

  const show = () => {
    mesh.geometry.instanceCount = live;
    mesh.visible = live > 0;
  };
  show();

  const remove = (slot: number) => {
    live--;
    rows.copyWithin(slot * ROW, live * ROW, (live + 1) * ROW);
    follows[slot] = follows[live];
    follows[live] = undefined;
  };

  const move = (row: number, dt: number) => {
    const slower = Math.max(0, 1 - rows[row + DRAG]! * dt);
    rows[row + VX]! *= slower;
    rows[row + VY] = rows[row + VY]! * slower - rows[row + GRAV]! * dt;
    rows[row + VZ]! *= slower;
    for (const axis of [X, Y, Z]) rows[row + axis]! += rows[row + VX + axis]! * dt;
    rows[row + ROT]! += rows[row + SPIN]! * dt;
    if (rows[row + GRAV]! <= 0 || rows[row + Y]! >= GROUND) return;
    rows[row + Y] = GROUND;
    rows[row + VX]! *= 0.6;
    rows[row + VY]! *= -0.3;
    rows[row + VZ]! *= 0.6;
  };

  const aim = (slot: number, row: number, size: number) => {
    if (rows[row + PLACED] !== MODE.stretch) ways.setXYZW(slot, 0, 1, 0, 0);
    else if (rows[row + LENGTH]! > 0)
      ways.setXYZW(slot, rows[row + DX]!, rows[row + DY]!, rows[row + DZ]!, rows[row + LENGTH]!);
    else {
      const [vx, vy, vz] = [rows[row + VX]!, rows[row + VY]!, rows[row + VZ]!];
      const speed = Math.hypot(vx, vy, vz);
      if (speed <= 0.001) ways.setXYZW(slot, 0, 1, 0, size);
      else ways.setXYZW(slot, vx / speed, vy / speed, vz / speed, Math.max(size, speed * rows[row + STRETCH]!));
    }
  };

  const draw = (slot: number) => {
    const row = slot * ROW;
    const k = rows[row + AGE]! / rows[row + LIFE]!;
    const size = rows[row + SIZE1]! + (rows[row + SIZE0]! - rows[row + SIZE1]!) * (1 - k) * (1 - k);
    const fadeIn = rows[row + FADE_IN]!;
    const seen = Math.min(1, (1 - k) / 0.45) * (k < fadeIn ? k / fadeIn : 1);
    const alpha = rows[row + ALPHA]! * seen * (rows[row + HOT]! > 0 ? 1 : -1);
    const now = follows[slot]?.();
    const [dx, dy, dz] = now ? [now.x - rows[row + FX]!, now.y - rows[row + FY]!, now.z - rows[row + FZ]!] : [0, 0, 0];
    places.setXYZ(slot, rows[row + X]! + dx, rows[row + Y]! + dy, rows[row + Z]! + dz);
    colors.setXYZW(slot, rows[row + RED]!, rows[row + GREEN]!, rows[row + BLUE]!, alpha);
    looks.setXYZW(slot, size, rows[row + ROT]!, rows[row + PLACED]!, rows[row + FRAME]!);
    aim(slot, row, size);
  };

  const spawn = ({ x, y, z }: Point3, options: GlowOptions = {}): number => {
    const { delay = 0, life = 0.5, size = 0.5, size1 = size, spin = 0, alpha = 1, follow, vel } = options;
    if (delay > 0) {
      waiting.push({ due: clock + delay, at: { x, y, z }, options: { ...options, delay: 0 } });
      return -1;
    }
    const slot = live < capacity ? live++ : Math.floor(random() * capacity);
    const { col = 0xffffff, mode = MODE.bill, frame = FR.glow, grav = 0, drag = 0, stretch = 0 } = options;
    const { r, g, b } = typeof col === 'number' ? tint.setHex(col) : col;
    const rot = options.rot ?? random() * 6.28;
    const from = follow?.();
    follows[slot] = from ? follow : undefined;
    rows.set(
      [
        ...[x, y, z, vel?.x ?? 0, vel?.y ?? 0, vel?.z ?? 0, 0, life, size, size1, rot, spin],
        ...[r, g, b, alpha, mode, frame, grav, drag, stretch],
        ...[options.hot === false ? 0 : 1, options.fadeIn ?? 0, 0, 0, 0, 0, from?.x ?? 0, from?.y ?? 0, from?.z ?? 0],
      ],
      slot * ROW,
    );
    return slot;
  };

  return {
    mesh,
    get clock() {
      return clock;
    },

    spawn,

    dirOf(slot, { x, y, z }, length) {
      if (slot < 0) return;
      const row = slot * ROW;
      const whole = Math.hypot(x, y, z) || 1;
      rows.set([x / whole, y / whole, z / whole, length], row + DX);
      rows[row + PLACED] = MODE.stretch;
      rows[row + STRETCH] = 0;
    },

    begin(now) {
      clock = now;
      for (let i = waiting.length - 1; i >= 0; i--) {
        const { due, at, options } = waiting[i]!;
        if (due > now) continue;
        waiting.splice(i, 1);
        spawn(at, options);
      }
    },

    advance(dt) {
      for (let slot = 0; slot < live; ) {
        const row = slot * ROW;
        rows[row + AGE]! += dt;
        // The last one moves into a gap, and is next.
        if (rows[row + AGE]! >= rows[row + LIFE]!) remove(slot);
        else {
          move(row, dt);
          slot++;
        }
      }
      for (let slot = 0; slot < live; slot++) draw(slot);
      show();
      for (const made of live > 0 ? [places, ways, colors, looks] : []) {
        made.clearUpdateRanges();
        made.addUpdateRange(0, live * made.itemSize);
        made.needsUpdate = true;
      }
    },

    clear() {
      live = 0;
      waiting = [];
      follows.length = 0;
      show();
    },

    dispose() {
      disposeTree(mesh);
    },
  };
}
