/** The market's own vendors: small round pets in the clothes of their trade, all of a lane as one mesh. */

import { type Matrix4, Mesh } from 'three';
import { Builder, PART } from '../../../art/war/builder.ts';
import { movedBy } from '../../../art/war/skins/motion.ts';
import { troopMaterial } from '../../../art/war/skins/troop-material.ts';
import { dome, patch, rod } from '../../../art/war/troops/shapes.ts';
import { wrapSeconds } from '../../../core/frame.ts';
import { box, ring, sphere } from '../../../core/shapes.ts';
import { Triangles } from '../../../core/triangles.ts';
import { type Ears, type Hat, type VendorLook, vendorSpec } from './looks.ts';
import { addProp } from './props.ts';

export interface Vendor {
  look: string;
  lane: string;
  /** From the vendor's own feet, facing +z, into the street. */
  matrix: Matrix4;
  phase: number;
}

interface Making {
  b: Builder;
  look: VendorLook;
  /** Size. */
  k: number;
  full: boolean;
  ball(w: number, h: number): ReturnType<typeof sphere>;
}

const EARS: Readonly<Record<Ears, (m: Making, side: number) => void>> = {
  cat: ({ b, look, k, full }, side) => {
    const at = [0.15 * k * side, 0.66 * k, -0.02] as const;
    b.add(rod(full ? 6 : 4, 0, 0.5), 'fur', look.fur, at, [0.14 * k, 0.2 * k, 0.12 * k], [0, 0, -0.2 * side]);
  },
  dog: ({ b, look, k, ball }, side) => {
    const at = [0.28 * k * side, 0.5 * k, 0] as const;
    const dark = Math.max(0, look.fur - 0x202020);
    b.add(ball(8, 6), 'fur', dark, at, [0.1 * k, 0.26 * k, 0.16 * k], [0, 0, 0.35 * side]);
  },
  bunny: ({ b, look, k, ball }, side) => {
    const at = [0.1 * k * side, 0.8 * k, -0.02] as const;
    b.add(ball(8, 6), 'fur', look.fur, at, [0.1 * k, 0.4 * k, 0.08 * k], [0, 0, -0.15 * side]);
  },
  bear: ({ b, look, k, ball }, side) => {
    b.add(ball(8, 6), 'fur', look.fur, [0.2 * k * side, 0.62 * k, 0], [0.14 * k, 0.14 * k, 0.07 * k]);
  },
  mouse: ({ b, look, k, ball }, side) => {
    b.add(ball(8, 6), 'fur', look.fur, [0.24 * k * side, 0.6 * k, 0], [0.2 * k, 0.2 * k, 0.05 * k]);
  },
};

const FLOWERS = [0xff6a8a, 0xffffff, 0xffd040];

const HATS: Readonly<Record<Hat, (m: Making, y: number) => void>> = {
  none: () => {},
  cone: ({ b, k, full }, y) => {
    b.add(rod(full ? 12 : 6, 0, 0.5), 'rattan', 0xffffff, [0, y + 0.08, 0], [0.62 * k, 0.16 * k, 0.62 * k]);
  },
  cloth: ({ b, k, full, look }, y) => {
    const head = dome(full ? 10 : 6, full ? 4 : 2);
    b.add(head, 'cloth', look.skirt, [0, y - 0.06, 0], [0.54 * k, 0.34 * k, 0.52 * k]);
    if (full) b.add(sphere(7, 5), 'cloth', look.skirt, [0, y + 0.02, -0.25 * k], [0.1, 0.08, 0.1]);
  },
  band: ({ b, k, full, look }, y) => {
    b.add(rod(full ? 12 : 6, 0.46, 0.52, true), 'cloth', look.top, [0, y - 0.05, 0], [0.5 * k, 0.06, 0.48 * k]);
  },
  flower: ({ b, k, full }, y) => {
    const wreath = rod(full ? 10 : 6, 0.47, 0.53, true);
    b.add(wreath, 'rope', 0x5aa04a, [0, y - 0.05, 0], [0.48 * k, 0.04, 0.46 * k]);
    for (let i = 0; i < (full ? 5 : 2); i++) {
      const a = -0.9 + 0.45 * i;
      const at = [0.25 * k * Math.sin(a), y - 0.03, 0.24 * k * Math.cos(a)] as const;
      b.add(sphere(6, 5), 'fur', FLOWERS[i % 3]!, at, [0.08, 0.08, 0.08]);
    }
  },
  cap: ({ b, k, full, look }, y) => {
    const head = dome(full ? 10 : 6, full ? 3 : 2);
    b.add(head, 'cloth', look.top, [0, y - 0.06, 0], [0.54 * k, 0.3 * k, 0.52 * k]);
    b.add(box(), 'cloth', look.top, [0, y - 0.04, 0.28 * k], [0.26 * k, 0.02, 0.14 * k], [0.15, 0, 0]);
  },
  smith: ({ b, k, full }, y) => {
    b.add(rod(full ? 10 : 6, 0.46, 0.53, true), 'leather', 0xffffff, [0, y - 0.05, 0], [0.5 * k, 0.08, 0.48 * k]);
  },
};

function vendorFigure(look: VendorLook, full: boolean): Builder {
  const b = new Builder();
  const k = { small: 0.82, big: 1.1, old: 1, '': 1 }[look.build];
  const ball = (w: number, h: number) => (full ? sphere(w, h) : sphere(Math.max(5, w >> 1), Math.max(3, h >> 1)));
  const making = { b, look, k, full, ball };
  const band = (w: number, h: number) => [full ? w : w >> 1, full ? h : h - 1] as const;

  b.add(ball(14, 10), 'fur', look.fur, [0, 0.36 * k, 0], [0.64 * k, 0.6 * k, 0.6 * k]);
  for (const side of [-1, 1]) {
    b.add(ball(7, 5), 'eye', 0xffffff, [0.11 * k * side, 0.43 * k, 0.28 * k], [0.08 * k, 0.09 * k, 0.04 * k]);
    if (full)
      b.add(sphere(7, 5), 'fur', 0xf6a0a8, [0.2 * k * side, 0.33 * k, 0.24 * k], [0.08 * k, 0.04 * k, 0.03 * k]);
    EARS[look.ears](making, side);
  }
  if (full) b.add(sphere(6, 4), 'fur', 0xf0a8a0, [0, 0.36 * k, 0.3 * k], [0.07 * k, 0.05 * k, 0.03 * k]);

  b.add(patch(...band(12, 3), 0.55, 0.85), 'cloth', look.top, [0, 0.36 * k, 0], [0.66 * k, 0.62 * k, 0.62 * k]);
  b.add(rod(full ? 12 : 6, 0.47, 0.53, true), 'cloth', look.skirt, [0, 0.12 * k, 0], [0.7 * k, 0.2 * k, 0.66 * k]);
  if (look.apron !== undefined) {
    const apron = patch(...band(10, 3), 0.52, 0.92, 0.5);
    b.add(apron, 'leather', look.apron, [0, 0.36 * k, 0.005], [0.68 * k, 0.64 * k, 0.64 * k]);
  }
  HATS[look.hat](making, 0.6 * k);

  if (look.build === 'old' && full) {
    b.add(rod(6), 'wood', 0xffffff, [-0.32 * k, 0.32, 0.12], [0.03, 0.66, 0.03], [0, 0, 0.06]);
    b.add(ring(0.1, 8, 5, Math.PI), 'wood', 0xffffff, [-0.3 * k, 0.64, 0.12], [0.1, 0.1, 0.1]);
    for (const side of [-1, 1])
      b.add(box(), 'fur', 0xf4f4f0, [0.11 * k * side, 0.5 * k, 0.28 * k], [0.08 * k, 0.02, 0.02], [0, 0, -0.2 * side]);
  }
  const hand = [0.3 * k, 0.36 * k, 0.24 * k] as const;
  b.add(ball(6, 4), 'fur', look.fur, hand, [0.12 * k, 0.12 * k, 0.12 * k], undefined, PART.weapon);
  addProp(b, look.prop, hand, full);
  return b;
}

/** All vendors of a lane as one mesh; null without any. */
export function vendorsMesh(vendors: readonly Vendor[], low: boolean): Mesh | null {
  if (vendors.length === 0) return null;
  const triangles = new Triangles({ uv: true, extra: { aPart: 1, aPhase: 1 } });
  for (const { look, lane, matrix, phase } of vendors)
    vendorFigure(vendorSpec(look, lane), !low).into(triangles, matrix, phase);
  const material = troopMaterial(low);
  // They only beckon.
  movedBy(material).uniforms!.uAttack.value = 0.35;
  const mesh = new Mesh(triangles.geometry(), material);
  mesh.frustumCulled = false;
  return mesh;
}

export function tickVendors(seconds: number, low: boolean): void {
  movedBy(troopMaterial(low)).uniforms!.uTime.value = wrapSeconds(seconds);
}
