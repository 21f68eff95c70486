/** The pond beside a temple: lotus pads that bob, ripples, and a koi that comes by now and then. */

import { DoubleSide, Group, InstancedMesh, Matrix4, Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import { glass } from '../../../art/kit/place.ts';
import { add } from '../../../art/kit/prims.ts';
import { isRecord } from '../../../core/outside.ts';
import { type Pieces, plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { disc, ring, sharedShape, sphere } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import { rawTile } from '../tiles.ts';
import type { ChunkBuild } from './chunk.ts';

const R = 2.2;
const TAKEN = 'OPWGmsw ';
const WATER = 0x3e7a8a;
const rippleShape = () => sharedShape('ripple', () => new RingGeometry(0.2, 0.24, 24).rotateX(-Math.PI / 2));

const place = new Matrix4();

interface Pad {
  x: number;
  z: number;
  flower: boolean;
}

/** The first spot beside the temple with nothing on it. */
function findSpot({ city }: ChunkBuild, { x, y, w, h, ...rest }: OfficialBuilding): [number, number] | null {
  const given = isRecord(rest.door) ? rest.door : null;
  const dx = typeof given?.x === 'number' ? given.x : x + w / 2;
  const dy = typeof given?.y === 'number' ? given.y : y + h;
  const spots: [number, number][] = [
    [x + w + R + 1.5, y + h / 2],
    [x - R - 1.5, y + h / 2],
    [dx + 0.5 - R - 2, dy + R + 1.5],
    [dx + 0.5 + R + 2, dy + R + 1.5],
    [dx + 0.5, dy + R + 2],
    [x + w / 2, y - R - 1.5],
  ];
  return (
    spots.find(([px, pz]) => {
      for (let ty = Math.floor(pz - R - 1); ty <= pz + R + 1; ty++)
        for (let tx = Math.floor(px - R - 1); tx <= px + R + 1; tx++)
          if (TAKEN.includes(rawTile(city, tx, ty))) return false;
      return true;
    }) ?? null
  );
}

/** One pad with every second one in flower, around its own middle. */
function pad(pieces: Pieces, flower: boolean): void {
  pieces.place(disc(12, true), 0x4f7a3a, [0, 0, 0], 0.64);
  if (!flower) return;
  const tilt = Math.PI / 2 - 0.6;
  for (let j = 0; j < 6; j++) {
    const a = (2 * Math.PI * j) / 6;
    // Each petal leans outwards from the flower's middle.
    const petal = pieces.frame([0.06 * Math.cos(a), 0.04, 0.06 * Math.sin(a)], -a - Math.PI / 2);
    petal.place(sphere(8, 6), 0xf2b8c8, [0, 0, 0], [0.06, 0.16, 0.04], [tilt - Math.PI / 2, 0, 0]);
  }
}

export function lotusPond(build: ChunkBuild, temple: OfficialBuilding): void {
  const spot = findSpot(build, temple);
  if (!spot) return;
  const low = build.quality === 'low';
  const frame = build.pieces.frame([spot[0], 0, spot[1]]);
  frame.place(ring(0.12 / (2 * R), 40, 6), 0xb8a888, [0, 0.06, 0], 2 * R, [Math.PI / 2, 0, 0]);
  add(frame, disc(40, true), [0, 0.03, 0], [2 * R, 1, 2 * R], low ? WATER : glass(WATER, 0.9));

  const pads: Pad[] = Array.from({ length: 7 }, (_, i) => {
    const a = (2 * Math.PI * i) / 7 + 0.3;
    const d = 0.8 + 0.45 * (i % 3);
    return { x: Math.cos(a) * d, z: Math.sin(a) * d, flower: i % 2 === 0 };
  });
  if (low) for (const { x, z, flower } of pads) pad(frame.frame([x, 0.06, z]), flower);
  else living(build, spot, pads);
}

/** The pads with flowers, and those without, as one draw each. */
function floatingPads(pads: readonly Pad[], flower: boolean): { mesh: InstancedMesh; bob(t: number): void } {
  const shape = sharedShape(`lotus pad ${flower}`, () => shapeOf((pieces) => pad(pieces, flower)));
  const own = pads.filter((entry) => entry.flower === flower).map((entry) => ({ ...entry, phase: 6 * Math.random() }));
  const mesh = new InstancedMesh(shape, plainMaterial, own.length);
  const bob = (t: number): void => {
    for (const [i, { x, z, phase }] of own.entries()) {
      place.makeRotationY(0.15 * Math.sin(0.2 * t + phase));
      mesh.setMatrixAt(i, place.setPosition(x, 0.06 + 0.015 * Math.sin(0.8 * t + phase), z));
    }
    mesh.instanceMatrix.needsUpdate = true;
  };
  bob(0);
  mesh.computeBoundingSphere();
  return { mesh, bob };
}

function ripple(i: number) {
  const material = new MeshBasicMaterial({ transparent: true, opacity: 0, side: DoubleSide, depthWrite: false });
  const mesh = tag(new Mesh(rippleShape(), material), { noPick: true });
  const wander = () => mesh.position.set(2.4 * Math.random() - 1.2, 0.05, 2.4 * Math.random() - 1.2);
  wander();
  let last = 0;
  const spread = (t: number): void => {
    const q = (0.18 * t + i / 3) % 1;
    mesh.scale.setScalar(1 + 5 * q);
    material.opacity = 0.2 * (1 - q);
    // A new circle has begun since the last frame.
    if (q < last) wander();
    last = q;
  };
  return { mesh, spread };
}

const koiShape = () =>
  sharedShape('koi', () => shapeOf((pieces) => pieces.place(sphere(8, 6), 0xe8742a, [0, 0, 0], [0.12, 0.06, 0.32])));

function living(build: ChunkBuild, [px, pz]: [number, number], pads: readonly Pad[]): void {
  const floating = [true, false].map((flower) => floatingPads(pads, flower));
  const ripples = [0, 1, 2].map(ripple);
  const koi = new Mesh(koiShape(), plainMaterial);
  const pond = tag(new Group(), { dyn: true });
  pond.position.set(px, 0, pz);
  pond.add(koi, ...[...floating, ...ripples].map(({ mesh }) => mesh));
  build.group.add(pond);
  build.anim.push((t) => {
    for (const { spread } of ripples) spread(t);
    for (const { bob } of floating) bob(t);
    const c = (t % 40) / 40;
    koi.visible = c < 0.45;
    const a = (2 * Math.PI * c) / 0.45;
    koi.position.set(1.5 * Math.cos(a), 0.02 + 0.01 * Math.sin(2 * t), 1.5 * Math.sin(a));
    koi.rotation.y = -a;
  });
}
