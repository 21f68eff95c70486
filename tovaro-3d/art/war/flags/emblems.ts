/** The emblems of legions, in gold with a dark outline. */

import { lookup } from '../../../core/outside.ts';
import { BANNERS } from './banners.ts';

/** Draws around the origin in a frame whose unit is the emblem's radius, y downwards. */
type Emblem = (g: CanvasRenderingContext2D) => void;

const GOLD = '#f2c84a';
const DARK = '#3a2410';
const OUTLINE = 0.08;

function shape(g: CanvasRenderingContext2D, path: () => void): void {
  g.beginPath();
  path();
  g.fill();
  g.stroke();
}

const disc = (g: CanvasRenderingContext2D, x: number, y: number, rx: number, ry = rx) =>
  shape(g, () => g.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI));

const bar = (g: CanvasRenderingContext2D, x: number, y: number, w: number, h: number) =>
  shape(g, () => g.rect(x, y, w, h));

/** Open below when `closed` is false: its foot vanishes in what is drawn around it. */
function polygon(g: CanvasRenderingContext2D, corners: readonly (readonly [number, number])[], closed = true): void {
  shape(g, () => {
    for (const [x, y] of corners) g.lineTo(x, y);
    if (closed) g.closePath();
  });
}

function turned(g: CanvasRenderingContext2D, angle: number, draw: () => void): void {
  g.save();
  g.rotate(angle);
  draw();
  g.restore();
}

const sun: Emblem = (g) => {
  const ray = [
    [-0.12, -0.55],
    [0, -0.95],
    [0.12, -0.55],
  ] as const;
  for (let i = 0; i < 12; i++) turned(g, (i * Math.PI) / 6, () => polygon(g, ray, false));
  disc(g, 0, 0, 0.5);
};

/** The petals fan out from the flower's foot, the middle one in front. */
const lotus: Emblem = (g) => {
  const petals = [
    [-1.2, 0.85],
    [1.2, 0.85],
    [-0.62, 1],
    [0.62, 1],
    [0, 1.1],
  ] as const;
  g.save();
  g.translate(0, 0.45);
  for (const [angle, s] of petals)
    turned(g, angle, () =>
      shape(g, () => {
        g.moveTo(0, 0);
        g.quadraticCurveTo(-0.5 * s, -0.6 * s, 0, -1.2 * s);
        g.quadraticCurveTo(0.5 * s, -0.6 * s, 0, 0);
      }),
    );
  g.restore();
  bar(g, -0.6, 0.45, 1.2, 0.16);
};

/** A round limb: a thick line with an outline. */
function limb(g: CanvasRenderingContext2D, width: number, path: () => void): void {
  g.save();
  g.beginPath();
  path();
  g.lineWidth = width + OUTLINE;
  g.stroke();
  g.strokeStyle = GOLD;
  g.lineWidth = width - OUTLINE;
  g.stroke();
  g.restore();
}

const elephant: Emblem = (g) => {
  disc(g, 0, 0, 0.62, 0.42);
  disc(g, 0.55, -0.12, 0.3);
  limb(g, 0.14, () => {
    g.moveTo(0.78, -0.05);
    g.quadraticCurveTo(0.98, 0.35, 0.75, 0.62);
  });
  for (const x of [-0.4, -0.12, 0.18, 0.42]) bar(g, x - 0.08, 0.3, 0.16, 0.38);
  disc(g, 0.3, -0.1, 0.16, 0.24);
};

const sword: Emblem = (g) => {
  const blade = [
    [0, -0.92],
    [0.12, -0.7],
    [0.1, 0.35],
    [-0.1, 0.35],
    [-0.12, -0.7],
  ] as const;
  polygon(g, blade);
  bar(g, -0.42, 0.35, 0.84, 0.13);
  bar(g, -0.07, 0.48, 0.14, 0.32);
  disc(g, 0, 0.86, 0.1);
};

const star: Emblem = (g) => {
  const corner = (i: number) => {
    const [angle, far] = [(i * Math.PI) / 5 - Math.PI / 2, i % 2 === 0 ? 0.9 : 0.38];
    return [far * Math.cos(angle), far * Math.sin(angle)] as const;
  };
  polygon(
    g,
    Array.from({ length: 10 }, (_, i) => corner(i)),
  );
};

/** A naga that rears up from its coil, with a crest. */
const dragon: Emblem = (g) => {
  g.lineCap = 'round';
  limb(g, 0.3, () => {
    g.moveTo(-0.72, 0.62);
    g.bezierCurveTo(-0.1, 0.95, 0.85, 0.7, 0.45, 0.22);
    g.bezierCurveTo(0.2, -0.08, -0.4, 0.05, -0.12, -0.45);
  });
  const crest = [
    [
      [-0.3, -0.36],
      [-0.74, -0.42],
      [-0.32, -0.56],
    ],
    [
      [-0.32, -0.5],
      [-0.66, -0.78],
      [-0.18, -0.7],
    ],
    [
      [-0.24, -0.66],
      [-0.34, -0.98],
      [0.02, -0.74],
    ],
  ] as const;
  for (const spike of crest) polygon(g, spike);
  const head = [
    [-0.34, -0.34],
    [-0.3, -0.64],
    [-0.04, -0.78],
    [0.2, -0.68],
    [0.58, -0.66],
    [0.54, -0.5],
    [0.22, -0.46],
    [0.5, -0.34],
    [0.4, -0.22],
    [0.02, -0.26],
  ] as const;
  polygon(g, head);
  g.fillStyle = DARK;
  g.beginPath();
  g.arc(0, -0.58, 0.06, 0, 2 * Math.PI);
  g.fill();
};

const EMBLEMS: Readonly<Record<string, Emblem>> = { elephant, lotus, sun, sword, star, dragon };

/** All that a flag can show. */
export const SIGNS: readonly string[] = [...Object.keys(EMBLEMS), ...Object.keys(BANNERS)];

/** The emblem or banner that a word stands for: all that are unknown share the dragon. */
export const emblemOf = (word: unknown): string =>
  lookup(EMBLEMS, word, null) || lookup(BANNERS, word, null) ? String(word) : 'dragon';

export function drawEmblem(g: CanvasRenderingContext2D, emblem: unknown, cx: number, cy: number, r: number): void {
  g.save();
  g.translate(cx, cy);
  g.scale(r, r);
  g.fillStyle = GOLD;
  g.strokeStyle = DARK;
  g.lineWidth = OUTLINE;
  g.lineJoin = 'round';
  lookup(EMBLEMS, emblem, dragon)(g);
  g.restore();
}
