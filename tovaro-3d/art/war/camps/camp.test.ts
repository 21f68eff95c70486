/*
 * Builds each kind of camp building twice, straight into `Pieces` and as an unharmed model poured
 * from a war kit, and expects the same materials, corner counts and bounds.
 */
import { Box3, type Mesh, type Object3D } from 'three';
import { expect, test } from 'vitest';
import { Pieces } from '../../../core/pieces.ts';
import { createWarKit, poured } from '../model-kit.ts';
import { buildCamp, type CampKind, camp } from './camp.ts';

const look = { color: 0x2a5a9a, emblem: 'lotus' };
const kinds: CampKind[] = ['hall', 'barracks', 'workshop', 'warehouse', 'training_ground', 'flagpole'];

/** Of each material: its corners and where they reach. */
function shape(model: Object3D): unknown {
  return model.children
    .map((child) => {
      const { geometry, material } = child as Mesh;
      const { min, max } = new Box3().setFromObject(child);
      // Rounding hides small differences in arithmetic. Adding 0 turns -0 into 0, which `toEqual`
      // would tell apart: -0.0001 rounds to -0.
      const reach = [...min.toArray(), ...max.toArray()].map((value) => Math.round(value * 1000) / 1000 + 0);
      // The uuid is the material's own, so both ways must use the very same material, not an equal
      // one.
      return [[material].flat()[0]!.uuid, geometry.getAttribute('position').count, reach];
    })
    .sort();
}

test.each(kinds)('a %s in pieces for damage is the one that a town builds at once', (kind) => {
  const pieces = new Pieces();
  buildCamp(pieces, kind, look);
  expect(shape(poured(camp(createWarKit({ low: false }), kind, look)))).toEqual(shape(pieces.build()));
});
