/** The shapes of glowing particles: white on black in one picture of four by two cells. */

import { CanvasTexture } from 'three';

/** Cells by row from the top left. */
export const FR = { glow: 0, star: 1, ring: 2, slash: 3, heart: 4, streak: 5, soft: 6, rune: 7 } as const;

/**
 * The shapes below are drawn in plain pixels that assume a half cell of 64; another size here
 * would not scale them.
 */
const CELL = 128;
const TURN = 2 * Math.PI;

type Paint = CanvasRenderingContext2D;
/** How opaque a gradient is at each part of its way. */
type Fade = Readonly<Record<number, number>>;

const EDGES: Fade = { 0: 0, 0.5: 1, 1: 0 };
const white = (alpha: number) => `rgba(255,255,255,${alpha})`;

function faded(gradient: CanvasGradient, fade: Fade, colour = white): CanvasGradient {
  // Object keys that look like whole numbers come first, so 0, 0.5, 1 arrives as 0, 1, 0.5. That
  // does no harm, as a gradient sorts its stops by position.
  for (const [at, alpha] of Object.entries(fade)) gradient.addColorStop(Number(at), colour(alpha));
  return gradient;
}

/** A round light about a point, from `inner` to `radius`. */
function light(g: Paint, radius: number, fade: Fade, x = 0, y = 0, inner = 0): void {
  g.fillStyle = faded(g.createRadialGradient(x, y, inner, x, y, radius), fade);
  g.fillRect(-CELL / 2, -CELL / 2, CELL, CELL);
}

function line(g: Paint, width: number, alpha: number, draw: () => void): void {
  g.lineWidth = width;
  g.strokeStyle = white(alpha);
  g.beginPath();
  draw();
  g.stroke();
}

/** Each paints into a cell with its middle at the origin. */
const shapes: Readonly<Record<keyof typeof FR, (g: Paint) => void>> = {
  glow: (g) => light(g, 62, { 0: 1, 0.18: 0.85, 0.45: 0.3, 1: 0 }),
  star(g) {
    light(g, 30, { 0: 1, 0.4: 0.5, 1: 0 });
    // Each ellipse reaches out both ways, so four of them, an eighth of a turn apart, give eight
    // rays: long ones upright and level, short ones between.
    for (let i = 0; i < 4; i++) {
      const [long, wide] = i % 2 === 0 ? [62, 5] : [40, 3];
      g.fillStyle = faded(g.createLinearGradient(-long, 0, long, 0), EDGES);
      g.beginPath();
      g.ellipse(0, 0, long, wide, 0, 0, TURN);
      g.fill();
      g.rotate(TURN / 8);
    }
  },
  ring: (g) => light(g, 62, { 0: 0, 0.55: 1, 0.7: 0.6, 1: 0 }, 0, 0, 36),
  /** A crescent, bright along its outer edge. */
  slash(g) {
    // Both ends lie equally far from 1.5 π, which is straight up on a canvas, so the crescent is
    // symmetrical.
    const arc = (radius: number, from: number) => () => g.arc(0, 26, radius, from, 3 * Math.PI - from);
    // Thin arcs, each about a pixel inside the last, overlap and add up. They get fainter and
    // shorter inwards, which tapers the crescent's tips.
    for (let k = 0; k < 1; k += 0.04) line(g, 3, 0.22 * (1 - k), arc(56 - 26 * k, 1.08 * Math.PI + 0.25 * k));
    line(g, 5, 1, arc(56, 1.12 * Math.PI));
  },
  heart(g) {
    light(g, 60, { 0: 0.35, 1: 0 });
    g.fillStyle = white(1);
    g.beginPath();
    g.moveTo(0, 34);
    g.bezierCurveTo(-52, -4, -30, -44, 0, -18);
    g.bezierCurveTo(30, -44, 52, -4, 0, 34);
    g.fill();
  },
  streak(g) {
    g.fillStyle = faded(g.createLinearGradient(-8, 0, 8, 0), EDGES);
    g.fillRect(-10, -64, 20, 128);
    // Under `lighter`, black would add nothing. Painted over the strip instead, it darkens the
    // first and last 19 or so pixels, so that the streak has no hard ends. The strip runs along y,
    // the axis that the shader stretches.
    g.globalCompositeOperation = 'source-over';
    const ends = { 0: 1, 0.15: 0, 0.85: 0, 1: 1 };
    g.fillStyle = faded(g.createLinearGradient(0, -64, 0, 64), ends, (alpha) => `rgba(0,0,0,${alpha})`);
    g.fillRect(-12, -64, 24, 128);
  },
  soft(g) {
    // The farthest reach is 18 + 44 = 62 pixels, which just fits the half cell.
    for (let i = 0; i < 7; i++)
      light(g, 38 + 3 * (i % 3), { 0: 0.32, 1: 0 }, 18 * Math.cos(0.9 * i), 18 * Math.sin(0.9 * i));
  },
  rune(g) {
    const corner = (i: number, radius: number) =>
      [radius * Math.cos((i * TURN) / 12), radius * Math.sin((i * TURN) / 12)] as const;
    line(g, 4, 0.95, () => g.arc(0, 0, 56, 0, TURN));
    line(g, 2, 0.95, () => g.arc(0, 0, 46, 0, TURN));
    line(g, 3, 0.95, () => {
      // Even corners form a hexagon inside the rings, and odd ones place the short ticks between
      // the two rings.
      for (let i = 0; i < 12; i += 2) g.lineTo(...corner(i, 44));
      g.closePath();
      for (let i = 1; i < 12; i += 2) {
        g.moveTo(...corner(i, 46));
        g.lineTo(...corner(i, 56));
      }
    });
    light(g, 40, { 0: 0.25, 1: 0 });
  },
};

export function glowShapes(): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = 4 * CELL;
  canvas.height = 2 * CELL;
  const g = canvas.getContext('2d')!;
  g.fillRect(0, 0, canvas.width, canvas.height);
  for (const [name, paint] of Object.entries(shapes)) {
    const cell = FR[name as keyof typeof FR];
    // Saving and restoring confines each shape's clip, rotation and blending to its own cell. Cell
    // 7, for example, has its middle at 448, 192.
    g.save();
    g.translate(((cell % 4) + 0.5) * CELL, (Math.floor(cell / 4) + 0.5) * CELL);
    g.beginPath();
    g.rect(-CELL / 2, -CELL / 2, CELL, CELL);
    g.clip();
    g.globalCompositeOperation = 'lighter';
    paint(g);
    g.restore();
  }
  return new CanvasTexture(canvas);
}
