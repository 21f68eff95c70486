/**
 * The small things that stand about in town: boxes, cylinders, balls and cones whose colours differ a little from
 * piece to piece. The order of the pieces decides how, so that a place looks the same whenever it is built.
 */

import type { BufferGeometry } from 'three';
import type { Paint } from '../../art/kit/glow.ts';
import { linearRgb } from '../../core/outside.ts';
import type { Pieces, Vec3 } from '../../core/pieces.ts';
import { MinStd } from '../../core/random.ts';
import { box, cone, cylinder, sphere } from '../../core/shapes.ts';

/** How much brighter or darker a piece may be than its colour. */
const JITTER = 0.06;
const GOLD = 0xd9a83a;

type Pair = readonly [number, number];

function lit(colour: number, light: number): Vec3 {
  const [r, g, b] = linearRgb(colour);
  return [Math.min(1, r * light), Math.min(1, g * light), Math.min(1, b * light)];
}

export class Props {
  /**
   * `pieces` turn in the order 'YXZ'. Small shapes have few corners, with `low` all. Frames of one place share its
   * luck.
   */
  constructor(
    readonly pieces: Pieces,
    readonly low = false,
    private readonly luck: { dice: MinStd } = { dice: new MinStd(1) },
  ) {}

  /** Starts the luck of this place; a whole number from 1. */
  seed(seed: number): this {
    this.luck.dice = new MinStd(seed);
    return this;
  }

  /** The next number of this place's luck, between 0 and 1. */
  next(): number {
    return this.luck.dice.ratio();
  }

  /** This place seen from a frame of its own. */
  frame(x: number, z: number, yaw = 0, y = 0, scale = 1): Props {
    return new Props(this.pieces.frame([x, y, z], yaw, scale), this.low, this.luck);
  }

  /** This place for what the camera may brush against, such as leaves. */
  soft(): Props {
    return new Props(this.pieces.soft(), this.low, this.luck);
  }

  /** Places any shape by its middle and its size. */
  put(shape: BufferGeometry, at: Vec3, size: Vec3, colour: Paint, turn: Vec3 | number = 0, jitter = JITTER): this {
    // Drawn for every piece, also for those that need none: the others keep their colours.
    const light = this.light(jitter);
    if (typeof colour === 'number') this.pieces.place(shape, lit(colour, light), at, size, turn);
    else this.pieces.in(colour.material).place(shape, colour.tint, at, size, turn);
    return this;
  }

  /** Places a flat polygon by its corners, which run counter-clockwise as seen from outside. */
  polygon(corners: readonly Vec3[], colour: number, jitter = JITTER): this {
    this.pieces.polygon(corners, lit(colour, this.light(jitter)));
    return this;
  }

  /** How much brighter or darker the next piece is. */
  private light(jitter: number): number {
    return 1 + (this.next() - 0.5) * 2 * jitter;
  }

  box(at: Vec3, size: Vec3, colour: Paint, turn?: Vec3 | number, jitter?: number): this {
    return this.put(box(), at, size, colour, turn, jitter);
  }

  /** Stands upright; the size is its width, height and depth. */
  cyl(at: Vec3, size: Vec3, colour: Paint, turn?: Vec3 | number, jitter?: number): this {
    const thick = Math.max(size[0], size[2]);
    return this.put(cylinder(thick < 0.1 ? 4 : this.low || thick < 0.3 ? 6 : 10), at, size, colour, turn, jitter);
  }

  ball(at: Vec3, size: Vec3, colour: Paint, turn?: Vec3 | number, jitter?: number): this {
    const largest = Math.max(...size);
    const shape = largest < 0.25 ? sphere(5, 3) : this.low || largest < 0.6 ? sphere(6, 4) : sphere(8, 6);
    return this.put(shape, at, size, colour, turn, jitter);
  }

  cone(at: Vec3, size: Vec3, colour: Paint, turn?: Vec3 | number, jitter?: number): this {
    return this.put(cone(this.low || size[0] < 0.3 ? 5 : 8), at, size, colour, turn, jitter);
  }

  /** Four sides, with the edges of its base along the axes; the size is that from corner to corner. */
  pyramid(at: Vec3, size: Vec3, colour: Paint, turn?: Vec3 | number, jitter?: number): this {
    return this.put(cone(4, true), at, size, colour, turn, jitter);
  }

  /** A roof of two slopes along x, over the middle, between the heights of its eaves and its ridge. */
  gable([length, width]: Pair, [eaves, ridge]: Pair, colour: number, trim = GOLD): this {
    const [rise, half] = [ridge - eaves, width / 2];
    const slope = Math.atan2(rise, half);
    for (const side of [-1, 1])
      this.box([0, eaves + rise / 2, (side * half) / 2], [length, 0.07, Math.hypot(half, rise)], colour, [
        side * slope,
        0,
        0,
      ]);
    this.box([0, ridge + 0.03, 0], [length + 0.05, 0.08, 0.1], trim);
    for (const end of [-1, 1])
      this.box([(end * length) / 2, ridge + 0.16, 0], [0.06, 0.3, 0.06], trim, [0, 0, -0.35 * end]);
    return this;
  }
}
