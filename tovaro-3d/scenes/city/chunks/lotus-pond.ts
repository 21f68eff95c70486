/** The pond beside a temple: lotus pads that bob, ripples, and a koi that comes by now and then. */

import { Mesh } from 'three';
import { ripple, shimmer } from '../../../art/buildings/houses/shimmer.ts';
import { stirred, stirrer } from '../../../art/env/stirring.ts';
import { glass } from '../../../art/kit/place.ts';
import { add } from '../../../art/kit/prims.ts';
import type { Point } from '../../../core/motion.ts';
import { isRecord } from '../../../core/outside.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { disc, ring, sharedShape, sphere } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import { rawTile } from '../tiles.ts';
import type { ChunkBuild } from './chunk.ts';

const R = 2.2;
const TAKEN = 'OPWGmsw ';
const WATER = 0x3e7a8a;

/** The first spot beside the temple with nothing on it. */
function findSpot({ city }: ChunkBuild, { x, y, w, h, ...rest }: OfficialBuilding): [number, number] | null {
  const given = isRecord<Point>(rest.door) ? rest.door : null;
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

/** A pad with or without a flower, around its own middle, on the waves. */
const pad = (flower: boolean) =>
  stirred(
    `lotus pad ${flower}`,
    (pieces) => {
      pieces.place(disc(12, true), 0x4f7a3a, [0, 0, 0], 0.64);
      if (!flower) return;
      const tilt = Math.PI / 2 - 0.6;
      for (let j = 0; j < 6; j++) {
        const a = (2 * Math.PI * j) / 6;
        // Each petal leans outwards from the flower's middle.
        const petal = pieces.frame([0.06 * Math.cos(a), 0.04, 0.06 * Math.sin(a)], -a - Math.PI / 2);
        petal.place(sphere(8, 6), 0xf2b8c8, [0, 0, 0], [0.06, 0.16, 0.04], [tilt - Math.PI / 2, 0, 0]);
      }
    },
    () => [0, 0.01],
  );

export function lotusPond(build: ChunkBuild, temple: OfficialBuilding): void {
  const spot = findSpot(build, temple);
  if (!spot) return;
  const low = build.quality === 'low';
  const frame = build.pieces.frame([spot[0], 0, spot[1]]);
  frame.place(ring(0.12 / (2 * R), 40, 6), 0xb8a888, [0, 0.06, 0], 2 * R, [Math.PI / 2, 0, 0]);
  add(frame, disc(40, true), [0, 0.03, 0], [2 * R, 1, 2 * R], low ? WATER : glass(WATER, 0.9));

  const place = stirrer(build);
  for (let i = 0; i < 7; i++) {
    const a = (2 * Math.PI * i) / 7 + 0.3;
    const d = 0.8 + 0.45 * (i % 3);
    place(pad(i % 2 === 0), [spot[0] + Math.cos(a) * d, 0.06, spot[1] + Math.sin(a) * d]);
  }
  if (!low) living(build, spot);
}

const koiShape = () =>
  sharedShape('koi', () => shapeOf((pieces) => pieces.place(sphere(8, 6), 0xe8742a, [0, 0, 0], [0.12, 0.06, 0.32])));

/** Rings on the water, and a koi that comes by now and then. */
function living(build: ChunkBuild, [px, pz]: [number, number]): void {
  for (const i of [0, 1, 2]) {
    const a = 2.1 * i + px;
    const at = [px + 1.1 * Math.cos(a), 0.05, pz + 1.1 * Math.sin(a)] as const;
    shimmer(build, 'ripple', { shape: ripple(), colour: 0xffffff, at, size: 1, start: i / 3 });
  }
  const koi = tag(new Mesh(koiShape(), plainMaterial), { dyn: true });
  build.group.add(koi);
  build.anim.push((t) => {
    const c = (t % 40) / 40;
    // From afar it would be a speck.
    koi.visible = c < 0.45 && Math.hypot(build.ctx.target.x - px, build.ctx.target.z - pz) < 20;
    const a = (2 * Math.PI * c) / 0.45;
    koi.position.set(px + 1.5 * Math.cos(a), 0.02 + 0.01 * Math.sin(2 * t), pz + 1.5 * Math.sin(a));
    koi.rotation.y = -a;
  });
}
