import { BOTH } from '../../../core/series.ts';
import { box, cylinder, ring, solid, sphere } from '../../../core/shapes.ts';
import { GEM } from '../troops/recipe.ts';
import { beam, type EngineContext, finial, handles, type Planning, wheel } from './joinery.ts';
import { gablet, lying } from './shapes.ts';

/** A battering ram under a roof of hides. */
export function* ram(c: EngineContext): Planning {
  const { b, hi, lv } = c;
  beam(c, [0, 0.42, 0], [1.3, 0.14, 2.6]);
  for (const s of BOTH) for (const z of [-0.95, 0, 0.95]) wheel(c, [0.75 * s, 0.38, z], 0.38);
  yield;
  for (const s of BOTH) for (const z of [-1.1, 0, 1.1]) beam(c, [0.55 * s, 1.05, z], [0.12, 1.2, 0.12]);
  for (const s of BOTH) {
    const r = [0, 0, -0.62 * s] as const;
    b.put(box(), 'leather', [0.36 * s, 1.82, 0], [0.88, 0.06, 2.7], { color: 0xc49a6a, r, big: true, rep: 3 });
    for (let i = 0; i < 5; i++)
      b.put(box(), 'wood', [0.37 * s, 1.86, 0.55 * i - 1.1], [0.92, 0.05, 0.08], { color: 0x8a6a4a, r });
    if (!hi) continue;
    for (let i = 0; i < 9; i++) {
      const down = i % 3;
      const at = [s * (0.12 + 0.24 * down), 2.03 - 0.17 * down, 1.2 * Math.floor(i / 3) - 1.2] as const;
      b.put(sphere(4, 3), lv > 1 ? 'metal' : 'rope', at, [0.05, 0.05, 0.05], { color: 0x3a3a3a });
    }
  }
  yield;
  b.put(box(), lv === 3 ? 'gold' : 'wood', [0, 2.12, 0], [0.14, 0.14, 2.8], { big: true });
  for (const z of [-1.33, 1.33]) {
    b.put(gablet(), lv === 3 ? 'carve' : 'wood', [0, 1.58, z], [1.42, 0.5, 1]);
    if (lv === 3) finial(c, [0, 2.2, z]);
  }
  if (lv === 3) for (const s of BOTH) b.put(box(), 'capar', [0.66 * s, 0.75, 0], [0.02, 0.45, 2.5], { rep: 4 });
  handles(c, -1.55, 1.2);
  return { name: 'ram', pivot: [0, 1, 0.3], build: log };
}

/** A log with the head of a real ram. */
function log(c: EngineContext): void {
  const { b, hi, lv } = c;
  const head = lv === 3 ? 'gold' : 'bronze';
  const sides = hi ? 10 : 6;
  b.put(lying(2, sides), 'wood', [0, 0, 0], [0.34, 0.34, 2.9], { big: true });
  if (lv > 1) for (const z of [-1.1, -0.4, 0.4, 1]) b.put(lying(2, sides), 'metal', [0, 0, z], [0.38, 0.38, 0.08]);
  b.put(hi ? sphere(12, 8) : sphere(6, 4), head, [0, 0.02, 1.55], [0.46, 0.44, 0.5], { big: true });
  b.put(hi ? sphere(10, 6) : sphere(5, 3), head, [0, -0.06, 1.82], [0.28, 0.26, 0.3]);
  for (const s of BOTH) {
    const horn = ring(0.28, hi ? 12 : 6, hi ? 5 : 3, 1.5 * Math.PI);
    b.put(horn, head, [0.24 * s, 0.12, 1.5], [0.36, 0.36, 0.36], { r: [0, Math.PI / 2, 0] });
    if (lv === 3) b.put(solid(8), 'gem', [0.14 * s, 0.12, 1.75], [0.07, 0.07, 0.05], { color: GEM.red });
    else b.put(sphere(5, 4), 'metal', [0.14 * s, 0.12, 1.75], [0.07, 0.07, 0.05], { color: 0x2a2018 });
  }
  for (const z of [-0.6, 0.6]) b.put(cylinder(4), lv > 1 ? 'metal' : 'rope', [0, 0.55, z], [0.03, 1.1, 0.03]);
}
