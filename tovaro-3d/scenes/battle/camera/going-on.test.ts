import { MathUtils, Quaternion, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import type { WarScene } from '../api.ts';
import type { BattleState } from '../state.ts';
import { squadAt, testBattle } from '../test-battle.ts';

drawNothing();

let war: WarScene;
let s: BattleState;

/** The most that the camera moves, in metres, and turns, in degrees, from one frame to the next. */
function fastest(frames: number, act = () => {}): { metres: number; degrees: number } {
  const [at, way] = [new Vector3(), new Quaternion()];
  let [metres, degrees] = [0, 0];
  for (let i = 0; i < frames; i++) {
    at.copy(s.camera.position);
    way.copy(s.camera.quaternion);
    if (i === 0) act();
    war.bench(1);
    metres = Math.max(metres, s.camera.position.distanceTo(at));
    degrees = Math.max(degrees, MathUtils.RAD2DEG * s.camera.quaternion.angleTo(way));
  }
  return { metres, degrees };
}

/** One or two fingers, and where they go from there. */
const fingers = (...ways: (readonly [from: number, to: number])[]) => {
  const all = (type: string, end: 0 | 1, share = 1) => {
    for (const [i, [from, to]] of ways.entries()) {
      const clientX = end === 0 ? from : from + share * (to - from);
      s.renderer.domElement.dispatchEvent(new PointerEvent(type, { pointerId: i + 1, clientX, clientY: 250 }));
    }
  };
  all('pointerdown', 0);
  for (const share of [0.8, 1]) all('pointermove', 1, share);
  all('pointerup', 1);
  s.gestures!.stop();
};
const drag = () => fingers([200, 216]);
const pinch = () => fingers([60, 52], [330, 337]);
const tap = () => fingers([200, 200]);
const turn = () => {
  const { width, height } = s.el.style;
  Object.assign(s.el.style, { width: height, height: width });
};

/** As near as one may come. */
const comeNear = () => {
  for (let i = 0; i < 15; i++) s.renderer.domElement.dispatchEvent(new WheelEvent('wheel', { deltaY: -400 }));
  war.bench(120);
  expect(s.cam.zoom * s.cam.base).toBeLessThan(6);
};

const panel = () => war.setViewport({ top: 0, bottom: 150, left: 0, right: 0 });

const wait = () => war.bench(90);
/** The host's own buttons come with it. */
const callOff = () => {
  war.cmd({ op: 'end', winner: 'b' });
  panel();
};
const deploying = { phase: 'deploy' };
const result = () => {
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(300);
  expect(s.cam.shot).toMatchObject({ kind: 'end' });
};
const closeUp = () => {
  war.cmd({ n: 1, focus: { x: 3, y: 10, importance: 5 } });
  war.bench(60);
  expect(s.cam.shot).toMatchObject({ kind: 'imp' });
};
const look = () => {
  war.cmd({ op: 'camera', cmd: 'look', unitId: 'a1' });
  war.bench(1);
  // The host's own wish is the only one that is there at once.
  expect(fastest(60).metres).toBeLessThan(0.1);
  expect(s.cam.shot).toMatchObject({ kind: 'look' });
};
const opening = () => {
  war.cmd({ op: 'start' });
  war.bench(20);
  expect(s.cam.shot).toMatchObject({ kind: 'open' });
};

/** What the battle is, what is shown, and who has the say from then on. */
const CASES: Readonly<Record<string, readonly [battle: object, before: () => void, act: () => void]>> = {
  'a finger after the result': [{}, result, drag],
  'two fingers after the result': [{}, result, pinch],
  'the look around': [{}, result, () => war.cmd({ op: 'aftermath' })],
  'a phone that is turned after the result': [{}, result, turn],
  'a skill in a close-up': [
    {},
    closeUp,
    () => war.cmd({ n: 2, skills: [{ commander: 'a1', skill: 'star', targets: ['b1'] }] }),
  ],
  'a finger in a close-up': [{}, closeUp, drag],
  'the way back from a close-up': [{}, closeUp, () => war.resetView()],
  'a squad that is selected in a close-up': [{}, closeUp, () => war.cmd({ op: 'select', unitId: 'a2' })],
  'the way back from a face': [{}, comeNear, () => war.resetView()],
  'the result in a close-up': [{}, closeUp, () => war.cmd({ op: 'end', winner: 'b' })],
  'a finger in what the host shows': [{}, look, drag],
  'a squad that the host follows next': [{}, look, () => war.cmd({ op: 'camera', cmd: 'follow', unitId: 'b1' })],
  'a tap in the opening': [deploying, opening, tap],
  'an attack that is called off': [deploying, wait, callOff],
  'what the host shows, on into the fight': [deploying, look, () => war.cmd({ op: 'start' })],
  'a fight that is only watched': [{ ...deploying, spectator: true }, wait, () => war.cmd({ op: 'start' })],
  'a phone that is turned': [{}, wait, turn],
  "a host's panel": [{}, wait, panel],
};

const pet = { kind: 'commander', general: { name: 'A' }, commander: { design: 'star', rage: 100 } };
const units = [squadAt('a1', 2, 2, pet), squadAt('a2', 5, 1), squadAt('b1', 3, 9), squadAt('b2', 6, 12)];
const WIDE = 'width:844px;height:390px';

test.each([
  ['upright', 'width:390px;height:844px'],
  ['wide', WIDE],
])('%s, the picture goes on from where it is, whoever takes the camera', (_, size) => {
  const jumps = Object.entries(CASES).flatMap(([name, [battle, before, act]]) => {
    ({ s, war } = testBattle({ units, ...battle }, {}, size));
    wait();
    before();
    const { metres, degrees } = fastest(150, act);
    war.dispose();
    return metres < 3 && degrees < 5 ? [] : [`${name}: ${metres.toFixed(1)} m, ${degrees.toFixed(1)}°`];
  });
  expect(jumps).toEqual([]);
});

test('on its way from a shot the picture follows the finger at once, and no sheet holds it up', () => {
  ({ s, war } = testBattle({ units }, {}, WIDE));
  wait();
  result();
  const finger = (type: string, clientX: number) =>
    s.renderer.domElement.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX, clientY: 250 }));
  finger('pointerdown', 200);
  finger('pointermove', 220);
  war.bench(3);
  finger('pointermove', 260);
  const turned = fastest(1).degrees;
  panel();
  war.bench(2);
  const way = s.camera.position.clone();
  war.bench(10);
  const moved = s.camera.position.distanceTo(way);
  war.dispose();
  expect([turned > 5, moved > 2]).toEqual([true, true]);
});
