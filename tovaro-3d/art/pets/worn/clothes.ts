/** Clothes cut to the sprite's body: bands and rings of the same ellipsoid, a little larger. */

import { CylinderGeometry, type Group, type Material, type Object3D } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { moveWith } from '../joints.ts';
import { BODY_RADII, flattenTuft } from '../sprite/build.ts';
import { band, blob, cloth, group, outline, put, ring, skirt, softBox, star, times, tube } from '../sprite/forms.ts';
import type { BuilderKit } from '../types.ts';

const { PI, sin, cos, sqrt, max } = Math;
const [WIDTH, HEIGHT, DEPTH] = BODY_RADII;
const MIDDLE: Vec3 = [0, 1, 0];
const FLAT: Vec3 = [PI / 2, 0, 0];

const WHITE = 0xfbfaff;
const NAVY = 0x2c2a5a;

/**
 * Scaling all three radii alike sets a garment at 1.05 five percent outside the body; where layers
 * overlap, the larger factor lies on top.
 */
const fitted = (factor: number): Vec3 => times(BODY_RADII, factor);

/** A ring around the enlarged body, at an angle from its top. */
function girdle(kit: BuilderKit, at: Group, material: Material, angle: number, factor: number, thick: number): void {
  const [width, height, depth] = fitted(factor);
  // Stretched before `FLAT` lays the ring down, so the second entry ends up along z and takes the
  // depth. The third stays 1, which keeps the body's size out of the ring's height.
  const size: Vec3 = [width * sin(angle), depth * sin(angle), 1];
  // Angle 0 is the top and PI / 2 the widest level, y = 1; past that the cosine turns negative and
  // the ring sits lower.
  put(at, ring(kit, 1, thick, 2 * PI, width), material, [0, 1 + height * cos(angle), 0], size, FLAT);
}

/** How far the front of the enlarged body lies out at a point. */
function front(factor: number, x: number, y: number): number {
  const [width, height, depth] = fitted(factor);
  // The ellipsoid's equation solved for z. Beyond its outline the root would be NaN, so such
  // points fall back to 0, the middle plane.
  return depth * sqrt(max(0, 1 - (x / width) ** 2 - ((y - 1) / height) ** 2));
}

export function cap(kit: BuilderKit, parent: Object3D): Group {
  flattenTuft(parent);
  const made = moveWith('crest', group(parent));
  const white = kit.toon(WHITE);
  const navy = kit.toon(NAVY);
  // The band ends at 0.27 PI, where the navy girdle hides its edge, so both angles have to change
  // together.
  outline(kit, put(made, band(kit, 0, 0.27 * PI, 0.8), white, MIDDLE, fitted(1.06)), 1.03);
  // The half circle from -PI / 2 to PI / 2 bulges towards +z. A shape is made once per key, so the
  // key carries the edge count.
  const brim = kit.shape(
    `brim ${kit.edges(0.5)}`,
    () => new CylinderGeometry(0.42, 0.42, 0.035, kit.edges(0.5), 1, false, -PI / 2, PI),
  );
  outline(kit, put(made, brim, white, [0, 1.665, 0.5], [1.15, 1, 1.25], [0.38, 0, 0]), 1.05);
  girdle(kit, made, navy, 0.27 * PI, 1.06, 0.035);
  blob(kit, made, navy, [0.1, 0.1, 0.05], [0, 1.885, 0.322], [-0.36, 0, 0]);
  return made;
}

export function coat(kit: BuilderKit, parent: Object3D): Group {
  const made = group(parent);
  const navy = kit.toon(NAVY);
  put(made, band(kit, 0.6 * PI, 0.9 * PI, 1), cloth(kit, WHITE), MIDDLE, fitted(1.05));
  const seam = (x: number, thick: number) => {
    const points = Array.from({ length: 17 }, (_, k): Vec3 => {
      const y = 0.24 + (k * 0.46) / 16;
      // At 1.075 the seam follows the belly just outside the cloth, which lies at 1.05.
      return [x, y, front(1.075, x, y)];
    });
    return tube(kit, `seam ${x}`, points, thick, 12);
  };
  for (const x of [-0.14, 0.14]) put(made, seam(x, 0.024), navy);
  put(made, seam(0, 0.016), kit.glow(0x8fe3f5, 1.3));
  girdle(kit, made, navy, 0.6 * PI, 1.055, 0.03);
  girdle(kit, made, navy, 0.9 * PI, 1.055, 0.03);
  return made;
}

export function shirt(kit: BuilderKit, parent: Object3D): Group {
  const made = group(parent);
  const white = kit.toon(WHITE);
  put(made, band(kit, 0.59 * PI, 0.88 * PI, 1), cloth(kit, 0x6fb7e8), MIDDLE, fitted(1.05));
  girdle(kit, made, white, 0.59 * PI, 1.06, 0.035);
  girdle(kit, made, kit.toon(0x3f7fb8), 0.88 * PI, 1.06, 0.03);
  for (const y of [0.64, 0.52, 0.4, 0.28]) blob(kit, made, white, 0.045, [0, y, front(1.07, 0, y)]);
  return made;
}

export function dress(kit: BuilderKit, parent: Object3D): Group {
  const made = group(parent);
  const depth = DEPTH / WIDTH;
  put(made, skirt(kit, 0.98 * WIDTH, 1.2 * WIDTH, 0.5), cloth(kit, 0xff8fb8), [0, 0.42, 0], [1, 1, depth]);
  const dot = kit.toon(0xfff6fa);
  for (let i = 0; i < 14; i++) {
    const angle = (2 * PI * i) / 14;
    const y = i % 2 ? 0.52 : 0.32;
    // The skirt is 0.5 high around y = 0.42, so its hem is at 0.17. Its radius shrinks from 1.2 to
    // 0.98 widths on the way up: at y = 0.32 it is 1.2 - 0.3 * 0.22 = 1.134. The last 0.01 lifts
    // the dots off the cloth.
    const away = WIDTH * (1.2 - ((y - 0.17) / 0.5) * 0.22) + 0.01;
    const at: Vec3 = [away * sin(angle), y, away * cos(angle) * depth];
    blob(kit, made, dot, [0.05, 0.05, 0.02], at, [0, angle, 0]);
  }
  const red = kit.toon(0xe0305a);
  put(made, ring(kit, 1, 0.04, 2 * PI, 1), red, [0, 0.68, 0], [0.98 * WIDTH, 0.98 * DEPTH, 1], FLAT);
  for (const side of [-1, 1])
    blob(kit, made, red, [0.12, 0.08, 0.04], [0.1 * side, 0.69, 0.98 * DEPTH + 0.02], [0, 0, 0.4 * side]);
  return made;
}

export function backpack(kit: BuilderKit, parent: Object3D): Group {
  const made = group(parent);
  outline(kit, put(made, softBox(kit, 0.95, 0.85, 0.42, 0.16), kit.toon(WHITE), [0, 1, -0.8]), 1.04);
  const emblem = star(kit, 0.19, 0.08, 0.03, { size: 0.01, steps: 3 });
  put(made, emblem, kit.toon(NAVY), [0, 1, -1.03], 1, [0, PI, 0]);
  const strap = kit.toon(0x4a3f8f);
  // A cut through the body at x = 0.6 is the same ellipse shrunk by this factor. It needs a WIDTH
  // above 0.6.
  const narrow = sqrt(1 - (0.6 / WIDTH) ** 2);
  for (const x of [-0.6, 0.6]) {
    const points = Array.from({ length: 25 }, (_, k): Vec3 => {
      // Runs from low on the back (-2.3) over the top (0) to the upper front (0.9).
      const angle = -2.3 + (k * 3.2) / 24;
      // Both ends run under the fur.
      const out = narrow * (k % 24 ? 1.07 : 0.94);
      return [x, 1 + out * HEIGHT * cos(angle), out * DEPTH * sin(angle)];
    });
    put(made, tube(kit, `strap ${x}`, points, 0.035, 30), strap);
  }
  return made;
}
