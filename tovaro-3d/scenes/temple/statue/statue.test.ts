/*
 * Feeds `readStatue` a hand-written square of two faces and compares corners and faces with values
 * worked out by hand. The same bytes, cut, lengthened or altered, must be refused. The shipped
 * mesh is held against the fields `body` and `head`, and a last test pins single results of the
 * field helpers and the number of curls.
 */
import { MeshBasicMaterial } from 'three';
import { expect, test } from 'vitest';
import { finish } from '../../../core/frame.ts';
import { loadBakedBuddha, readStatue } from './baked.ts';
import type { BakedMeta } from './baked-meta.ts';
import { curls } from './curls.ts';
import { ell, surfZ } from './fields.ts';
import { body, head } from './figure.ts';
import { CODES, STEPS } from './spread.ts';

const box: BakedMeta = { name: 'body', vertices: 4, triangles: 2, scale: [1, 1, 1], center: [0, 0, 0] };

/** A square of two faces: the first names its corners, the second lies across an edge and brings a new one. */
const faces = [0, 1, 2, CODES.fresh];
/** Each corner as steps from where it is expected, twice their size; odd numbers go back. */
const places = [
  [0, 0, 0],
  [0x80 | 100, 1, 0, 0],
  [0, 10, 0],
  [1, 0, 0],
].flat();
/**
 * Face codes come first, then the offsets. The x of corner 1 takes two bytes: 100 + 1 * 128 = 228,
 * which is 114 steps.
 */
const data = Uint8Array.from([...faces, ...places]);

test('reads faces from edge to edge, and corners from where they are expected', () => {
  const { position, index } = finish(readStatue(data, [box])).get('body')!;
  expect([...index]).toEqual([0, 1, 2, 1, 0, 3]);
  // Turns places from -1 to 1 back into steps. Corner 3 is expected at corner 0 + corner 1 -
  // corner 2 = (0, -5, 0); its offset of 1 is odd, so x ends at -1.
  const steps = [...position].map((value) => Math.round(((value + 1) / 2) * STEPS));
  expect(steps).toEqual([0, 0, 0, 114, 0, 0, 114, 5, 0, -1, -5, 0]);
});

test.each([
  ['ends too early', data.subarray(0, -1)],
  ['goes on after its end', Uint8Array.from([...data, 0])],
  ['names a corner that is not there', Uint8Array.from([0, 1, 2, CODES.other, 9, ...places])],
])('refuses data that %s', (_, bytes) => {
  expect(() => finish(readStatue(bytes, [box]))).toThrow();
});

test('the shipped figure lies on the surfaces it was made from', async () => {
  const baked = await loadBakedBuddha();
  for (const [name, field] of [['body', body] as const, ['head', head] as const]) {
    const { position } = baked!.get(name)!;
    // The loop below moves on by 30 numbers, so it tests one corner in ten.
    let worst = 0;
    for (let i = 0; i < position.length; i += 30)
      worst = Math.max(worst, Math.abs(field(position[i]!, position[i + 1]!, position[i + 2]!)));
    expect(worst).toBeLessThan(0.01);
  }
});

test('fields: the centre of a body, a line that starts inside, and the hair', () => {
  expect(ell([1, 2, 3], [0.3, 0.2, 0.5])(1, 2, 3)).toBe(-0.2);
  expect(surfZ(() => -1, 0, 0, 1.2)).toBe(1.2);
  expect(curls(new MeshBasicMaterial()).count).toBe(503 + 167);
});
