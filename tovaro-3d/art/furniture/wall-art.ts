/**
 * Pictures, boards and windows for the walls of rooms. All are painted once for each language, on one sheet, so that
 * a room hangs any number of them with one draw call.
 */

import { CircleGeometry } from 'three';
import { oval } from '../../core/label.ts';
import { lerp } from '../../core/motion.ts';
import { curLang, T, translate, writeLine } from '../../services/text/text.ts';
import { type BoardPainter, createBoards } from '../kit/boards.ts';
import type { Place } from '../kit/place.ts';

/**
 * Paints pictures on square canvases and hangs them, framed or not, on the walls of rooms. The
 * painters in `PICTURES` draw in a square of 256 units; `painterOf` scales that to the real board,
 * and `boardOf` asks the shared `boards` for one picture in the current language. `warmWallArt`
 * requests the pictures one at a time ahead of use. `sideWallArt` only computes a list of
 * positions, which has the shape `hangPictures` takes. `wallClock` reuses the dial picture and
 * adds two moving hands.
 */
type Canvas = CanvasRenderingContext2D;
/** A fixed scatter value from 0 to 1 for each picture's whole numbers. */
type Scatter = (a: number) => number;

const PI2 = 2 * Math.PI;

function rect(g: Canvas, fill: string, x: number, y: number, w: number, h: number): void {
  g.fillStyle = fill;
  g.fillRect(x, y, w, h);
}

/**
 * Takes x and y in turn as a flat list, so the count must be even. The first `lineTo` on an empty
 * path acts as a `moveTo`, and `fill` closes the outline.
 */
function shape(g: Canvas, fill: string, ...points: number[]): void {
  g.fillStyle = fill;
  g.beginPath();
  for (let i = 0; i < points.length; i += 2) g.lineTo(points[i]!, points[i + 1]!);
  g.fill();
}

/**
 * One quadratic curve; the six numbers are the start, the control point and the end. The curve
 * bends towards the control point without touching it.
 */
function bow(g: Canvas, stroke: string, width: number, [x0, y0, cx, cy, x1, y1]: readonly number[]): void {
  g.strokeStyle = stroke;
  g.lineWidth = width;
  g.beginPath();
  g.moveTo(x0!, y0!);
  g.quadraticCurveTo(cx!, cy!, x1!, y1!);
  g.stroke();
}

/**
 * A stroke is centred on its line, so an inset of half the width reaches exactly to the picture's
 * edge: width 12 at inset 6 covers 0 to 12.
 */
function frame(g: Canvas, stroke: string, width: number, inset: number): void {
  g.strokeStyle = stroke;
  g.lineWidth = width;
  g.strokeRect(inset, inset, 256 - 2 * inset, 256 - 2 * inset);
}

/** The frame and bars of a window. */
function panes(g: Canvas): void {
  frame(g, '#5a3a22', 12, 6);
  rect(g, '#5a3a22', 124.5, 0, 7, 256);
  rect(g, '#5a3a22', 0, 124.5, 256, 7);
}

function write(
  g: Canvas,
  text: string,
  at: readonly [number, number],
  size: number,
  fill: string,
  align: CanvasTextAlign = 'center',
) {
  g.fillStyle = fill;
  g.textAlign = align;
  g.textBaseline = 'middle';
  // Left and right texts share their row with another text and get a width of 130; a centred one
  // has the row to itself, with 10 units free at either side.
  writeLine(g, text, at, size, align === 'center' ? 236 : 130);
}

function sky(g: Canvas, ...stops: readonly (readonly [number, string])[]): void {
  const fade = g.createLinearGradient(0, 0, 0, 256);
  for (const [at, colour] of stops) fade.addColorStop(at, colour);
  g.fillStyle = fade;
  g.fillRect(0, 0, 256, 256);
}

function paper(g: Canvas, colour = '#efe2c0'): void {
  rect(g, colour, 0, 0, 256, 256);
  // The shade begins 60 units from the middle. The corners are about 181 away, so they come close
  // to the full darkness set at 190.
  const shade = g.createRadialGradient(128, 128, 60, 128, 128, 190);
  shade.addColorStop(0, 'rgba(90,60,20,0)');
  shade.addColorStop(1, 'rgba(90,60,20,.25)');
  g.fillStyle = shade;
  g.fillRect(0, 0, 256, 256);
}

/**
 * The keys are the names callers use, and their order counts: the index of a key seeds its
 * scatter, so inserting one in the middle rearranges the stars, notes or jars of those after it.
 * `satisfies` checks the painters yet keeps the exact keys for `WallArt`.
 */
const PICTURES = {
  landscape(g) {
    sky(g, [0, '#f6e6c4'], [1, '#e8d2a4']);
    oval(g, '#e88a4a', [180, 70], 22);
    // Three ridges from far to near, each painted over the one before. Their feet lie at 150, 175
    // and 200, and their peaks rise 50, 40 and 30 above that.
    for (const [i, colour] of ['#9aa8a0', '#6a8a78', '#3e6a52'].entries()) {
      const base = 150 + 25 * i;
      // The outline starts and ends in the bottom corners, so the fill covers the ground below the
      // ridge.
      const hills = [0, 256];
      for (let x = 0; x <= 256; x += 8) hills.push(x, base - (50 - 10 * i) * Math.abs(Math.sin(x / 40 + base)));
      shape(g, colour, ...hills, 256, 256);
    }
    bow(g, '#6aa0c0', 6, [40, 256, 120, 200, 150, 230]);
    rect(g, '#3a2a1a', 196, 186, 3, 30);
    oval(g, '#2e5a3a', [198, 182], 12);
  },
  temple(g, r) {
    rect(g, '#2a3a6a', 0, 0, 256, 256);
    // The offset of 50 keeps the arguments for x (0 to 39) and y (50 to 89) apart; with the same
    // argument the stars would lie on one line.
    for (let i = 0; i < 40; i++) rect(g, '#e8c86a', 256 * r(i), 110 * r(i + 50), 2, 2);
    rect(g, '#f2ead8', 70, 150, 116, 70);
    shape(g, '#c03a2a', 56, 155, 128, 95, 200, 155);
    shape(g, '#c03a2a', 78, 120, 128, 75, 178, 120);
    shape(g, '#e8b840', 122, 80, 128, 30, 134, 80);
    rect(g, '#4a2a1a', 116, 180, 24, 40);
    rect(g, '#3e6a42', 0, 220, 256, 36);
  },
  elephant(g) {
    paper(g, '#f0e4c8');
    const grey = '#8a8a90';
    oval(g, grey, [128, 140], 70, 48);
    oval(g, grey, [70, 118], 32, 36);
    for (const [x, y] of [
      [70, 170],
      [110, 170],
      [150, 170],
      [176, 166],
    ] as const)
      rect(g, grey, x, y, 16, 50);
    bow(g, grey, 14, [48, 130, 30, 190, 52, 210]);
    rect(g, '#c03a2a', 100, 92, 70, 22);
    rect(g, '#e8c040', 100, 110, 70, 6);
    oval(g, '#1a1a1a', [66, 110], 4);
    write(g, T('大象'), [128, 40], 28, '#7a1e14');
  },
  lotus(g) {
    rect(g, '#d8e8e0', 0, 0, 256, 256);
    for (let i = 0; i < 6; i++) oval(g, '#4a8a6a', [30 + 40 * i, 200 + 20 * (i % 2)], 30, 12);
    for (const [x, y, size] of [
      [90, 120, 1],
      [170, 100, 0.8],
    ] as const) {
      bow(g, '#3a6a4a', 4, [x, y + 20, x + 2, 160, x + 4, 220]);
      // Seven petals fan out from −0.75 to 0.75 radians, the middle one upright.
      for (let k = 0; k < 7; k++)
        oval(g, k % 2 ? '#f2a8c0' : '#e87a9a', [x + 8 * size * (k - 3), y], 9 * size, 28 * size, 0.25 * (k - 3));
    }
  },
  prices(g) {
    rect(g, '#2a3a2e', 0, 0, 256, 256);
    frame(g, '#8a6a3a', 12, 6);
    write(g, T('今日价目'), [128, 40], 30, '#f2d27a');
    for (const [i, [good, price]] of (
      [
        ['木材', 3],
        ['石料', 4],
        ['稻米', 2],
        ['鱼干', 5],
        ['布匹', 6],
      ] as const
    ).entries()) {
      const y = 84 + 34 * i;
      write(g, T(good), [34, y], 22, '#f4f0e0', 'left');
      write(g, '·  ·  ·', [172, y], 18, '#9aa89a');
      write(g, `${price} ✦`, [226, y], 22, '#f2d27a', 'right');
    }
  },
  notices(g, r) {
    rect(g, '#9a7244', 0, 0, 256, 256);
    for (let i = 0; i < 7; i++) {
      const [w, h] = [70 + 40 * r(i + 3), 60 + 40 * r(i + 4)];
      // Each note is drawn about its own middle in a shifted and turned frame. Without `restore`
      // the shifts and turns would add up from note to note.
      g.save();
      g.translate(16 + 150 * r(i) + w / 2, 14 + 150 * r(i + 9) + h / 2);
      g.rotate(0.25 * (r(i + 7) - 0.5));
      rect(g, ['#f4ecd8', '#f2e2b0', '#e8f0e0', '#f4d8d0'][i % 4]!, -w / 2, -h / 2, w, h);
      for (let k = 0; k < 4; k++) rect(g, '#5a4a3a', 8 - w / 2, 12 + 12 * k - h / 2, w - 16 - (k % 2) * 14, 3);
      oval(g, '#c03a2a', [0, 4 - h / 2], 4);
      g.restore();
    }
  },
  calendar(g) {
    paper(g, '#f6f2ea');
    rect(g, '#c03a2a', 0, 0, 256, 60);
    write(g, T('月历'), [128, 32], 30, '#ffffff');
    // Five weeks of seven days. After 31 the count starts again, so the last four cells show 1 to
    // 4; the first column is red.
    for (let i = 0; i < 35; i++)
      write(
        g,
        String((i % 31) + 1),
        [26 + 34 * (i % 7), 86 + 34 * Math.floor(i / 7)],
        18,
        i % 7 ? '#4a3a2a' : '#c03a2a',
      );
    g.strokeStyle = '#c03a2a';
    g.lineWidth = 3;
    g.beginPath();
    // The ring's middle is the cell in column 3 of row 2: 26 + 34 · 3 = 128 and 86 + 34 · 2 = 154.
    // That is i = 17, the 18th.
    g.arc(128, 154, 14, 0, PI2);
    g.stroke();
  },
  map(g) {
    paper(g, '#ead8b0');
    frame(g, '#8a3a22', 5, 36);
    rect(g, '#6aa0c0', 0, 120, 30, 30);
    rect(g, '#a88a5a', 125, 36, 6, 184);
    rect(g, '#a88a5a', 36, 125, 184, 6);
    rect(g, '#c03a2a', 112, 112, 32, 32);
    for (let i = 0; i < 12; i++) rect(g, '#8aa060', 50 + 16 * (i % 4), 50 + 16 * Math.floor(i / 4), 12, 12);
    for (let i = 0; i < 8; i++) rect(g, '#d8a84a', 150 + 16 * (i % 4), 150 + 18 * Math.floor(i / 4), 12, 12);
    // Sets the text style itself because `write` would give centred text a width of 236. Here 82
    // around x = 172 spans 131 to 213, from the road's edge to just inside the wall.
    g.fillStyle = '#7a1e14';
    [g.textAlign, g.textBaseline] = ['center', 'middle'];
    // Between the map's wall and its fields.
    writeLine(g, T('城图'), [172, 66], 24, 82);
  },
  tools(g) {
    rect(g, '#6a4a2c', 0, 0, 256, 256);
    for (let i = 0; i < 5; i++) rect(g, '#4a3020', 20 + 46 * i, 30, 6, 6);
    rect(g, '#c8a070', 30, 40, 8, 150);
    rect(g, '#8a8a90', 18, 40, 32, 30);
    rect(g, '#c8a070', 78, 40, 8, 160);
    shape(g, '#9a9aa0', 86, 46, 120, 60, 86, 80);
    rect(g, '#c8a070', 130, 40, 26, 12);
    shape(g, '#a8a8b0', 130, 52, 156, 52, 156, 200, 136, 200);
    for (let k = 0; k < 14; k++) rect(g, '#7a7a80', 150, 58 + 10 * k, 6, 4);
    rect(g, '#c8a070', 196, 40, 8, 110);
    rect(g, '#8a8a90', 184, 150, 32, 40);
  },
  jars(g, r) {
    rect(g, '#8a6040', 0, 0, 256, 256);
    for (const y of [96, 200]) {
      rect(g, '#5a3a22', 0, y, 256, 12);
      for (let i = 0; i < 5; i++) {
        const [x, h] = [30 + 48 * i, 40 + 30 * r(i + y)];
        // The middle is half a height above the shelf, so jars of different heights stand on the
        // same board. Adding `y` to the index shifts the colours by one between the shelves.
        oval(g, ['#a85a36', '#3e6a7a', '#c8a050', '#6a4a8a', '#e8e0d0'][(i + y) % 5]!, [x, y - h / 2], 18, h / 2);
        rect(g, '#4a2a1a', x - 8, y - h - 6, 16, 8);
      }
    }
  },
  window(g) {
    sky(g, [0, '#8ac0e8'], [0.7, '#d8ecf2'], [1, '#a8c88a']);
    oval(g, '#ffffff', [60, 50], 34, 12);
    oval(g, '#ffffff', [170, 80], 34, 12);
    shape(g, '#b8442a', 20, 200, 70, 160, 120, 200);
    rect(g, '#e8d8b8', 30, 200, 80, 30);
    rect(g, '#5a7a4a', 0, 228, 256, 28);
    bow(g, '#6a4a2c', 5, [190, 240, 185, 170, 200, 120]);
    for (let k = 0; k < 7; k++) oval(g, '#3e7a3a', [200 + 22 * Math.cos(k), 120 + 7 * Math.sin(k)], 26, 6, k);
    // The frame comes last, since its bars must cover the view.
    panes(g);
  },
  windowNight(g) {
    sky(g, [0, '#0e1636'], [0.7, '#25315c'], [1, '#2c3a44']);
    // Multiples wrapped by a remainder spread the stars without `scatter`: i = 4 lands on 332 −
    // 256 = 76 and 188 − 150 = 38. Every third star is larger.
    for (let i = 0; i < 16; i++) oval(g, '#dfe6ff', [(i * 83) % 256, (i * 47) % 150], i % 3 ? 1.5 : 2.5);
    oval(g, '#f6f0d2', [66, 52], 17);
    // The house, ground and tree use the same coordinates as in `window`, so the view keeps its
    // shape when night falls.
    shape(g, '#3a1c20', 20, 200, 70, 160, 120, 200);
    rect(g, '#3c3538', 30, 200, 80, 30);
    rect(g, '#f4b860', 58, 206, 20, 16);
    rect(g, '#1a2a26', 0, 228, 256, 28);
    bow(g, '#1c1a1e', 5, [190, 240, 185, 170, 200, 120]);
    for (let k = 0; k < 7; k++) oval(g, '#16302c', [200 + 22 * Math.cos(k), 120 + 7 * Math.sin(k)], 26, 6, k);
    panes(g);
  },
  marketSign(g) {
    rect(g, '#8a1e14', 0, 0, 256, 256);
    frame(g, '#e8c040', 10, 12);
    write(g, T('大集市'), [128, 100], 56, '#f2d27a');
    write(g, T('童叟无欺'), [128, 168], 30, '#f4e8c8');
  },
  tapestry(g) {
    rect(g, '#7a1e3a', 0, 0, 256, 256);
    // x + y is a multiple of 32, so the remainder is 0 or 32 and the two colours alternate like a
    // chessboard.
    for (let x = 0; x < 256; x += 32)
      for (let y = 0; y < 256; y += 32)
        shape(g, (x + y) % 64 ? '#e8b840' : '#2a6a5a', x + 16, y + 4, x + 28, y + 16, x + 16, y + 28, x + 4, y + 16);
    frame(g, '#e8b840', 8, 4);
  },
  portrait(g) {
    rect(g, '#3a4a5a', 0, 0, 256, 256);
    const pink = '#f2a3b8';
    oval(g, pink, [128, 150], 70, 62);
    for (const s of [-1, 1]) {
      shape(g, pink, 128 + 30 * s, 100, 128 + 48 * s, 60, 128 + 56 * s, 104);
      oval(g, '#1a1210', [128 + 24 * s, 140], 7);
    }
    oval(g, '#e8607a', [128, 162], 5);
    rect(g, '#c03a2a', 60, 206, 136, 18);
    shape(g, '#e8c040', 100, 80, 128, 40, 156, 80);
  },
  landPrices(g) {
    paper(g);
    rect(g, '#7a1e14', 0, 0, 256, 46);
    write(g, T('地价表'), [128, 25], 30, '#f2d27a');
    for (const [i, [area, worth, colour]] of (
      [
        ['内环', '★★★', '#c03a2a'],
        ['中环', '★★', '#d8842a'],
        ['外环', '★', '#4a8a4a'],
        ['商业区', '可开店', '#2a6a9a'],
        ['庄园区', '大块地', '#6a4a8a'],
      ] as const
    ).entries()) {
      const y = 72 + 38 * i;
      rect(g, colour, 16, y - 12, 10, 24);
      write(g, T(area), [32, y], 22, '#3a2a1a', 'left');
      write(g, translate(worth), [242, y], 20, colour, 'right');
      rect(g, 'rgba(90,60,30,.25)', 16, y + 17, 224, 2);
    }
    write(g, T('离大厅越近地越贵'), [128, 244], 17, '#6a4a2a');
  },
  clock(g) {
    // Empties the square so that the corners around the dial stay transparent.
    g.clearRect(0, 0, 256, 256);
    oval(g, '#8a5a2a', [128, 128], 126);
    oval(g, '#f6efdc', [128, 128], 114);
    for (let i = 0; i < 60; i++) {
      const [a, size] = [(i / 60) * PI2, i % 5 ? 2 : 4];
      // Sine for x and minus cosine for y start at the top and run clockwise, as y grows downward
      // on a canvas. Half the size is taken off to centre the mark.
      rect(g, '#6a4a2a', 128 + 108 * Math.sin(a) - size / 2, 128 - 108 * Math.cos(a) - size / 2, size, size);
    }
    for (let i = 0; i < 12; i++) {
      const a = (i / 12) * PI2;
      write(g, String(i || 12), [128 + 92 * Math.sin(a), 128 - 92 * Math.cos(a)], 24, '#3a2a1a');
    }
    oval(g, '#c03a2a', [128, 128], 7);
  },
} satisfies Record<string, (g: Canvas, scatter: Scatter) => void>;

type WallArt = keyof typeof PICTURES;
const NAMES = Object.keys(PICTURES) as WallArt[];

/**
 * A small generator that gives the same number for the same picture and argument, so a repaint in
 * another language keeps the layout. The seed mixes both numbers, three more rounds spread
 * neighbouring arguments, and the division brings the result to 0 or more and below 1. Arguments
 * must not be negative, or the result could be too.
 */
const scatterOf =
  (picture: number): Scatter =>
  (a) => {
    let s = ((picture + 1) * 9301 + a * 49297) % 233280;
    for (let i = 0; i < 3; i++) s = (s * 9301 + 49297) % 233280;
    return s / 233280;
  };

const boards = createBoards(256, true);

const painterOf =
  (art: WallArt): BoardPainter =>
  (g, w, h) => {
    // Maps the 256 units of the painters onto the board: at 512 pixels everything is drawn twice
    // as large.
    g.scale(w / 256, h / 256);
    PICTURES[art](g, scatterOf(NAMES.indexOf(art)));
  };

/**
 * The language is part of the key, so the same picture in two languages counts as two boards.
 */
const boardOf = (art: WallArt) => boards.board(`${art} ${curLang()}`, 1, painterOf(art));

/**
 * How many names `warmWallArt` has requested so far. It stops at the length of `NAMES`, after
 * which further calls paint nothing and return true.
 */
let painted = 0;

/** Paints one more picture; true when all are there. For the quiet frames before a room is entered. */
export function warmWallArt(): boolean {
  if (painted < NAMES.length) boardOf(NAMES[painted++]!);
  return painted === NAMES.length;
}

interface WallPicture {
  art: WallArt;
  /** The middle of the picture on its wall, and where it looks. */
  x: number;
  y: number;
  z: number;
  /**
   * The turn about the vertical axis in radians; 0 looks along +z.
   */
  ry: number;
  /**
   * The size of the picture alone; a frame reaches 7 cm beyond it on every side.
   */
  w: number;
  h: number;
  /** The frame's colour; null hangs it without one. */
  frame?: number | null;
}

/** `night` is how dark it is outside, 0 to 1: windows show it. */
export function hangPictures(place: Place, pictures: readonly WallPicture[], night = 0): void {
  // The default applies only to a missing frame. An explicit null passes through and leaves the
  // picture bare.
  for (const { art, x, y, z, ry, w, h, frame = 0x5a3a22 } of pictures) {
    const wall = place.at([x, y, z], [0, ry, 0]);
    if (frame !== null) {
      // The backing board reaches z = 0.03 and the rails 0.05. The picture at 0.036 lies between
      // them, in front of the wood but sunk into the frame.
      wall.box([0, 0, 0.015], [w + 0.14, h + 0.14, 0.03], frame);
      for (const side of [-1, 1]) {
        wall.box([0, side * (h / 2 + 0.04), 0.035], [w + 0.14, 0.06, 0.03], frame);
        wall.box([side * (w / 2 + 0.04), 0, 0.035], [0.06, h + 0.02, 0.03], frame);
      }
    }
    // Only `window` is swapped, and only above 0.5; at exactly 0.5 it still shows the day.
    const { shape: face, material } = boardOf(art === 'window' && night > 0.5 ? 'windowNight' : art);
    wall.add(face, [0, 0, 0.036], [w, h, 1], { material, tint: 0xffffff });
  }
}

/**
 * The order decides the place: even entries go to the −x wall and odd ones to +x; the first two
 * hang towards the front, later ones behind the window.
 */
const SIDE_ART: Readonly<Record<string, readonly WallArt[]>> = {
  house1: ['lotus', 'calendar'],
  house2: ['landscape', 'calendar', 'jars'],
  house3: ['landscape', 'temple', 'portrait'],
  house4: ['portrait', 'landscape', 'elephant', 'tapestry'],
  hall: ['map', 'notices'],
  shop: ['prices', 'notices'],
  teahouse: ['landscape', 'lotus'],
  workshop: ['tools', 'prices'],
  post_office: ['map', 'notices'],
  school: ['map', 'calendar'],
  clinic: ['lotus', 'notices'],
  apartment: ['lotus', 'calendar'],
};

/** Their side walls are taken by boards, or lie in the mountain. */
const WITHOUT_WINDOWS: ReadonlySet<string> = new Set(['legion_hall', 'gate', 'mine_cave', 'farm_office']);

/** The windows and pictures on the side walls of a room by its kind and level. */
export function sideWallArt(kind: string, level: number, W: number, D: number, H: number): WallPicture[] {
  // Window sizes follow the room up to a limit: a depth of 5 gives a width of 1.1, a depth of 8
  // stops at 1.4.
  const [width, height, y] = [Math.min(0.22 * D, 1.4), Math.min(0.32 * H, 1.3), 0.55 * H];
  // Places something 10 cm in from a side wall and turns it to look into the room: side 1 gives
  // −π/2, which faces −x.
  const on = (side: number) => ({ x: side * (W / 2 - 0.1), ry: (-side * Math.PI) / 2 });
  const windows = [-1, 1].map(
    (side): WallPicture => ({ art: 'window', ...on(side), y, z: -0.12 * D, w: width, h: height, frame: 0x4a2e1a }),
  );
  // Levels of a house are rounded and held between 1 and 4, so 0 reads `house1` and 7 reads
  // `house4`.
  const key = kind === 'house' ? `house${Math.max(1, Math.min(4, Math.round(level)))}` : kind;
  // `hasOwn` ignores names inherited from `Object.prototype`; an unknown kind gets no pictures.
  const list = Object.hasOwn(SIDE_ART, key) ? SIDE_ART[key]! : [];
  const h = Math.min(0.26 * H, 1);
  const pictures = list.flatMap((art, i): WallPicture[] => {
    const z = (i < 2 ? 0.18 : -0.36) * D;
    // Drops a picture too close to the window at −0.12 · D. With D = 4 and H = 3 the limit is 0.44
    // + 0.39 + 0.2 = 1.03: the front ones, 1.2 away, stay, and the back ones, 0.96 away, go.
    if (Math.abs(z + 0.12 * D) < width / 2 + h / 2 + 0.2) return [];
    const w = h * (art === 'tapestry' ? 0.8 : art === 'calendar' ? 0.75 : 1.2);
    // The side comes from the index in the full list, so a dropped picture does not move the
    // others to another wall.
    return [{ art, ...on(i % 2 ? 1 : -1), y: y + 0.05, z, w, h, frame: level >= 4 ? 0xc99a2e : 0x5a3a22 }];
  });
  return WITHOUT_WINDOWS.has(kind) ? pictures : [...windows, ...pictures];
}

/** A clock that looks along +z of its frame; the result sets its hands to an hour of the day, 0 to 24. */
export function wallClock(place: Place, size: number): (hour: number) => void {
  const { shape, material } = boardOf('clock');
  // Round like its dial: the corners of the picture are empty.
  const face = new CircleGeometry(0.49, 32);
  const [square, uv] = [shape.getAttribute('uv'), face.getAttribute('uv')];
  // Corner 0 is the top left of the board's square and corner 3 the bottom right. They mark where
  // the dial lies on the sheet.
  const [left, top, right, bottom] = [square.getX(0), square.getY(0), square.getX(3), square.getY(3)];
  // The circle's own coordinates run from 0 to 1 across its width. Here they are squeezed into the
  // dial's part of the sheet; otherwise the face would show the sheet as a whole.
  for (let i = 0; i < uv.count; i++) uv.setXY(i, lerp(left, right, uv.getX(i)), lerp(bottom, top, uv.getY(i)));
  place.cyl([0, 0, 0.015], [size * 1.02, 0.03, size * 1.02], 0x6a4220, [Math.PI / 2, 0, 0]);
  place.add(face, [0, 0, 0.034], [size, size, 1], { material, tint: 0xffffff });
  // The box is shifted up inside its moving part, so the hand turns about the dial's middle and
  // keeps a short tail: the hour hand reaches from −0.02 to 0.24 of the size.
  const hand = (width: number, length: number, up: number, z: number) =>
    place.moving([0, 0, z], (part) => void part.box([0, up * size, 0], [width * size, length * size, 0.01], 0x2a1a10));
  // The different depths keep the 1 cm thick hands 2 mm apart when they cross.
  const [hours, minutes] = [hand(0.05, 0.26, 0.11, 0.05), hand(0.035, 0.38, 0.16, 0.062)];
  return (hour) => {
    // Negative turns run clockwise for someone facing the clock. At 18.5 the hour hand stands at
    // 6.5 / 12 of a turn, 195°, and the minute hand at half a turn; 24 gives the same as 0.
    hours.rotation.z = (-2 * Math.PI * (hour % 12)) / 12;
    minutes.rotation.z = -2 * Math.PI * (hour % 1);
  };
}
