/** Digging for treasure: an explorer looks out over the land, digs, and finds a chest. */

import { type BufferGeometry, Group, type Mesh } from 'three';
import type { PetParts } from '../../../art/pets/types.ts';
import { shared } from '../../../core/dispose.ts';
import type { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { smooth01 } from '../../../core/motion.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { box, cylinder, sharedShape, sphere } from '../../../core/shapes.ts';
import { type Prop, thing } from '../attach.ts';
import { type Span, shareOf } from '../progress.ts';
import { at, fly, swarm } from '../swarm.ts';
import { type Chest, makeChest, openLid } from './chest.ts';
import { type Caps, makeBeam, rise, shineBeam, spark } from './light.ts';

const DIRT = 0x7a5434;
const DARK_DIRT = 0x5a3a22;

const earth = shared(copyMaterial(plainMaterial));
const heap = (name: string, color: number, shape: () => BufferGeometry) =>
  sharedShape(`dig ${name}`, () => shapeOf((pieces) => pieces.place(shape(), color, [0, 0, 0])));

/** Before the pet's feet. */
interface Site extends Prop {
  hole: Mesh;
  mound: Mesh;
  clods: InstancePool;
  chest: Chest;
  beam: Mesh;
  sparks: InstancePool;
}

export function makeSite(): Site {
  const object = new Group();
  const site: Site = {
    object,
    hole: thing(heap('hole', DARK_DIRT, () => cylinder(12))),
    mound: thing(heap('mound', DIRT, () => sphere(10, 8))),
    clods: swarm(heap('clod', 0xffffff, box), earth, 6, true),
    chest: makeChest(),
    beam: makeBeam(),
    sparks: swarm(sphere(6, 4), spark, 10),
  };
  const { hole, mound, clods, chest, beam, sparks } = site;
  object.position.z = 0.95;
  hole.position.y = 0.012;
  mound.position.set(0.5, 0, -0.05);
  object.add(hole, mound, clods.mesh, chest.object, beam, sparks.mesh);
  return site;
}

/** Shares of the task: until here it looks out, until here it digs. */
const LOOKS = 0.12;
const DIGS = 0.86;
/** When the lid flies open, as a share of the task, and for how many seconds sparks fly then. */
const OPENS = DIGS + 0.4 * (1 - DIGS);
const SPARKS = 2.5;

const { sin, abs } = Math;

function lookOut({ armL, armR, head, body }: PetParts, seconds: number, near: boolean): void {
  armL.rotation.set(-1.75, 0, -0.5);
  armR.rotation.set(-0.2, 0, -0.1);
  head.rotation.x = -0.1;
  if (near) body.rotation.y = 0.6 * sin(0.9 * seconds);
}

function throwClods(clods: InstancePool, swing: number, count: number): void {
  const pose = (i: number) => {
    const q = 2 * (swing - 0.5 + 0.03 * i);
    if (q <= 0 || q >= 1) return null;
    const place = at(0.1 + 0.45 * q, 0.1 + 0.7 * q - 0.75 * q * q, 0.08 * ((i % 3) - 1) - 0.05, 0.08);
    place.rotation.set(6 * q + i, 4 * q, 0);
    return place;
  };
  fly(clods, count, pose, (i) => (i % 2 ? DIRT : DARK_DIRT));
}

function swingShovel({ armL, armR, head, body }: PetParts, spade: Prop, swing: number): void {
  const down = swing < 0.45 ? smooth01(swing / 0.45) : 1 - smooth01((swing - 0.45) / 0.55);
  armR.rotation.set(-0.9 + 0.6 * down, 0, 0.2);
  armL.rotation.set(-1.1 + 0.6 * down, 0, -0.35);
  spade.object.rotation.set(-0.3, 0, 0);
  // The hand with the shovel comes forwards to the hole.
  body.rotation.set(0.15 + 0.2 * down, 0.35 + 0.35 * down, 0);
  head.rotation.x = 0.15;
}

function cheer({ armL, armR, head, body }: PetParts, spade: Prop, seconds: number, near: boolean): void {
  armR.rotation.set(-2.6, 0, 0.3);
  armL.rotation.set(-2.6, 0, -0.3);
  spade.object.rotation.set(2.4, 0, 0);
  if (near) body.position.y = 0.1 * abs(sin(5 * seconds));
  head.rotation.x = -0.2;
}

interface DigProps {
  shovel: Prop;
  telescope: Prop;
  site: Site;
}

/** Poses a pet and its props for this moment of the task. */
export function dig(
  parts: PetParts,
  { shovel, telescope, site }: DigProps,
  task: Span,
  serverMs: number,
  near: boolean,
  caps: Caps,
): void {
  const { hole, mound, clods, chest, beam, sparks } = site;
  const seconds = serverMs / 1000;
  const share = shareOf(task, serverMs);
  const dug = smooth01((share - LOOKS) / (DIGS - LOOKS));
  hole.scale.set(0.2 + 0.5 * dug, 0.01, 0.18 + 0.42 * dug);
  mound.scale.set(0.15 + 0.4 * dug, 0.05 + 0.32 * dug, 0.14 + 0.34 * dug);
  mound.visible = dug > 0.01;
  telescope.object.visible = share < LOOKS;
  shovel.object.visible = share >= LOOKS;
  chest.object.visible = share >= DIGS;

  const digs = share >= LOOKS && share < DIGS;
  const swing = near ? (1.4 * seconds) % 1 : 0.35;
  throwClods(clods, swing, near && digs ? caps.clods : 0);
  if (share < LOOKS) lookOut(parts, seconds, near);
  else if (digs) swingShovel(parts, shovel, swing);
  else cheer(parts, shovel, seconds, near);

  const found = (share - DIGS) / (1 - DIGS);
  const height = 0.3 * smooth01(found / 0.4) - 0.3;
  chest.object.position.y = height;
  chest.object.rotation.y = 0.05 * sin(2 * seconds);
  const open = openLid(chest, (found - 0.4) / 0.2, 1.9);
  if (near && open > 0.9) chest.lid.rotation.x = 0.05 * sin(9 * seconds) - 1.9;
  const age = (serverMs - task.start - OPENS * task.length) / 1000;
  shineBeam(beam, near && caps.beam ? age : -1, height + 0.3, 0);
  rise(sparks, near && open > 0.05 && age < SPARKS ? caps.sparks : 0, 0.6 * seconds, 0, seconds);
}
