/** A legion's fortified camp, in its colour and under its flag. The gate looks towards +z. */

import { BOTH, range } from '../../../core/series.ts';
import { pyramid } from '../../../core/shapes.ts';
import type { FlagSite } from '../../kit/flag.ts';
import { keepMoving } from '../../kit/moving.ts';
import { add, box, cyl, lantern } from '../../kit/prims.ts';
import { stake } from '../../kit/shapes.ts';
import { campfire, tent } from '../../props/camp.ts';
import { barrel, crate, sack } from '../../props/goods.ts';
import { buildCamp, type CampKind } from '../../war/camps/camp.ts';
import { banner, rack, teamFlag } from '../../war/camps/props.ts';
import type { TeamLook } from '../../war/flags/team-flag.ts';

const LOG = 0x8a6a42;
const LOG_OLD = 0x7a5c38;
const WOOD = 0x7a5232;
const DARK = 0x4a2e1a;
const EARTH = 0xb09a70;
const PATH = 0xc4b08c;
const THATCH = 0xc8a860;

interface Camp extends FlagSite {
  look: TeamLook;
  /** Half of its side. */
  h: number;
}

/** Half of the gate's width. */
const GATE = 1.6;

function palisade({ pieces: p, h, low }: Camp): void {
  const step = low ? 0.55 : 0.33;
  const n = Math.round((2 * h) / step);
  let i = 0;
  const put = (x: number, z: number): void => {
    const tall = 2.1 * (0.9 + 0.03 * ((37 * i) % 7));
    add(p, stake(), [x, 0, z], [0.3, tall, 0.3], i % 3 ? LOG : LOG_OLD, i++);
  };
  for (const k of range(n)) {
    const along = (2 * h * (k + 0.5)) / n - h;
    put(along, -h);
    if (Math.abs(along) > GATE + 0.2) put(along, h);
    for (const side of BOTH) put(side * h, along);
  }
  // Rails on the inside hold the stakes together.
  box(p, [0, 1.1, 0.18 - h], [2 * h, 0.1, 0.08], DARK);
  for (const side of BOTH) {
    box(p, [side * (h - 0.18), 1.1, 0], [0.08, 0.1, 2 * h], DARK);
    box(p, [(side * (h + GATE)) / 2, 1.1, h - 0.18], [h - GATE, 0.1, 0.08], DARK);
  }
}

function gate({ pieces, h, look }: Camp): void {
  const p = pieces.frame([0, 0, h]);
  for (const side of BOTH) {
    const house = p.frame([2.2 * side, 0, 0]);
    for (const x of BOTH) for (const z of BOTH) box(house, [0.45 * x, 1.9, 0.45 * z], [0.16, 3.8, 0.16], DARK);
    box(house, [0, 2.7, 0], [1.3, 0.12, 1.3], WOOD);
    for (const z of BOTH) {
      box(house, [0, 3, 0.58 * z], [1.3, 0.46, 0.06], WOOD);
      box(house, [0.58 * z, 3, 0], [0.06, 0.46, 1.3], WOOD);
    }
    add(house, pyramid(), [0, 4.2, 0], [1.7, 0.9, 1.7], THATCH);
    // The leaves stand open, inwards: the street belongs to those who pass.
    box(p, [1.55 * side, 1, -0.75], [0.08, 1.9, 1.4], WOOD, 0.15 * side);
    banner(p, [2.2 * side, 1.75, 0.58], 1.2, look);
    lantern(p.frame([1.35 * side, 2.55, 0.2], 0, 1.6), [0, 0, 0]);
  }
  box(p, [0, 3, 0], [4.9, 0.24, 0.24], DARK);
  add(p, pyramid(), [0, 3.35, 0], [3.1, 0.5, 0.9], THATCH);
}

/** Crossed stakes before the gate, where the slot leaves room for them. */
function barriers({ pieces, h }: Camp): void {
  for (const side of BOTH)
    for (const x of [3.6, 5]) {
      const p = pieces.frame([x * side, 0, h + 0.9]);
      box(p, [0, 0.36, 0], [1.2, 0.1, 0.1], DARK);
      for (const i of range(3))
        for (const lean of BOTH)
          add(p, stake(), [0.4 * (i - 1), 0, -0.34 * lean], [0.09, 1, 0.09], LOG, [0.75 * lean, 0, 0]);
    }
}

function tower({ pieces, look }: Camp, x: number, z: number): void {
  const p = pieces.frame([x, 0, z]);
  for (const a of BOTH) for (const b of BOTH) box(p, [0.52 * a, 2.5, 0.52 * b], [0.13, 5, 0.13], DARK);
  for (const a of BOTH) {
    box(p, [0, 1.6, 0.54 * a], [0.07, 1.5, 0.05], WOOD, [0, 0, 0.75 * a]);
    box(p, [0.54 * a, 1.6, 0], [0.05, 1.5, 0.07], WOOD, [0.75 * a, 0, 0]);
    box(p, [0, 4.05, 0.7 * a], [1.5, 0.07, 0.07], WOOD);
    box(p, [0.7 * a, 4.05, 0], [0.07, 0.07, 1.5], WOOD);
  }
  box(p, [0, 3.6, 0], [1.5, 0.12, 1.5], WOOD);
  add(p, pyramid(), [0, 5.35, 0], [1.9, 0.9, 1.9], THATCH);
  teamFlag(p, [0, 5.7, 0], 1.3, look, 0.6);
}

/** What stands where, its turn and size; the share is of half the camp's side. */
const BUILDINGS: readonly (readonly [kind: CampKind, from: number, x: number, z: number, turn: number, s: number])[] = [
  ['hall', 12, 0, -0.45, 0, 1],
  ['flagpole', 12, 0, 0.22, 0, 1],
  ['barracks', 16, -0.6, -0.08, 1, 0.8],
  ['warehouse', 16, 0.6, -0.08, -1, 0.85],
  ['workshop', 20, -0.6, 0.55, 1, 0.8],
  ['training_ground', 20, 0.6, 0.55, -1, 0.85],
];

function tents(h: number): (readonly [x: number, z: number, turn: number])[] {
  if (h < 8)
    return [
      [-h + 1.7, -h + 1.8, 0.3],
      [-h + 1.7, -0.6, 1.4],
      [h - 1.7, -h + 1.8, -0.3],
      [h - 1.7, -0.6, -1.4],
      [-h + 1.6, 0.5 * h, 1.7],
      [h - 1.6, 0.5 * h, -1.7],
    ];
  return [
    [-h + 2.6, -h + 1.6, 0.2],
    [-h + 4.2, -h + 1.5, 0],
    [h - 2.6, -h + 1.6, -0.2],
    [h - 4.2, -h + 1.5, 0],
    ...(h < 10
      ? []
      : ([
          [-h + 1.4, 0.25 * h, 1.57],
          [h - 1.4, 0.25 * h, -1.57],
        ] as const)),
  ];
}

function stores({ pieces: p, h, low }: Camp): void {
  for (const i of range(low ? 3 : 6)) {
    const at = [h - 1 - 0.55 * (i % 3), 0.04, -h + 3.1 + 0.6 * Math.floor(i / 3)] as const;
    if (i % 3 === 0) crate(p, at, 0.5, 0.1 * i);
    else if (i % 2) barrel(p, at);
    else sack(p, at);
  }
}

/** Built in portions: a large one has a thousand pieces. */
export function* campsite(site: FlagSite, size: number, look: TeamLook): Generator<void, void> {
  const side = size >= 20 ? 20 : size >= 16 ? 16 : 12;
  const h = side / 2 - 0.25;
  const camp: Camp = { ...site, look, h };
  const { pieces: p, low } = camp;
  if (!low) box(p, [0, 0.02, 0], [2 * h, 0.04, 2 * h], EARTH);
  box(p, [0, 0.045, 0.3 * h], [1.8, 0.02, 1.4 * h], PATH);
  palisade(camp);
  yield;
  gate(camp);
  if (side < 20) barriers(camp);
  for (const x of BOTH) for (const z of low ? [1] : BOTH) tower(camp, x * (h - 0.95), z * (h - 0.95));
  yield;
  for (const [kind, from, x, z, turn, s] of BUILDINGS) {
    if (side < from) continue;
    buildCamp(p.frame([x * h, 0.04, z * h], (turn * Math.PI) / 2, kind === 'hall' && side > 12 ? 1.15 : s), kind, look);
    yield;
  }
  for (const [i, spot] of tents(h)
    .slice(0, low ? 3 : 8)
    .entries())
    tent(p.frame([spot[0], 0, spot[1]], spot[2]), [1.55, 1.05, 1.7], i % 3 === 1 ? look.color : undefined);
  const fires =
    side < 16
      ? [
          [-2.4, 0.45 * h],
          [2.4, -0.05 * h],
        ]
      : [
          [-2.4, 0.45 * h],
          [2.4, 0.3 * h],
        ];
  for (const [x, z] of fires.slice(0, low ? 1 : 2)) {
    campfire(camp, [x!, 0.04, z!]);
    // Stumps to sit on.
    for (const a of [0.6, 2.4, 4.2])
      cyl(p, [x! + 1.1 * Math.cos(a), 0.24, z! + 1.1 * Math.sin(a)], [0.36, 0.4, 0.36], LOG);
  }
  for (const s of BOTH) rack(p.frame([s * (h - 0.7), 0.04, 0.02 * h - 2.5], (-s * Math.PI) / 2), [0, 0, 0], true);
  stores(camp);
  keepMoving(site);
}
