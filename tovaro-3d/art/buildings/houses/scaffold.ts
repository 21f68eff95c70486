/** The building site that stands on a plot while its house is built or raised. */

import { Group } from 'three';
import { Pieces } from '../../../core/pieces.ts';
import { tag } from '../../../model/chunk-site.ts';
import { box, C, cone, cyl, sph } from '../../kit/prims.ts';
import type { ModelSite } from '../../kit/site.ts';
import type { BuildingSite } from './levels.ts';

/** The depth of the site's middle. */
const MIDDLE = -0.35;
const LYING = Math.PI / 2;

/** A pet with a bamboo hat that hammers; `phase` keeps two of them out of step. */
function worker({ pieces, anim }: ModelSite, x: number, z: number, phase: number): void {
  const body = new Pieces();
  sph(body, [0, 0.28, 0], [0.48, 0.42, 0.45], 0xd9b38c);
  cone(body, [0, 0.58, 0], [0.5, 0.18, 0.5], C.bamboo);
  for (const side of [-0.08, 0.08]) sph(body, [side, 0.32, -0.21], [0.04, 0.04, 0.03], C.ink);
  const hammer = new Pieces();
  cyl(hammer, [0, 0.18, 0], [0.04, 0.36, 0.04], C.teakLight);
  box(hammer, [0, 0.38, 0.06], [0.1, 0.1, 0.18], 0x4a4a4e);
  const arm = hammer.build();
  arm.position.set(0.22, 0.32, 0);
  const hopper = body.build().add(arm);
  const place = tag(new Group(), { dyn: true }).add(hopper);
  place.position.set(x, 0, z);
  place.rotation.y = Math.PI;
  pieces.attach(place);
  anim.push((t) => {
    const k = (1.8 * t + phase) % 1;
    arm.rotation.x = k < 0.7 ? (-1.2 * k) / 0.7 : -1.2 + (1.32 * (k - 0.7)) / 0.3;
    hopper.position.y = k > 0.95 ? 0.02 : 0;
  });
}

function frame(p: Pieces, w: number, d: number, h: number, wall: number): void {
  box(p, [0, 0.06, MIDDLE], [w, 0.12, d], C.stoneDark);
  const lines = [MIDDLE - d / 2 + 0.15, MIDDLE + d / 2 - 0.15];
  for (const x of [-w / 2 + 0.15, w / 2 - 0.15])
    for (const z of lines) box(p, [x, 0.35 * h, z], [0.12, 0.7 * h, 0.12], C.teak);
  for (const z of lines) box(p, [0, 0.7 * h, z], [w - 0.2, 0.1, 0.1], C.teak);
  box(p, [0, 0.45, MIDDLE - d / 2 + 0.12], [w - 0.3, 0.7, 0.08], wall);
}

function bamboo(p: Pieces, w: number, d: number, h: number): void {
  const x = w / 2 + 0.25;
  const [back, front] = [MIDDLE - d / 2 - 0.25, MIDDLE + d / 2 + 0.25];
  for (const px of [-x, 0, x])
    for (const z of [back, front]) cyl(p, [px, h / 2 + 0.2, z], [0.06, h + 0.4, 0.06], C.bamboo);
  for (const y of [0.7, 0.75 * h]) {
    for (const z of [back, front]) cyl(p, [0, y, z], [0.05, 2 * x, 0.05], C.bamboo, [0, 0, LYING]);
    for (const side of [-x, x]) cyl(p, [side, y, MIDDLE], [0.05, front - back, 0.05], C.bamboo, [LYING, 0, 0]);
    box(p, [0, y + 0.04, front], [2 * x, 0.04, 0.3], C.wood);
  }
  cyl(p, [-x / 2, 0.5 * h, front], [0.04, Math.hypot(x, 0.6 * h), 0.04], C.bamboo, [0, 0, 0.9]);
}

function supplies(p: Pieces): void {
  for (let i = 0; i < 9; i++)
    box(p, [-1.3 + 0.2 * (i % 3), 0.06 + 0.1 * Math.floor(i / 3), 1.45], [0.18, 0.09, 0.36], C.brick);
  for (let i = 0; i < 4; i++)
    cyl(p, [1, i < 3 ? 0.08 : 0.22, 1.35 + 0.16 * (i % 3)], [0.14, 1.1, 0.14], 0x8a5a32, [0, 0, LYING]);
}

export function scaffold(site: ModelSite, { w, d, h, wall }: BuildingSite): void {
  frame(site.pieces, w, d, h, wall);
  bamboo(site.pieces, w, d, h);
  supplies(site.pieces);
  worker(site, -0.5, MIDDLE + d / 2 + 0.55, 0);
  worker(site, 0.9, MIDDLE + d / 2 + 0.5, 1.7);
}
