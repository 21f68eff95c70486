/*
 * Steps the atlas painter by hand, lets a request finish it, then checks its width, two pixels and
 * that the same texture comes back even when another size is asked for.
 */
import { expect, test } from 'vitest';
import { groundAtlas, paintGroundAtlas } from './ground-atlas.ts';

test('the atlas is painted once, in small steps, and looks the same on every device', () => {
  // A cell takes eight steps of 32 rows, so a hundred calls stop within the thirteenth cell.
  for (let step = 0; step < 100; step++) expect(paintGroundAtlas(false)).toBe(false);
  const atlas = groundAtlas(true);
  const { data, width } = atlas.image as { data: Uint8Array; width: number };
  const pixel = (x: number, y: number) => [...data.subarray((y * width + x) * 4, (y * width + x) * 4 + 4)];
  expect(width).toBe(1024);
  expect(pixel(100, 778)).toEqual([147, 110, 75, 255]);
  expect(pixel(255, 255)).toEqual([255, 255, 255, 255]);
  expect(paintGroundAtlas(false)).toBe(true);
  expect(groundAtlas(false)).toBe(atlas);
});
