/** What the fields, woods and mountains need: granary, stable, mine, and the huts of those who work there. */

import { MeshLambertMaterial } from 'three';
import { shared } from '../../../core/dispose.ts';
import { facetMaterial, type Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { solid } from '../../../core/shapes.ts';
import { glow } from '../../kit/glow.ts';
import { add, box, cone, cyl, lantern, sph, steps } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { cart } from '../../props/carts.ts';
import { sack } from '../../props/goods.ts';
import { DOOR, type House } from '../houses/house.ts';
import { stoneHouse } from '../houses/stone-house.ts';
import { teakHouse } from '../houses/teak-house.ts';
import { type Builder, GOLD, type Official, TEAK } from './official.ts';

const LOG = 0x8a5a32;

export const granary: Builder = ({ pieces: p, w, d }) => {
  // The heights build on one another: posts up to 1, the deck around 1.05, the store from 1.1 to
  // 3.1, and the roof from there.
  const [bw, bd] = [0.7 * w, 0.6 * d];
  for (const x of BOTH)
    for (const z of BOTH) cyl(p, [x * (bw / 2 - 0.2), 0.5, z * (bd / 2 - 0.2)], [0.25, 1, 0.25], TEAK);
  box(p, [0, 1.05, 0], [bw + 0.2, 0.12, bd + 0.2], TEAK);
  box(p, [0, 2.1, 0], [bw, 2, bd], 0x9a7048);
  roofTier(p, [0, 3.1, 0], [bw + 1.2, 1.8, bd + 1.2], { colour: 0xb8a060, trim: 0x8a6a3a, hang: true });
  steps(p, [0, bd / 2 + 0.2], { top: 1.05, n: 4, w: 1.2, colour: TEAK });
  box(p, [0, 1.85, bd / 2 + 0.01], [0.9, 1.5, 0.04], DOOR);
  // Air for the grain, under the eaves.
  const back = p.frame([0, 2.55, -bd / 2 - 0.01], Math.PI);
  // Three vents, spread with the store's width; three slats lie a little in front of each.
  for (const i of range(3)) {
    box(back, [(i - 1) * 0.3 * bw, 0, 0], [0.9, 0.6, 0.05], TEAK);
    for (const j of range(3)) box(back, [(i - 1) * 0.3 * bw, 0.18 * (j - 1), 0.03], [0.78, 0.09, 0.04], 0x5a3a22);
  }
  // Sacks of grain: four on the ground, one on top.
  for (const i of range(5)) {
    // The fifth sack lies at 0.93, midway between the second at 0.62 and the third at 1.24, and so
    // rests on both.
    const [x, y] = i < 4 ? [0.62 * i, 0] : [0.93, 0.44];
    sack(p, [x - 3.2, y, bd / 2 + 0.6], 1.35);
  }
  return null;
};

export const stable: Builder = ({ pieces: p, w, d }) => {
  // Four pairs of posts, the outer ones 1 inside the plot's edge: a width of 8 puts them at -3,
  // -1, 1 and 3.
  for (const i of range(4))
    for (const side of BOTH) cyl(p, [-w / 2 + 1 + (i * (w - 2)) / 3, 1.3, side * (d / 2 - 1)], [0.25, 2.6, 0.25], TEAK);
  roofTier(p, [0, 2.6, 0], [w - 0.6, 1.4, d - 0.8], { colour: 0x8a4a2a, trim: GOLD, hang: true });
  const back = -d / 2 + 1.4;
  // The lower bound keeps the trough's length positive on a plot 3 wide or less.
  box(p, [0, 0.35, back], [Math.max(1, w - 3), 0.5, 0.6], TEAK);
  for (const i of range(6)) box(p, [-w / 2 + 2.2 + i, 0.65, back], [0.3, 0.12, 0.2], 0xe8d84a);

  cart(p.frame([w / 2 - 2.2, 0, d / 2 - 1.6]), 1.4, 1.9);
  return null;
};

const GEMS = [0xffffff, 0xb88aff, 0x8ad8ff, 0xff9ad8, 0x9affc8] as const;

/** Clusters grow out of the rock, all around but at its mouth. */
function crystals(p: Pieces, w: number, d: number): void {
  for (const k of range(9)) {
    // Angle 0 points to +z, where the mouth is. Nine clusters run from 0.75 to 2π - 0.75, which
    // leaves 0.75 free on either side of it.
    const a = 0.75 + (k * (2 * Math.PI - 1.5)) / 8;
    const y = 0.35 + 0.6 * (k % 3);
    // How wide the rock is at this height, as a share of its widest: its middle is at 0.9 and its
    // half height 1.2. The factor 0.95 sinks the roots into it. For y = 1.55 this gives about 0.8.
    // A y beyond 2.1 would make the root NaN.
    const r = 0.95 * Math.sqrt(1 - ((y - 0.9) / 1.2) ** 2);
    // Half the rock's width and depth, and its shift of -0.4, are repeated here; change them
    // together with the sphere in mineCave.
    const at = [0.55 * w * r * Math.sin(a), y, 0.5 * d * r * Math.cos(a) - 0.4] as const;
    const cluster = p.frame(at, a, 1.5);
    for (const j of range(3)) {
      const tall = j === 1;
      const at = [0.12 * (j - 1), tall ? 0.28 : 0.2, 0] as const;
      cone(cluster, at, [0.14, tall ? 0.62 : 0.42, 0.14], glow(GEMS[(k + j) % 5]!, 0.35), [0, 0, 0.3 * (j - 1)]);
    }
  }
}

export const mineCave: Builder = ({ pieces: p, w, d, record }) => {
  const crystal = record.id.includes('crystal');
  // The rock's foremost point is at d / 2 - 0.4. The dark slab begins there and comes forward, so
  // the rock does not cover it.
  const mouth = d / 2 - 0.3;
  // Just the rock is drawn with this material; timber, lantern and cart go to p itself.
  const rock = p.in(facetMaterial);
  sph(rock, [0, 0.9, -0.4], [1.1 * w, 2.4, d], 0x7a7064);
  add(rock, solid(), [-0.42 * w, 0.5, 0.25 * d], [1.6, 1.4, 1.4], 0x8a8074, 0.5);
  add(rock, solid(), [0.45 * w, 0.4, 0.18 * d], [1.4, 1.2, 1.2], 0x6a6258, 2);
  box(p, [0, 0.8, mouth], [1.4, 1.5, 0.2], 0x1a1410);
  for (const side of BOTH) box(p, [0.75 * side, 0.85, mouth + 0.1], [0.18, 1.7, 0.18], TEAK);
  box(p, [0, 1.72, mouth + 0.1], [1.8, 0.18, 0.2], TEAK);
  lantern(p, [0.95, 1.45, mouth + 0.25]);

  // Hides the imported cart() for the rest of this builder: here the name is a frame, and the
  // wagon is a plain box.
  const cart = p.frame([0.9, 0, d / 2 + 0.5]);
  box(cart, [0, 0.4, 0], [0.7, 0.4, 0.9], 0x5a5a5e);
  const load = crystal ? [0xb88aff, 0x8ad8ff, 0xffffff] : [0x8a6a4a, 0x8a6a4a, 0x8a6a4a];
  for (const [i, colour] of load.entries()) sph(cart, [0.15 * (i - 1), 0.65, 0], [0.22, 0.2, 0.22], colour);
  if (crystal) crystals(p, w, d);
  return null;
};

/** Those who work in the country live like everybody, with their things at the door. */
function home({ pieces, anim, w, d }: Official, house: (house: House) => void): void {
  // The house models are scaled by a quarter of the plot's shorter side: 8 by 6 gives 1.5. Empty
  // extras keep all their optional plants, and the windows are lit at any hour.
  house({ pieces: pieces.frame([0, 0, 0], 0, Math.min(w, d) / 4), anim, extras: {}, lit: true });
}

export const lumberHut: Builder = (o) => {
  home(o, teakHouse);
  for (const i of range(5)) {
    // Three logs below and two above, lying on the first and second, higher by one log's thickness
    // of 0.28. They go into the plot's own pieces, so they do not grow with the house.
    const above = i >= 3;
    const at = [o.w / 2 - 0.3, above ? 0.43 : 0.15, -0.6 + 0.3 * (i % 3)] as const;
    cyl(o.pieces, at, [0.28, 1.2, 0.28], LOG, [Math.PI / 2, 0, 0]);
  }
  return null;
};

/**
 * The net needs a material of its own to be seen through. Vertex colours stay on, because the box
 * brings its colour that way.
 */
const net = shared(new MeshLambertMaterial({ vertexColors: true, transparent: true, opacity: 0.6, name: 'net' }));

export const fisherHut: Builder = (o) => {
  const { pieces: p, d } = o;
  home(o, teakHouse);
  for (const x of [0, 1.4]) cyl(p, [x, 0.8, d / 2 - 0.2], [0.06, 1.6, 0.06], TEAK);
  // As wide as the poles are apart, with its middle halfway between them at 0.7.
  box(p.in(net), [0.7, 1.2, d / 2 - 0.2], [1.4, 0.9, 0.02], 0x8a9a8a);
  return null;
};

export const farmOffice: Builder = (o) => {
  home(o, stoneHouse);
  return null;
};
