/** The plate over a place that somebody holds: its level, its name, and who that is. */

import { pill } from '../../core/label.ts';
import { fitLine, T, Tf } from '../../services/text/text.ts';
import type { LabelKind } from './labels.ts';

export interface HoldWords {
  level: number;
  /** The colour of the level, from 0 (grey) to 3 (gold). */
  band: number;
  icon?: string;
  name?: string;
  holder?: string;
  /** A countdown behind the name. */
  time?: string;
  /** The holder's stash is full. */
  full?: boolean;
  battle?: boolean;
  mine?: boolean;
  /** What the plate is made of while all is quiet. */
  ground?: string;
}

const BANDS = ['#8a8f96', '#4f9a4a', '#3a78c8', '#d4a72c'];

/** The band of a level from 1 to 20. */
export const bandOf = (level: number): number => Math.min(3, Math.max(0, Math.floor((Math.round(level) - 1) / 5)));

function paint(g: CanvasRenderingContext2D, words: HoldWords): void {
  const { level, band, icon, name, holder, time, full, battle, mine, ground = 'rgba(22,18,14,0.82)' } = words;
  pill(g, battle ? 'rgba(150,28,20,0.92)' : ground, [4, 8, 376, 56], 14);
  if (mine) {
    g.strokeStyle = '#ffd54a';
    g.lineWidth = 3;
    g.stroke();
  }
  pill(g, BANDS[band]!, [8, 12, 148, 48], 11);
  g.textBaseline = 'middle';
  g.textAlign = 'center';
  g.fillStyle = '#fff';
  g.fillText(fitLine(g, [icon, Tf('Lv. {0}', [level])].filter(Boolean).join(' '), 34, 138), 82, 37);
  const line = battle ? `⚔ ${T('交战中')}` : [name, holder].filter(Boolean).join(' · ') || T('无主');
  g.textAlign = 'left';
  g.fillStyle = '#fff6dc';
  g.fillText(fitLine(g, line, 24, full ? 172 : 204, battle || !time ? '' : ` ${time}`), 166, 37);
  if (!full) return;
  g.fillStyle = '#c0301a';
  g.beginPath();
  g.arc(358, 36, 18, 0, 2 * Math.PI);
  g.fill();
  g.textAlign = 'center';
  g.fillStyle = '#fff';
  g.fillText(fitLine(g, T('满'), 22, 32), 358, 37);
}

/** Its smallest words can still be read on a phone held upright. */
export const HOLD_PLATE: LabelKind<HoldWords> = {
  name: 'hold',
  width: 384,
  height: 72,
  size: 1.1,
  order: 18,
  near: 24,
  letters: 24,
  stacks: true,
  ticking: ['time'],
  paint,
};
