import type { Mesh } from 'three';
import { expect, test } from 'vitest';
import { meadow, testContext } from '../test-context.ts';
import { partsOf } from './parts.ts';
import { createStatics, type Level } from './statics.ts';
import { createStreaming } from './streaming.ts';

test('a picture holds what the chunks of now have built, each material once', () => {
  const plot = { id: 'p', x: 10, y: 10, w: 4, h: 4, owner: { key: 'me' }, building: { level: 2 } };
  // Of its edge nothing has arrived: there is no land outside.
  const tile = (x: number, y: number) => (x % 63 && y % 31 ? 'g' : ' ');
  const ctx = testContext(meadow(64, 32, { plots: [plot, { ...plot, id: 'q', x: 40 }] }, tile));
  ctx.data.city.ver['0,0'] = 1;
  const streaming = createStreaming(ctx);
  const statics = createStatics(ctx);
  const together = ctx.scene.children.at(-1)!;

  /** The corners drawn at this level, and those that all chunks have. */
  function picture(level: Level): [drawn: number, there: number] {
    do streaming.update(16, 16);
    while (!streaming.settled());
    statics.update(() => false);
    statics.see(() => level);
    const shown = together.children.filter(({ visible }) => visible) as Mesh[];
    expect(new Set(shown.map(({ material }) => material)).size).toBe(shown.length);
    const own = [...ctx.chunks.values()].flatMap((chunk) => partsOf(chunk).statics);
    const sum = (counts: number[]) => counts.reduce((a, b) => a + b, 0);
    return [
      sum(shown.map(({ geometry }) => geometry.drawRange.count)),
      sum(own.map(({ geometry }) => geometry.index!.count)),
    ];
  }

  const [drawn, there] = picture(4);
  expect(drawn).toBe(there);
  ctx.data.city.plots[0]!.building = null;
  ctx.data.city.ver['0,0'] = 2;
  const [later, left] = picture(4);
  expect(later).toBe(left);
  expect(left).toBeLessThan(there);
  // A list that holds more than is needed is shortened when it is made anew.
  ctx.data.city.ver['0,0'] = 3;
  expect(picture(1)[0]).toBeLessThan(0.8 * left);
  // Lists have something to spare: what is only near the picture costs no call.
  const shown = () => together.children.filter(({ visible }) => visible).length;
  statics.see((_, margin) => (margin > 3 ? 4 : 0));
  expect(shown()).toBe(0);
  statics.see(() => 4);
  expect(shown()).toBeGreaterThan(0);
  streaming.dispose();
  statics.update(() => false);
  statics.see(() => 4);
  expect(together.children.some(({ visible }) => visible)).toBe(false);
  statics.dispose();
});
