/** What floats over a pet's head when it answers its player: a mark, stars, a speech bubble. */

import type { CanvasTexture, Sprite } from 'three';
import { canvasTexture, signSprite } from '../../../core/label.ts';
import { graphemes, wrapText } from '../../../services/text/fit.ts';

const FONT = 'system-ui, sans-serif';
/**
 * Counted in UTF-16 units, as `length` counts them, so an emoji takes two or more.
 */
const LONGEST = 120;
const LINE = 50;
/**
 * With one line the body runs from 4 to 86 of 112 pixels, so letters centred at 45 sit in its
 * middle; the last 26 pixels hold the tail.
 */
const BORDERS = 62;
/** The height of a bubble with one line, in its own pixels, of which its letters have `LETTERS`. */
export const BUBBLE_LINE = LINE + BORDERS;
export const LETTERS = 40;

export function floating(texture?: CanvasTexture): Sprite {
  const sprite = signSprite(texture, 20);
  sprite.visible = false;
  return sprite;
}

export function ideaTexture(): CanvasTexture {
  return canvasTexture(128, 128, (g) => {
    g.beginPath();
    g.arc(64, 64, 52, 0, 2 * Math.PI);
    g.fillStyle = '#ffcf3a';
    g.fill();
    g.lineWidth = 9;
    g.strokeStyle = 'rgba(70,35,10,.95)';
    g.stroke();
    g.font = `bold 84px ${FONT}`;
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillStyle = '#5a2a0a';
    g.fillText('!', 64, 68);
  });
}

export function starTexture(): CanvasTexture {
  return canvasTexture(64, 64, (g) => {
    g.beginPath();
    // Ten corners, 36 degrees apart and starting at the top, take turns at radius 28 and 12, which
    // gives five points.
    for (let i = 0; i < 10; i++) {
      const angle = -Math.PI / 2 + (i * Math.PI) / 5;
      const radius = i % 2 ? 12 : 28;
      g.lineTo(32 + radius * Math.cos(angle), 32 + radius * Math.sin(angle));
    }
    g.closePath();
    g.fillStyle = '#ffe24a';
    g.fill();
    g.lineWidth = 3;
    g.strokeStyle = '#c88a10';
    g.stroke();
  });
}

/** No more than `LONGEST` units of the text, and no half of a character. */
export function shortened(text: string): string {
  if (text.length <= LONGEST) return text;
  let out = '';
  // The cut at 240 units may split a character, but that one ends far beyond 120 and is not taken
  // over. It spares dividing the whole of a very long text.
  for (const letter of graphemes(text.slice(0, 2 * LONGEST))) {
    if (out.length + letter.length > LONGEST) break;
    out += letter;
  }
  return out;
}

const measure = document.createElement('canvas').getContext('2d')!;

export function bubbleTexture(text: string): CanvasTexture {
  const font = `bold ${LETTERS}px ${FONT}`;
  // Must be set before wrapping, because the widths depend on it. The drawing context has a font
  // of its own, so it is set there again.
  measure.font = font;
  const lines = wrapText(measure, shortened(text), 480);
  // Letters 200 wide give a canvas of 252, with 26 free on either side.
  const widest = Math.max(120, ...lines.map((line) => measure.measureText(line).width));
  const width = Math.ceil(widest + 52);
  const height = Math.ceil(lines.length * LINE + BORDERS);
  return canvasTexture(width, height, (g) => {
    const [middle, foot] = [width / 2, height - 26];
    g.beginPath();
    // One outline, with the tail in it.
    g.moveTo(28, 4);
    g.arcTo(width - 4, 4, width - 4, foot, 24);
    g.arcTo(width - 4, foot, 4, foot, 24);
    g.lineTo(middle + 14, foot);
    g.lineTo(middle, height - 4);
    g.lineTo(middle - 14, foot);
    g.arcTo(4, foot, 4, 4, 24);
    g.arcTo(4, 4, width - 4, 4, 24);
    g.closePath();
    g.fillStyle = 'rgba(255,253,246,.97)';
    g.fill();
    g.lineWidth = 5;
    // A pointed join at the tail's tip would reach about 4.7 pixels out, past the 4 left below it;
    // a round one reaches 2.5.
    g.lineJoin = 'round';
    g.strokeStyle = 'rgba(90,58,26,.9)';
    g.stroke();
    g.font = font;
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillStyle = '#4a2e14';
    lines.forEach((line, i) => {
      g.fillText(line, middle, 45 + LINE * i);
    });
  });
}
