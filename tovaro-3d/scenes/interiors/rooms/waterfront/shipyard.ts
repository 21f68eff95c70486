/** The shipyard: a hull on the stocks, shipwrights at work, and the water that waits for it. */

import { coil, planks } from '../../../../art/furniture/goods.ts';
import { panel, table } from '../../../../art/furniture/joinery.ts';
import { axe, chisel, hammer, IRON, mallet, saw } from '../../../../art/furniture/tools.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { hold, motes, smoke, swingLantern, water, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { hull } from './hull.ts';

/**
 * Goes both to the shell and back to the scene, which places the pet and frames the view by it, so
 * the two cannot differ.
 */
const SIZE = { W: 13, D: 9, H: 5.6 };
const FRESH = 0xd9b07a;
/** Beside the way in, so that nobody enters through the water. */
const BASIN = { x: 3.5, z: SIZE.D / 2 - 0.7, w: 5.2, d: 1.2 };

function sawBench(kit: RoomKit, room: Place): void {
  // Low enough to see who saws.
  const place = room.at([0, 0, 0], undefined, 0.72);
  for (const x of [-0.7, 0.7]) {
    place.box([x, 0.62, 0], [0.12, 0.1, 0.62], HALL.teakLight);
    // The tilt follows the side, so the feet stand further out than the tops.
    for (const a of [-1, 1])
      for (const z of [-1, 1]) place.box([x + 0.11 * a, 0.3, 0.24 * z], [0.06, 0.62, 0.06], HALL.teak, [0, 0, 0.3 * a]);
  }
  place.box([0, 0.74, 0], [2, 0.14, 0.3], FRESH);
  // Its underside is 0.003 above the beam's top at 0.81, so the two faces do not flicker through
  // each other.
  place.box([0, 0.815, 0], [1.94, 0.004, 0.26], 0xe6c492);
  for (let i = 0; i < 6; i++) place.sph([-0.3 + 0.16 * i, 0.02, 0.2 * ((i % 3) - 1)], [0.24, 0.06, 0.2], 0xe8c890);
  // Placed from `room`, not from the shrunken `place`, so the person keeps full size beside the
  // low bench.
  const wright = kit.npc(room, [0.15, -0.25, -0.6], 0xd8b090, '船匠');
  const blade = place.moving(
    [0, 0.86, 0],
    (part) => saw(part.at([0, 0.12, 0], [0, 0, Math.PI / 2]), 1),
    undefined,
    true,
  );
  // Both use the same sine, so the body leans with the stroke. The blade's x is set outright and
  // runs from -0.1 to 0.3, whatever it was placed at.
  kit.anim((t) => {
    blade.position.x = 0.1 + 0.2 * Math.sin(6 * t);
    wright.body.position.x = 0.05 * Math.sin(6 * t);
  });
}

/**
 * Built facing +z with the tools in front of the panel; the caller turns the whole wall into the
 * room.
 */
function toolWall(place: Place): void {
  panel(place, [2.4, 1.6, 0.06], HALL.teakDark, HALL.teak);
  place.box([0, 0.42, 0.1], [2.2, 0.06, 0.06], HALL.teak);
  axe(place.at([-0.9, 0.1, 0.12]), 0.8);
  saw(place.at([-0.45, -0.02, 0.12]), 1);
  hammer(place.at([0, 0.06, 0.12]), 0.74);
  mallet(place.at([0.45, 0.06, 0.12]), 0.7);
  for (let i = 0; i < 3; i++) chisel(place.at([0.78 + 0.15 * i, 0.1, 0.12]), 0.66 - 0.1 * i);
}

/** The ship as it will be. */
const plan: BoardPainter = (g, w, h) => {
  // From here on the sheet is 640 by 245 units, whatever the canvas measures. That is nearly the
  // 3.14 by 1.2 shape of the board, so the drawing is not stretched; another board shape would
  // distort it.
  g.scale(w / 640, h / 245);
  g.fillStyle = '#d8c898';
  g.fillRect(0, 0, 4000, 4000);
  g.lineWidth = 1;
  g.strokeStyle = 'rgba(60,90,120,0.25)';
  // A rectangle without width is stroked as a plain line. These start above the sheet and run past
  // its lower edge, so no line ends show.
  for (let i = 0; i < 33; i++) g.strokeRect(20 * i, -5, 0, 400);
  for (let i = 0; i < 13; i++) g.strokeRect(-5, 20 * i, 700, 0);
  g.strokeStyle = '#16324e';
  g.lineWidth = 3.5;
  // The first pair is the starting point; the other six numbers go straight to the Bézier call as
  // two control points and the end.
  const curve = (...[x0, y0, ...rest]: [number, number, number, number, number, number, number, number]) => {
    g.beginPath();
    g.moveTo(x0, y0);
    g.bezierCurveTo(...rest);
    g.stroke();
  };
  // The outline and the deck line share both ends, (60, 120) and (400, 106). The two planks below
  // start and end further in, to stay inside the outline.
  curve(60, 120, 90, 225, 330, 225, 400, 106);
  curve(60, 120, 160, 150, 300, 148, 400, 106);
  curve(70, 140, 160, 176, 300, 172, 386, 130);
  curve(88, 164, 170, 196, 290, 194, 364, 156);
  for (const [x, top] of [
    [170, 24],
    [280, 34],
  ] as const) {
    // The mast is 118 long from its top. The sail starts and ends beside it and swells about 56
    // units to the right at its middle.
    g.strokeRect(x, top, 0, 118);
    curve(x + 6, top + 10, x + 70, top + 30, x + 74, top + 70, x + 8, top + 92);
  }
  // One of its ribs from the front.
  curve(480, 90, 480, 240, 600, 240, 600, 90);
  // The inner edge of the rib. Both edges mirror about x = 540, where the centre line stands.
  curve(494, 100, 498, 214, 582, 214, 586, 100);
  g.strokeRect(540, 60, 0, 150);
  g.strokeStyle = '#a8402a';
  g.lineWidth = 2;
  // Measuring lines under the two drawings: 340 is the ship's length from 60 to 400, 120 the rib's
  // width from 480 to 600. They have to move with the curves.
  g.strokeRect(60, 232, 340, 0);
  g.strokeRect(480, 232, 120, 0);
};

function oar(place: Place): void {
  place.cyl([0, 0, 0], [0.06, 2.3, 0.06], HALL.teakLight);
  place.box([0, -1.3, 0], [0.2, 0.6, 0.03], 0xb98a54);
  // As thick as the blade but 0.003 further forward, so the band clears the wood on the front.
  place.box([0, -1.5, 0.003], [0.2, 0.1, 0.03], HALL.red);
  place.cyl([0, 1.2, 0], [0.08, 0.2, 0.08], HALL.teakDark);
}

function pitchPot(kit: RoomKit, place: Place): void {
  for (let i = 0; i < 7; i++) {
    const a = (2 * Math.PI * i) / 7;
    place.sph([0.42 * Math.cos(a), 0.09, 0.42 * Math.sin(a)], [0.26, 0.2, 0.24], i % 2 ? HALL.stoneDark : HALL.stone);
  }
  // Three legs about a third of a turn apart. Tilting by the sine and cosine of the same angle
  // leans each top straight away from the middle.
  for (const a of [0, 2.1, 4.2])
    place.cyl([0.3 * Math.cos(a), 0.24, 0.3 * Math.sin(a)], [0.07, 0.48, 0.07], IRON, [
      0.15 * Math.sin(a),
      0,
      -0.15 * Math.cos(a),
    ]);
  place.sph([0, 0.6, 0], [0.74, 0.5, 0.74], IRON);
  place.cyl([0, 0.72, 0], [0.72, 0.22, 0.72], IRON);
  place.add(U.torus, [0, 0.83, 0], [0.72, 0.72, 0.6], IRON, [Math.PI / 2, 0, 0]);
  place.cyl([0, 0.825, 0], [0.62, 0.02, 0.62], polish(0x0a0806));
  place.cyl([0.16, 1, 0.05], [0.04, 0.6, 0.04], HALL.teakLight, [0, 0, -0.4]);
  kit.flame(place, [0, 0.06, 0], 0.5, 3);
}

/** The edge of the basin, and the rollers on which a ship slides into it. */
function launch(place: Place): void {
  const { w, d } = BASIN;
  for (const side of [-1, 1]) {
    // The boards start where the water ends, at d / 2. The extra 0.34 in length covers the two end
    // boards of 0.16 and leaves 0.01 over at either end.
    place.box([0, 0.06, (side * (d + 0.16)) / 2], [w + 0.34, 0.14, 0.16], HALL.teakDark);
    place.box([(side * (w + 0.16)) / 2, 0.06, 0], [0.16, 0.14, d], HALL.teakDark);
    // The posts stand at the two back corners, leaving the front edge low and open to the view.
    place.cyl([(side * (w + 0.16)) / 2, 0.24, -d / 2 - 0.08], [0.2, 0.48, 0.2], HALL.teak);
    place.cyl([(side * (w + 0.16)) / 2, 0.5, -d / 2 - 0.08], [0.26, 0.06, 0.26], IRON);
  }
  place.box([0, 0.01, 0], [w, 0.02, d], 0x1e4a58);
}

export const shipyard: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teakLight,
    wall: HALL.teakLight,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  });
  kit.interactive('hull', kit.fns(['big_ship', 'craft']), [-0.6, 0, -0.8], hull, { text: '造船（大船）', plate: 3 });
  const wright = kit.npc(room.at([-1.6, 0, 1.15], [0, Math.PI + 0.7, 0]), [0, -0.25, 0], 0xc89a70, '船匠');
  work(kit, wright.body, 5, 0.1);
  // The hammer hangs on the wright, so it goes along with the body that `work` moves.
  const blow = hold(wright, [0.3, 0.2, 0.17], (part) => hammer(part.at([0, 0.16, 0], [0, -Math.PI / 2, 0]), 0.42));
  kit.anim((t) => {
    // The negative half of the sine is cut off: the hammer rests at -0.2 for half the time and
    // lifts to 0.7 in the other half. The rate of 5 is also the one given to `work`; change them
    // together to keep arm and body in step.
    blow.rotation.x = 0.9 * Math.max(0, Math.sin(5 * t)) - 0.2;
  });

  kit.interactive(
    'workbench',
    kit.fns(['craft']),
    [W / 2 - 1.3, 0, -2.4],
    (place) => {
      table(place, [1.8, 0.84, 0.9], HALL.teakLight, HALL.teak);
      planks(place.at([0.1, 0.84, 0]), [1.1, 0.5], 3, FRESH);
      mallet(place.at([-0.65, 0.93, 0.15], [Math.PI / 2, 0, 0.5]), 0.4);
      // A lower shelf whose top is at 0.32, the height at which the coil lies.
      place.box([0, 0.3, 0], [1.5, 0.04, 0.7], HALL.teak);
      coil(place.at([0.3, 0.32, 0]), 0.5, 2);
    },
    { text: '工作台（加工）', plate: 1.6 },
  );
  // The quarter turn makes the panel, built facing +z, look along +x from the left wall.
  kit.interactive(
    'tool_wall',
    kit.fns(['repair']),
    [-W / 2 + 0.1, 2.2, -1.5],
    (place) => toolWall(place.at([0, 0, 0], [0, Math.PI / 2, 0])),
    { text: '工具墙（修船修工具）', plate: 1.3 },
  );
  kit.interactive('launch', kit.fns(['shipping']), [BASIN.x, 0, BASIN.z], launch, { text: '下水 · 海运', plate: 0.8 });
  // Added by the room, as `launch` gets no kit; both read BASIN, which keeps them aligned. The
  // surface at 0.08 lies between the bottom plate's top at 0.02 and the rim's at 0.13.
  water(kit, [BASIN.x, 0.08, BASIN.z], [BASIN.w, BASIN.d], { colour: 0x2a6478, segments: 18, amp: 0.025 });

  sawBench(kit, room.at([3.6, 0, 1.6]));
  motes(kit, [3.6, 1.1, 1.6], [1.4, 1.2, 0.6], 14, 0xe8c890);
  // Shared by the pot, its light and its smoke. The latter two take room coordinates rather than a
  // place, so they would stay behind if the pot alone were moved.
  const pot: readonly [number, number] = [-W / 2 + 2.5, 1.3];
  pitchPot(kit, room.at([pot[0], 0, pot[1]]));
  kit.fireLight([pot[0], 0.6, pot[1]], 4);
  smoke(kit, [pot[0], 0.95, pot[1]], { spread: 0.15, rise: 2.4, colour: 0x5a5650 });
  // A frame just before the back wall: what hangs there is placed by x, height and distance from
  // the wall.
  const wall = room.at([0, 0, -SIZE.D / 2 + 0.09]);
  panel(wall.at([-0.6, 3.75, 0]), [3.3, 1.35, 0.04], HALL.teakDark, HALL.teak);
  kit.board(wall, [-0.6, 3.75, 0.055], [3.14, 1.2], 'ship plan', plan);
  // The oars cross, so their depths of 0.03 and 0.09 are one shaft's thickness apart.
  for (const side of [-1, 1]) oar(wall.at([-4.4, 2.9, 0.06 + 0.03 * side], [0, 0, 0.5 * side]));
  for (const [i, x] of [3.1, 3.9, 4.7].entries()) {
    wall.cyl([x, 3.5, 0.08], [0.06, 0.2, 0.06], HALL.teakDark, [Math.PI / 2, 0, 0]);
    for (let k = 0; k < 3; k++)
      wall.add(U.torus, [x, 3.2 - 0.02 * k, 0.06 + 0.05 * k], [0.5, 0.68 + 0.04 * i, 0.8], k % 2 ? 0xb8945c : 0xc8a870);
  }
  planks(room.at([-4.4, 0, -3.8]), [2.8, 0.6], 7, FRESH);
  // The height of 0.53 is written out, not worked out from the seven planks below; another count
  // there needs another height here.
  planks(room.at([-4.6, 0.53, -3.8]), [2.2, 0.5], 3, 0xc8985a);
  // Different phases keep the two lanterns from swinging in step.
  for (const x of [-3, 2.5]) swingLantern(kit, [x, H - 0.1, 1], { cord: 0.9, phase: x > 0 ? 2.1 : 0 });
  return SIZE;
};
