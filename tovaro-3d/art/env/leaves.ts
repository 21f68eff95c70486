/** Unit shapes of foliage. They carry their own light and shade, so that a crown of few faces still has depth. */

import { BufferAttribute, BufferGeometry, IcosahedronGeometry } from 'three';
import type { Vec3 } from '../../core/pieces.ts';
import { tileHash } from '../../core/random.ts';
import { sharedShape } from '../../core/shapes.ts';

/** How bright a leaf is at its root, in the shade of the others; at its tip it is 1. */
const SHADE = 0.55;

/** Height of a leaf's rib at a share of its length: it rises, then hangs. */
const arch = (x: number) => 0.5 * x - 0.95 * x * x;

/** Sunlight that comes through a leaf: its lower side is far from as dark as its shade. */
const THROUGH = 1.7;

/** Half a leaf, triangle by triangle with its upper side out; mirrored along its rib and closed below. */
function leafShape(half: readonly (readonly [Vec3, Vec3, Vec3])[]): BufferGeometry {
  const corners: Vec3[] = [];
  for (const [a, b, c] of half) {
    const [p, q, r] = [a, b, c].map(([x, y, z]): Vec3 => [x, y, -z]) as [Vec3, Vec3, Vec3];
    corners.push(a, b, c, a, c, b, p, r, q, p, q, r);
  }
  const light = corners.flatMap(([x], i) => {
    const own = SHADE + (1 - SHADE) * Math.min(1, 1.4 * x);
    return Array<number>(3).fill(i % 6 < 3 ? own : own * THROUGH);
  });
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(Float32Array.from(corners.flat()), 3))
    .setAttribute('color', new BufferAttribute(Float32Array.from(light), 3));
}

/** A palm's feathered leaf from the origin towards +x: 1 long, 1 wide, arching by as much as it is high. */
export const frond = () =>
  sharedShape('frond', () => {
    const widths = [0.3, 0.5, 0.48, 0.36, 0.16];
    const rib = (i: number): Vec3 => [i / widths.length, arch(i / widths.length), 0];
    return leafShape(
      widths.map((width, i) => {
        const tip = Math.min(1.04, (i + 1.5) / widths.length);
        return [rib(i), [tip, arch(tip) - 0.45 * width, width], rib(i + 1)] as const;
      }),
    );
  });

/** A palm's whole crown for those who look down on it: leaves of two faces each, 1 long, around the origin. */
export const star = () =>
  sharedShape('star', () => {
    const LEAVES = 7;
    const corners: number[] = [];
    const light: number[] = [];
    for (let i = 0; i < LEAVES; i++) {
      const way = (2 * Math.PI * i) / LEAVES;
      const at = (reach: number, height: number, aside: number) => {
        corners.push(reach * Math.cos(way + aside), height, reach * Math.sin(way + aside));
        light.push(...Array<number>(3).fill(SHADE + (1 - SHADE) * reach));
      };
      // No two neighbours hang alike.
      const tip = i % 2 ? -0.3 : -0.45;
      for (const [from, to] of [
        [0.38, 0],
        [0, -0.38],
      ] as const) {
        at(0, 0.05, 0);
        at(from ? 0.6 : 1, from ? -0.08 : tip, from);
        at(to ? 0.6 : 1, to ? -0.08 : tip, to);
      }
    }
    const shape = new BufferGeometry()
      .setAttribute('position', new BufferAttribute(Float32Array.from(corners), 3))
      .setAttribute('color', new BufferAttribute(Float32Array.from(light), 3));
    shape.computeVertexNormals();
    return shape;
  });

/** A banana's broad leaf, placed like `frond`. */
export const paddle = () =>
  sharedShape('paddle', () => {
    const rib = (x: number): Vec3 => [x, arch(x), 0];
    const edge = (x: number, width: number): Vec3 => [x, arch(x) - 0.3 * width, width];
    const [root, near, far, tip] = [rib(0), rib(0.3), rib(0.75), rib(1)];
    const [in1, in2] = [edge(0.32, 0.42), edge(0.74, 0.46)];
    return leafShape([
      [root, in1, near],
      [near, in1, in2],
      [near, in2, far],
      [far, in2, tip],
    ]);
  });

/** A blade on three sides, so that it is seen from everywhere: 1 high on its root, darker at the foot. */
export const blade = () =>
  sharedShape('blade', () => {
    const foot = [0, 1, 2].flatMap((i) => {
      const a = (2 * Math.PI * i) / 3;
      return [0.5 * Math.cos(a), 0, 0.5 * Math.sin(a)];
    });
    const light = [...Array<number>(9).fill(0.62), 1, 1, 1];
    const shape = new BufferGeometry()
      .setAttribute('position', new BufferAttribute(Float32Array.from([...foot, 0, 1, 0]), 3))
      .setAttribute('color', new BufferAttribute(Float32Array.from(light), 3))
      .setIndex([0, 3, 1, 1, 3, 2, 2, 3, 0]);
    shape.computeVertexNormals();
    return shape;
  });

/** A lump of leaves, radius about 0.5; `fine` has 80 faces instead of 20. */
export const clump = (fine: boolean) =>
  sharedShape(`clump ${fine}`, () => {
    const shape = new IcosahedronGeometry(0.5, fine ? 1 : 0);
    const places = shape.getAttribute('position');
    const light = new Float32Array(places.count * 3);
    for (let i = 0; i < places.count; i++) {
      const [x, y, z] = [places.getX(i), places.getY(i), places.getZ(i)];
      // Rounded, so that neighbouring faces move the corner they share to the same place.
      const grown = 0.9 + 0.2 * tileHash(Math.round(40 * x), Math.round(40 * y), Math.round(40 * z));
      places.setXYZ(i, x * grown, y * grown, z * grown);
      light.fill(SHADE + (1 - SHADE) * Math.min(1, Math.max(0, y + 0.6)), i * 3, i * 3 + 3);
    }
    return shape.setAttribute('color', new BufferAttribute(light, 3));
  });
