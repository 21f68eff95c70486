/** Hulls, drawn as a shipwright does: by lines that run from the stern to the bow. */

import { BufferAttribute, BufferGeometry } from 'three';
import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { box } from '../../../core/shapes.ts';

export interface HullPlan {
  length: number;
  width: number;
  /** Heights amidships. */
  keel: number;
  deck: number;
  rail: number;
  /** How far the ends sweep up. */
  bow: number;
  stern: number;
  /** The share of its width that a broad stern keeps. */
  transom?: number;
  /** The planks from the keel upwards: up to which share of the side, and in which colour. */
  strakes: readonly (readonly [upTo: number, colour: number])[];
  rails: number;
  planks: number;
}

/** A line of the starboard side, from the stern at −1 to the bow at 1. */
type Line = (t: number) => Vec3;

export interface Hull extends HullPlan {
  /** Half the width at the rail. */
  beam(z: number): number;
  /** How far the planks reach out at a height. */
  side(z: number, y: number): number;
  /** The height of the rail. */
  top(z: number): number;
  /** Where an end (−1 or 1) is at a share of its height: z and y. */
  stem(end: number, share: number): [number, number];
  build(p: Pieces): void;
}

/** Flat faces from the corners of triangles. */
export function facets(corners: readonly number[]): BufferGeometry {
  const shape = new BufferGeometry();
  shape.setAttribute('position', new BufferAttribute(Float32Array.from(corners), 3));
  shape.computeVertexNormals();
  return shape;
}

const mirrored = ([x, y, z]: Vec3): Vec3 => [-x, y, z];

/**
 * The skin between lines on both sides. They follow each other on the way from the keel over the rail to the deck.
 * `closed` shuts it at the ends, for those who look at it from outside and for those on deck.
 */
function skin(lines: readonly Line[], steps: number, closed = false): BufferGeometry {
  const corners: Vec3[] = [];
  for (const [k, outer] of lines.entries()) {
    const inner = lines[k - 1];
    if (!inner) continue;
    for (let i = 0; i < steps; i++) {
      const [from, to] = [(2 * i) / steps - 1, (2 * (i + 1)) / steps - 1];
      const [a, b, c, d] = [inner(from), outer(from), outer(to), inner(to)];
      corners.push(a, b, c, a, c, d, ...[a, c, b, a, d, c].map(mirrored));
    }
    for (const end of closed ? [-1, 1] : []) {
      const [a, b] = [inner(end), outer(end)];
      const [c, d] = [mirrored(b), mirrored(a)];
      corners.push(a, b, c, a, c, d, a, c, b, a, d, c);
    }
  }
  return facets(corners.flat());
}

export function createHull(plan: HullPlan, low: boolean): Hull {
  const { length, width, keel, rail, deck, transom = 0 } = plan;
  const along = (z: number) => Math.min(1, (2 * Math.abs(z)) / length);
  const beam = (z: number) => (width / 2) * (1 - (z > 0 ? 0.92 : 0.92 - transom) * along(z) ** 2.6);
  const top = (z: number) => rail + along(z) ** 4 * (z > 0 ? plan.bow : plan.stern);
  const foot = (z: number) => keel + 0.5 * (rail - keel) * along(z) ** 6;
  /** Round below and upright above. */
  const bulge = (share: number) => 1 - (1 - share) ** 3.2;
  /** The ends lean outwards. */
  const rake = (t: number, share: number) => t ** 7 * share * (t > 0 ? 0.5 * plan.bow : 0.4 * plan.stern);

  const line =
    (share: number, out = 0, up = 0): Line =>
    (t) => {
      const z = (t * length) / 2;
      const y = foot(z) + share * (top(z) - foot(z));
      return [Math.max(0, beam(z) * bulge(share) + out), y + up, z + rake(t, share)];
    };

  return {
    ...plan,
    beam,
    top,
    side: (z, y) => beam(z) * bulge(Math.max(0, Math.min(1, (y - foot(z)) / (top(z) - foot(z))))),
    stem(end, share) {
      const [, y, z] = line(share)(end);
      return [z, y];
    },
    build(p) {
      const steps = low ? 8 : 14;
      const add = (colour: number, lines: readonly Line[], closed = false) =>
        p.place(skin(lines, steps, closed), colour, [0, 0, 0]);

      let below = 0;
      for (const [upTo, colour] of plan.strakes) {
        add(colour, [line(below), line(upTo)], true);
        below = upTo;
      }
      // The rail lies on the planks like a lid, and the bulwark leads from it down to the deck.
      const thick = 0.03 + 0.02 * width;
      const inside = line(1, -thick, 0.04);
      const edge: Line = (t) => {
        const z = (t * length) / 2;
        return [inside(t)[0], deck, line((deck - foot(z)) / (top(z) - foot(z)))(t)[2]];
      };
      add(plan.rails, [line(1), line(1, 0.02), line(1, 0.02, 0.04), inside]);
      add(plan.planks, [inside, edge, (t) => [0, deck, edge(t)[2]]]);
      if (transom > 0) {
        const [x, y, z] = line(1)(-1);
        p.place(box(), plan.rails, [0, y + 0.01, z + 0.02], [2 * x + 0.06, 0.07, 0.1]);
      }
    },
  };
}
