/** Two storeys of rooms to let behind shared verandas. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { box, cyl, lantern, railing, sph, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { DOOR } from '../houses/house.ts';
import { type Builder, CREAM, GOLD, GREEN, RED, STONE, TEAK, WHITE } from './official.ts';

const LAUNDRY = [0xc0392b, 0xe8b84a, 0x2a6a9a, 0xf2ede2] as const;
/**
 * The heights 1.2 (half a storey) and 5.1 (the plinth's 0.3 and two storeys) are written out below
 * and must change along with this.
 */
const STOREY = 2.4;

/** One floor's rooms, from its floor upwards. */
function rooms(p: Pieces, bw: number, bd: number, wall: number): void {
  box(p, [0, 1.2, 0], [bw, STOREY, bd], wall);
  box(p, [0, STOREY, 0], [bw + 0.06, 0.1, bd + 0.06], TEAK);
  for (const i of range(bw / 1.8)) {
    const x = -bw / 2 + 0.9 + 1.8 * i;
    windowBox(p, [x, 1.3, bd / 2 + 0.01], 0.6, 0.9, TEAK);
    // A door's right edge lies at x + 1.15, so it is left out where it would overrun the wall.
    // With bw = 7.2 the windows stand at -2.7, -0.9, 0.9 and 2.7, and the last one gets no door.
    if (x + 1.2 < bw / 2) box(p, [x + 0.85, 0.95, bd / 2 + 0.01], [0.6, 1.7, 0.04], DOOR);
  }
  const back = p.frame([0, 1.3, -bd / 2 - 0.01], Math.PI);
  for (const i of range(bw / 1.8)) windowBox(back, [-bw / 2 + 0.9 + 1.8 * i, 0, 0], 0.6, 0.9, TEAK);
  // The side windows share the depth evenly: 4.8 gives three, at -1.6, 0 and 1.6. A wall less than
  // 1.6 deep gets none.
  const n = Math.floor(bd / 1.6);
  for (const side of BOTH) {
    const wallSide = p.frame([side * (bw / 2 + 0.01), 1.3, 0], (side * Math.PI) / 2);
    for (const i of range(n)) windowBox(wallSide, [((i + 0.5) / n - 0.5) * bd, 0, 0], 0.5, 0.8, TEAK);
  }
}

/** The veranda in front of one floor, at the wall's foot; the upper one has a hand rail. */
function veranda(p: Pieces, bw: number, upper: boolean, low: boolean): void {
  box(p, [0, 0.06, 0.7], [bw + 0.4, 0.12, 1.4], TEAK);
  if (upper) railing(p, { x: [-bw / 2, bw / 2], y: 0.07, z: 1.38, colour: TEAK, h: 0.5, gap: 0.6 });
  // A narrow house has no more than a post at either end.
  const gaps = Math.max(1, Math.floor(bw / 2.4));
  // One post more than there are gaps, and a lantern in the middle of each gap, hence the test on
  // i. The lower bound of one gap also keeps the division from meeting zero.
  for (const i of range(gaps + 1)) {
    const x = -bw / 2 - 0.1 + (i * (bw + 0.2)) / gaps;
    cyl(p, [x, 1.2, 1.35], [0.16, STOREY, 0.16], TEAK);
    if (!low && i < gaps) lantern(p, [x + (bw + 0.2) / gaps / 2, 2.16, 1.3]);
  }
  if (low) return;
  for (const i of range(bw / 1.8)) {
    const x = -bw / 2 + 1.4 + 1.8 * i;
    cyl(p, [x, 0.22, 1.15], [0.2, 0.22, 0.2], 0xa85a36);
    sph(p, [x, 0.4, 1.15], [0.28, 0.24, 0.28], GREEN);
  }
}

export const apartment: Builder = ({ pieces: p, w, d, low }) => {
  // The block sits behind the plot's middle to make room for the veranda, which reaches 1.4 beyond
  // the front wall.
  const [bw, bd, zc] = [0.8 * w, 0.62 * d, -0.08 * d];
  box(p, [0, 0.15, zc], [bw + 0.6, 0.3, bd + 0.6], STONE);
  for (const [floor, wall] of [WHITE, CREAM].entries()) {
    // The floors start at 0.3 and 2.7. Both helpers build from a floor of height 0, so the frame
    // alone lifts them.
    const y = 0.3 + STOREY * floor;
    rooms(p.frame([0, y, zc]), bw, bd, wall);
    veranda(p.frame([0, y, zc + bd / 2]), bw, floor > 0, low);
  }
  roofTier(p, [0, 5.1, zc], [bw + 1.2, 1.6, bd + 1.4], { colour: RED, trim: GOLD, hang: true, chofa: true });
  // The laundry hangs just outside the upper railing, 1.43 from the wall against the rail's 1.38.
  if (!low)
    for (const [i, colour] of LAUNDRY.entries())
      box(p, [-bw / 2 + 1 + 0.5 * i, 3.35, zc + bd / 2 + 1.43], [0.4, 0.55, 0.02], colour);
  return null;
};
