import { afterEach, expect, test, vi } from 'vitest';
import { meadow, testContext } from '../test-context.ts';
import { NOW, pet, walk } from '../test-scene.ts';
import { createPets } from './sync.ts';

afterEach(() => vi.useRealTimers());

test('who comes into the picture stands there as if one had looked all along', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(64, 64));
  const path: [number, number][] = [
    [10, 20],
    [50, 20],
  ];
  ctx.data.others = [pet('walker', 10, 20, { task: walk(path, 0, 20_000) })];
  const pets = createPets(ctx);
  /** A frame whose camera looks north, where the pet walks, or south. */
  const frame = (north: boolean) => {
    vi.advanceTimersByTime(16);
    ctx.now = Date.now();
    ctx.heavy.open();
    pets.update();
    ctx.tick++;
    ctx.camera.position.set(30, 6, 40);
    ctx.camera.lookAt(30, 0, north ? 20 : 60);
    ctx.camera.updateMatrixWorld();
    pets.showHide();
  };
  for (let i = 0; i < 300; i++) frame(true);
  const walker = ctx.pets.get('walker')!;
  const leg = () => walker.parts.legL.rotation.x;
  // However long it was away, and whoever's turn it is.
  for (let away = 1; away <= 12; away++) {
    for (let i = 0; i < away; i++) frame(false);
    expect(walker.group.visible).toBe(false);
    const before = leg();
    frame(true);
    expect(walker.group.visible).toBe(true);
    expect(walker.group.position.x).toBeCloseTo(10.5 + (2 * (ctx.now - NOW)) / 1000, 1);
    expect(leg()).not.toBe(before);
  }
  pets.dispose();
  for (const layer of Object.values(ctx.layers)) if ('dispose' in layer) layer.dispose();
});
