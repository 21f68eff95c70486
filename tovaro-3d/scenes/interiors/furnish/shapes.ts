/** The shapes of placed pieces: each item is built, shaded and measured once, however many of it there are. */

import { BufferAttribute, type BufferGeometry, Group, type Material, Mesh, PlaneGeometry, Vector3 } from 'three';
import { glass, Place } from '../../../art/kit/place.ts';
import { softShade } from '../../../art/kit/soft-shade.ts';
import { smooth01 } from '../../../core/motion.ts';
import { sharedShape } from '../../../core/shapes.ts';

export interface Shape {
  parts: readonly { geometry: BufferGeometry; material: Material }[];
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

export function createShapes(draw: (place: Place, itemId: string) => void): Shapes {
  const known = new Map<string, Shape>();
  return {
    of(itemId) {
      const made = known.get(itemId);
      if (made) return made;
      const place = new Place();
      draw(place, itemId);
      const { min, max } = place.bounds;
      const size = place.bounds.isEmpty() ? new Vector3(0.6, 0, 0.6) : place.bounds.getSize(new Vector3());
      const group = place.pieces.build();
      softShade(group);
      if (min.y < LOW && max.y > LOW) {
        const shade = new Place();
        const [x, z] = [(min.x + max.x) / 2, (min.z + max.z) / 2];
        shade.add(softSquare(), [x, SHADE_Y, z], [1.4 * size.x, 1, 1.4 * size.z], SHADE);
        group.add(...shade.pieces.build().children);
      }
      const parts = (group.children as Mesh[]).map(({ geometry, material }) => ({
        geometry,
        material: material as Material,
      }));
      // Pieces come and go; their shapes stay until the floor itself is given up.
      for (const { geometry } of parts) geometry.userData.shared = true;
      const shape = { parts, w: Math.max(0.2, size.x), d: Math.max(0.2, size.z) };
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
  for (const { geometry, material } of parts) group.add(new Mesh(geometry, material));
  return group;
}
