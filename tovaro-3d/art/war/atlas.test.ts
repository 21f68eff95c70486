import { expect, test } from 'vitest';
import { troopAtlas } from './atlas.ts';

test('t', () => {
  let t = performance.now();
  const a = troopAtlas();
  console.log('paint', performance.now() - t);
  t = performance.now();
  const n = a.normal;
  console.log('normal', performance.now() - t);
  const g = (n.image as HTMLCanvasElement).getContext('2d')!;
  console.log('px', g.getImageData(10, 10, 1, 1).data.join(), g.getImageData(300, 50, 1, 1).data.join());
  expect(1).toBe(1);
});
