/** The flags of those who follow no legion, on a cloth of 256 by 192. */

type Banner = (g: CanvasRenderingContext2D, color: string) => void;

const BLACK = '#141010';
const BONE = '#f4ece0';

function disc(g: CanvasRenderingContext2D, x: number, y: number, r: number): void {
  g.beginPath();
  g.arc(x, y, r, 0, 2 * Math.PI);
  g.fill();
}

/** Two bones that cross in the middle. */
function bones(g: CanvasRenderingContext2D, y: number, across: number, down: number): void {
  g.strokeStyle = BONE;
  g.lineWidth = 17;
  g.lineCap = 'round';
  g.beginPath();
  for (const side of [-1, 1]) {
    g.moveTo(128 - across, y - side * down);
    g.lineTo(128 + across, y + side * down);
  }
  g.stroke();
}

export const BANNERS: Readonly<Record<string, Banner>> = {
  plain(g, color) {
    g.fillStyle = color;
    g.fillRect(0, 0, 256, 192);
  },
  rebel(g) {
    g.fillStyle = '#b0201a';
    g.fillRect(0, 0, 256, 192);
    g.fillStyle = BLACK;
    for (const y of [0, 166]) g.fillRect(0, y, 256, 26);
    bones(g, 102, 52, 38);
    g.fillStyle = BONE;
    disc(g, 128, 85, 35);
    g.fillRect(108, 106, 40, 22);
    g.fillStyle = BLACK;
    for (const x of [114, 142]) disc(g, x, 85, 10);
    for (const x of [115, 125, 135]) g.fillRect(x, 115, 6, 11);
  },
  pirate(g) {
    g.fillStyle = BLACK;
    g.fillRect(0, 0, 256, 192);
    bones(g, 122, 62, 42);
    g.fillStyle = BONE;
    disc(g, 128, 78, 40);
    g.fillRect(108, 100, 40, 22);
    g.fillStyle = BLACK;
    for (const x of [112, 144]) disc(g, x, 76, 10);
    g.beginPath();
    g.moveTo(128, 88);
    g.lineTo(121, 100);
    g.lineTo(135, 100);
    g.fill();
  },
};
