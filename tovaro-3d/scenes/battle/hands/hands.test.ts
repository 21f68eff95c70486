import type { Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import { tapAt } from '../../../services/input/test-fingers.ts';
import type { WarScene } from '../api.ts';
import { heroUnit } from '../camera/camera.ts';
import { cellPos } from '../grid.ts';
import { liftU, unitAtCell, unitWorld } from '../places.ts';
import { createWarScene } from '../scene.ts';
import { testBattle } from '../test-battle.ts';
import { warTapAt } from './taps.ts';

drawNothing();

type Answer = Record<string, unknown> & { type: string };
type Point = readonly [x: number, y: number];

let war: WarScene;
let answers: Answer[] = [];
let canvas: HTMLCanvasElement;
/** Where each cell is on the page, found by tapping. */
const pixels = new Map<string, Point>();

const squad = (id: string, x: number, y: number, more = {}) => ({
  id,
  side: id[0],
  kind: 'infantry',
  hp: 10,
  hpMax: 10,
  men: 10,
  menMax: 10,
  pos: [x, y],
  ...more,
});
const open = (more: object) => {
  war.cmd({ op: 'open', id: 1, mySide: 'a', phase: 'battle', stepMs: 1000, units: [], ...more });
  war.bench(2);
  answers.splice(0);
};

function finger(type: string, [clientX, clientY]: Point, pointerId = 1): void {
  canvas.dispatchEvent(new PointerEvent(type, { pointerId, clientX, clientY, button: 0, bubbles: true }));
}
function tap([x, y]: Point): Answer[] {
  tapAt(canvas, { x, y });
  return answers.splice(0).filter(({ type }) => type !== 'warUnits');
}
const at = (x: number, y: number) => pixels.get(`${x},${y}`)!;
const tapped = (x: number, y: number) => tap(at(x, y)).filter(({ type }) => type !== 'warTap');

beforeEach(() => {
  const el = document.createElement('div');
  el.style.cssText = 'position:fixed;left:0;top:0;width:420px;height:420px';
  document.body.append(el);
  war = createWarScene(el, { quality: 'low', onOut: (answer) => void answers.push(answer) })!;
  war.setPaused(true);
  canvas = el.querySelector('canvas')!;
  if (pixels.size > 0) return;
  open({});
  for (let y = 2; y < 420; y += 5)
    for (let x = 2; x < 420; x += 5) {
      const target = tap([x, y])[0]?.target as { cell: number[] } | undefined;
      const key = target?.cell.join();
      // The first point that hits a cell is at its edge.
      if (key && !pixels.has(key)) pixels.set(key, [x + 6, y + 4]);
    }
});

afterEach(() => {
  war.dispose();
  answers = [];
  document.body.replaceChildren();
});

test('with a squad selected a tap walks, attacks or chases, else it selects', () => {
  open({ units: [squad('a1', 3, 5), squad('a2', 5, 5), squad('b1', 3, 6), squad('b2', 6, 11)] });
  expect(tapped(3, 5)).toEqual([{ type: 'warSelect', unitId: 'a1' }]);
  expect(tapped(2, 8)).toEqual([{ type: 'warMove', unitId: 'a1', cell: [2, 8] }]);
  expect(tapped(3, 6)).toEqual([{ type: 'warAttack', unitId: 'a1', targetId: 'b1' }]);
  expect(tapped(6, 11)).toEqual([{ type: 'warAttack', unitId: 'a1', targetId: 'b2' }]);
  expect(tapped(5, 5)).toEqual([{ type: 'warSelect', unitId: 'a2' }]);
  expect(tapped(5, 5)).toEqual([{ type: 'warSelect', unitId: null }]);
  for (const watched of [{ spectator: true }, { phase: 'done' }]) {
    open({ units: [squad('a1', 3, 5)], ...watched });
    expect(tapped(3, 5)).toEqual([]);
  }
});

test('a finger takes a squad along, and asks for its new place', () => {
  open({ phase: 'deploy', units: [squad('a1', 2, 2), squad('a2', 5, 2), squad('b1', 3, 11)] });
  const drag = (from: Point, to: Point) => {
    finger('pointerdown', from);
    finger('pointermove', to);
    // A second finger does not steer it.
    finger('pointermove', [5, 5], 2);
    finger('pointerup', to);
    return answers.splice(0).filter(({ type }) => type !== 'warUnits');
  };
  expect(drag(at(2, 2), at(3, 1))).toEqual([{ type: 'warPlace', unitId: 'a1', cell: [3, 1] }]);
  expect(drag(at(2, 2), at(5, 2))).toEqual([{ type: 'warPlace', unitId: 'a1', cell: [5, 2], swapWith: 'a2' }]);
  expect(drag(at(2, 2), at(3, 7))).toEqual([{ type: 'warUnplace', unitId: 'a1' }]);
  expect(tap(at(2, 2)).at(-1)).toEqual({ type: 'warSelect', unitId: 'a1' });
  // A second finger drops the squad where it was, and zooms.
  finger('pointerdown', at(2, 2));
  finger('pointermove', at(3, 1));
  finger('pointerdown', at(5, 5), 2);
  finger('pointermove', at(5, 6), 2);
  finger('pointerup', at(5, 6), 2);
  finger('pointerup', at(3, 1));
  expect(answers.splice(0)).toEqual([]);
  war.resetView();
  war.bench(200);
  const [x, y] = at(4, 8);
  for (const phase of ['move', 'drop']) war.cmd({ op: 'drag', unitId: 'a1', x, y, phase });
  expect(answers.splice(0)).toEqual([]);
  open({ phase: 'deploy', spectator: true, units: [squad('a1', 2, 2)] });
  const [there, down] = at(3, 1);
  war.cmd({ op: 'drag', unitId: 'a1', x: there, y: down, phase: 'drop' });
  expect(answers.splice(0)).toEqual([]);
  open({ phase: 'deploy', deploy: { editable: false }, units: [squad('a1', 2, 2)] });
  expect(drag(at(2, 2), at(3, 1))).toEqual([]);
  expect(war.isCustom()).toBe(true);
});

test('on a wall a finger means whom it touches there, not what lies behind', () => {
  war.dispose();
  const wall = { id: 'w', side: 'b', kind: 'wall', level: 3, pos: [0, 10], w: 8, hp: 9, hpMax: 9 };
  const guards = [2, 3, 4, 5].map((x) => squad(`b${x}`, x, 10));
  const field = { terrain: 'city' };
  const record = { mySide: 'b', phase: 'deploy', field, buildings: [wall], units: guards };
  const { s, war: city } = testBattle(
    record,
    { onOut: (answer) => void answers.push(answer) },
    'width:390px;height:844px',
  );
  war = city;
  war.bench(2);
  canvas = s.renderer.domElement;
  for (const { id } of guards) {
    const u = s.units.get(id)!;
    const seen = s.root.localToWorld(unitWorld(s, u).setY(liftU(s, u) + 0.3)).project(s.camera);
    answers = [];
    const [told] = tap([195 * (1 + seen.x), 422 * (1 - seen.y)]);
    expect(told).toMatchObject({ type: 'warTap', target: { id } });
    // The camera follows whom one taps.
    war.resetView();
    war.bench(100);
  }
});

test('with a squad selected, a tap anywhere on a tower or a gate attacks it', () => {
  war.dispose();
  const building = (id: string, kind: string, x: number) => ({
    id,
    side: 'b',
    kind,
    pos: [x, 8],
    w: 1,
    hp: 9,
    hpMax: 9,
  });
  const buildings = [building('tower', 'arrow_tower', 5), building('gate', 'gate', 2), building('wall', 'wall', 0)];
  const { s, war: siege } = testBattle(
    { field: { terrain: 'siege' }, units: [squad('a1', 4, 5), squad('b1', 7, 12), squad('b2', 0, 9)], buildings },
    { onOut: (answer) => void answers.push(answer) },
    'width:390px;height:844px',
  );
  war = siege;
  war.bench(60);
  canvas = s.renderer.domElement;
  const meant = [
    [5, 0.3],
    [5, 3.4],
    [2, 2],
    // The field behind the tower, and beside it.
    [5, 0, 10],
    [7, 0],
    // A squad that one sees over the wall.
    [0, 0, 9],
  ].map(([x, high, y = 8]) => {
    war.cmd({ op: 'select', unitId: 'a1' });
    war.bench(120);
    answers = [];
    const at = s.root.localToWorld(cellPos(s.grid, x!, y).setY(high!)).project(s.camera);
    return tap([195 * (1 + at.x), 422 * (1 - at.y)]).map(({ type, targetId, cell }) => targetId ?? cell ?? type);
  });
  expect(meant.map((answer) => answer[1])).toEqual(['tower', 'tower', 'gate', [5, 10], [7, 8], 'b2']);
});

test.each([
  ['behind', 12, 'gate'],
  ['on', 10, 'b1'],
] as const)('a defender %s his own gate attacks who stands before it, though it hides him', (_, row, seen) => {
  war.dispose();
  const gate = { id: 'gate', side: 'b', kind: 'gate', pos: [3, 10], w: 2, hp: 9, hpMax: 9 };
  const { s, war: siege } = testBattle(
    {
      mySide: 'b',
      field: { terrain: 'siege' },
      units: [squad('b1', 3, row, { kind: 'archer' }), squad('a1', 3, 9)],
      buildings: [gate],
    },
    { onOut: (answer) => void answers.push(answer) },
    'width:390px;height:844px',
  );
  war = siege;
  war.cmd({ op: 'select', unitId: 'b1' });
  war.bench(120);
  canvas = s.renderer.domElement;
  answers = [];
  const feet = s.root.localToWorld(cellPos(s.grid, 3, 9)).project(s.camera);
  const point = [195 * (1 + feet.x), 422 * (1 - feet.y)] as const;
  expect(tap(point)[1]).toMatchObject({ type: 'warAttack', targetId: 'a1' });
  // Without a squad to lead there, his ring does not show, and one means what one sees.
  war.cmd({ op: 'select', unitId: null });
  answers = [];
  expect(tap(point)[0]).toMatchObject({ target: { id: seen } });
});

test('with a squad selected, a tap on an enemy who stands on a wall attacks him, and below or beside him the wall', () => {
  war.dispose();
  const wall = { id: 'wall', side: 'b', kind: 'wall', pos: [2, 8], w: 4, hp: 9, hpMax: 9 };
  const { s, war: siege } = testBattle(
    {
      field: { terrain: 'siege' },
      units: [squad('a1', 4, 7), squad('a2', 1, 7, { kind: 'ladder' }), squad('b1', 4, 8)],
      buildings: [wall],
    },
    { onOut: (answer) => void answers.push(answer) },
    'width:390px;height:844px',
  );
  war = siege;
  war.bench(60);
  canvas = s.renderer.domElement;
  const high = s.grid.wallTop.get(4)!;
  const meant = (selected: string, [x, y = 8, up = high]: number[]) => {
    war.cmd({ op: 'select', unitId: selected });
    war.bench(120);
    answers = [];
    const at = s.root.localToWorld(cellPos(s.grid, x!, y).setY(up)).project(s.camera);
    return tap([195 * (1 + at.x), 422 * (1 - at.y)]).map(({ type, targetId, cell }) => targetId ?? cell ?? type)[1];
  };
  const places = [[3.8], [4], [4.2], [4.4, 8, high + 1.1], [2], [4, 7.72, 0.5 * high]];
  expect(places.map((place) => meant('a1', place))).toEqual(['b1', 'b1', 'b1', 'b1', 'wall', 'wall']);
  // A ladder leans against the wall, whoever stands on it.
  expect(meant('a2', [4])).toBe('wall');
});

test('a finger on a pet means its squad, not whoever stands behind or before it, and takes that along', () => {
  war.dispose();
  const led = (id: string, x: number, y: number, kind: string) => squad(id, x, y, { kind, general: { name: id } });
  const units = [led('a1', 3, 3, 'infantry'), led('a2', 3, 2, 'archer'), led('a3', 5, 2, 'cavalry_elephant')];
  const { s, war: shared } = testBattle(
    { phase: 'deploy', units },
    { onOut: (answer) => void answers.push(answer) },
    'width:390px;height:844px',
  );
  war = shared;
  war.bench(200);
  canvas = s.renderer.domElement;
  for (const [id, high] of [
    ['a1', 1],
    ['a2', 1],
    ['a3', 3],
  ] as const) {
    const { petAt, cur } = s.units.get(id)!;
    const seen = (place: Vector3): Point => {
      const { x, y } = s.root.localToWorld(place).project(s.camera);
      return [195 * (1 + x), 422 * (1 - y)];
    };
    const at = seen(petAt!.clone().setY(high));
    const [here, there] = [cur.x, cur.x + 1].map((x) => seen(cellPos(s.grid, x, cur.y))) as [Point, Point];
    finger('pointerdown', at);
    finger('pointermove', [at[0] + there[0] - here[0], at[1] + there[1] - here[1]]);
    expect(s.hands.drag).toMatchObject({ unitId: id, cell: [cur.x + 1, cur.y] });
    finger('pointercancel', at);
  }
});

test('what was selected for the fight shows its orders at once, and after the result nobody takes any', () => {
  open({ phase: 'deploy', units: [squad('a1', 3, 3), squad('a2', 5, 3), squad('b1', 3, 12)] });
  const tip = () =>
    [...canvas.parentElement!.querySelectorAll('div')]
      .filter(({ textContent }) => textContent.startsWith('已选'))
      .at(-1)
      ?.checkVisibility({ visibilityProperty: true }) ?? false;
  tap(at(3, 3));
  expect(tip()).toBe(false);
  war.cmd({ op: 'start' });
  expect(tip()).toBe(true);
  war.resetView();
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(2);
  expect(answers.splice(0)).toContainEqual({ type: 'warSelect', unitId: null });
  expect(tip()).toBe(false);
  war.bench(200);
  expect([...tapped(3, 3), ...tapped(5, 8), ...tapped(3, 12)]).toEqual([{ type: 'warDone', winner: 'a' }]);
  war.cmd({ op: 'select', unitId: 'a1' });
  war.cmd({ op: 'order', unitId: 'a1', order: 'move', cell: [6, 3] });
  expect(JSON.stringify(answers)).not.toContain('"selected":true');
  expect(JSON.stringify(answers)).not.toContain('"stance":"move"');
});

test('friends fight on the same side, but each player leads only the own squads', () => {
  war.dispose();
  const pet = { kind: 'commander', general: { name: 'Mali', color: 'pink' } };
  const units = [
    squad('a1', 1, 3, { ...pet, mine: false }),
    // Many servers leave out what is false.
    squad('a2', 3, 3),
    squad('a3', 5, 3, { mine: true }),
    squad('a4', 6, 3, { ...pet, mine: true }),
    squad('b1', 4, 6),
  ];
  const { s, war: shared } = testBattle({ units }, { onOut: (answer) => void answers.push(answer) });
  war = shared;
  expect(heroUnit(s)?.id).toBe('a4');
  war.cmd({ op: 'select', unitId: 'a2' });
  expect(s.hands.selected).toBeNull();
  // A friend who is tapped does not take the picture away.
  war.cmd({ op: 'select', unitId: 'a3' });
  war.bench(120);
  const friend = s.root.localToWorld(unitWorld(s, s.units.get('a2')!)).project(s.camera);
  const box = s.el.getBoundingClientRect();
  answers.splice(0);
  warTapAt(s, box.left + ((friend.x + 1) / 2) * box.width, box.top + ((1 - friend.y) / 2) * box.height);
  expect(answers).toMatchObject([{ type: 'warTap', target: { id: 'a2' } }]);
  expect([s.hands.selected, s.cam.focus]).toEqual(['a3', 'a3']);
  war.cmd({ op: 'order', unitId: 'all', order: 'hold' });
  war.cmd({ op: 'manual', unitId: 'a2', manual: true });
  expect([...s.units.values()].map(({ stance }) => stance)).toEqual([null, null, 'hold', 'hold', null]);
  expect(s.units.get('a2')!.manual).toBe(false);
  war.cmd({ op: 'skill', unitId: 'a1' });
  expect(answers.at(-1)).toMatchObject({ type: 'warSkill', ok: false, reason: 'NOT_MINE' });
  const flashes = (n: number, commander: string) => {
    war.cmd({ n, skills: [{ commander, skill: 'star', targets: ['b1'] }] });
    war.bench(130);
    return s.layers.effects.innerHTML.includes('conic-gradient');
  };
  expect([flashes(1, 'a1'), flashes(2, 'a4')]).toEqual([false, true]);
});

test('whoever falls or runs is no longer selected', () => {
  open({ units: [squad('a1', 3, 3), squad('a2', 5, 0), squad('b1', 3, 12)] });
  for (const [unitId, state] of [
    ['a1', 'dead'],
    ['a2', 'rout'],
  ]) {
    war.cmd({ op: 'select', unitId });
    war.cmd({ n: unitId === 'a1' ? 1 : 2, units: [{ id: unitId, state }] });
    war.bench(130);
    expect(answers.splice(0)).toContainEqual({ type: 'warSelect', unitId: null });
  }
});

test('a battle that is opened anew tells that nobody is selected any more', () => {
  const units = [squad('a1', 3, 3), squad('b1', 3, 12)];
  open({ units });
  war.cmd({ op: 'select', unitId: 'a1' });
  answers.splice(0);
  war.cmd({ op: 'open', id: 1, mySide: 'a', phase: 'battle', n: 4, units });
  expect(answers.filter(({ type }) => type === 'warSelect')).toEqual([{ type: 'warSelect', unitId: null }]);
});

test('a squad in the air when the battle ends asks for nothing', () => {
  open({ phase: 'deploy', units: [squad('a1', 2, 2), squad('b1', 3, 11)] });
  finger('pointerdown', at(2, 2));
  finger('pointermove', at(3, 1));
  war.cmd({ op: 'end', winner: 'b' });
  finger('pointerup', at(3, 1));
  expect(answers.splice(0)).toEqual([]);
});

test('an order stands against the older step of the server, and then gives way', () => {
  open({ units: [squad('a1', 3, 3, { kind: 'cavalry_horse' }), squad('b1', 3, 12)] });
  const cellAfter = (step: Record<string, unknown>) => {
    war.cmd(step);
    war.bench(60);
    const told = answers.splice(0).filter(({ type }) => type === 'warUnits');
    const units = told.at(-1)!.units as { id: string; cell: unknown }[];
    return units.find(({ id }) => id === 'a1')!.cell;
  };
  war.cmd({ op: 'order', unitId: 'a1', order: 'move', cell: [6, 3] });
  expect(cellAfter({ n: 1, units: [{ id: 'a1', pos: [2, 3] }] })).toEqual([6, 3]);
  war.cmd({ op: 'order', unitId: 'a1', order: 'hold' });
  const held = cellAfter({ n: 2, units: [{ id: 'a1', pos: [1, 3] }] });
  expect(held).not.toEqual([1, 3]);
  war.bench(60);
  expect(cellAfter({ n: 3, units: [{ id: 'a1', pos: [1, 3] }] })).toEqual([1, 3]);
});

test('a squad aboard is met and told where its ship is, though steps tell only of the ship', () => {
  const ship = { id: 's1', side: 'a', kind: 'warship', heading: 90, hp: 10, hpMax: 10, pos: [3, 4], units: ['a1'] };
  const field = { terrain: 'sea', cols: 8, rows: 14 };
  const { s, war: shared } = testBattle(
    { stepMs: 1000, field, units: [squad('a1', 3, 4)], ships: [ship, { ...ship, id: 's2', pos: [6, 8], units: [] }] },
    { onOut: (answer) => void answers.push(answer) },
  );
  war = shared;
  war.bench(60);
  war.cmd({ op: 'step', steps: [{ n: 1, ships: [{ id: 's1', pos: [1, 8] }] }] });
  war.bench(30);
  // It stands on the deck while its ship sails.
  expect(s.units.get('a1')!.walking).toBe(0);
  war.bench(210);
  expect([unitAtCell(s, [3, 4]), unitAtCell(s, [1, 8])?.id]).toEqual([null, 'a1']);
  expect(answers.filter(({ type }) => type === 'warUnits').at(-1)).toMatchObject({ units: [{ cell: [1, 8] }] });
  // Nor does it walk about on a deck that it has boarded.
  war.cmd({ op: 'step', steps: [{ n: 2, events: [{ kind: 'board', from: 's1', to: 's2' }] }, { n: 3 }] });
  war.bench(100);
  expect([s.units.get('a1')!.walking, unitAtCell(s, [6, 8])?.id]).toEqual([0, 'a1']);
});
