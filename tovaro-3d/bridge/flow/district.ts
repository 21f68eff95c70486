/** The district under the camera. */

import { finite, isRecord, list, record, text } from '../../core/outside.ts';
import type { TileBounds } from '../../model/types.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';

/** Null unless all four corners are numbers. */
export function readBounds(value: unknown): TileBounds | null {
  const { x0, y0, x1, y1 } = record(value);
  const known = [x0, y0, x1, y1].every((edge) => finite(edge) !== undefined);
  return known ? ({ x0, y0, x1, y1 } as TileBounds) : null;
}

export function inDistrict(s: BridgeState, x: number, y: number): void {
  const district = s.city?.districts.find((candidate) =>
    list(candidate.bounds).some((value) => {
      const bounds = isRecord(value) && readBounds(value);
      return bounds && x >= bounds.x0 && x <= bounds.x1 && y >= bounds.y0 && y <= bounds.y1;
    }),
  );
  const id = district ? text(district.id) || null : null;
  if (id === s.sent.district) return;
  s.sent.district = id;
  send(s, { type: 'district', id, name: district?.name ?? null });
}
