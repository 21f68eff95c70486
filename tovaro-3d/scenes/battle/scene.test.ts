import { PerspectiveCamera } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import type { Quality } from '../../core/quality.ts';
import { drawNothing } from '../../core/test-drawing.ts';
import { peekRenderer } from '../../services/gl/renderer.ts';
import { page } from '../../services/page.ts';
import type { WarScene } from './api.ts';
import { fitDistance } from './camera/fit.ts';
import { joinBattle } from './demo/joined.ts';
import { createGrid } from './grid.ts';
import { joinSeaBattle } from './naval/demo/sea-battle.ts';
import { createWarScene } from './scene.ts';
import { holdTime, testBattle } from './test-battle.ts';

drawNothing();
holdTime();

type Answer = Record<string, unknown> & { type: string };

let war: WarScene | undefined;
afterEach(() => {
  war?.dispose();
  document.body.replaceChildren();
});

function enter(quality: Quality = 'low', reply: (answer: Answer) => void = () => {}) {
  const el = document.createElement('div');
  el.style.cssText = 'position:fixed;inset:0;width:40px;height:60px';
  document.body.append(el);
  const answers: Answer[] = [];
  const errors: string[] = [];
  const zones: (string | null)[] = [];
  war = createWarScene(el, {
    quality,
    onZone: (zone) => void zones.push(zone),
    onOut(answer) {
      answers.push(answer);
      reply(answer);
    },
    onError: (code, text) => void errors.push(`${code}: ${text}`),
  })!;
  // Its own frames would count as well.
  war.setPaused(true);
  return {
    war,
    answers,
    errors,
    zones,
    el,
    take: () => answers.splice(0),
    types: () => answers.splice(0).map((a) => a.type),
  };
}

const squad = (id: string, side = 'a', more = {}) => ({
  id,
  side,
  kind: 'infantry',
  pos: [3, side === 'a' ? 3 : 10],
  ...more,
});
const battle = {
  op: 'open',
  id: 7,
  mySide: 'a',
  phase: 'battle',
  stepMs: 1000,
  units: [squad('a1'), squad('b1', 'b')],
};

test('opening answers with the capture point, then as ready, then with its squads', () => {
  const { war, take, types } = enter();
  const units = [squad('a1'), squad('a1'), squad('b1', 'b', { pos: [Number.NaN, 3] })];
  war.cmd({ ...battle, units, capture: { progress: 3, need: 10 } });
  const [capture, ready, squads] = take();
  expect(capture).toEqual({ type: 'warCapture', holder: null, by: null, progress: 0.3, steps: 3, need: 10 });
  expect(ready).toEqual({ type: 'warReady', id: 7 });
  expect((squads!.units as { id: string; cell: unknown }[]).map(({ id, cell }) => [id, cell])).toEqual([
    ['a1', [3, 3]],
    ['b1', null],
  ]);
  war.cmd(JSON.stringify({ mySide: 'a', units: [] }));
  expect(types()).toEqual(['warReady', 'warUnits']);
});

test('what the host says while a battle is built waits for it, until it closes the battle', async () => {
  const { war, answers, take, types } = enter();
  war.setPaused(false);
  war.cmd({ ...battle, phase: 'deploy' });
  war.cmd({ op: 'deploy', units: [{ id: 'a1', pos: [5, 2] }] });
  war.cmd({ op: 'start' });
  war.cmd({ n: 1 });
  expect(answers).toEqual([]);
  await expect.poll(() => answers.length).toBeGreaterThan(0);
  war.setPaused(true);
  war.bench(90);
  const [ready, , placed, ...steps] = take();
  expect(ready).toEqual({ type: 'warReady', id: 7 });
  expect(placed!.units).toMatchObject([{ id: 'a1', cell: [5, 2] }, { id: 'b1' }]);
  expect(steps).toContainEqual({ type: 'warStepDone', n: 1 });

  war.setPaused(false);
  war.cmd(battle);
  war.cmd({ n: 1 });
  war.cmd({ op: 'close' });
  war.setPaused(true);
  war.bench(90);
  expect(types()).toEqual([]);
});

test('steps play in order, hurry behind each other, and wait a while for a missing one', () => {
  const { war, take } = enter();
  war.cmd({ ...battle, phase: 'deploy' });
  war.cmd({ op: 'step', steps: [{ n: 1 }, { n: 2 }, { n: 4 }, { n: 'x' }] });
  const ends: [unknown, number][] = [];
  for (let frame = 1; frame < 60 * 5; frame++) {
    war.bench(1);
    for (const { type, n } of take()) if (type === 'warStepDone') ends.push([n, frame / 60]);
    if (frame === 200) war.cmd({ n: 3 });
  }
  expect(ends.map(([n]) => n)).toEqual([1, 2, 4]);
  // Whatever is due waits for its frame.
  for (const [i, seconds] of [0.45, 1.25, 3.55].entries()) expect(Math.abs(ends[i]![1] - seconds)).toBeLessThan(0.1);
});

test.each([
  ['two that overtook each other', {}, [2, 1, 3], [1, 2, 3]],
  ['one left from the last battle', {}, [41, 1, 2], [1, 2]],
  ['a fight that one joins late, without its number', {}, [71, 72], [71, 72]],
  ['one that the opening contains', { n: 10 }, [9, 11], [11]],
  ['two that overtook each other in a fight that goes on', { n: 10 }, [12, 11], [11, 12]],
  ['a server that counts from 0', { phase: 'deploy' }, [0, 1], [0, 1]],
] as const)('steps right after an opening: %s', (_, opening, arrive, played) => {
  const { war, take } = enter();
  war.cmd({ ...battle, id: 6, n: 40 });
  war.bench(1);
  war.cmd({ ...battle, ...opening });
  for (const n of arrive) war.cmd({ n });
  war.bench(60 * 4);
  expect(take().flatMap(({ type, n }) => (type === 'warStepDone' ? n : []))).toEqual(played);
});

test.each([
  ['a fight', { phase: 'battle' }],
  ['a fight whose opening tells its last step', { phase: 'battle', n: 0 }],
  ['a deployment', { phase: 'deploy' }],
])('a step left from the last battle neither begins nor silences the next: %s', (_, opening) => {
  // The last one was seen in another scene.
  const { war: last } = enter();
  last.cmd({ ...battle, id: 6, n: 40 });
  last.bench(1);
  last.dispose();
  const { war, take, zones } = enter();
  war.cmd({ ...battle, ...opening });
  war.cmd({ n: 41 });
  war.bench(150);
  expect(zones).toEqual([`war_${opening.phase}`]);
  take();
  for (const n of [1, 2]) war.cmd({ n });
  war.bench(150);
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(300);
  expect(take().flatMap(({ type, n }) => (/warStepDone|warDone/.test(type) ? [n ?? type] : []))).toEqual([
    1,
    2,
    'warDone',
  ]);
});

const missed = Array.from({ length: 14 }, (_, i) => i + 6);

test.each([
  ['before the newest', [missed, [20]]],
  ['after the newest', [[20], missed]],
  ['together with the newest', [[20, ...missed]]],
  ['one by one', [20, ...missed].map((n) => [n])],
])('after a long silence the steps that were missed come %s, and all play', (_, lists) => {
  const { war, take } = enter();
  war.cmd({ ...battle, n: 5 });
  war.bench(600);
  for (const list of lists) {
    war.cmd({ op: 'step', steps: list.map((n) => ({ n })) });
    war.bench(24);
  }
  war.bench(60 * 9);
  expect(take().flatMap(({ type, n }) => (type === 'warStepDone' ? n : []))).toEqual([...missed, 20]);
});

const duel = [squad('a1'), squad('b1', 'b')];

test('what is left from the last battle neither ends a deployment nor kills anybody, and does not outlast the fight', () => {
  const { s, war: next } = testBattle({ n: 40, stepMs: 200, units: duel });
  war = next;
  war.bench(1);
  war.cmd({ ...battle, phase: 'deploy', stepMs: 200, units: duel });
  war.bench(1);
  war.cmd({ op: 'step', steps: [{ n: 41, units: [{ id: 'a1', state: 'dead', hp: 0, men: 0 }] }, { n: 42 }] });
  war.bench(120);
  expect(s.phase).toBe('deploy');
  for (let n = 1; n <= 34; n++) {
    war.cmd({ n });
    war.bench(12);
  }
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(120);
  expect([s.steps.over, s.units.get('a1')!.dead]).toEqual([true, false]);
});

test('what was missed still plays when the newest came while the view rested', () => {
  const { s, war: resting } = testBattle({ stepMs: 1000, units: duel });
  war = resting;
  for (let n = 1; n <= 5; n++) {
    war.cmd({ n });
    war.bench(60);
  }
  const rest = holdTime();
  rest(10_000);
  war.cmd({ n: 15 });
  rest(3500);
  war.bench(18);
  const steps = Array.from({ length: 9 }, (_, i) => ({ n: 6 + i, ...(i === 2 && { join: [squad('a9')] }) }));
  war.cmd({ op: 'step', steps });
  war.bench(300);
  expect(s.units.has('a9')).toBe(true);
});

test('steps and results that name another battle change nothing', () => {
  const { war, take } = enter();
  war.cmd(battle);
  for (const battleId of [6, '6']) war.cmd({ n: 1, battleId });
  war.cmd({ op: 'end', winner: 'b', battleId: 6 });
  war.cmd({ n: 30, battleId: 7 });
  war.bench(120);
  expect(take().flatMap(({ type, n }) => (/warStepDone|warDone/.test(type) ? n : []))).toEqual([30]);
});

test('a picture that has fallen behind its server catches up', () => {
  const { war, take } = enter();
  war.cmd(battle);
  const late: number[] = [];
  for (let frame = 0; frame < 60 * 14; frame++) {
    // The third comes a second late.
    const n = frame / 60 + 1;
    if (Number.isInteger(n) && n !== 3) war.cmd({ n });
    if (frame === 180) war.cmd({ n: 3 });
    war.bench(1);
    for (const { type, n: done } of take())
      if (type === 'warStepDone') late[done as number] = frame / 60 - (done as number);
  }
  expect(late[4]).toBeGreaterThan(0.5);
  expect(late[13]).toBeLessThan(0.1);
});

test('squads never stop for steps that come a little sooner or later', () => {
  const { s, war: uneven } = testBattle({ n: 0, stepMs: 1000, units: [squad('a1')] });
  war = uneven;
  let stops = 0;
  for (let frame = 0; frame < 60 * 12; frame++) {
    const n = Math.round(frame / 60) + 1;
    if (frame === 60 * (n - 1) + (n % 2) * 5) war.cmd({ n });
    war.bench(1);
    if (frame > 120 && !s.steps.playing) stops++;
  }
  expect(stops).toBe(0);
});

test('after a silence, too, a step waits for the one before it', () => {
  const { war, take } = enter();
  war.cmd(battle);
  for (const [n, frames] of [
    [1, 240],
    [3, 6],
    [2, 180],
  ] as const) {
    war.cmd({ n });
    war.bench(frames);
  }
  expect(take().flatMap(({ type, n }) => (type === 'warStepDone' ? n : []))).toEqual([1, 2, 3]);
});

test('minutes of steps from the background are caught up in seconds', () => {
  const { war, take } = enter();
  war.cmd(battle);
  war.cmd({ op: 'step', steps: Array.from({ length: 200 }, (_, i) => ({ n: i + 1 })) });
  war.bench(60 * 25);
  expect(take().filter(({ type }) => type === 'warStepDone')).toHaveLength(200);
});

test('the result comes after the last step, and never reaches the next battle', () => {
  const { war, types, take, zones } = enter();
  war.cmd(battle);
  war.cmd({ n: 1 });
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(60);
  war.setQuality('medium');
  war.bench(60 * 3);
  expect(take().at(-1)).toEqual({ type: 'warDone', winner: 'a' });
  war.cmd({ n: 2 });
  war.bench(60);
  expect(types()).toEqual([]);

  // The next one has its own music, also without a `close` in between.
  war.cmd(battle);
  expect(zones).toEqual(['war_battle', null, 'war_battle']);
  war.cmd({ op: 'end', winner: 'b' });
  war.bench(5);
  war.cmd(battle);
  war.bench(60 * 4);
  expect(types()).not.toContain('warDone');
});

test('the next battle may be the answer to the last step of one that has ended', () => {
  const { war, errors, types } = enter('low', ({ type }) => {
    if (type === 'warStepDone') war.cmd({ ...battle, id: 8 });
  });
  war.cmd(battle);
  war.cmd({ n: 1 });
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(60 * 4);
  expect(errors).toEqual([]);
  expect(types().slice(-3)).toEqual(['warStepDone', 'warReady', 'warUnits']);
});

test('commands that nobody can carry out are told as such', () => {
  const { war, errors, take } = enter();
  for (const command of [{ op: 'fly' }, 'not a record', { n: '7' }, { op: 'constructor' }]) war.cmd(command);
  expect(errors.splice(0)).toEqual(['WAR_BAD_OP: fly', 'WAR_BAD_OP: ', 'WAR_BAD_OP: ', 'WAR_BAD_OP: constructor']);
  const commander = { kind: 'commander', commander: { rage: 50 } };
  const units = [squad('a1', 'a', commander), squad('b1', 'b', commander), squad('a2')];
  war.cmd({ ...battle, phase: 'deploy', stepMs: 2000, units });
  take();
  const ask = (unitId: string) => {
    war.cmd({ op: 'skill', unitId });
    const { type, unitId: id, ...answer } = take()[0]!;
    return answer;
  };
  const rage = { rage: 50, rageMax: 100, cooldownMs: 4000 };
  expect(ask('x')).toEqual({ ok: false, reason: 'NO_UNIT' });
  expect(ask('b1')).toEqual({ ok: false, reason: 'NOT_MINE', ...rage });
  expect(ask('a2')).toEqual({ ok: false, reason: 'NOT_COMMANDER' });
  expect(ask('a1')).toEqual({ ok: false, reason: 'BATTLE_PHASE', ...rage });
  war.cmd({ op: 'start' });
  take();
  expect(ask('a1')).toEqual({ ok: false, reason: 'RAGE_NOT_FULL', ...rage });
  war.cmd({ n: 1, units: [{ id: 'a1', rage: 100 }] });
  war.bench(1);
  take();
  expect(ask('a1')).toEqual({ ok: true, rage: 0, rageMax: 100, cooldownMs: 8000 });
  war.cmd({ op: 'camera', cmd: 'follow', unitId: 'nobody' });
  war.bench(1);
  expect(war.isCustom()).toBe(false);
});

test('a picture that fails is tried again in every frame, and told once in each battle', () => {
  const { war, errors, el } = enter();
  const silent = vi.spyOn(console, 'error').mockImplementation(() => {});
  for (const told of [1, 2]) {
    war.cmd(battle);
    const render = vi.spyOn(peekRenderer(el)!, 'render').mockImplementation(() => {
      throw new Error('no memory');
    });
    war.bench(5);
    expect(render).toHaveBeenCalledTimes(5);
    expect(errors).toEqual(Array(told).fill('LAYER_FAILED:picture: no memory'));
    render.mockRestore();
  }
  silent.mockRestore();
});

test('the same layout twice moves nobody, and is told once; in a fight it is too late', () => {
  const { war, types } = enter();
  war.cmd({ ...battle, phase: 'deploy' });
  types();
  const place = (...pos: number[]) => war.cmd({ op: 'deploy', units: [{ id: 'a1', pos }] });
  for (let i = 0; i < 2; i++) place(5, 2);
  expect(types()).toEqual(['warUnits']);
  war.cmd({ op: 'start' });
  place(1, 1);
  expect(types()).toEqual([]);
});

test('a battle goes on in another quality, and leaves nothing behind at its end', () => {
  const { war, answers, errors, el, take } = enter();
  war.cmd({ ...battle, units: [...battle.units, squad('cart', 'a', { kind: 'ram', hp: 0, hpMax: 10 })] });
  war.cmd({ op: 'step', steps: [{ n: 1, units: [{ id: 'a1', men: 40, pos: [4, 4] }] }, { n: 2 }] });
  war.bench(3);
  take();
  war.setQuality('high');
  war.cmd({ op: 'select', unitId: 'a1' });
  const [first] = answers[0]!.units as Record<string, unknown>[];
  expect(first).toMatchObject({ id: 'a1', men: 40, cell: [4, 4], selected: true });
  war.bench(60 * 3);
  expect(take().flatMap(({ type, n }) => (type === 'warStepDone' ? n : []))).toEqual([1, 2]);
  war.cmd({ op: 'close' });
  expect(errors).toEqual([]);
  war.dispose();
  expect([...el.children].map(({ tagName }) => tagName)).toEqual(['CANVAS']);
});

test('a phone held upright sees the whole field', () => {
  const camera = new PerspectiveCamera(36, 390 / 844, 0.5, 300);
  const insets = { top: 0, bottom: 0, left: 0, right: 0 };
  expect(fitDistance(camera, createGrid(), 844, insets)).toBeCloseTo(127.4, 1);
});

test('twenty battles one after the other leave nothing on the GPU', () => {
  const { war, el } = enter('high');
  const counts = () => {
    const { geometries, textures } = page.__quilR!.info.memory;
    return { geometries, textures };
  };
  page.__quilGrab = true;
  const play = (terrain: string) => {
    const ships = terrain === 'sea' ? [{ id: 's1', pos: [3, 3], units: ['a1'] }] : [];
    war.cmd({ ...battle, field: { terrain, capture: { pos: [4, 7] } }, capture: { holder: 'b' }, ships });
    war.bench(2);
    war.cmd({ op: 'close' });
    war.bench(1);
  };
  const terrains = ['field', 'city', 'sea', 'island'];
  for (const terrain of terrains) play(terrain);
  const before = counts();
  for (let i = 0; i < 20; i++) play(terrains[i % 4]!);
  expect(counts()).toEqual(before);
  war.dispose();
  expect(el.querySelectorAll('canvas')).toHaveLength(1);
});

test('battles in place of each other keep no pets of those before the last', () => {
  const colours = ['pink', 'mint', 'sky', 'lemon', 'grape'];
  const counts = colours.map((color, id) => {
    const general = { name: color, color, look: { form: 'dragon' } };
    if (id === 0) enter();
    war!.cmd({ ...battle, id, units: [squad('a1', 'a', { kind: 'commander', general })] });
    war!.bench(1);
    return page.__quilR!.info.memory.geometries;
  });
  expect(counts[4]).toBe(counts[2]);
});

test.each(['city', 'island'] as const)('a whole battle of the demo plays without an error: %s', (terrain) => {
  const { war, errors, take } = enter('medium');
  const options = [1, 400] as const;
  const { battle, open, last } =
    terrain === 'island' ? joinSeaBattle(terrain, 'a', ...options) : joinBattle({ terrain, stepMs: 400 }, 1);
  war.cmd(open);
  for (let step = last; ; step = battle.step()) {
    war.cmd(step);
    war.bench(24);
    if (battle.sim.over) break;
  }
  war.cmd({ op: 'end', winner: battle.sim.winner });
  war.bench(200);
  war.cmd({ op: 'aftermath' });
  war.bench(60);
  expect(errors).toEqual([]);
  expect(take().filter(({ type }) => type === 'warDone')).toHaveLength(1);
});
