/** What makes a round pet a dragon: horns, whiskers, wings, fins, tail and pearl. */

import {
  AdditiveBlending,
  ConeGeometry,
  type Group,
  Quaternion,
  Shape,
  ShapeGeometry,
  Sprite,
  SpriteMaterial,
  Vector3,
} from 'three';
import { canvasTexture } from '../../../core/label.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { blob, curve, group, patch, put, taper, times, tube } from '../sprite/forms.ts';
import type { BuilderKit } from '../types.ts';
import type { Coats } from './coats.ts';

const { PI, sin, cos, atan2, sqrt } = Math;

/** The radii of the body, whose middle is at 0.56. */
export const BODY: Vec3 = [0.62, 0.558, 0.589];

/** How far the wings are swept back at rest. */
export const WING_REST = 0.4;

/** The points of a right-hand part, or of its mirror image. */
const mirrored = (points: readonly Vec3[], side: number): Vec3[] => points.map(([x, y, z]) => [x * side, y, z]);

const HORN: Vec3[] = [
  [0, -0.03, 0],
  [0.07, 0.16, -0.05],
  [0.05, 0.32, -0.2],
  [-0.03, 0.4, -0.36],
];
const PRONG: Vec3[] = [
  [0.03, 0.1, -0.02],
  [0.13, 0.17, -0.04],
  [0.18, 0.2, -0.1],
];
const WHISKER: Vec3[] = [
  [0, 0, 0],
  [0.16, 0.05, -0.02],
  [0.3, 0.03, -0.14],
  [0.36, 0.12, -0.28],
];
const TAIL: Vec3[] = [
  [0, 0.26, -0.48],
  [0, 0.12, -0.76],
  [0.2, 0.06, -0.96],
  [0.44, 0.12, -1],
  [0.58, 0.3, -0.9],
];
/** Where the bones of a wing end: its tip and the three scallops of its trailing edge. */
const WING_TIPS = [
  [0.64, 0.52],
  [0.52, 0.18],
  [0.36, 0.1],
  [0.2, -0.03],
] as const;

export function buildHorn(kit: BuilderKit, root: Group, coat: Coats, side: number): Group {
  const horn = group(root, [0.2 * side, 1, -0.06]);
  put(horn, taper(kit, `horn ${side}`, mirrored(HORN, side), 0.06, 0.006, 12), coat.gold);
  put(horn, taper(kit, `prong ${side}`, mirrored(PRONG, side), 0.025, 0.004, 6), coat.gold);
  return horn;
}

export function buildWhisker(kit: BuilderKit, root: Group, coat: Coats, side: number): Group {
  const whisker = group(root, [0.42 * side, 0.52, 0.36]);
  put(whisker, taper(kit, `whisker ${side}`, mirrored(WHISKER, side), 0.013, 0.002, 14), coat.gold);
  return whisker;
}

function wingOutline(): Shape {
  const shape = new Shape();
  shape.moveTo(0, 0);
  shape.lineTo(0.64, 0.52);
  shape.quadraticCurveTo(0.56, 0.3, 0.52, 0.18);
  shape.quadraticCurveTo(0.42, 0.2, 0.36, 0.1);
  shape.quadraticCurveTo(0.26, 0.1, 0.2, -0.03);
  shape.quadraticCurveTo(0.1, 0, 0, 0);
  return shape;
}

/** Returns the pivot that the wing beats about. */
export function buildWing(kit: BuilderKit, root: Group, coat: Coats, side: number): Group {
  const pivot = group(root, [0.34 * side, 0.78, -0.38], [-0.1, -WING_REST * side, -0.25 * side]);
  const wing = group(pivot, [0, 0, 0], [0, 0, 0], [1.25 * side, 1.25, 1.25]);
  put(
    wing,
    kit.shape('wing', () => new ShapeGeometry(wingOutline(), kit.steps(8))),
    coat.membrane,
  );
  for (const [x, y] of WING_TIPS) {
    const points: Vec3[] = [
      [0, 0, 0.004],
      [x / 2, y / 2 + 0.02, 0.006],
      [x, y, 0.004],
    ];
    put(wing, taper(kit, `bone ${x}`, points, 0.018, 0.006, 5), coat.gold);
  }
  blob(kit, wing, coat.gold, 0.03, [0.64, 0.52, 0]);
  return pivot;
}

/** A cream plate on the body's round, with three thin gold lines across it. */
export function buildBelly(kit: BuilderKit, root: Group, coat: Coats): void {
  const [width, height, depth] = BODY;
  put(root, patch(kit, 0.6, 0.36, 0.64, 0.5), coat.belly, [0, 0.56, 0], times(BODY, 1.012));
  for (const [y, half] of [
    [0.35, 0.2],
    [0.27, 0.24],
    [0.19, 0.2],
  ] as const) {
    const points = [-1, -0.5, 0, 0.5, 1].map((k): Vec3 => {
      const x = k * half;
      const low = y + 0.03 * k * k;
      return [x, low, 1.015 * depth * sqrt(1 - (x / width) ** 2 - ((low - 0.56) / height) ** 2)];
    });
    put(root, tube(kit, `belly ${y}`, points, 0.008, 10), coat.gold);
  }
}

/** Five fins down the middle of the back, each with a gold tip. */
export function buildFins(kit: BuilderKit, root: Group, coat: Coats): void {
  const fin = kit.shape('fin', () => new ConeGeometry(0.075, 0.19, 4).scale(0.4, 1, 1));
  const [, height, depth] = BODY;
  for (const y of [1.06, 0.93, 0.78, 0.62, 0.46]) {
    const up = (y - 0.56) / height;
    const z = -depth * sqrt(1 - up * up);
    // Straight out of the back.
    const angle = atan2(-z / depth, up);
    const out = (away: number): Vec3 => [0, y + away * cos(angle), z - away * sin(angle)];
    put(root, fin, coat.accent, out(0.03), 1, [-angle, 0, 0]);
    blob(kit, root, coat.gold, 0.018, out(0.12));
  }
}

export function buildTail(kit: BuilderKit, root: Group, coat: Coats): Group {
  const tail = group(root);
  put(tail, taper(kit, 'tail', TAIL, 0.13, 0.03, 22), coat.accent);
  const path = curve(TAIL);
  const along = path.getTangentAt(1);
  const end = path.getPointAt(1).addScaledVector(along, 0.07);
  const spade = kit.shape('spade', () => new ConeGeometry(0.085, 0.17, 4).scale(1, 1, 0.35));
  put(tail, spade, coat.gold, [end.x, end.y, end.z]).quaternion.copy(
    new Quaternion().setFromUnitVectors(new Vector3(0, 1, 0), along),
  );
  return tail;
}

/** A soft dot with a four-pointed glint. */
function glint(g: CanvasRenderingContext2D): void {
  g.translate(64, 64);
  const dot = g.createRadialGradient(0, 0, 0, 0, 0, 18);
  dot.addColorStop(0, 'rgba(255,255,255,1)');
  dot.addColorStop(1, 'rgba(255,255,255,0)');
  g.fillStyle = dot;
  g.fillRect(-64, -64, 128, 128);
  for (const [turn, length] of [
    [0, 128],
    [PI / 2, 128],
    [PI / 4, 57.6],
    [-PI / 4, 57.6],
  ] as const) {
    const streak = g.createLinearGradient(-length / 2, 0, length / 2, 0);
    streak.addColorStop(0, 'rgba(255,255,255,0)');
    streak.addColorStop(0.5, 'rgba(255,255,255,1)');
    streak.addColorStop(1, 'rgba(255,255,255,0)');
    g.save();
    g.rotate(turn);
    g.fillStyle = streak;
    g.fillRect(-length / 2, -1.6, length, 3.2);
    g.restore();
  }
}

/** Returns the group that carries the pearl around; the group above it stays over the head. */
export function addPearl(kit: BuilderKit, root: Group): Group {
  const orb = group(group(root, [0, 1.5, 0]));
  const pearl = kit.finish({
    color: 0xf2f6ff,
    roughness: 0.05,
    clearcoat: 1,
    emissive: 0xb0e2ff,
    emissiveIntensity: 1.3,
  });
  put(orb, kit.ball(0.15), pearl, [0.32, 0, 0], 0.075);
  if (kit.effects) {
    const halo = new SpriteMaterial({
      map: kit.texture('glint', () => canvasTexture(128, 128, glint)),
      color: 0xbfe6ff,
      blending: AdditiveBlending,
      depthWrite: false,
    });
    const sprite = new Sprite(kit.track(halo));
    sprite.position.x = 0.32;
    sprite.scale.setScalar(0.5);
    orb.add(sprite);
  }
  return orb;
}
