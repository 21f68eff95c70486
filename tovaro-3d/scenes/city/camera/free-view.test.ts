import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createPets } from '../pets/sync.ts';
import { testContext } from '../test-context.ts';
import { me, smallTown } from '../test-scene.ts';
import { createFirstView } from './free-view.ts';

test.each([true, false])(
  'a town whose houses come to stand is looked at anew only while it is covered (%s)',
  (covered) => {
    const officials = [{ id: 'hall', kind: 'hall', x: 44, y: 26, w: 12, h: 12 }];
    const ctx = testContext(smallTown({ officials }), 'low', { isCovered: () => covered });
    ctx.data.me = me();
    createPets(ctx).update();
    let isBare = true;
    const choose = createFirstView(ctx, () => isBare);
    const at = new Vector3(32.5, 0, 32.5);
    choose(at);
    const first = ctx.cam.yaw;
    ctx.drawn = true;
    ctx.cam.yaw = first + 1;
    isBare = false;
    choose(at);
    expect(ctx.cam.yaw).toBeCloseTo(covered ? first : first + 1);
  },
);

test('land that comes late turns no view that somebody sees', () => {
  const whole = smallTown({ officials: [{ id: 'hall', kind: 'hall', x: 44, y: 26, w: 12, h: 12 }] });
  const ctx = testContext({ ...whole, grid: whole.grid.map((row) => ' '.repeat(row.length)) }, 'low');
  ctx.data.me = me();
  createPets(ctx).update();
  const choose = createFirstView(ctx, () => false);
  const at = new Vector3(32.5, 0, 32.5);
  choose(at);
  ctx.drawn = true;
  ctx.cam.yaw += 1;
  const { yaw } = ctx.cam;
  ctx.data.city = whole;
  choose(at);
  expect(ctx.cam.yaw).toBe(yaw);
});
