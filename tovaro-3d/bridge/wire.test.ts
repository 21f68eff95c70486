import { expect, test, vi } from 'vitest';
import { toQuil } from './wire.ts';

test('a device with the first WebGL alone is none that can draw', () => {
  const { getContext } = HTMLCanvasElement.prototype;
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(function (this: HTMLCanvasElement, ...args) {
    return args[0] === 'webgl2' ? null : getContext.apply(this, args);
  });
  const [ready] = toQuil({ type: 'ready', protocol: 1 });
  expect(ready).toMatchObject({ webgl: false, gpu: { webgl2: false }, protocol: 1 });
  vi.restoreAllMocks();
});
