/*
 * Builds a floor with a smaller slab above part of it, has shade and one lamp written into its
 * colours, and compares three spots of the floor with one another, so no absolute brightness is
 * fixed.
 */
import type { BufferAttribute, Mesh } from 'three';
import { expect, test } from 'vitest';
import { Place } from './place.ts';
import { softShade } from './soft-shade.ts';

test('a floor is darker below a table, and lit up by a lamp', () => {
  const room = new Place();
  room.box([0, -0.05, 0], [8, 0.1, 8], 0x808080);
  room.box([-2, 0.6, 0], [1.6, 0.1, 1.6], 0x808080);
  const group = room.pieces.build();
  softShade(group, [{ p: [3, 1, 0], power: 0.8, reach: 1 }]);
  const { geometry } = group.children[0] as Mesh;
  const colour = geometry.getAttribute('color') as BufferAttribute;
  const position = geometry.getAttribute('position');
  // Height counts tenfold, so a corner of the floor at the wanted x wins over one of the slab 0.6
  // above it.
  const near = (x: number) => {
    let best = 0;
    const off = (v: number) => Math.hypot(position.getX(v) - x, 10 * position.getY(v), position.getZ(v));
    for (let v = 0; v < position.count; v++) if (off(v) < off(best)) best = v;
    return colour.getX(best);
  };
  const [open, below, lit] = [near(0), near(-2), near(3)];
  expect(below).toBeLessThan(0.85 * open);
  expect(lit).toBeGreaterThan(1.1 * open);
});
