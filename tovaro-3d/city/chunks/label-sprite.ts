/** A small plate with one line of text, for shop signs, countdowns and names. */

import { Label } from '../../core/label.ts';

const FONT = 'bold 30px system-ui, sans-serif';

export function plateLabel(wide = 2): Label<string> {
  return new Label<string>({
    width: 128 * wide,
    height: 64,
    depthTest: true,
    paint(g, text, width) {
      g.fillStyle = 'rgba(90,30,15,0.85)';
      g.beginPath();
      g.roundRect(4, 6, width - 8, 52, 10);
      g.fill();
      g.fillStyle = '#ffe9b0';
      g.font = FONT;
      g.textAlign = 'center';
      g.textBaseline = 'middle';
      // The last argument makes the canvas squeeze longer text instead of letting it run over: at
      // a width of 256 the text gets at most 236 pixels, while the plate behind it is 248 wide.
      g.fillText(text, width / 2, 33, width - 20);
    },
  });
}

export function labelSprite(text: string, wide = 2) {
  const label = plateLabel(wide);
  label.set(text, text);
  return label.sprite;
}
