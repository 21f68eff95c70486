/** The small open houses where the town puts up its boards. */

import { HALL } from '../../../../art/kit/place.ts';
import type { RoomKit, RoomSize } from '../../kit/kit.ts';

export const KIOSK: RoomSize = { W: 8, D: 5.5, H: 3.8 };
/** In front of the back wall's panels. */
export const KIOSK_WALL = -KIOSK.D / 2 + 0.12;

export function kiosk(kit: RoomKit): void {
  kit.shell({
    ...KIOSK,
    floor: 0x9a8a6a,
    wall: 0xe0d0b0,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  });
}
