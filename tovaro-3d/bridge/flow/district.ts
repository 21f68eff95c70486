/** The district under the camera. */

import { sentId } from '../../core/outside.ts';
import { districtAt } from '../../model/tiles.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';

export function inDistrict(s: BridgeState, x: number, y: number): void {
  const district = s.town.city ? districtAt(s.town.city, x, y) : undefined;
  const id = sentId(district?.id);
  if (id === s.sent.district) return;
  s.sent.district = id;
  send(s, { type: 'district', id, name: district?.name ?? null });
}
