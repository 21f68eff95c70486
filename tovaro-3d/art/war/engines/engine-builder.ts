/** Builds engines on the troops' common picture, and burns and breaks their pieces while it places them. */

import { type BufferGeometry, Euler, Matrix4 } from 'three';
import { linearRgb } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { MinStd } from '../../../core/random.ts';
import { box } from '../../../core/shapes.ts';
import type { Region } from '../atlas-cells.ts';
import { Builder } from '../builder.ts';
import type { LookState } from '../model-kit.ts';
import { WHITE } from '../troops/recipe.ts';
import { grained, longest } from './shapes.ts';

/** Cracks, slits and burnt cuts. */
export const BLACK = 0x0e0a08;
/** The picture's gold is pale, for armour that shines in the sun. */
const GOLD = 0xf4c454;
const EMBERS = linearRgb(0x1a120c);

interface Fitting {
  color?: number;
  r?: Vec3;
  /** Holds the engine together: it may burn, but neither vanishes nor slumps. */
  big?: boolean;
  /** How often the region's picture runs along u. */
  rep?: number;
}

const charred = (color: number) =>
  linearRgb(color).map((own, i) => 0.55 * 0.18 * own + 0.45 * EMBERS[i]!) as [number, number, number];

export class EngineBuilder extends Builder {
  /** Wheels and beams are numbered as they come: the state says which of them are lost. */
  wheels = 0;
  beams = 0;
  private readonly dice: MinStd;

  constructor(
    readonly state: LookState,
    seed: number,
  ) {
    super();
    this.dice = new MinStd(seed);
  }

  /** A builder for a part that moves by itself. */
  forPart(): EngineBuilder {
    return new EngineBuilder(this.state, this.dice.state + 7);
  }

  /** Adds a piece as the fight left it. */
  put(shape: BufferGeometry, region: Region, p: Vec3, s: Vec3, fitting: Fitting = {}): void {
    const { color = region === 'gold' ? GOLD : WHITE, r = [0, 0, 0], big = false, rep = 1 } = fitting;
    const draw = () => this.dice.unit();
    const whole = shape === box();
    const own = whole && region === 'wood' ? grained(longest(s)) : shape;
    if (this.state === 'ok') {
      this.add(own, region, color, p, s, r, 0, rep);
      return;
    }
    const broken = this.state === 'broken';
    if (broken && !big && draw() < 0.18) return;
    // A banner's colour may stand for that of any legion, so that no fire may change it.
    const burnt = draw() < (broken ? 0.6 : 0.4) && region !== 'cloth';
    if (whole) this.crack(p, s, r);
    let [at, turn] = [p, r];
    if (broken && !big && draw() < 0.35) {
      turn = [r[0] + (draw() - 0.5) * 0.8, r[1], r[2] + (draw() - 0.5) * 0.9];
      at = [p[0], Math.max(0.3 * s[1], p[1] * (0.4 + 0.4 * draw())), p[2]];
    }
    this.add(own, region, burnt ? charred(color) : color, at, s, turn, 0, rep);
  }

  /** Two dark cracks that cross on both faces of a board. */
  private crack(p: Vec3, s: Vec3, r: Vec3): void {
    const thin = s.indexOf(Math.min(...s));
    const [a, b] = [0, 1, 2].filter((axis) => axis !== thin) as [number, number];
    if (s[thin]! >= 0.16 || s[a]! <= 0.45 || s[b]! <= 0.45) return;
    const board = new Matrix4().makeRotationFromEuler(new Euler(...r)).setPosition(...p);
    for (const side of [-1, 1]) {
      const [size, turn, at] = [
        [0, 0, 0],
        [0, 0, 0],
        [0, 0, 0],
      ] as [number, number, number][];
      size![thin] = 1.15 * s[thin]!;
      size![a] = 0.55 * s[a]!;
      size![b] = 0.03;
      turn![thin] = 0.7 * side;
      at![a] = 0.12 * side * s[a]!;
      at![b] = 0.1 * s[b]!;
      this.add(box(), 'eye', BLACK, at!, size!, turn);
      this.pieces.at(-1)!.matrix.premultiply(board);
    }
  }
}
