/*
 * Checks how a plot's house is coloured and how its front and back yards are filled. Styles and
 * backyard choices are compared as plain values, since they follow from the plot's key alone. For
 * the yards themselves, placeHouse supplies the lines and frames, frontYard and dressBackyard fill
 * a Pieces, and the built object's vertices or bounds are measured against the plot.
 */
import { Box3, Mesh } from 'three';
import { expect, test } from 'vitest';
import { Pieces } from '../../../core/pieces.ts';
import type { Plot } from '../../../model/types.ts';
import { houseLevel } from '../../buildings/houses/levels.ts';
import { placeHouse } from '../../buildings/houses/placement.ts';
import { HOUSE } from '../../kit/prims.ts';
import { chooseItems, dressBackyard } from './backyard.ts';
import { frontYard } from './front-yard.ts';
import { paintOf, styleOf } from './style.ts';

/**
 * Fields in `more` replace whole top-level ones: a given `building` is not merged with the empty
 * one.
 */
const plot = (more: object = {}): Plot =>
  ({ id: 'plot-1', x: 0, y: 0, w: 4, h: 4, facing: 'south', building: {}, ...more }) as Plot;

test('a house takes the style that its owner chose, or one of its own', () => {
  const named = (style: unknown) => styleOf(plot({ building: { style } }), 2).name;
  // "Green Thatch" holds two roof names; green wins because it stands earlier in ROOFS, whatever
  // the order of the words.
  expect(['Green Thatch', '茅草屋', '红', 'Teal roof'].map(named)).toEqual(['green', 'thatch', 'red', 'teal']);
  expect(styleOf(plot({ style: 'wood' }), 2).name).toBe('wood');
  // "modern" contains no roof name, so the choice falls through to the draw from the plot's key.
  const own = (id: string, level: number) => styleOf(plot({ id, building: { style: 'modern' } }), level).name;
  const street = Array.from({ length: 12 }, (_, i) => own(`plot-${i + 1}`, 2));
  expect(street).toEqual(Array.from({ length: 12 }, (_, i) => own(`plot-${i + 1}`, 2)));
  expect(new Set(street).size).toBeGreaterThan(2);
  // Level 9 is clamped to 4, so both calls draw from the same list with the same key.
  expect(own('plot-1', 9)).toBe(own('plot-1', 4));
  // Without an id its place tells plots apart.
  const placed = (x: number) => styleOf(plot({ id: '', x }), 3);
  // Styles are compared as text because a Set tells objects apart by identity, and four equal
  // styles would count as four.
  expect(new Set([1, 2, 3, 4].map((x) => JSON.stringify(placed(x)))).size).toBeGreaterThan(1);
});

test('paint covers walls and roofs, and leaves what else stands there', () => {
  const pieces = new Pieces();
  const style = styleOf(plot({ building: { style: 'teal' } }), 2);
  const paint = paintOf(style);
  expect([HOUSE.tile, HOUSE.shingle, HOUSE.stone, HOUSE.gold].map((colour) => paint.get(colour))).toEqual([
    style.roof,
    style.roof,
    style.wall2,
    undefined,
  ]);
  expect(pieces.painted(paint)).not.toBe(pieces);
});

test('nothing grows in a private teleport', () => {
  for (const level of [1, 2, 3])
    for (const seed of [0.2, 0.8]) {
      // `z` is measured from the plot's corner but the yard is built around its centre, hence the
      // `z - 2` below for a plot 4 deep. The teleport's offsets are in the house's own units and
      // need its scale.
      const { z, scale, yard } = placeHouse(plot(), level, false);
      const pieces = new Pieces();
      frontYard(pieces, { level, seed, low: false, teleport: true, ...yard! });
      const [tx, tz] = houseLevel(level).teleport;
      const grown: number[] = [];
      pieces.build().traverse((child) => {
        if (!(child instanceof Mesh)) return;
        // Positions are read without the mesh's own matrix, so the distances hold only while the
        // built geometry carries the placement itself.
        const at = child.geometry.attributes.position;
        for (let i = 0; i < at.count; i++)
          if (at.getY(i) > 0.5) grown.push(Math.hypot(at.getX(i) - tx * scale, at.getZ(i) - (z - 2 + tz * scale)));
      });
      expect(Math.min(...grown), `level ${level}`).toBeGreaterThan(0.28);
    }
});

test('a backyard has as many things as it has places for', () => {
  // A back of 2 is just enough for places behind the house: one strip and two corners.
  const room = { side: 2, back: 2 };
  const ids = Array.from({ length: 60 }, (_, i) => `plot-${i}`);
  const yards = (level: number, quality: 'low' | 'medium' | 'high') =>
    ids.map((id) => chooseItems(plot({ id }), level, quality, room));
  expect(new Set(yards(3, 'low').map((items) => items.length))).toEqual(new Set([1]));
  expect(new Set(yards(3, 'medium').map((items) => items.length))).toEqual(new Set([2]));
  // At level 3 high quality draws four names for three places, so at least one name is dropped. If
  // none of the four is a long thing, the strip stays empty and only two remain.
  const full = yards(3, 'high');
  expect(Math.max(...full.map((items) => items.length))).toBe(3);
  for (const items of full) {
    expect(new Set(items.map(({ at }) => at.join())).size).toBe(items.length);
    // Only the strip is long enough for a line.
    for (const { name, at } of items) if (name === 'laundry') expect(at[0]).toBeCloseTo(-0.2);
  }
});

test.each([
  [4, 4],
  [5, 4],
  [5, 5],
  [7, 6],
])('all that belongs to a house stands on its plot of %i × %i', (w, h) => {
  for (const level of [1, 2, 3, 4])
    for (const id of ['plot-1', 'plot-2', 'plot-3', 'plot-4', 'plot-5', 'plot-6']) {
      const record = plot({ id, w, h });
      const { x, z, yaw, scale, yard, room } = placeHouse(record, level, false);
      const pieces = new Pieces();
      // The front yard is built around the plot's centre at full size, the backyard in the house's
      // frame with the house's scale.
      frontYard(pieces.frame([w / 2, 0, h / 2], yaw), { level, seed: 0.2, low: false, ...yard! });
      dressBackyard(pieces.frame([x, 0, z], yaw, scale), record, level, 'high', room);
      // The plot runs from 0 to w and from 0 to h, so `beyond` is the furthest overhang on any
      // side, and negative when all is inside.
      const { min, max } = new Box3().setFromObject(pieces.build());
      // Roofs and crowns may reach a little over the kerb.
      const beyond = Math.max(-min.x, -min.z, max.x - w, max.z - h);
      expect(beyond, `${id}, level ${level}`).toBeLessThan(0.1);
      expect(min.y).toBeGreaterThan(-0.05);
    }
});
