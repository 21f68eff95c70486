/** Names over the nearest barracks. */

import type { Group } from 'three';
import { Label } from '../../../core/label.ts';
import { writeLine } from '../../../services/text/text.ts';
import type { Hut } from './records.ts';

const MOST = 10;

interface Plate {
  text: string;
  golden: boolean;
}

function paint(g: CanvasRenderingContext2D, { text, golden }: Plate): void {
  g.fillStyle = golden ? 'rgba(120,80,0,0.75)' : 'rgba(30,24,16,0.62)';
  g.beginPath();
  g.roundRect(8, 10, 240, 44, 14);
  g.fill();
  g.fillStyle = golden ? '#ffe9a8' : '#fff';
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  writeLine(g, text, [128, 33], 26, 228);
}

const heightOf = ({ level, target }: Hut) =>
  target.kind === 'official' ? 4.6 : level >= 5 ? 4.5 : level >= 3 ? 3.8 : 3;

export function createPlates(group: Group) {
  const labels: Label<Plate>[] = [];
  return {
    /** In the order of their claim; those that find no plate go without. */
    show(huts: readonly Hut[]): void {
      const shown = huts.slice(0, MOST);
      while (labels.length < shown.length) {
        const label = new Label({ width: 256, height: 64, size: 0.6, renderOrder: 5, paint });
        labels.push(label);
        group.add(label.sprite);
      }
      for (const [i, { sprite }] of labels.entries()) sprite.visible = i < shown.length;
      for (const [i, hut] of shown.entries()) {
        const office = hut.target.kind === 'official';
        const golden = hut.mine || office;
        const { sprite } = labels[i]!;
        labels[i]!.set(`${golden} ${hut.label}`, { text: hut.label, golden });
        const size = office ? 0.8 : 0.6;
        sprite.scale.set(4 * size, size, 1);
        sprite.position.set(hut.x, heightOf(hut) * hut.scale, hut.z);
      }
    },
    dispose(): void {
      for (const label of labels) label.dispose();
    },
  };
}
