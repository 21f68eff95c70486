/** What makes a legion's hall grand: pillars with dragons, and arms on its walls. */

import { CatmullRomCurve3, TubeGeometry, Vector3 } from 'three';
import { helmet, sabre, trophy } from '../../../../art/furniture/arms.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import type { TeamLook } from '../../../../art/war/flags/team-flag.ts';
import { cylinder, sharedShape } from '../../../../core/shapes.ts';
import type { RoomKit } from '../../kit/kit.ts';
import { plate } from './legion.ts';

/**
 * Draws two kinds of ornament for a legion's hall: a pillar with a gilded dragon around it, and a
 * wall display of arms above a chest. The pillar is built from the floor up and down from the
 * ceiling height it is given, then calls `dragon`, which winds one shared body around the shaft
 * and adds head and tail at its ends. The display needs only a place and the legion's look.
 */
const LACQUER = 0xa8261c;
const SHAFT = 0.4;
/**
 * Heights of tail and head, and the turns between them. The heights are fixed and do not follow
 * the hall's height, so a much lower hall would push the dragon into the capital. Two and a half
 * turns bring the head out opposite the tail.
 */
const [FROM, TO, TURNS] = [1.05, 3.95, 2.5];
/**
 * Slightly more than the shaft's radius of 0.2, so the body, 0.045 thick from its middle, is
 * partly sunk into the shaft and seems to cling to it.
 */
const COIL = 0.215;

/** Winds up a pillar. */
const dragonBody = (low: boolean) =>
  sharedShape(`dragon coil ${low}`, () => {
    // 26 points make 25 steps, so the last one reaches TO exactly. That is ten steps for each
    // turn, 36 degrees apart.
    const points = Array.from({ length: 26 }, (_, i) => {
      const a = (2 * Math.PI * TURNS * i) / 25;
      return new Vector3(COIL * Math.cos(a), FROM + ((TO - FROM) * i) / 25, COIL * Math.sin(a));
    });
    // Low detail has fewer segments and sides. The name of the shared shape includes `low`, which
    // keeps the two versions apart.
    return new TubeGeometry(new CatmullRomCurve3(points), low ? 48 : 96, 0.045, low ? 4 : 6);
  });

function dragon(pillar: Place, low: boolean): void {
  pillar.add(dragonBody(low), [0, 0, 0], [1, 1, 1], GOLD);
  // The head looks on along its way, towards the hall.
  const angle = 2 * Math.PI * TURNS;
  // The first place is the end of the coil, at x -0.215 and y 3.95, turned by the negative angle
  // so that its z follows the winding. The second moves the head forward within that turned frame.
  const head = pillar.at([COIL * Math.cos(angle), TO, COIL * Math.sin(angle)], [0, -angle, 0]).at([0.02, 0.03, 0.08]);
  head.sph([0, 0, 0], [0.15, 0.13, 0.17], GOLD);
  head.sph([0, -0.02, 0.11], [0.1, 0.08, 0.14], GOLD);
  for (const side of [-1, 1]) {
    head.cone([0.045 * side, 0.1, -0.05], [0.035, 0.15, 0.035], GOLD, [-0.6, 0, -0.3 * side]);
    head.sph([0.055 * side, 0.035, 0.06], [0.03, 0.03, 0.03], HALL.ink);
    head.cyl([0.05 * side, -0.03, 0.2], [0.012, 0.16, 0.012], HALL.gold, [1.2, 0, -0.7 * side]);
  }
  // The coil begins at angle 0, so its lower end needs no turn. The cone is tipped almost upside
  // down to taper downwards.
  const tail = pillar.at([COIL, FROM, 0]);
  tail.cone([0, -0.1, -0.05], [0.08, 0.26, 0.08], GOLD, [Math.PI - 0.5, 0, 0]);
}

export function pillar(kit: RoomKit, x: number, z: number, H: number): void {
  const { low, room } = kit;
  const place = room.at([x, 0, z]);
  place.box([0, 0.12, 0], [0.7, 0.24, 0.7], HALL.stone);
  place.box([0, 0.25, 0], [0.62, 0.04, 0.62], GOLD);
  place.cyl([0, 0.3, 0], [0.52, 0.07, 0.52], GOLD);
  // Eight petals at the foot, 45 degrees apart, and eight leaves at the top, shifted by half a
  // step. Only the leaves depend on H.
  for (let i = 0; i < 8; i++) {
    const petal = place.at([0, 0.38, 0], [0, (i * Math.PI) / 4, 0]);
    petal.add(U.sph, [0, 0, 0.2], [0.17, 0.24, 0.05], GOLD, [0.25, 0, 0]);
    const leaf = place.at([0, H - 0.66, 0], [0, ((i + 0.5) * Math.PI) / 4, 0]);
    leaf.add(U.sph, [0, 0, 0.27], [0.2, 0.34, 0.06], i % 2 ? LACQUER : 0xc8402c, [0.42, 0, 0]);
  }
  // Runs from 0.3 above the floor to 0.3 below H; the base and the capital cover its ends.
  place.cyl([0, H / 2, 0], [SHAFT, H - 0.6, SHAFT], LACQUER);
  // The rings at 0.9 and 4.05 enclose the dragon between 1.05 and 3.95 and must move with FROM and
  // TO; the third follows the ceiling.
  for (const y of [0.9, 4.05, H - 1]) place.cyl([0, y, 0], [1.12 * SHAFT, 0.07, 1.12 * SHAFT], GOLD);
  place.add(cylinder(low ? 8 : 14, 1.5), [0, H - 0.68, 0], [0.42, 0.42, 0.42], GOLD);
  place.box([0, H - 0.41, 0], [0.8, 0.14, 0.8], GOLD);
  place.box([0, H - 0.27, 0], [1, 0.14, 0.5], LACQUER);
  dragon(place, low);
}

/** Spears, sabres and a shield over a chest; its back is at −z. */
export function armsDisplay(place: Place, look: TeamLook): void {
  place.box([0, 2.3, 0.02], [1.9, 2, 0.06], HALL.teakDark);
  place.box([0, 3.32, 0.04], [2, 0.08, 0.1], GOLD);
  place.box([0, 1.28, 0.04], [2, 0.06, 0.1], GOLD);
  const crossed = place.at([0, 2.35, 0.08]);
  trophy(crossed, look.color, 2);
  // Set 0.18 before the crossed spears so that the shield covers their middle.
  plate(crossed.at([0, 0, 0.18]), 0.4, look);
  // The right sabre is turned by half a circle, which makes it mirror the left one.
  for (const side of [-1, 1]) sabre(place.at([0.74 * side, 2.15, 0.08], [0, side < 0 ? 0 : Math.PI, 0]), 0.95);
  const chest = place.at([0, 0, 0.34]);
  chest.box([0, 0.45, 0], [1.6, 0.9, 0.5], LACQUER);
  chest.box([0, 0.05, 0], [1.66, 0.1, 0.55], HALL.teakDark);
  for (const y of [0.66, 0.9]) chest.box([0, y, 0], [1.64, 0.045, 0.54], GOLD);
  for (const side of [-1, 1]) {
    chest.box([0.77 * side, 0.45, 0.01], [0.07, 0.9, 0.53], GOLD);
    chest.add(U.torus, [0.36 * side, 0.4, 0.27], [0.17, 0.17, 0.5], GOLD);
  }
  chest.box([0, 0.68, 0.27], [0.16, 0.18, 0.03], GOLD);
  helmet(chest.at([-0.4, 0.92, 0], [0, 0.3, 0]), polish(0xc8a040));
  // Laid on its side by almost a quarter turn. Raised to 1.0, its wide end, about 0.1 in radius,
  // just rests on the lid.
  const horn = chest.at([0.36, 1.0, 0.02], [0, 0.4, Math.PI / 2 - 0.1]);
  horn.cone([0, 0, 0], [0.18, 0.56, 0.18], polish(0x6a6e76));
  horn.cyl([0, -0.27, 0], [0.2, 0.05, 0.2], GOLD);
}
