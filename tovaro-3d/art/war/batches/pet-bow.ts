/** The bow of pets that shoot. */

import { type Group, Mesh } from 'three';
import { shapeOf, type Vec3 } from '../../../core/pieces.ts';
import { cylinder, ring, sharedShape } from '../../../core/shapes.ts';
import { seated } from '../../pets/figure.ts';

/** Of a pet of height 1: the grip before its paw, seen from its shoulder, and how far the arm is raised to shoot. */
const GRIP: Vec3 = [-0.12, -0.32, 0.1];
const RAISED = 1.55;

/** Large enough to be seen across a field. */
const RADIUS = 0.44;
const HALF = 0.45 * Math.PI;

const bow = () =>
  sharedShape('pet bow', () => {
    const shape = shapeOf((p) => {
      const wood = ring(0.05, 12, 5, 2 * HALF);
      p.place(wood, 0x8a4a1e, [0, 0, -RADIUS], [2 * RADIUS, 2 * RADIUS, 2 * RADIUS], [0, -Math.PI / 2, -HALF]);
      const [high, back] = [2 * RADIUS * Math.sin(HALF), RADIUS * (Math.cos(HALF) - 1)];
      p.place(cylinder(4), 0xfff4d8, [0, 0, back], [0.018, high, 0.018]);
      p.place(cylinder(6), 0xe8b840, [0, 0, 0], [0.075, 0.16, 0.075]);
    });
    return seated(shape.rotateX(RAISED).translate(...GRIP), 0);
  });

/** Gives a pet of some height its bow: across the paw at rest, upright when the arm reaches out. */
export function withBow(pet: Group, height: number): Group {
  const armed = pet.clone();
  const arm = armed.children.find(({ userData }) => userData.part === 'armL');
  const held = arm?.children[0];
  if (!arm || !(held instanceof Mesh)) return pet;
  const mesh = new Mesh(bow(), held.material);
  mesh.scale.setScalar(height);
  arm.add(mesh);
  armed.updateMatrixWorld(true);
  return armed;
}
