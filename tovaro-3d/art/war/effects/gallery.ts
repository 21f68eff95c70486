/** Glowing effects one after the other in a loop: `t` stops it, `only=3` shows one of them. */

import { Group } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { Pieces } from '../../../core/pieces.ts';
import { disc } from '../../../core/shapes.ts';
import { type BattleVfx, createVfx, FR, type Point3 } from './glow-particles.ts';

const SHOWS: readonly ((fx: BattleVfx, at: Point3) => void)[] = [
  (fx, at) => fx.burst(at, 24),
  (fx, at) => fx.flash(at, 1.2, { col: 0xffc080, life: 0.5 }),
  (fx, at) => fx.twinkle(at, 1, 0xfff0a0, 0.6),
  (fx, at) => fx.ring(at, 0.9, { col: 0x80c0ff }),
  (fx, at) => fx.disc(at, 0.8, { col: 0xffc040, frame: FR.rune, spin: 1 }),
  (fx, at) => fx.converge(at, 24, 1, { col: 0x80ffc0, life: 0.8 }),
  (fx, at) => fx.rise({ ...at, y: 0 }, 20, { r: 0.6 }),
  (fx, at) => fx.slash(at, 1.4, { col: 0xa0d0ff, life: 0.5, rot: 0.3 }),
  (fx, { x, y, z }) =>
    fx.comet({ x: x - 0.7, y, z }, { x: x + 0.7, y, z }, { col: 0xff80a0, frame: FR.heart, dur: 0.8 }),
  (fx, { x, y, z }) =>
    fx.bolt(
      [
        { x: x - 0.6, y: y + 0.8, z },
        { x: x + 0.3, y, z },
        { x, y: 0, z },
      ],
      { life: 0.8 },
    ),
];
const STEP = 1 / 60;
const AGAIN = 75;

function glow({ quality, num }: ExhibitParams): Exhibit {
  const object = new Group();
  const floor = new Pieces();
  const only = num('only', -1);
  const shows = only < 0 ? SHOWS : [SHOWS[only]!];
  for (const [i] of shows.entries()) floor.place(disc(24, true), 0x2a3440, [2 * i, 0, 0], 1.9);
  object.add(floor.build());
  const fx = createVfx(object, quality);
  let step = 0;
  return {
    object,
    update(t) {
      // The turntable lets everything cast shadows, light included.
      fx.mesh.castShadow = false;
      for (; step < t / STEP; step++) {
        fx.update(step * STEP, STEP);
        if (step % AGAIN === 0) for (const [i, show] of shows.entries()) show(fx, { x: 2 * i, y: 0.8, z: 0 });
      }
    },
  };
}

export const models: GalleryModels = { glow };
