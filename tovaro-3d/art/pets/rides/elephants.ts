import { CatmullRomCurve3, TubeGeometry, Vector3 } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { type Joint, PART } from '../gait.ts';
import { metalTint } from '../materials.ts';
import { patch } from '../sprite/forms.ts';
import type { BuilderKit } from '../types.ts';
import type { RideWriter } from './ride-writer.ts';

const IVORY = 0xfbf6e8;
const HIP = 0.64;
const head: Joint = { part: PART.head, y: 1.05, z: 0.6 };
const tail: Joint = { part: PART.tail, y: 1.1, z: -0.78 };

function trunk(kit: BuilderKit) {
  return kit.shape('trunk', () => {
    const bend = [
      [1.1, 1.15],
      [0.9, 1.32],
      [0.62, 1.36],
      [0.42, 1.28],
    ].map(([y, z]) => new Vector3(0, y, z));
    return new TubeGeometry(new CatmullRomCurve3(bend), kit.steps(16), 0.09, kit.edges(0.09) + 3);
  });
}

function body(ride: RideWriter, kit: BuilderKit, skin: number, inner: number): void {
  ride.ball(skin, [0, 0.95, 0], [0.62, 0.55, 0.85]);
  let leg: number = PART.legFL;
  for (const z of [0.48, -0.48])
    for (const x of [-0.34, 0.34]) {
      const joint = { part: leg++, x, y: HIP, z };
      ride.rod(skin, [x, 0.32, z], [0.17, 0.64, 0.17], undefined, joint);
      ride.ball(skin, [x, HIP, z], [0.17, 0.17, 0.17], undefined, joint);
      ride.rod(IVORY, [x, 0.03, z + 0.06], [0.15, 0.05, 0.1], undefined, joint);
    }
  ride.ball(skin, [0, 1.18, 0.86], [0.42, 0.4, 0.38], undefined, head);
  for (const side of [-1, 1]) {
    const spread: Vec3 = [0, -0.35 * side, 0];
    ride.ball(skin, [0.44 * side, 1.2, 0.74], [0.08, 0.36, 0.3], spread, head);
    ride.ball(inner, [0.492 * side, 1.2, 0.759], [0.05, 0.27, 0.21], spread, head);
    ride.ball(0x2a2018, [0.2 * side, 1.3, 1.17], [0.06, 0.07, 0.04], undefined, head);
    ride.ball(0xffffff, [0.2 * side + 0.015, 1.328, 1.202], [0.02, 0.022, 0.014], undefined, head);
    ride.spike(IVORY, [0.16 * side, 0.98, 1.15], [0.04, 0.26, 0.04], [1.9, 0, 0.25 * side], head);
  }
  ride.put(trunk(kit), skin, [0, 0, 0], [1, 1, 1], undefined, head);
  ride.rod(skin, [0, 0.92, -0.88], [0.04, 0.4, 0.04], [0.5, 0, 0], tail);
}

const GOLD = 0xe0b44a;
const BACK: Vec3 = [0, 0.95, 0];
const larger = (by: number): Vec3 => [0.62 * by, 0.55 * by, 0.85 * by];

function howdah(ride: RideWriter, red: number): void {
  const gold = metalTint(GOLD);
  ride.block(red, [0, 1.48, -0.05], [0.9, 0.08, 1]);
  ride.block(gold, [0, 1.62, -0.05], [0.78, 0.2, 0.86]);
  ride.block(red, [0, 1.74, -0.05], [0.7, 0.06, 0.78]);
}

export function elephant(ride: RideWriter, kit: BuilderKit): number {
  body(ride, kit, 0x9a958e, 0xd8a8a0);
  howdah(ride, 0xb8302a);
  ride.drape(metalTint(GOLD), BACK, larger(1.02), 0.62, 1.72);
  ride.drape(0xb8302a, BACK, larger(1.05), 0.52, 1.6);
  return HIP;
}

export function warElephant(ride: RideWriter, kit: BuilderKit): number {
  body(ride, kit, 0x8a857e, 0xc89890);
  howdah(ride, 0x8a2020);
  const iron = metalTint(0x6a7078);
  const steel = metalTint(0x8a929c);
  // Rows of plates, each over the edge of the next.
  ride.drape(metalTint(GOLD), BACK, larger(1.02), 0.66, 2.02);
  for (const [i, drop] of [1.92, 1.62, 1.3].entries())
    ride.drape(i % 2 ? steel : iron, BACK, larger(1.035 + 0.02 * i), 0.58, drop);
  ride.put(patch(kit, 0.32, 0.62, -0.62, 0.4), steel, [0, 1.18, 0.86], [0.435, 0.415, 0.395], undefined, head);
  ride.ball(metalTint(GOLD), [0, 1.42, 1.17], [0.05, 0.05, 0.04], undefined, head);
  return HIP;
}

export function babyElephant(ride: RideWriter, kit: BuilderKit): number {
  const size = 0.62;
  body(ride.sized(size), kit, 0xc4b8b4, 0xf2c0c8);
  const little = ride.sized(size);
  little.drape(0xfff2c8, BACK, larger(1.02), 0.5, 1.32);
  little.drape(0x4fb2e8, BACK, larger(1.05), 0.42, 1.22);
  return HIP * size;
}
