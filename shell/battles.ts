/**
 * The host app's part in a battle. The address chooses the field: `terrain=city`, `side=b`, `big=1` for forty squads a
 * side, `step=12` for the step at which a fight is joined, `stepMs=500` for its pace.
 */

import { joinBattle } from '../tovaro-3d/scenes/battle/demo/joined.ts';
import { openRecord } from '../tovaro-3d/scenes/battle/demo/script.ts';
import { makeBattle } from '../tovaro-3d/scenes/battle/demo/simulator.ts';
import { joinSeaBattle } from '../tovaro-3d/scenes/battle/naval/demo/sea-battle.ts';
import { make, row } from './page.ts';
import type { Stage } from './situations.ts';

/**
 * Read once when the module loads.
 */
const address = new URLSearchParams(location.search);
/**
 * The keys go to the view as `terrain`, the values are the texts of the buttons.
 */
const TERRAINS = { field: 'Field', siege: 'Siege', city: 'City', pass: 'Pass', sea: 'Sea', island: 'Island' };
type Land = 'field' | 'siege' | 'city' | 'pass';
const AT_SEA = ['sea', 'island'] as const;

/**
 * Undefined for any land, and also when the address names no terrain.
 */
const atSea = () => AT_SEA.find((one) => one === address.get('terrain'));

/**
 * The cast checks nothing: `terrain=sea` comes through as a `Land` too, so `deploy` and `join` ask
 * `atSea` before they use it.
 */
const wishes = () => ({
  terrain: (address.get('terrain') ?? 'field') as Land,
  side: address.get('side') === 'b' ? ('b' as const) : ('a' as const),
  big: address.get('big') === '1',
  stepMs: Number(address.get('stepMs') ?? 2000),
});

/** The view's own demo, from the deployment to the result. */
export function playDemo({ host, panel }: Stage): void {
  const { side, big, terrain, stepMs } = wishes();
  // Keeps the choices between clicks. After Siege and then Fast, the demo starts with terrain
  // `siege`, `fast` true and `stepMs` 1200.
  const chosen: Record<string, unknown> = { terrain, side, big, stepMs, fast: address.get('fast') === '1' };
  // `Object.assign` changes `chosen` itself, which is what lets one button build on another; the
  // spread hands the host a new object.
  const start = (more: Record<string, unknown> = {}) =>
    host.call('war', { op: 'demo', ...Object.assign(chosen, more) });
  // A button carries just the fields it changes, and each click starts the demo anew.
  const choice = (title: string, options: Readonly<Record<string, Record<string, unknown>>>) =>
    row(
      title,
      ...Object.entries(options).map(([text, more]) =>
        make('button', { type: 'button', onclick: () => start(more) }, text),
      ),
    );
  // The terrain table is turned round here, from id and title to title and the field it sets.
  panel.append(
    choice('Terrain', Object.fromEntries(Object.entries(TERRAINS).map(([id, title]) => [title, { terrain: id }]))),
    choice('Side', { Attackers: { side: 'a' }, Defenders: { side: 'b' } }),
    choice('Squads', { Few: { big: false }, Eighty: { big: true } }),
    choice('Pace', {
      Slow: { fast: false, stepMs: 2000 },
      Fast: { fast: true, stepMs: 1200 },
      'Very fast': { fast: true, stepMs: 500 },
    }),
    row('Battle', make('button', { type: 'button', onclick: () => host.call('war', { op: 'close' }) }, 'Close')),
  );
  start();
}

/**
 * Ten minutes.
 */
const DEPLOY_MS = 600_000;

/** Squads that wait for their places. */
export function deploy({ host }: Stage): void {
  const wish = wishes();
  const sea = atSea();
  // At sea the record of step 1 serves as the opening, and its phase is overwritten after the
  // spread.
  if (sea) {
    const { open } = joinSeaBattle(sea, wish.side, 1, wish.stepMs);
    const endsAt = new Date(Date.now() + DEPLOY_MS).toISOString();
    host.call('war', { ...open, phase: 'deploy', deploy: { endsAt, editable: true } });
    return;
  }
  const battle = makeBattle(wish.terrain, 7, wish.side, 'L1', wish.big);
  // Only squads of the chosen side that stand at x = 3 are handed on as waiting.
  const left = battle.sim.units.filter(({ side, x }) => side === wish.side && x === 3);
  const record = openRecord(battle, { ...wish, legion: 'L1', deployMs: DEPLOY_MS }, left);
  host.call('war', { ...record, phase: 'deploy' });
}

/** Joins a fight at one of its steps; 0 is its end. */
export function join({ host, after }: Stage, step: number): void {
  const { stepMs, ...wish } = wishes();
  // A step in the address wins over the one given by the caller.
  const at = Number(address.get('step') ?? step);
  const sea = atSea();
  const { battle, open, last } = sea ? joinSeaBattle(sea, wish.side, at, stepMs) : joinBattle({ ...wish, stepMs }, at);
  // The opening goes out before any step is played.
  host.call('war', open);
  // Each record sets the timer for the next, so one step at most is pending. `battle.step()` runs
  // when the timer fires, not before, so `over` is asked of the state just sent.
  const play = (record: object) => {
    host.call('war', record);
    if (!battle.sim.over) setTimeout(() => play(battle.step()), stepMs);
    // The result waits until somebody can see it.
    else after(0, () => host.call('war', { op: 'end', winner: battle.sim.winner, reason: battle.sim.reason }));
  };
  // The step at which the fight was joined is already computed, so it is shown at once; if it
  // ended the battle, the result follows without another step.
  play(last);
}
