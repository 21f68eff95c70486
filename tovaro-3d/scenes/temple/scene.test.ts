import { expect, test, vi } from 'vitest';
import { createTempleScene } from './scene.ts';

test('every rite is reported once, also those the hall does not know', async () => {
  const el = document.createElement('div');
  Object.assign(el.style, { width: '300px', height: '400px' });
  document.body.append(el);
  const onAnimDone = vi.fn();
  const temple = createTempleScene(el, { onAnimDone, reduced: true })!;
  temple.setState({ incense: 12, candles: 10, flowers: 3, goldLeaf: Number.NaN });
  temple.play('flower', 'a1');
  temple.play('dance', 'a2', 'perform');
  expect(onAnimDone).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(onAnimDone).toHaveBeenCalledTimes(2), { timeout: 20_000 });
  expect(onAnimDone.mock.calls).toEqual([
    ['temple', 'flower', 'a1'],
    ['temple', 'perform', 'a2'],
  ]);
  temple.dispose();
  el.remove();
});
