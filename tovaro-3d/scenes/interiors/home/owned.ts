/** The bed and the altar of the house: both follow from what the player owns without a free place of its own. */

import { bed, strawMat } from '../../../art/furniture/beds.ts';
import { shrine } from '../../../art/furniture/shrine.ts';
import { HALL } from '../../../art/kit/place.ts';
import type { Footprint } from '../furnish/context.ts';
import type { RoomKit, RoomSize } from '../kit/kit.ts';

/** What an altar's item id contains. */
const ALTAR = 'thai_shrine';
export const isAltar = (itemId: string): boolean => itemId.includes(ALTAR);

/** Where an altar has room at the back wall, between the bed or the stairs and the stove; in the manor in a corner. */
const ALTAR_X = [0.43, 0, 1.43, 4] as const;

/** What the altar covers of the floor. */
export const altarGround = ({ D, level }: { D: number; level: number }): Footprint => ({
  id: 'shrine',
  x: ALTAR_X[level - 1]!,
  z: -D / 2 + 0.55,
  w: 1.7,
  d: 0.72,
  rot: 0,
});

/**
 * Gives what shows the pieces with these ids, again after each change. Where pieces stand freely the bed never changes,
 * and is part of the house.
 */
export function ownFurniture(kit: RoomKit, house: RoomSize & { level: number }, free: boolean) {
  const { W, D, level } = house;
  const ground = altarGround(house);
  let [wood, altar]: [number | null | undefined, boolean] = [undefined, false];

  const showBed = () =>
    kit.interactive(
      'bed',
      ['rest'],
      [-W / 2 + 1.3, 0, -D / 2 + 1.1],
      (place) => {
        if (wood) bed(place, wood, { canopy: level >= 3, low: kit.low });
        else strawMat(place);
      },
      { text: '床（休息）', plate: level >= 3 ? 2.4 : 1.9, loose: !free },
    );
  const showAltar = () =>
    kit.interactive(
      'shrine',
      ['worship'],
      [ground.x, 0, ground.z],
      (place) => shrine(level === 4 ? place.at([0, 0, 0], undefined, 0.85) : place),
      { text: '佛龛', plate: 2.4, loose: level < 4 },
    );

  return (ids: readonly string[]): void => {
    const has = (word: string) => ids.some((id) => id.includes(word));
    const fine = has('ancient_bed') ? 0x3a1a0c : has('hardwood_bed') ? HALL.teakDark : HALL.teak;
    const nextWood = level > 1 || has('bed') ? fine : null;
    if (wood === undefined || (!free && nextWood !== wood)) {
      kit.remove('bed');
      wood = nextWood;
      showBed();
    }
    const nextAltar = level === 4 || ids.some(isAltar);
    if (nextAltar === altar) return;
    altar = nextAltar;
    if (altar) showAltar();
    else kit.remove('shrine');
  };
}
