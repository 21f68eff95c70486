/** Workshops: one hall in the colours of its trade, with the trade's things around it. */

import { lookup } from '../../../core/outside.ts';
import { BOTH, range } from '../../../core/series.ts';
import type { Workshop } from '../../../model/workshops.ts';
import { box, cyl } from '../../kit/prims.ts';
import { BRICK, type Builder, CREAM, GOLD, type Official, RED, TEAK, WHITE } from './official.ts';
import { smoke } from './smoke.ts';
import { type Hall, type HallLook, thaiHall } from './thai-hall.ts';

/**
 * A trade chooses its colours and perhaps its tiers; all other measures are shared and set in
 * workshop. What equip adds is built after the hall, since it needs the hall's measures.
 */
interface Trade {
  look: Pick<HallLook, 'wall' | 'roofs' | 'trim'> & { tiers?: number };
  equip?: (official: Official, hall: Hall) => void;
}

const BANNERS = [0xc0392b, 0xe8b84a, 0x2a6a9a, 0x7a2a6a, 0x2a7a5a, 0xe8732a, 0xc0392b] as const;
const BAMBOO = 0xc9a46a;
const CLOTHS = [0x7a2a6a, 0xd4a640, 0xa8241c, 0x2a6a5a] as const;

function chimney(o: Official, { bw, bd, zc }: Hall): void {
  const [x, z] = [bw / 2 - 1, zc - bd / 2 + 0.8];
  // Reaches from 1.5 to 5.7, so its lower end is hidden in the hall; the smoke starts 0.2 above
  // its mouth. Change the height and the smoke has to follow.
  box(o.pieces, [x, 3.6, z], [0.8, 4.2, 0.8], 0x8a4a32);
  smoke(o, [x, 5.9, z]);
}

function cloths({ pieces: p, w, d }: Official, { bw, cz }: Hall): void {
  // Under the beam: higher up the eaves come down over the outer ones.
  for (const [i, colour] of BANNERS.entries())
    box(p, [-bw / 2 + 0.6 + (i * (bw - 1.2)) / 6, 2.48, cz + 0.2], [0.35, 0.45, 0.02], colour);
  const line = p.frame([-w / 2 + 1.75, 0, d / 2 - 0.4]);
  for (const side of BOTH) cyl(line, [1.05 * side, 1, 0], [0.08, 2, 0.08], BAMBOO);
  box(line, [0, 1.92, 0], [2.2, 0.05, 0.05], BAMBOO);
  // Four cloths 0.4 wide at -0.75, -0.25, 0.25 and 0.75, so 0.1 stays free between them. They end
  // at 1.9, just under the pole.
  for (const [i, colour] of CLOTHS.entries()) box(line, [0.5 * i - 0.75, 1.2, 0], [0.4, 1.4, 0.04], colour);
}

function timber({ pieces: p, w, d }: Official, { bw, cz }: Hall): void {
  for (const i of range(2)) box(p, [-bw / 2 + 1.2 + 0.5 * i, 1.1, cz + 0.25], [0.12, 2, 0.12], 0xc89a62, [0, 0, 0.12]);
  for (const i of range(6)) {
    const above = i >= 4;
    // The remainder puts logs 4 and 5 at the same depth as logs 0 and 1, on which they lie, 0.35
    // higher.
    const z = d / 2 - 0.5 - 0.4 * (i % 4);
    cyl(p, [w / 2 - 1.2, above ? 0.55 : 0.2, z], [0.35, 2.2, 0.35], 0x8a5a32, [0, 0, Math.PI / 2]);
  }
}

/** A boat in the making beside the steps: a keel with its ribs, on trestles. */
function hull({ pieces, w }: Official, { stairs }: Hall): void {
  const room = w / 2 - stairs.w / 2 - 0.2;
  // The boat is built 4 long and scaled down to the room beside the steps, never up. With w 8 and
  // steps 1.6 wide, room is 3 and the scale 0.75, so the keel runs from -4 to -1.
  const p = pieces.frame([-w / 2 + room / 2, 0, stairs.z + 0.3], 0, Math.min(1, room / 4));
  box(p, [0, 0.3, 0], [4, 0.12, 0.2], TEAK);
  for (const x of [-1.2, 1.2]) box(p, [x, 0.12, 0], [0.16, 0.24, 1], 0x8a6a3a);
  for (const i of range(7)) {
    const x = 0.5 * (i - 3);
    // The ribs stand closer together and more upright towards both ends: 1 in the middle, 0.685 at
    // x 1.5.
    const full = 1 - 0.14 * x * x;
    for (const side of BOTH) box(p, [x, 0.72, 0.36 * full * side], [0.1, 0.95, 0.1], TEAK, [0.6 * full * side, 0, 0]);
  }
}

/** What a workshop without a known trade looks like, and the shipyard with its hull. */
const PLAIN: Trade = { look: { wall: BRICK, roofs: [0x6a3a28, 0x5a3020], trim: 0xb08a3a } };

/**
 * The Record type demands an entry for every Workshop, so a new trade does not compile until it
 * has a look here.
 */
const TRADES: Readonly<Record<Workshop, Trade>> = {
  smelter: { look: { wall: 0x7a3a2a, roofs: [0x4a4a52, 0x3a3a42], trim: 0x9a8a6a }, equip: chimney },
  carpentry: { look: { wall: 0x9a7048, roofs: [0xb8a060, 0x8a6a3a], trim: 0x6a4a2c }, equip: timber },
  kitchen: { look: { wall: WHITE, roofs: [0xc4572e, RED], trim: GOLD, tiers: 2 }, equip: chimney },
  weaving: { look: { wall: CREAM, roofs: [0x3f6a4a, 0x2f5a3a], trim: GOLD, tiers: 2 }, equip: cloths },
  kiln: { look: { wall: 0xb0643a, roofs: [0xa85a36, 0x8a4a2a], trim: GOLD }, equip: chimney },
  shipyard: { ...PLAIN, equip: hull },
};

export const workshop: Builder = (o) => {
  // A missing or unknown trade falls back to PLAIN, which has no equip; hence the optional call
  // below.
  const { look, equip } = lookup(TRADES, o.record.workshop, PLAIN);
  // The look is spread last, so a trade's own tiers win over the single tier given here.
  const hall = thaiHall(o, { tiers: 1, plinth: 0.25, height: 2.6, columns: 5, column: TEAK, body: 0.8, ...look });
  equip?.(o, hall);
  return hall.door;
};
