/** What gives light in a room: red lanterns under the ceiling, and open fires. */

import { glow } from '../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../../../art/kit/place.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { Anim } from './kit.ts';

const FLAT = [Math.PI / 2, 0, 0] as const;

/** Silk over ribs, with a tassel below; its cord reaches `cord` metres up. */
export function lantern(room: Place, p: Vec3, colour = 0xc8301c, cord = 0.8): void {
  const lamp = room.at(p);
  lamp.cyl([0, cord / 2 + 0.05, 0], [0.018, cord - 0.1, 0.018], HALL.ink);
  lamp.sph([0, -0.1, 0], [0.44, 0.5, 0.44], glow(colour, 0.62));
  for (const [y, w] of [
    [-0.22, 0.39],
    [-0.1, 0.445],
    [0.02, 0.39],
  ] as const)
    lamp.add(U.torus, [0, y, 0], [w, w, 0.14], HALL.gold, FLAT);
  for (const y of [0.14, -0.34]) {
    lamp.cyl([0, y, 0], [0.24, 0.05, 0.24], GOLD);
    lamp.cyl([0, y + 0.035 * Math.sign(y), 0], [0.16, 0.04, 0.16], GOLD);
  }
  lamp.sph([0, -0.42, 0], [0.06, 0.06, 0.06], GOLD);
  lamp.cone([0, -0.56, 0], [0.08, 0.26, 0.08], 0xd8452c);
}

/** Tongues of fire side by side, over their embers. */
export function flame(place: Place, p: Vec3, size: number, count: number, anim: (move: Anim) => void): void {
  const fire = place.at(p);
  fire.sph([0, 0.05 * size, 0], [0.9 * size, 0.18 * size, 0.4 * size], glow(0xff8a20, 0.6));
  // Every second tongue rises while the others sink.
  for (const half of [0, 1]) {
    const tongues = fire.moving([0, 0, 0], (part) => {
      for (let i = half; i < count; i += 2) {
        const [x, tall] = [(i - (count - 1) / 2) * 0.22 * size, 0.8 + 0.25 * ((i * 3) % 4)];
        const z = half ? -0.05 : 0;
        part.cone([x, tall / 2, z], [0.3 * size, tall, 0.24 * size], glow(0xff5a10, 0.55));
        part.cone([x, 0.3 * tall, z + 0.07 * size], [0.17 * size, 0.6 * tall, 0.14 * size], glow(0xffb030, 0.75));
      }
    });
    anim((t) => {
      tongues.scale.y = size * (0.52 + 0.1 * Math.sin(7.3 * t + 3 * half) + 0.05 * Math.sin(17 * t + half));
    });
  }
}
