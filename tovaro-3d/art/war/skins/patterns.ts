/** What each region of the troops' picture looks like, in the colours and crafts of a Thai army. */

import { range } from '../../../core/series.ts';
import type { Region } from '../atlas-cells.ts';
import { type Cell, dot, fade, fill, grey, leaves, line, SIDE, scales, scratches, shine, stripes } from './brush.ts';

/**
 * A painter returns nothing and draws straight into its cell: the look goes on `color`, the
 * heights on the grey `relief`, where rivets are light and seams dark. Later strokes cover earlier
 * ones, so the ground has to go first. Fixed coordinates, such as 128 for the middle and four rows
 * of 64, fit a cell 256 units wide and do not follow a change of SIDE. The Record type demands a
 * painter for every Region.
 */
export const patterns: Readonly<Record<Region, (cell: Cell) => void>> = {
  fur({ color, random }) {
    fade(color, '#ffffff', '#e0d8d0');
    for (let i = 0; i < 320; i++) {
      const [x, y] = [SIDE * random(), SIDE * random()];
      line(color, 'rgba(120,100,90,0.16)', 2, () => {
        color.moveTo(x, y);
        color.lineTo(x + 6 * (random() - 0.5), y + 8 + 6 * random());
      });
    }
  },

  cloth(cell) {
    const { color, relief } = cell;
    stripes(color, 2, (x) => grey(255 * (0.8 + 0.18 * Math.sin(x / 9) + 0.05 * Math.sin(x / 3.1))));
    for (let y = 0; y < SIDE; y += 4) fill(color, 'rgba(0,0,0,0.05)', 0, y, SIDE, 1);
    // The same sine as the broad one of the colour, so bright folds are also the light ones in the
    // relief. The greys run from 58 to 198.
    stripes(relief, 2, (x) => grey(128 + 70 * Math.sin(x / 9)));
    fill(color, '#d8a838', 0, SIDE - 40, SIDE, 30);
    // Starts 2 units below the top of the gold band, so the ornament sits on it.
    leaves(cell, SIDE - 38, 26, '#7a4a10');
  },

  gold(cell) {
    fade(cell.color, '#fff0a8', '#d8a030');
    scales(cell, 'rgba(100,56,8,0.85)', 'rgba(255,246,200,0.75)', 32);
    scratches(cell, 40, 'rgba(255,255,230,0.35)');
    shine(cell.color, 0.5);
  },

  metal(cell) {
    const { color, relief, random } = cell;
    fade(color, '#d0d4dc', '#5a5e66');
    for (let i = 0; i < 140; i++) {
      const y = SIDE * random();
      line(color, 'rgba(255,255,255,0.08)', 1, () => {
        color.moveTo(0, y);
        color.lineTo(SIDE, y + 4 * (random() - 0.5));
      });
    }
    for (const row of range(4)) {
      // The last 4 units of a row of 64: 60 to 64, then 124 to 128. The dark relief starts 2 units
      // higher, which makes the groove wider than the painted seam.
      fill(color, 'rgba(30,30,40,0.6)', 0, 64 * row + 60, SIDE, 4);
      fill(relief, '#404040', 0, 64 * row + 58, SIDE, 6);
      for (const i of range(8)) {
        const [x, y] = [16 + 32 * i, 64 * row + 50];
        dot(color, '#2a2c32', x, y, 4);
        // The glint is moved up and to the left, as if light fell from there.
        dot(color, 'rgba(255,255,255,0.7)', x - 1, y - 1, 1.5);
        dot(relief, '#e0e0e0', x, y, 4);
      }
    }
    scratches(cell, 60, 'rgba(255,255,255,0.3)');
    shine(color, 0.55);
  },

  wood({ color, relief, random }) {
    fade(color, '#a07040', '#6a4220');
    for (const i of range(26)) {
      // Drawn once for both surfaces, so that the groove in the relief follows the painted grain.
      const x = 10 * i + 4 * random();
      for (const [g, style] of [
        [color, 'rgba(60,30,10,0.35)'],
        [relief, '#606060'],
      ] as const)
        line(g, style, 2, () => {
          g.moveTo(x, 0);
          g.bezierCurveTo(x + 6, 80, x - 6, 170, x + 3, SIDE);
        });
    }
    dot(color, 'rgba(40,20,5,0.4)', 180, 120, 10, 18);
  },

  eye({ color }) {
    fill(color, '#1a1210');
    const glow = color.createRadialGradient(128, 150, 10, 128, 150, 120);
    glow.addColorStop(0, '#5a3a20');
    // The same brown as #5a3a20 but with no opacity, so the glow thins out without changing its
    // hue. Beyond the radius of 120 the dark ground stays as it was.
    glow.addColorStop(1, 'rgba(90,58,32,0)');
    color.fillStyle = glow;
    color.fillRect(0, 0, SIDE, SIDE);
    dot(color, '#ffffff', 160, 90, 34);
    dot(color, '#ffffff', 100, 160, 14);
  },

  hide({ color, relief, random }) {
    fade(color, '#a2a2aa', '#72727a');
    for (const i of range(40)) {
      const y = 7 * i + 3 * random();
      for (const [g, style] of [
        [color, 'rgba(40,40,50,0.32)'],
        [relief, '#505050'],
      ] as const)
        line(g, style, 2, () => {
          // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is
          // needed. Adding `i` shifts the wave by one radian for each wrinkle, which keeps
          // neighbours from running parallel.
          for (let x = 0; x <= SIDE; x += 16) g.lineTo(x, y + 3 * Math.sin(x / 12 + i));
        });
    }
    for (let i = 0; i < 60; i++) {
      const style = random() > 0.5 ? 'rgba(200,170,170,0.15)' : 'rgba(60,60,70,0.15)';
      dot(color, style, SIDE * random(), SIDE * random(), 2 + 5 * random());
    }
  },

  capar(cell) {
    const { color, relief } = cell;
    fill(color, '#a02016');
    // The opacity swings between 0 and 0.16 and so never turns negative.
    stripes(color, 3, (x) => `rgba(0,0,0,${0.08 + 0.08 * Math.sin(x / 7)})`);
    fill(color, '#e0b040', 0, 0, SIDE, 34);
    leaves(cell, 4, 26, '#8a1a10');
    fill(color, '#e0b040', 0, SIDE - 52, SIDE, 22);
    for (const i of range(8)) {
      // Diamonds stand 32 apart and reach 15 to either side, which leaves a gap of 2 between
      // neighbours.
      const x = 16 + 32 * i;
      for (const [g, style, width] of [
        [color, '#f0c850', 3],
        [relief, '#c0c0c0', 4],
      ] as const)
        line(g, style, width, () => {
          g.moveTo(x, 70);
          g.lineTo(x + 15, 115);
          g.lineTo(x, 160);
          g.lineTo(x - 15, 115);
          g.closePath();
        });
      dot(color, i % 2 === 0 ? '#3060e0' : '#30c070', x, 115, 6);
      dot(color, '#ffffff', x - 2, 113, 2);
    }
    for (const i of range(16)) {
      // The fringe begins where the lower gold band ends, at SIDE - 30, and hangs to the edge of
      // the cell.
      fill(color, '#e8b840', 16 * i + 5, SIDE - 30, 6, 30);
      fill(color, '#fff0a0', 16 * i + 6, SIDE - 30, 2, 30);
    }
  },

  ivory({ color }) {
    fade(color, '#fffaf0', '#d8ccb0');
    for (const i of range(20))
      line(color, 'rgba(160,140,100,0.25)', 1, () => {
        color.moveTo(0, 13 * i);
        color.lineTo(SIDE, 13 * i + 4);
      });
  },

  rope({ color, relief }) {
    fill(color, '#c8a868');
    // A strand moves a full SIDE to the right on its way down. Starting at 0 would leave the lower
    // left triangle bare, so the first strands begin outside the cell.
    for (let x = -SIDE; x < SIDE; x += 14)
      for (const [g, style, width] of [
        [color, '#8a6a38', 4],
        [relief, '#404040', 5],
      ] as const)
        line(g, style, width, () => {
          g.moveTo(x, 0);
          g.lineTo(x + SIDE, SIDE);
        });
  },

  leather({ color, relief, random }) {
    fade(color, '#946238', '#5a3418');
    for (let i = 0; i < 300; i++) fill(color, `rgba(0,0,0,${0.12 * random()})`, SIDE * random(), SIDE * random(), 3, 2);
    for (const r of range(3))
      line(color, 'rgba(40,20,5,0.5)', 2, () => color.ellipse(128, 128, 40 + 30 * r, 30 + 26 * r, 0, 0, 2 * Math.PI));
    for (const [g, style, width] of [
      [color, 'rgba(255,220,160,0.5)', 2],
      [relief, '#404040', 3],
    ] as const) {
      g.setLineDash([6, 6]);
      line(g, style, width, () => g.rect(12, 12, SIDE - 24, SIDE - 24));
      // The dashes are a state of the context and would otherwise carry over to later strokes on
      // it.
      g.setLineDash([]);
    }
  },

  bronze(cell) {
    const { color, relief } = cell;
    fade(color, '#d08850', '#6a3414');
    for (const row of range(6))
      for (let column = -1; column < 6; column++) {
        const [x, y] = [43 * column + 4 + 20 * (row % 2), 43 * row + 4];
        line(color, 'rgba(70,30,5,0.6)', 2.5, () => color.rect(x, y, 36, 36));
        line(color, 'rgba(255,220,170,0.5)', 1, () => color.rect(x + 3, y + 3, 30, 30));
        line(color, 'rgba(70,30,5,0.5)', 1, () => color.arc(x + 18, y + 18, 6, 0, 1.6 * Math.PI));
        fill(relief, '#b8b8b8', x + 2, y + 2, 32, 32);
      }
    scratches(cell, 50, 'rgba(255,230,190,0.3)');
    shine(color, 0.45);
  },

  gem({ color }) {
    fill(color, '#909090');
    for (const i of range(8)) {
      // The corner of a cell 256 wide is about 181 from the middle, so with a radius of 190 the
      // eight wedges leave no part of it uncovered.
      const corner = (k: number) => [128 + 190 * Math.cos((k * Math.PI) / 4), 128 + 190 * Math.sin((k * Math.PI) / 4)];
      // Steps of 1.7 radians make neighbouring facets differ: facet 0 gets 140, facet 1 about 249.
      color.fillStyle = grey(140 + 110 * Math.abs(Math.sin(1.7 * i)));
      color.beginPath();
      color.moveTo(128, 128);
      for (const [x, y] of [corner(i), corner(i + 1)]) color.lineTo(x!, y!);
      color.fill();
    }
    dot(color, '#ffffff', 90, 80, 22);
  },

  rattan({ color, relief }) {
    fill(color, '#b8904a');
    for (const row of range(16))
      for (const column of range(16)) {
        const [x, y] = [16 * column, 16 * row];
        const across = (row + column) % 2 === 0;
        if (across) {
          fill(color, '#d8b068', x + 1, y + 1, 14, 6);
          fill(color, '#a07a38', x + 1, y + 8, 14, 6);
        } else {
          fill(color, '#a07a38', x + 1, y + 1, 6, 14);
          fill(color, '#d8b068', x + 8, y + 1, 6, 14);
        }
        // Only the upper half of a square is painted, light or dark by its direction; the lower
        // half keeps the relief it had.
        fill(relief, across ? '#a8a8a8' : '#585858', x, y, 16, 8);
      }
  },

  /** White, since each legion dyes it. */
  cape(cell) {
    const { color, relief } = cell;
    // The waves add up to at most 205 + 40 + 10 = 255, pure white, and fall no lower than 155.
    // Without a hue of its own the cloth does not tint the dye.
    stripes(color, 2, (x) => grey(205 + 40 * Math.sin(x / 14) + 10 * Math.sin(x / 2.7)));
    stripes(relief, 2, (x) => grey(128 + 90 * Math.sin(x / 14)));
    fill(color, '#ffffff', 0, SIDE - 34, SIDE, 26);
    leaves(cell, SIDE - 33, 24, '#787878');
    fill(color, '#ffffff', 0, 0, SIDE, 10);
  },

  carve(cell) {
    const { color, relief } = cell;
    fill(color, '#6a1a10');
    for (const row of range(4)) {
      leaves(cell, 64 * row + 18, 30, '#e8b848');
      // Colour and relief share this strip, so the painted gold line is also the raised one. It
      // must stay clear of the leaves, which start 10 units further down.
      fill(color, '#f0d070', 0, 64 * row + 8, SIDE, 4);
      fill(relief, '#c0c0c0', 0, 64 * row + 8, SIDE, 4);
    }
    shine(color, 0.35);
  },
};
