import { afterEach, expect, test } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import type { WarScene } from '../api.ts';
import { PASSES, type Pass } from '../passes.ts';
import { unitWorld } from '../places.ts';
import { createWarScene } from '../scene.ts';
import type { BattleState } from '../state.ts';

drawNothing();

let war: WarScene;
let s: BattleState;
(PASSES as Pass[]).unshift(['test', (state) => void (s = state)]);

const squad = (id: string, x: number, y: number, more = {}) => ({
  id,
  side: id[0],
  kind: 'infantry',
  hp: 9,
  hpMax: 9,
  men: 9,
  menMax: 9,
  pos: [x, y],
  ...more,
});

function open(units: object[], more = {}, size = 'width:39px;height:84px'): void {
  const el = document.createElement('div');
  el.style.cssText = `position:fixed;inset:0;${size}`;
  document.body.append(el);
  war = createWarScene(el, { quality: 'low', onError: (...error) => expect.fail(error.join()) })!;
  war.setPaused(true);
  war.cmd({ op: 'open', mySide: 'a', phase: 'battle', units, ...more });
  war.bench(1);
}
afterEach(() => {
  war.dispose();
  document.body.replaceChildren();
});

test.each(['a', 'b'])('a phone held upright shows both armies to side %s, closer than the whole field', (mySide) => {
  open([squad('a1', 0, 4), squad('a2', 6, 3), squad('b1', 2, 9), squad('b2', 7, 11)], { mySide });
  war.bench(240);
  expect(s.cam.zoom).toBeLessThan(0.9);
  for (const u of s.units.values()) {
    const seen = s.root.localToWorld(unitWorld(s, u)).project(s.camera);
    expect(Math.max(Math.abs(seen.x), Math.abs(seen.y))).toBeLessThan(0.95);
  }
});

test('where they fight hand to hand, it comes near', () => {
  open([squad('a1', 3, 8), squad('a2', 0, 0), squad('b1', 3, 9), squad('b2', 7, 13)]);
  war.bench(240);
  const { zoom } = s.cam;
  war.cmd({ n: 1, units: [{ id: 'a1', state: 'fight', target: 'b1' }] });
  war.bench(240);
  expect(s.cam.zoom).toBeLessThan(0.7 * zoom);
  const seen = s.root.localToWorld(unitWorld(s, s.units.get('b1')!)).project(s.camera);
  expect(Math.max(Math.abs(seen.x), Math.abs(seen.y))).toBeLessThan(0.5);
});

test.each(['a', 'b'])('side %s: a wall in its way brings the camera before it, until it falls', (mySide) => {
  const wall = { id: 'w', side: 'b', kind: 'wall', pos: [0, 8], w: 8, hp: 9, hpMax: 9 };
  const more = { mySide, stepMs: 100, field: { terrain: 'siege' }, buildings: [wall] };
  open([squad('a1', 3, 7.4), squad('b1', 3, 11)], more);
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

test('the first shot is of the commander furthest down the list, but not of a wounded one', () => {
  const general = (name: string) => ({ general: { name } });
  const units = [squad('a1', 1, 3, general('A')), squad('a2', 5, 3, general('B')), squad('a3', 7, 3, general('C'))];
  open([...units, squad('b1', 3, 11)], { phase: 'deploy' });
  s.units.get('a3')!.hurtAt = s.clock.now + 9;
  war.cmd({ op: 'start' });
  const at = s.root.localToWorld(unitWorld(s, s.units.get('a2')!));
  expect(s.cam.shot).toMatchObject({ kind: 'open' });
  expect(Math.hypot(s.cam.shot!.tx - at.x, s.cam.shot!.tz - at.z)).toBeLessThan(2.5);
});
