/** The small forms that bodies, gear and clothes have in common. */

import {
  type BufferGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  CylinderGeometry,
  DoubleSide,
  ExtrudeGeometry,
  Group,
  type Material,
  Mesh,
  type Object3D,
  OctahedronGeometry,
  Shape,
  SphereGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector2,
  Vector3,
} from 'three';
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js';
import type { Vec3 } from '../../../core/pieces.ts';
import type { BuilderKit } from '../types.ts';

function stand(object: Object3D, at: Vec3, size: Vec3 | number, turn: Vec3): void {
  object.position.set(...at);
  object.rotation.set(...turn);
  if (typeof size === 'number') object.scale.setScalar(size);
  else object.scale.set(...size);
}

export const times = ([x, y, z]: Vec3, factor: number): Vec3 => [x * factor, y * factor, z * factor];

export function put<M extends Material>(
  parent: Object3D,
  shape: BufferGeometry,
  material: M,
  at: Vec3 = [0, 0, 0],
  size: Vec3 | number = 1,
  turn: Vec3 = [0, 0, 0],
): Mesh<BufferGeometry, M> {
  const mesh = new Mesh(shape, material);
  stand(mesh, at, size, turn);
  parent.add(mesh);
  return mesh;
}

export function group(parent: Object3D, at: Vec3 = [0, 0, 0], turn: Vec3 = [0, 0, 0], size: Vec3 | number = 1): Group {
  const made = new Group();
  stand(made, at, size, turn);
  parent.add(made);
  return made;
}

/** An ellipsoid of three radii. */
export function blob(
  kit: BuilderKit,
  parent: Object3D,
  material: Material,
  radii: Vec3 | number,
  at: Vec3 = [0, 0, 0],
  turn: Vec3 = [0, 0, 0],
): Mesh {
  const largest = typeof radii === 'number' ? radii : Math.max(...radii);
  return put(parent, kit.ball(largest), material, at, radii, turn);
}

/**
 * The front of an ellipsoid, for what lies on a face. Eyes are what the camera comes nearest to, so their
 * outline is finer than that of other parts; their backs are left out.
 */
export function dome(
  kit: BuilderKit,
  parent: Object3D,
  material: Material,
  radii: Vec3,
  at: Vec3 = [0, 0, 0],
  turn: Vec3 = [0, 0, 0],
): Mesh {
  const edges = kit.edges(3 * Math.max(...radii));
  const shape = kit.shape(`dome ${edges}`, () => {
    const rows = Math.max(2, Math.round(edges / 6));
    return new SphereGeometry(1, edges, rows, 0, 2 * Math.PI, 0, 0.6 * Math.PI).rotateX(Math.PI / 2);
  });
  return put(parent, shape, material, at, radii, turn);
}

/** The dark rim of a mesh: its own shape, a little larger and seen from inside. */
export function outline(kit: BuilderKit, mesh: Mesh, size = 1.06): void {
  if (kit.effects) put(mesh, mesh.geometry, kit.outlineMat, [0, 0, 0], size);
}

/** A ring in the xy plane, or a part of one. `seen` is its radius where the ring is stretched afterwards. */
export function ring(kit: BuilderKit, radius: number, tube: number, arc = 2 * Math.PI, seen = radius): BufferGeometry {
  const sides = kit.edges(tube);
  const around = Math.max(3, Math.ceil((kit.edges(seen) * arc) / (2 * Math.PI)));
  return kit.shape(
    `ring ${radius} ${tube} ${arc} ${sides} ${around}`,
    () => new TorusGeometry(radius, tube, sides, around, arc),
  );
}

export function rod(kit: BuilderKit, top: number, bottom: number, height: number, sides?: number): BufferGeometry {
  const edges = sides ?? Math.max(5, kit.edges(Math.max(top, bottom)));
  return kit.shape(`rod ${top} ${bottom} ${height} ${edges}`, () => new CylinderGeometry(top, bottom, height, edges));
}

/** A rod that widens downward and has no ends. */
export function skirt(kit: BuilderKit, top: number, bottom: number, height: number): BufferGeometry {
  const edges = kit.edges(bottom);
  return kit.shape(
    `skirt ${top} ${bottom} ${height} ${edges}`,
    () => new CylinderGeometry(top, bottom, height, edges, 1, true),
  );
}

export function spike(kit: BuilderKit, radius: number, height: number, sides?: number): BufferGeometry {
  const edges = sides ?? Math.max(5, kit.edges(radius));
  return kit.shape(`spike ${radius} ${height} ${edges}`, () => new ConeGeometry(radius, height, edges));
}

/** A stone of radius 1. It is cut finer when it is seen large enough; simple ones give no size. */
export function stone(kit: BuilderKit, seen = 0): BufferGeometry {
  const cuts = kit.edges(seen) > 5 ? 1 : 0;
  return kit.shape(`stone ${cuts}`, () => new OctahedronGeometry(1, cuts));
}

export function softBox(kit: BuilderKit, width: number, height: number, depth: number, corner: number): BufferGeometry {
  const steps = Math.max(1, Math.round(kit.edges(corner) / 5));
  return kit.shape(
    `box ${width} ${height} ${depth} ${corner} ${steps}`,
    () => new RoundedBoxGeometry(width, height, depth, steps, corner),
  );
}

/**
 * What lies between two angles of a unit sphere, counted from its top: the cut of clothes that fit a round
 * body. `seen` is the radius it is stretched to.
 */
export function band(kit: BuilderKit, from: number, to: number, seen: number): BufferGeometry {
  const around = kit.edges(seen);
  const rows = Math.max(2, Math.ceil((around * (to - from)) / (1.8 * Math.PI)));
  return kit.shape(
    `band ${from} ${to} ${around}`,
    () => new SphereGeometry(1, around, rows, 0, 2 * Math.PI, from, to - from),
  );
}

/**
 * A patch of the unit sphere around its front, tilted down (or up, when negative) by an angle: fur of another
 * colour when it is stretched to a little more than the body. Sizes are half angles.
 */
export function patch(kit: BuilderKit, width: number, height: number, down: number, seen: number): BufferGeometry {
  const edges = kit.edges(seen);
  return kit.shape(`patch ${width} ${height} ${down} ${edges}`, () => {
    const shape = new SphereGeometry(1, edges, Math.max(2, Math.round(edges / 5)), 0, 2 * Math.PI, 0, height);
    shape
      .rotateX(Math.PI / 2)
      .scale(Math.sin(width) / Math.sin(height), 1, 1)
      .rotateX(down);
    const corners = shape.getAttribute('position');
    const corner = new Vector3();
    for (let i = 0; i < corners.count; i++) {
      corner.fromBufferAttribute(corners, i).normalize();
      corners.setXYZ(i, corner.x, corner.y, corner.z);
    }
    shape.setAttribute('normal', corners.clone());
    return shape;
  });
}

/** Body material for what is open and can be seen from both sides. */
export function cloth(kit: BuilderKit, color: number): Material {
  const material = kit.toon(color);
  material.side = DoubleSide;
  return material;
}

interface Bevel {
  size: number;
  steps: number;
}

/** A flat outline pushed out toward +z. */
export function plate(kit: BuilderKit, key: string, outline: () => Shape, depth: number, bevel: Bevel): BufferGeometry {
  return kit.shape(
    `plate ${key} ${depth} ${bevel.size}`,
    () =>
      new ExtrudeGeometry(outline(), {
        depth,
        bevelSize: bevel.size,
        bevelThickness: bevel.size,
        bevelSegments: kit.steps(bevel.steps),
        curveSegments: kit.steps(5),
      }),
  );
}

/** A five-pointed star with its first point up. */
export function star(kit: BuilderKit, outer: number, inner: number, depth: number, bevel: Bevel): BufferGeometry {
  const corners = () =>
    new Shape(
      Array.from({ length: 10 }, (_, i) => {
        const angle = Math.PI / 2 + (i * Math.PI) / 5;
        const radius = i % 2 ? inner : outer;
        return new Vector2(radius * Math.cos(angle), radius * Math.sin(angle));
      }),
    );
  return plate(kit, `star ${outer} ${inner}`, corners, depth, bevel);
}

export const curve = (points: readonly Vec3[]) =>
  new CatmullRomCurve3(
    points.map((p) => new Vector3(...p)),
    false,
    'centripetal',
  );

/** A tube of even thickness through the points. */
export function tube(
  kit: BuilderKit,
  key: string,
  points: readonly Vec3[],
  radius: number,
  steps: number,
): BufferGeometry {
  return kit.shape(
    `tube ${key}`,
    () => new TubeGeometry(curve(points), kit.steps(steps), radius, Math.max(5, kit.edges(radius))),
  );
}

/** A tube through the points that stays thick for most of its length and thins toward the end. */
export function taper(
  kit: BuilderKit,
  key: string,
  points: readonly Vec3[],
  from: number,
  to: number,
  steps: number,
): BufferGeometry {
  return kit.shape(`taper ${key}`, () => {
    const path = curve(points);
    const rings = Math.max(3, kit.steps(steps));
    const sides = Math.max(5, kit.edges(from));
    const shape = new TubeGeometry(path, rings, 1, sides);
    const position = shape.getAttribute('position');
    const middle = new Vector3();
    const corner = new Vector3();
    for (let i = 0; i <= rings; i++) {
      path.getPointAt(i / rings, middle);
      const radius = from + (to - from) * (i / rings) ** 0.85;
      for (let j = 0; j <= sides; j++) {
        const at = i * (sides + 1) + j;
        corner.fromBufferAttribute(position, at).sub(middle).multiplyScalar(radius).add(middle);
        position.setXYZ(at, corner.x, corner.y, corner.z);
      }
    }
    return shape;
  });
}
