/** What the plate over a wild point says. */

import { lookup } from '../../../core/outside.ts';
import { shortCountdown } from '../../../services/text/countdown.ts';
import { Tf } from '../../../services/text/text.ts';
import type { HoldWords } from '../hold-plate.ts';
import type { WildPoint } from './records.ts';

const ICONS = { mine: '⛏️', cave: '🕳️', crystal: '💎', lumber: '🪓', farm: '🌾', orchard: '🍌', fishing: '🐟' };

const OWN = 'rgba(30,110,50,0.92)';
const FREE = 'rgba(70,70,70,0.85)';
const GROUNDS = {
  rebel: 'rgba(120,24,18,0.9)',
  pirate: 'rgba(120,24,18,0.9)',
  player: 'rgba(28,62,130,0.9)',
  legion: 'rgba(28,62,130,0.9)',
};

export function plateOf(point: WildPoint, now: number): HoldWords {
  const { level, band, kind, name, holder, full, battle, mine, comeAt } = point;
  const soon = point.rallying && Number.isFinite(comeAt);
  return {
    level,
    full,
    battle,
    mine,
    band: band - 1,
    icon: ICONS[kind],
    name: soon ? Tf('叛军集结 {0}', ['']).trim() : name,
    // The countdown needs the room, and the flags tell who holds it.
    holder: soon ? '' : (holder?.name ?? ''),
    ...(soon && { time: shortCountdown(comeAt - now) }),
    ground: mine ? OWN : lookup(GROUNDS, holder?.kind, FREE),
  };
}
