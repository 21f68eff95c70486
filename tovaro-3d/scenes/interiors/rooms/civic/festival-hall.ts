/** The festival hall: a stage with dancers, a pool for water lanterns, and stalls with sweets. */

import { panel, table } from '../../../../art/furniture/joinery.ts';
import { lotusBloom } from '../../../../art/furniture/plants.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { tileHash } from '../../../../core/random.ts';
import { cylinder } from '../../../../core/shapes.ts';
import { curLang, T, writeLine } from '../../../../services/text/text.ts';
import { swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { stage } from './festival-stage.ts';

const SIZE = { W: 13, D: 9, H: 5.2 };
/**
 * The plane for boards on the back wall, a little in front of it so that they do not sink in.
 */
const WALL = -SIZE.D / 2 + 0.14;
const CLOTHS = [0xd84a3a, 0xf0c040, 0x3a8ac0, 0x5aa848, 0xd86aa0] as const;
const FLAT = [Math.PI / 2, 0, 0] as const;

/**
 * The scale maps a drawing of 520 by 378 onto the real canvas, so all the numbers below hold at
 * any resolution. The fill is far larger than the drawing, to leave no edge bare.
 */
const notice: BoardPainter = (g, w, h) => {
  g.scale(w / 520, h / 378);
  g.fillStyle = '#f2e2b8';
  g.fillRect(0, 0, 4000, 4000);
  g.strokeStyle = '#c8882a';
  g.lineWidth = 5;
  g.strokeRect(14, 14, 492, 350);
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillStyle = '#7a1e14';
  writeLine(g, T('节日告示'), [260, 68], 58, 450);
  // A rectangle without height is drawn as a single line, here the rule under the title.
  g.strokeRect(90, 112, 340, 0);
  g.fillStyle = '#3a2a1a';
  writeLine(g, T('🏮 水灯节  ·  宋干节'), [260, 164], 38, 450);
  writeLine(g, T('🎆 今晚 19:00 放水灯'), [260, 236], 36, 450);
  writeLine(g, T('🏆 礼佛 / 献花 / 绕塔 得分'), [260, 308], 34, 450);
};

const LEADERS = [
  ['🥇', 'Mali', 1280],
  ['🥈', 'Somjai', 960],
  ['🥉', 'Kaew', 870],
  ['4', 'Bua', 640],
  ['5', 'Tako', 510],
] as const;

/**
 * Works like notice, on a drawing of 480 by 371. Rows are 52 apart and their bands 50 high; the
 * fifth is centred at 330 and ends at 355, so a sixth would not fit.
 */
const leaders: BoardPainter = (g, w, h) => {
  g.scale(w / 480, h / 371);
  g.fillStyle = '#24342c';
  g.fillRect(0, 0, 4000, 4000);
  g.textBaseline = 'middle';
  g.textAlign = 'center';
  g.fillStyle = '#f2d27a';
  writeLine(g, T('节日排行榜'), [240, 52], 50, 440);
  LEADERS.forEach(([rank, name, score], i) => {
    const y = 122 + 52 * i;
    g.fillStyle = i % 2 ? 'rgba(255,255,255,0.03)' : 'rgba(255,255,255,0.08)';
    g.fillRect(24, y - 25, 432, 50);
    g.fillStyle = i < 3 ? '#ffe8a0' : '#e8e0d0';
    writeLine(g, rank, [66, y], 38, 60);
    g.textAlign = 'left';
    writeLine(g, name, [116, y], 36, 190);
    g.textAlign = 'right';
    writeLine(g, String(score), [432, y], 36, 120);
    // The alignment stays set on the context, so it goes back to the centre for the rank of the
    // next row.
    g.textAlign = 'center';
  });
};

/** A float of leaves and petals with a candle in its middle. */
function krathong(place: Place): void {
  place.cyl([0, 0.02, 0], [0.3, 0.05, 0.3], 0x5a8a3a);
  for (let i = 0; i < 10; i++) {
    // Ten leaves at 0.628 radians, or 36 degrees, close the ring.
    const leaf = place.at([0, 0.03, 0], [0, 0.628 * i, 0]);
    leaf.add(U.cone4, [0.15, 0.05, 0], [0.06, 0.13, 0.12], 0x6a9a48, [0, 0, -0.7]);
  }
  lotusBloom(place.at([0, 0.03, 0], undefined, 0.3), 0xf2a0c0);
  place.cyl([0, 0.15, 0], [0.03, 0.12, 0.03], HALL.white);
  place.cone([0, 0.25, 0], [0.05, 0.1, 0.05], glow(0xffc040, 1.2));
}

/**
 * The discs are whole and not rings, so height alone decides what is seen. The rim ends at 0.27
 * and the water at 0.276, which is why the water shows inside it; set any lower, it would vanish
 * under the rim. Pads, light and floats then lie at the water's surface or just above.
 */
function pool(place: Place): void {
  const [w, d] = [2.4, 1.6];
  place.add(cylinder(28), [0, 0.12, 0], [w, 0.24, d], HALL.stone);
  place.add(cylinder(28), [0, 0.03, 0], [w + 0.16, 0.06, d + 0.16], HALL.stoneDark);
  place.add(cylinder(28), [0, 0.245, 0], [w + 0.08, 0.05, d + 0.08], shaded(HALL.stone, 1.14));
  place.add(cylinder(28), [0, 0.272, 0], [w - 0.22, 0.008, d - 0.22], polish(0x3a7a9a));
  for (const [x, z, s] of [
    [-0.2, 0.42, 0.36],
    [0.6, -0.4, 0.3],
    [0.05, -0.48, 0.24],
  ] as const)
    place.cyl([x, 0.28, z], [s, 0.008, s], 0x5f9a46);
  for (let i = 0; i < 4; i++) {
    // Spreads the floats evenly about the middle, at x = -0.69, -0.23, 0.23 and 0.69, and staggers
    // them in depth.
    const [x, z] = [0.46 * (i - 1.5), i % 2 ? 0.2 : -0.18];
    // Its light lies on the water.
    place.cyl([x, 0.277, z + 0.05], [0.52, 0.006, 0.4], glow(0xd8a060, 0.35));
    krathong(place.at([x, 0.275, z], [0, i, 0]));
  }
}

const SWEETS = [0xf0b030, 0xd84a3a, 0x8ac850, 0xf2ece0] as const;

function stall(kit: RoomKit, place: Place, colour: number): void {
  table(place, [1.4, 0.9, 0.7], HALL.teakLight, HALL.teak);
  place.box([0, 0.6, 0.3], [1.3, 0.5, 0.03], colour);
  for (let i = 0; i < 6; i++)
    place.add(U.cone4, [(i - 2.5) * 0.22, 0.3, 0.31], [0.22, 0.14, 0.03], HALL.gold, [Math.PI, 0, 0]);
  for (const side of [-1, 1]) place.cyl([0.68 * side, 1.02, -0.3], [0.05, 2.04, 0.05], HALL.teakDark);
  // Seven strips, each as wide as the step of 0.23, form a closed awning. The even ones take the
  // stall's colour, so both outer strips match. The flattened cylinder at the front end gives each
  // a rounded hem.
  for (let i = 0; i < 7; i++) {
    const strip = place.at([(i - 3) * 0.23, 2.06, 0]);
    const cloth = i % 2 ? HALL.white : colour;
    strip.box([0, 0, 0], [0.23, 0.03, 1], cloth, [0.22, 0, 0]);
    strip.cyl([0, -0.15, 0.49], [0.23, 0.02, 0.18], cloth, FLAT);
  }
  for (const [i, sweet] of SWEETS.entries()) {
    const dish = place.at([0.32 * (i - 1.5), 0.9, 0.04]);
    dish.cyl([0, 0.015, 0], [0.28, 0.03, 0.28], 0x4f7d3a);
    // The first sweet lies on top in the middle; the other three go round it about a third of a
    // turn apart.
    for (let k = 0; k < 4; k++) {
      const [x, z] = k ? [0.07 * Math.cos(2.1 * k), 0.07 * Math.sin(2.1 * k)] : [0, 0];
      dish.sph([x, k ? 0.07 : 0.14, z], [0.11, 0.09, 0.11], sweet);
    }
  }
  kit.npc(place, [0, 0, -0.62], 0xd9b38c);
}

/** Cloth in the colours of the feast, hanging in waves from back to front. */
function canopy(room: Place): void {
  const steps = 12;
  const [from, length] = [-SIZE.D / 2 + 0.2, SIZE.D - 0.7];
  // The absolute sine gives three sagging waves over the twelve steps: 4.96 at k = 0, down to 4.72
  // at k = 2, and back to 4.96 at k = 4.
  const at = (k: number) => SIZE.H - 0.24 - 0.24 * Math.abs(Math.sin((3 * Math.PI * k) / steps));
  for (let i = 0; i < 9; i++)
    for (let k = 0; k < steps; k++) {
      const step = length / steps;
      const rise = at(k + 1) - at(k);
      const p = [1.45 * (i - 4), (at(k) + at(k + 1)) / 2, from + (k + 0.5) * step] as const;
      // A piece spans two neighbouring points of the wave: it sits at their midpoint, is as long
      // as the slope between them and tilts with it. The extra 0.01 makes the pieces overlap, so
      // the cloth shows no cracks at the bends.
      room.add(U.box, p, [0.74, 0.02, Math.hypot(step, rise) + 0.01], CLOTHS[i % 5]!, [-Math.atan2(rise, step), 0, 0]);
    }
}

function lanternString(room: Place, z: number): void {
  // A parabola that is 4.68 at both ends and 4.60 in the middle. String and lamps both take their
  // height from it, so the lamps stay on the string if the curve changes.
  const sag = (x: number) => 4.68 - 0.08 * (1 - (x / 6.2) ** 2);
  for (let i = 0; i < 16; i++) {
    const [a, b] = [-6.2 + 0.775 * i, -6.2 + 0.775 * (i + 1)];
    const turn = Math.atan2(sag(b) - sag(a), b - a);
    room.box([(a + b) / 2, (sag(a) + sag(b)) / 2, z], [0.78, 0.015, 0.015], HALL.ink, [0, 0, turn]);
  }
  for (let i = 0; i < 9; i++) {
    const x = -5.5 + 1.375 * i;
    const lamp = room.at([x, sag(x), z]);
    lamp.sph([0, -0.24, 0], [0.28, 0.34, 0.28], glow(i % 2 ? 0xf0c040 : 0xd84a3a, 0.6));
    for (const y of [-0.06, -0.42]) lamp.cyl([0, y, 0], [0.14, 0.03, 0.14], HALL.gold);
    lamp.cone([0, -0.52, 0], [0.05, 0.16, 0.05], HALL.gold);
  }
}

export const festivalHall: RoomBuilder = (kit) => {
  const { room } = kit;
  const { H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: 0xc8a878,
    wall: 0xf0e0c0,
    wainscot: HALL.red,
    ceiling: 0xe8c060,
    trim: HALL.gold,
    col: HALL.red,
  });
  kit.cover(canopy);
  kit.interactive('stage', kit.fns(['festival']), [0, 0, -2.9], (place) => stage(kit, place), {
    text: '舞台（参加节日活动）',
    plate: 4.9,
  });
  for (const [id, x, text, plate, paint] of [
    ['festival_notice', -4.7, '节日告示', 1.2, notice],
    ['leaderboard', 4.7, '排行榜', 1.25, leaders],
  ] as const)
    kit.interactive(
      id,
      kit.fns([id === 'leaderboard' ? id : 'festival']),
      [x, 2.95, WALL],
      (place) => {
        panel(place, [2.4, 1.8, 0.06], HALL.teakDark, GOLD);
        // The key carries the language because the painted texts go through T: the same board has
        // a different key in each language.
        kit.board(place, [0, 0, 0.07], [2.2, 1.6], `${id} ${curLang()}`, paint);
      },
      { text, plate },
    );
  kit.interactive('water_lanterns', kit.fns(['festival']), [-1.8, 0, 2.6], pool, {
    text: '水灯池（放水灯）',
    plate: 1,
  });
  kit.glow([-1.8, 0.6, 2.6], 0.7, 1.2);
  for (const [x, z, turn, colour] of [
    [3.5, 0.9, -0.3, HALL.red],
    [5.35, 1.5, -0.6, 0x3a8ac0],
  ] as const)
    stall(kit, room.at([x, 0, z], [0, turn, 0]), colour);
  // A runner leads to the stage, strewn with petals.
  room.box([0, 0.01, 2.1], [1.15, 0.02, 6.4], 0xa82a22);
  // The trim tops the runner by 0.006 and the petals lie a little higher still, so none of them
  // shares a surface with the one beneath.
  for (const side of [-1, 1]) room.box([0.49 * side, 0.016, 2.1], [0.06, 0.02, 6.4], HALL.gold);
  for (let i = 0; i < 90; i++) {
    // Hashed places keep the petals where they are from one build to the next. They spread wider
    // than the runner, so some fall on the floor beside it.
    const [x, z] = [1.5 * (tileHash(i, 1) - 0.5), -0.8 + 5 * tileHash(i, 2)];
    const colour = [0xf8c8d4, 0xf2c040, 0xf0a0b8][i % 3]!;
    room.add(U.cyl6, [x, 0.03, z], [0.09, 0.006, 0.06], colour, [0, 3 * i, 0]);
  }
  // Near the front and high up, where they hang over the boards and not before them.
  for (const z of [2, 3.6]) kit.cover((room) => lanternString(room, z));
  for (const side of [-1, 1]) swingLantern(kit, [1.9 * side, H - 0.3, 0.6], { cord: 0.3, phase: side > 0 ? 1.4 : 0 });
  return SIZE;
};
