/** How another player's furniture stands for a guest: each piece takes the next free place of its kind. */

import { drawFurniture, EXTRA_FURNITURE } from '../../../art/furniture/placed.ts';
import { isRecord, text } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { smoke } from '../kit/effects.ts';
import type { RoomKit, RoomSize } from '../kit/kit.ts';

type Spot = readonly [x: number, z: number, turn: number];
type Where = 'floor' | 'wall' | 'ceiling';

/** The first word that an id contains says what it is. */
const WORDS: readonly (readonly [word: string, where: Where])[] = [
  ['bed', 'floor'],
  ['table', 'floor'],
  ['chair', 'floor'],
  ['cabinet', 'wall'],
  ['sofa', 'floor'],
  ['lamp', 'wall'],
  ['flower_pot', 'floor'],
  ['shell_chime', 'ceiling'],
  ['jewelry', 'wall'],
  ['shrine', 'wall'],
  ['pot', 'floor'],
];

/** What homes of each level have when their list is empty. */
const OWN: readonly (readonly string[])[] = [
  ['wood_bed'],
  ['wood_table', 'wood_chair'],
  ['cabinet', 'flower_pot'],
  ['sofa', 'glass_lamp', 'thai_shrine'],
];

const spotsOf = ({ W, D }: RoomSize): Record<Where, readonly Spot[]> => ({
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

interface Standing {
  itemId: string;
  word: string;
  spot: Spot;
}

/** Pieces for which no place is left stay away: two in one place would show as neither. */
export function arrange(furniture: readonly unknown[], level: number, size: RoomSize): Standing[] {
  const ids =
    furniture.length > 0
      ? furniture.map((piece) => text(isRecord(piece) ? piece.itemId : piece))
      : OWN.slice(0, level).flat();
  const free = spotsOf(size);
  const used = { floor: 0, wall: 0, ceiling: 0 };
  return ids.flatMap((itemId) => {
    const extra = EXTRA_FURNITURE.includes(itemId);
    const [word, where] = WORDS.find(([known]) => itemId.includes(known)) ?? [itemId, extra ? 'floor' : undefined];
    const spot = where && free[where][used[where]++];
    return spot ? [{ itemId, word, spot }] : [];
  });
}

export function furnish(kit: RoomKit, furniture: readonly Standing[], H: number): void {
  for (const { itemId, word, spot } of furniture) {
    const [x, z, turn] = spot;
    const p: Vec3 = [x, 0, z];
    const place = kit.room.at(p, [0, turn, 0], word === 'shrine' ? 0.8 : 1);
    drawFurniture(place, itemId, H, word === 'pot' ? 'copper_pot' : word);
    if (word === 'lamp') kit.glow([x, 1.3, z], 1, 2.4);
    if (word === 'pot') smoke(kit, [x, 0.45, z], { count: 4, spread: 0.05, rise: 0.7, colour: 0xffffff });
  }
}
