/** The board over a job: what is done there, and how far it is. */

import { pill } from '../../../core/label.ts';
import { lookup } from '../../../core/outside.ts';
import { fitLine, T } from '../../../services/text/text.ts';
import type { LabelKind } from '../labels.ts';

export interface JobWords {
  icon: string;
  /** How far it is, from 0 to `STEPS`. */
  step: number;
  done: boolean;
}

/** The bar grows in so many steps, each of which is painted. */
export const STEPS = 40;

const LOOKS: Readonly<Record<string, readonly [glyph: string, color: string]>> = {
  gather: ['⛏️', '#6aa84f'],
  craft: ['🔨', '#c27c3a'],
  build: ['🧱', '#8a6a4a'],
  school: ['📖', '#4a7ac2'],
  farm: ['🌾', '#9ab84a'],
};

export const JOB_BOARD: LabelKind<JobWords> = {
  name: 'job',
  width: 128,
  height: 64,
  size: 1,
  order: 6,
  centred: true,
  near: 12,
  steady: Number.POSITIVE_INFINITY,
  ticking: ['step'],
  paint(g, { icon, step, done }) {
    const [glyph, color] = lookup(LOOKS, icon, ['⚙️', '#8a8a8a']);
    pill(g, done ? 'rgba(40,120,60,0.88)' : 'rgba(30,24,16,0.72)', [4, 10, 120, 44]);
    pill(g, color, [13, 13, 38, 38]);
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillStyle = '#fff';
    g.font = '22px system-ui, sans-serif';
    g.fillText(done ? '✓' : glyph, 32, 33);
    if (done) {
      g.fillText(fitLine(g, T('完成'), 22, 66), 85, 33);
      return;
    }
    pill(g, 'rgba(255,255,255,0.25)', [58, 26, 58, 12]);
    // Rounded ends need room, so that the first steps look alike.
    pill(g, color, [58, 26, Math.max(12, (58 * step) / STEPS), 12]);
  },
};

/** Only the own ones carry a word, once they are done. */
export const OWN_BOARD: LabelKind<JobWords> = { ...JOB_BOARD, name: 'own job', letters: 22, stacks: true };
