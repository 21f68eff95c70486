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
    // One leaves every half minute, and as many come home empty.
    const caravans = TRADES.flatMap(({ from: route, ...trade }, i) =>
      Array.from({ length: 40 }, (_, k) => ({
        id: `${route}-${k}`,
        route,
        ...train,
        ...trade,
        departAt: now - 9000 - 15_000 * k - 4000 * i * (k % 2),
        back: k % 2 === 1,
      })),
    );
    host.call('caravans', { routes, caravans });
  });
}
