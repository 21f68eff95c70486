/** What a war horse wears: a plain saddle, then bronze, then gold from head to tail. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { ring, solid } from '../../../core/shapes.ts';
import { plume } from './headgear.ts';
import { GEM, metalOf, onPiece, type Recipe, WHITE } from './recipe.ts';
import { dome, patch, plate, rod, spike } from './shapes.ts';

const HORN = 0x6a3a1a;
const GIRTH = 0x4a2a14;
const STRAP = 0x3a2214;

export function horseTack(k: Recipe): void {
  const { b, hi, lv, team } = k;
  // A blanket under the plain saddle, a pad between saddle and caparison.
  const hem = lv === 1 ? 0.45 : 0.26;
  b.add(hi ? patch(12, 2, 0.06, hem) : patch(6, 2, 0.06, hem), 'cloth', team, [0, 1.04, 0], [0.58, 0.66, 0.7]);
  b.add(hi ? dome(10, 2) : dome(6, 2), 'leather', WHITE, [0, 1.32, 0], [0.42, 0.14, 0.46]);
  const around: Vec3 = [Math.PI / 2, 0, 0];
  b.add(rod(hi ? 12 : 6, 0.5, 0.5, true), 'leather', GIRTH, [0, 1, 0.1], [0.58, 0.07, 0.62], around);
  if (hi) harness(k);
  if (lv > 1) armour(k);
  if (lv === 3) finery(k);
}

function harness({ b, lv }: Recipe): void {
  const arch = ring(0.09, 8, 5, Math.PI);
  b.add(arch, 'leather', HORN, [0, 1.34, 0.19], [0.24, 0.2, 0.3], [0.2, 0, 0]);
  b.add(arch, 'leather', HORN, [0, 1.34, -0.23], [0.34, 0.26, 0.3], [-0.2, 0, 0]);
  const snout: Vec3 = [0.95, 0, 0];
  b.add(ring(0.05, 12, 4), 'leather', STRAP, [0, 1.635, 1.09], [0.215, 0.235, 0.2], snout);
  b.add(ring(0.04, 12, 4), 'leather', STRAP, [0, 1.8, 0.935], [0.25, 0.27, 0.24], snout);
  for (const side of BOTH) {
    b.add(rod(4), 'leather', STRAP, [0.3 * side, 1, 0], [0.04, 0.34, 0.04]);
    b.add(ring(0.12, 8, 4), lv === 1 ? 'metal' : metalOf(lv), WHITE, [0.3 * side, 0.8, 0], [0.11, 0.13, 0.16]);
    b.add(rod(4, 0.5, 0.5, true), 'leather', STRAP, [0.145 * side, 1.48, 0.65], [0.018, 0.95, 0.018], [1.33, 0, 0]);
  }
}

function armour({ b, hi, lv, team }: Recipe): void {
  const metal = metalOf(lv);
  const mask = hi ? patch(10, 4, 0, 0.42) : patch(5, 2, 0, 0.42);
  b.add(mask, metal, WHITE, [0, 1.745, 0.985], [0.26, 0.28, 0.45], [0.95, 0, 0]);
  // The breast strap lies on the chest, and on its gold.
  b.add(patch(hi ? 18 : 9, 1, 0.45, 0.51, 1.7), metal, WHITE, [0, 1.08, 0.45], [lv === 3 ? 0.54 : 0.51, 0.68, 0.59]);
  for (const side of BOTH) {
    const cloth = (top: number, foot: number) => patch(hi ? 14 : 6, hi ? 3 : 2, top, foot, 1, side / 2);
    if (lv === 2) b.add(cloth(0.2, 0.5), 'cape', team, [0, 1.04, 0.02], [0.58, 0.64, 1.04]);
    else b.add(cloth(0.2, 0.62), 'capar', WHITE, [0, 1.04, 0.02], [0.58, 0.64, 1.04]);
    if (lv === 3) b.add(cloth(0.15, 0.53), 'cape', team, [0, 1.1, -0.42], [0.6, 0.66, 0.6]);
  }
}

function finery({ b, hi }: Recipe): void {
  const breast = hi ? patch(12, 4, 0.2, 0.7, 1.2) : patch(6, 2, 0.2, 0.7, 1.2);
  b.add(breast, 'gold', WHITE, [0, 1.08, 0.46], [0.54, 0.66, 0.56]);
  if (!hi) return;
  const neck: Vec3 = [0.62, 0, 0];
  for (const side of BOTH) {
    for (let i = 0; i < 4; i++) {
      const at = onPiece([0, 1.42, 0.66], neck, [(0.142 - 0.012 * i) * side, 0.12 * i - 0.15, 0.01]);
      b.add(plate(8, [0, 0.3]), 'gold', WHITE, at, [0.23, 0.16, 0.02], [neck[0], (Math.PI / 2) * side, 0]);
    }
    // Along the lower edge of the caparison.
    for (let i = 0; i < 10; i++) {
      const angle = 0.28 * (i - 4.5);
      const at: Vec3 = [0.27 * Math.cos(angle) * side, 0.89, 0.02 + 0.483 * Math.sin(angle)];
      b.add(spike(4), 'gold', WHITE, at, [0.035, 0.08, 0.035], [Math.PI, 0, 0]);
    }
  }
  const gem = solid(8);
  b.add(gem, 'gem', GEM.red, [0, 1.83, 1.1], [0.06, 0.07, 0.05], [0.95, 0, 0]);
  b.add(spike(), 'gold', WHITE, [0, 1.97, 0.95], [0.05, 0.2, 0.05]);
  plume(b, [0, 2.09, 0.93]);
  for (const x of [-0.12, 0, 0.12]) b.add(gem, 'gem', GEM.green, [x, 1.06, 0.715 - 0.9 * x * x], [0.05, 0.06, 0.04]);
}
