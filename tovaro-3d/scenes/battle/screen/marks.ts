/** The shapes of the marks on the field, each kind in a pool of its own that is filled anew in every frame. */

import {
  type BufferGeometry,
  DoubleSide,
  type Group,
  Matrix4,
  MeshBasicMaterial,
  OctahedronGeometry,
  PlaneGeometry,
  Quaternion,
  RingGeometry,
  Shape,
  ShapeGeometry,
  Vector3,
} from 'three';
import { looseCloth } from '../../../art/kit/flag.ts';
import { InstancePool } from '../../../core/instances.ts';
import { shapeOf } from '../../../core/pieces.ts';
import { box, cone, cylinder } from '../../../core/shapes.ts';
import { CELL, cellPos } from '../grid.ts';
import type { BattleState } from '../state.ts';

export type Marks = ReturnType<typeof createMarks>;

const arrow = () =>
  shapeOf((pieces) => {
    pieces.place(cone(4), 0xffffff, [0, 0, 0], [0.84, 0.65, 0.84], [Math.PI, 0, 0]);
    pieces.place(box(), 0xffffff, [0, 0.6, 0], [0.2, 0.55, 0.2]);
  });

const pole = () =>
  shapeOf((pieces) => {
    pieces.place(cylinder(6), 0x4a2a14, [0, 0.9, 0], [0.07, 1.8, 0.07]);
    pieces.place(cylinder(6), 0xe8b840, [0, 1.82, 0], [0.12, 0.07, 0.12]);
  });

/** Its tip towards +z. */
function chevron(): BufferGeometry {
  const [first, ...rest] = [
    [0, 0.32],
    [0.3, -0.06],
    [0.15, -0.06],
    [0, 0.12],
    [-0.15, -0.06],
    [-0.3, -0.06],
  ] as const;
  const outline = new Shape().moveTo(first![0], first![1]);
  for (const [x, y] of rest) outline.lineTo(x, y);
  return new ShapeGeometry(outline).rotateX(Math.PI / 2);
}

const flat = (shape: BufferGeometry) => shape.rotateX(-Math.PI / 2);

interface Look {
  /** Drawn over models, in this order. */
  over?: number;
  /** Lies on the ground, in this order. */
  under?: number;
  opacity?: number;
}

export function createMarks(root: Group) {
  function pool(shape: BufferGeometry, { over, under, opacity = 1 }: Look, vertexColors = false): InstancePool {
    const material = new MeshBasicMaterial({
      side: DoubleSide,
      fog: false,
      toneMapped: false,
      vertexColors,
      opacity,
      transparent: opacity < 1,
      depthTest: over === undefined,
      depthWrite: over === undefined && opacity === 1,
    });
    // What is drawn over models has to wait for them.
    if (over !== undefined) material.transparent = true;
    const made = new InstancePool(shape, material, { tinted: true });
    made.mesh.renderOrder = over ?? under ?? 0;
    root.add(made.mesh);
    return made;
  }
  const { shape: cloth, material: waving } = looseCloth(0.75);
  const flags = new InstancePool(cloth, waving, { tinted: true });
  root.add(flags.mesh);
  return {
    flags,
    rings: pool(flat(new RingGeometry(0.62, 0.8, 28)), { under: 1, opacity: 0.9 }),
    poles: pool(pole(), {}, true),
    /** From x = 0 to 1. */
    bars: pool(new PlaneGeometry(1, 1).translate(0.5, 0, 0), { over: 11 }),
    tiles: pool(flat(new PlaneGeometry(0.92 * CELL, 0.92 * CELL)), { under: 1, opacity: 0.62 }),
    highRings: pool(flat(new RingGeometry(0.95, 1.18, 32)), { over: 5 }),
    arrows: pool(arrow(), { over: 12 }),
    diamonds: pool(new OctahedronGeometry(0.5), { over: 12 }),
    facing: pool(new RingGeometry(0.62, 0.8, 24), { over: 13 }),
    chevrons: pool(chevron(), { under: 6, opacity: 0.9 }),
    /** Strips of the range's outline. */
    strips: pool(flat(new PlaneGeometry(1, 1)), { under: 3, opacity: 0.7 }),
  };
}

const UP = new Vector3(0, 1, 0);
const matrix = new Matrix4();
const turn = new Quaternion();
const size = new Vector3();

/** One mark: where, how large, and turned about the vertical or as a whole. */
export function put(
  pool: InstancePool,
  at: Vector3,
  scale: number | readonly [x: number, y: number, z: number],
  colour: number,
  rotation: number | Quaternion = 0,
): void {
  if (typeof rotation === 'number') turn.setFromAxisAngle(UP, rotation);
  else turn.copy(rotation);
  if (typeof scale === 'number') size.setScalar(scale);
  else size.set(...scale);
  pool.push(matrix.compose(at, turn, size), colour);
}

/** From here on the marks of a squad would cover the picture that the camera came for. */
const NEAR = { wide: 9, upright: 14 };

export const isNear = ({ camera, overlays }: BattleState, at: Vector3): boolean =>
  overlays.eye.distanceTo(at) < NEAR[camera.aspect < 1 ? 'upright' : 'wide'];

/** The middle of a cell, this high. */
export const onCell = ({ grid }: BattleState, x: number, y: number, high: number): Vector3 =>
  cellPos(grid, x, y, new Vector3()).setY(high);
