/** Soldiers' ground outside the walls: the barracks and the parade ground in the west, the legions in the north. */

import type { Dice } from './dice.ts';
import { LEGIONS, PET_NAMES, PLACE_NAMES } from './names.ts';
import { addOfficial } from './place.ts';
import { middle } from './plan.ts';
import { addDistrict } from './quarters.ts';
import type { Town } from './records.ts';
import { pave } from './streets.ts';
import { bounds, grown } from './tiles.ts';

/**
 * Places the camp, its parade ground and the two legion plots by writing tiles into the map and
 * records into the town. Everything is measured from the wall and the central street or avenue, so
 * the plan must be complete beforehand. In the camp, ground is cleared and lanes are paved first,
 * then the office is set down, and the slots take what is left. Both functions change the town
 * they are given and return nothing.
 */
export function layBarracks(town: Town, dice: Dice): void {
  const { map, plan } = town;
  const road = middle(plan.streets[plan.centre.street]!);
  const x0 = plan.wall.x0 - 36;
  const area = { x0, x1: x0 + 27, y0: road + 3, y1: road + 27 };
  map.fill(grown(area, 3), '.', 'F');
  // Slots in pairs, back to back, with lanes between the pairs.
  for (const x of [x0, x0 + 13]) pave(town, { x0: x, x1: x + 1, y0: area.y0, y1: area.y1 });
  pave(town, { x0: x0 + 26, x1: x0 + 27, y0: area.y0, y1: area.y1 });
  pave(town, { x0, x1: x0 + 27, y0: area.y1 - 1, y1: area.y1 });
  const office = { x: x0 + 19, y: area.y0 + 1, w: 6, h: 5 };
  town.camp = {
    id: 'camp',
    name: PLACE_NAMES.camp!,
    bounds: area,
    office: { id: 'camp_office', kind: 'camp_office', ...office, door: { x: office.x + 3, y: office.y - 1 } },
  };
  // Must come before the slots: the office covers columns x0+19 to x0+24, so the test for bare
  // ground turns down both right-hand slots of the first row.
  map.fill(bounds(office), 'O');
  let n = 0;
  for (let row = 0; row < 4; row++)
    for (const [dx, facing] of [
      [3, 'w'],
      [8, 'e'],
      [16, 'w'],
      [21, 'e'],
    ] as const) {
      const place = { x: x0 + dx, y: area.y0 + 2 + row * 5, w: 4, h: 4 };
      // Soldiers drill before the office.
      const drill = row === 1 && dx > 13;
      if (drill || !map.only(bounds(place), '.')) continue;
      map.fill(bounds(place), 'P');
      // Taken before n is raised, so the first and seventh slots get level 0 and have neither
      // owner nor legion.
      const level = n % 6;
      const legion = dice.pick(LEGIONS);
      // The id raises n, and the properties below it count with the new value: C03 is the player's
      // own and C05, at level 4, is under construction until an hour after the town's birth.
      // Moving id down would shift both.
      town.campSlots.push({
        id: `C${String(++n).padStart(2, '0')}`,
        ...place,
        facing,
        level,
        building: n === 5 ? { until: new Date(town.born + 3_600_000).toISOString() } : null,
        owner: level ? { key: `soldier-${n}`, petName: dice.pick(PET_NAMES) } : null,
        legion: level ? legion : null,
        mine: n === 3,
        door: { x: facing === 'e' ? place.x + 4 : place.x - 1, y: place.y + 2 },
      });
    }
  addDistrict(town, 'camp', area);

  const parade = { x: x0 + 1, y: area.y1 + 3, w: 24, h: 24 };
  map.fill(grown(bounds(parade), 1), '.', 'F');
  const ground = addOfficial(town, 'parade_ground', parade, 'north');
  pave(town, { x0: ground.door.x - 1, x1: ground.door.x, y0: area.y1, y1: ground.door.y });
  addDistrict(town, 'parade', bounds(parade));
}

/**
 * The plots are 20 wide and start 22 apart, which leaves two columns between them: gate+6 to
 * gate+25, then gate+28 to gate+47. The street runs directly below both and begins at the avenue.
 * Only the plot with a legion gets a size.
 */
export function layLegions(town: Town): void {
  const { map, plan } = town;
  const gate = middle(plan.avenues[plan.centre.avenue]!);
  const y = plan.wall.y0 - 30;
  const slots = [0, 1].map((i) => ({
    x: gate + 6 + 22 * i,
    y,
    w: 20,
    h: 20,
    id: `L0${i + 1}`,
    legion: i ? null : LEGIONS[0]!,
  }));
  for (const slot of slots) map.fill(grown(bounds(slot), 1), '.', 'F^');
  const street = { x0: gate - 1, x1: slots[1]!.x + 19, y0: y + 20, y1: y + 22 };
  pave(town, street);
  for (const slot of slots) map.fill(bounds(slot), 'P');
  const district = addDistrict(town, 'legion', { x0: slots[0]!.x, y0: y, x1: street.x1, y1: street.y1 });
  district.slots = slots.map((slot) => (slot.legion ? { ...slot, size: 16 } : slot));
}
