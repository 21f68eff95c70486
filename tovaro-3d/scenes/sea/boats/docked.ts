/** The boats of pets that lie at the port's berths. */

import { text } from '../../../core/outside.ts';
import { PET_COLORS } from '../../../model/pets.ts';
import type { SeaContext } from '../context.ts';
import { sternOf } from '../ships/shapes.ts';
import type { SeaBerth } from '../summary.ts';
import type { BoatWish } from './boat.ts';
import type { DockedBoat } from './records.ts';
import { atSea } from './voyage.ts';

/** How far a stern stays off the pier. */
const OFF = 0.15;

const nameOf = ({ key, petName }: DockedBoat) => key || petName;

/** On each chart, the berth where a boat lay last. */
const lain = new WeakMap<SeaContext, ReadonlyMap<string, string>>();

/**
 * Finds a berth for each boat. Who lies at one keeps it while others come and go, and who is away only gives up its
 * own when there are too few. The own boat is never left out.
 */
function berthsFor(ctx: SeaContext, isOwn: (boat: DockedBoat) => boolean, isAway: (boat: DockedBoat) => boolean) {
  const boats = ctx.data.docked;
  const free = ctx.summary.port.berths.filter(({ kind }) => kind === 'player');
  const before = lain.get(ctx);
  const rank = (boat: DockedBoat) => (isAway(boat) ? 3 : isOwn(boat) ? 0 : before?.has(nameOf(boat)) ? 1 : 2);
  const first = new Set([...boats].sort((a, b) => rank(a) - rank(b)).slice(0, free.length));
  const found = new Map<DockedBoat, SeaBerth>();
  const moor = (boat: DockedBoat, berth: SeaBerth | undefined) => {
    if (!berth || !first.has(boat) || found.has(boat)) return;
    found.set(boat, berth);
    free.splice(free.indexOf(berth), 1);
  };
  const named = (wanted: string | undefined) => free.find(({ id }) => id === wanted);
  // The server may have given an empty berth to the next.
  const present = [...boats].sort((a, b) => Number(isAway(a)) - Number(isAway(b)));
  for (const boat of present) moor(boat, named(boat.berth));
  for (const boat of present) moor(boat, named(before?.get(nameOf(boat))));
  for (const boat of boats) moor(boat, free[0]);
  lain.set(ctx, new Map([...found].map(([boat, { id }]) => [nameOf(boat), id])));
  return found;
}

export function dockedBoats(ctx: SeaContext): BoatWish[] {
  const { data, opts, summary, low } = ctx;
  const { port } = summary;
  // Hosts need not name it at the start.
  const myKey = text(data.me?.pet?.key) || (opts.myKey ?? '');
  // Whoever sails is not at the port, whatever the list says.
  const away = new Set(data.others.map(({ key }) => text(key)));
  if (atSea(data.me?.pet?.pos)) away.add(myKey);
  const isOwn = ({ key, mine }: DockedBoat) => mine || (key !== '' && key === myKey);
  const isAway = ({ key, away: out }: DockedBoat) => out || (key !== '' && away.has(key));
  const berths = berthsFor(ctx, isOwn, isAway);

  const boats: BoatWish[] = [];
  for (const boat of data.docked) {
    const { key, petName, ship } = boat;
    const berth = berths.get(boat);
    if (!berth || isAway(boat)) continue;
    const north = berth.y < port.y;
    const reach = OFF - sternOf(ship, low);
    boats.push({
      // Those without a key are still boats of their own.
      ...(key === '' && { index: boats.length }),
      owner: 'docked_boat',
      id: key,
      ship,
      color: PET_COLORS.pink.soft,
      name: petName,
      mine: isOwn(boat),
      x: berth.x + 0.5,
      z: north ? port.pier.y0 - reach : port.pier.y1 + 1 + reach,
      yaw: north ? Math.PI : 0,
      moving: false,
      pet: false,
      shown: true,
    });
  }
  return boats;
}
