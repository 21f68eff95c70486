/** What the player sees on the floor while placing furniture: the grid, what must stay free, and the footprint. */

import {
  BufferAttribute,
  BufferGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  type Material,
  Mesh,
  MeshBasicMaterial,
} from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import { plane } from '../../../core/shapes.ts';
import type { Footprint, RoomLayout } from './context.ts';
import { doorZone } from './layout.ts';

const FREE = 0x6ad06a;
const BLOCKED = 0xff2626;
/** The mark is seen around its piece, not only below it. */
const MARGIN = 0.18;
const ABOVE_ALL = 12;

const flat = (color: number, opacity: number) =>
  new MeshBasicMaterial({ color, opacity, transparent: true, depthWrite: false, toneMapped: false });

function lay(mesh: Mesh, { x, z, w, d, rot }: Footprint, y: number): Mesh {
  mesh.position.set(x, y, z);
  mesh.scale.set(w, 1, d);
  mesh.rotation.y = (rot * Math.PI) / 180;
  return mesh;
}

function gridLines({ W, D, grid }: RoomLayout): BufferGeometry {
  const step = Math.max(0.25, grid);
  const points: number[] = [];
  for (let x = -W / 2; x <= W / 2 + 1e-6; x += step) points.push(x, 0.013, -D / 2, x, 0.013, D / 2);
  for (let z = -D / 2; z <= D / 2 + 1e-6; z += step) points.push(-W / 2, 0.013, z, W / 2, 0.013, z);
  return new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(points), 3));
}

export interface EditFloor {
  readonly group: Group;
  lay(layout: RoomLayout): void;
  /** Marks the footprint of a piece; null takes the mark away. */
  mark(piece: Footprint | null, ok: boolean): void;
  pulse(t: number): void;
  dispose(): void;
}

export function createEditFloor(): EditFloor {
  const group = new Group();
  group.visible = false;
  const frame = new Mesh(plane(true), flat(FREE, 0.42));
  frame.renderOrder = 3;
  frame.visible = false;
  group.add(frame);
  let ground: Group | null = null;
  let strength = 0.42;
  return {
    group,
    lay(layout) {
      if (ground) disposeTree(ground);
      ground = new Group();
      const thin = { transparent: true, depthWrite: false };
      const lines = new LineSegments(
        gridLines(layout),
        new LineBasicMaterial({ color: 0xfff2c8, opacity: 0.28, ...thin }),
      );
      lines.renderOrder = 2;
      ground.add(lines);
      const { keepout, door, doorClear, D } = layout;
      const material: Material = flat(0xe05a4a, 0.22);
      for (const zone of keepout.length > 0 ? keepout : [doorZone(door, doorClear, D)]) {
        const mesh = lay(new Mesh(plane(true), material), zone, 0.016);
        mesh.renderOrder = 2;
        ground.add(mesh);
      }
      group.add(ground);
    },
    mark(piece, ok) {
      frame.visible = piece !== null;
      if (!piece) return;
      const margin = ok ? MARGIN : 2 * MARGIN;
      lay(frame, { ...piece, w: piece.w + margin, d: piece.d + margin }, 0.035);
      frame.material.color.setHex(ok ? FREE : BLOCKED);
      // What is in the way may not hide that the piece does not fit.
      frame.material.depthTest = ok;
      frame.renderOrder = ok ? 3 : ABOVE_ALL;
      strength = ok ? 0.42 : 0.72;
    },
    pulse(t) {
      frame.material.opacity = strength + 0.12 * Math.sin(5 * t);
    },
    dispose: () => disposeTree(group),
  };
}
