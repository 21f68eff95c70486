/** The label over a station: what is being made, the time left, and a ring that fills. */

import { pill } from '../../../core/label.ts';
import { minutes } from '../../../services/text/countdown.ts';
import { fitLine, T } from '../../../services/text/text.ts';
import type { LabelKind } from '../../live/labels.ts';

interface CraftWords {
  text: string;
  /** Whole seconds. */
  left: number;
  /** How much of it is done, in percent. */
  done: number;
}

const WIDTH = 320;
const HEIGHT = 56;
const MOST = 230;

export const CRAFT_LABEL: LabelKind<CraftWords> = {
  name: 'craft',
  width: WIDTH,
  height: HEIGHT,
  size: 0.55,
  steady: 16,
  near: 12,
  letters: 26,
  gone: 36,
  order: 6,
  centred: true,
  stacks: true,
  yields: true,
  depthTest: true,
  ticking: ['left', 'done'],
  paint(g, { text, left, done }) {
    const line = fitLine(g, text, 26, MOST, ` ${left > 0 ? minutes(left) : T('完成')}`);
    const wide = g.measureText(line).width;
    const [x, middle] = [(WIDTH - wide - 62) / 2, HEIGHT / 2];
    pill(g, '#d9a83a', [x, 2, wide + 62, HEIGHT - 4]);
    pill(g, '#281c12', [x + 2, 4, wide + 58, HEIGHT - 8]);
    g.lineWidth = 6;
    for (const [style, share] of [
      ['rgba(255,255,255,0.25)', 1],
      ['#7fd06a', done / 100],
    ] as const) {
      g.strokeStyle = style;
      g.beginPath();
      g.arc(x + 27, middle, 14, -Math.PI / 2, (2 * share - 0.5) * Math.PI);
      g.stroke();
    }
    g.fillStyle = '#fff4dc';
    g.textAlign = 'left';
    g.textBaseline = 'middle';
    g.fillText(line, x + 50, middle + 1);
  },
};

/** The own pet's lies over those of others, right above its name. */
export const OWN_CRAFT_LABEL: LabelKind<CraftWords> = {
  ...CRAFT_LABEL,
  name: 'own craft',
  order: 7,
  first: true,
  yields: false,
};
