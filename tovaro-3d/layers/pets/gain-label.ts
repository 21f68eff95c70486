/** The little plate of a gain: a drawn icon and what was gained. */

import { oval, pill } from '../../core/label.ts';
import { lookup } from '../../core/outside.ts';
import { fitText } from '../../services/text/text.ts';

const FONT = 'system-ui, "PingFang SC", sans-serif';

/** What an icon can show; a symbol of the host's own is drawn as text. */
export type GainIcon = 'tree' | 'rock' | 'fish' | 'farm' | 'bush' | 'fruit' | 'bag';

type Pen = CanvasRenderingContext2D;

function shape(g: Pen, color: string, ...corners: [number, number][]): void {
  g.fillStyle = color;
  g.beginPath();
  for (const [x, y] of corners) g.lineTo(x, y);
  g.fill();
}

function rod(g: Pen, color: string, width: number, from: number, to: number): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  g.beginPath();
  g.moveTo(0, from);
  g.lineTo(0, to);
  g.stroke();
}

/** Drawn around the middle of the icon's place. */
const ICONS: Record<GainIcon, (g: Pen) => void> = {
  tree(g) {
    g.fillStyle = '#8a5a2a';
    g.fillRect(-26, -12, 46, 24);
    oval(g, '#e8c88a', [20, 0], 9, 12);
    g.strokeStyle = '#a8763a';
    g.lineWidth = 2;
    g.beginPath();
    g.ellipse(20, 0, 4, 6, 0, 0, 2 * Math.PI);
    g.stroke();
  },
  rock(g) {
    shape(g, '#8a8a94', [-24, 12], [-16, -16], [8, -22], [26, -4], [18, 18]);
    for (const [x, y] of [
      [-6, -6],
      [8, 4],
      [-12, 8],
    ] as const)
      oval(g, '#ffd24a', [x, y], 4);
  },
  fish(g) {
    oval(g, '#6ab0e0', [0, 0], 24, 12);
    shape(g, '#6ab0e0', [20, 0], [34, -12], [34, 12]);
    oval(g, '#1a2a3a', [-12, -3], 3);
  },
  farm(g) {
    rod(g, '#7a9a3a', 4, 26, -10);
    for (let i = 0; i < 5; i++) oval(g, '#f0c040', [i % 2 ? 7 : -7, 7 * i - 22], 6, 9, i % 2 ? 0.5 : -0.5);
  },
  bush(g) {
    for (const [x, y, s] of [
      [-10, 4, 14],
      [10, 2, 13],
      [0, -10, 13],
    ] as const)
      oval(g, '#4aa04a', [x, y], s, 0.7 * s, 0.4);
    rod(g, '#2a6a2a', 2, 20, -6);
  },
  fruit(g) {
    oval(g, '#e8402a', [0, 4], 20);
    oval(g, '#4a9a3a', [6, -18], 9, 5, -0.5);
    oval(g, 'rgba(255,255,255,.5)', [-7, -3], 5);
  },
  bag(g) {
    oval(g, '#c8954a', [0, 6], 22, 18);
    g.fillStyle = '#8a5a2a';
    g.fillRect(-8, -18, 16, 8);
    oval(g, '#ffe27a', [0, 6], 6);
  },
};

/** Sets the font as large as the text allows, down to 60 % of `size`; what is longer still is cut. */
export function fitFont(g: Pen, text: string, weight: string, size: number, width: number): string {
  g.font = `${weight} ${size}px ${FONT}`;
  const share = Math.max(0.6, Math.min(1, width / g.measureText(text).width));
  g.font = `${weight} ${Math.floor(size * share)}px ${FONT}`;
  return fitText(g, text, width);
}

export interface GainPlate {
  /** A drawn icon, or the host's symbol. */
  icon: string;
  text: string;
}

export const PLATE_WIDTH = 256;
export const PLATE_HEIGHT = 96;

export function paintPlate(g: Pen, { icon, text }: GainPlate): void {
  pill(g, 'rgba(30,20,10,.62)', [8, 8, 240, 80], 40);
  g.textBaseline = 'middle';
  const drawn = lookup(ICONS, icon, null);
  if (drawn) {
    g.save();
    g.translate(52, 48);
    drawn(g);
    g.restore();
  } else {
    g.font = `48px system-ui`;
    g.textAlign = 'center';
    g.fillStyle = '#ffe27a';
    g.fillText(icon, 52, 50);
    g.textAlign = 'left';
  }
  const line = fitFont(g, text, 'bold', 44, 138);
  g.lineJoin = 'round';
  g.lineWidth = 7;
  g.strokeStyle = 'rgba(60,30,10,.9)';
  g.strokeText(line, 100, 50);
  g.fillStyle = '#ffe27a';
  g.fillText(line, 100, 50);
}
