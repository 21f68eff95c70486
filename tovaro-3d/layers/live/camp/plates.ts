/** Names over the nearest barracks. */

import { pill } from '../../../core/label.ts';
import { signed } from '../../../model/pick-tile.ts';
import { writeLine } from '../../../services/text/text.ts';
import type { LabelKind, Labels } from '../labels.ts';
import type { Hut } from './records.ts';

/** More would hide the barracks. */
export const MOST_PLATES = 10;

const PLATE: LabelKind<{ text: string; golden: boolean }> = {
  name: 'barracks',
  width: 240,
  height: 44,
  size: 0.42,
  order: 5,
  near: 12,
  letters: 26,
  stacks: true,
  paint(g, { text, golden }, width, height) {
    pill(g, golden ? 'rgba(120,80,0,0.75)' : 'rgba(30,24,16,0.62)', [0, 0, width, height], 14);
    g.fillStyle = golden ? '#ffe9a8' : '#fff';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    writeLine(g, text, [width / 2, height / 2 + 1], 26, width - 12);
  },
};

export function showPlate(labels: Labels, { x, z, level, scale, label, mine, target }: Hut): void {
  const office = target.kind === 'official';
  const height = level >= 5 ? 4.5 : level >= 3 ? 3.8 : 3;
  const look = { scale: office ? 1.3 : 1, of: signed(target.kind, target.id, { x, z }) };
  labels.show(PLATE, { text: label, golden: mine || office }, x, height * scale, z, look);
}
