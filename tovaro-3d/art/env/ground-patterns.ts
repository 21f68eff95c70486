/** What each kind of ground looks like, pixel by pixel: seamless squares of 256 × 256. */

import { lerp, smooth01 } from '../../core/motion.ts';
import { cobbleLayout, FLOWER_COLOURS, flagstoneLayout, flowerLayout } from './ground-layouts.ts';
import { cellValue, draws, FIELD, type Field, noiseField, sample } from './noise-field.ts';

/** The colour being mixed for one pixel, 0 to 255. */
export class Dab {
  r = 0;
  g = 0;
  b = 0;

  set(r: number, g: number, b: number): this {
    this.r = r;
    this.g = g;
    this.b = b;
    return this;
  }

  shade(k: number): this {
    return this.set(this.r * k, this.g * k, this.b * k);
  }

  tint(r: number, g: number, b: number): this {
    return this.set(this.r * r, this.g * g, this.b * b);
  }

  towards(r: number, g: number, b: number, t: number): this {
    return this.set(lerp(this.r, r, t), lerp(this.g, g, t), lerp(this.b, b, t));
  }
}

type Painter = (x: number, y: number, dab: Dab) => void;

/** 0 at `from`, 1 at `to`, eased between; falls when `from` is the greater. */
const ease = (from: number, to: number, value: number) => smooth01((value - from) / (to - from));

const TURN = (2 * Math.PI) / FIELD;

/** What all patterns share; the number tells how many cells a side has. */
interface Noise {
  n4: Field;
  n8: Field;
  n16: Field;
  n32: Field;
  n64: Field;
  white: Field;
  grain(x: number, y: number): number;
}

function makeNoise(): Noise {
  const field = (cells: number, seed: number) => noiseField(cells, draws(seed));
  const n64 = field(64, 15);
  const white = Float32Array.from({ length: FIELD * FIELD }, draws(99));
  const grain = (x: number, y: number) => 0.6 * sample(n64, x, y) + 0.4 * sample(white, x, y);
  return { n4: field(4, 11), n8: field(8, 12), n16: field(16, 13), n32: field(32, 14), n64, white, grain };
}

type Pattern = (noise: Noise) => Painter;
type Rgb = readonly [number, number, number];

const brick: Pattern =
  ({ n4, n8, grain }) =>
  (x, y, dab) => {
    const row = Math.floor(y / 16);
    const u = x + 16 * (row % 2);
    const bx = Math.floor(u / 32) % 8;
    const fx = u % 32;
    const fy = y % 16;
    const joint = Math.min(fx, 31 - fx, 1.6 * fy, 1.6 * (15 - fy));
    if (joint < 1.6) {
      const worn = sample(n4, x, y);
      // Dust has filled most joints: an even grid of dark lines would be louder than all that stands on it.
      dab
        .set(136, 116, 92)
        .towards(124, 126, 86, ease(0.6, 0.85, worn))
        .towards(170, 144, 114, 0.8 * ease(0.62, 0.36, worn));
      return;
    }
    const h = cellValue(bx, row, 1) - 0.5;
    const h2 = cellValue(bx, row, 2) - 0.5;
    dab.set(178 + 20 * h + 14 * h2, 150 + 15 * h - 8 * h2, 118 + 11 * h - 14 * h2);
    dab.shade(0.88 + 0.2 * grain(x, y) + 0.12 * ease(0.5, 0.8, sample(n8, x, y)));
    if (joint < 2.6) dab.shade(0.93);
  };

function meadow({ n4, n8, n16, n32, n64, white, grain }: Noise, mown: boolean, flowers: Uint8Array): Painter {
  // Shifted like this, no row or column is brighter than the others: seen from above, that would be a grid.
  return (x, y, dab) => {
    const wide = 0.3 * sample(n4, x + 158, y + 228) + 0.35 * sample(n16, x + 223, y + 216);
    const n = wide + 0.15 * sample(n64, x, y) + 0.2 * grain(x, y);
    const dry = ease(0.6, 0.8, sample(n8, x + 78, y + 185)) * (mown ? 0.15 : 0.38);
    const lush = 0.5 * ease(0.3, 0.1, sample(n16, x + 142, y + 132));
    dab.set(112, 152, 74).shade(0.86 + 0.26 * n);
    dab.tint(1 + 0.28 * dry, 1 + 0.06 * dry, 1 - 0.25 * dry).tint(1 - 0.2 * lush, 1 - 0.06 * lush, 1 - 0.18 * lush);
    const blade = sample(white, x, y);
    if (mown) {
      dab.shade(Math.floor(((x + y) % 256) / 32) % 2 === 1 ? 1.05 : 0.96);
      if (ease(0.72, 0.82, sample(n32, x, y)) > 0.5 && blade > 0.5) dab.tint(0.9, 1.08, 1);
    }
    if (blade > 0.9 && sample(white, x, y + 1) > 0.4) dab.tint(0.78, 0.84, 0.78);
    else if (blade < 0.06) dab.tint(1.12, 1.12, 1.05);
    const flower = flowers[y * FIELD + x]!;
    if (flower > 0) dab.set(...FLOWER_COLOURS[flower - 1]!);
  };
}

const farm: Pattern =
  ({ n16, grain }) =>
  (x, y, dab) => {
    const ridge = ease(0.35, 0.5, Math.abs((y % 42.67) / 42.67 - 0.5));
    dab.set(128, 100, 70).towards(150, 120, 84, ridge);
    dab.shade(0.86 + 0.14 * sample(n16, x, y) + 0.08 * (grain(x, y) - 0.5));
  };

const water: Pattern =
  ({ n16 }) =>
  (x, y, dab) => {
    const ripple =
      0.5 * Math.sin(3 * TURN * x + 1.5 * Math.sin(2 * TURN * y)) + 0.5 * Math.sin(5 * TURN * y + TURN * x);
    dab.set(92, 150, 170).shade(0.92 + 0.07 * ripple + 0.06 * (sample(n16, x, y) - 0.5));
  };

const forest: Pattern =
  ({ n8, n16, grain }) =>
  (x, y, dab) => {
    dab.set(104, 128, 70).shade(0.82 + 0.22 * sample(n16, x, y) + 0.12 * (grain(x, y) - 0.5));
    const cx = Math.floor(x / 5) % 52;
    const cy = Math.floor(y / 5) % 52;
    if (cellValue(cx, cy, 5) > 0.92 && ((x % 5) - 2.5) ** 2 / 5 + ((y % 5) - 2.5) ** 2 / 2 < 1) {
      const leaf = cellValue(cx, cy, 6);
      if (leaf < 0.4) dab.set(196, 150, 64);
      else if (leaf < 0.7) dab.set(170, 104, 52);
      else dab.set(128, 92, 52);
    }
    if (sample(n8, x, y + 100) > 0.68) dab.tint(0.85, 1.05, 0.8);
  };

const rock: Pattern =
  ({ n8, n16, n32, grain }) =>
  (x, y, dab) => {
    const n = 0.4 * sample(n8, x, y) + 0.35 * sample(n32, x, y) + 0.25 * grain(x, y);
    dab.set(146, 138, 124).shade(0.72 + 0.4 * n);
    if (Math.abs(sample(n16, x, y) - 0.5) < 0.012) dab.shade(0.6);
  };

const sand: Pattern =
  ({ n8, white, grain }) =>
  (x, y, dab) => {
    const ripple = 0.5 * Math.sin(9 * TURN * y + 5 * sample(n8, x, y)) + 0.5;
    dab.set(222, 204, 160).shade(0.93 + 0.05 * ripple + 0.06 * (grain(x, y) - 0.5));
    if (sample(white, x, y) > 0.997) dab.set(246, 236, 224);
  };

const flag: Pattern = ({ n16, grain }) => {
  const stoneAt = flagstoneLayout(draws(7));
  return (x, y, dab) => {
    const stone = stoneAt(x, y);
    if (stone.edge < 1.5) {
      dab.set(158, 148, 128);
      return;
    }
    let v = 0.92 + 0.1 * cellValue(stone.index, stone.top, 4);
    v += 0.1 * (grain(x, y) - 0.5) + 0.06 * (sample(n16, x, y) - 0.5);
    if (stone.edge < 6) v *= 0.93 + 0.012 * stone.edge;
    dab.set(196, 186, 166).shade(v);
    if (cellValue(stone.index, stone.top, 9) > 0.5) dab.tint(1.03, 1, 0.96);
    const crack = Math.abs(stone.across - 0.9 * (y - stone.top) - 6) < 0.9;
    if (crack && cellValue(stone.index, stone.top, 5) > 0.8) dab.shade(0.7);
  };
};

function earth({ n8, n16, n32, white, grain }: Noise, colour: Rgb, pebbles: number, straw = false): Painter {
  return (x, y, dab) => {
    const n = 0.84 + 0.16 * sample(n16, x, y) + 0.1 * (sample(n32, x, y) - 0.5) + 0.1 * (grain(x, y) - 0.5);
    dab.set(...colour).shade(n);
    if (sample(white, x, y) > 1 - pebbles) dab.shade(cellValue(x, y, 7) > 0.5 ? 1.25 : 0.7);
    if (sample(white, x, y + 1) > 1 - 0.6 * pebbles) dab.shade(0.85);
    if (ease(0.7, 0.8, sample(n8, x + 40, y)) > 0.5) dab.tint(0.9, 0.9, 0.92);
    if (!straw || Math.abs((x % 6) - 3 - 1.5 * ((y % 3) - 1)) >= 1.3) return;
    if (cellValue(Math.floor(x / 6) % 43, Math.floor(y / 3) % 86, 8) > 0.965) dab.set(214, 178, 98);
  };
}

const mud: Pattern =
  ({ n8, n16, n32, white, grain }) =>
  (x, y, dab) => {
    dab.set(118, 142, 74).shade(0.84 + 0.2 * sample(n16, x, y) + 0.1 * (grain(x, y) - 0.5));
    const wet = 0.7 * sample(n8, x + 7, y + 3) + 0.3 * sample(n32, x, y);
    if (wet > 0.76) {
      dab.towards(84, 98, 104, ease(0.76, 0.8, wet));
      if (wet < 0.79) dab.set(dab.r + 26, dab.g + 26, dab.b + 24);
    } else if (sample(n16, x + 50, y) > 0.66 && sample(white, x, y) > 0.75) dab.set(92, 122, 64);
  };

const pier: Pattern =
  ({ n64 }) =>
  (x, y, dab) => {
    const plank = Math.floor(y / 21.33);
    const fy = y - 21.33 * plank;
    const u = x + 256 * cellValue(plank, 0, 3);
    const end = u % 128;
    const fibre = 0.5 * Math.sin(0.09 * u + 3 * Math.sin(0.013 * u + plank) + 0.6 * fy) + 0.5;
    const h = cellValue(plank, Math.floor((u % 256) / 128), 4);
    dab.set(150, 112, 76).shade((0.8 + 0.25 * h) * (0.9 + 0.12 * fibre) * (0.95 + 0.08 * sample(n64, x, y)));
    if (fy < 1.6 || fy > 20.2) dab.shade(0.45);
    if (end < 1.5 || end > 126.5) dab.shade(0.55);
    const nailed = Math.abs(end - 6) < 1.3 || Math.abs(end - 122) < 1.3;
    if (nailed && (Math.abs(fy - 5) < 1.3 || Math.abs(fy - 16) < 1.3)) dab.set(70, 66, 62);
  };

const cobbles: Pattern = ({ grain }) => {
  const cobbleAt = cobbleLayout();
  return (x, y, dab) => {
    const g = grain(x, y);
    const { distance, tone } = cobbleAt(x, y);
    if (distance >= 1) dab.set(110 + 20 * g, 96 + 18 * g, 74 + 14 * g);
    else dab.set(170, 162, 148).shade((0.78 + 0.3 * tone) * (1.08 - 0.25 * distance * distance) * (0.94 + 0.1 * g));
  };
};

/** The sixteen patterns by kind of ground. Making them computes the noise they share. */
export function groundPatterns(): Painter[] {
  const noise = makeNoise();
  const inPatches = (x: number, y: number) => sample(noise.n8, Math.floor(x), Math.floor(y)) >= 0.5;
  return [
    (_x, _y, dab) => dab.set(255, 255, 255),
    brick(noise),
    meadow(noise, false, flowerLayout(70, draws(21), inPatches)),
    farm(noise),
    water(noise),
    forest(noise),
    rock(noise),
    sand(noise),
    flag(noise),
    earth(noise, [178, 152, 112], 0.02),
    mud(noise),
    earth(noise, [170, 140, 98], 0.012, true),
    pier(noise),
    cobbles(noise),
    earth(noise, [204, 184, 142], 0.035),
    meadow(noise, true, flowerLayout(34, draws(22), inPatches)),
  ];
}
