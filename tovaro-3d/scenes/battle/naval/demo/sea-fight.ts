/** A step of a battle between two fleets. */

import type { Outside } from '../../../../core/outside.ts';
import { set } from '../../../../core/set.ts';
import { other } from '../../grid.ts';
import type { Side } from '../../records.ts';
import { AHEAD, type DemoShip, type DemoSquad, KINDS, type SeaSim } from './forces.ts';

interface Notes {
  events: Outside[];
  shots: Outside[];
}

/**
 * Hit points alone decide. A ship at 0 is out of the fight at once, though `sunk` is set only at
 * the end of the step.
 */
const floats = ({ hp }: DemoShip) => hp > 0;
const away = (one: DemoShip, two: DemoShip) => Math.hypot(one.x - two.x, one.y - two.y);

/**
 * Goes by the ship's `army`, whatever side a squad is on, so boarders count as aboard. The order
 * is that of `squads`, not of `army`.
 */
const aboard = ({ squads }: SeaSim, { army }: DemoShip): DemoSquad[] =>
  squads.filter(({ id, dead }) => !dead && army.includes(id));

const first = ({ ships }: SeaSim, side: Side, kind?: string): DemoShip | undefined =>
  ships.find((ship) => floats(ship) && ship.side === side && (!kind || ship.kind === kind));

/**
 * Of ships equally far away the earlier in the list wins, as only a smaller distance replaces it.
 */
function nearest({ ships }: SeaSim, from: DemoShip, side: Side): DemoShip | undefined {
  let found: DemoShip | undefined;
  for (const ship of ships)
    if (ship.side === side && floats(ship) && (!found || away(from, ship) < away(from, found))) found = ship;
  return found;
}

/** The row in which each line of battle fights, and where its bows look then. */
const LINE: Readonly<Record<Side, number>> = { a: 4, b: 9 };
const BROADSIDE: Readonly<Record<Side, number>> = { a: 0, b: 180 };
/**
 * Until this step squads are told as moving; from it on guns fire and ships in line turn their
 * side.
 */
const FIRST_SHOTS = 3;

/**
 * Side a sails up the rows and side b down, at most one row a step: from row 2.5 side a reaches
 * 3.5, then 4. A ship beyond its line, as after ramming or boarding, has nothing left to sail and
 * stays there.
 */
function sail(sim: SeaSim): void {
  for (const ship of sim.ships.filter(floats)) {
    const { side } = ship;
    const left = side === 'a' ? LINE.a - ship.y : ship.y - LINE.b;
    if (left > 0) {
      ship.y += Math.min(1, left) * (side === 'a' ? 1 : -1);
      ship.heading = AHEAD[side];
    } else if (sim.n >= FIRST_SHOTS && !ship.rammed) ship.heading = BROADSIDE[side];
    const state = sim.n < FIRST_SHOTS ? 'move' : 'idle';
    // Only the ship's own side follows it and gets a new state; boarders keep theirs.
    for (const squad of aboard(sim, ship)) if (squad.side === side) set(squad, { x: ship.x, y: ship.y, state });
  }
}

/**
 * Damage of one hit. Side b deals half: 20 instead of 40 from a `ballista_ship`.
 */
const power = ({ kind, side }: DemoShip) =>
  (kind === 'ballista_ship' ? 40 : kind === 'skiff' ? 30 : 24) * (side === 'b' ? 0.5 : 1);

/** Below this share of its hit points a ship catches fire. */
const FIRE = 0.35;

/**
 * One ship's broadside: it tells the shots, then takes the damage from the nearest foe and from
 * the squads aboard it.
 */
function shoot(sim: SeaSim, ship: DemoShip, { events, shots }: Notes): void {
  // Counting down takes up the whole step, so a ship that reloads fires every other step at most.
  if (ship.reload > 0) {
    ship.reload--;
    return;
  }
  const { guns, reach } = KINDS[ship.kind]!;
  const target = nearest(sim, ship, other(ship.side));
  if (!target || away(ship, target) > reach + 0.5) return;
  const ends = { ship: ship.id, target: target.id };
  let hits = 0;
  for (let gun = 0; gun < guns; gun++) {
    // Nothing random, so a replay gives the same hits. At step 3 and x = 2 the sum starts at 31:
    // guns 0 and 1 give 1 and 4 and hit, gun 2 gives 7 and misses. In whole columns ten guns make
    // six hits.
    const hit = (7 * sim.n + 3 * gun + 5 * ship.x) % 10 < 6;
    if (hit) hits++;
    const way = { fromPos: [ship.x, ship.y], toPos: [target.x, target.y] };
    shots.push({ from: ship.id, to: target.id, kind: 'cannon', hit, gun, ...way });
  }
  const dmg = Math.round(hits * power(ship));
  events.push({ kind: 'broadside', ...ends, guns, hits, dmg, dist: Number(away(ship, target).toFixed(1)) });
  // Set before the damage is looked at, so a broadside that misses entirely costs a reload too.
  // One out of reach has returned earlier and costs none.
  if (ship.kind !== 'skiff') ship.reload = 1;
  if (dmg === 0) return;
  target.hp = Math.max(0, target.hp - dmg);
  events.push({ kind: 'shipHit', ship: target.id, dmg, by: ship.id, cause: 'cannon' });
  for (const squad of aboard(sim, target)) {
    // The crew suffers with its ship: 60 damage takes 2 men and 12 hit points from each squad
    // aboard.
    squad.men = Math.max(0, squad.men - Math.round(dmg / 25));
    squad.hp = Math.max(0, squad.hp - 0.2 * dmg);
  }
  // With 1000 hit points the fire starts below 350. A ship that burns is not lit again, and one
  // shot down to 0 goes straight to sinking.
  if (!floats(target) || target.burning || target.hp >= FIRE * target.hpMax) return;
  target.burning = true;
  events.push({ kind: 'fire', ship: target.id, start: true });
}

/** A fire goes on, so nothing is said of its start: `start: false` would put it out. */
function burn(ship: DemoShip, { events }: Notes): void {
  // A ship of 1000 hit points loses 20 a step.
  const dmg = Math.round(0.02 * ship.hpMax);
  ship.hp = Math.max(0, ship.hp - dmg);
  events.push({ kind: 'fire', ship: ship.id, dmg });
}

/**
 * It only writes events: no ship or squad of the simulation changes. The target is the first foe
 * in the list within five rows, which is just the distance between the two lines.
 */
function volleys(sim: SeaSim, { events }: Notes): void {
  for (const ship of sim.ships.filter(floats)) {
    const crew = aboard(sim, ship);
    const target = sim.ships.find((foe) => foe.side !== ship.side && floats(foe) && Math.abs(foe.y - ship.y) <= 5);
    if (!target || !crew.some(({ kind }) => kind === 'archer')) continue;
    const ends = { ship: ship.id, target: target.id, from: crew[0]!.id, to: target.army[0] };
    events.push({ kind: 'volley', ...ends, dmg: 20, killed: 2 });
  }
}

function ram(sim: SeaSim, { events }: Notes): void {
  const [skiff, target] = [first(sim, 'a', 'skiff'), first(sim, 'b')];
  if (!skiff || !target) return;
  // `rammed` keeps `sail` from turning the skiff's side to the enemy in later steps.
  set(skiff, { x: target.x + 0.9, y: target.y - 0.8, heading: AHEAD.a, rammed: true });
  // `sail` has already run in this step, so the crew must be moved along here.
  for (const squad of aboard(sim, skiff)) set(squad, { x: skiff.x, y: skiff.y });
  target.hp = Math.max(0, target.hp - 150);
  events.push({ kind: 'shipHit', ship: target.id, dmg: 150, by: skiff.id, cause: 'ram' });
}

/** A ship's crew goes over to another one. */
function cross(from: DemoShip, to: DemoShip, crew: readonly DemoSquad[], { events }: Notes): void {
  // Read before the crew is added, else on an empty ship the boarders would find one of themselves
  // as the foe.
  const [foe] = to.army;
  events.push({ kind: 'board', from: from.id, to: to.id, unit: crew[0]!.id, ...(foe && { target: foe }) });
  // A crew that leaves a ship of its own side attacks; one that leaves an enemy's is fleeing to
  // its own, and has nobody to fight there.
  const fights = from.side === crew[0]!.side;
  for (const squad of crew) {
    set(squad, { x: to.x, y: to.y, state: fights ? 'fight' : 'idle', target: (fights && foe) || null });
    from.army = from.army.filter((id) => id !== squad.id);
    to.army.push(squad.id);
  }
}

/**
 * The whole crew goes over, so the warship is left empty beside its target. Without a floating
 * warship, a foe or a crew the step passes without boarding.
 */
function boarding(sim: SeaSim, notes: Notes): void {
  const [ship, target] = [first(sim, 'a', 'warship'), first(sim, 'b')];
  const crew = ship ? aboard(sim, ship) : [];
  if (!ship || !target || crew.length === 0) return;
  set(ship, { x: target.x - 1, y: target.y - 1 });
  cross(ship, target, crew, notes);
}

/** Men that each side loses in a step of fighting on deck. */
const MELEE: Readonly<Record<Side, number>> = { a: 4, b: 12 };

/**
 * The crew is listed once per ship, so a squad that falls in this loop still counts as a foe for
 * those after it: both sides strike at the same time. Against boarders, 30 men of side b last
 * three steps: 18, 6, 0.
 */
function melee(sim: SeaSim): void {
  for (const ship of sim.ships) {
    const crew = aboard(sim, ship);
    for (const squad of crew) {
      const foe = crew.find(({ side }) => side !== squad.side);
      if (!foe) continue;
      squad.men = Math.max(0, squad.men - MELEE[squad.side]);
      set(squad, { state: 'fight', target: foe.id, dead: squad.men === 0 });
    }
  }
}

/** Its own crew goes down with a ship. Those who boarded it get away to one of their own, if any floats. */
function sink(sim: SeaSim, ship: DemoShip, notes: Notes): void {
  // `seaStep` looks at `sunk`, so a ship sinks only once.
  set(ship, { sunk: true, burning: false });
  notes.events.push({ kind: 'shipSunk', ship: ship.id, cause: 'hull' });
  const crew = aboard(sim, ship);
  const guests = crew.filter(({ side }) => side !== ship.side);
  const refuge = nearest(sim, ship, other(ship.side));
  if (guests.length > 0 && refuge) cross(ship, refuge, guests, notes);
  // Asked anew, since `cross` has taken the guests off. If no ship of theirs floats, they are
  // still aboard and die as well.
  for (const squad of aboard(sim, ship)) set(squad, { dead: true, men: 0 });
}

/**
 * Boarding must come before the melee, which needs both sides on one deck.
 */
const [RAM, BOARD, MELEE_FROM, VOLLEYS_FROM] = [6, 7, 8, 4];

/**
 * The order matters: ships sail first, so that reach is measured from their new places, and sink
 * last, so that each cause of damage in the step counts.
 */
export function seaStep(sim: SeaSim): Notes {
  const notes: Notes = { events: [], shots: [] };
  const { n, ships } = sim;
  sail(sim);
  // Checked ship by ship: one brought down earlier in this loop no longer fires.
  if (n >= FIRST_SHOTS) for (const ship of ships) if (floats(ship)) shoot(sim, ship, notes);
  // After the guns, so a fire lit in this step already does damage in it.
  for (const ship of ships) if (floats(ship) && ship.burning) burn(ship, notes);
  if (n >= VOLLEYS_FROM && n % 2 === 0) volleys(sim, notes);
  if (n === RAM) ram(sim, notes);
  if (n === BOARD) boarding(sim, notes);
  if (n >= MELEE_FROM) melee(sim);
  for (const ship of ships) if (!floats(ship) && !ship.sunk) sink(sim, ship, notes);
  return notes;
}
