/** A small battle at sea that needs no server: it writes the very records that one would send. */

import type { Outside } from '../../../../core/outside.ts';
import { DEMO_TEAMS, GEN } from '../../demo/tables.ts';
import type { Side } from '../../records.ts';
import { type DemoShip, type DemoSquad, KINDS, muster, type SeaSim, type SeaTerrain } from './forces.ts';
import { islandStep } from './island-fight.ts';
import { seaStep } from './sea-fight.ts';

/**
 * The caller drives it: `open` only reads the simulation and can be called at whatever step it
 * stands, while `step` changes it for good.
 */
interface SeaBattle {
  readonly sim: SeaSim;
  /** Opens it as it stands. */
  open(stepMs: number): Outside;
  /** Plays the next step, and gives its record. */
  step(): Outside & { n: number };
}

/**
 * It only sets the end time told in the opening. The fight itself stops by `over`.
 */
const BATTLE_MS = 120_000;
const MOST_STEPS = 20;

/**
 * `squadRecord` names its teams by the ids `L1` and `pirates`, so both must stay in this list.
 */
const TEAMS = [
  ...DEMO_TEAMS.filter(({ id }) => id === 'L1'),
  { id: 'pirates', side: 'b', name: { zh: '海盗', en: 'Pirates', th: 'โจรสลัด' }, color: '#2a2a2a', emblem: 'naga' },
];

/**
 * The part of a ship that changes. The opening and the steps share it, so both tell a ship's state
 * in the same form.
 */
const stateOf = ({ id, x, y, hp, heading, burning, reload }: DemoShip) => ({
  id,
  pos: [x, y],
  hp,
  state: hp > 0 ? 'ok' : 'sunk',
  heading,
  burning,
  reloading: reload > 0,
});

const shipRecord = (ship: DemoShip, me: Side) => {
  const { side, kind, hpMax, army } = ship;
  const { name, guns } = KINDS[kind]!;
  // The army is copied because `cross` pushes onto the live array: a record already handed out
  // would change with it.
  return {
    ...stateOf(ship),
    side,
    kind,
    hpMax,
    name:
      side === 'b'
        ? { zh: `海盗${name.zh}`, en: `Pirate ${name.en.toLowerCase()}`, th: `${name.th}โจรสลัด` }
        : { ...name },
    guns,
    units: [...army],
    mine: side === me,
    flagship: kind === 'flagship',
    pirate: side === 'b' && !kind.startsWith('pirate'),
  };
};

/**
 * Spreading `false` adds no keys, so a squad without `menMax` gets neither `men` nor `menMax`, and
 * on an island nobody gets `ship` or `onBow`.
 */
const squadRecord = ({ id, side, kind, x, y, hp, hpMax, men, menMax, ship }: DemoSquad, me: Side, sea: boolean) => ({
  id,
  side,
  kind,
  level: 2,
  pos: [x, y],
  hp,
  hpMax,
  mine: side === me,
  team: side === 'b' ? 'pirates' : 'L1',
  ...(menMax > 0 && { men, menMax }),
  ...(sea && ship && { ship }),
  ...(sea && kind === 'commander' && { onBow: true }),
  ...(kind === 'commander'
    ? { general: { name: GEN[0], color: 'orange' }, commander: { design: 'puff', rage: 40, rageMax: 100 } }
    : { general: null }),
});

/**
 * Dead squads are told here too, unlike in the opening, and death overrides the state they had.
 * Hit points are rounded because a broadside takes a fifth of its damage from them: 72 leaves 14.4
 * to subtract.
 */
const update = ({ id, x, y, hp, men, menMax, state, dead, target }: DemoSquad) => ({
  id,
  pos: [x, y],
  hp: Math.round(hp),
  state: dead ? 'dead' : state,
  target,
  ...(menMax > 0 && { men }),
});

export function makeSeaBattle(terrain: SeaTerrain, me: Side): SeaBattle {
  const sim = muster(terrain);
  const sea = terrain === 'sea';
  return {
    sim,
    open: (stepMs) => ({
      op: 'open',
      id: `demo_${terrain}`,
      mySide: me,
      phase: 'battle',
      stepMs,
      hud: true,
      teams: TEAMS,
      serverNow: new Date().toISOString(),
      field: { cols: 8, rows: 14, deployRows: 4, terrain },
      battle: { endsAt: new Date(Date.now() + BATTLE_MS).toISOString() },
      units: sim.squads.filter(({ dead }) => !dead).map((squad) => squadRecord(squad, me, sea)),
      ships: sim.ships.map((ship) => shipRecord(ship, me)),
    }),
    step() {
      // Counted before the step is played, so the first one is 1 and the thresholds of both step
      // functions mean the number that the record bears.
      const n = ++sim.n;
      // `islandStep` returns nothing, so its steps get empty lists.
      const { events = [], shots = [] } = (sea ? seaStep(sim) : islandStep(sim)) ?? {};
      const record = {
        op: 'step',
        n,
        shots,
        events,
        units: sim.squads.map(update),
        ships: sim.ships.map(stateOf),
      };
      // The record has `move` by now. Reset here, it does not linger into a step in which nothing
      // sets the state of that squad.
      for (const squad of sim.squads) if (squad.state === 'move') squad.state = 'idle';
      // Only the loss of all of side b ends the battle early; without it, the battle goes on to
      // the last step.
      sim.over = n >= MOST_STEPS || sim.squads.every(({ side, dead }) => side === 'a' || dead);
      return record;
    },
  };
}

/** Fights until a step; 0 is the end of the battle. */
export function joinSeaBattle(terrain: SeaTerrain, side: Side, step: number, stepMs: number) {
  const battle = makeSeaBattle(terrain, side);
  // Stops one short, as the wanted step is played in the return below: for step 6 it leaves `n` at
  // 5. Step 0 becomes infinity, so only `over` ends the loop.
  while (!battle.sim.over && battle.sim.n < (step || Number.POSITIVE_INFINITY) - 1) battle.step();
  // Whoever comes later does not see them sink again.
  battle.sim.ships = battle.sim.ships.filter(({ sunk }) => !sunk);
  // Nor do they see them land.
  const { n } = battle.sim;
  // Taken before the last step is played, so that the opening shows the state from which `last`
  // goes on.
  const open = { ...battle.open(stepMs), n, replayed: n > 0 };
  return { battle, open, last: battle.step() };
}
