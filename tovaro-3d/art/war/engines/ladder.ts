/*
 * Builds a cart with a leaning ladder. `ladder` fills the body's builder with deck, wheels, shield
 * and ropes, then returns a plan whose `steps` runs later on a separate builder, in coordinates
 * that start at the pivot. The level picks the shield's material and adds fittings.
 */
import { BOTH } from '../../../core/series.ts';
import { box, cone, cylinder, ring } from '../../../core/shapes.ts';
import { banner, beam, type EngineContext, finial, handles, type Planning, wheel } from './joinery.ts';
import { lying } from './shapes.ts';

const SHIELDS = { 1: ['wood', 0xffffff], 2: ['leather', 0xc49a6a], 3: ['carve', 0xffffff] } as const;

/** A ladder on a cart, with a shield for those who push. */
export function* ladder(c: EngineContext): Planning {
  const { b, lv } = c;
  beam(c, [0, 0.42, 0], [1.1, 0.14, 2]);
  for (const s of BOTH) for (const z of [-0.7, 0.7]) wheel(c, [0.66 * s, 0.36, z], 0.36);
  yield;
  const [region, color] = SHIELDS[lv as 1 | 2 | 3];
  b.put(box(), region, [0, 0.95, -0.62], [1, 0.9, 0.14], { color, big: true });
  if (lv > 1) for (const y of [0.55, 1.35]) b.put(box(), 'metal', [0, y, -0.62], [1.04, 0.06, 0.17]);
  // Each rope runs from the deck at y 0.45, z 0.86 up to y 1.81, z 0.36, just where the rail
  // passes at pitch 0.62. A new pivot or pitch needs new ropes.
  for (const s of BOTH) b.put(cylinder(4), 'rope', [0.45 * s, 1.13, 0.61], [0.03, 1.45, 0.03], { r: [-0.35, 0, 0] });
  if (lv === 3) {
    for (const s of BOTH) finial(c, [0.46 * s, 1.44, -0.62]);
    banner(c, [-0.5, 0.5, 0.85], 1);
  }
  handles(c, -1.25);
  return { name: 'ladder', pivot: [0, 0.6, -0.5], pitch: 0.62, build: steps };
}

function steps(c: EngineContext): void {
  const { b, hi, lv } = c;
  // The rails start at the pivot, being 3.6 long and centred at 1.8. The second one breaks in a
  // damaged engine.
  for (const s of BOTH) beam(c, [0.38 * s, 1.8, 0], [0.1, 3.6, 0.1]);
  // Both pairs stay below the rails' end at 3.6: the last rung sits at 3.45 near and 3.15 far.
  const [rungs, gap] = hi ? [11, 0.32] : [6, 0.58];
  for (let i = 0; i < rungs; i++) b.put(lying(0, hi ? 6 : 4), 'wood', [0, 0.25 + gap * i, 0], [0.76, 0.06, 0.06]);
  for (const s of BOTH) {
    b.put(cone(hi ? 6 : 4), 'metal', [0.38 * s, 3.68, 0.1], [0.12, 0.3, 0.12], { r: [1.2, 0, 0] });
    const hook = ring(0.2, 8, 3, Math.PI);
    if (lv > 1) b.put(hook, 'metal', [0.38 * s, 3.55, 0.12], [0.24, 0.24, 0.24], { r: [0, Math.PI / 2, 0] });
  }
}
