/** The district under the camera. */

import { text } from '../../core/outside.ts';
import { districtAt } from '../../model/tiles.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';

export function inDistrict(s: BridgeState, x: number, y: number): void {
  const district = s.city ? districtAt(s.city, x, y) : undefined;
  const id = district ? text(district.id) || null : null;
  if (id === s.sent.district) return;
  s.sent.district = id;
  send(s, { type: 'district', id, name: district?.name ?? null });
}
