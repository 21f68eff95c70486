import { BOTH } from '../../../core/series.ts';
import { box, cone, pyramid } from '../../../core/shapes.ts';
import { BLACK } from './engine-builder.ts';
import { banner, beam, type EngineContext, finial, handles, iron, type Planning, trim, wheel } from './joinery.ts';

const HIDE = 0xc49a6a;
const SCREENS = { 1: ['leather', 0xd8b890], 2: ['leather', HIDE], 3: ['carve', 0xffffff] } as const;
const ROOFS = { 1: ['rattan', 0xffffff], 2: ['wood', 0x9a6a4a] } as const;

/** A tower on wheels, with slits for archers. */
export function* towerCart(c: EngineContext): Planning {
  const { b, hi, lv } = c;
  beam(c, [0, 0.42, 0], [1.6, 0.16, 1.8]);
  for (const s of BOTH) for (const z of [-0.65, 0.65]) wheel(c, [0.9 * s, 0.42, z], 0.42);
  yield;
  for (const s of BOTH) for (const z of [-0.7, 0.7]) beam(c, [0.68 * s, 2.05, z], [0.12, 3.2, 0.12]);
  for (const y of [1.3, 2.2, 3.15]) b.put(box(), 'wood', [0, y, 0], [1.5, 0.1, 1.55], { color: 0xd8b080, big: true });
  const [region, color] = SCREENS[lv as 1 | 2 | 3];
  b.put(box(), region, [0, 1.75, 0.82], [1.5, 2.2, 0.1], { color, big: true, rep: 2 });
  for (let i = 0; i < 6; i++) b.put(box(), iron(c), [0.24 * i - 0.6, 1.75, 0.87], [0.04, 2.2, 0.03]);
  for (const y of [1.6, 2.5])
    for (const x of [-0.36, 0.36]) b.put(box(), 'eye', [x, y, 0.878], [0.08, 0.3, 0.02], { color: BLACK });
  for (const s of BOTH)
    b.put(box(), 'leather', [0.76 * s, 1.75, 0], [0.06, 2.2, 1.5], { color: HIDE, big: true, rep: 2 });
  for (const s of BOTH)
    for (const x of [-0.6, -0.2, 0.2, 0.6]) b.put(box(), 'wood', [x, 3.4, 0.72 * s], [0.18, 0.4, 0.08]);
  for (const s of BOTH) for (const z of [-0.35, 0.35]) b.put(box(), 'wood', [0.72 * s, 3.4, z], [0.08, 0.4, 0.18]);
  if (lv > 1 && hi)
    for (const s of BOTH) for (const z of [-0.72, 0.72]) b.put(box(), trim(c), [0.72 * s, 3.62, z], [0.16, 0.06, 0.16]);
  yield;
  if (lv === 3) gildedRoof(c);
  else {
    const [cover, tint] = ROOFS[lv as 1 | 2];
    b.put(pyramid(), cover, [0, 3.95, 0], [1.9, 0.6, 1.9], { color: tint, rep: 4 });
    if (lv === 2 && hi) b.put(box(), 'metal', [0, 3.65, 0], [1.94, 0.05, 1.94]);
  }
  banner(c, [0.68, 3.62, -0.7], lv === 3 ? 1.2 : 0.9);
  handles(c, -1.25, 1.4);
  return null;
}

function gildedRoof(c: EngineContext): void {
  const { b, hi } = c;
  for (let i = 0; i < 3; i++) {
    const [w, y] = [1.9 - 0.5 * i, 3.85 + 0.32 * i];
    b.put(pyramid(), 'capar', [0, y, 0], [w, 0.42, w], { big: true, rep: 4 });
    if (!hi) continue;
    b.put(box(), 'gold', [0, y - 0.2, 0], [1.03 * w, 0.05, 1.03 * w], { big: true });
    for (const z of BOTH)
      for (const x of BOTH)
        b.put(cone(5), 'gold', [0.5 * w * x, y - 0.1, 0.5 * w * z], [0.05, 0.24, 0.05], { r: [0.6 * z, 0, -0.6 * x] });
  }
  finial(c, [0, 4.7, 0], 1.3);
}
