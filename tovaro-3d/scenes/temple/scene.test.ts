/*
 * Checks the temple scene from the host's side: rites are played through its public calls and
 * their reports counted, then the wheel brings the camera close and its position is measured. Each
 * test adds its own sized element and removes it at the end. The second also sets a flag on the
 * shared page object and has to clear it again.
 */
import { expect, test, vi } from 'vitest';
import { drawNothing } from '../../core/test-drawing.ts';
import { page } from '../../services/page.ts';
import { createTempleScene } from './scene.ts';

drawNothing();

test('every rite is reported once, also those the hall does not know', async () => {
  const el = document.createElement('div');
  Object.assign(el.style, { width: '300px', height: '400px' });
  document.body.append(el);
  const onAnimDone = vi.fn();
  const temple = createTempleScene(el, { onAnimDone, reduced: true })!;
  temple.setState({ incense: 12, candles: 10, flowers: 3, goldLeaf: Number.NaN });
  temple.play('flower', 'a1');
  // The third argument replaces the action's name in the report, hence 'perform' below. Its 1.5
  // seconds end after the flower's 1.4, which gives the order expected.
  temple.play('dance', 'a2', 'perform');
  expect(onAnimDone).not.toHaveBeenCalled();
  await expect.poll(() => onAnimDone).toHaveBeenCalledTimes(2);
  expect(onAnimDone.mock.calls).toEqual([
    ['temple', 'flower', 'a1'],
    ['temple', 'perform', 'a2'],
  ]);
  temple.dispose();

  // The host never waits for one that closes before it stands.
  const left = createTempleScene(el, { onAnimDone, reduced: true })!;
  left.play('candle', 'a3');
  left.dispose();
  expect(onAnimDone).toHaveBeenLastCalledWith('temple', 'candle', 'a3');
  el.remove();
});

test('up close one sees the pet, not the altar from inside', async () => {
  const el = document.createElement('div');
  Object.assign(el.style, { width: '60px', height: '80px' });
  document.body.append(el);
  page.__quilGrab = true;
  const temple = createTempleScene(el, { reduced: true })!;
  await expect.poll(() => page.__quilCamera).toBeDefined();
  for (let i = 0; i < 40; i++) {
    el.querySelector('canvas')!.dispatchEvent(new WheelEvent('wheel', { deltaY: -200, cancelable: true }));
    await new Promise(requestAnimationFrame);
  }
  const { x, z } = page.__quilCamera!.position;
  // The pet stands at z = -0.7, so this is the camera's distance from it across the floor.
  expect(Math.hypot(x, z + 0.7)).toBeLessThan(2);
  expect(z).toBeGreaterThan(-1);
  temple.dispose();
  el.remove();
  page.__quilGrab = undefined;
});
