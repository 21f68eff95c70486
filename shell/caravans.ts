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

/** Trains on all roads to the depot, seen from where the first of these leaves. */
export function trade({ host, town, after }: Stage, from: string): void {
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
    const caravans = TRADES.flatMap(({ from: route, ...trade }) => [
      { id: `${route}-out`, route, ...train, ...trade, departAt: now - 8000 },
      { id: `${route}-home`, route, ...train, ...trade, departAt: now - 60_000, back: true },
    ]);
    host.call('caravans', { routes, caravans });
    const { x, y } = doorOf(from);
    host.call('camera', { x, y, dist: 16 });
  });
}
