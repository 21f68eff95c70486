/*
 * Checks the finished countries.json for what a map relies on: label places on land, names, and
 * closed outlines in one direction.
 */
import { expect, test } from 'vitest';
import countries from './countries.json';

type Ring = number[][];

/**
 * Twice the area, negative for a clockwise ring: (0,0), (0,1), (1,1), (1,0), (0,0) gives -2.
 * Sorting upwards therefore puts the largest piece first.
 */
const areaOf = (ring: Ring) => ring.slice(1).reduce((sum, [x, y], i) => sum + ring[i]![0]! * y! - x! * ring[i]![1]!, 0);

/**
 * Counts the edges to the right of the point; an odd number means inside. Level edges fail the
 * first comparison, so the division never meets a zero.
 */
const holds = (ring: Ring, x: number, y: number) =>
  ring.slice(1).filter(([bx, by], i) => {
    const [ax, ay] = ring[i] as [number, number];
    return ay > y !== by! > y && x < ((bx! - ax) * (y - ay)) / (by! - ay) + ax;
  }).length %
    2 ===
  1;

test('every country has its name on its largest piece of land', () => {
  const astray = countries.filter(({ lon, lat, rings }) => {
    const [land] = [...rings].sort((a, b) => areaOf(a) - areaOf(b));
    return !holds(land!, lon, lat);
  });
  expect(astray.map(({ id }) => id)).toEqual([]);
});

test('every country has its names, and outlines that are closed and run clockwise', () => {
  expect(countries.length).toBe(177);
  expect(countries.slice(0, 5).map(({ id, rings }) => [id, rings.length, rings.flat().length])).toEqual([
    ['FJI', 3, 22],
    ['TZA', 1, 52],
    ['SAH', 1, 28],
    ['CAN', 30, 794],
    ['USA', 10, 447],
  ]);
  const faults = countries.filter(({ name, en, endonym, lon, lat, rings }) => {
    const outlined = rings.every((ring) => {
      return areaOf(ring) < 0 && ring[0]!.join() === ring.at(-1)!.join();
    });
    const exact = [lon, lat, ...rings.flat(2)].every((value) => Number(value.toFixed(6)) === value);
    return !name || !en || !endonym || !outlined || !exact;
  });
  expect(faults.map(({ id }) => id)).toEqual([]);
});
