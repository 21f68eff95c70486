import { Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import type { WarScene } from '../api.ts';
import { openRecord } from '../demo/script.ts';
import { makeBattle } from '../demo/simulator.ts';
import { cellPos } from '../grid.ts';
import { unitWorld } from '../places.ts';
import type { BattleState } from '../state.ts';
import { squadAt, testBattle } from '../test-battle.ts';
import { camTo } from './camera.ts';

drawNothing();

let war: WarScene;
let s: BattleState;

function open(units: object[], more = {}, size = 'width:39px;height:84px'): void {
  ({ s, war } = testBattle({ units, ...more }, {}, size));
  war.bench(1);
}
afterEach(() => {
  war.dispose();
  document.body.replaceChildren();
});

const UPRIGHT = 'width:390px;height:844px';

test.each(['a', 'b'])('upright, side %s sees its army below and the enemy above, both whole', (mySide) => {
  const units = [squadAt('a1', 0, 4), squadAt('a2', 6, 3), squadAt('b1', 2, 9), squadAt('b2', 7, 11)];
  open(units, { mySide }, UPRIGHT);
  war.bench(240);
  expect(s.cam.zoom).toBeLessThan(0.98);
  for (const u of s.units.values()) {
    const seen = s.root.localToWorld(unitWorld(s, u)).project(s.camera);
    expect(Math.max(Math.abs(seen.x), Math.abs(seen.y))).toBeLessThan(0.95);
    expect(seen.y < 0).toBe(u.side === mySide);
  }
});

test('upright, a fight begins with its own view, and a deployment never with that of the last battle', () => {
  const units = [squadAt('a1', 1, 3), squadAt('a2', 6, 2, { kind: 'commander', general: { name: 'A' } })];
  const next = (id: number, phase: string) => {
    war.cmd({ op: 'open', id, mySide: 'a', phase, units: [...units, squadAt('b1', 3, 9)] });
    war.bench(2);
  };
  open(units, { phase: 'deploy', id: 1 }, UPRIGHT);
  const askew = () => Math.abs(s.cam.yaw - s.cam.front);
  // The squad's face turns the view; from afar the field lies as before.
  for (let i = 0; i < 3; i++) pinch(60, 300, 700);
  expect(askew()).toBeGreaterThan(0.1);
  for (let i = 0; i < 3; i++) pinch(300, 60, 700);
  war.bench(120);
  expect(askew()).toBeLessThan(0.02);

  war.cmd({ op: 'start' });
  expect(s.cam.shot).toMatchObject({ kind: 'open' });
  war.bench(300);
  expect(pixelOf(3, 3).y).toBeGreaterThan(pixelOf(3, 9).y);
  pinch(60, 300, 700);
  const { zoom } = s.cam;
  const seenFrom = s.camera.position.clone();
  next(1, 'battle');
  expect(s.cam.zoom).toBeCloseTo(zoom, 1);
  expect(s.camera.position.distanceTo(seenFrom)).toBeLessThan(0.5);
  for (const [id, phase] of [
    [1, 'deploy'],
    [2, 'battle'],
  ] as const) {
    next(id, phase);
    expect(s.cam).toMatchObject({ pano: true, userZoomed: false, touched: false });
    pinch(60, 300, 700);
  }
});

test('upright, a squad that is selected comes near, and a finger moves the field along', () => {
  open([squadAt('a1', 1, 3), squadAt('b1', 14, 9)], { field: { cols: 16 } }, UPRIGHT);
  war.bench(240);
  expect(pixelOf(1, 3).distanceTo(pixelOf(2, 3))).toBeLessThan(30);
  war.cmd({ op: 'select', unitId: 'a1' });
  war.bench(240);
  expect(pixelOf(1, 3).distanceTo(pixelOf(2, 3))).toBeGreaterThan(40);
  const before = pixelOf(4, 4);
  const finger = (type: string, clientX: number) =>
    s.renderer.domElement.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX, clientY: 400 }));
  finger('pointerdown', 300);
  finger('pointermove', 280);
  finger('pointermove', 180);
  finger('pointerup', 180);
  s.gestures!.stop();
  war.bench(60);
  const moved = before.sub(pixelOf(4, 4));
  expect(Math.abs(moved.x - 100)).toBeLessThan(15);
  expect(Math.abs(moved.y)).toBeLessThan(3);
  war.resetView();
  war.bench(240);
  expect(pixelOf(1, 3).distanceTo(pixelOf(2, 3))).toBeLessThan(30);
});

test.each([
  ['both', [5, 8], [2, 4]],
  ['the pet alone', [7, 13], [0, 0]],
])('upright, the close-up of a skill shows %s', (shown, there, here) => {
  const pet = { kind: 'commander', general: { name: 'A' }, commander: { design: 'star', rage: 100 } };
  open([squadAt('a1', here[0]!, here[1]!, pet), squadAt('b1', there[0]!, there[1]!)], {}, UPRIGHT);
  war.bench(60);
  war.cmd({ n: 1, skills: [{ commander: 'a1', skill: 'star', targets: ['b1'] }] });
  war.bench(50);
  expect(s.cam.shot).toMatchObject({ kind: 'ult' });
  const at = s.root.localToWorld(unitWorld(s, s.units.get('a1')!));
  expect(Math.hypot(s.cam.shot!.tx - at.x, s.cam.shot!.tz - at.z) < 0.5).toBe(shown !== 'both');
  for (const id of shown === 'both' ? ['a1', 'b1'] : ['a1']) {
    const seen = s.root.localToWorld(unitWorld(s, s.units.get(id)!)).project(s.camera);
    expect(Math.max(Math.abs(seen.x), Math.abs(seen.y)), id).toBeLessThan(0.95);
  }
});

test('a tap that skips the opening shot only skips', () => {
  open([squadAt('a1', 3, 3), squadAt('b1', 3, 11)], { phase: 'deploy' }, UPRIGHT);
  war.cmd({ op: 'start' });
  war.bench(5);
  const { x: clientX, y: clientY } = pixelOf(3, 3);
  const tap = () => {
    for (const type of ['pointerdown', 'pointerup'])
      s.renderer.domElement.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX, clientY }));
  };
  tap();
  expect([s.cam.shot, s.hands.selected, s.cam.focus]).toEqual([null, null, null]);
});

/** Where a cell is on the page. */
function pixelOf(x: number, y: number): Vector3 {
  const at = s.root.localToWorld(cellPos(s.grid, x, y)).project(s.camera);
  return at.set(((at.x + 1) / 2) * s.el.clientWidth, ((1 - at.y) / 2) * s.el.clientHeight, 0);
}

/** Two fingers at the same height, this far apart at first and at last. */
function pinch(from: number, to: number, y: number): void {
  const finger = (type: string, pointerId: number, clientX: number) =>
    s.renderer.domElement.dispatchEvent(new PointerEvent(type, { pointerId, clientX, clientY: y, bubbles: true }));
  finger('pointerdown', 1, 195 - from / 2);
  finger('pointerdown', 2, 195 + from / 2);
  finger('pointermove', 1, 195 - to / 2);
  finger('pointermove', 2, 195 + to / 2);
  finger('pointerup', 1, 195 - to / 2);
  s.gestures!.stop();
  finger('pointerup', 2, 195 + to / 2);
  s.gestures!.stop();
  war.bench(120);
}

test.each(['a', 'b'])(
  'upright, side %s lines up on cells for fingers, and a pinch or two taps show the field',
  (mySide) => {
    const row = mySide === 'a' ? 0 : 13;
    open([squadAt(`${mySide}1`, 7, row)], { phase: 'deploy', mySide }, 'width:390px;height:844px');
    expect(pixelOf(3, row).distanceTo(pixelOf(4, row))).toBeGreaterThan(40);
    const seen = (x: number, y: number) => {
      const { x: left, y: top } = pixelOf(x, y);
      return left > 0 && left < 390 && top > 0 && top < 844;
    };
    const corners = () => [seen(0, 0), seen(7, 0), seen(0, 13), seen(7, 13)];
    expect(corners()).toEqual(mySide === 'a' ? [true, true, false, false] : [false, false, true, true]);

    pinch(250, 100, 700);
    expect(corners()).toEqual([true, true, true, true]);
    war.resetView();
    war.bench(200);
    expect(corners()).toContain(false);
    for (const type of ['pointerdown', 'pointerup', 'pointerdown', 'pointerup'])
      s.renderer.domElement.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX: 195, clientY: 800 }));
    war.bench(200);
    expect(corners()).toEqual([true, true, true, true]);

    // From near there is somebody to see, here the only one at the far corner.
    for (let i = 0; i < 3; i++) pinch(60, 300, 700);
    // The bar above moves the picture's middle down.
    expect(pixelOf(7, row).distanceTo(new Vector3(195, 470))).toBeLessThan(150);
  },
);

test('upright, whoever saw a whole island while lining up comes as near to its fight as others', () => {
  const cellWidth = (taps: number) => {
    open([squadAt('a1', 3, 3), squadAt('b1', 4, 7)], { phase: 'deploy', field: { terrain: 'island' } }, UPRIGHT);
    for (let i = 0; i < taps; i++)
      for (const type of ['pointerdown', 'pointerup'])
        s.renderer.domElement.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX: 195, clientY: 800 }));
    expect(s.cam.whole).toBe(taps === 2);
    war.cmd({ op: 'start' });
    war.bench(500);
    const width = pixelOf(3, 5).distanceTo(pixelOf(4, 5));
    if (taps === 0) war.dispose();
    return width;
  };
  expect(cellWidth(0) / cellWidth(2)).toBeCloseTo(1, 1);
});

test('a host panel leaves the own cells free, under the bar of the deployment', () => {
  open([squadAt('a1', 3, 3)], { phase: 'deploy' }, 'width:390px;height:844px');
  war.setViewport({ top: 40, bottom: 280, left: 0, right: 0 });
  war.bench(200);
  expect(pixelOf(-0.5, 3).y).toBeGreaterThan(90);
  expect(pixelOf(7.5, 3).y).toBeLessThan(844 - 280);
  // All the height between them is theirs.
  expect(pixelOf(3, 1).distanceTo(pixelOf(4, 1))).toBeGreaterThan(48);
});

test('in a fight without an own commander, a pinch ends at an own squad', () => {
  open([squadAt('a1', 1, 2), squadAt('b1', 3, 9)], {}, 'width:390px;height:844px');
  for (let i = 0; i < 3; i++) pinch(60, 300, 400);
  expect(pixelOf(1, 2).distanceTo(new Vector3(195, 422))).toBeLessThan(160);
});

test('a wide phone shows the field under the bars', () => {
  open([squadAt('a1', 3, 3), squadAt('b1', 3, 11)], { phase: 'deploy' }, 'width:844px;height:390px');
  war.bench(60);
  expect(Math.min(pixelOf(-0.5, 0).y, pixelOf(-0.5, 13).y)).toBeGreaterThan(64);
});

test('a wide phone shows all columns of armies that are one row deep', () => {
  const columns = [0, 1, 2, 3, 4, 5, 6, 7];
  open(
    columns.flatMap((x) => [squadAt(`a${x}`, x, 6), squadAt(`b${x}`, x, 7)]),
    {},
    'width:844px;height:390px',
  );
  war.bench(300);
  expect(Math.max(pixelOf(0, 6).y, pixelOf(7, 6).y)).toBeLessThan(380);
});

test.each([
  ['field', 'a', UPRIGHT],
  ['field', 'b', 'width:844px;height:390px'],
  ['sea', 'a', UPRIGHT],
])('%s, side %s: after a pinch the phone is turned, and both armies stay in the picture', (terrain, mySide, size) => {
  const units = ['a', 'b'].flatMap((side) => [1, 3, 6].map((x) => squadAt(`${side}${x}`, x, side === 'a' ? 2 : 11)));
  const ships = units.map(({ id, pos }) => ({ id: `s${id}`, side: id[0], pos, units: [id] }));
  open(units, { mySide, field: { terrain }, ships: terrain === 'sea' ? ships : [] }, size);
  war.bench(240);
  const both = () => {
    war.bench(180);
    const seen = [...s.units.values()].filter((u) => {
      const { x, y } = s.root.localToWorld(unitWorld(s, u)).project(s.camera);
      return Math.max(Math.abs(x), Math.abs(y)) < 1;
    });
    return ['a', 'b'].map((side) => seen.filter((u) => u.side === side).length > 1);
  };
  const turn = () => {
    const { width, height } = s.el.style;
    Object.assign(s.el.style, { width: height, height: width });
  };
  pinch(220, 200, 200);
  s.cam.yaw += 0.04;
  expect(both()).toEqual([true, true]);
  turn();
  expect(both()).toEqual([true, true]);
  war.cmd({ op: 'order', unitId: `${mySide}3`, order: 'move', cell: [3, 6] });
  expect(both()).toEqual([true, true]);
  turn();
  expect(both()).toEqual([true, true]);
});

test('where they fight hand to hand, it comes near, with cells for fingers', () => {
  open([squadAt('a1', 3, 8), squadAt('a2', 0, 0), squadAt('b1', 3, 9), squadAt('b2', 7, 13)], {}, UPRIGHT);
  war.bench(240);
  const { zoom } = s.cam;
  war.cmd({ n: 1, units: [{ id: 'a1', state: 'fight', target: 'b1' }] });
  war.bench(240);
  expect(s.cam.zoom).toBeLessThan(0.9 * zoom);
  expect(pixelOf(3, 8).distanceTo(pixelOf(4, 8))).toBeGreaterThan(40);
  const seen = s.root.localToWorld(unitWorld(s, s.units.get('b1')!)).project(s.camera);
  expect(Math.max(Math.abs(seen.x), Math.abs(seen.y))).toBeLessThan(0.5);
});

test.each(['a', 'b'])('side %s: a wall in its way brings the camera before it, until it falls', (mySide) => {
  const wall = { id: 'w', side: 'b', kind: 'wall', pos: [0, 8], w: 8, hp: 9, hpMax: 9 };
  const more = { mySide, stepMs: 100, field: { terrain: 'siege' }, buildings: [wall] };
  open([squadAt('a1', 3, 7.4), squadAt('b1', 3, 11)], more);
  const behindWall = mySide === 'a' ? Math.PI / 2 : -Math.PI / 2;
  const { cam } = s;
  Object.assign(cam, { pano: false, focus: 'a1', zoom: 20 / cam.base, pitch: 0.12, yaw: behindWall });
  const away = () => s.root.worldToLocal(s.camera.position.clone()).sub(unitWorld(s, s.units.get('a1')!)).x;
  // Close to the wall there is no room for it.
  war.bench(40);
  expect(away()).toBeGreaterThan(9);
  war.cmd({ n: 1, units: [{ id: 'a1', pos: [3, 6] }] });
  war.bench(60);
  expect(away()).toBeGreaterThan(1.6);
  expect(away()).toBeLessThan(4.8);
  war.cmd({ n: 2, buildings: [{ id: 'w', hp: 0 }] });
  war.bench(120);
  expect(away()).toBeGreaterThan(18);
});

test('from above, whoever stands on a wall is seen over the gate beside them', () => {
  const battle = makeBattle('city', 7, 'b', '', false);
  const place = { terrain: 'city', side: 'b', legion: '', big: false } as const;
  const record = openRecord(battle, { ...place, stepMs: 2000, deployMs: 0 });
  open([], { ...record, phase: 'battle' }, 'width:844px;height:390px');
  const onWall = [...s.units.values()].filter(({ cur }) => cur.y === s.grid.wallRow);
  expect(onWall.length).toBeGreaterThan(2);
  for (const { id } of onWall) {
    Object.assign(s.cam, { pano: false, touched: true, focus: id, zoom: 18 / s.cam.base });
    war.bench(60);
    expect(s.camera.position.y).toBeGreaterThan(7);
  }
});

test.each([
  ['siege', 'a'],
  ['city', 'a'],
  ['city', 'b'],
  ['pass', 'b'],
] as const)('%s, side %s: shots of its buildings keep their distance', (terrain, side) => {
  const battle = makeBattle(terrain, 7, side, '', false);
  const record = openRecord(
    battle,
    { terrain, side, legion: '', big: false, stepMs: 2000, deployMs: 0 },
    battle.sim.units,
  );
  open([], { ...record, phase: 'battle' }, 'width:844px;height:390px');
  const near: string[] = [];
  for (const { id, pos } of s.builds.values())
    for (const az of [-0.45, 0.45, -1.25]) {
      camTo(s, pos, { zoom: 0.26, pitch: 0.5, az, inT: 0, hold: 9, outT: 0, kind: 'look' });
      war.bench(4);
      const away = Math.min(s.cam.colGoal, s.cam.base * s.cam.shot!.zoom);
      if (away < 6) near.push(`${id} ${az}: ${away.toFixed(1)}`);
    }
  expect(near).toEqual([]);
});

test('the first shot is of the commander furthest down the list, but not of a wounded one', () => {
  const general = (name: string) => ({ general: { name } });
  const units = [
    squadAt('a1', 1, 3, general('A')),
    squadAt('a2', 5, 3, general('B')),
    squadAt('a3', 7, 3, general('C')),
  ];
  open([...units, squadAt('b1', 3, 11)], { phase: 'deploy' });
  s.units.get('a3')!.hurtAt = s.clock.now + 9;
  war.cmd({ op: 'start' });
  const at = s.root.localToWorld(unitWorld(s, s.units.get('a2')!));
  expect(s.cam.shot).toMatchObject({ kind: 'open' });
  expect(Math.hypot(s.cam.shot!.tx - at.x, s.cam.shot!.tz - at.z)).toBeLessThan(2.5);
});

test('when no pet is left to look at, the look around shows the whole field', () => {
  open([squadAt('a1', 1, 2), squadAt('b1', 2, 3)], {}, UPRIGHT);
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(200);
  war.cmd({ op: 'aftermath' });
  war.bench(300);
  for (const [x, y] of [
    [0, 0],
    [7, 0],
    [0, 13],
    [7, 13],
  ] as const) {
    const { x: left, y: top } = pixelOf(x, y);
    expect([left > 0 && left < 390, top > 0 && top < 844]).toEqual([true, true]);
  }
});

test.each([
  ['sea', true],
  ['island', false],
])('%s: a ship that is selected takes the camera along, but not twice', (terrain, follows) => {
  const ships = [1, 5].map((x) => ({ id: `s${x}`, side: 'a', pos: [x, 2], units: [`a${x}`] }));
  open([squadAt('a1', 1, 2), squadAt('a5', 5, 2), squadAt('b1', 3, 9)], { field: { terrain }, ships }, UPRIGHT);
  const select = (ship: string) => {
    war.cmd({ op: 'selectShip', ship });
    return war.isCustom();
  };
  expect(select('s1')).toBe(follows);
  war.resetView();
  expect([select('s1'), select('s5')]).toEqual([false, follows]);
});
