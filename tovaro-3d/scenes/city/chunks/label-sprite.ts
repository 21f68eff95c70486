/** A small plate with one line of text, for shop signs and names. */

import { Label, pill } from '../../../core/label.ts';
import { writeLine } from '../../../services/text/text.ts';

/** `wide` is the plate's width by its height, halved; `letters` the font's pixels, of the 64 of its height. */
export function labelSprite(text: string, wide = 2, letters = 30) {
  const label = new Label<string>({
    width: 128 * wide,
    height: 64,
    depthTest: true,
    paint(g, words, width) {
      pill(g, 'rgba(90,30,15,0.85)', [4, 6, width - 8, 52], 10);
      g.fillStyle = '#ffe9b0';
      g.textAlign = 'center';
      g.textBaseline = 'middle';
      writeLine(g, words, [width / 2, 33], letters, width - 20);
    },
  });
  label.set(text, text);
  return label.sprite;
}
