/**
 * How another player's furniture stands for a guest: each piece takes the next place of its kind where it stands free, and
 * keeps it while the guest is there.
 */

import { drawFurniture, type GuestPlace, guestPiece } from '../../../art/furniture/placed.ts';
import { isRecord, text } from '../../../core/outside.ts';
import type { FreePiece } from '../../../records.ts';
import type { Footprint } from '../furnish/context.ts';
import { overlap } from '../furnish/fit.ts';
import { createModels, disposeModels, setModels } from '../furnish/models/models.ts';
import { updateModels } from '../furnish/models/moving.ts';
import { smoke } from '../kit/effects.ts';
import type { RoomKit, RoomSize } from '../kit/kit.ts';
import { isYardItem } from '../rooms.ts';

type Spot = readonly [x: number, z: number, turn: number];

/** What homes of each level have when their list is empty. */
const OWN: readonly (readonly string[])[] = [
  ['wood_bed'],
  ['wood_table', 'wood_chair'],
  ['cabinet', 'flower_pot'],
  ['sofa', 'glass_lamp', 'thai_shrine'],
];

/** The places that look best. */
const spotsOf = ({ W, D }: RoomSize): Record<NonNullable<GuestPlace>, readonly Spot[]> => ({
  floor: [
    [-W / 2 + 1.3, -D / 2 + 1.1, 0],
    [W / 2 - 1.5, -D / 2 + 0.9, 0],
    [-1.6, 0.3, 0.3],
    [1.9, 0.5, -0.3],
    [-0.9, -D / 2 + 0.8, 0],
  ],
  wall: [
    // The first ones where neither shop shelf nor guestbook hide them.
    [W / 2 - 0.45, -D / 2 + 0.65, -Math.PI / 2],
    [-W / 2 + 2.5, -D / 2 + 0.45, 0],
    [W / 2 - 0.45, -0.6, -Math.PI / 2],
    [-W / 2 + 0.45, -0.9, Math.PI / 2],
  ],
  ceiling: [[0.8, D / 2 - 0.8, 0]],
});

/** As many as there are places. */
const MOST = 10;
/** From the middle of a wall to what stands at it. */
const WALL = 0.14;
/** Between two pieces, and between the places that are tried. */
const GAP = 0.08;
const STEP = 0.2;

const steps = (from: number, to: number): number[] =>
  Array.from({ length: Math.max(0, Math.floor((to - from) / STEP + 1.001)) }, (_, i) => from + STEP * i);

/** Tall pictures cut off what stands at a side wall nearer to the door, in metres from the room's middle. */
const SEEN = 0.3;

/** All places for a piece that found none of those: along the walls, then anywhere but before the door. */
function* otherSpots({ W, D }: RoomSize, extent: Extent, where: GuestPlace, close: boolean): Generator<Spot> {
  const { x, z, w, d } = extent;
  const front = D / 2 - 0.6;
  const [side, back] = [W / 2 - WALL, -D / 2 + WALL];
  for (const at of steps(-side + w / 2, side - w / 2)) yield [at - x, back + d / 2 - z, 0];
  for (const at of steps(back + w / 2, (close ? front : SEEN) - w / 2))
    for (const turn of [1, -1]) yield [-turn * (side - d / 2 + z), at + turn * x, (turn * Math.PI) / 2];
  if (where !== 'floor') return;
  for (const dz of steps(back + d / 2, front - d / 2))
    for (const dx of steps(-side + w / 2, side - w / 2)) yield [dx - x, dz - z, 0];
}

/** What a piece covers around its origin. */
type Extent = Pick<Footprint, 'x' | 'z' | 'w' | 'd'>;

function footprint({ x, z, w, d }: Extent, [px, pz, turn]: Spot): Footprint {
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  return { id: '', x: px + x * cos + z * sin, z: pz - x * sin + z * cos, w, d, rot: (turn * 180) / Math.PI };
}

function isWithin({ x, z, w, d, rot }: Footprint, halfW: number, halfD: number): boolean {
  const [cos, sin] = [Math.cos((rot * Math.PI) / 180), Math.sin((rot * Math.PI) / 180)].map(Math.abs) as [
    number,
    number,
  ];
  return Math.abs(x) + (w * cos + d * sin) / 2 < halfW && Math.abs(z) + (w * sin + d * cos) / 2 < halfD;
}

export interface Standing {
  itemId: string;
  word: string;
  /** Such as "floor 2". */
  slot: string;
  spot: Spot;
}

/** A room to be furnished: what stands there anyway, and how large a piece is. */
export interface GuestRoom extends RoomSize {
  fixed: readonly Footprint[];
  extentOf(itemId: string): Extent;
}

/** Gives each piece a place, in this order; those for which there is none stay `away`. `close` wastes no room. */
function place(ids: readonly string[], room: GuestRoom, kept: readonly Standing[], close = false) {
  const { W, D, fixed, extentOf } = room;
  const standing = [...kept];
  const taken = [...fixed, ...kept.map(({ itemId, spot }) => footprint(extentOf(itemId), spot))];
  const isFree = (piece: Footprint) => {
    const wide = { ...piece, w: piece.w + GAP, d: piece.d + GAP };
    return isWithin(piece, W / 2 - 0.07, D / 2 - 0.07) && !taken.some((other) => overlap(wide, other));
  };
  const spots = spotsOf(room);
  const away = new Set<string>();
  for (const itemId of ids) {
    const { word, where } = guestPiece(itemId);
    // Another one of the same kind finds no place either.
    if (!where || away.has(word)) continue;
    const slots = spots[where].map((_, n) => `${where} ${n}`);
    const slot = slots.find((one) => !standing.some((other) => other.slot === one));
    if (!slot) continue;
    const extent = extentOf(itemId);
    const spot =
      where === 'ceiling'
        ? spots.ceiling[0]
        : [...(close ? [] : spots[where]), ...otherSpots(room, extent, where, close)].find((one) =>
            isFree(footprint(extent, one)),
          );
    if (!spot) {
      away.add(word);
      continue;
    }
    if (where !== 'ceiling') taken.push(footprint(extent, spot));
    standing.push({ itemId, word, slot, spot });
  }
  return { standing, away };
}

/** What stood `before` and is still on the list keeps its place. */
export function arrange(
  furniture: readonly unknown[],
  level: number,
  room: GuestRoom,
  before: readonly Standing[] = [],
): Standing[] {
  const fresh: string[] =
    furniture.length > 0
      ? furniture
          .map((piece) => (isRecord<FreePiece>(piece) ? piece : { itemId: piece }))
          .filter((piece) => !isYardItem(piece))
          .map(({ itemId }) => text(itemId))
          .filter((itemId) => guestPiece(itemId).where)
      : OWN.slice(0, level).flat();
  const kept = before.filter(({ itemId }) => {
    const at = fresh.indexOf(itemId);
    if (at >= 0) fresh.splice(at, 1);
    return at >= 0;
  });
  // Small pieces find room between large ones, but not the other way round.
  const area = (itemId: string) => room.extentOf(itemId).w * room.extentOf(itemId).d;
  const byArea = () => [...fresh.slice(0, MOST).sort((a, b) => area(b) - area(a)), ...fresh.slice(MOST)];
  let best: Standing[] = [];
  for (const close of [false, true])
    for (const order of [() => fresh, byArea]) {
      const { standing, away } = place(order(), room, kept, close);
      if (away.size === 0) return standing;
      if (standing.length > best.length) best = standing;
    }
  return best;
}

/** Furnishes the room between what stands there anyway, and again when the owner changes something. */
export function furnish(
  kit: RoomKit,
  furniture: readonly unknown[],
  level: number,
  size: RoomSize,
  fixed: readonly Footprint[],
): void {
  const models = createModels((place, itemId) => {
    const { word } = guestPiece(itemId);
    drawFurniture(word === 'shrine' ? place.at([0, 0, 0], undefined, 0.8) : place, itemId, size.H, word);
  });
  const extentOf = (itemId: string) => {
    const { min, max } = models.shapes.of(itemId).box;
    return { x: (min.x + max.x) / 2, z: (min.z + max.z) / 2, w: max.x - min.x, d: max.z - min.z };
  };
  // Steam rises wherever a pot stands by now.
  const steam = spotsOf(size).floor.map(() => ({ at: [0, 0.45, 0] as [number, number, number], rises: false }));
  let standing: Standing[] = [];
  const set = (list: readonly unknown[]) => {
    standing = arrange(list, level, { ...size, fixed, extentOf }, standing);
    setModels(
      models,
      standing.map(({ itemId, slot, spot: [x, z, turn] }) => ({ id: slot, itemId, x, z, rot: (turn * 180) / Math.PI })),
    );
    for (const [n, one] of steam.entries()) {
      const pot = standing.find(({ word, slot }) => word === 'pot' && slot === `floor ${n}`);
      one.rises = pot !== undefined;
      if (pot) [one.at[0], one.at[2]] = pot.spot;
    }
  };
  set(furniture);
  kit.room.pieces.attach(models.group);
  kit.furniture({ set, dispose: () => disposeModels(models) });
  kit.anim(() => void updateModels(models, 0, 0, kit.roofed()), true);
  for (const {
    word,
    spot: [x, z],
  } of standing)
    if (word === 'lamp') kit.glow([x, 1.3, z], 1, 2.4);
  for (const one of steam)
    smoke(kit, one.at, { count: 4, spread: 0.05, rise: 0.7, colour: 0xffffff, when: () => one.rises });
}
