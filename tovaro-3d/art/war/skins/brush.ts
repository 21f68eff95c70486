/** The strokes that the cells of the troops' picture are painted with. */

/** A cell's side in pixels. */
export const SIDE = 256;

type Canvas = CanvasRenderingContext2D;

/** One cell while it is painted: its colours, how high they stand out (the lighter, the higher), and its draws. */
export interface Cell {
  color: Canvas;
  relief: Canvas;
  random(): number;
}

export const grey = (value: number) => {
  const k = Math.max(0, Math.min(255, Math.round(value)));
  return `rgb(${k},${k},${k})`;
};

export function fill(g: Canvas, style: string, x = 0, y = 0, width = SIDE, height = SIDE): void {
  g.fillStyle = style;
  g.fillRect(x, y, width, height);
}

/** From one colour at the top to another at the bottom. */
export function fade(g: Canvas, top: string, bottom: string): void {
  const shades = g.createLinearGradient(0, 0, 0, SIDE);
  shades.addColorStop(0, top);
  shades.addColorStop(1, bottom);
  g.fillStyle = shades;
  g.fillRect(0, 0, SIDE, SIDE);
}

export function line(g: Canvas, style: string, width: number, trace: () => void): void {
  g.strokeStyle = style;
  g.lineWidth = width;
  g.beginPath();
  trace();
  g.stroke();
}

export function dot(g: Canvas, style: string, x: number, y: number, rx: number, ry = rx): void {
  g.fillStyle = style;
  g.beginPath();
  g.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
  g.fill();
}

/** Upright stripes that shade a cloth's folds. */
export function stripes(g: Canvas, width: number, style: (x: number) => string): void {
  for (let x = 0; x < SIDE; x += width) fill(g, style(x), x, 0, width);
}

/** A band of light across polished metal. */
export function shine(g: Canvas, strength: number): void {
  const band = g.createLinearGradient(0, 0, 0.6 * SIDE, SIDE);
  band.addColorStop(0.3, 'rgba(255,255,255,0)');
  band.addColorStop(0.45, `rgba(255,252,230,${strength})`);
  band.addColorStop(0.6, 'rgba(255,255,255,0)');
  g.fillStyle = band;
  g.fillRect(0, 0, SIDE, SIDE);
}

export function scratches({ color, random }: Cell, count: number, style: string): void {
  for (let i = 0; i < count; i++) {
    const [x, y, length, angle] = [SIDE * random(), SIDE * random(), 4 + 14 * random(), 6 * random()];
    line(color, style, 1.2, () => {
      color.moveTo(x, y);
      color.lineTo(x + length * Math.cos(angle), y + length * Math.sin(angle));
    });
  }
}

/** Rows of bulging scales, each with two engraved curls. */
export function scales({ color, relief }: Cell, dark: string, light: string, step: number): void {
  const half = step / 2;
  for (let row = -1; row < SIDE / step + 2; row++)
    for (let column = -1; column < SIDE / step + 1; column++) {
      const x = column * step + (row % 2 === 0 ? 0 : half);
      const y = 0.8 * row * step;
      const bulge = relief.createRadialGradient(x, y + 0.15 * step, 1, x, y + 0.15 * step, half);
      bulge.addColorStop(0, '#d0d0d0');
      bulge.addColorStop(1, '#484848');
      relief.fillStyle = bulge;
      relief.beginPath();
      relief.arc(x, y, half, 0, Math.PI);
      relief.fill();
      line(color, dark, 3, () => color.arc(x, y, half, 0, Math.PI));
      line(color, light, 1.6, () => color.arc(x, y + 2, half - 4, 0.25, Math.PI - 0.25));
      for (const side of [-3, 3]) line(color, dark, 1, () => color.arc(x + side, y + 0.18 * step, 3, 0, 1.5 * Math.PI));
    }
}

/** A band of flame-like Thai leaves from the left edge to the right, raised from their ground. */
export function leaves({ color, relief }: Cell, top: number, height: number, style: string): void {
  const h = height;
  const leaf = (g: Canvas, x: number, y: number, fillStyle: string) => {
    g.fillStyle = fillStyle;
    g.beginPath();
    g.moveTo(x - 0.45 * h, y + 0.35 * h);
    g.quadraticCurveTo(x - 0.1 * h, y - 0.6 * h, x + 0.4 * h, y - 0.45 * h);
    g.quadraticCurveTo(x, y - 0.1 * h, x + 0.1 * h, y + 0.35 * h);
    g.closePath();
    g.fill();
  };
  for (let left = 0; left < SIDE; left += h) {
    const [x, y] = [left + h / 2, top + h / 2];
    leaf(color, x, y, style);
    line(color, style, 2, () => color.arc(x - 0.15 * h, y + 0.1 * h, 0.12 * h, 0, 2 * Math.PI));
    leaf(relief, x, y, '#b8b8b8');
  }
}
