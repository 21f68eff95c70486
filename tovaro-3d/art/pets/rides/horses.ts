import { type Joint, PART } from '../gait.ts';
import { metalTint } from '../materials.ts';
import type { RideWriter } from './ride-writer.ts';

interface Stand {
  /** How far its legs stand from the middle. */
  x: number;
  front: number;
  hind: number;
  height: number;
  /** The height at which they turn. */
  hip: number;
}

/** Four legs of one radius, standing on the ground. */
function legs(ride: RideWriter, coat: number, { x, front, hind, height, hip }: Stand): Joint[] {
  const joints: Joint[] = [];
  for (const z of [front, hind])
    for (const side of [-x, x]) {
      const joint = { part: PART.legFL + joints.length, x: side, y: hip, z };
      const r = 0.42 * x;
      ride.rod(coat, [side, height / 2, z], [r, height, r], undefined, joint);
      ride.ball(coat, [side, height, z], [1.02 * r, 1.8 * r, 1.15 * r], undefined, joint);
      joints.push(joint);
    }
  return joints;
}

function eyes(ride: RideWriter, x: number, y: number, z: number, head: Joint): void {
  for (const side of [-1, 1]) {
    ride.ball(0x2a1a10, [x * side, y, z], [0.03, 0.045, 0.035], undefined, head);
    ride.ball(0xffffff, [(x + 0.023) * side, y + 0.016, z + 0.012], [0.012, 0.014, 0.012], undefined, head);
  }
}

export function warHorse(ride: RideWriter): number {
  const coat = 0x8a4a24;
  const black = 0x2a1a10;
  const hip = 0.66;
  const head: Joint = { part: PART.head, y: 1.1, z: 0.45 };
  ride.ball(coat, [0, 0.95, 0], [0.36, 0.36, 0.72]);
  for (const joint of legs(ride, coat, { x: 0.18, front: 0.45, hind: -0.45, height: 0.74, hip }))
    ride.rod(0x3a2a20, [joint.x!, 0.03, joint.z], [0.09, 0.06, 0.09], undefined, joint);
  ride.rod(coat, [0, 1.25, 0.62], [0.14, 0.55, 0.14], [0.6, 0, 0], head);
  ride.ball(coat, [0, 1.5, 0.86], [0.15, 0.17, 0.3], [0.5, 0, 0], head);
  ride.block(black, [0, 1.36, 0.52], [0.07, 0.16, 0.55], [-0.97, 0, 0], head);
  eyes(ride, 0.125, 1.55, 0.93, head);
  for (const x of [-0.08, 0.08]) ride.spike(coat, [x, 1.68, 0.82], [0.04, 0.1, 0.04], undefined, head);
  ride.rod(black, [0, 0.95, -0.75], [0.05, 0.5, 0.05], [0.6, 0, 0], { part: PART.tail, y: 1.15, z: -0.61 });
  const gold = metalTint(0xe0b44a);
  ride.drape(gold, [0, 0.95, 0], [0.37, 0.37, 0.74], 0.46, 1.72);
  ride.drape(0xb8302a, [0, 0.95, 0], [0.376, 0.376, 0.752], 0.4, 1.62);
  ride.ball(0x6a3018, [0, 1.28, -0.05], [0.2, 0.07, 0.26]);
  for (const x of [-0.38, 0.38]) {
    ride.rod(black, [x, 0.86, -0.02], [0.012, 0.3, 0.012]);
    ride.hoop(gold, [x, 0.66, -0.02], [0.06, 0.07, 0.12]);
  }
  return hip;
}

/** A cart with a red canopy behind a pony. */
export function carriage(ride: RideWriter): number {
  const wood = 0x5a3a22;
  const coat = 0xa8743c;
  const gold = metalTint(0xe0b44a);
  const hip = 0.62;
  ride.block(0x9a6a3a, [0, 0.5, -0.1], [1.15, 0.28, 1.25]);
  ride.block(wood, [0, 0.66, -0.1], [1.2, 0.06, 1.3]);
  for (const x of [-0.66, 0.66]) {
    const axle: Joint = { part: PART.wheel, x, y: 0.42, z: -0.15 };
    const middle = [x, 0.42, -0.15] as const;
    ride.hoop(wood, middle, [0.4, 0.4, 0.6], [0, Math.PI / 2, 0], axle);
    ride.rod(gold, middle, [0.07, 0.08, 0.07], [0, 0, Math.PI / 2], axle);
    for (let i = 0; i < 4; i++) ride.rod(wood, middle, [0.025, 0.74, 0.025], [(i * Math.PI) / 4, 0, 0], axle);
  }
  // High enough for the horns and the pearl of a dragon.
  for (const x of [-0.5, 0.5]) for (const z of [-0.65, 0.45]) ride.rod(wood, [x, 1.47, z], [0.03, 1.64, 0.03]);
  ride.block(0xc8402e, [0, 2.32, -0.1], [1.3, 0.1, 1.4]);
  ride.block(gold, [0, 2.39, -0.1], [0.3, 0.06, 1.42]);
  for (const x of [-0.32, 0.32]) ride.rod(wood, [x, 0.6, 1], [0.03, 1, 0.03], [Math.PI / 2 - 0.15, 0, 0]);

  const head: Joint = { part: PART.head, y: 1, z: 1.9 };
  ride.ball(coat, [0, 0.82, 1.7], [0.3, 0.3, 0.5]);
  legs(ride, coat, { x: 0.15, front: 1.95, hind: 1.45, height: 0.65, hip });
  ride.ball(coat, [0, 1.15, 2.15], [0.16, 0.2, 0.28], [0.5, 0, 0], head);
  ride.block(0x3a2618, [0, 1.2, 1.93], [0.06, 0.12, 0.42], [-0.7, 0, 0], head);
  eyes(ride, 0.14, 1.19, 2.22, head);
  for (const x of [-0.08, 0.08]) ride.spike(coat, [x, 1.32, 2.12], [0.04, 0.1, 0.04], undefined, head);
  return hip;
}
