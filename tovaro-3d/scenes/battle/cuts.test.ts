import { expect, test } from 'vitest';
import { drawNothing } from '../../core/test-drawing.ts';
import { squadAt, testBattle } from './test-battle.ts';

drawNothing();

const drag = (canvas: HTMLElement) => {
  const finger = (type: string, clientX: number) =>
    canvas.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX, clientY: 200 }));
  for (const [type, x] of [
    ['pointerdown', 200],
    ['pointermove', 214],
    ['pointermove', 216],
    ['pointerup', 216],
  ] as const)
    finger(type, x);
};

test.each(['a finger', 'the look around'])('after the result %s takes the picture along without a jump', (what) => {
  const led = { general: { name: 'A' } };
  const { s, war } = testBattle(
    { units: [squadAt('a1', 2, 6, led), squadAt('b1', 3, 9)] },
    {},
    'width:390px;height:844px',
  );
  war.bench(240);
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(400);
  const before = s.camera.position.clone();
  if (what === 'a finger') drag(s.renderer.domElement);
  else war.cmd({ op: 'aftermath' });
  war.bench(1);
  const moved = s.camera.position.distanceTo(before);
  war.dispose();
  expect(moved).toBeLessThan(3);
});
