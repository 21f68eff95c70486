/*
 * Checks that colour, relief and surface of the troop atlas agree on where a region lies. The
 * place comes from the texture coordinates that `inCell` gives a plane, and pixels are read from
 * there, so that shapes and painting are tested against each other.
 */
import type { Texture } from 'three';
import { expect, test } from 'vitest';
import { plane } from '../../core/shapes.ts';
import { troopAtlas } from './atlas.ts';
import { inCell, type Region } from './atlas-cells.ts';

/** The middle of a shape in this region, in texture space. */
function middle(region: Region): [number, number] {
  // Vertices 0 and 3 have to be opposite corners for their mean to be the middle.
  const uv = inCell(plane(), region).getAttribute('uv');
  return [(uv.getX(0) + uv.getX(3)) / 2, (uv.getY(0) + uv.getY(3)) / 2];
}

/** What a picture shows there. */
function painted(picture: Texture, region: Region): number[] {
  const { data, width, height } = picture.image as { data: Uint8Array; width: number; height: number };
  const [u, v] = middle(region);
  // Works for any picture size: fur has its middle at (0.125, 0.875), which in the 4 by 4 `orm` is
  // column 0 of row 3, byte 48.
  const at = 4 * (Math.floor(v * height) * width + Math.floor(u * width));
  return [...data.subarray(at, at + 4)];
}

test('picture, relief and surface of a region lie in the same cell', () => {
  const atlas = troopAtlas();
  expect(troopAtlas()).toBe(atlas);
  const [eye, ivory, capar] = (['eye', 'ivory', 'capar'] as const).map((region) => painted(atlas.map, region));
  expect(Math.max(...eye!.slice(0, 3))).toBeLessThan(110);
  expect(Math.min(...ivory!)).toBeGreaterThan(190);
  expect(capar![0]).toBeGreaterThan(2 * capar![1]!);
  // Where the relief is level, the direction points straight out: 127.5 rounds to 128.
  expect(painted(atlas.normal, 'ivory')).toEqual([128, 128, 255, 255]);
  expect(painted(atlas.normal, 'cape')).not.toEqual([128, 128, 255, 255]);
  for (const [region, surface] of [
    ['fur', [255, 230, 0, 255]],
    ['gold', [255, 77, 56, 255]],
    ['gem', [255, 20, 51, 255]],
  ] as const)
    expect(painted(atlas.orm, region)).toEqual(surface);
  const [u, v] = middle('capar');
  const { canvas } = atlas;
  // Canvas rows run downwards, texture rows upwards.
  const seen = canvas.getContext('2d')!.getImageData(u * canvas.width, (1 - v) * canvas.height, 1, 1).data;
  expect([...seen]).toEqual(capar);
});
