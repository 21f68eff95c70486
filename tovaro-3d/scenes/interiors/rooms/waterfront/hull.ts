/** A ship on the stocks: keel, ribs, and as many planks as the shipwrights have laid so far. */

import { BufferAttribute, BufferGeometry, CatmullRomCurve3, TubeGeometry, Vector3 } from 'three';
import { HALL, type Place } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { sharedShape } from '../../../../core/shapes.ts';

/**
 * Half the length, as the hull would close at x = ±3.2. BEAM is half the width in the same way,
 * while SIDE is the height of the gunwale amidships, which puts the keel line there at 1.65 - 1.25
 * = 0.4.
 */
const LONG = 3.2;
const BEAM = 1.05;
const DEPTH = 1.25;
const SIDE = 1.65;
const KEEL = 0x6a3a1e;
const PLANK = 0xa8703c;

/** A point of the hull: `x` along it, `a` from the keel (0) to the gunwale (a quarter turn) on either side. */
function at(x: number, a: number, out = 1): Vector3 {
  // The lower bound keeps the ends from closing to a point, and past LONG it keeps the base
  // positive, since a negative one under a fractional power gives NaN.
  const full = Math.max(0.05, 1 - (x / LONG) ** 2);
  // The larger exponent makes the width shrink faster than the depth: at x = 2.6 `full` is 0.34,
  // so the hull keeps 64% of its width but 72% of its depth.
  const [wide, deep] = [full ** 0.42 * BEAM, full ** 0.3 * DEPTH];
  const sheer = 0.3 * (x / LONG) ** 2;
  return new Vector3(x, SIDE + sheer - out * deep * Math.cos(a), out * wide * Math.sin(a));
}

/** A plank between two angles, seen from both sides. */
function strake(from: number, to: number, x0: number, x1: number): BufferGeometry {
  // The key holds all four values that the builder reads, so no two different planks share a
  // shape. Colour stays out of it, as it is given when the plank is placed.
  return sharedShape(`strake ${from.toFixed(3)} ${to.toFixed(3)} ${x0} ${x1}`, () => {
    const steps = 14;
    const [places, index]: [number[], number[]] = [[], []];
    // The outer skin comes first, then the inner one with its own vertices. Shared vertices would
    // average the two opposite normals away.
    for (const out of [1.03, 0.985])
      for (let i = 0; i <= steps; i++) {
        const x = x0 + ((x1 - x0) * i) / steps;
        places.push(...at(x, from, out).toArray(), ...at(x, to, out).toArray());
      }
    const row = 2 * (steps + 1);
    for (let i = 0; i < steps; i++) {
      const [a, b, c, d] = [2 * i, 2 * i + 1, 2 * i + 2, 2 * i + 3];
      // Going down the other side the angles fall, which would turn the faces inside out, so the
      // corners are swapped. Reversing the list then makes the inner skin face inward; `row` (30)
      // skips the outer skin's vertices.
      const faces = to > from ? [a, c, b, b, c, d] : [a, b, c, b, d, c];
      index.push(...faces, ...[...faces].reverse().map((corner) => corner + row));
    }
    const shape = new BufferGeometry();
    shape.setAttribute('position', new BufferAttribute(Float32Array.from(places), 3));
    shape.setIndex(index);
    shape.computeVertexNormals();
    return shape;
  });
}

/**
 * Neither the points nor the radius are in the key, so a key must stand for one curve alone.
 */
function along(key: string, points: readonly Vector3[], radius: number): BufferGeometry {
  return sharedShape(`hull ${key}`, () => new TubeGeometry(new CatmullRomCurve3([...points]), 18, radius, 6));
}

const whole = (place: Place, shape: BufferGeometry, colour: number) => place.add(shape, [0, 0, 0], [1, 1, 1], colour);

export function hull(place: Place): void {
  for (let i = 0; i < 5; i++) {
    const x = -2.4 + 1.2 * i;
    place.box([x, 0.15, 0], [0.34, 0.3, 1.7], HALL.teakDark);
    place.box([x, 0.34, 0], [0.3, 0.1, 0.8], HALL.teak);
  }
  place.box([0, 0.42, 0], [5.6, 0.14, 0.18], KEEL);
  for (let i = 0; i < 9; i++) {
    const x = -2.72 + 0.68 * i;
    // The angles run from -1.66 to 1.66, a little past a quarter turn (1.57), so the rib ends
    // stand above the gunwale. At 0.95 they lie within the planks' inner skin at 0.985.
    const half = Array.from({ length: 13 }, (_, k) => at(x, ((k - 6) / 6) * 1.66, 0.95));
    whole(place, along(`rib ${i}`, half, 0.05), 0x7a4a26);
  }
  // Each plank ends where the next one is still to be fitted.
  const strakes = 7;
  for (const side of [-1, 1])
    for (let j = 0; j < strakes; j++) {
      const [from, to] = [(j + 0.04) / strakes, (j + 0.96) / strakes].map((share) => (side * share * Math.PI) / 2);
      // How much of the plank is left out at the stern end. The top one on the +z side starts at
      // -2.95 + 3.9 = 0.95, its counterpart at -1.15.
      const missing = side > 0 ? [0.4, 0.5, 1.2, 1.5, 2.3, 2.6, 3.9][j]! : 0.3 * j;
      whole(place, strake(from!, to!, -2.95 + missing, 3.02), shaded(PLANK, j % 2 ? 1.06 : 0.92));
    }
  for (const side of [-1, 1]) {
    const rail = Array.from({ length: 11 }, (_, k) => at(-2.9 + 0.58 * k, side * 1.62, 1.02));
    whole(place, along(`rail ${side}`, rail, 0.055), 0x5a3018);
  }
  const stem = [at(2.6, 0), new Vector3(3.05, 0.75, 0), new Vector3(3.25, 1.4, 0), new Vector3(3.5, 2.35, 0)];
  whole(place, along('stem', stem, 0.1), KEEL);
  const stern = [at(-2.7, 0), new Vector3(-3.05, 0.8, 0), new Vector3(-3.2, 1.5, 0), new Vector3(-3.3, 2.1, 0)];
  whole(place, along('stern', stern, 0.09), KEEL);
  place.sph([3.53, 2.42, 0], [0.2, 0.24, 0.16], HALL.gold);
  // The props lean their tops in against the hull: from z = 1.12 at mid-height to about 0.82 at
  // the top.
  for (const x of [-1.6, 0.4, 2.2])
    for (const side of [-1, 1])
      place.cyl([x, 0.62, 1.12 * side], [0.1, 1.45, 0.1], HALL.teakDark, [-0.42 * side, 0, 0]);
}
