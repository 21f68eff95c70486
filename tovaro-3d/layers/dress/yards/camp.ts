/** Soldiers who drill, patrol and march in their camp and before its gates. */

import { rack, target } from '../../../art/war/camps/props.ts';
import { BOTH, range } from '../../../core/series.ts';
import type { TileBounds } from '../../../model/types.ts';
import type { Layout, Yard } from './yard.ts';

const SIZE = 1.35;
const BACK = Math.PI;
const EAST = Math.PI / 2;
const MOST = { low: 5, other: 9 };

/** The ground that the camp's office takes, in tiles from the north-western corner of its slice. */
function officeOf(yard: Yard): TileBounds | null {
  let office: TileBounds | null = null;
  for (let y = 0; y < yard.d; y++)
    for (let x = 0; x < yard.w; x++) {
      if (yard.tile(x + 0.5 - yard.w / 2, y + 0.5 - yard.d / 2) !== 'O') continue;
      office ??= { x0: x, x1: x, y0: y, y1: y };
      office = { ...office, x0: Math.min(office.x0, x), x1: Math.max(office.x1, x), y1: y };
    }
  return office;
}

/** A slice of the camp, from its western to its eastern edge. */
export const camp: Layout = function* (yard) {
  const { props, w, d, low } = yard;
  const [left, top] = [-w / 2, -d / 2];
  const office = officeOf(yard);
  yield;
  let drill = Number.NEGATIVE_INFINITY;
  if (office) {
    drill = office.y1 + 1;
    const z = top + drill + 0.45;
    let men = 0;
    for (let x = office.x0 - 4; x <= office.x1 + 5 && men < (low ? MOST.low : MOST.other); x += 1.6) {
      if (yard.tile(left + x, z) !== 'g') continue;
      men++;
      yard.one('drill', 'thrust', left + x, z, 0, { size: SIZE, phase: 0 });
    }
    if (men) yard.one('spear', 'idle', left + (office.x0 + office.x1 + 1) / 2, z + 2, BACK, { size: 1.5 });
  }
  yield;
  let lanes = 0;
  for (let y = 2; y <= d - 2; y++) {
    if (y % 8 === 0) yield;
    const z = top + y + 0.5;
    // Nobody walks through those who drill.
    if (y >= drill && y < drill + 3) continue;
    if (!range(w / 3).every((i) => 'gR'.includes(yard.tile(left + 3 * i + 0.5, z)))) continue;
    if (lanes++ % 3) continue;
    for (const i of range(low ? 1 : 2))
      yard.walker('spear', [left + 1 + 1.1 * i, z], [-left - 1 - 1.1 * (1 - i), z], { size: SIZE });
  }
  yield;
  for (let y = 6; y < d - 4; y += 14) {
    const [x, z] = [left - 1.5, top + y];
    if (!yard.free(x, z + 1, 0.5, 1.6)) continue;
    rack(props.pieces.frame([x, 0, z], EAST), [0, 0, 0], true);
    target(props.pieces.frame([x, 0, z + 2], EAST), [0, 0, 0]);
    yield;
  }
};

/** A small block marches to and fro on the avenue between the camp's gates. */
export const march: Layout = (yard) => {
  const far = yard.d / 2 - 4;
  for (const i of range(3))
    for (const side of yard.low ? [-1] : BOTH) {
      const [x, z] = [0.6 * side, 1.2 * i];
      yard.walker('drill', [x, z - far], [x, z + far - 2.4], { size: 1.4 });
    }
};
