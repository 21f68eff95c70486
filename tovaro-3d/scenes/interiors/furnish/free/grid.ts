/** What the player sees on the floor while placing furniture: the grid, what must stay free, and the footprint. */

import {
  BufferAttribute,
  BufferGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  Mesh,
  MeshBasicMaterial,
} from 'three';
import { disposeTree } from '../../../../core/dispose.ts';
import { plane } from '../../../../core/shapes.ts';
import type { Footprint, RoomLayout } from '../context.ts';
import { doorZone } from '../fit.ts';

const FREE = 0x6ad06a;
const BLOCKED = 0xff2626;
/** The mark is seen around its piece, not only below it. */
const MARGIN = 0.18;
const ABOVE_ALL = 12;

export interface Grid {
  /** Seen only while furnishing. */
  readonly group: Group;
  /** Lies under the piece that matters now. */
  readonly mark: Mesh<BufferGeometry, MeshBasicMaterial>;
  /** How opaque the mark is at its mean. */
  strength: number;
  /** The lines, and what must stay free. */
  ground: Group;
}

const flat = (color: number, opacity: number) =>
  new MeshBasicMaterial({ color, opacity, transparent: true, depthWrite: false, toneMapped: false });

function lay(mesh: Mesh, { x, z, w, d, rot }: Footprint, y: number): Mesh {
  mesh.position.set(x, y, z);
  mesh.scale.set(w, 1, d);
  mesh.rotation.y = (rot * Math.PI) / 180;
  return mesh;
}

function lines({ W, D, grid }: RoomLayout): LineSegments {
  const step = Math.max(0.25, grid);
  const points: number[] = [];
  for (let x = -W / 2; x <= W / 2 + 1e-6; x += step) points.push(x, 0.013, -D / 2, x, 0.013, D / 2);
  for (let z = -D / 2; z <= D / 2 + 1e-6; z += step) points.push(-W / 2, 0.013, z, W / 2, 0.013, z);
  return new LineSegments(
    new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(points), 3)),
    new LineBasicMaterial({ color: 0xfff2c8, opacity: 0.28, transparent: true, depthWrite: false }),
  );
}

function groundOf(layout: RoomLayout): Group {
  const { keepout, door, doorClear, D } = layout;
  const material = flat(0xe05a4a, 0.22);
  const zones = keepout.length > 0 ? keepout : [doorZone(door, doorClear, D)];
  const ground = new Group().add(
    lines(layout),
    ...zones.map((zone) => lay(new Mesh(plane(true), material), zone, 0.016)),
  );
  for (const part of ground.children) part.renderOrder = 2;
  return ground;
}

export function createGrid(layout: RoomLayout): Grid {
  const mark = new Mesh(plane(true), flat(FREE, 0.42));
  mark.visible = false;
  const ground = groundOf(layout);
  const group = new Group().add(mark, ground);
  group.visible = false;
  return { group, mark, strength: 0.42, ground };
}

export function layGrid(grid: Grid, layout: RoomLayout): void {
  disposeTree(grid.ground);
  grid.ground = groundOf(layout);
  grid.group.add(grid.ground);
}

/** Marks the footprint of a piece; null takes the mark away. */
export function markPiece(grid: Grid, piece: Footprint | null, ok: boolean): void {
  const { mark } = grid;
  mark.visible = piece !== null;
  if (!piece) return;
  const margin = ok ? MARGIN : 2 * MARGIN;
  lay(mark, { ...piece, w: piece.w + margin, d: piece.d + margin }, 0.035);
  mark.material.color.setHex(ok ? FREE : BLOCKED);
  // What is in the way may not hide that the piece does not fit.
  mark.material.depthTest = ok;
  mark.renderOrder = ok ? 3 : ABOVE_ALL;
  grid.strength = ok ? 0.42 : 0.72;
}

export function pulse({ mark, strength }: Grid, t: number): void {
  mark.material.opacity = strength + 0.12 * Math.sin(5 * t);
}
