import { PerspectiveCamera, Raycaster, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { sampleCity } from '../../../art/env/sample-site.ts';
import { shortCountdown } from '../../../services/text/countdown.ts';
import { setLang } from '../../../services/text/text.ts';
import type { MineLayer } from '../api.ts';
import type { HoldWords } from '../hold-plate.ts';
import { createLabels, type Labels } from '../labels.ts';
import { dryTurn, type TileAt } from '../marches/ground.ts';
import { createModels } from '../models.ts';
import { campSide } from './guards.ts';
import { createPoints } from './points.ts';

const camera = new PerspectiveCamera();
const models = createModels('low');
let labels: Labels;
let points: MineLayer;
let shown: { kind: string; words: object; x: number; y: number }[] = [];

beforeEach(() => {
  const real = createLabels();
  labels = {
    ...real,
    show(kind, words, x, y, z, look) {
      shown.push({ kind: kind.name, words, x, y });
      real.show(kind, words, x, y, z, look);
    },
  };
  points = createPoints({ quality: 'low', labels, models });
});
afterEach(() => {
  points.dispose();
  labels.dispose();
  setLang('zh');
});

function frame(now = 0, { x = 0 } = {}) {
  shown = [];
  labels.begin();
  points.update({ now, tick: 0, at: { x, z: 0 }, eye: { x, z: 20 }, far: 30 });
  labels.end(camera);
  return shown;
}
const plate = (now = 0): HoldWords => frame(now).find(({ kind }) => kind === 'hold')!.words as HoldWords;

/** Until nothing more is made. */
function settle(x = 0): void {
  for (let i = 0; i < 2000; i++) {
    frame(0, { x });
    if (!points.work()) return;
  }
  throw new Error('The models never get finished.');
}

const mine = (id: string, x: number, more = {}) => ({ id, x, y: 0, kind: 'mine', level: 1, ...more });
const ids = () => points.dots().map(({ x }) => x);

test('a reply speaks for its box, or for the whole map', () => {
  points.set([mine('a', 1), mine('b', 5), mine('c', 9)]);
  points.set({ mines: [mine('d', 6)], box: '5,0,8,0' });
  expect(ids()).toEqual([1, 9, 6]);
  points.set({ mines: [], box: [9, 0, 9] });
  expect(ids()).toEqual([]);
  points.set([mine('a', 1), { id: 'no place' }, { x: 1, y: 1 }, null, mine('text', 2, { x: '2' })]);
  expect(ids()).toEqual([1, 2]);
  points.set({ mines: 'all' });
  expect(ids()).toEqual([]);
});

test('own points, and those that are fought for, are asked for more often', () => {
  for (const [more, expected] of [
    [{}, false],
    [{ owner: { kind: 'rebel' } }, false],
    [{ mine: true }, true],
    [{ state: 'battle' }, true],
    [{ state: 'counter' }, true],
  ] as const) {
    points.set([mine('a', 1, more)]);
    expect(points.active(), JSON.stringify(more)).toBe(expected);
  }
});

test('a tap finds the nearest point that stands, and none that is not drawn', () => {
  const ray = new Raycaster(new Vector3(0.5, 1, 30), new Vector3(0, 0, -1));
  points.set([mine('far', 0, { y: -20 }), mine('near', 0), mine('beside', 12)]);
  frame();
  expect(points.pick(ray)).toBeNull();
  settle();
  expect(points.pick(ray)).toMatchObject({ id: 'near', x: 0, y: 0 });
  settle(500);
  expect(points.pick(ray)).toBeNull();
  expect(points.pos('near')).toEqual({ x: 0, y: 0 });
});

test('a point is built anew when its level changes, not when its name does', () => {
  const model = () => points.group.children.at(-1)!;
  points.set([mine('a', 0)]);
  settle();
  const first = model();
  points.set([mine('a', 0, { name: 'X', state: 'battle', owner: { kind: 'pirate' } })]);
  settle();
  expect(model()).toBe(first);
  points.set([mine('a', 0, { level: 2 })]);
  expect(model()).toBe(first);
  settle();
  expect(model()).not.toBe(first);
  expect(first.parent).toBeNull();
});

test('the plate tells who holds it, and how long until the rebels come', () => {
  setLang('en');
  points.set([
    mine('a', 0, { level: 8, name: { en: 'Old pit' }, owner: { kind: 'player', name: 'Momo' }, mine: true }),
  ]);
  expect(frame()).toEqual([]);
  settle();
  expect(plate()).toMatchObject({ level: 8, band: 1, name: 'Old pit', holder: 'Momo', mine: true });
  points.set([mine('a', 0, { state: 'counter', counterAt: new Date(3_725_000).toISOString() })]);
  expect(plate()).toMatchObject({ name: 'Rebels rallying', time: '1:02h' });
  expect(plate(3_600_000)).toMatchObject({ time: '2:05' });
  expect(points.clearings()).toEqual([{ x: 0, y: 0, r: 8 }]);
  expect([3_900_000, 247_000, 9_999, -5].map(shortCountdown)).toEqual(['1:05h', '4:07', '0:09', '0:00']);
});

test('a new harvest of an own point rises from it once', () => {
  const harvest = (at: string | undefined, more = {}) =>
    points.set([
      mine('a', 0, { mine: true, lastHarvestAt: at, lastHarvest: { stone: 0, wood: 2, odd: '1' }, ...more }),
    ]);
  const risen = () => frame().filter(({ kind }) => kind === 'yield');
  harvest('1');
  settle();
  expect(risen()).toEqual([]);
  harvest('1');
  expect(risen()).toEqual([]);
  harvest('2');
  expect(risen()).toMatchObject([{ words: { text: '+🪵2 +📦1' } }]);
  harvest('3', { mine: false });
  expect(risen()).toHaveLength(1);
});

test('tents turn about their point when they would stand in water', () => {
  const tent = (turn: number) => [{ x: 20.5 + 5 * Math.sin(turn), z: 20.5 + 5 * Math.cos(turn) }];
  const turn = (tileAt: TileAt, mayTurn?: (turn: number) => boolean) => {
    const { x, z } = tent(dryTurn(tileAt, tent, mayTurn))[0]!;
    return [Math.round(x - 20.5), Math.round(z - 20.5)];
  };
  // A road is no place to choose, but none to leave either.
  expect(turn(() => 'R')).toEqual([0, 5]);
  expect(turn((_, y) => (y > 23 ? 's' : 'g'))).toEqual([5, 2]);
  expect(turn((x, y) => (y > 23 ? 's' : x > 20 ? 'R' : 'g'))).toEqual([-5, 2]);
  expect(
    turn(
      (_, y) => (y > 23 ? 's' : 'g'),
      (turn) => Math.abs(turn) > 3,
    ),
  ).toEqual([0, -5]);
});

test('guards camp where the ground is open, in the east if they can choose', () => {
  const site = { x: 20.5, z: 20.5, yaw: 0, reach: 4 };
  const side = (tileAt: (x: number, y: number) => string) => Math.round((180 * campSide(site, 3, tileAt)) / Math.PI);
  expect(side(() => 'g')).toBe(90);
  expect(side((x) => (x > 24 ? 'w' : 'g'))).toBe(-90);
  expect(side((x, y) => (x > 24 || (x < 16 && y > 18) ? 'w' : 'F'))).toBe(180);
});

test('whoever goes round a camp goes round its tents, also when water has turned them', () => {
  let south = 'g';
  const tileAt: TileAt = (_, y) => (y > 1 ? south : 'g');
  points.setTile(tileAt, () => ({ city: sampleCity(8, []), tileAt, quality: 'low' }));
  points.set([mine('a', 0, { state: 'counter' })]);
  settle();
  const before = points.standing();
  expect(before.every(({ z }) => z > 2)).toBe(true);
  south = 's';
  frame();
  expect(points.standing()).toHaveLength(before.length);
  expect(points.standing().some(({ z }) => z > 2)).toBe(false);
});
