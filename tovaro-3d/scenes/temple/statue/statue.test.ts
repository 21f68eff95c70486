import { MeshBasicMaterial } from 'three';
import { expect, test } from 'vitest';
import { loadBakedBuddha, readStatue } from './baked.ts';
import type { BakedMeta } from './baked-meta.ts';
import { curls } from './curls.ts';
import { ell, surfZ } from './fields.ts';
import { body, head } from './figure.ts';

const meta = (idxBytes: number): BakedMeta => ({
  name: 'body',
  vertices: 3,
  triangles: 2,
  posBytes: 18,
  idxBytes,
  scale: [1, 1, 1],
  center: [0, 0, 0],
});

/** Three corners at 0, then 65535 and 0 again along x; the faces (0, 1, 2) and (1, 2, 0). */
const data = (...codes: number[]) => {
  const positions = new Int16Array([0, 0, 0, -1, 0, 0, 1, 0, 0]);
  return Uint8Array.from([...new Uint8Array(positions.buffer), ...codes]);
};

test('reads corners that wrap round and faces that count back', () => {
  const mesh = readStatue(data(0, 0, 0, 2, 1, 3), [meta(6)]).get('body')!;
  expect([...mesh.index]).toEqual([0, 1, 2, 1, 2, 0]);
  expect([mesh.position[0], mesh.position[3], mesh.position[6]]).toEqual([-1, 1, -1]);
});

test.each([
  ['ends too early', data(0, 0, 0, 2, 1), 5],
  ['has codes of another length', data(0, 0, 0, 2, 1, 3), 7],
  ['names a corner before the first', data(0, 0, 0, 4, 1, 3), 6],
  ['names a fourth corner of three', data(0, 0, 0, 0, 1, 3), 6],
])('refuses data that %s', (_, bytes, length) => {
  expect(() => readStatue(bytes, [meta(length)])).toThrow();
});

test('the shipped figure lies on the surfaces it was made from', async () => {
  const baked = await loadBakedBuddha();
  for (const [name, field] of [['body', body] as const, ['head', head] as const]) {
    const { position } = baked!.get(name)!;
    let worst = 0;
    for (let i = 0; i < position.length; i += 30)
      worst = Math.max(worst, Math.abs(field(position[i]!, position[i + 1]!, position[i + 2]!)));
    expect(worst).toBeLessThan(0.01);
  }
});

test('fields: the centre of a body, a line that starts inside, and the hair', () => {
  expect(ell([1, 2, 3], [0.3, 0.2, 0.5])(1, 2, 3)).toBe(-0.2);
  expect(surfZ(() => -1, 0, 0, 1.2)).toBe(1.2);
  expect(curls(new MeshBasicMaterial()).count).toBe(503 + 167);
});
