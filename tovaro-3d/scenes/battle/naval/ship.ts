/** A ship of the battle: what the server tells of it, and how it is drawn at this moment. */

import { Matrix4, Vector3 } from 'three';
import type { WarShip } from '../records.ts';
import type { ShipLook } from './looks.ts';

export interface ShipState {
  /** All that is known of it; later records are merged into it. */
  readonly d: WarShip;
  /** Of the viewer's side: decides colours, words and crews. */
  readonly ours: boolean;
  /** The viewer leads it: the camera, taps and orders go by this. Spectators lead nobody. */
  mine: boolean;
  /** Belongs to the tier. */
  look: ShipLook;
  /** The squads aboard. */
  army: string[];
  /** Where it is. The server's place for it is `goal`, known since `goalAt`. */
  readonly pos: Vector3;
  goal: Vector3 | null;
  goalAt: number;
  readonly vel: Vector3;
  /** How far other ships have pushed it off its course. */
  readonly off: Vector3;
  yaw: number;
  yawGoal: number | null;
  /** Its lean in a turn. */
  lean: number;
  hp: number;
  hpMax: number;
  /** The last flash of its hull. */
  hitAt: number;
  /** When it began to sink; null while it floats. */
  sinkAt: number | null;
  /** Lets each ship rock in its own time. */
  readonly phase: number;
  /** When its tallest mast fell; null while all stand. */
  fallenAt: number | null;
  torn: boolean;
  leak: boolean;
  rudder: boolean;
  burning: boolean;
  /** Shows its broadside by turning to this yaw until then. */
  aim: number | null;
  aimUntil: number;
  /** The last shot of its guns, and of its archers. */
  firedAt: number;
  volleyAt: number;
  /** Squads of archers aboard. */
  archers: number;
  /** Has the ring of a flagship. */
  readonly ring: boolean;
  /** Its smoothed speed, for the wake. */
  speed: number;
  readonly last: Vector3;
  /** Its pose in this frame: the hull's own frame to the field. Not `visible` once it has gone down. */
  readonly matrix: Matrix4;
  visible: boolean;
}

/** Long before any battle. */
export const LONG_AGO = -99;

export const afloat = ({ sinkAt }: ShipState): boolean => sinkAt === null;
export const isFlagship = ({ d }: ShipState): boolean => d.kind === 'flagship' || d.flagship === true;

/** Seconds until a ship has gone down. */
const SINKING = 4;

/** How far a ship has sunk: from 0 to 1. */
export const sunken = ({ sinkAt }: ShipState, t: number): number =>
  sinkAt === null ? 0 : Math.min(1, (t - sinkAt) / SINKING);

/** How far the swell lifts the hull; a sinking one goes down. */
export const heave = (ship: ShipState, t: number): number =>
  0.06 * Math.sin(1.1 * t + ship.phase) - depth(ship) * sunken(ship, t) ** 2;

/** Until no mast looks out of the water any more. */
const depth = ({ look }: ShipState) => Math.max(3.2, 0.95 * look.top);

export const createShip = (d: WarShip, ours: boolean, look: ShipLook, yaw: number, phase: number): ShipState => ({
  d,
  ours,
  mine: false,
  look,
  army: [],
  pos: new Vector3(),
  goal: null,
  goalAt: 0,
  vel: new Vector3(),
  off: new Vector3(),
  yaw,
  yawGoal: null,
  lean: 0,
  hp: d.hp ?? d.hpMax ?? 100,
  hpMax: d.hpMax ?? d.hp ?? 100,
  hitAt: LONG_AGO,
  sinkAt: null,
  phase,
  fallenAt: null,
  torn: false,
  leak: false,
  rudder: false,
  burning: false,
  aim: null,
  aimUntil: 0,
  firedAt: LONG_AGO,
  volleyAt: LONG_AGO,
  archers: 0,
  ring: d.kind === 'flagship' || d.flagship === true || d.aura === true,
  speed: 0,
  last: new Vector3(),
  matrix: new Matrix4(),
  visible: true,
});
