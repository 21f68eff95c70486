/** The harbour before the south gate: pier, fish market, shipyard, lighthouse and the fishers' houses. */

import type { Dice } from './dice.ts';
import { settle } from './homes.ts';
import { PET_NAMES, PLACE_NAMES } from './names.ts';
import { addNode, addOfficial, addPlot, isFree } from './place.ts';
import { middle } from './plan.ts';
import { addDistrict, addStall } from './quarters.ts';
import type { Town } from './records.ts';
import { pave, paveWay } from './streets.ts';
import { bounds } from './tiles.ts';

export function layHarbour(town: Town, dice: Dice): void {
  const { map, plan } = town;
  const mid = middle(plan.avenues[plan.centre.avenue]!);
  const west = Math.max(mid - 42, 4);
  const east = Math.min(mid + 46, plan.river(plan.wall.y1 + 20).a - 4);
  let sand = plan.height;
  for (let x = west; x <= east; x++) sand = Math.min(sand, plan.coast(x).sand);
  const street = sand - 9;
  pave(town, { x0: west, x1: east, y0: street, y1: street + 2 });
  // East of the river the street goes on to the farms.
  const track = plan.river(street).b + 12;
  paveWay(
    town,
    [
      { x: east, y: street + 1 },
      { x: track, y: street + 1 },
      { x: track, y: plan.wall.y1 - 12 },
    ],
    2,
  );
  // The road runs on over the beach, and the pier far out into the sea.
  const { sea } = plan.coast(mid);
  map.fill({ x0: mid - 1, x1: mid + 1, y0: street, y1: sea - 1 }, '=', '.Fc');
  const head = Math.min(sea + 13, plan.height - 4);
  map.fill({ x0: mid - 1, x1: mid + 1, y0: sea, y1: head }, 'p');
  map.fill({ x0: mid - 5, x1: mid + 5, y0: head - 2, y1: head }, 'p');
  for (const x of [mid - 5, mid + 5]) addNode(town, 'sea_spot', { x, y: head });
  for (const [x, y] of [
    [mid - 14, sea + 8],
    [mid + 17, sea + 11],
  ] as const)
    addNode(town, 'fish_spot', { x, y });
  addNode(town, 'wreck', { x: Math.max(mid - 40, 6), y: plan.coast(Math.max(mid - 40, 6)).sea + 7 });
  for (const x of [mid - 30, mid + 34]) addNode(town, 'beach', { x, y: plan.coast(x).sand + 2 });

  const beach = street + 3;
  const place = (kind: string, x: number, w: number, h: number, more = {}) => {
    const area = { x, y: beach, w, h };
    if (isFree(town, bounds(area), 1)) addOfficial(town, kind, area, 'south', more);
  };
  place('fish_market', mid + 5, 9, 6);
  place('workshop', mid - 17, 11, 6, { workshop: 'shipyard' });
  place('dock', mid + 17, 6, 5);
  place('fisher_hut', mid - 24, 4, 4);
  place('fisher_hut', mid + 26, 4, 4);
  place('lighthouse', mid - 29, 3, 3, { enterable: false });
  for (let x = west; x <= east - 4; x += dice.int(5, 7)) {
    const plot = { x, y: street - 4, w: 4, h: 4 };
    if (isFree(town, bounds(plot), 0)) settle(addPlot(town, plot, 'south'), dice, dice.int(1, 3));
  }
  // The evening fish stalls along the way to the pier.
  for (let y = beach + 2; y < beach + 6; y++)
    for (const side of [-1, 1])
      if (map.at(mid + 3 * side, y) === '.')
        addStall(town, mid + 3 * side, y, side > 0 ? 'west' : 'east', 'food', dice);
  addDistrict(town, 'docks', { x0: west, x1: east, y0: street - 5, y1: head });
  town.regions.push({ id: 'coast', kind: 'coast', x0: 0, x1: plan.width - 1, y0: sand, y1: sand + 14 });
  town.teleports.push({ id: 'teleport-harbour', kind: 'minor', x: mid + 3, y: street - 1, name: PLACE_NAMES.docks! });

  const slips = [
    { id: 'ship-new', kind: 'flagship', progress: 0.4, state: 'building' },
    { id: 'ship-done', kind: 'warship', progress: 1, state: 'done' },
    undefined,
  ];
  town.shipyard = {
    id: 'shipyard',
    x: mid - 17,
    y: beach,
    slipways: slips.map((ship, i) => {
      const x = mid - 21 + 6 * i;
      return { id: `slip${i + 1}`, x, y: plan.coast(x).sea - 2, heading: 90, ...(ship && { ship }) };
    }),
    berths: [
      [mid - 5, sea + 5],
      [mid + 5, sea + 5],
      [mid - 13, sea + 9],
    ].map(([x, y], i) => ({ id: `b${i + 1}`, x, y, heading: 90 })),
  };
  town.navy = {
    fleet: { state: 'port', inPort: true },
    ships: ['flagship', 'ballista_ship', 'skiff'].map((kind, i) => ({ id: `own-${kind}`, kind, berth: `b${i + 1}` })),
  };
  town.boats = PET_NAMES.slice(0, 18).map((petName, i) => ({
    key: `boat-${i}`,
    petName,
    ship: i % 3 === 2 ? 'big_ship' : 'boat',
    atSea: i % 6 === 5,
  }));
}
