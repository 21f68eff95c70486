/** The shapes that only engines are made of. Wood grain runs along v. */

import { BoxGeometry, BufferGeometry, Float32BufferAttribute, LatheGeometry, Vector2 } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { box, cylinder, sharedShape } from '../../../core/shapes.ts';

export type Axis = 0 | 1 | 2;

/** The axis along which a piece of this size is longest. */
export const longest = (size: Vec3) => size.indexOf(Math.max(...size)) as Axis;

function turned(shape: BufferGeometry, axis: Axis): BufferGeometry {
  if (axis === 0) return shape.rotateZ(Math.PI / 2);
  return axis === 2 ? shape.rotateX(Math.PI / 2) : shape;
}

/** The unit box with its picture's height along an axis. */
export const grained = (axis: Axis) =>
  axis === 1 ? box() : sharedShape(`grained ${axis}`, () => turned(new BoxGeometry(1, 1, 1), axis));

/** A lying cylinder, 1 long and 1 thick. */
export const lying = (axis: 0 | 2, sides: number) =>
  sharedShape(`lying ${axis} ${sides}`, () => turned(cylinder(sides).clone(), axis));

/** A round profile about the x axis with flat faces: radius and place along the axis by turns. */
function turnery(profile: readonly (readonly [number, number])[], sides: number): BufferGeometry {
  const points = profile.map(([radius, along]) => new Vector2(radius, along));
  const shape = new LatheGeometry(points, sides).toNonIndexed();
  shape.computeVertexNormals();
  return shape;
}

/** The rim of a wheel of radius 0.5, 1 wide, standing across x; the grain runs around. */
export const rim = (sides: number, inner = 0.4) =>
  sharedShape(`rim ${sides} ${inner}`, () => {
    const square = [
      [inner, -0.5],
      [0.5, -0.5],
      [0.5, 0.5],
      [inner, 0.5],
      [inner, -0.5],
    ] as const;
    const shape = turnery(square, sides).rotateZ(Math.PI / 2);
    const uv = shape.getAttribute('uv');
    for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getY(i), uv.getX(i));
    return shape;
  });

/** A cannon's barrel along y, its muzzle at 0.75, with a bore. */
export const barrel = (sides: number) =>
  sharedShape(`barrel ${sides}`, () => {
    const profile = [
      [0, -0.75],
      [0.13, -0.75],
      [0.17, -0.68],
      [0.18, -0.55],
      [0.15, -0.45],
      [0.14, 0.55],
      [0.17, 0.62],
      [0.19, 0.75],
      [0.1, 0.75],
      [0.1, -0.6],
    ] as const;
    return new LatheGeometry(
      profile.map(([radius, along]) => new Vector2(radius, along)),
      sides,
    );
  });

/** The upright triangle under a roof's end: 1 wide and 1 high over the origin, seen from both sides. */
export const gablet = () =>
  sharedShape('gablet', () => {
    const corners = [-0.5, 0, 0, 0.5, 0, 0, 0, 1, 0];
    const shape = new BufferGeometry();
    shape.setAttribute('position', new Float32BufferAttribute([...corners, ...corners], 3));
    shape.setAttribute('uv', new Float32BufferAttribute([0, 0, 1, 0, 0.5, 1, 0, 0, 1, 0, 0.5, 1], 2));
    shape.setIndex([0, 1, 2, 3, 5, 4]);
    shape.computeVertexNormals();
    return shape;
  });
