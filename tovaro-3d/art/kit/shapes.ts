/** The shapes that only buildings use; the plain ones are in core/shapes.ts. */

import { BufferAttribute, BufferGeometry, CylinderGeometry } from 'three';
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

/**
 * A gable roof: 1 wide and 1 deep around the origin, the ridge along z at height 1. Open from below, and
 * drawn from inside too, for whoever stands under the eaves.
 */
export const gable = () =>
  sharedShape('gable', () => {
    const left = (z: number): Corner => [-0.5, 0, z];
    const right = (z: number): Corner => [0.5, 0, z];
    const top = (z: number): Corner => [0, 1, z];
    const [front, back] = [0.5, -0.5];
    const outside = [
      [left(front), right(front), top(front)],
      [right(back), left(back), top(back)],
      [right(front), right(back), top(back), top(front)],
      [left(back), left(front), top(front), top(back)],
    ];
    return faces([...outside, ...outside.map((face) => [...face].reverse())]);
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
