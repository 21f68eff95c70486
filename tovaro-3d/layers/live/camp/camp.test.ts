import { type InstancedMesh, type Material, Raycaster, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { setOpenings } from '../../../art/kit/opening.ts';
import { setLang } from '../../../services/text/text.ts';
import type { CampLayer } from '../api.ts';
import { createLabels, type Labels } from '../labels.ts';
import { createCampLayer } from './camp.ts';
import { readSection, readSlots } from './records.ts';

const bounds = { x0: 0, y0: 0, x1: 99, y1: 99 };
const office = { id: 'office', x: 20, y: 0, w: 6, h: 6, door: { x: 23, y: 7 } };
const slot = (id: string, x: number, more: object = {}) => ({
  id,
  x,
  y: 10,
  level: 3,
  owner: { petName: id },
  ...more,
});

let camp: CampLayer;
let plates: number[] = [];
/** Notes where a frame's names hang. */
const labels = { ...createLabels(), show: (_: object, __: object, x: number) => void plates.push(x) } as Labels;
beforeEach(() => {
  setLang('en');
  camp = createCampLayer('high', labels);
});
afterEach(() => camp.dispose());

const down = new Vector3(0, -1, 0);
const tap = (x: number, z: number) => camp.pick(new Raycaster(new Vector3(x, 20, z), down));
const look = (x: number) => {
  plates = [];
  camp.update({ at: { x, z: 10 } });
  return plates;
};
const drawn = () =>
  (camp.group.children as InstancedMesh[]).filter(({ isInstancedMesh, visible }) => isInstancedMesh && visible);

test('taps meet barracks, empty slots and the office, from near and from afar', () => {
  camp.setSlots([slot('A', 0), slot('B', 8, { level: 0, owner: null })]);
  camp.update({ at: { x: 0, z: 0 } });
  expect([camp.bounds(), tap(2, 12), camp.group.visible]).toEqual([null, null, false]);
  camp.setSection({ bounds, office });
  for (const x of [0, 70]) {
    camp.update({ at: { x, z: 10 } });
    expect(tap(2.2, 12.2)).toEqual({ kind: 'camp_slot', id: 'A', x: 2, y: 12 });
    expect(tap(10.2, 12.2)).toMatchObject({ kind: 'camp_slot', id: 'B' });
    expect(tap(23, 3)).toMatchObject({ kind: 'official', id: 'office' });
    expect(tap(6, 12)).toBeNull();
  }
  camp.setSection(null);
  expect(tap(2, 12)).toBeNull();
});

test('barracks open before whoever is followed, for taps as well', () => {
  camp.setSection({ bounds });
  camp.setSlots([slot('A', 0)]);
  const seen = (open: number) => {
    setOpenings([{ x0: 0, z0: 10, x1: 4, z1: 14, open }], new Vector3());
    camp.update({ at: { x: 0, z: 10 } });
    const opens = drawn().some(({ material }) => (material as Material).customProgramCacheKey().includes('opening'));
    return [opens, tap(2.2, 12.2) === null];
  };
  expect([seen(1), seen(0)]).toEqual([
    [true, true],
    [false, false],
  ]);
});

test('the nearest names show, the own one in any case, and far away there is nothing', () => {
  camp.setSection({ bounds });
  const street = Array.from({ length: 14 }, (_, i) => slot(`pet ${i}`, 3 * i, { mine: i === 13 }));
  camp.setSlots({ slots: street });
  expect(look(0)).toHaveLength(10);
  expect(plates.slice(0, 2)).toEqual([41, 2]);
  expect(look(3.9)[1]).toBe(2);
  expect(look(20)[1]).toBe(20);
  expect([look(500), drawn()]).toEqual([[], []]);
});

test('a full district costs few calls', () => {
  camp.setSection({ bounds, office });
  camp.setSlots(
    Array.from({ length: 400 }, (_, i) => slot(`${i}`, 5 * (i % 20), { y: 5 * Math.floor(i / 20), level: i % 6 })),
  );
  camp.update({ at: { x: 50, z: 50 } });
  // Six looks from near, all boxes, all flags, and what only the sun sees.
  expect(drawn().length).toBeLessThanOrEqual(9);
});

test('records are read as they come', () => {
  const read = (more: object) => readSlots([slot('A', 0, more)])[0]!;
  const quarter = Math.PI / 2;
  expect([undefined, 'n', 'north', 's', 'w', 5].map((facing) => read({ facing }).yaw / quarter)).toEqual([
    1, 2, 2, 0, -1, 1,
  ]);
  expect([7, -1, 2.5, 'x', null].map((level) => read({ level }).level)).toEqual([5, 0, 3, 0, 0]);
  expect(read({ w: 'wide', h: 1e9 })).toMatchObject({ x: 2, scale: 0.92 });
  const name = { zh: '金象', en: 'Elephants' };
  expect(read({ legion: { name, color: '#2A5A9A' } })).toMatchObject({ label: 'A · Elephants', flag: 0x2a5a9a });
  expect(read({ owner: { petName: name } }).label).toBe('Elephants');
  expect(read({ legion: { color: 'blue' }, owner: null })).toMatchObject({ label: '', flag: 0x9a9a9a });
  expect(readSlots([null, { x: '3', y: 4 }, slot('A', Number.NaN)])).toEqual([]);

  const turned = (door: object | null) => readSection({ bounds, office: { ...office, door } })!.office!.yaw / quarter;
  expect([{ x: 30, y: 3 }, { x: 10, y: 2 }, { x: 23, y: 9 }, { x: 22, y: -4 }, null].map(turned)).toEqual([
    1, -1, 0, 2, 1,
  ]);
  expect(readSection({ office })).toBeNull();
});

test('an answer with the district brings it only while none is known', () => {
  camp.setSlots({ camp: { bounds }, slots: [slot('A', 0)] });
  expect(camp.bounds()).toEqual(bounds);
  camp.setSlots({ camp: { bounds: { ...bounds, x0: 5 } }, slots: [] });
  expect(camp.bounds()).toEqual(bounds);
});
