/** The mounts of the stable. They stand on their origin and look towards +x. */

import { Quaternion, SphereGeometry, Vector3 } from 'three';
import { HALL, type Place, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { sharedShape } from '../../../../core/shapes.ts';
import { many, sway } from '../../kit/effects.ts';
import type { RoomKit } from '../../kit/kit.ts';

/** Both of them, on a head that looks towards +x. */
function eyes(head: Place, x: number, y: number, z: number, size: number): void {
  // Mirrored in z. The turn of -0.5 * side swings the flat front of an eye outwards, so the pair
  // looks a little to either side instead of straight ahead.
  for (const side of [-1, 1]) {
    const eye = head.at([x, y, side * z], [0, -0.5 * side, 0]);
    eye.sph([0, 0, 0], [0.5 * size, 1.25 * size, size], HALL.ink);
    // The glints keep the same offset in z on both eyes, not a mirrored one, so the light seems to
    // fall on the two from one direction.
    eye.sph([0.2 * size, 0.3 * size, 0.12 * size], [0.2 * size, 0.4 * size, 0.36 * size], 0xffffff);
    eye.sph([0.22 * size, -0.25 * size, -0.15 * size], [0.12 * size, 0.2 * size, 0.18 * size], 0xffffff);
  }
}

const SKIN = 0x9a9aa4;
const PINK = 0xe0b0b0;
const TRUNK = 9;
/**
 * Scratch objects for the trunk, reused so that no frame has to make new ones. What they hold is
 * good for one ring only: turn must be reset before use and copied out, never handed on itself.
 */
const bend = new Quaternion();
const turn = new Quaternion();
const down = new Vector3();
const ACROSS = new Vector3(0, 0, 1);
const ASIDE = new Vector3(1, 0, 0);

/**
 * Centre of the body. Both cloths and the cushion are placed from it as well, so they follow when
 * the back is moved.
 */
const BACK = [-0.12, 1.12, 0] as const;

/** A cloth on a round back: half its angle from head to tail, and how far it comes down on either side. */
const drape = (length: number, drop: number) =>
  sharedShape(`drape ${length} ${drop}`, () =>
    new SphereGeometry(0.5, 18, 8, Math.PI - drop, 2 * drop, Math.PI / 2 - length, 2 * length).rotateZ(Math.PI / 2),
  );

export function youngElephant(kit: RoomKit, place: Place): void {
  const dark = shaded(SKIN, 0.88);
  const [w, h, d] = [1.95, 1.32, 1.26];
  place.sph(BACK, [w, h, d], SKIN);
  for (const x of [-0.6, 0.5])
    for (const z of [-0.34, 0.34]) {
      place.cyl([x, 0.5, z], [0.38, 1, 0.38], SKIN);
      place.cyl([x, 0.06, z], [0.42, 0.12, 0.42], dark);
      for (let i = -1; i <= 1; i++) place.sph([x + 0.19, 0.06, z + 0.1 * i], [0.05, 0.08, 0.08], 0xe8dcc8);
    }
  const head = place.at([0.98, 1.5, 0]);
  head.sph([0, 0, 0], [0.98, 0.98, 0.96], SKIN);
  head.sph([0.08, 0.22, 0], [0.7, 0.62, 0.74], SKIN);
  head.sph([0.32, -0.18, 0], [0.4, 0.44, 0.46], SKIN);
  eyes(head, 0.4, 0.1, 0.27, 0.13);
  for (const side of [-1, 1]) {
    head.sph([0.36, -0.08, 0.33 * side], [0.08, 0.1, 0.14], 0xe8a8a8);
    head.cone([0.42, -0.34, 0.19 * side], [0.07, 0.26, 0.07], 0xf2ecd8, [0, 0, -2.2]);
  }
  // The tufts fan out: from i = 0 to 4 their z runs from -0.12 to 0.12 and their lean from -0.6 to
  // 0.6, while i % 3 staggers them in x.
  for (let i = 0; i < 5; i++)
    head.cyl([-0.02 + 0.05 * (i % 3), 0.54, 0.06 * (i - 2)], [0.012, 0.12, 0.012], 0x5a4a48, [0.3 * (i - 2), 0, 0.2]);

  // A cloth with a gilded hem over its back, and a cushion.
  place.add(drape(0.52, 1.5), BACK, [1.02 * w, 1.02 * h, 1.02 * d], HALL.gold);
  place.add(drape(0.46, 1.42), BACK, [1.035 * w, 1.035 * h, 1.035 * d], HALL.red);
  // The top of the back is at 1.12 + 0.66 = 1.78, so this edge of the cushion sits half sunk in
  // the cloth.
  place.sph([BACK[0], BACK[1] + 0.5 * h + 0.02, 0], [0.56, 0.14, 0.56], HALL.gold);
  place.sph([BACK[0], BACK[1] + 0.5 * h + 0.06, 0], [0.5, 0.16, 0.5], HALL.redDeep);

  many(
    kit,
    head,
    [0xffffff, 0xffffff],
    (part) => {
      // Half an ear is enough: the other is turned round.
      part.sph([-0.18, 0, 0.3], [0.12, 0.86, 0.7], SKIN);
      // The pink shows on both faces of the ear, because the half turn of the second ear brings
      // the other face to the front.
      for (const x of [-0.22, -0.14]) part.sph([x, -0.02, 0.33], [0.07, 0.66, 0.5], PINK);
    },
    (ear, i, t) => {
      const side = i ? -1 : 1;
      ear.position.set(0.02, 0.1, 0.36 * side);
      ear.rotation.y = (i ? Math.PI : 0) - side * (0.25 + 0.25 * Math.sin(2.2 * t));
      // The half turn carries the ear's offset of -0.18 in x to +0.18. Taking off 0.36 brings it
      // back: 0.02 + 0.18 - 0.36 = -0.16, the same as 0.02 - 0.18 for the first ear.
      if (i) ear.position.x -= 0.36;
    },
  );
  many(
    kit,
    head,
    Array.from({ length: TRUNK }, (_, i) => (i % 2 ? 0xffffff : 0xf2f2f2)),
    (part) => part.sph([0, -0.055, 0], [1, 0.2, 1], SKIN),
    (ring, i, t) => {
      turn.identity();
      ring.position.set(0.42, -0.2, 0);
      // Each ring walks the chain again from the root, adding up the bends of the joints before it
      // and its own. The bend grows with k, so the trunk curls more towards its tip, and the phase
      // of -0.25 * k lets the swing travel down it.
      for (let k = 0; k <= i; k++) {
        const way = Math.sin(1.3 * t - 0.25 * k) * (0.05 + 0.012 * k) + 0.06 + 0.02 * k;
        turn
          .multiply(bend.setFromAxisAngle(ACROSS, way))
          .multiply(bend.setFromAxisAngle(ASIDE, 0.035 * Math.sin(0.9 * t - 0.3 * k)));
        // A link is laid down after its own joint has bent. Ring i stops before its own link, so
        // it sits where link i - 1 ends and still takes the angle of joint i.
        if (k < i) ring.position.add(down.set(0, -0.105, 0).applyQuaternion(turn));
      }
      ring.quaternion.copy(turn);
      // From 0.27 at the root to 0.134 at the tip. The height is not scaled, so rings 0.2 high at
      // steps of 0.105 keep overlapping and no gap opens in a bend.
      const wide = 0.27 - 0.017 * i;
      ring.scale.set(wide, 1, wide);
    },
  );
  // The parts hang below the origin, so a turn swings the tip while the root stays on the body.
  const tail = place.moving([-1, 1.15, 0], (part) => {
    part.cyl([-0.04, -0.25, 0], [0.05, 0.5, 0.05], SKIN, [0, 0, -0.15]);
    part.sph([-0.08, -0.53, 0], [0.09, 0.16, 0.09], 0x4a4248);
  });
  sway(kit, tail, { amp: 0.35, speed: 2.6 });
}

export function horse(kit: RoomKit, place: Place, coat = 0x9a6236): void {
  const dark = 0x2a1a10;
  place.sph([0, 1.1, 0], [1.45, 0.74, 0.62], coat);
  place.sph([0.42, 1.12, 0], [0.68, 0.76, 0.62], coat);
  place.sph([-0.45, 1.14, 0], [0.72, 0.76, 0.66], coat);
  for (const x of [-0.55, 0.52])
    for (const z of [-0.19, 0.19]) {
      place.sph([x, 0.86, z], [0.28, 0.52, 0.24], coat);
      place.cyl([x, 0.5, z], [0.14, 0.62, 0.14], coat);
      place.cyl([x, 0.2, z], [0.13, 0.22, 0.13], 0xf0e6d6);
      place.cyl([x + 0.02, 0.05, z], [0.17, 0.1, 0.16], dark);
    }
  // The quarter turn about y stands the ring across the body, so its first size is the width in z
  // and its second the height.
  place.add(U.torus, [0.5, 1.18, 0], [0.66, 0.82, 1.2], 0x5a3018, [0, Math.PI / 2, 0]);
  const neck = place.moving(
    [0.6, 1.3, 0],
    (part) => {
      part.add(U.sph, [0.14, 0.24, 0], [0.42, 0.86, 0.34], coat, [0, 0, -0.55]);
      // Everything built on head shares this tilt and rides on the neck. The mane below is built
      // on part instead, since it follows the line of the neck.
      const head = part.at([0.42, 0.6, 0], [0, 0, -0.5]);
      head.sph([0, 0, 0], [0.42, 0.38, 0.34], coat);
      head.sph([0.22, -0.03, 0], [0.42, 0.26, 0.25], coat);
      head.sph([0.36, -0.04, 0], [0.18, 0.21, 0.22], 0xe8d8c4);
      eyes(head, 0.1, 0.07, 0.145, 0.075);
      for (const side of [-1, 1]) {
        head.sph([0.43, 0, 0.05 * side], [0.03, 0.04, 0.03], dark);
        head.cone([-0.08, 0.23, 0.1 * side], [0.09, 0.18, 0.07], coat, [0.2 * side, 0, 0.2]);
        head.box([0.14, -0.02, 0.135 * side], [0.4, 0.025, 0.02], 0x5a3018);
      }
      head.add(U.torus, [0.24, -0.03, 0], [0.27, 0.27, 0.5], 0x5a3018, [0, Math.PI / 2, 0]);
      // Seven tufts step down the neck from [0.24, 0.75] to [-0.3, 0.03].
      for (let i = 0; i < 7; i++) part.sph([0.24 - 0.09 * i, 0.75 - 0.12 * i, 0], [0.2, 0.22, 0.11], dark);
      head.sph([0.04, 0.19, 0], [0.2, 0.1, 0.12], dark);
    },
    undefined,
    true,
  );
  // The horse looks along x, so a turn about z makes it nod.
  sway(kit, neck, { amp: 0.1, speed: 0.7, axis: 'z' });
  const tail = place.moving([-0.78, 1.28, 0], (part) => {
    part.add(U.sph, [-0.08, -0.36, 0], [0.18, 0.8, 0.16], dark, [0, 0, -0.18]);
    part.sph([-0.15, -0.64, 0], [0.16, 0.34, 0.15], dark);
  });
  sway(kit, tail, { amp: 0.3, speed: 3 });
}
