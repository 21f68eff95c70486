/**
 * How another player's furniture stands for a guest: each piece takes the next free place of its kind, and keeps it while
 * the guest is there.
 */

import { drawFurniture, type GuestPlace, guestPiece } from '../../../art/furniture/placed.ts';
import { isRecord, text } from '../../../core/outside.ts';
import type { FreePiece } from '../../../records.ts';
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

const spotsOf = ({ W, D }: RoomSize): Record<NonNullable<GuestPlace>, readonly Spot[]> => ({
  floor: [
    [-W / 2 + 1.3, -D / 2 + 1.1, 0],
    [W / 2 - 1.5, -D / 2 + 0.9, 0],
    [-1.6, 0.3, 0.3],
    [Math.min(1.9, W / 2 - 1.7), 0.5, -0.3],
    [Math.max(-0.9, 3.2 - W / 2), -D / 2 + 0.8, 0],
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

export interface Standing {
  itemId: string;
  word: string;
  /** Such as "floor 2". */
  slot: string;
  spot: Spot;
}

/**
 * What stood `before` and is still on the list keeps its place. Pieces for which none is left stay away: two in one place
 * would show as neither.
 */
export function arrange(
  furniture: readonly unknown[],
  level: number,
  size: RoomSize,
  before: readonly Standing[] = [],
): Standing[] {
  const ids =
    furniture.length > 0
      ? furniture
          .map((piece) => (isRecord<FreePiece>(piece) ? piece : { itemId: piece }))
          .filter((piece) => !isYardItem(piece))
          .map(({ itemId }) => text(itemId))
      : OWN.slice(0, level).flat();
  const old = [...before];
  const kept = ids.map((itemId) => {
    const at = old.findIndex((one) => one.itemId === itemId);
    return at < 0 ? undefined : old.splice(at, 1)[0];
  });
  const taken = new Set(kept.map((one) => one?.slot));
  const spots = spotsOf(size);
  return ids.flatMap((itemId, i) => {
    if (kept[i]) return kept[i];
    const { word, where } = guestPiece(itemId);
    const free = where ? spots[where].findIndex((_, n) => !taken.has(`${where} ${n}`)) : -1;
    if (!where || free < 0) return [];
    const slot = `${where} ${free}`;
    taken.add(slot);
    return [{ itemId, word, slot, spot: spots[where][free]! }];
  });
}

/** Furnishes the room, and again when the owner changes something. */
export function furnish(kit: RoomKit, furniture: readonly unknown[], level: number, size: RoomSize): void {
  const models = createModels((place, itemId) => {
    const { word } = guestPiece(itemId);
    drawFurniture(word === 'shrine' ? place.at([0, 0, 0], undefined, 0.8) : place, itemId, size.H, word);
  });
  let standing: Standing[] = [];
  const set = (list: readonly unknown[]) => {
    standing = arrange(list, level, size, standing);
    setModels(
      models,
      standing.map(({ itemId, slot, spot: [x, z, turn] }) => ({ id: slot, itemId, x, z, rot: (turn * 180) / Math.PI })),
    );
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
  // Steam rises wherever a pot stands by now.
  for (const [n, [x, z]] of spotsOf(size).floor.entries())
    smoke(kit, [x, 0.45, z], {
      count: 4,
      spread: 0.05,
      rise: 0.7,
      colour: 0xffffff,
      when: () => standing.some(({ word, slot }) => word === 'pot' && slot === `floor ${n}`),
    });
}
