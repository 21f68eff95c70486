/** The shapes of placed pieces: each item is built, shaded and measured once, however many of it there are. */

import {
  type Box3,
  BufferAttribute,
  type BufferGeometry,
  Group,
  type Material,
  Mesh,
  PlaneGeometry,
  Vector3,
} from 'three';
import { glass, Place } from '../../../../art/kit/place.ts';
import { softShade } from '../../../../art/kit/soft-shade.ts';
import { smooth01 } from '../../../../core/motion.ts';
import { sharedShape } from '../../../../core/shapes.ts';
import type { Draw } from '../context.ts';

interface Part {
  geometry: BufferGeometry;
  material: Material;
  /** Fingers go through shade. */
  solid: boolean;
}

export interface Shape {
  parts: readonly Part[];
  /** What it fills, its shade left out. */
  box: Box3;
  /** It is fastened to the ceiling. */
  hangs: boolean;
  /** The footprint as it is drawn. */
  w: number;
  d: number;
}

export interface Shapes {
  of(itemId: string): Shape;
  dispose(): void;
}

/** What stands on the floor darkens it; rugs and lamps under the ceiling don't. */
const LOW = 0.08;
const HEADROOM = 1;
const SHADE_Y = 0.03;
const SHADE = glass(0x1c0d04, 0.5);

/** A flat square with soft edges and round corners. */
const softSquare = () =>
  sharedShape('soft square', () => {
    const shape = new PlaneGeometry(1, 1, 7, 7).rotateX(-Math.PI / 2);
    const position = shape.getAttribute('position');
    const colour = new Float32Array(4 * position.count).fill(1);
    for (let i = 0; i < position.count; i++) {
      const [x, z] = [position.getX(i), position.getZ(i)].map((value) => Math.max(0, Math.abs(value) - 0.2));
      colour[4 * i + 3] = smooth01(1 - Math.hypot(x!, z!) / 0.29);
    }
    return shape.setAttribute('color', new BufferAttribute(colour, 4));
  });

const partsOf = (group: Group, solid: boolean): Part[] =>
  (group.children as Mesh[]).map(({ geometry, material }) => ({ geometry, material: material as Material, solid }));

export function createShapes(draw: Draw): Shapes {
  const known = new Map<string, Shape>();
  return {
    of(itemId) {
      const made = known.get(itemId);
      if (made) return made;
      const place = new Place();
      draw(place, itemId);
      const box = place.bounds;
      if (box.isEmpty()) box.set(new Vector3(-0.3, 0, -0.3), new Vector3(0.3, 0.1, 0.3));
      const size = box.getSize(new Vector3());
      const group = place.pieces.build();
      softShade(group);
      const parts = partsOf(group, true);
      if (box.min.y < LOW && box.max.y > LOW) {
        const shade = new Place();
        const { x, z } = box.getCenter(new Vector3());
        shade.add(softSquare(), [x, SHADE_Y, z], [1.4 * size.x, 1, 1.4 * size.z], SHADE);
        parts.push(...partsOf(shade.pieces.build(), false));
      }
      // Pieces come and go; their shapes stay until the floor itself is given up.
      for (const { geometry } of parts) geometry.userData.shared = true;
      const shape = { parts, box, hangs: box.min.y > HEADROOM, w: Math.max(0.2, size.x), d: Math.max(0.2, size.z) };
      known.set(itemId, shape);
      return shape;
    },
    dispose() {
      for (const { parts } of known.values()) for (const { geometry } of parts) geometry.dispose();
      known.clear();
    },
  };
}

export function objectOf({ parts }: Shape): Group {
  const group = new Group();
  for (const { geometry, material, solid } of parts) {
    const mesh = new Mesh(geometry, material);
    if (!solid) mesh.raycast = () => {};
    group.add(mesh);
  }
  return group;
}
