/** The view while the own pet is not in the street: at sea, in another city, at the head of its army. */

import { Sprite, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { drawNothing } from '../core/test-drawing.ts';
import type { CameraView } from '../scenes/city/api.ts';
import type { CameraReport } from '../scenes/city/test-scene.ts';
import { page } from '../services/page.ts';
import { freshViews, pass, view } from './test-view.ts';

drawNothing();
freshViews({ real: true });
beforeEach(() => {
  page.__quilGrab = true;
});
afterEach(() => {
  delete page.__quilGrab;
});

const officials = [{ id: 'pier', kind: 'dock', x: 70, y: 60, w: 6, h: 4, door: { x: 72, y: 64 } }];
const plots = [{ id: 'home', x: 10, y: 50, w: 4, h: 4, mine: true }];
const chart = { sea: { city: 'THA', scene: 'THA~sea', width: 64, height: 64 } };

function enter(more: object = { officials, plots }): void {
  const tiles = Array.from({ length: 96 }, () => '96g');
  view.quil.init({ quality: 'low', city: { iso3: 'THA', width: 96, height: 96, tiles }, ...more });
}

const petAt = (pos: object, more: object = {}) => view.quil.me({ pet: { key: 'p', level: 3, pos, ...more } });

function looksAt(): [x: number, y: number] {
  view.quil.debug();
  const { x, y } = view.take('debug').at(-1)!.state.camera as CameraView;
  return [Math.round(x), Math.round(y)];
}

test.each([
  ['where it was last ashore', { officials, plots }, [{ x: 20, y: 30 }], [20, 30]],
  ['at the port', { officials, plots }, [], [72, 64]],
  ['at home', { plots }, [], [12, 52]],
])('a town whose pet is somewhere else opens at once %s, without it', async (_, town, before, place) => {
  const { quil } = view;
  enter(town);
  for (const pos of before) petAt(pos);
  await pass(100);
  petAt({ scene: 'THA~sea', x: 60, y: 10 });
  await pass(100);
  // The view has not leapt to where the chart has it.
  expect(looksAt()).toEqual(place);
  quil.sea(chart);
  quil.sea(null);
  await pass(100);
  expect([looksAt(), (page.__quilCam!() as CameraReport).pet]).toEqual([place, undefined]);

  petAt({ scene: 'LAO', x: 5, y: 5 });
  quil.setQuality('medium');
  await pass(100);
  expect(looksAt()).toEqual(place);
  petAt({ scene: 'THA', x: 40, y: 40 });
  await pass(100);
  expect(looksAt()).toEqual([40, 40]);
});

/** Where signs of a kind show now. */
function shown(order: number): number[] {
  const found: number[] = [];
  page.__quilScene!.traverseVisible((object) => {
    if (object instanceof Sprite && object.renderOrder === order)
      found.push(Math.round(object.getWorldPosition(new Vector3()).x));
  });
  return found;
}
const WORDS = 20;
const LEVEL = 25;

test('what the pet says and gains at the head of its army is seen there, and the view stays with it', async () => {
  const { quil } = view;
  const now = Date.now();
  const army = { mine: true, men: 40, dir: 'out', departAt: now, arriveAt: now + 40_000 };
  const led = {
    ...army,
    id: 'a',
    general: { name: 'Lek' },
    path: [
      [20, 30],
      [60, 30],
    ],
  };
  enter();
  petAt({ x: 20, y: 30 });
  quil.marches([led]);
  await pass(10_000);
  const head = looksAt()[0];
  expect(head).toBeGreaterThan(26);
  quil.petSay({ text: 'Onwards!', ms: 1000 });
  petAt({ x: 20, y: 30 }, { level: 4 });
  await pass(200);
  for (const kind of [WORDS, LEVEL])
    expect([kind, shown(kind).length > 0, shown(kind).every((x) => Math.abs(x - head) < 3)]).toEqual([
      kind,
      true,
      true,
    ]);

  // Another army leaves without it.
  quil.marches([
    led,
    {
      ...army,
      id: 'b',
      path: [
        [20, 30],
        [20, 80],
      ],
      departAt: now + 10_000,
    },
  ]);
  await pass(5000);
  expect(looksAt()).toEqual([expect.closeTo(head + 5, -1), 30]);
  expect(shown(WORDS)).toEqual([]);
});

test('what the pet would say in town waits for it, but not for long', async () => {
  const { quil } = view;
  enter();
  petAt({ scene: 'THA~sea', x: 60, y: 10 });
  await pass(100);
  quil.petSay('Home again!');
  petAt({ scene: 'THA~sea', x: 60, y: 10 }, { level: 4 });
  await pass(100);
  expect([shown(WORDS), shown(LEVEL)]).toEqual([[], []]);
  petAt({ x: 20, y: 30 }, { level: 4 });
  await pass(100);
  expect([shown(WORDS).length, shown(LEVEL).length]).toEqual([1, 1]);
  petAt({ scene: 'THA~sea', x: 60, y: 10 }, { level: 4 });
  await pass(100);
  quil.petSay('Nobody is here.');
  await pass(6000);
  petAt({ x: 20, y: 30 }, { level: 4 });
  await pass(100);
  expect(shown(WORDS)).toEqual([]);
});

test('a new level that the host has celebrated is not celebrated again in the next picture of the town', async () => {
  const { quil } = view;
  enter();
  petAt({ x: 20, y: 30 });
  await pass(1000);
  quil.fx({ kind: 'levelUp', level: 4 });
  await pass(500);
  expect(shown(LEVEL)).toHaveLength(1);
  petAt({ x: 20, y: 30 }, { level: 4 });
  await pass(5000);
  quil.setQuality('medium');
  for (let i = 0; i < 5; i++) {
    await pass(1000);
    expect(shown(LEVEL)).toEqual([]);
  }
});
