/** What vendors hold: the goods and tools of their trade, built around the hand. */

import { IcosahedronGeometry, OctahedronGeometry } from 'three';
import type { Region } from '../../../art/war/atlas-cells.ts';
import { type Builder, PART } from '../../../art/war/builder.ts';
import { dome, patch, plate, rod } from '../../../art/war/troops/shapes.ts';
import { lookup } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { box, ring, sharedShape, sphere } from '../../../core/shapes.ts';

const WHITE = 0xffffff;
const SIDE: Vec3 = [0, 0, Math.PI / 2];
const FLAT: Vec3 = [Math.PI / 2, 0, 0];
const lump = () => sharedShape('lump', () => new IcosahedronGeometry(0.5));
const crystal = () => sharedShape('crystal', () => new OctahedronGeometry(0.5));
const bowl = (full: boolean) => patch(full ? 10 : 6, full ? 4 : 2, 0.5, 1);
const hoop = (tube: number, around: number) => ring(tube, around, 5);

/** Adds a shape relative to the hand. */
type Put = (shape: ReturnType<typeof box>, region: Region, color: number, p: Vec3, s: Vec3, r?: Vec3) => void;
type PropBuilder = (put: Put, full: boolean) => void;

const shaft = (put: Put, length: number, lean: number, width = 0.03) =>
  put(rod(6), 'wood', WHITE, [0, 0.06, 0.04], [width, length, width], [lean, 0, 0]);

/** Where the upper end of a leaning shaft is. */
const endOf = (length: number, lean: number): Vec3 => [
  0,
  0.06 + (length / 2) * Math.cos(lean),
  0.04 + (length / 2) * Math.sin(lean),
];

function basket(put: Put, full: boolean): void {
  put(rod(full ? 10 : 6, 0.5, 0.4, true), 'rattan', WHITE, [0, 0.05, 0.08], [0.28, 0.18, 0.28]);
  put(rod(full ? 10 : 6), 'rattan', 0xd8b888, [0, -0.03, 0.08], [0.22, 0.02, 0.22]);
}

const PROPS: Readonly<Record<string, PropBuilder>> = {
  logs(put, full) {
    for (const [x, y, z] of [
      [0, 0.05, 0.04],
      [0.03, 0.05, 0.12],
      [-0.02, 0.12, 0.08],
    ] as const)
      put(rod(full ? 8 : 5), 'wood', 0xd8a870, [x, y, z], [0.08, 0.42, 0.08], SIDE);
  },
  stone: (put) => put(lump(), 'metal', 0x9a968e, [0, 0.09, 0.06], [0.2, 0.16, 0.18]),
  bamboo(put) {
    for (const x of [-0.05, 0, 0.05])
      put(rod(6), 'rattan', 0x9ac060, [x, 0.14, 0.05], [0.04, 0.6, 0.04], [-0.15, 0, x * 3]);
  },
  shovel(put) {
    shaft(put, 0.62, -0.2);
    put(box(), 'metal', WHITE, [0, -0.28, 0.12], [0.14, 0.18, 0.02], [-0.2, 0, 0]);
  },
  sack(put) {
    put(sphere(8, 6), 'cloth', 0xd8c890, [0, 0.12, 0.08], [0.26, 0.3, 0.22]);
    put(rod(6, 0, 0.5), 'rope', WHITE, [0, 0.29, 0.08], [0.1, 0.1, 0.1]);
  },
  ore(put, full) {
    put(lump(), 'metal', 0x7a6a5a, [0, 0.09, 0.06], [0.18, 0.15, 0.16]);
    if (full) put(crystal(), 'gem', 0x8ad8ff, [0.03, 0.18, 0.08], [0.06, 0.1, 0.06], [0.2, 0, -0.3]);
  },
  rope: (put, full) => put(hoop(0.14, full ? 12 : 6), 'rope', WHITE, [0, 0.06, 0.09], [0.24, 0.24, 0.3], [0.4, 0, 0]),
  brick(put) {
    for (let i = 0; i < 3; i++)
      put(box(), 'leather', 0xc06040, [0.01 * (i % 2), 0.05 + 0.065 * i, 0.06], [0.2, 0.06, 0.1], [0, 0.1 * i, 0]);
  },
  basket(put, full) {
    basket(put, full);
    const fruit = [0xf2c040, 0xe85a3a, 0x8ac040];
    if (full)
      fruit.forEach((colour, i) => {
        put(sphere(7, 5), 'fur', colour, [0.07 * (i - 1), 0.13, 0.08 + 0.04 * (i % 2)], [0.09, 0.09, 0.09]);
      });
  },
  rattan: basket,
  ladle(put, full) {
    shaft(put, 0.4, -0.3, 0.025);
    put(bowl(full), 'metal', WHITE, [0, 0.27, -0.03], [0.12, 0.1, 0.12]);
  },
  fruit(put, full) {
    put(rod(full ? 10 : 6, 0.5, 0.42, true), 'rattan', WHITE, [0, 0.05, 0.08], [0.3, 0.12, 0.3]);
    put(rod(full ? 10 : 6), 'rattan', WHITE, [0, 0.02, 0.08], [0.26, 0.02, 0.26]);
    for (const [i, colour] of [0xf0b030, 0x7ab040, 0xe84a2a, 0xa060c0].slice(0, full ? 4 : 2).entries()) {
      const a = i * 1.57 + 0.4;
      put(sphere(7, 5), 'fur', colour, [0.06 * Math.cos(a), 0.1, 0.08 + 0.06 * Math.sin(a)], [0.1, 0.1, 0.1]);
    }
  },
  skewer(put) {
    for (const x of [-0.05, 0, 0.05]) {
      put(rod(4), 'wood', WHITE, [x, 0.14, 0.04], [0.012, 0.36, 0.012]);
      for (let i = 0; i < 3; i++)
        put(sphere(6, 4), 'leather', 0xc06a3a, [x, 0.18 + 0.05 * i, 0.04], [0.05, 0.05, 0.05]);
    }
  },
  mango(put) {
    put(sphere(8, 6), 'fur', 0xf2c040, [0, 0.09, 0.06], [0.16, 0.12, 0.12], [0, 0, 0.4]);
    put(sphere(7, 5), 'fur', 0x7ab040, [0.08, 0.07, 0.1], [0.12, 0.09, 0.09], [0, 0, -0.4]);
  },
  steamer(put, full) {
    for (const y of [0.04, 0.12]) put(rod(full ? 12 : 6), 'rattan', WHITE, [0, y, 0.1], [0.32, 0.08, 0.32]);
    put(dome(full ? 12 : 6, 3), 'rattan', WHITE, [0, 0.16, 0.1], [0.32, 0.2, 0.32]);
  },
  fan(put, full) {
    put(rod(5), 'wood', WHITE, [0, 0.06, 0.04], [0.02, 0.18, 0.02]);
    put(plate(full ? 14 : 7), 'rattan', WHITE, [0, 0.22, 0.05], [0.26, 0.22, 0.02], [0, 0, 0.5]);
  },
  noodle(put, full) {
    put(bowl(full), 'ivory', 0xf4ece0, [0, 0.13, 0.08], [0.24, 0.22, 0.24]);
    put(rod(full ? 10 : 6), 'fur', 0xf0d080, [0, 0.12, 0.08], [0.21, 0.01, 0.21]);
    for (const x of [0.02, 0.05]) put(rod(4), 'wood', WHITE, [x, 0.2, 0.06], [0.01, 0.22, 0.01], [-0.5, 0, -0.3]);
  },
  coconut(put) {
    put(sphere(8, 6), 'leather', 0x6a4a2a, [0, 0.1, 0.07], [0.2, 0.2, 0.2]);
    put(rod(5), 'fur', 0xff6a8a, [0.03, 0.22, 0.07], [0.015, 0.14, 0.015], [0, 0, -0.3]);
  },
  tea(put) {
    put(rod(8, 0.5, 0.36), 'fur', 0xf0a040, [0, 0.11, 0.06], [0.12, 0.2, 0.12]);
    put(rod(5), 'fur', WHITE, [0.02, 0.24, 0.06], [0.014, 0.14, 0.014], [0, 0, -0.25]);
  },
  hammer(put) {
    shaft(put, 0.4, -0.3);
    put(box(), 'metal', WHITE, endOf(0.4, -0.3), [0.18, 0.08, 0.08], [-0.3, 0, 0]);
  },
  halter(put, full) {
    put(hoop(0.07, full ? 12 : 6), 'leather', 0x5a3418, [0, 0.02, 0.08], [0.24, 0.3, 0.24]);
    put(hoop(0.16, 8), 'metal', WHITE, [0, -0.14, 0.08], [0.07, 0.07, 0.07], FLAT);
  },
  hook(put) {
    shaft(put, 0.44, -0.25, 0.025);
    const [x, y, z] = endOf(0.44, -0.25);
    put(ring(0.12, 10, 5, 1.2 * Math.PI), 'gold', WHITE, [x, y + 0.05, z], [0.12, 0.12, 0.12], [0, Math.PI / 2, 0]);
  },
  whetstone(put) {
    put(box(), 'metal', 0x8a8478, [0, 0.05, 0.07], [0.26, 0.06, 0.1]);
    put(box(), 'metal', WHITE, [0.02, 0.09, 0.07], [0.3, 0.015, 0.05], [0, 0.15, 0]);
  },
  saw(put) {
    put(box(), 'metal', WHITE, [0.16, 0.06, 0.05], [0.4, 0.1, 0.01]);
    put(box(), 'wood', WHITE, [-0.05, 0.06, 0.05], [0.08, 0.14, 0.04]);
  },
  axe(put) {
    shaft(put, 0.44, -0.25);
    const [, y, z] = endOf(0.4, -0.25);
    put(box(), 'metal', WHITE, [0.06, y, z], [0.16, 0.12, 0.02], [-0.25, 0, 0]);
  },
  pick(put) {
    shaft(put, 0.44, -0.25);
    put(rod(6), 'metal', WHITE, endOf(0.42, -0.25), [0.03, 0.3, 0.03], SIDE);
  },
  chisel(put, full) {
    put(rod(6), 'wood', WHITE, [0, 0.1, 0.04], [0.025, 0.16, 0.025], [-0.4, 0, 0]);
    put(box(), 'metal', WHITE, [0, 0, 0.08], [0.02, 0.1, 0.02], [-0.4, 0, 0]);
    if (full) put(box(), 'carve', WHITE, [-0.1, -0.02, 0.12], [0.16, 0.16, 0.03], [-0.3, 0.2, 0]);
  },
  cloth(put) {
    for (const [i, colour] of [0xd04a6a, 0x3a8ac8, 0xe0b040].entries())
      put(rod(7), 'cloth', colour, [0, i < 2 ? 0.05 : 0.11, 0.05 + 0.07 * (i < 2 ? i : 0.5)], [0.07, 0.3, 0.07], SIDE);
  },
  vase(put, full) {
    const sides = full ? 10 : 6;
    put(rod(sides, 0.45, 0.3), 'leather', 0xc07a4a, [0, 0.07, 0.07], [0.26, 0.1, 0.26]);
    put(rod(sides, 0.24, 0.45), 'leather', 0xc07a4a, [0, 0.17, 0.07], [0.26, 0.1, 0.26]);
    put(rod(sides, 0.34, 0.24), 'leather', 0xd08a58, [0, 0.25, 0.07], [0.26, 0.06, 0.26]);
  },
  lantern(put, full) {
    put(rod(4), 'rope', WHITE, [0, -0.08, 0.08], [0.01, 0.2, 0.01]);
    put(sphere(full ? 8 : 5, full ? 6 : 4), 'capar', WHITE, [0, -0.24, 0.08], [0.18, 0.22, 0.18]);
  },
  pole(put) {
    const turn: Vec3 = [0, 0.6, Math.PI / 2];
    put(rod(6), 'wood', WHITE, [0, 0.12, 0], [0.025, 0.9, 0.025], turn);
    for (const side of [-1, 1]) {
      const [x, z] = [0.36 * side * Math.cos(0.6), -0.36 * side * Math.sin(0.6)];
      put(rod(4), 'rope', WHITE, [x, 0.05, z], [0.008, 0.16, 0.008]);
      put(rod(8, 0.5, 0.4), 'rattan', WHITE, [x, -0.08, z], [0.2, 0.14, 0.2]);
    }
  },
  garland(put, full) {
    put(hoop(0.1, full ? 14 : 6), 'fur', WHITE, [0, -0.02, 0.08], [0.24, 0.32, 0.24]);
    if (full)
      for (let i = 0; i < 4; i++) {
        const a = i * 1.57;
        const p: Vec3 = [0.12 * Math.cos(a), -0.02 + 0.16 * Math.sin(a), 0.1];
        put(sphere(6, 4), 'fur', i % 2 ? 0xffd040 : 0xff6a8a, p, [0.05, 0.05, 0.05]);
      }
  },
  krathong(put, full) {
    put(rod(full ? 10 : 6), 'rattan', 0x8ac050, [0, 0.05, 0.09], [0.26, 0.05, 0.26]);
    for (let i = 0; i < (full ? 6 : 3); i++) {
      const a = (i * 2 * Math.PI) / (full ? 6 : 3);
      const p: Vec3 = [0.07 * Math.sin(a), 0.11, 0.09 + 0.07 * Math.cos(a)];
      put(rod(5, 0, 0.5), 'fur', 0xffa0c0, p, [0.07, 0.12, 0.04], [0.5 * Math.cos(a), a, -0.5 * Math.sin(a)]);
    }
    put(rod(6), 'ivory', 0xfff4dc, [0, 0.14, 0.09], [0.025, 0.14, 0.025]);
  },
  seeds(put, full) {
    put(sphere(8, 6), 'cloth', 0xc8b080, [0, 0.09, 0.07], [0.2, 0.22, 0.18]);
    if (full)
      for (let i = 0; i < 4; i++)
        put(sphere(5, 4), 'leather', 0x7a5a3a, [0.04 * (i - 1.5), 0.2, 0.07 + 0.02 * (i % 2)], [0.03, 0.03, 0.03]);
  },
  incense(put) {
    put(rod(8), 'gold', WHITE, [0, 0.06, 0.06], [0.1, 0.06, 0.1]);
    for (const x of [-0.02, 0, 0.02]) put(rod(4), 'fur', 0xc83a2a, [x, 0.2, 0.06], [0.01, 0.3, 0.01], [0, 0, -4 * x]);
  },
  kite(put) {
    put(rod(4), 'rope', WHITE, [0, 0.16, 0.04], [0.008, 0.3, 0.008]);
    put(plate(4), 'capar', WHITE, [0, 0.42, 0.04], [0.3, 0.38, 0.01]);
  },
  drum(put, full) {
    put(rod(full ? 10 : 6), 'capar', WHITE, [0, 0.08, 0.09], [0.22, 0.16, 0.22]);
    put(rod(full ? 10 : 6), 'leather', 0xf0e0c0, [0, 0.165, 0.09], [0.21, 0.012, 0.21]);
  },
  stool(put) {
    put(rod(10), 'wood', WHITE, [0, 0.16, 0.08], [0.2, 0.04, 0.2]);
    for (let i = 0; i < 3; i++) {
      const a = i * 2.09;
      put(rod(5), 'wood', WHITE, [0.07 * Math.cos(a), 0.07, 0.08 + 0.07 * Math.sin(a)], [0.02, 0.14, 0.02]);
    }
  },
};

/** Builds a prop at the hand; an unknown word leaves the hand empty. */
export function addProp(b: Builder, word: string, [x, y, z]: Vec3, full: boolean): void {
  const put: Put = (shape, region, color, p, s, r) => {
    b.add(shape, region, color, [x + p[0], y + p[1], z + p[2]], s, r, PART.weapon);
  };
  lookup(PROPS, word, undefined)?.(put, full);
}
