/** A small plate with one line of text, for shop signs and names. */

import { Label, pill } from '../../../core/label.ts';

/** `wide` is the plate's width by its height, halved; `letters` the font's pixels, of the 64 of its height. */
export function labelSprite(text: string, wide = 2, letters = 30) {
  const label = new Label<string>({
    width: 128 * wide,
    height: 64,
    depthTest: true,
    paint(g, words, width) {
      pill(g, 'rgba(90,30,15,0.85)', [4, 6, width - 8, 52], 10);
      g.fillStyle = '#ffe9b0';
      g.font = `bold ${letters}px system-ui, sans-serif`;
      g.textAlign = 'center';
      g.textBaseline = 'middle';
      g.fillText(words, width / 2, 33, width - 20);
    },
  });
  label.set(text, text);
  return label.sprite;
}
