import { type Object3D, Sprite } from 'three';
import { expect, test } from 'vitest';
import { createMarks } from './marks.ts';
import { groundHeight } from './settings.ts';
import { meadow, testContext } from './test-context.ts';

test('hints and rings come with what they point at, and marks lie on top of piers', () => {
  const ctx = testContext(meadow(32, 32), 'low');
  const pier = (more = {}) => meadow(32, 32, more, (x) => (x < 8 ? 's' : x < 12 ? 'p' : 'g'));
  const marks = createMarks(ctx);
  const shown = (is: (object: Object3D) => boolean) => {
    const found: number[][] = [];
    ctx.scene.traverseVisible((object) => {
      if (is(object)) found.push(object.position.toArray());
    });
    return found;
  };
  const hints = () => shown((object) => object instanceof Sprite);
  const rings = () => shown((object) => object.userData.ring);

  marks.setHints([
    { id: 'near', icon: '!' },
    { id: 'far', icon: '...' },
  ]);
  marks.highlight(['near']);
  ctx.data.city = pier({ stalls: [{ id: 'near', x: 9, y: 9, owner: null }] });
  expect([hints(), rings()]).toEqual([[], []]);
  marks.refresh();
  expect(hints()).toEqual([[9.5, expect.any(Number), 9.5]]);
  expect(rings()[0]![1]).toBeGreaterThan(groundHeight('p'));
  // What is there already keeps its place.
  ctx.data.city = pier({ stalls: [{ id: 'far', x: 20, y: 9, owner: null }] });
  marks.refresh();
  expect(hints()).toEqual([
    [9.5, expect.any(Number), 9.5],
    [20.5, expect.any(Number), 9.5],
  ]);

  marks.setHints([]);
  marks.highlight([]);
  for (const [x, height] of [
    [10, groundHeight('p')],
    [20, 0],
  ] as const) {
    marks.setMarker({ x, y: 9 });
    marks.update();
    const [[, y]] = shown(({ position }) => position.x === x + 0.5) as [[number, number]];
    expect(y).toBeGreaterThan(height);
    expect(y).toBeLessThan(height + 0.1);
  }
  marks.dispose();
});
