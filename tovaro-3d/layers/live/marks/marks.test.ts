import { PerspectiveCamera } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { setLang } from '../../../services/text/text.ts';
import { createLabels, type Labels } from '../labels.ts';
import { readHolder } from './holder.ts';
import { createHolds, type HoldMark } from './holds.ts';
import type { JobWords } from './job-board.ts';
import { createJobs } from './jobs.ts';

interface Shown {
  kind: string;
  words: object;
  x: number;
  scale: number;
  opacity: number;
}

const camera = new PerspectiveCamera();
let labels: Labels;
let shown: Shown[] = [];

beforeEach(() => {
  const real = createLabels();
  labels = {
    ...real,
    show(kind, words, x, y, z, look = {}) {
      shown.push({ kind: kind.name, words, x, scale: look.scale ?? 1, opacity: look.opacity ?? 1 });
      real.show(kind, words, x, y, z, look);
    },
  };
});
afterEach(() => {
  labels.dispose();
  setLang('zh');
});

function frame(update: () => void): Shown[] {
  shown = [];
  labels.begin();
  update();
  labels.end(camera);
  expect(labels.mesh.count).toBe(shown.length);
  return shown;
}

const job = (id: string, x: number, more = {}) => ({ id, kind: 'farm', x, y: 0, ...more });
const mine = { mine: true };

function jobsAt(now = 0, sea = false) {
  const layer = createJobs({ quality: 'high', labels, sea });
  return {
    layer,
    boards: () => frame(() => layer.update({ now, tick: 0, at: { x: 0, z: 0 } })),
    places: () => places(layer, now),
  };
}
const places = (layer: ReturnType<typeof createJobs>, now: number) =>
  frame(() => layer.update({ now, tick: 0, at: { x: 0, z: 0 } })).map(({ x }) => x - 0.5);

test('a list replaces all that chunks have brought, the own jobs first', () => {
  const { layer, places } = jobsAt();
  layer.mergeBoxes([], [job('a', 1), job('b', 2), job('own', 3, mine)] as never);
  expect(places()).toEqual([3, 1, 2]);
  layer.set([job('c', 5)]);
  expect(places()).toEqual([5]);
  layer.set([]);
  expect(places()).toEqual([]);
});

test('a job that comes again with another chunk shows once, and one that has ended goes with its chunk', () => {
  const { layer, places } = jobsAt();
  layer.mergeBoxes([], [job('a', 1), job('b', 2)] as never);
  layer.mergeBoxes([{ x0: 9, y0: 0, x1: 10, y1: 9 }], [job('a', 9)] as never);
  expect(places()).toEqual([2, 9]);
  layer.mergeBoxes([{ x0: 0, y0: 0, x1: 2, y1: 0 }], []);
  expect(places()).toEqual([9]);
});

test('jobs at sea show at sea only, and what has no place shows nowhere', () => {
  const list = [job('a', 1), job('b', 2, { scene: 'sea' }), job('c', 3, { scene: 'THA~sea' }), { id: 'd' }];
  for (const [sea, expected] of [
    [false, [1]],
    [true, [2, 3]],
  ] as const) {
    const { layer, places } = jobsAt(0, sea);
    layer.set(list as never);
    expect(places()).toEqual(expected);
  }
});

test('own jobs are never crowded out, and none shows from afar', () => {
  const { layer, boards } = jobsAt();
  layer.set([...Array.from({ length: 45 }, (_, i) => job(`${i}`, 0)), job('own', 39, mine), job('far', 40, mine)]);
  const all = boards();
  expect(all).toHaveLength(40);
  expect(all[0]).toMatchObject({ x: 39.5, scale: 1, opacity: 1 });
  expect(all[1]).toMatchObject({ x: 0.5, scale: 0.72, opacity: 0.6 });
});

test('the bar follows the times, whichever way they are written; only an own job is ever done', () => {
  const wordsOf = (more: object, now: number): JobWords & { active: boolean; scale: number } => {
    const { layer, boards } = jobsAt(now);
    layer.set([job('a', 0, more)]);
    const [{ words, scale }] = boards() as [Shown];
    return { ...(words as JobWords), scale, active: layer.hasMineActive(now) };
  };
  const times = { startedAt: new Date(1000).toISOString(), endsAt: 5000 };
  expect(wordsOf({ ...times, ...mine }, 2000)).toMatchObject({ step: 10, done: false, active: true });
  const fresh = wordsOf({ ...times, ...mine }, 5200);
  expect(fresh).toMatchObject({ done: true, active: false });
  expect(fresh.scale).toBeGreaterThan(1);
  expect(wordsOf({ ...times, ...mine }, 8000)).toMatchObject({ done: true, scale: 1 });
  expect(wordsOf(times, 9000)).toMatchObject({ step: 40, done: false, active: false });
  expect(wordsOf({ endsAt: 'soon', progress: '0.5', ...mine }, 9000)).toMatchObject({ step: 20, active: true });
});

const mark = (id: string, x: number, words = {}): HoldMark => ({
  id,
  x,
  z: 0,
  top: 2,
  radius: 3,
  words: { level: 1, band: 0, ...words },
});

test('own places come first, then those in battle, then the nearest; a ring lies where they fight', () => {
  const holds = createHolds('low', labels);
  const quiet = Array.from({ length: 30 }, (_, i) => mark(`${i}`, i));
  holds.set([...quiet, mark('fight', 50, { battle: true }), mark('own', 55, mine), mark('far', 61, mine)]);
  const plates = frame(() => holds.update(0, 0, 0, 30, 0));
  expect(plates.map(({ x }) => x).slice(0, 4)).toEqual([55, 50, 0, 1]);
  expect(plates).toHaveLength(20);
  expect(plates.map(({ opacity }) => opacity).indexOf(0.55)).toBe(6);
  const rings = holds.group.children[0] as unknown as { count: number };
  expect(rings.count).toBe(1);
  expect(frame(() => holds.update(0, 0, 0, 60, 4))[0]).toMatchObject({ x: 55 });
  expect(shown.map(({ x }) => x)).toContain(61);
  holds.dispose();
});

test('a yield rises from a place that shows, and from no other', () => {
  const holds = createHolds('low', labels);
  holds.set([mark('near', 1), mark('far', 500)]);
  for (const id of ['near', 'far', 'unknown']) holds.produce(id, '+🪵2');
  const yields = frame(() => holds.update(0, 0, 0, 30, 0)).filter(({ kind }) => kind === 'yield');
  expect(yields.map(({ x }) => x)).toEqual([1]);
  holds.dispose();
});

test('a holder is read with the flag they fly', () => {
  setLang('th');
  expect(readHolder(null)).toBeNull();
  const cases = [
    [
      { kind: 'pirate', color: 'ffffff' },
      { name: 'โจรสลัด', emblem: 'pirate' },
    ],
    [
      { kind: 'legion', name: { zh: '白象', th: 'ช้าง' } },
      { name: 'ช้าง', color: 0x2a6a9a, emblem: 'elephant' },
    ],
    [
      { kind: 'legion', emblem: 'naga', color: '#102030' },
      { name: '', color: 0x102030, emblem: 'dragon' },
    ],
    [{ name: 'Momo' }, { kind: 'player', name: 'Momo', color: 0xd8a83a, emblem: 'plain' }],
  ] as const;
  for (const [owner, holder] of cases) expect(readHolder(owner)).toMatchObject(holder);
});
