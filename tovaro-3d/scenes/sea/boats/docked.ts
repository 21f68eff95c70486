/** The boats of pets that lie at the port's berths. */

import { text } from '../../../core/outside.ts';
import { PET_COLORS } from '../../../model/pets.ts';
import type { SeaContext } from '../context.ts';
import { sternOf } from '../ships/shapes.ts';
import type { BoatWish } from './boat.ts';
import { atSea } from './voyage.ts';

/** How far a stern stays off the pier. */
const OFF = 0.15;

export function dockedBoats(ctx: SeaContext): BoatWish[] {
  const { data, opts, summary, low } = ctx;
  const { port } = summary;
  const myKey = opts.myKey ?? '';
  // Whoever sails is not at the port, whatever the list says.
  const away = new Set(data.others.map(({ key }) => text(key)));
  if (atSea(data.me?.pet?.pos)) away.add(text(data.me?.pet?.key) || myKey);
  const free = port.berths.filter(({ kind }) => kind === 'player');

  const boats: BoatWish[] = [];
  for (const { key, petName, ship, mine, berth: wanted, away: out } of data.docked) {
    if (out || (key && away.has(key))) continue;
    const named = free.findIndex(({ id }) => wanted && id === wanted);
    const [berth] = free.splice(Math.max(0, named), 1);
    if (!berth) break;
    const north = berth.y < port.y;
    const reach = OFF - sternOf(ship, low);
    boats.push({
      // Those without a key are still boats of their own.
      ...(key === '' && { index: boats.length }),
      owner: 'docked_boat',
      id: key,
      ship,
      color: PET_COLORS.pink!,
      name: petName,
      mine: mine || (key !== '' && key === myKey),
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
