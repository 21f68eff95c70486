/*
 * Checks `read` and `pick` on short texts whose places, lengths and pitches can be worked out by
 * hand, leaving out the force of the notes.
 */
import { expect, test } from 'vitest';
import { MINOR, pick, read } from './score.ts';

test('notes are read with their places, lengths and pitches, and a slip in a bar is told', () => {
  const notes = read("1 - 56 . | - 3'+5, - .", MINOR);
  // The "-" that opens the second bar follows a rest, so it lengthens nothing. The last "-"
  // lengthens both notes of `3'+5,` from 0.25 to 0.5. In minor, 3' is 3 + 12 = 15 and 5, is 7 - 12
  // = -5.
  expect(notes.map(({ at, length, pitch }) => [at, length, pitch])).toEqual([
    [0, 0.5, 0],
    [0.5, 0.125, 7],
    [0.625, 0.125, 8],
    [1.25, 0.5, 15],
    [1.25, 0.5, -5],
  ]);
  // Five signs is not among the allowed counts, and bars are told from 1.
  expect(() => read('1 2 3 4 | 1 2 3 4 5')).toThrow('Bar 2');
  expect(() => read('1 2 8 4')).toThrow('8');
});

test('plucked strings ring until the chord changes', () => {
  const notes = pick('C | Am F', '1 3 1 .');
  // Each length is the end of the chord less the place of the note: string 3 at 1.25 rings until
  // Am gives way to F at 1.5, hence 0.25.
  expect(notes.map(({ at, length, pitch }) => [at, length, pitch])).toEqual([
    [0, 1, -12],
    [0.25, 0.75, 0],
    [0.5, 0.5, -12],
    [1, 0.5, -15],
    [1.25, 0.25, -3],
    [1.5, 0.5, -19],
  ]);
});
