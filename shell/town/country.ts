/** The country around the town: farmland over the river, mines under the mountains, woods in the west. */

import type { Dice } from './dice.ts';
import { settle } from './homes.ts';
import { LEGIONS, ME, MY_NAME, PET_NAMES } from './names.ts';
import { addField, addNode, addOfficial, addPlot, findRoom, isFree, isOpen } from './place.ts';
import { middle } from './plan.ts';
import { addDistrict } from './quarters.ts';
import type { Field, Town } from './records.ts';
import { iso } from './records.ts';
import { pave, paveWay } from './streets.ts';
import { type Bounds, bounds, grown } from './tiles.ts';

/**
 * Lays out fields, mines, woods and contested points by trying places against the map and
 * recording those that fit in the town. Positions derive from the wall, the river and the central
 * street or avenue, so the plan has to exist first. The woods and the wild points keep their
 * distance from nodes already in the town, so whatever they should respect must be laid before
 * them. CROPS gives the seeds for each kind of ground, and a kind added to the farms needs an
 * entry here.
 */
const CROPS: Record<string, string[]> = {
  paddy: ['rice_seed'],
  field: ['corn_seed', 'sugarcane_seed', 'pineapple_seed', 'cotton_seed', 'cassava_seed'],
  garden: ['chili_seed', 'cabbage_seed', 'lemongrass_seed'],
  flowerbed: ['jasmine_seed', 'marigold_flower_seed'],
  orchard: ['mango_seed', 'durian_seed'],
  pond: ['lotus_seed'],
};

/**
 * Gives the lease of one field, or null for about 15 in 100 fields that are not the player's.
 * Growth is counted against 120 minutes: a sprout at 20 ripens 100 minutes after the town's birth,
 * a growing crop at 70 after 50, and a ripe one at the birth itself. The player's field is ripe
 * from the start and never thirsty.
 */
function lease(town: Town, ground: string, dice: Dice, mine: boolean): Field['lease'] {
  if (!mine && dice.chance(0.15)) return null;
  const stage = mine ? 'ripe' : dice.pick(['sprout', 'growing', 'growing', 'ripe']);
  // Hides the imported grown() within this function.
  const grown = { sprout: 20, growing: 70, ripe: 120 }[stage]!;
  return {
    owner: mine
      ? { key: ME, petName: MY_NAME, mine }
      : { key: `farmer-${dice.int(1, 30)}`, petName: dice.pick(PET_NAMES), mine },
    until: iso(town.born + 7 * 86_400_000),
    seedId: dice.pick(CROPS[ground]!),
    stage: stage === 'ripe' && ground === 'orchard' ? 'fruiting' : stage,
    growth: grown,
    growMinutes: 120,
    ripeAt: iso(town.born + (120 - grown) * 60_000),
    thirsty: !mine && dice.chance(0.12),
  };
}

/** Fields between tracks; the ones by the road are leased, the rest belongs to the land. */
export function layFarms(town: Town, dice: Dice): void {
  const { map, plan } = town;
  const { wall, width } = plan;
  const road = middle(plan.streets[plan.centre.street]!);
  const top = wall.y0 - 2;
  const bottom = Math.min(wall.y1 + 4, plan.coast(width - 1).sand - 8);
  // The river bends, so the largest b over all rows of the farmland sets one straight western edge
  // that clears it everywhere.
  let left = 0;
  for (let y = top; y <= bottom; y++) left = Math.max(left, plan.river(y).b);
  left += 3;
  const land = { x0: left, y0: top, x1: width - 2, y1: bottom };
  town.regions.push({ id: 'farm-east', kind: 'farm', ...land });

  // The farmers' village at the first crossing behind the bridge.
  const office = findRoom(town, { x0: left, x1: left + 12, y0: road + 2, y1: road + 12 }, 5, 5);
  if (office) addOfficial(town, 'farm_office', office, 'north');
  // A tower watches the bridge.
  const tower = { x: left - 2, y: road - 6, w: 3, h: 3 };
  if (isFree(town, bounds(tower))) addOfficial(town, 'watchtower', tower, 'south');
  for (const [side, y] of [
    ['south', road - 6],
    ['north', road + 2],
  ] as const)
    for (let x = left; x < left + 24; x += 5) {
      const place = { x, y, w: 4, h: 4 };
      if (isFree(town, bounds(place))) settle(addPlot(town, place, side), dice, dice.int(1, 2));
    }

  // Repeats are weights: a paddy comes up in 3 of 8 draws.
  const grounds = ['paddy', 'paddy', 'paddy', 'field', 'garden', 'orchard', 'flowerbed', 'pond'];
  // Holds until the first field is actually added, so the player gets the first one that fits in
  // scan order, and no more than one.
  let mine = true;
  for (let y = land.y0; y < land.y1 - 5; y += 12) {
    for (let x = land.x0; x < land.x1 - 5; x += 18) {
      const parcel = map.clip({ x0: x, y0: y, x1: Math.min(x + 15, land.x1), y1: Math.min(y + 9, land.y1) });
      // Tracks run between the parcels; every second one is wide enough for a cart.
      if ((x - land.x0) % 36 === 0) fillOpen(town, { x0: parcel.x1 + 2, x1: parcel.x1 + 3, y0: y, y1: y + 11 }, '=');
      // Parcels whose middle lies more than 24 rows from the road become plain farmland without
      // leases. With the road at 100, a parcel starting at 70 is 25 away and stays plain, while
      // one at 72 is 23 away and is divided.
      if (Math.abs(y + 5 - road) > 24) {
        fillOpen(town, parcel, 'f');
        continue;
      }
      // A full parcel of 16 by 10 tiles holds four fields, two across and two down, with a
      // one-tile path between them.
      for (let fy = parcel.y0; fy + 3 <= parcel.y1; fy += 5)
        for (let fx = parcel.x0; fx + 4 <= parcel.x1; fx += 6) {
          const place = { x: fx, y: fy, w: 5, h: 4 };
          if (!isFree(town, bounds(place), 0)) continue;
          const ground = grounds[dice.int(0, grounds.length - 1)]!;
          addField(town, place, ground, lease(town, ground, dice, mine));
          mine = false;
        }
    }
  }
  for (const [kind, y] of [
    ['horse_ranch', top + 6],
    ['elephant_ranch', bottom - 4],
  ] as const) {
    const spot = { x: land.x0 + 5, y };
    const yard = grown({ x0: spot.x, x1: spot.x, y0: y, y1: y }, 3);
    // Has to follow the parcels: fillOpen also takes bare ground, so a yard cleared earlier could
    // be sown over.
    map.fill(yard, '.', 'fF');
    addNode(town, kind, spot, { tier: 3 });
  }
}

function fillOpen(town: Town, area: Bounds, tile: 'f' | '=' | 'M'): void {
  town.map.fill(area, tile, '.F');
}

/** Works and veins at the foot of the mountains, and the valley of crystals in the north-east. */
export function layMines(town: Town): void {
  const { map, plan } = town;
  const { wall, width } = plan;
  const land = {
    x0: Math.round(wall.x0 * 0.72),
    y0: wall.y0 - 26,
    x1: Math.round(wall.x0 * 0.72) + 25,
    y1: wall.y0 - 10,
  };
  // The whole area becomes mine ground first, then its top two rows turn to rock. The cave starts
  // in the row just below them.
  map.fill(land, 'M', '.F^');
  // The rock behind the adits stays.
  map.fill({ ...land, y1: land.y0 + 1 }, '^', 'M');
  town.regions.push({ id: 'mine-north', kind: 'mine', ...land });
  addOfficial(town, 'mine_cave', { x: land.x0 + 2, y: land.y0 + 2, w: 4, h: 3 }, 'south');
  const veins = ['iron_vein', 'coal_seam', 'gold_vein', 'dirt_pit', 'iron_vein', 'stone_quarry'];
  veins.forEach((kind, i) => {
    const holder = { key: 'pet-3', petName: PET_NAMES[2]!, color: '3db8ff' };
    const held = kind === 'gold_vein' && { owner: holder, legion: LEGIONS[1]!, stashFull: true };
    // Three columns 4 apart and two rows 6 apart; the fifth vein, i = 4, stands at x0+17, y0+11.
    // Only the gold vein has a holder.
    addNode(town, kind, { x: land.x0 + 13 + (i % 3) * 4, y: land.y0 + 5 + (i > 2 ? 6 : 0) }, held || {});
  });

  const { avenue } = plan.centre;
  const gate = middle(plan.avenues[avenue]!);
  const track = wall.y0 - 8;
  paveWay(
    town,
    [
      { x: land.x0 + 4, y: land.y0 + 7 },
      { x: land.x0 + 4, y: track },
      { x: gate, y: track },
    ],
    2,
  );

  // A quarry of its own beside the north road.
  const quarry = { x0: gate - 18, y0: track - 11, x1: gate - 7, y1: track - 1 };
  map.fill(quarry, 'M', '.F');
  // The column goes into the id to tell the two nodes apart: with the gate at 100 they are
  // starter_quarry_84 and starter_quarry_91. Moving the gate therefore changes the ids.
  for (const x of [quarry.x0 + 2, quarry.x1 - 2])
    addNode(town, 'stone_quarry', { x, y: quarry.y1 - 1 }, { id: `starter_quarry_${x}` });

  const east = plan.river(14).b + 5;
  const valley = { x0: east, y0: 3, x1: Math.min(east + 27, width - 3), y1: 26 };
  map.fill(valley, 'M');
  map.fill({ x0: valley.x0 - 1, x1: valley.x1 + 1, y0: 0, y1: valley.y0 - 1 }, '^');
  town.regions.push({ id: 'crystal_valley', kind: 'mine', ...valley });
  // The northern mine already has a mine_cave, so this one is given an id of its own.
  addOfficial(town, 'mine_cave', { x: valley.x0 + 16, y: valley.y0 + 4, w: 4, h: 3 }, 'south', {
    id: 'mine_cave_crystal',
  });
  // The way in through the gap in the valley's south edge.
  const way = (valley.x0 + valley.x1) >> 1;
  pave(town, { x0: way, x1: way + 1, y0: valley.y1 + 1, y1: wall.y0 });
}

/** A lumber hut among the trees, woods for the axe and bushes for the basket. */
export function layWoods(town: Town, dice: Dice): void {
  const { map, plan } = town;
  const west = {
    x0: 3,
    y0: Math.round(plan.wall.y0 * 1.2),
    x1: plan.wall.x0 - 9,
    y1: middle(plan.streets[plan.centre.street]!) - 14,
  };
  town.regions.push({ id: 'forest-west', kind: 'forest', ...west });
  // Searches only the south-eastern corner of the forest, which keeps the path down to the road
  // short. Without room there, both hut and path are left out.
  const hut = findRoom(town, { ...west, x0: west.x1 - 12, y0: west.y1 - 12 }, 4, 4);
  if (hut) {
    map.fill(grown(bounds(hut), 3), '.', 'F');
    const { door } = addOfficial(town, 'lumber_hut', hut, 'south');
    paveWay(town, [door, { x: door.x, y: middle(plan.streets[plan.centre.street]!) - 4 }], 2);
  }
  const kinds = ['tree', 'hardwood_tree', 'berry_bush', 'tree', 'berry_bush', 'hardwood_tree'];
  const wanted = Math.round((plan.width * plan.height) / 2000);
  // i grows only when a node is placed, so the kinds keep their rotation however many spots are
  // refused. The limit on tries ends the search on a crowded map, possibly with fewer nodes than
  // wanted.
  for (let i = 0, tries = 0; i < wanted && tries < 4000; tries++) {
    const spot = { x: dice.int(3, plan.width - 4), y: dice.int(6, plan.height - 30) };
    const around = { x0: spot.x - 1, x1: spot.x + 1, y0: spot.y - 1, y1: spot.y + 1 };
    if (map.at(spot.x, spot.y) !== 'F' || !isOpen(town, around)) continue;
    // Distance is counted in steps along the axes: 2 across and 2 down is too near, 3 across and 2
    // down is enough.
    if (town.nodes.some((node) => Math.abs(node.x - spot.x) + Math.abs(node.y - spot.y) < 5)) continue;
    addNode(town, kinds[i++ % kinds.length]!, spot);
  }
}

/** Places that players and legions fight for, far from the streets. */
export function layWildPoints(town: Town, dice: Dice): void {
  const { plan } = town;
  const kinds = ['mine', 'cave', 'crystal', 'lumber', 'farm', 'orchard', 'fishing'];
  for (let i = 0, tries = 0; i < kinds.length && tries < 4000; tries++) {
    const spot = { x: dice.int(8, plan.width - 9), y: dice.int(10, plan.height - 40) };
    // A square of 9 by 9 tiles around the spot must be open.
    const ground = grown({ x0: spot.x, x1: spot.x, y0: spot.y, y1: spot.y }, 4);
    if (!isOpen(town, ground) || town.nodes.some((node) => Math.hypot(node.x - spot.x, node.y - spot.y) < 6)) continue;
    if (town.mines.some((other) => Math.hypot(other.x - spot.x, other.y - spot.y) < 14)) continue;
    // Holders go by turns of three: the first point is free, the second belongs to a player, the
    // third to rebels, and so on. Levels climb from 2 to 20 in steps of 3.
    const held = i % 3 === 1;
    town.mines.push({
      id: `wild-${i + 1}`,
      kind: kinds[i]!,
      level: 2 + 3 * i,
      x: spot.x,
      y: spot.y,
      name: `${kinds[i]} ${i + 1}`,
      state: 'quiet',
      ...(held && {
        owner: { kind: 'player', name: dice.pick(PET_NAMES), color: '3db8ff' },
        garrison: { kind: 'garrison' },
      }),
      ...(i % 3 === 2 && { owner: { kind: 'rebel', name: 'Rebels' }, garrison: { kind: 'rebel' } }),
    });
    i++;
  }
  addDistrict(town, 'residential');
}
