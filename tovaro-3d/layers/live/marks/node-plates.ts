/** What hangs over a resource node that somebody holds. */

import { pill } from '../../../core/label.ts';
import { cssColor } from '../../../core/outside.ts';
import { fitLine, T } from '../../../services/text/text.ts';
import type { LabelKind } from '../labels.ts';

const common = {
  width: 256,
  height: 64,
  size: 0.45,
  order: 18,
  near: 12,
  steady: Number.POSITIVE_INFINITY,
  gone: 45,
  stacks: true,
  depthTest: true,
} as const;

interface NodeWords {
  name: string;
  color: number;
}

/** So wide is a crate beside the name. */
const CRATE = 74;

/** The name, beside a strip in the holder's colour, with room for a crate after it. */
function paintName(g: CanvasRenderingContext2D, { name, color }: NodeWords, height: number, room: number): number {
  const line = fitLine(g, name, 32, 200 - room);
  const wide = g.measureText(line).width + 46;
  const left = (common.width - wide - room) / 2;
  pill(g, '#1e1a16', [left, 4, wide, height - 8], 10);
  g.save();
  g.clip();
  g.fillStyle = cssColor(color);
  g.fillRect(left, 0, 16, height);
  g.restore();
  g.strokeStyle = '#e8b840';
  g.lineWidth = 4;
  g.stroke();
  g.fillStyle = '#f2e6d0';
  g.textBaseline = 'middle';
  g.fillText(line, left + 28, 34);
  return left + wide;
}

export const NODE_PLATE: LabelKind<NodeWords> = {
  ...common,
  name: 'node',
  letters: 32,
  paint: (g, words, _width, height) => void paintName(g, words, height, 0),
};

/** The same with a crate that says that it is full: one picture, so that the crate never hangs over somebody else. */
export const FULL_NODE_PLATE: LabelKind<NodeWords> = {
  ...common,
  name: 'full node',
  letters: 25,
  paint(g, words, _width, height) {
    const left = paintName(g, words, height, CRATE) + 8;
    const box = (style: string, x: number, y: number, w: number, h: number) => {
      g.fillStyle = style;
      g.fillRect(left + x, y, w, h);
    };
    box('#a86a3a', 4, 14, 58, 48);
    for (const y of [30, 46]) box('#8a5228', 4, y, 58, 2);
    box('#d8a83a', 2, 8, 62, 8);
    pill(g, '#c0301a', [left, 22, CRATE - 8, 32], 16);
    g.fillStyle = '#fff';
    g.textAlign = 'center';
    g.fillText(fitLine(g, T('满'), 25, 56), left + (CRATE - 8) / 2, 39);
  },
};
