/** Those who push a barrow around a narrow track: out on one side, back on the other, with a stop for loading. */

import { approach, clamp, type Spot, shortAngle, smooth01 } from '../../../core/motion.ts';

/** Half the way between the two sides, and the radius of the turns. */
const LANE = 0.3;
const TURN = Math.PI * LANE;
const SPEED = 0.6;
/** Seconds from standing to full speed. */
const RAMP = 0.5;
const LOADING = 2;

export interface Pusher {
  from: Spot;
  to: Spot;
  length: number;
  fur: number;
  size: number;
  phase: number;
  /** How far around the track it is. */
  at: number;
  /** From standing to full speed, 0 to 1. */
  pace: number;
  wait: number;
  /** The stop of this lap is still to come. */
  empty: boolean;
  walked: number;
  yaw: number;
  /** For the motion probe. */
  id: string;
}

let known = 0;

export function pusher(from: Spot, to: Spot, fur: number, size: number, phase: number): Pusher {
  return {
    from,
    to,
    fur,
    size,
    phase,
    at: 0,
    pace: 0,
    wait: 1 + (phase % 2),
    empty: true,
    walked: 0,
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

/** Goes on for `dt` seconds, and gives the speed. It waits for as long as somebody stands in its way. */
export function push(one: Pusher, dt: number, pets: readonly Spot[]): number {
  const here = trackAt(one, one.at);
  const blocked = pets.some((pet) => {
    const [px, pz] = [pet.x - here.x, pet.z - here.z];
    const ahead = px * here.dx + pz * here.dz;
    return ahead > -0.2 && ahead < 1.6 && Math.hypot(px, pz) < 1.6;
  });
  one.wait = Math.max(0, one.wait - dt);
  const lap = lapOf(one);
  const stopping = one.empty && lap - one.at < 0.25 * SPEED + 0.02;
  const goes = !blocked && one.wait === 0 && !stopping;
  one.pace = clamp(one.pace + (goes ? dt : -dt) / RAMP, 0, 1);
  const speed = SPEED * smooth01(one.pace);
  if (stopping && speed < 1e-4) {
    one.empty = false;
    one.wait = LOADING;
  }
  one.at += speed * dt;
  one.walked += speed * dt;
  if (one.at >= lap) {
    one.at -= lap;
    one.empty = true;
  }
  const { dx, dz } = trackAt(one, one.at);
  one.yaw += shortAngle(Math.atan2(dx, dz) - one.yaw) * approach(10, dt);
  return speed;
}
