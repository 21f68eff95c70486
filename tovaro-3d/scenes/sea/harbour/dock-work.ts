/** Porters unload the cargo ship: a gangway, a clerk, a hook, and a pile of crates that grows. */

import { Color, type Group, Object3D } from 'three';
import { blobPet } from '../../../art/env/life/blob-pet.ts';
import { Place } from '../../../art/kit/place.ts';
import { HOUSE } from '../../../art/kit/prims.ts';
import { crate } from '../../../art/props/goods.ts';
import { drawFirst, InstancePool, instanced } from '../../../core/instances.ts';
import { clamp, lerp, smooth01, wrap } from '../../../core/motion.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { box } from '../../../core/shapes.ts';

interface DockWorkOptions {
  low: boolean;
  /** How much higher than the pier the ship's side is. */
  gangwayRise?: number;
}

interface DockWork {
  /** Its origin lies on the pier's edge opposite the middle of the ship, which lies towards −z. */
  group: Group;
  /** Server time in ms, and the cargo ship's stay at its berth; null while it is not there. */
  update(now: number, stay: readonly [from: number, to: number] | null): void;
}

const WOOD = 0x9a6a3e;
const DARK = 0x4a2a14;
const CRATES = [0xa06a3a, 0xc0392b, 0x2e86c1, 0x8a5a2a, 0xd4ac0d, 0x27ae60];
const FUR = [0xf2a3b8, 0x7fb2e5, 0xf0a35e, 0xa8d08d];
/** Seconds there and back. */
const ROUND = 7;
const FROM = { x: 0, z: -0.05 };
const TO = { x: 1.9, z: 0.25 };

const belted = (fur: number) => (place: Place) => {
  blobPet(place.pieces, fur);
  place.cyl([0, 0.24, 0], [0.585, 0.07, 0.545], 0xa83a26);
};

/** Its wood takes the colour of each instance. */
const DYED = new Map<number, number>([
  [HOUSE.teakLight, 0xffffff],
  [HOUSE.teak, 0xd8c8a8],
]);

function buildStill(rise: number): Group {
  const dock = new Place();
  const gangway = dock.at([0, rise / 2, -0.75], [Math.atan2(rise, 1.5), 0, 0]);
  gangway.box([0, 0, 0], [0.8, 0.06, 1.7], WOOD);
  for (const side of [-1, 1]) {
    gangway.box([0.4 * side, 0.05, 0], [0.06, 0.1, 1.7], DARK);
    for (const z of [-0.75, 0, 0.75]) gangway.cyl([0.4 * side, 0.28, z], [0.04, 0.5, 0.04], DARK);
    gangway.box([0.4 * side, 0.52, 0], [0.035, 0.035, 1.7], 0xc8a868);
    dock.cyl([1.05 * side, 0.22, -0.15], [0.2, 0.44, 0.2], 0x3a2e24);
    dock.cyl([1.05 * side, 0.44, -0.15], [0.3, 0.08, 0.3], 0x4a3e32);
  }
  for (let i = 0; i < 5; i++) gangway.box([0, 0.04, -0.7 + 0.35 * i], [0.8, 0.03, 0.05], DARK);
  for (let i = 0; i < 5; i++) dock.box([2.6, 0.06, 0.4 + 0.3 * i], [2.6, 0.06, 0.24], 0x6a4a2a);
  for (const x of [1.5, 2.6, 3.7]) dock.box([x, 0.02, 1], [0.14, 0.04, 1.5], DARK);

  const desk = dock.at([-1.6, 0, 1]);
  desk.box([0, 0.62, 0], [0.96, 0.07, 0.56], 0x8a5630);
  desk.box([0, 0.32, 0.2], [0.86, 0.56, 0.05], 0x7a4a26);
  for (const x of [-0.4, 0.4]) desk.box([x, 0.3, 0], [0.07, 0.6, 0.46], 0x7a4a26);
  desk.box([-0.15, 0.67, 0], [0.34, 0.03, 0.24], 0xf2ece0, [0, 0.1, 0]);
  desk.box([0.25, 0.67, 0], [0.26, 0.04, 0.18], DARK);
  for (let i = 0; i < 4; i++) desk.sph([0.16 + 0.06 * i, 0.7, 0], [0.04, 0.04, 0.14], 0xd8a040);
  belted(0xe8c25a)(dock.at([-1.6, 0, 1.55], [0, Math.PI, 0]));
  return dock.pieces.build();
}

/** The pile's places in the order in which they fill up. */
function pile(layers: number): [x: number, y: number, z: number][] {
  const places: [number, number, number][] = [];
  for (let l = 0; l < layers; l++)
    for (let j = 0; j < 2; j++)
      for (let i = 0; i < 4 - l; i++) places.push([1.65 + 0.62 * i + 0.31 * l, 0.38 + 0.6 * l, 0.68 + 0.62 * j]);
  return places;
}

/** How many crates of the pile stand ashore; half of them when nobody knows the times. */
function cratesAshore(now: number, [from, to]: readonly [number, number], room: number): number {
  const share = to > from ? clamp((now - from) / (to - from), 0, 1) : 0.5;
  return clamp(Math.round(2 + share * (room - 2)), 2, room);
}

export function createDockWork({ low, gangwayRise = 0.7 }: DockWorkOptions): DockWork {
  const group = buildStill(gangwayRise);
  group.visible = false;
  const spot = new Object3D();

  const places = pile(low ? 2 : 3);
  // The material reads the corners' colours, which a plain box has not.
  const plain = () => shapeOf((pieces) => pieces.place(box(), 0xffffff, [0, 0, 0]));
  const crateShape = low ? plain() : shapeOf((pieces) => crate(pieces.painted(DYED), [0, -0.5, 0], 1));
  const crates = instanced(crateShape, plainMaterial, places.length);
  const colour = new Color();
  for (const [k, place] of places.entries()) {
    spot.position.set(...place);
    spot.rotation.y = 0.04 * (((7 * k) % 5) - 2);
    spot.scale.setScalar(0.58);
    spot.updateMatrix();
    crates.setMatrixAt(k, spot.matrix);
    crates.setColorAt(k, colour.setHex(CRATES[k % CRATES.length]!));
  }

  const hook = new Place();
  hook.cyl([0, 0.9, 0], [0.03, 1.8, 0.03], 0xc8a868);
  hook.sph([0, 0, 0], [0.7, 0.55, 0.7], 0xb89a68);
  hook.cyl([0, 0.26, 0], [0.3, 0.12, 0.3], 0xa08050);
  const load = hook.pieces.build();
  load.position.set(0.9, 0, -1.6);

  const porters = low ? 2 : 4;
  const body = shapeOf((pieces) => belted(0xffffff)(new Place(pieces)));
  const walkers = new InstancePool(body, plainMaterial, { capacity: porters, tinted: true });
  const loads = new InstancePool(crateShape, plainMaterial, { capacity: porters, tinted: true });
  group.add(crates, load, walkers.mesh, loads.mesh);

  function walk(i: number, t: number): void {
    const share = wrap(t + (ROUND * i) / porters, ROUND) / ROUND;
    const laden = share < 0.5;
    const [from, to] = laden ? [FROM, TO] : [TO, FROM];
    const way = 2 * (laden ? share : share - 0.5);
    const e = smooth01(way);
    const lane = 0.32 * (i - (porters - 1) / 2);
    const hop = 0.05 * Math.abs(Math.sin(8 * Math.PI * way));
    spot.position.set(lerp(from.x, to.x, e), hop, lerp(from.z, to.z, e) + lane);
    spot.rotation.y = Math.atan2(to.x - from.x, to.z - from.z);
    spot.scale.setScalar(1);
    spot.updateMatrix();
    walkers.push(spot.matrix, FUR[i]!);
    if (!laden) return;
    spot.position.y += 0.74;
    spot.scale.set(0.38, 0.3, 0.32);
    spot.updateMatrix();
    loads.push(spot.matrix, CRATES[0]!);
  }

  return {
    group,
    update(now, stay) {
      group.visible = stay !== null;
      if (!stay) return;
      const count = cratesAshore(now, stay, places.length);
      if (count !== crates.count) drawFirst(crates, count);
      const t = (now / 1000) % 100_000;
      load.position.y = 2.4 + 0.35 * Math.sin(0.5 * t);
      load.rotation.y = 0.4 * Math.sin(0.3 * t);
      walkers.begin();
      loads.begin();
      for (let i = 0; i < porters; i++) walk(i, t);
      walkers.end();
      loads.end();
    },
  };
}
