/** The pictures on tags: a pill with the pet's name, a plate with the pennant of its legion. */

import { pill } from '../../../core/label.ts';
import { cssColor, lookup, parseColor } from '../../../core/outside.ts';
import type { PictureKind } from '../../../layers/live/signs.ts';
import { curLang, fitText } from '../../../services/text/text.ts';

/** The share of each picture's height that its letters take. */
export const NAME_LETTERS = 60 / 128;
export const PLATE_LETTERS = 28 / 56;

const FONT = 'system-ui, "PingFang SC", "Noto Sans CJK SC", sans-serif';
const EMBLEM = { elephant: '象', lotus: '莲', sun: '日', sword: '剑', star: '星', dragon: '龙' };
const EMBLEM_ICON = { elephant: '🐘', lotus: '🪷', sun: '☀', sword: '⚔', star: '★', dragon: '🐉' };

type Pen = CanvasRenderingContext2D;

export interface NameWords {
  name: string;
  mine: boolean;
}

/** The name as far as there is room for it, and the width of its pill in pixels. */
function fitName(g: Pen, { name, mine }: NameWords): { line: string; width: number } {
  if (!name) return { line: '', width: 0 };
  g.font = `900 60px ${FONT}`;
  const line = fitText(g, name, mine ? 378 : 440);
  return { line, width: Math.min(440, g.measureText(line).width + (mine ? 62 : 0)) + 56 };
}

function paintName(g: Pen, words: NameWords): void {
  const { mine } = words;
  const { line, width } = fitName(g, words);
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
  write(line, mine ? 282 : 256, 64, mine ? '#fff3c0' : '#f4f0e6', 440);
  if (!mine) return;
  g.font = `900 54px ${FONT}`;
  write('★', left + 50, 62, '#ffd860');
}

export const NAME: PictureKind<NameWords> = { name: 'name', width: 512, height: 128, paint: paintName };
/** How wide the pill is for the height of its picture: short names need little room. */
export const nameWidth = (g: Pen, words: NameWords): number => fitName(g, words).width / NAME.height;

export interface PlateWords {
  name: string;
  color: unknown;
  emblem: unknown;
  role: unknown;
}

/** Where the name on a plate begins, and the room it has at most. */
const NAME_AT = 66;
const NAME_ROOM = 200;
const END = 14;

/** As wide as the name needs it. */
function fitPlate(g: Pen, { name }: PlateWords): { line: string; width: number } {
  g.font = `bold 28px ${FONT}`;
  const line = fitText(g, name, NAME_ROOM);
  return { line, width: Math.ceil(NAME_AT + g.measureText(line).width + END) };
}

function paintPlate(g: Pen, words: PlateWords, whole: number): void {
  const { color, emblem, role } = words;
  const { line, width } = fitPlate(g, words);
  const { font } = g;
  g.translate((whole - width) / 2, 0);
  pill(g, 'rgba(20,18,15,.6)', [2, 6, width - 4, 44], 10);
  const frame = lookup({ leader: '#e8c040', officer: '#c8ccd4' }, role, '');
  if (frame) {
    g.lineWidth = 4;
    g.strokeStyle = frame;
    g.stroke();
  }
  g.fillStyle = '#d8c8a0';
  g.fillRect(14, 10, 4, 36);
  g.fillStyle = cssColor(parseColor(color, 0xc8302a));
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
  g.fillText(lookup(curLang() === 'zh' ? EMBLEM : EMBLEM_ICON, emblem, '★'), 34, 24);
  g.fillStyle = '#fff4dc';
  g.font = font;
  g.textAlign = 'left';
  g.fillText(line, NAME_AT, 29);
}

export const PLATE: PictureKind<PlateWords> = {
  name: 'plate',
  width: NAME_AT + NAME_ROOM + END,
  height: 56,
  paint: paintPlate,
};
export const plateWidth = (g: Pen, words: PlateWords): number => fitPlate(g, words).width / PLATE.height;
