/** Builds a lane of the market: paving between shop walls, stalls on both sides, lanterns across, a gate at each end. */

import { Group, Matrix4, Mesh, MeshBasicMaterial, type Object3D } from 'three';
import { stallGoods, vacantBoard } from '../../art/env/stall-goods.ts';
import { glow } from '../../art/kit/glow.ts';
import { GOLD, HALL, Place } from '../../art/kit/place.ts';
import { type Glow, shadeSoftly } from '../../art/kit/soft-shade.ts';
import { shared } from '../../core/dispose.ts';
import { Pieces } from '../../core/pieces.ts';
import { box, cone, sphere } from '../../core/shapes.ts';
import { petColor } from '../../model/pets.ts';
import { ASIDE, type LaneLayout, type PlacedStall, yawOf } from './layout.ts';
import { isVacant, type Lane, STREETS, streetHash } from './records.ts';
import type { Signs } from './signs.ts';
import { type Vendor, vendorsMesh } from './vendors/vendors.ts';

export interface BuiltLane {
  group: Group;
  /** All that stands still. */
  things: Object3D;
  /** What taps can meet: boxes of stalls, of the names over them and of the signs at the end, and the ground. */
  stalls: Object3D[];
  names: Object3D[];
  ways: Object3D[];
  ground: Object3D;
}

const LIT = glow(0xf0b860, 0.5);
const unseen = shared(new MeshBasicMaterial());

function touchBox(p: readonly [number, number, number], size: readonly [number, number, number], turn = 0): Mesh {
  const hit = new Mesh(box(), unseen);
  hit.visible = false;
  hit.position.set(...p);
  hit.scale.set(...size);
  hit.rotation.y = turn;
  return hit;
}

/** The lane before and after this one, round and round. */
export function neighbours(lane: Lane): readonly [Lane, Lane] {
  const at = STREETS.findIndex((street) => street.lane === lane);
  const count = STREETS.length;
  return [STREETS[(at + count - 1) % count]!.lane, STREETS[(at + 1) % count]!.lane];
}

/** In portions. */
export function* buildLane(
  lane: Lane,
  { placed, zEnd }: LaneLayout,
  signs: Signs,
  low: boolean,
): Generator<void, BuiltLane> {
  const place = new Place(Pieces.forPlace());
  const colour = STREETS.find((street) => street.lane === lane)!.colour;
  street(place, zEnd);
  yield;
  skyline(place, zEnd);
  yield;
  const glows = lanterns(place, zEnd, low);
  for (const z of [9.2, zEnd - 0.6]) gate(place.at([0, 0, z]));
  signs.lane(place, lane, [0, 2.72, zEnd - 0.38]);
  for (const x of [-1.3, 1.3]) place.box([x, 3.2, zEnd - 0.4], [0.04, 0.24, 0.04], HALL.teakDark);
  // One above the other in the middle, where no stall's sign hides them.
  place.cyl([0, 0.95, zEnd - 0.36], [0.08, 1.9, 0.08], HALL.teakDark);
  const ways = neighbours(lane).map((next, i) => {
    const y = i ? 1.3 : 1.75;
    signs.way(place, next, i ? 1 : -1, [0, y, zEnd - 0.3]);
    place.box([0, y, zEnd - 0.33], [1.38, 0.4, 0.03], HALL.teakDark);
    const hit = touchBox([0, y, zEnd - 0.3], [1.6, 0.45, 0.3]);
    hit.userData.lane = next;
    return hit;
  });

  const vendors: Vendor[] = [];
  const stalls: Object3D[] = [];
  const names: Object3D[] = [];
  for (const stall of placed) {
    yield;
    const at = [stall.side * ASIDE, 0, stall.z] as const;
    const yaw = yawOf(stall);
    buildStall(place.at(at, [0, yaw, 0]), stall, colour, signs, low);
    if (stall.s.npc) {
      // Behind the counter, on a step.
      const matrix = new Matrix4().makeRotationY(yaw).setPosition(...at);
      matrix.multiply(new Matrix4().makeTranslation(0, 0.97, -0.2));
      const phase = (streetHash(stall.s.id) % 628) / 100;
      vendors.push({ look: stall.s.npc.look, lane, matrix, phase });
    }
    const hit = touchBox([at[0], 1.2, at[2]], [2.2, 2.4, 1.6], yaw);
    hit.userData.stall = stall;
    stalls.push(hit);
    const name = touchBox([0, 1.98, 1.33], [1.56, 0.39, 0.04], lean(stall));
    name.userData.stall = stall;
    name.applyMatrix4(new Matrix4().makeRotationY(yaw).setPosition(...at));
    names.push(name);
  }

  const ground = touchBox([0, -0.05, (4 + zEnd) / 2], [12, 0.1, 14 - zEnd]);
  const built = yield* place.pieces.assemble();
  yield* shadeSoftly(built, glows);
  const group = new Group().add(built, ground, ...ways, ...stalls, ...names);
  const people = vendorsMesh(vendors, low);
  if (people) group.add(people);
  return { group, things: built, stalls, names, ways, ground };
}

function street(place: Place, zEnd: number): void {
  const [length, middle] = [4 - zEnd + 14, (4 + zEnd) / 2 + 4];
  place.box([0, -0.05, middle], [12, 0.1, length], 0x8a7a62);
  // Worn slabs, no two rows alike.
  for (let z = 10.4, row = 0; z > zEnd - 1.2; z -= 0.62, row++)
    for (let i = 0; i < 4; i++) {
      const shade = [0x9a948a, 0xa39c90, 0x918b80][(row * 7 + i * 5) % 3]!;
      place.box([-1.2 + 0.8 * i + (row % 2 ? 0.16 : -0.16), 0.006, z], [0.76, 0.014, 0.58], shade);
    }
  for (const side of [-1, 1]) {
    place.box([side * 4.6, 1.8, middle], [0.3, 3.6, length], 0xd8c0a0);
    place.box([side * 4.44, 0.45, middle], [0.06, 0.9, length], 0x9a6a48);
    place.box([side * 4.42, 0.93, middle], [0.08, 0.06, length], HALL.teakDark);
    place.box([side * 4.3, 3.7, middle], [1, 0.12, length], 0x7a1e14, [0, 0, side * 0.35]);
    for (let z = 7.8, i = 1; z > zEnd - 1; z -= 2.6, i++)
      shopFront(place.at([side * 4.43, 0, z], [0, -side * (Math.PI / 2), 0]), i);
  }
}

/** The roofs of the town over the shops, and a pagoda beyond the gate. */
function skyline(place: Place, zEnd: number): void {
  const tower = (x: number, z: number, width: number, tiers: number) => {
    let [y, w] = [2.4, width];
    for (let i = 0; i < tiers; i++, w *= 0.76) {
      const h = 0.42 * w;
      place.box([x, y + h / 2, z], [0.72 * w, h, 0.72 * w], 0x7a5058);
      for (const k of [-1, 0, 1])
        place.box([x + 0.2 * k * w, y + 0.45 * h, z + 0.361 * w], [0.09 * w, 0.4 * h, 0.02], LIT);
      y += h;
      place.add(cone(4), [x, y + 0.16 * w, z], [1.5 * w, 0.34 * w, 1.5 * w], 0x7a2c34, [0, Math.PI / 4, 0]);
      y += 0.14 * w;
    }
    place.cone([x, y + 0.5 * w, z], [0.16 * w, 1.1 * w, 0.16 * w], GOLD);
  };
  tower(-0.4, zEnd - 9, 4.6, 5);
  for (const side of [-1, 1])
    for (let z = 2 - 3 * side, i = 0; z > zEnd - 8; z -= 7.5, i++)
      tower(side * (8.4 + (i % 2)), z, 3.2 + 0.5 * (i % 3), 2 + (i % 3));
}

/** Doors and windows of the shops behind the stalls, in turn. */
function shopFront(front: Place, i: number): void {
  front.box([1.3, 1.8, 0.02], [0.14, 3.6, 0.1], HALL.teakDark);
  if (i % 2) {
    front.box([0, 1.2, 0.02], [1.1, 2.3, 0.05], HALL.teakDark);
    for (const side of [-1, 1]) {
      front.box([0.26 * side, 1.2, 0.05], [0.46, 2.1, 0.04], [0x3a6a7a, 0x7a4a26, 0x4f6b3a][(i >> 1) % 3]!);
      front.sph([0.07 * side, 1.15, 0.09], [0.06, 0.06, 0.06], GOLD);
    }
    return;
  }
  front.box([0, 1.95, 0.02], [1.2, 1.1, 0.05], HALL.teakDark);
  front.box([0, 1.95, 0.045], [1.04, 0.94, 0.03], glow(0xd8a860, 0.35));
  for (let k = -2; k <= 2; k++) front.box([0.2 * k, 1.95, 0.065], [0.03, 0.94, 0.02], HALL.teakDark);
  front.box([0, 1.36, 0.12], [1.3, 0.06, 0.22], HALL.teakLight);
  for (const x of [-0.4, 0, 0.4]) {
    front.cyl([x, 1.45, 0.13], [0.16, 0.13, 0.16], 0xa85a36);
    front.sph([x, 1.57, 0.13], [0.22, 0.18, 0.2], 0x5a8a3a);
  }
}

/** Strings of lanterns hang lower in the middle, but not before the lane's name. */
const SAG = 0.15;

function lanterns(place: Place, zEnd: number, low: boolean): Glow[] {
  const glows: Glow[] = [];
  for (let z = -0.6; z > zEnd; z -= 5.2) {
    for (let k = 0; k < 8; k++) {
      // The line sags like what hangs from it.
      const [a, b] = [-4.4 + 1.1 * k, -3.3 + 1.1 * k].map((x) => [x, 3.62 - SAG * (1 - (x / 4.4) ** 2)] as const);
      const [dx, dy] = [b![0] - a![0], b![1] - a![1]];
      const middle = [(a![0] + b![0]) / 2, (a![1] + b![1]) / 2, z] as const;
      place.box(middle, [Math.hypot(dx, dy), 0.015, 0.015], HALL.ink, [0, 0, Math.atan2(dy, dx)]);
    }
    for (let k = 0; k < 7; k++) {
      const x = -3.3 + 1.1 * k;
      const y = 3.47 - SAG * (1 - (x / 4.4) ** 2);
      place.add(sphere(low ? 7 : 10, low ? 5 : 8), [x, y, z], [0.26, 0.3, 0.26], glow(0xe0401a, low ? 0.6 : 0.85));
      place.cyl([x, y + 0.15, z], [0.12, 0.03, 0.12], HALL.gold);
      place.cone([x, y - 0.21, z], [0.05, 0.12, 0.05], 0xd8a83a, [Math.PI, 0, 0]);
      glows.push({ p: [x, y - 0.3, z], power: 0.45, reach: 2.4 });
    }
  }
  return glows;
}

function gate(gate: Place): void {
  for (const side of [-1, 1]) {
    gate.cyl([1.9 * side, 1.7, 0], [0.24, 3.4, 0.24], 0x8a2a1a);
    gate.cyl([1.9 * side, 0.12, 0], [0.42, 0.24, 0.42], HALL.stone);
    gate.cyl([1.9 * side, 3.2, 0], [0.3, 0.12, 0.3], GOLD);
  }
  gate.box([0, 3.45, 0], [4.6, 0.3, 0.36], 0x8a2a1a);
  gate.box([0, 3.65, 0], [4.9, 0.08, 0.4], GOLD);
  for (const side of [-1, 1]) {
    gate.box([1.25 * side, 3.95, 0], [2.75, 0.09, 0.7], 0x7a1e14, [0, 0, -0.2 * side]);
    gate.cone([2.55 * side, 3.95, 0], [0.12, 0.4, 0.12], GOLD, [0, 0, -0.6 * side]);
  }
  gate.cone([0, 4.42, 0], [0.14, 0.5, 0.14], GOLD);
}

/** Every sign leans towards the entrance, to be read on the way in. */
const lean = ({ side }: Pick<PlacedStall, 'side'>): number => side * 0.5;

function buildStall(stall: Place, { s, side }: PlacedStall, colour: number, signs: Signs, low: boolean): void {
  const vacant = isVacant(s);
  const [cloth, stripe] = vacant ? [0x9a9488, 0xc8c0b0] : [colour, 0xf2ece0];
  stall.box([0, 0.45, 0.3], [2, 0.9, 0.8], HALL.teak);
  stall.box([0, 0.92, 0.3], [2.1, 0.05, 0.9], HALL.teakDark);
  stall.box([0, 0.5, 0.71], [2, 0.7, 0.02], cloth);
  for (let k = 0; k < 5; k++) stall.box([-0.8 + 0.4 * k, 0.2, 0.722], [0.34, 0.08, 0.012], stripe);
  stall.box([0, 0.8, -0.6], [2, 1.6, 0.25], HALL.teakLight);
  stall.box([0, 1.58, -0.45], [2, 0.04, 0.32], HALL.teakLight);
  for (const x of [-1.02, 1.02])
    for (const z of [-0.72, 0.72]) stall.cyl([x, 1.2, z], [0.08, 2.4, 0.08], HALL.teakDark);
  for (let k = 0; k < 5; k++) {
    stall.box([-0.84 + 0.42 * k, 2.38, 0.05], [0.42, 0.04, 1.75], k % 2 ? stripe : cloth, [0.2, 0, 0]);
    stall.box([-0.84 + 0.42 * k, 2.12, 0.92], [0.4, 0.2, 0.02], k % 2 ? stripe : cloth);
  }
  const turn = lean({ side });
  signs.stall(stall, s, colour, [0, 1.98, 1.33], [1.56, 0.39], [0, turn, 0]);
  stall.at([0, 1.98, 1.33], [0, turn, 0]).box([0, 0, -0.02], [1.56, 0.39, 0.03], HALL.teakDark);
  for (const x of [-0.6, 0.6]) {
    const end = 1.31 - x * Math.sin(turn);
    stall.box([x * Math.cos(turn), 2.19, (0.9 + end) / 2], [0.03, 0.03, end - 0.9], HALL.teakDark);
  }
  if (vacant) {
    stall.box([0, 0.97, 0.3], [1.9, 0.06, 0.8], 0xb0a898);
    vacantBoard(stall, s.id);
    return;
  }
  stallGoods(stall, s.lane, s.id, { counter: s.items.length === 0, low });
  if (!s.owner) return;
  const fur = petColor(s.owner, 0xd9b38c + (streetHash(s.id) % 5) * 0x080604);
  stall.add(sphere(14, 10), [0, 1.25, -0.15], [0.77, 0.65, 0.72], fur);
  for (const x of [-1, 1]) {
    stall.add(cone(8), [0.16 * x, 1.59, -0.15], [0.16, 0.2, 0.16], fur);
    stall.add(sphere(8, 6), [0.12 * x, 1.33, 0.18], [0.06, 0.06, 0.04], HALL.ink);
  }
}
