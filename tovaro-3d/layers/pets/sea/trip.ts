/**
 * A trip to sea: the pet leaps into its boat, sails out, casts the net and comes home with what it caught. The
 * boat hangs on the pet; whoever draws the pet moves both by the trip's offset.
 */

import { Group, Mesh, MeshBasicMaterial, type Vector3 } from 'three';
import { type BoatKind, boatShape } from '../../../art/env/boats.ts';
import type { PetParts } from '../../../art/pets/types.ts';
import { shared } from '../../../core/dispose.ts';
import type { InstancePool } from '../../../core/instances.ts';
import { lerp, smooth01 } from '../../../core/motion.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { sphere } from '../../../core/shapes.ts';
import type { Shore } from '../api.ts';
import { PETS, type Prop, thing } from '../attach.ts';
import { at, fly, swarm } from '../swarm.ts';
import { haulShape, netShape } from './catch.ts';
import { CAST, type Course, type Figures } from './course.ts';
import type { Phase } from './phase.ts';
import { wakeShape } from './wake.ts';

interface Caps {
  splashes: number;
  wake: boolean;
  /** The catch twitches. */
  flop: boolean;
}

export const CAPS: Record<Quality, Caps> = {
  low: { splashes: 0, wake: false, flop: false },
  medium: { splashes: 4, wake: true, flop: false },
  high: { splashes: 8, wake: true, flop: true },
};

interface BoatFigures extends Figures {
  deck: number;
  /** How high it leaps from the shore into the boat; a cabin stands in the way. */
  leap: number;
  wake: readonly [width: number, z: number];
  haul: readonly [x: number, z: number, size: number];
}

export const FIGURES: Record<BoatKind, BoatFigures> = {
  boat: {
    mooring: 1.3,
    distance: 9,
    side: 0.6,
    berth: 2.3,
    deck: 0.4,
    leap: 0.5,
    wake: [0.8, -1.1],
    haul: [0.1, 0.15, 1.1],
  },
  big_ship: {
    mooring: 2.4,
    distance: 12,
    side: 1,
    berth: 2.6,
    deck: 0.8,
    leap: 1.9,
    wake: [1.4, -2.2],
    haul: [0.1, 1, 1.6],
  },
};

/** How high the sea lies in the world. The boat's own heights count from its surface. */
export const SEA = -0.25;
/** How high the net floats, and how far boats rise and sink on the swell. */
const AFLOAT = 0.04;
const SWELL = 0.07;

const foam = shared(new MeshBasicMaterial({ transparent: true, opacity: 0.45, depthWrite: false }));
const spray = shared(new MeshBasicMaterial({ color: 0xd8f0ff, transparent: true, opacity: 0.85, depthWrite: false }));

interface Boat extends Prop {
  kind: BoatKind;
  hull: Mesh;
  wake: Mesh;
  net: Mesh;
  haul: Mesh;
  splashes: InstancePool;
}

export const makeBoat = (kind: BoatKind) => (): Boat => {
  const object = new Group();
  const { wake, haul } = FIGURES[kind];
  const boat: Boat = {
    object,
    kind,
    // A tap on the boat means the pet in it.
    hull: new Mesh(boatShape(kind), plainMaterial),
    wake: thing(wakeShape(), foam),
    net: thing(netShape()),
    haul: thing(haulShape()),
    splashes: swarm(sphere(8, 6), spray, 8),
  };
  boat.hull.scale.setScalar(1 / 0.9);
  boat.hull.castShadow = true;
  boat.hull.renderOrder = PETS;
  boat.wake.position.set(0, 0.02, wake[1]);
  boat.haul.scale.setScalar(haul[2]);
  object.add(boat.hull, boat.wake, boat.net, boat.haul, boat.splashes.mesh);
  return boat;
};

const { sin, cos, min, PI } = Math;

/** How much of its way the boat has sailed. */
function shareOut({ name, share }: Phase): number {
  if (name === 'board') return 0;
  if (name === 'net') return 1;
  return name === 'sail_out' ? smooth01(share) : 1 - smooth01(share);
}

function sailOn({ armL, armR, body, head }: PetParts, kind: BoatKind, seconds: number): void {
  if (kind === 'big_ship') {
    armR.rotation.set(-1, 0, -0.2);
    armL.rotation.set(-1, 0, 0.2);
    head.rotation.y = 0.1 * sin(0.5 * seconds);
    body.rotation.y = 0.2 * sin(0.5 * seconds);
    return;
  }
  const pull = sin(3 * seconds);
  armL.rotation.set(-1.2 + 0.5 * pull, 0, 0.3);
  armR.rotation.set(-1.2 + 0.5 * pull, 0, -0.3);
  body.rotation.x = 0.08 * pull;
}

interface Net {
  parts: PetParts;
  boat: Boat;
  side: number;
  seconds: number;
  /** Effects that are shown: fewer far away. */
  caps: Caps;
}

function throwNet({ parts, boat: { net, kind }, side, seconds }: Net, share: number): void {
  const { deck, side: reach } = FIGURES[kind];
  parts.body.rotation.y = (PI / 2) * side * smooth01(3 * share);
  parts.armR.rotation.set(-2.6 + 2.2 * share, 0, -0.3);
  parts.armL.rotation.set(-2.4 + 2 * share, 0, 0.3);
  net.visible = share > 0.3;
  const fly = smooth01((share - 0.3) / 0.7);
  net.position.set((reach + CAST * fly) * side, deck + 0.6 + sin(fly * PI) - (deck + 0.6 - AFLOAT) * fly, 0);
  net.scale.setScalar(0.2 + 0.8 * fly);
  net.rotation.set(0, seconds % (2 * PI), 1.2 * (1 - fly));
}

function waitForFish({ parts, boat, side, seconds, caps }: Net, share: number): void {
  const x = (FIGURES[boat.kind].side + CAST) * side;
  parts.body.rotation.y = (PI / 2) * side;
  parts.armR.rotation.set(-0.5, 0, -0.2);
  parts.head.rotation.x = 0.3;
  boat.net.visible = true;
  boat.net.position.set(x, AFLOAT + 0.02 * sin(1.4 * seconds), 0);
  boat.net.rotation.set(0, 0.3, 0);
  boat.net.scale.setScalar(1);
  const ring = share / 0.06;
  if (ring >= 1) return;
  const [radius, height] = [1.2 * (0.5 + ring), 0.1 + 0.5 * sin(ring * PI)];
  fly(boat.splashes, caps.splashes, (i) => {
    const angle = (2 * PI * i) / caps.splashes;
    return at(x + radius * cos(angle), height, radius * sin(angle), 0.12 * (1 - ring) + 0.03);
  });
}

function haulIn({ parts, boat: { net, haul, kind }, side, seconds, caps }: Net, share: number): void {
  const { deck, side: reach } = FIGURES[kind];
  const pull = 0.3 * sin(5 * seconds);
  parts.body.rotation.set(-0.15, (PI / 2) * side, 0);
  parts.armR.rotation.set(-1.4 + pull, 0, -0.3);
  parts.armL.rotation.set(-1.4 - pull, 0, 0.3);
  const up = smooth01(share / 0.7);
  net.visible = share < 0.85;
  net.position.set((reach + CAST - 1.4 * up) * side, AFLOAT + up * (deck + 0.8), 0);
  net.rotation.set(0, 0, 0);
  net.scale.set(1 - 0.6 * up, 1, 1 - 0.6 * up);
  haul.visible = share > 0.15;
  if (net.visible) haul.position.copy(net.position).y -= 0.2;
  haul.rotation.y = caps.flop ? 0.1 * sin(7 * seconds) : 0;
}

interface Voyage {
  parts: PetParts;
  boat: Boat;
  course: Course;
  phase: Phase;
  shore: Shore;
  seconds: number;
  caps: Caps;
}

/** Poses pet and boat, and sets `offset`, from the pet's place to where it is now. */
export function sail({ parts, boat, course, phase, shore, seconds, caps }: Voyage, offset: Vector3): void {
  const { moored, ground, heading, side } = course;
  const { name, share } = phase;
  const { deck, haul, leap } = FIGURES[boat.kind];
  const out = shareOut(phase);
  const [x, z] = [lerp(moored.x, ground.x, out) - shore.x, lerp(moored.z, ground.z, out) - shore.z];
  const aboard = name === 'board' ? smooth01(share / 0.6) : 1;
  const surface = SEA - shore.height;
  offset.set(x * aboard, (surface + deck) * aboard, z * aboard);
  const { root, body } = parts;
  const back = name === 'sail_back' ? PI * smooth01(share / 0.08) : 0;
  const swell = SWELL * sin(1.3 * seconds + parts.phase);
  root.rotation.y = heading + back - shore.yaw;
  body.position.y = swell * aboard + (name === 'board' ? leap * sin(min(1, share / 0.6) * PI) : 0);
  body.rotation.y = 0;

  const scale = root.scale.y;
  // The boat waits until the pet is in it.
  boat.object.position.set(x * cos(heading) - z * sin(heading), 0, x * sin(heading) + z * cos(heading));
  boat.object.position.multiplyScalar((1 - aboard) / scale).setY((surface - offset.y) / scale);
  boat.hull.rotation.set(0.04 * sin(0.9 * seconds), 0, 0.05 * sin(1.1 * seconds));
  boat.hull.position.y = swell - 0.05;
  const sails = name === 'sail_out' || (name === 'sail_back' && share < 0.98);
  boat.wake.visible = sails && caps.wake;
  if (sails) {
    boat.wake.scale.set(FIGURES[boat.kind].wake[0], 1, 2 + 0.3 * sin(3 * seconds));
    sailOn(parts, boat.kind, seconds);
  }

  boat.net.visible = boat.splashes.mesh.visible = false;
  boat.haul.visible = name === 'sail_back';
  boat.haul.position.set(haul[0], deck + swell, haul[1]);
  boat.haul.rotation.y = caps.flop ? 0.06 * sin(6 * seconds) : 0;
  if (name === 'net') {
    const net: Net = { parts, boat, side, seconds, caps };
    if (share < 0.2) throwNet(net, share / 0.2);
    else if (share < 0.65) waitForFish(net, share - 0.2);
    else haulIn(net, (share - 0.65) / 0.35);
  }
}
