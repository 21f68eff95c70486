/** Caravans for the view: what a server would send of routes and timetables. */

import type { Stage } from './situations.ts';
import { Ways } from './town/ways.ts';

/** Who carries what from which place to the depot. */
const TRADES = [
  { from: 'farm_office', kind: 'ox', cargo: 'rice' },
  { from: 'lumber_hut', kind: 'elephant', cargo: 'hardwood' },
  { from: 'mine_cave', kind: 'horse', cargo: ['iron_ore', 'coal'] },
  { from: 'fish_market', kind: 'cart', cargo: 'fish' },
];

/** Trains on all roads to the depot. */
export function trade({ host, town, after }: Stage): void {
  const ways = new Ways(town);
  const doorOf = (kind: string) => ways.near(town.officials.find((official) => official.kind === kind)!.door)!;
  after(0, () => {
    const now = host.now();
    const routes = TRADES.map((trade) => ({
      id: trade.from,
      kind: trade.kind,
      points: ways.find(doorOf(trade.from), doorOf('depot')),
    }));
    const train = { tilesPerSec: 1, period: 600, units: 3 };
    const caravans = TRADES.flatMap(({ from: route, ...trade }, i) => [
      { id: `${route}-out`, route, ...train, ...trade, departAt: now - 9000 },
      // One after the other: they all leave by the same door.
      { id: `${route}-home`, route, ...train, ...trade, departAt: now - 9000 - 14_000 * i, back: true },
    ]);
    host.call('caravans', { routes, caravans });
  });
}
