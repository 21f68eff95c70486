import { AmbientLight, Color, Matrix4, OrthographicCamera, Scene, WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import { FlyingFlags } from './flying-flags.ts';

test('every flag has the colour of its holder, however many fly', () => {
  const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
  const count = 64;
  const size = 16;
  renderer.setSize(count * size, size, false);
  const camera = new OrthographicCamera(0, count, 1, 0, -5, 5);
  const flags = new FlyingFlags();
  const scene = new Scene().add(flags.mesh, new AmbientLight(0xffffff, Math.PI));
  const colours = Array.from({ length: count }, (_, i) => new Color().setHSL(i / count, 1, 0.5).getHex());
  for (let frame = 0; frame < 2; frame++) {
    flags.begin();
    for (const [i, colour] of colours.entries())
      flags.push(new Matrix4().makeTranslation(i, 0.5, 0), colour, i % 8 ? 'plain' : 'sun');
    flags.end();
    renderer.render(scene, camera);
  }
  const gl = renderer.getContext();
  const pixel = new Uint8Array(4);
  for (const [i, colour] of colours.entries()) {
    // Beside the emblem, and inside the golden border.
    gl.readPixels(size * i + 3, size / 2, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    const own = [16, 8, 0].map((shift) => (colour >> shift) & 255);
    for (const [c, value] of own.entries()) expect(Math.abs(pixel[c]! - value), `${i}`).toBeLessThan(24);
  }
  flags.dispose();
  renderer.dispose();
});
