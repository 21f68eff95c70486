/** Those who push a barrow around a narrow track: out on one side, back on the other, with a stop for loading. */

import { approach, type Spot, shortAngle, wrap } from '../../../core/motion.ts';
import { keepTime, secondsFor, standing, stepOn, type Walker } from '../pace.ts';

/** Half the way between the two sides, and the radius of the turns. */
const LANE = 0.3;
const TURN = Math.PI * LANE;
const SPEED = 0.6;
/** The seconds that a lap begins with. */
const LOADING = 2;

export interface Pusher extends Walker {
  from: Spot;
  to: Spot;
  length: number;
  fur: number;
  size: number;
  phase: number;
  /** How far around the track it is. */
  at: number;
  yaw: number;
  /** For the motion probe. */
  id: string;
}

let known = 0;

export function pusher(from: Spot, to: Spot, fur: number, size: number, phase: number): Pusher {
  return {
    ...standing(),
    from,
    to,
    fur,
    size,
    phase,
    at: 0,
    length: Math.max(0.5, Math.hypot(to.x - from.x, to.z - from.z)),
    yaw: Math.atan2(to.x - from.x, to.z - from.z),
    id: `barrow:${++known}`,
  };
}

export const lapOf = ({ length }: Pusher): number => 2 * length + 2 * TURN;

/** A point of the track, and the direction there. */
export function trackAt({ from, to, length }: Pusher, at: number): Spot & { dx: number; dz: number } {
  const [ax, az] = [(to.x - from.x) / length, (to.z - from.z) / length];
  /** `along` and `aside` are seen from an end, which lies at `end`. */
  const point = (end: Spot, along: number, aside: number, ahead: number, side: number) => ({
    x: end.x + along * ax + aside * az,
    z: end.z + along * az - aside * ax,
    dx: ahead * ax + side * az,
    dz: ahead * az - side * ax,
  });
  if (at < length) return point(from, at, LANE, 1, 0);
  if (at < length + TURN) {
    const [sin, cos] = [Math.sin((at - length) / LANE), Math.cos((at - length) / LANE)];
    return point(to, LANE * sin, LANE * cos, cos, -sin);
  }
  if (at < 2 * length + TURN) return point(to, length + TURN - at, -LANE, -1, 0);
  const angle = Math.min(Math.PI, (at - 2 * length - TURN) / LANE);
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  return point(from, -LANE * sin, -LANE * cos, -cos, sin);
}

/** Goes on to the server's time `t`, in seconds, after a frame of `dt`. It waits for as long as a pet is in its way. */
export function push(one: Pusher, t: number, dt: number, pets: readonly Spot[]): void {
  const lap = lapOf(one);
  const period = LOADING + secondsFor(lap, SPEED);
  stepOn(one, lap, SPEED, Math.max(0, wrap(t + one.phase - one.late, period) - LOADING));
  const here = trackAt(one, one.at);
  const blocked = pets.some((pet) => {
    const [px, pz] = [pet.x - here.x, pet.z - here.z];
    const ahead = px * here.dx + pz * here.dz;
    return ahead > -0.2 && ahead < 1.6 && Math.hypot(px, pz) < 1.6;
  });
  keepTime(one, blocked, dt, period, Number.POSITIVE_INFINITY);
  one.speed *= one.pace;
  one.walked += one.speed * dt;
  one.yaw += shortAngle(Math.atan2(here.dx, here.dz) - one.yaw) * approach(10, dt);
}
