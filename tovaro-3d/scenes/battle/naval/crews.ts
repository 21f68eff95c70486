/** The pets that work the ships: gunners, a lookout, archers. */

import type { Group } from 'three';
import { wrap } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { BattleContext } from '../context.ts';
import { Figures, type Stance, TOOL } from './figures.ts';
import { type CrewSlot, isPirate } from './looks.ts';
import { type ShipState, sunken } from './ship.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Crews extends NavalPart {
  readonly figures: Figures;
  /** What the own ones wear; null until an own commander was seen. */
  own: string | null;
}

const COLOURS = { ours: 'orange', pirate: 'purple', foe: 'green' };

export function createCrews(group: Group, ctx: BattleContext): Crews {
  const figures = new Figures(group, ctx.low);
  const free = () => figures.free();
  const crews: Crews = {
    figures,
    own: null,
    renew: free,
    dispose: free,
    clear() {
      crews.own = null;
    },
  };
  return crews;
}

/** The own crews wear the colour of the first own commander that is seen; only the first one counts. */
export function dressCrews({ crews }: NavalState, colour: string): void {
  crews.own ??= colour;
}

const SIZE = 0.28;
const { abs, sin, PI } = Math;

const stance: Stance = { x: 0, y: 0, z: 0, yaw: 0, lean: 0, step: 0, left: 0, right: 0, tool: 0, stroke: 0 };
/** A new stance at a place: what is not told is 0. */
function stand(x: number, y: number, z: number, yaw: number, more: Partial<Stance>): void {
  set(stance, { x, y, z, yaw, lean: 0, step: 0, left: 0, right: 0, tool: TOOL.none, stroke: 0 });
  set(stance, more);
}

/** Loads the gun, runs it out, aims, fires and holds its ears: once in about 1.8 seconds. */
function drill({ p, yaw, phase, port }: CrewSlot, since: number, t: number): void {
  const u = wrap(0.55 * since + phase, 1);
  const act = (more: Partial<Stance>, turned = 0) => stand(p.x, p.y, p.z, yaw + turned, more);
  if (u < 0.3) {
    const k = u / 0.3;
    const push = sin(PI * k);
    const arms = { left: -1.2, right: -1.3 - 0.3 * sin(2 * PI * k) };
    // A gun behind a port is loaded below: at the rail there is no muzzle for a rod.
    act({ ...arms, lean: 0.3 + 0.15 * push, step: 0.05 * k, tool: port ? TOOL.none : TOOL.rod, stroke: push });
  } else if (u < 0.55) act({ lean: 0.45, step: 0.12 * sin((PI * (u - 0.3)) / 0.25), left: -1.5, right: -1.5 });
  else if (u < 0.75) act({ lean: 0.15, left: -0.4, right: -2 }, 0.1 * sin(3 * t + phase));
  else if (u < 0.85) act({ lean: 0.1, left: -0.3, right: -0.9 });
  else {
    const back = sin((PI * (u - 0.85)) / 0.15);
    act({ lean: -0.25 * back, step: -0.15 * back, left: -2.4 * back, right: -2.4 * back });
  }
}

/** Swabs the gun, carries shot or hauls lines. */
function chores({ p, yaw, phase }: CrewSlot, role: number, t: number): void {
  const w = 1.6 * t + 6 * phase;
  if (role === 0) stand(p.x, p.y, p.z, yaw, { lean: 0.35, left: -0.6, right: -1.1 + 0.35 * sin(2 * w) });
  else if (role === 1) {
    const k = (sin(0.5 * w) + 1) / 2;
    const back = 0.35 * k;
    const [x, z] = [p.x - sin(yaw) * back, p.z - Math.cos(yaw) * back];
    stand(x, p.y, z, yaw + (k > 0.5 ? PI : 0), { lean: 0.12, left: -1.2, right: -1.2 });
  } else {
    const pull = 0.5 * sin(w);
    stand(0.4 * p.x, p.y, p.z, yaw + PI / 2, { lean: -0.1, left: -2.6 + pull, right: -2.6 - pull });
  }
}

function cheer({ p, yaw }: CrewSlot, place: number, t: number): void {
  const w = 5 * t + 1.7 * place;
  const arms = { left: -2.8 + 0.3 * sin(w), right: -2.8 - 0.3 * sin(w) };
  stand(p.x, p.y + 0.22 * abs(sin(w)), p.z, yaw + PI, { ...arms, lean: -0.1 });
}

/** Pairs of archers at the rails. */
function shoot({ look, volleyAt }: ShipState, i: number, t: number): void {
  const { beam, deck, len, room } = look;
  const side = i % 2 === 0 ? 1 : -1;
  const since = t - volleyAt;
  const shoots = since < 3.5;
  const u = wrap(0.9 * since + 0.3 * i, 1);
  const drawn = shoots ? (u < 0.7 ? u / 0.7 : 0) : 0.1;
  const ahead = (Math.floor(i / 2) - 0.5) * 0.22 * len;
  stand(side * Math.min(0.62 * beam, room(ahead)), deck, ahead, (side * PI) / 2, {
    lean: shoots ? -0.12 * drawn : 0.03,
    left: -1.5,
    right: -1.2 + 0.9 * drawn,
    tool: TOOL.bow,
    stroke: drawn,
  });
}

/** A second after it began to sink nobody is left on deck. */
const ABANDONED = 0.25;
const DRILLS = 5;
const NARROW = 0.5;

/** What the crew of a ship wears. */
export const crewColour = ({ crews }: NavalState, { ours, d }: ShipState): string =>
  ours ? (crews.own ?? COLOURS.ours) : d.pirate || isPirate(d.kind!) ? COLOURS.pirate : COLOURS.foe;

function man(n: NavalState, ship: ShipState, t: number): void {
  const { d, matrix, look, phase, firedAt, archers } = ship;
  const colour = crewColour(n, ship);
  const put = () => n.crews.figures.put(colour, matrix, SIZE, stance);
  const cheers = n.winner !== null && n.winner === d.side;
  for (const [i, slot] of look.slots.entries()) {
    if (cheers) cheer(slot, i, t);
    else if (t - firedAt < DRILLS) drill(slot, t - firedAt, t);
    else chores(slot, i % 3, t);
    put();
  }
  if (cheers) return;
  // On narrow decks the soldiers leave no room for more.
  if (look.beam < NARROW) return;
  // Where a commander stands at the bow, nobody else does.
  if (!n.ctx.low() && !ship.army.some((id) => n.bows.has(id))) {
    stand(0, look.deck, 0.3 * look.len, 0.8 * sin(0.5 * t + phase), { left: -0.2, right: -2.3 });
    put();
  }
  for (let i = 0; i < Math.min(4, 2 * archers); i++) {
    shoot(ship, i, t);
    put();
  }
}

/** In every frame, after the ships have their poses and the boats their rowers. */
export function drawCrews(n: NavalState, t: number): void {
  for (const ship of n.ships.values()) if (ship.visible && sunken(ship, t) <= ABANDONED) man(n, ship, t);
  n.crews.figures.flush();
}
