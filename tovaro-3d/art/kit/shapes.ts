/** The shapes that only buildings use; the plain ones are in core/shapes.ts. */

import { BoxGeometry, BufferAttribute, BufferGeometry, CylinderGeometry } from 'three';
import { ring, sharedShape } from '../../core/shapes.ts';

type Corner = readonly [number, number, number];

/** Flat faces from lists of corners, counter-clockwise seen from outside. */
function faces(list: readonly (readonly Corner[])[]): BufferGeometry {
  const index: number[] = [];
  let first = 0;
  for (const { length } of list) {
    for (let i = 2; i < length; i++) index.push(first, first + i - 1, first + i);
    first += length;
  }
  const out = new BufferGeometry();
  out.setAttribute('position', new BufferAttribute(Float32Array.from(list.flat(2)), 3));
  out.setIndex(index);
  out.computeVertexNormals();
  return out;
}

/** Light and shade by height, written into the colours: it costs nothing in a picture. */
function lit(shape: BufferGeometry, light: (y: number, corner: number) => number): BufferGeometry {
  const places = shape.getAttribute('position');
  const colours = Float32Array.from({ length: 3 * places.count }, (_, i) => {
    const corner = Math.floor(i / 3);
    return light(places.getY(corner), corner);
  });
  return shape.setAttribute('color', new BufferAttribute(colours, 3));
}

/** How light a course of tiles is right below the next one. */
const LIP = 0.86;

/**
 * A wall's block, 1 each way around the origin: darker at its foot, and at the top, where eaves hang over it. In
 * between it is as light as its colour.
 */
export const wall = () =>
  sharedShape('wall', () => {
    const block = new BoxGeometry(1, 1, 1, 1, 3, 1);
    const places = block.getAttribute('position');
    for (let i = 0; i < places.count; i++) {
      const y = places.getY(i);
      if (Math.abs(y) < 0.4) places.setY(i, y < 0 ? -0.3 : 0.2);
    }
    return lit(block, (y) => (y < -0.4 ? 0.72 : y > 0.4 ? 0.82 : 1));
  });

/**
 * A gable roof: 1 wide and 1 deep around the origin, the ridge along z at height 1. Its slopes are darker towards the
 * eaves, and laid in courses that each lie in the shade of the one above. Open from below, and drawn from inside too,
 * for whoever stands under the eaves.
 */
export const gable = (courses = 1) =>
  sharedShape(`gable ${courses}`, () => {
    const at = (side: number, y: number, z: number): Corner => [side * 0.5 * (1 - y), y, z];
    const slope = (side: number, low: number, high: number): Corner[] => {
      const [near, far] = [0.5 * side, -0.5 * side];
      return [at(side, low, near), at(side, low, far), at(side, high, far), at(side, high, near)];
    };
    const ends = [
      [at(-1, 0, 0.5), at(1, 0, 0.5), at(0, 1, 0.5)],
      [at(1, 0, -0.5), at(-1, 0, -0.5), at(0, 1, -0.5)],
    ];
    const rows = Array.from({ length: courses }, (_, i) => i / courses);
    const laid = [1, -1].flatMap((side) => rows.map((low) => slope(side, low, low + 1 / courses)));
    const inside = [...ends, slope(1, 0, 1), slope(-1, 0, 1)].map((face) => [...face].reverse());
    const shape = faces([...ends, ...laid, ...inside]);
    const [first, last] = [ends.flat().length, [...ends, ...laid].flat().length];
    return lit(shape, (y, corner) => {
      if (corner >= last) return 0.6;
      const fall = 0.84 + 0.22 * y;
      const upper = corner >= first && (corner - first) % 4 > 1;
      return courses > 1 && upper ? fall * LIP : fall;
    });
  });

/** A square frustum: 1 wide and deep at the foot, 0.78 at the top, 1 high around the origin. */
export const frustum = () =>
  sharedShape('frustum', () => {
    const square = (half: number, y: number): Corner[] => [
      [-half, y, half],
      [half, y, half],
      [half, y, -half],
      [-half, y, -half],
    ];
    const [foot, top] = [square(0.5, -0.5), square(0.39, 0.5)];
    const sides = foot.map((corner, i) => [corner, foot[(i + 1) % 4]!, top[(i + 1) % 4]!, top[i]!]);
    return faces([...sides, top, [...foot].reverse()]);
  });

/** A pointed stake: five sides, radius 0.5, from the ground to height 1; open below. */
export const stake = () =>
  sharedShape('stake', () => {
    const SIDES = 5;
    const rim = (i: number, y: number): Corner => {
      const a = (2 * Math.PI * i) / SIDES;
      return [0.5 * Math.cos(a), y, -0.5 * Math.sin(a)];
    };
    const SHOULDER = 0.84;
    return faces(
      Array.from({ length: SIDES }, (_, i) => [
        [rim(i, 0), rim(i + 1, 0), rim(i + 1, SHOULDER), rim(i, SHOULDER)],
        [rim(i, SHOULDER), rim(i + 1, SHOULDER), [0, 1, 0] as const],
      ]).flat(),
    );
  });

/** The top of an arch: half a disc, 1 wide and 0.5 high on the origin, 1 thick along z. */
export const archTop = () =>
  sharedShape('arch top', () => {
    const SIDES = 10;
    const rim = (i: number, z: number): Corner => [
      0.5 * Math.cos((i * Math.PI) / SIDES),
      0.5 * Math.sin((i * Math.PI) / SIDES),
      z,
    ];
    const steps = Array.from({ length: SIDES }, (_, i) => i);
    return faces([
      [...steps, SIDES].map((i) => rim(i, 0.5)),
      [...steps, SIDES].map((i) => rim(i, -0.5)).reverse(),
      ...steps.map((i) => [rim(i, 0.5), rim(i, -0.5), rim(i + 1, -0.5), rim(i + 1, 0.5)]),
    ]);
  });

/** A thin ring of radius 0.5, standing in the xy plane. */
export const hoop = () => ring(0.06, 20, 4);

/** A bar too thin for anyone to see its ends or its roundness: radius 0.5, height 1. */
export const wire = () => sharedShape('wire', () => new CylinderGeometry(0.5, 0.5, 1, 4, 1, true));
