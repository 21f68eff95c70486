import { Matrix4, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import type { Quality } from '../../../core/quality.ts';
import { drawNothing } from '../../../core/test-drawing.ts';
import type { WarScene } from '../api.ts';
import { fling, killSoldier } from '../fight/losses.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { squadAt, testBattle } from '../test-battle.ts';
import { cmdDown } from './commander.ts';
import { assignLods } from './detail.ts';
import { soldierMatrix } from './poses.ts';

drawNothing();

let war: WarScene;
let s: BattleState;

const pet = { kind: 'commander', general: { name: 'Mali', color: 'pink', look: { form: 'sprite' } } };

function open(units: object[], quality: Quality = 'medium', more = {}): void {
  ({ s, war } = testBattle({ stepMs: 2000, units, ...more }, { quality }));
  war.bench(1);
}
afterEach(() => {
  war.dispose();
  document.body.replaceChildren();
});

const of = (id: string): SquadState => s.units.get(id)!;
const seconds = (count: number) => war.bench(Math.round(60 * count));
const cell = (u: SquadState) => [u.cur.x, u.cur.y].map((at) => Math.round(100 * at) / 100);

/** Where a figure is drawn now, and how far it leans. */
function drawn(u: SquadState, figure = u.soldiers[0]!) {
  const place = new Matrix4();
  soldierMatrix(s, u, figure, s.clock.now, place);
  const up = new Vector3().setFromMatrixColumn(place, 1);
  return { at: new Vector3().setFromMatrixPosition(place), up: up.y / Math.max(1e-9, up.length()), size: up.length() };
}

test('squads walk evenly, run from the field, and guns back up with their front to the enemy', () => {
  const units = [
    squadAt('a1', 1, 3),
    squadAt('a2', 3, 1),
    squadAt('a3', 5, 2, { kind: 'catapult' }),
    squadAt('b1', 5, 4),
  ];
  open(units);
  const moved = [
    { id: 'a1', pos: [1, 5], state: 'move' },
    { id: 'a2', state: 'rout' },
    { id: 'a3', pos: [5, 1], state: 'move' },
  ];
  war.cmd({ n: 1, units: moved });
  seconds(1);
  expect(cell(of('a1'))[1]).toBeCloseTo(4, 1);
  expect(of('a1').shown!.y).toBeCloseTo(4 - 0.14, 1);
  expect(cell(of('a2'))).toEqual([3, 1]);
  expect(of('a3').yaw).toBeCloseTo(Math.PI / 2, 2);
  expect(Math.sin(of('a2').yaw)).toBeCloseTo(-1, 1);
  // Feet and wheels follow the way.
  expect(of('a1').walked).toBeCloseTo(2.4 * (1 - 0.14), 1);
  seconds(2);
  expect(of('a2').cur.y).toBeCloseTo(0.1, 1);
  seconds(4);
  expect([of('a2').gone, of('a2').dead, of('a1').walking]).toEqual([true, false, 0]);
  expect(of('a1').still).toBeGreaterThan(3);
});

test('whoever is left of a squad is seen with its flag, and nobody stands outside its ranks', () => {
  open([squadAt('a1', 1, 3, { men: 3, menMax: 100 }), squadAt('a2', 3, 3, { men: 500, menMax: 100 })]);
  const standing = (id: string) => of(id).soldiers.filter(({ slot }) => slot >= 0).length;
  expect([standing('a1'), standing('a2')]).toEqual([1, 12]);
  fling(s, of('a1'), s.clock.now, 2, new Vector3(0, 0, 1));
  expect(standing('a1')).toBe(1);
  for (let look = 0; look < 10; look++) {
    war.cmd({ op: 'aftermath', winner: 'b' });
    seconds(1.3);
  }
  expect(standing('a1')).toBe(1);
});

test.each([
  ['hit points are gone, men were never told', { men: undefined }, { hp: 0 }, [true, 0]],
  ['men are rounded to none', {}, { hp: 1, men: 0 }, [false, 1]],
  ['only men are told', { hp: undefined }, { men: 0 }, [true, 0]],
  ['men have come back', { hp: 3, men: 3 }, { hp: 12, men: 12 }, [false, 12]],
] as const)('a squad lives while anything is left of what the server counts: %s', (_, record, update, expected) => {
  open([squadAt('a1', 1, 3, record)]);
  war.cmd({ n: 1, units: [{ id: 'a1', ...update }] });
  seconds(2.2);
  expect([of('a1').dead, of('a1').soldiers.filter(({ slot }) => slot >= 0).length]).toEqual(expected);
});

test('elephants throw whom the server lets them fight, but nobody to whom they are only sent', () => {
  open([squadAt('a1', 3, 3, { kind: 'cavalry_elephant' }), squadAt('b1', 5, 5), squadAt('b2', 3, 11)], 'medium', {
    buildings: [{ id: 'g', side: 'b', kind: 'gate', pos: [3, 9], hp: 9 }],
  });
  const fallen = (id: string) => of(id).soldiers.filter(({ slot }) => slot < 0).length;
  war.cmd({ n: 1, units: [{ id: 'a1', state: 'fight', target: 'b1' }] });
  seconds(1.5);
  expect(fallen('b1')).toBeGreaterThan(0);
  war.cmd({ op: 'order', unitId: 'a1', order: 'attack', targetId: 'b2' });
  seconds(3);
  expect(fallen('b2')).toBe(0);
  const stomp = vi.spyOn(s.fx, 'shockwave');
  war.cmd({ op: 'order', order: 'attack', unitId: 'a1', targetId: 'g' });
  seconds(1.5);
  expect(stomp).not.toHaveBeenCalled();
});

test('elephants whom the player sends against a wide wall storm it at its end, too', () => {
  open([squadAt('a1', 0, 8, { kind: 'cavalry_elephant' })], 'medium', {
    buildings: [{ id: 'w', side: 'b', kind: 'wall', pos: [0, 9], w: 8, hp: 9 }],
  });
  const stomp = vi.spyOn(s.fx, 'shockwave');
  war.cmd({ op: 'order', order: 'attack', unitId: 'a1', targetId: 'w' });
  war.cmd({ n: 1, units: [{ id: 'a1', state: 'fight', target: 'w' }] });
  seconds(1.9);
  expect(stomp).toHaveBeenCalled();
});

test('elephants that come back upon a foe throw nobody before they are there', () => {
  open([squadAt('a1', 3, 4, { kind: 'cavalry_elephant' }), squadAt('b1', 3, 5, { side: 'b' })]);
  war.cmd({ n: 1, units: [{ id: 'a1', state: 'fight', target: 'b1' }] });
  seconds(1);
  war.cmd({ op: 'order', order: 'move', unitId: 'a1', cell: [3, 0] });
  seconds(4);
  const stomp = vi.spyOn(s.fx, 'shockwave');
  war.cmd({ op: 'order', order: 'attack', unitId: 'a1', targetId: 'b1' });
  seconds(0.8);
  expect(stomp).not.toHaveBeenCalled();
});

test('elephants that fight somebody behind a wall go on when the player tells them to stay', () => {
  open([squadAt('a1', 3, 4, { kind: 'cavalry_elephant' }), squadAt('b1', 3, 7, { side: 'b' })]);
  war.cmd({ n: 1, units: [{ id: 'a1', state: 'fight', target: 'b1' }] });
  seconds(1);
  war.cmd({ op: 'order', order: 'hold', unitId: 'a1' });
  const stomp = vi.spyOn(s.fx, 'shockwave');
  seconds(2.5);
  expect(stomp).toHaveBeenCalled();
});

test.each(['commander', 'infantry'])('the flag of a victorious %s leaves the face of its pet free', (kind) => {
  open([squadAt('a1', 3, 5, { ...pet, kind })]);
  war.cmd({ op: 'end', winner: 'a' });
  seconds(4);
  const cloth = new Matrix4();
  s.overlays.marks.flags.mesh.getMatrixAt(0, cloth);
  const across = (at: Vector3) => s.root.localToWorld(at).applyMatrix4(s.camera.matrixWorldInverse).x;
  const face = across(of('a1').petAt!.clone());
  for (const end of [0, 0.75]) expect(across(new Vector3(end, 0, 0).applyMatrix4(cloth)) - face).toBeGreaterThan(0.6);
});

test.each([
  ['an upright', 'width:40px;height:60px'],
  ['a wide', 'width:60px;height:30px'],
])('a victor shows his whole flag on %s phone', (_, size) => {
  ({ s, war } = testBattle({ stepMs: 2000, units: [squadAt('a1', 3, 5, pet)] }, { quality: 'medium' }, size));
  war.cmd({ op: 'end', winner: 'a' });
  seconds(4);
  const cloth = new Matrix4();
  s.overlays.marks.flags.mesh.getMatrixAt(0, cloth);
  const flies = new Vector3(1, 0, 0).transformDirection(cloth.premultiply(s.root.matrixWorld));
  expect(Math.abs(flies.transformDirection(s.camera.matrixWorldInverse).x)).toBeGreaterThan(0.9);
});

test('the flags of victors stay as they fly, wherever the player looks from', () => {
  open([squadAt('a1', 3, 5), squadAt('a2', 6, 8)]);
  war.cmd({ op: 'end', winner: 'a' });
  seconds(5);
  const cloths = () => [...s.overlays.marks.flags.mesh.instanceMatrix.array.slice(0, 32)].map((at) => at.toFixed(2));
  const before = cloths();
  for (let turn = 0; turn < 6; turn++) {
    s.cam.yaw += 1;
    war.bench(1);
    expect(cloths()).toEqual(before);
  }
});

test('in a crowd of one kind everybody is seen', () => {
  open(Array.from({ length: 100 }, (_, i) => squadAt(`a${i}`, i % 8, Math.floor(i / 8))));
  expect([...s.units.values()].filter(({ soldiers }) => soldiers.some(({ slot }) => slot < 0))).toEqual([]);
});

test('nobody is left as they are while something about them still moves', () => {
  open([squadAt('a1', 1, 3)]);
  const u = of('a1');
  seconds(1);
  expect(u.still).toBeGreaterThan(3);
  const { at } = drawn(u);
  const [first] = u.soldiers as [SquadState['soldiers'][0]];
  Object.assign(first, { downAt: s.clock.now });
  u.still = 0;
  seconds(0.6);
  expect(drawn(u).up).toBeLessThan(0.4);
  expect(u.still).toBe(0);
  seconds(1.2);
  expect([first.downAt, drawn(u).up]).toEqual([null, 1]);
  expect(drawn(u).at.distanceTo(at)).toBe(0);
  expect(u.still).toBeGreaterThan(3);
});

test('squads stand on the wall as long as it stands', () => {
  const wall = { id: 'w', kind: 'wall', side: 'b', pos: [2, 8], w: 3, level: 2, hp: 10, hpMax: 10 };
  open([squadAt('b1', 3, 8)], 'medium', { field: { terrain: 'siege', wallRow: 8 }, buildings: [wall] });
  seconds(1);
  const u = of('b1');
  expect(drawn(u).at.y).toBeCloseTo(s.grid.wallTop.get(3)!);
  war.cmd({ n: 1, buildings: [{ id: 'w', hp: 0 }] });
  for (let frame = 0; frame < 120 && s.grid.wallTop.size > 0; frame++) war.bench(1);
  expect([drawn(u).at.y, u.still]).toEqual([0, 0]);
});

test('details go to the squads that are looked at, as far as they last', () => {
  // The third is smaller, so that a small one further away still fits.
  const row = Array.from({ length: 25 }, (_, i) => squadAt(`a${i}`, 0, i, { men: i === 2 ? 6 : i === 20 ? 5 : 12 }));
  open(row, 'medium', { field: { cols: 1, rows: 25 } });
  const look = (y: number) => {
    s.cam.pano = false;
    const at = s.root.localToWorld(new Vector3((y - 12) * 2.4, 0, 0));
    Object.assign(s.cam, { tx: at.x, tz: at.z, shot: null, past: null });
    s.detail.next = 0;
    s.camera.updateMatrixWorld();
  };
  look(0);
  assignLods(s, s.clock.now);
  const fine = [...s.units.values()].flatMap(({ lod }, i) => (lod === 1 ? i : []));
  expect(fine).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 20]);
});

test('a pet strikes once in each of its blows, never during a cast, and withdraws when it is wounded', () => {
  const fight = { ...pet, state: 'fight', target: 'b1' };
  open([squadAt('a1', 3, 6, fight), squadAt('b1', 3, 7, { ...pet, state: 'idle' })]);
  const [u, foe] = [of('a1'), of('b1')];
  const hits = (time: number) => {
    const at = new Set<number>();
    for (let frame = 0; frame < 60 * time; frame++) {
      war.bench(1);
      at.add(foe.knockedAt);
    }
    return at.size - 1;
  };
  hits(1.2);
  // The first and the last may lie just outside.
  expect(Math.abs(hits(12 / 0.95) - 12)).toBeLessThanOrEqual(1);
  u.castAt = s.clock.now;
  expect(hits(1.2)).toBe(0);
  cmdDown(s, u, s.clock.now + 0.5);
  cmdDown(s, u, s.clock.now + 9);
  seconds(1);
  expect([u.hurtFx, drawn(u, u.general!).up < 0.5]).toEqual([true, true]);
  seconds(2.6);
  expect([u.gone, u.general!.slot]).toEqual([true, -1]);
});

test('engines roll without slipping, raise their ladders, and lose their crews one by one', () => {
  open([squadAt('a1', 1, 3, { kind: 'ladder' }), squadAt('a2', 4, 3, { kind: 'ram' })]);
  const [ladder, ram] = [of('a1'), of('a2')];
  war.cmd({
    n: 1,
    units: [
      { id: 'a1', state: 'climb' },
      { id: 'a2', pos: [4, 4], state: 'move' },
    ],
  });
  seconds(3.5);
  expect(ladder.ladderUp).toBeGreaterThan(0.95);
  expect(ram.wheelTurn).toBeCloseTo((2.4 / (0.4 * 0.85)) % (2 * Math.PI), 1);
  ram.engine!.look = 'broken';
  const falls = new Set<number>();
  war.bench(1);
  for (const { dieAt } of ram.crew) falls.add(dieAt!);
  expect(falls.size).toBe(3);
  seconds(0.6);
  expect(ram.crew.every(({ slot }) => slot < 0)).toBe(true);
});

test.each([
  ['low', 1.5],
  ['medium', 4.4],
] as const)('on %s the fallen lie where they came down for %d seconds', (quality, lies) => {
  open([squadAt('a1', 3, 6)], quality);
  const [thrown, falls] = of('a1').soldiers as [SquadState['soldiers'][0], SquadState['soldiers'][0]];
  killSoldier(s, of('a1'), thrown, s.clock.now, new Vector3(2, 6, 0));
  const { pos } = s.corpses[0]!;
  const from = pos.clone();
  seconds(0.5);
  expect([pos.x, s.corpses[0]!.vel === null]).toEqual([from.x, false]);
  falls.dieAt = s.clock.now;
  seconds(0.6);
  expect(pos.x - from.x).toBeCloseTo(2, 1);
  expect([pos.y, s.corpses.length]).toEqual([0, 2]);
  // It has fallen already.
  seconds(lies - 0.5);
  expect(s.corpses.length).toBe(1);
  seconds(0.6);
  expect(s.corpses.length).toBe(0);
});

test.each(['the server', 'the player'])(
  'a ram that %s sent keeps its front to the gate, and moves to its middle',
  (who) => {
    const gate = { id: 'g', side: 'b', kind: 'gate', pos: [3, 9], hp: 9 };
    open([squadAt('a1', 3, 8, { kind: 'ram', mine: true })], 'medium', { buildings: [gate] });
    if (who === 'the player') war.cmd({ op: 'order', order: 'move', unitId: 'a1', cell: [3, 8] });
    war.cmd({ n: 1, units: [{ id: 'a1', engine: { task: 'ram', target: 'g' } }] });
    seconds(1);
    expect(cell(of('a1'))[0]).toBeGreaterThan(3.1);
    expect(of('a1').yaw).toBeCloseTo(Math.PI / 2, 2);
  },
);

test('a ram looks where the player sends it', () => {
  open([squadAt('a1', 3, 8, { kind: 'ram', mine: true })]);
  war.cmd({ op: 'order', order: 'move', unitId: 'a1', cell: [0, 9] });
  seconds(1);
  expect(Math.cos(of('a1').yaw)).toBeLessThan(-0.9);
  // The server's step finds it half-way.
  war.cmd({ n: 1, units: [{ id: 'a1', pos: [2, 8], state: 'move' }] });
  seconds(1);
  expect(Math.cos(of('a1').yaw)).toBeLessThan(-0.9);
});

test.each([
  ['to attack the gate', { order: 'attack', targetId: 'g' }, { pos: [3, 5], state: 'move', target: 'g' }],
  ['to stay', { order: 'hold' }, { pos: [3, 4], state: 'idle' }],
])('a ram that the player tells %s keeps its front to it while the server corrects its place', (_, order, step) => {
  const gate = { id: 'g', side: 'b', kind: 'gate', pos: [3, 9], w: 2, hp: 9, hpMax: 9 };
  open([squadAt('a1', 3, 4, { kind: 'ram', mine: true })], 'medium', { buildings: [gate] });
  war.cmd({ n: 1, units: [{ id: 'a1', pos: [3, 5], state: 'move' }] });
  seconds(0.4);
  war.cmd({ op: 'order', unitId: 'a1', ...order });
  seconds(1.6);
  war.cmd({ n: 2, units: [{ id: 'a1', ...step }] });
  for (let i = 0; i < 10; i++) {
    seconds(0.2);
    expect(Math.sin(of('a1').yaw)).toBeGreaterThan(0.95);
  }
});

test('a ram sent against somebody behind it turns round, also when the server soon corrects its place', () => {
  open([squadAt('a1', 3, 8, { kind: 'ram', mine: true }), squadAt('b1', 3, 2, { side: 'b' })]);
  war.cmd({ op: 'order', order: 'attack', unitId: 'a1', targetId: 'b1' });
  seconds(0.3);
  war.cmd({ n: 1, units: [{ id: 'a1', pos: [3, 7], state: 'move', target: 'b1' }] });
  seconds(1.5);
  expect(Math.sin(of('a1').yaw)).toBeLessThan(-0.95);
});

test('a slow ram keeps its front to a gate that it has broken', () => {
  const gate = { id: 'g', side: 'b', kind: 'gate', pos: [3, 9], w: 2, hp: 9 };
  open([squadAt('a1', 3, 8, { kind: 'ram', speed: 0.5 })], 'medium', { buildings: [gate] });
  war.cmd({ n: 1, units: [{ id: 'a1', engine: { task: 'ram', target: 'g' } }] });
  seconds(2);
  war.cmd({ n: 2, units: [{ id: 'a1', pos: [3, 8], state: 'idle' }] });
  for (let i = 0; i < 10; i++) {
    seconds(0.2);
    expect(Math.sin(of('a1').yaw)).toBeGreaterThan(0.95);
  }
});

test('a slow ram turns to where the server leads it, and to whom the player sends it against', () => {
  const slow = { kind: 'ram', mine: true, speed: 0.5 };
  open([squadAt('a1', 3, 8, slow), squadAt('a2', 5, 8, slow), squadAt('b1', 5, 2, { side: 'b' })]);
  war.cmd({ n: 1, units: [{ id: 'a1', pos: [3, 7.5], state: 'move' }] });
  seconds(0.4);
  war.cmd({ op: 'order', order: 'attack', unitId: 'a2', targetId: 'b1' });
  seconds(1.2);
  for (const id of ['a1', 'a2']) expect(Math.sin(of(id).yaw)).toBeLessThan(-0.95);
});

test('a ram in the breach turns round when it is sent back', () => {
  const gate = { id: 'g', side: 'b', kind: 'gate', pos: [3, 9], hp: 0, hpMax: 9 };
  open([squadAt('a1', 3, 9, { kind: 'ram', mine: true })], 'medium', { buildings: [gate] });
  war.cmd({ op: 'order', order: 'move', unitId: 'a1', cell: [3, 6] });
  seconds(1);
  // The server's step finds it half-way.
  war.cmd({ n: 1, units: [{ id: 'a1', pos: [3, 8], state: 'move' }] });
  seconds(0.9);
  expect(of('a1').yaw).toBeCloseTo(-Math.PI / 2, 1);
});

test('a ram knocks as long as the gate stands and the battle lasts', () => {
  const gate = (id: string, x: number) => ({ id, side: 'b', kind: 'gate', pos: [x, 9], w: 2, hp: 9, hpMax: 9 });
  const rams = [squadAt('a1', 1, 8, { kind: 'ram' }), squadAt('a2', 5, 8, { kind: 'ram' })];
  open(rams, 'medium', { buildings: [gate('g1', 1), gate('g2', 5), gate('far', 1)] });
  const heads = new Map<number, Set<number>>();
  const { batch } = of('a1').engine!;
  const place = batch.set.bind(batch);
  vi.spyOn(batch, 'set').mockImplementation((slot, at, parts) => {
    if (parts) heads.set(slot, (heads.get(slot) ?? new Set()).add(parts.ram!.elements[14]!));
    place(slot, at, parts);
  });
  const knock = () => {
    heads.clear();
    seconds(0.5);
    return ['a1', 'a2'].map((id) => heads.get(of(id).engine!.slot)!.size > 1);
  };
  const units = ['1', '2'].map((n) => ({ id: `a${n}`, engine: { task: 'ram', target: `g${n}` } }));
  war.cmd({ n: 1, units, buildings: [{ id: 'g1', hp: 0 }] });
  expect(knock()).toEqual([true, true]);
  seconds(1);
  expect(knock()).toEqual([false, true]);
  // On its way to another one it has nothing to knock at.
  war.cmd({ n: 2, units: [{ id: 'a2', state: 'move', engine: { task: 'ram', target: 'far' } }] });
  seconds(1);
  expect(knock()).toEqual([false, false]);
  war.cmd({ n: 3, units: [{ id: 'a2', engine: { task: 'ram', target: 'g2' } }] });
  seconds(1);
  expect(knock()).toEqual([false, true]);
  war.cmd({ n: 4, units: [{ id: 'a2', pos: [5, 7.3], engine: { task: 'ram', target: 'g2' } }] });
  seconds(1);
  expect(knock()).toEqual([false, true]);
  war.cmd({ op: 'end', winner: 'a' });
  seconds(1);
  expect(knock()).toEqual([false, false]);
});
