/*
 * Checks which station a crafting task leads to, where it finds room, how the work progresses and
 * when a bench gives way. The first tests ask `jobOf` and `findRoom` directly. The later ones run
 * the whole layer through `workshop`, frame by frame, and learn where a bench went from the yaw
 * that the layer passes to `turn`. The layer remembers jobs and places between frames, so the
 * order of the runs within a test matters.
 */
import { Group } from 'three';
import { afterEach, expect, test } from 'vitest';
import { HeavySlot } from '../../../core/frame.ts';
import { parseCity } from '../../../model/city.ts';
import type { PetTask } from '../../../model/types.ts';
import { minutes } from '../../../services/text/countdown.ts';
import { setDict, setLang } from '../../../services/text/text.ts';
import { createLabels } from '../../live/labels.ts';
import { createModels } from '../../live/models.ts';
import type { BusyPet, DressFrame } from '../api.ts';
import { createScenery } from '../scenery.ts';
import { createCrafting } from './crafting.ts';
import { findRoom, isCrafting, jobOf } from './jobs.ts';

// Language and dictionary outlive a test, and the names expected below are the Chinese ones unless
// a test sets another language.
afterEach(() => {
  setDict(null, true);
  setLang('zh');
});

const iso = (ms: number) => new Date(ms).toISOString();
/**
 * By default the own pet, at (5, 5), arrived and looking towards +z. `turn` does nothing here: a
 * test that wants to know the new yaw brings its own.
 */
const pet = (task: PetTask, more: Partial<BusyPet> = {}): BusyPet => ({
  key: '__me',
  x: 5,
  z: 5,
  yaw: 0,
  still: true,
  mount: 0,
  task,
  turn() {},
  ...more,
});

const meadow = { city: parseCity({ city: { width: 64, height: 64 } }), tileAt: () => 'g' };

// The recipe in `detail` wins over the one beside it, so the first row gives a plank and no
// galleon. Gathering counts as crafting for `cook` but not for `fish`. The last row uses a name
// that plain objects inherit: a careless lookup in a table would find a function there instead of
// falling back to the bench and the general name.
test.each<[PetTask, string | null]>([
  [{ kind: 'craft', detail: { recipeId: 'plank' }, recipeId: 'galleon' }, 'bench 木板'],
  [{ kind: 'craft', recipeId: 'galleon' }, 'hull 远洋宝船'],
  [{ kind: 'craft', activity: 'fish' }, 'net 加工'],
  [{ kind: 'gather', activity: 'fish' }, null],
  [{ kind: 'move', activity: 'cook' }, null],
  [{ kind: 'gather', activity: 'cook' }, 'stove 做饭'],
  [{ kind: 'craft', activity: 'constructor', detail: { recipeId: 'constructor' } }, 'bench 加工'],
])('%o is worked on at: %s', (task, found) => {
  // Asked for tasks that are no crafting too, so it must not throw on those either.
  const { station, name } = jobOf(pet(task), 0);
  expect(isCrafting(task) ? `${station} ${name}` : null).toBe(found);
});

test('Burmese reads the host’s names, else the English ones', () => {
  // A function, so that the language is read anew at each call.
  const name = () => jobOf(pet({ kind: 'craft', recipeId: 'iron_ingot_coal' }), 0).name;
  const names = ['zh', 'en', 'th', 'my'].map((lang) => {
    setLang(lang);
    return name();
  });
  expect(names).toEqual(['铁锭（加煤）', 'Iron ingot', 'เหล็กแท่ง', 'Iron ingot']);
  // The host's dictionary is keyed by the Chinese name. The language is still 'my' from the end of
  // the loop above.
  setDict({ my: { '铁锭（加煤）': 'သံချောင်း' } });
  expect(name()).toBe('သံချောင်း');
});

test('a bench stands neither in a wall nor in a house, if there is room elsewhere', () => {
  // Gives the way from the pet to the place found, rounded to whole units: [0, 1] is straight
  // ahead, [1, 0] towards +x.
  const place = (tileAt: (x: number, y: number) => string, officials: object[] = [], more = {}) => {
    const site = { city: parseCity({ city: { width: 64, height: 64 }, officials }), tileAt };
    const { x, z } = findRoom('bench', pet({ kind: 'craft' }, more), site, [], [])!;
    return [x - 5, z - 5].map((way) => Math.round(way));
  };
  expect(place(() => 'g')).toEqual([0, 1]);
  // Walls ahead and towards +x leave the side towards -x.
  expect(place((x, y) => (Math.max(x, y) > 5 ? 'W' : 'g'))).toEqual([-1, 0]);
  // The hall covers x from 3 to 6 and z from 6 to 10, which takes the place ahead but leaves the
  // one towards +x.
  expect(place(() => 'g', [{ id: 'a', kind: 'hall', x: 3, y: 6, w: 3, h: 4 }])).toEqual([1, 0]);
  expect(place(() => 'w')).toEqual([0, 1]);
  // Clear of the trunk of an elephant.
  expect(place(() => 'g', [], { mount: 2 })).toEqual([0, 3]);
});

// Seconds in, and no hours out: 3725 is 62 * 60 + 5.
test('minutes have no end', () => expect([0, 1, 125, 3725].map(minutes)).toEqual(['0:00', '0:01', '2:05', '62:05']));

/**
 * Sets up the layer with real scenery, labels and models. The frame is only partly filled, hence
 * the cast; a test adds what it needs through `more`, which is spread last and wins.
 */
function workshop() {
  const scenery = createScenery('medium', () => {});
  const [labels, models] = [createLabels(), createModels('medium')];
  const layer = createCrafting({ quality: 'medium', group: new Group(), scenery, labels, models });
  const city = { ...meadow.city, officials: [{ id: 'd', kind: 'depot', x: 30, y: 5, w: 2, h: 2 }] };
  const frame = { ...meadow, at: { x: 0, z: 0 }, dt: 0.05, t: 0, city, sees: () => true, heavy: new HeavySlot() };
  return {
    layer,
    run(now: number, busy: BusyPet[], more = {}) {
      // Frame time moves 0.05 s with each run, while the server time `now` is whatever the test
      // passes. So a test can leap through a task, or let frames pass while the clock stands
      // still.
      frame.t += frame.dt;
      labels.begin();
      const all = { ...frame, now, busy, standing: () => busy, ...more } as unknown as DressFrame;
      scenery.update(all);
      layer.update(all);
      return layer.stats();
    },
    close() {
      for (const part of [layer, scenery, labels, models]) part.dispose();
    },
  };
}

test('what is made grows, and flies off when its task ends in time', () => {
  const { layer, run, close } = workshop();
  // Lasts 100 s from 0, so that thousands of `now` read as percent.
  const plank = pet({ kind: 'craft', detail: { recipeId: 'plank' }, startedAt: iso(0), endsAt: iso(100_000) });

  expect(run(50_000, [plank])).toEqual({ jobs: ['bench:木板:50%'], flies: 0 });
  // Far away nobody crafts; who comes back goes on.
  expect(run(60_000, [plank], { at: { x: 60, z: 0 } })).toEqual({ jobs: [], flies: 0 });
  expect(run(60_000, [plank]).jobs).toEqual(['bench:木板:60%']);
  // Gone 4.1 s before its end, the task counts as broken off and nothing flies. Below it is gone
  // 3.9 s before the end, which passes as done.
  expect(run(95_900, [])).toEqual({ jobs: [], flies: 0 });
  run(95_900, [plank]);
  expect(run(96_100, [])).toEqual({ jobs: [], flies: 1 });
  // Forty frames are 2 s of frame time, enough for the flight to end although `now` stands still.
  for (let i = 0; i < 40; i++) run(97_000, []);
  expect(layer.stats().flies).toBe(0);

  // Times that cannot be read count as absent: the task began when it was first seen.
  const timeless = pet({ kind: 'craft', activity: 'weave', startedAt: 'soon', endsAt: 'later' });
  run(100_000, [timeless]);
  // Half done after 30 s: without a readable end a task is taken to last a minute.
  expect(run(130_000, [timeless]).jobs).toEqual(['loom:加工:50%']);
  // A thirteenth one waits until another is done, but the own pet never does.
  const many = Array.from({ length: 13 }, (_, i) => pet({ kind: 'craft' }, { key: `${i}` }));
  const own = pet({ kind: 'craft', activity: 'smelt' });
  expect(run(140_000, many).jobs.length).toBe(12);
  // With the first one gone there are twelve left, and the one that waited has its turn.
  expect(run(140_000, many.slice(1)).jobs.length).toBe(12);
  expect(run(140_000, [...many, own]).jobs).toContain('forge:加工:0%');
  close();
});

test('nobody sets up a bench between the own pet and the camera', () => {
  const { run, close } = workshop();
  const me = { x: 5, z: 5 };
  let yaw = 0;
  // The neighbour's bench would stand 1.3 ahead of it, at (6.35, 6.3).
  const beside = pet({ kind: 'craft' }, { key: 'a', x: 6.35, z: 5, yaw, turn: (to) => void (yaw = to) });
  run(0, [beside], { me, camera: { position: { x: 5, y: 9, z: 17 } }, standing: () => [me, beside] });
  // Measures from the bench to the point (5, 6.3), which is 1.3 from the own pet towards the
  // camera. Unturned, the bench would be 1.35 away, so the test passes only if it has turned.
  expect(Math.hypot(1.35 + 1.3 * Math.sin(yaw), 1.3 * Math.cos(yaw) - 1.3)).toBeGreaterThan(1.5);
  close();
});

test('a bench makes way for a house that is built where it stands', () => {
  const { run, close } = workshop();
  let yaw = 0;
  const worker = pet({ kind: 'craft' }, { key: 'a', turn: (to) => void (yaw = to) });
  // The plot covers x from 3 to 7 and z from 6 to 10, just where the bench stands at first.
  const plot = { id: 'p', x: 3, y: 6, w: 4, h: 4, owner: null };
  const seen = [null, { level: 0, state: 'building' }].map((building) => {
    const city = parseCity({ city: { width: 64, height: 64 }, plots: [{ ...plot, building }] });
    // Feeds the last yaw back in, and runs several frames, as the move need not come in the first
    // one.
    for (let i = 0; i < 10; i++) run(0, [{ ...worker, yaw }], { city });
    // The z of the bench: 6 means ahead, on the empty plot, and 5 beside the pet.
    return Math.round(5 + 1.3 * Math.cos(yaw));
  });
  expect(seen).toEqual([6, 5]);
  close();
});

test('a bench that has made way for somebody goes back while nobody looks', () => {
  const { run, close } = workshop();
  let yaw = 0;
  const worker = pet({ kind: 'craft' }, { key: 'a', turn: (to) => void (yaw = to) });
  // Tells whether the bench is straight ahead again after ten frames. Somebody at (5, 6.5) stands
  // practically on its place at (5, 6.3) and pushes it aside. When they leave, it stays there as
  // long as the pet is in the picture, and returns only with `away`.
  const after = (others: object[], away = false) => {
    for (let i = 0; i < 10; i++) run(0, [{ ...worker, away }], { standing: () => [worker, ...others] });
    return Math.abs(yaw) < 0.01;
  };
  expect([after([]), after([{ x: 5, z: 6.5 }]), after([]), after([], true)]).toEqual([true, false, false, true]);
  close();
});

test('a bench that goes back pushes no other away', () => {
  const { run, close } = workshop();
  const yaws = new Map<string, number>();
  // Worker a would have its bench at (5, 6.3), and b, looking towards -x from (7.2, 6.3), at (5.9,
  // 6.3): 0.9 apart, too close for both.
  const worker = (key: string, more: Partial<BusyPet>) =>
    pet({ kind: 'craft' }, { key, turn: (to) => void yaws.set(key, to), ...more });
  // Both would like to work at the same place.
  const pets = [worker('a', {}), worker('b', { x: 7.2, z: 6.3, yaw: -Math.PI / 2 })];
  /** Who is nearer to the view finds a place first, also while it is beside the picture. */
  const seen = [9, 2, 9].map((x, i) => {
    // First both are in the picture with b nearer to the view; then the view moves to a while a is
    // away, then back to b while b is away. Each time the one that could go back is also the first
    // to choose.
    const away = [undefined, 'a', 'b'][i];
    const busy = pets.map((one) => ({ ...one, away: one.key === away }));
    for (let k = 0; k < 10; k++) run(0, busy, { at: { x, z: 6 } });
    return [...yaws.values()].join();
  });
  // All three rounds end with the same yaws: going back is refused where it would cost the other
  // its place.
  expect(new Set(seen).size).toBe(1);
  close();
});

test('where several craft on one tile, each turns to a bench that is clear of all others', () => {
  const { run, close } = workshop();
  // As a crowd makes room, in front of a wall.
  const places = [
    [0, 0.35],
    [0, -1.6],
    [1.9, -0.5],
    [-1.9, -0.5],
    [1.9, 1.5],
    [-1.9, 1.5],
  ] as const;
  // The wall takes the rows below 1, at the back of pets that look towards +z.
  const tileAt = (_: number, y: number) => (y < 1 ? 'W' : 'g');
  const yaws = new Map<string, number>();
  const pets = places.map(([x, z], i) => {
    const key = i === 0 ? '__me' : `${i}`;
    const turn = (yaw: number) => void yaws.set(key, yaw);
    return pet({ kind: 'craft', activity: 'smelt' }, { key, x: 5 + x, z: 5 + z, turn });
  });
  // A pet whose `turn` was not called has no bench and is left out.
  const benches = () =>
    pets.flatMap(({ key, x, z }) => {
      const yaw = yaws.get(key);
      return yaw === undefined ? [] : [{ key, x: x + 1.3 * Math.sin(yaw), z: z + 1.3 * Math.cos(yaw) }];
    });
  // The own one comes last, and gets its bench nevertheless.
  run(0, pets.slice(1), { tileAt });
  // Forgets the answers of the first frame, so that only benches confirmed in the second one
  // count.
  yaws.clear();
  run(0, [...pets.slice(1), pets[0]!], { tileAt });
  const all = benches();
  expect(all.length).toBeGreaterThan(4);
  expect(all.map(({ key }) => key)).toContain('__me');
  // Benches keep more than 2.2 from each other and more than 1.3 from other pets. A bench's own
  // pet is excepted, as it stands exactly 1.3 away.
  for (const [i, a] of all.entries()) {
    for (const b of all.slice(i + 1)) expect(Math.hypot(a.x - b.x, a.z - b.z)).toBeGreaterThan(2.2);
    for (const other of pets)
      if (other.key !== a.key) expect(Math.hypot(a.x - other.x, a.z - other.z)).toBeGreaterThan(1.3);
  }

  // Who is turned away by a neighbour turns back.
  const before = yaws.get('__me');
  yaws.clear();
  // The own pet now comes with a yaw of 3, almost turned round. The layer must answer with the yaw
  // it chose before and not look for a new place from there.
  run(0, [{ ...pets[0]!, yaw: 3 }, ...pets.slice(1)], { tileAt });
  expect(yaws.get('__me')).toBe(before);
  close();
});
