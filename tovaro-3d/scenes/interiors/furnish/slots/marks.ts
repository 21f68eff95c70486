/** The numbered places as the player sees them on the floor. */

import { type BufferGeometry, Color, InstancedMesh, Matrix4, MeshBasicMaterial } from 'three';
import { plane } from '../../../../core/shapes.ts';
import { houseLevel, type Slot } from './slots.ts';

export type Marks = InstancedMesh<BufferGeometry, MeshBasicMaterial>;

export function createMarks(slots: readonly Slot[], level: number): Marks {
  const material = new MeshBasicMaterial({ transparent: true, opacity: 0.6, depthWrite: false, toneMapped: false });
  const marks = new InstancedMesh(plane(true), material, slots.length);
  const size = 0.86 * (houseLevel(level) === 4 ? 0.85 : 0.9);
  slots.forEach(([x, z], i) => {
    marks.setMatrixAt(i, new Matrix4().makeScale(size, 1, size).setPosition(x, 0.035, z));
  });
  marks.frustumCulled = false;
  marks.renderOrder = 2;
  marks.visible = false;
  return marks;
}

const colour = new Color();

export function paintMarks(marks: Marks, colourOf: (slot: number) => number): void {
  for (let i = 0; i < marks.count; i++) marks.setColorAt(i, colour.setHex(colourOf(i)));
  marks.instanceColor!.needsUpdate = true;
}
