import { afterEach, beforeEach, expect, test } from 'vitest';
import guide from '../../../../docs/host-interface.md?raw';
import type { Outside } from '../../../core/outside.ts';
import { drawNothing } from '../../../core/test-drawing.ts';
import type { WarScene } from '../api.ts';
import { createWarScene } from '../scene.ts';
import { holdTime } from '../test-battle.ts';

drawNothing();
const pass = holdTime();

type Answer = Record<string, unknown> & { type: string };

let war: WarScene;
let el: HTMLElement;
let answers: Answer[];
let sounds: string[];

beforeEach(() => {
  el = document.createElement('div');
  el.style.cssText = 'position:fixed;inset:0;width:40px;height:60px';
  document.body.append(el);
  [answers, sounds] = [[], []];
  war = createWarScene(el, {
    quality: 'low',
    onOut: (answer) => void answers.push(answer),
    onSound: (name) => void sounds.push(name),
    onError: (code, text) => expect.unreachable(`${code}: ${text}`),
  })!;
  war.setPaused(true);
});
afterEach(() => {
  war.dispose();
  document.body.replaceChildren();
});

const squad = (id: string, y: number, more = {}) => ({
  id,
  side: id[0],
  kind: 'infantry',
  hp: 100,
  hpMax: 100,
  men: 100,
  menMax: 100,
  pos: [3, y],
  ...more,
});
const open = (more: object) => war.cmd({ op: 'open', id: 1, mySide: 'a', phase: 'battle', stepMs: 1000, ...more });
const told = () => {
  const last = answers.filter(({ type }) => type === 'warUnits').at(-1)!;
  return Object.fromEntries((last.units as { id: string }[]).map((u) => [u.id, u])) as Record<string, unknown>;
};
/** Plays a step, and some time after it. */
const play = (step: Outside, seconds = 1) => {
  war.cmd(step);
  war.bench(Math.round(60 * seconds));
};

test('squads come in behind the wall, and those called back go with their pets; one that fights alone is wounded', () => {
  const general = { name: 'Nok', look: {} };
  const lone = { general, kind: 'commander' };
  open({
    field: { terrain: 'city', rows: 14, wallRow: 9 },
    units: [squad('a1', 3), squad('a2', 4, { general }), squad('b1', 12)],
  });
  war.cmd({ op: 'select', unitId: 'a1' });
  play({ n: 1, join: [squad('b2', 9), squad('a1', 6)], leave: ['a1', 'a2'] }, 0.5);
  expect(answers).toContainEqual({ type: 'warSelect', unitId: null });
  expect(told()).toMatchObject({ b2: { cell: [3, 10], state: 'move' } });
  expect(Object.keys(told())).toEqual(['b1', 'b2']);
  expect(el.textContent).not.toContain('负伤撤回');

  open({ units: [squad('a1', 3, lone), squad('b1', 12)] });
  play({ n: 1, leave: ['a1'] });
  expect(el.textContent).toContain('负伤撤回');
  play({ n: 2, join: [squad('a1', 5, lone)] }, 4);
  play({ n: 3, units: [{ id: 'a1', pos: [3, 6] }] });
  expect(told()).toMatchObject({ a1: { cell: [3, 6], dead: false } });
});

test('squads that waited for their place, or were called back, join', () => {
  open({ units: [squad('a1', 3), squad('a2', 0), squad('a3', 0, { pos: null }), squad('b1', 12)] });
  play({ n: 1, leave: ['a2'] }, 4);
  play({ n: 2, join: [squad('a2', 2), squad('a3', 4), squad('a1', 9)] });
  expect(told()).toMatchObject({ a1: { cell: [3, 3] }, a2: { cell: [3, 2], dead: false }, a3: { cell: [3, 4] } });
  // They are there like everybody else.
  play({ n: 3, units: [{ id: 'a2', pos: [3, 5] }] });
  expect(told()).toMatchObject({ a2: { cell: [3, 5] }, a3: { cell: [3, 4] } });
});

test('who comes back to a battle meets nobody who has left it', () => {
  const lone = { kind: 'commander', state: 'left' };
  open({ n: 4, replayed: true, units: [squad('a1', 3), squad('a2', 4, { state: 'left' }), squad('a3', 5, lone)] });
  war.cmd({ op: 'skill', unitId: 'a3' });
  expect(answers.at(-1)).toMatchObject({ type: 'warSkill', ok: false, reason: 'HURT' });
  expect(Object.keys(told())).toEqual(['a1']);
  play({ n: 5, join: [squad('a2', 2)] });
  expect(told()).toMatchObject({ a2: { cell: [3, 2], state: 'move' } });
});

test('a squad that comes aboard a ship is where that is', () => {
  const ship = { id: 's1', side: 'a', pos: [3, 2], units: ['a1'] };
  open({ field: { terrain: 'sea' }, units: [squad('a1', 2), squad('b1', 12)], ships: [ship] });
  const aboard = (id: string, more = {}) => squad(id, 0, { pos: null, ...more });
  const come = { id: 's2', side: 'a', pos: [5, 1], units: ['a3'] };
  play({ n: 1, join: [aboard('a2', { ship: 's1' }), aboard('a3')], ships: [come] });
  expect(told()).toMatchObject({ a2: { cell: [3, 2] }, a3: { cell: [5, 1] } });
});

test('whoever was on the way when the picture stood still has arrived, and squads still marching in go on', () => {
  open({ stepMs: 100, units: [squad('a1', 3), squad('b1', 12)] });
  play({ n: 1, units: [{ id: 'a1', pos: [3, 6] }] }, 0.05);
  pass(150);
  play({ n: 2 }, 0.05);
  expect(told()).toMatchObject({ a1: { cell: [3, 6] } });

  open({ enter: true, units: [squad('a1', 3), squad('b1', 12)] });
  play({ n: 1 }, 0.5);
  expect(told()).toMatchObject({ a1: { cell: [3, 3], state: 'idle' } });
});

test('a step that names somebody twice is taken in its order', () => {
  const gate = { id: 'g', kind: 'gate', side: 'b', pos: [3, 9], hp: 100 };
  open({ field: { terrain: 'siege' }, buildings: [gate], units: [squad('a1', 3)] });
  play({
    n: 1,
    units: [
      { id: 'a1', pos: [3, 4], hp: 90 },
      { id: 'a1', hp: 70 },
    ],
    buildings: [
      { id: 'g', hp: 50 },
      { id: 'g', hp: 0 },
    ],
  });
  expect(told()).toMatchObject({ a1: { cell: [3, 4], hp: 70 } });
  expect(sounds).toContain('war_gate_break');
});

test('who waits on a ship off an island comes where the host says; at sea a deck is place enough', () => {
  const at = (terrain: string) => {
    const ships = [{ id: 's1', side: 'a', pos: [3, 1], units: ['a1', 'a2'] }];
    open({ field: { terrain }, ships, units: [squad('a1', 3), squad('a2', 0, { pos: null }), squad('b1', 12)] });
  };
  at('island');
  play({ n: 1, ships: [{ id: 's1', pos: [4, 1] }] });
  expect(told()).toMatchObject({ a2: { cell: null } });
  play({ n: 2, join: [squad('a2', 5)] });
  expect(told()).toMatchObject({ a2: { cell: [3, 5] } });
  at('sea');
  expect(told()).toMatchObject({ a2: { cell: [3, 1] } });
  play({ n: 1, join: [squad('a3', 0, { pos: null, ship: 's1' })] });
  expect(told()).toMatchObject({ a3: { cell: [3, 1] } });

  // Who was left out of the line-up does not fight.
  const ships = [{ id: 's1', side: 'a', pos: [3, 1], units: ['a1', 'a2'] }];
  open({ phase: 'deploy', field: { terrain: 'sea' }, ships, units: [squad('a1', 1), squad('a2', 1), squad('b1', 12)] });
  war.cmd({ op: 'deploy', units: [{ id: 'a2', pos: null }] });
  war.cmd({ op: 'start' });
  play({ n: 1, ships: [{ id: 's1', pos: [4, 1] }] });
  expect(told()).toMatchObject({ a1: { cell: [4, 1] }, a2: { cell: null } });
});

test('a skill may be named in either field', () => {
  open({ units: [squad('a1', 3, { kind: 'commander' }), squad('b1', 5)] });
  play({ n: 1, skills: [{ commander: 'a1', skillId: 'star', targets: ['b1'] }] });
  expect(el.textContent).toContain('星');
});

test('a battle that is over opens quietly', () => {
  const field = { terrain: 'island' };
  open({ phase: 'done', field, units: [squad('a1', 3), squad('b1', 12)] });
  war.bench(600);
  expect(sounds).toEqual([]);
  expect(answers.map(({ type }) => type)).not.toContain('warIntroDone');
});

test('who shoots is heard, whether or not the step tells of the shot', () => {
  const target = { state: 'shoot', target: 'b1' };
  open({ units: [squad('a1', 5, { kind: 'archer' }), squad('a2', 4, { kind: 'cannon' }), squad('b1', 8)] });
  play({
    n: 1,
    units: [{ id: 'a1', ...target }],
    shots: [
      { from: 'a2', to: [3, 8], at: 0 },
      { from: 'x', to: 'b1' },
    ],
  });
  war.bench(60);
  const all = ['war_bow', 'war_arrows', 'war_arrow_hit', 'war_cannon', 'war_explode'];
  expect(sounds).toEqual(expect.arrayContaining(all));
});

test('the capture point goes to whom the step names, also when its event names nobody', () => {
  const teams = [
    { id: 'red', side: 'b' },
    { id: 'blue', side: 'b' },
  ];
  open({ teams, field: { capture: { pos: [4, 7] } }, capture: { by: 'red', progress: 0.9 }, units: [] });
  play({ n: 1, capture: { holder: 'blue', by: null }, events: [{ kind: 'captured', team: 'blue' }] });
  play({ n: 2, capture: { holder: 'red', by: null }, events: [{ kind: 'captured' }] });
  expect(answers.filter(({ type }) => type === 'warCapture').at(-1)).toMatchObject({ holder: 'red', by: null });
});

test('an army is called routed once, when all of it runs', () => {
  open({ units: [squad('b1', 9), squad('b2', 10), squad('b3', 0, { pos: null }), squad('a1', 3)] });
  const routs = () => sounds.splice(0).filter((name) => name === 'war_rout').length;
  const run = (n: number, id: string) => play({ n, units: [{ id, state: 'rout' }], events: [{ kind: 'rout', id }] });
  run(1, 'b1');
  expect(routs()).toBe(0);
  run(2, 'b2');
  run(3, 'b2');
  expect(routs()).toBe(1);
});

test('who only watches reads which side did what, and hears no defeat', () => {
  open({ spectator: true, units: [squad('a1', 3), squad('b1', 9)] });
  play({ n: 1, units: [{ id: 'a1', state: 'rout' }], events: [{ kind: 'rout', id: 'a1' }] });
  expect(el.textContent).toContain('甲方溃退！');
  war.cmd({ op: 'end', winner: 'b' });
  war.bench(30);
  expect(el.textContent).toContain('乙方胜利！');
  expect(sounds).toContain('war_victory');
});

test('a building that was told broken stays so until its hit points change', () => {
  const wall = { id: 'w', kind: 'wall', side: 'b', pos: [3, 9], hp: 100 };
  open({ field: { terrain: 'siege' }, buildings: [wall], units: [squad('a1', 3)] });
  const falls = (n: number, update: object) => {
    play({ n, buildings: [{ id: 'w', ...update }] }, 1.1);
    return sounds.splice(0).filter((name) => name === 'war_collapse').length;
  };
  expect([{ state: 'broken' }, { burning: true }, { hp: 80 }, { hp: 0 }].map((one, i) => falls(i + 1, one))).toEqual([
    1, 0, 0, 1,
  ]);
});

test('a note tells how many of a rise came back, and how many are new', () => {
  open({ units: [squad('a1', 3)] });
  const side = { start: 100, alive: 50, routed: 10 };
  play({ n: 1, forces: { a: side, b: side } });
  play({ n: 2, forces: { a: side, b: { start: 100, alive: 55, routed: 7 } } }, 0.1);
  expect(el.textContent).toContain('溃兵归队 +3');
  expect(el.textContent).toContain('援兵 +2');
});

test('the battle in the guide for hosts is fought when it is copied', () => {
  const [, battle = ''] = /^```js\n(const squad[\s\S]*?)^```/m.exec(guide)!;
  const quil = {
    war: war.cmd,
    warStep: (steps: Outside[]) => war.cmd({ op: 'step', steps }),
    warEnd: (result: Outside) => war.cmd({ op: 'end', ...result }),
  };
  new Function('Quil', 'setTimeout', battle)(quil, (act: () => void, ms: number) => {
    war.bench((60 * ms) / 1000);
    expect(answers.at(-1)).toEqual({ type: 'warStepDone', n: 3 });
    act();
  });
  war.bench(60 * 5);
  expect(told()).toMatchObject({ u1: { dead: false }, u2: { cell: [4, 6] }, u9: { dead: true } });
  expect(answers.at(-1)).toEqual({ type: 'warDone', winner: 'a' });
});
