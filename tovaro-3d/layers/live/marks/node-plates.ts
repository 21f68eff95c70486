/** What hangs over a resource node that somebody holds. */

import { pill } from '../../../core/label.ts';
import { cssColor } from '../../../core/outside.ts';
import { fitLine, T } from '../../../services/text/text.ts';
import type { LabelKind } from '../labels.ts';

const common = {
  height: 64,
  order: 18,
  near: 12,
  steady: Number.POSITIVE_INFINITY,
  gone: 45,
  stacks: true,
  depthTest: true,
} as const;

/** The name, beside a strip in the holder's colour. */
export const NODE_PLATE: LabelKind<{ name: string; color: number }> = {
  ...common,
  name: 'node',
  width: 256,
  size: 0.45,
  letters: 32,
  paint(g, { name, color }, width, height) {
    const line = fitLine(g, name, 32, 200);
    const wide = g.measureText(line).width + 46;
    const left = (width - wide) / 2;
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
  },
};

/** A crate that says that it is full. */
export const CRATE: LabelKind<object> = {
  ...common,
  name: 'crate',
  width: 128,
  size: 0.6,
  letters: 24,
  paint(g) {
    const box = (style: string, x: number, y: number, w: number, h: number) => {
      g.fillStyle = style;
      g.fillRect(x, y, w, h);
    };
    box('#a86a3a', 22, 20, 52, 42);
    for (const y of [33, 46]) box('#8a5228', 22, y, 52, 2);
    box('#6a3a1e', 44, 20, 8, 42);
    box('#d8a83a', 20, 14, 56, 8);
    pill(g, '#c0301a', [58, 3, 66, 32], 16);
    g.fillStyle = '#fff';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillText(fitLine(g, T('满'), 24, 54), 91, 20);
  },
};
