/** The one material of everything that glows after dark: lamp heads and lit windows of the whole city. */

import { MeshLambertMaterial } from 'three';
import { shared } from '../core/dispose.ts';

export const nightGlow = shared(
  new MeshLambertMaterial({ color: 0x5a5048, emissive: 0xffb45a, emissiveIntensity: 0, name: 'nightGlow' }),
);
nightGlow.userData['noBake'] = true;

let applied = -1;

/** Dark glass by day, warm light at night. */
export function setNightGlow(night: number): void {
  if (Math.abs(night - applied) < 0.005) return;
  applied = night;
  nightGlow.emissiveIntensity = 0.04 + 2.3 * night;
  nightGlow.color.setHex(night > 0.5 ? 0x7a6a58 : 0x5a5048);
}
