/** The pictures on tags: a pill with the pet's name, a plate with the pennant of its legion. */

import type { CanvasTexture } from 'three';
import { canvasTexture, pill } from '../../../core/label.ts';
import { cssColor, lookup, parseColor } from '../../../core/outside.ts';
import { curLang, fitText } from '../../../services/text/text.ts';

/** The share of each picture's height that its letters take. */
export const NAME_LETTERS = 60 / 128;
export const PLATE_LETTERS = 28 / 56;

const FONT = 'system-ui, "PingFang SC", "Noto Sans CJK SC", sans-serif';
const EMBLEM = { elephant: '象', lotus: '莲', sun: '日', sword: '剑', star: '星', dragon: '龙' };
const EMBLEM_ICON = { elephant: '🐘', lotus: '🪷', sun: '☀', sword: '⚔', star: '★', dragon: '🐉' };

/** Returns the width of the pill in pixels. */
export function paintName(g: CanvasRenderingContext2D, name: string, mine: boolean): number {
  if (!name) return 0;
  g.font = `900 60px ${FONT}`;
  const fitted = fitText(g, name, mine ? 378 : 440);
  const width = Math.min(440, g.measureText(fitted).width + (mine ? 62 : 0)) + 56;
  const left = 256 - width / 2;
  pill(g, mine ? 'rgba(150,70,10,.92)' : 'rgba(24,22,18,.72)', [left, 14, width, 96], 46);
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.lineJoin = 'round';
  g.lineWidth = 7;
  const write = (word: string, x: number, y: number, color: string, most?: number): void => {
    g.lineWidth = 9;
    g.strokeStyle = 'rgba(20,10,0,.9)';
    g.strokeText(word, x, y, most);
    g.fillStyle = color;
    g.fillText(word, x, y, most);
  };
  if (mine) {
    g.strokeStyle = '#ffd860';
    g.stroke();
  }
  write(fitted, mine ? 282 : 256, 64, mine ? '#fff3c0' : '#f4f0e6', 440);
  if (!mine) return width;
  g.font = `900 54px ${FONT}`;
  write('★', left + 50, 62, '#ffd860');
  return width;
}

/** Where the name on a plate begins, and the room it has at most. */
const NAME_AT = 66;
const NAME_ROOM = 200;
const NAME_FONT = `bold 28px ${FONT}`;

/** As wide as the name needs it. */
export function paintPlate(legion: Record<string, unknown>, name: string): CanvasTexture {
  const ruler = document.createElement('canvas').getContext('2d')!;
  ruler.font = NAME_FONT;
  const line = fitText(ruler, name, NAME_ROOM);
  const width = Math.ceil(NAME_AT + ruler.measureText(line).width + 14);
  return canvasTexture(width, 56, (g) => {
    pill(g, 'rgba(20,18,15,.6)', [2, 6, width - 4, 44], 10);
    const frame = lookup({ leader: '#e8c040', officer: '#c8ccd4' }, legion.role, '');
    if (frame) {
      g.lineWidth = 4;
      g.strokeStyle = frame;
      g.stroke();
    }
    g.fillStyle = '#d8c8a0';
    g.fillRect(14, 10, 4, 36);
    g.fillStyle = cssColor(parseColor(legion.color, 0xc8302a));
    g.beginPath();
    for (const [x, y] of [
      [18, 11],
      [58, 11],
      [50, 23],
      [58, 35],
      [18, 35],
    ] as const)
      g.lineTo(x, y);
    g.fill();
    g.fillStyle = '#fff';
    g.font = `bold 18px ${FONT}`;
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillText(lookup(curLang() === 'zh' ? EMBLEM : EMBLEM_ICON, legion.emblem, '★'), 34, 24);
    g.fillStyle = '#fff4dc';
    g.font = NAME_FONT;
    g.textAlign = 'left';
    g.fillText(line, NAME_AT, 29);
  });
}
