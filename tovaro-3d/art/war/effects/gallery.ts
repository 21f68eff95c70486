/**
 * Effects in a loop: `glow` shows those of light, `blasts` what flies, bursts and smokes. `t` stops it, `only=3` shows
 * one of them.
 */

import { Group } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { Pieces } from '../../../core/pieces.ts';
import { MinStd } from '../../../core/random.ts';
import { disc } from '../../../core/shapes.ts';
import { type BattleFx, createFx } from './battle-fx.ts';
import { type BattleVfx, createVfx, FR, type Point3 } from './glow-particles.ts';

/**
 * The position in this list is the number that `only` takes, and also the place in the row.
 */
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
/**
 * Steps between two rounds: 75 / 60 = 1.25 s. The blasts wait four times as long.
 */
const AGAIN = 75;

function glow({ quality, num }: ExhibitParams): Exhibit {
  const object = new Group();
  const floor = new Pieces();
  const only = num('only', -1);
  // A single show moves to the first place, since places are counted in the shortened list.
  const shows = only < 0 ? SHOWS : [SHOWS[only]!];
  for (const [i] of shows.entries()) floor.place(disc(24, true), 0x2a3440, [2 * i, 0, 0], 1.9);
  object.add(floor.build());
  const fx = createVfx(object, quality);
  let step = 0;
  return {
    object,
    // Catches up from the last step to `t` in equal steps, however far apart the frames are. An
    // earlier `t` than before changes nothing, as `step` only goes up.
    update(t) {
      // The turntable lets everything cast shadows, light included.
      fx.mesh.castShadow = false;
      for (; step < t / STEP; step++) {
        // The shows take no time of their own, and flights start at the pool's clock, so the
        // effects are brought to this step before new ones begin.
        fx.update(step * STEP, STEP);
        if (step % AGAIN === 0) for (const [i, show] of shows.entries()) show(fx, { x: 2 * i, y: 0.8, z: 0 });
      }
    },
  };
}

/** What is shown at a place; `now` tells the time when something lands. */
const BLASTS: readonly ((fx: BattleFx, at: Point3, now: () => number) => void)[] = [
  (fx, at, now) => fx.dust(at, 8, now(), 2),
  (fx, at, now) => fx.smoke(at, 4, now()),
  (fx, at, now) => fx.sparks({ ...at, y: 0.8 }, 12, now()),
  (fx, at, now) => fx.muzzle({ ...at, y: 0.8 }, 0.8, now()),
  (fx, at, now) => fx.explode(at, now()),
  (fx, at, now) => fx.rockHit(at, now()),
  (fx, at, now) => fx.volley({ ...at, z: at.z - 9 }, at, 12, now(), { spread: 0.8 }),
  (fx, at, now) => fx.stone({ ...at, z: at.z - 9 }, at, now(), () => fx.rockHit(at, now())),
  (fx, at, now) => fx.ball({ ...at, z: at.z - 9 }, at, now(), () => fx.explode(at, now())),
];

function blasts({ quality, num }: ExhibitParams): Exhibit {
  const object = new Group();
  const floor = new Pieces();
  const only = num('only', -1);
  // Works as in `glow`: a number from 0 up picks one blast and puts it first.
  const shows = only < 0 ? BLASTS : [BLASTS[only]!];
  for (const [i] of shows.entries()) floor.place(disc(24, true), 0x8a9a5a, [3.6 * i, 0, 0], 3.5);
  object.add(floor.build());
  // A fixed seed throws the same debris each time the exhibit is opened.
  const dice = new MinStd(7);
  const fx = createFx(object, quality, () => dice.unit());
  let step = 0;
  return {
    object,
    update(t) {
      for (; step < t / STEP; step++) {
        // Every 5 s, which leaves time for a stone from 9 units away to land after 1.26 s and
        // burst. The function reads `step` at each call, so a hit gets the time of its landing and
        // not that of the shot.
        if (step % (4 * AGAIN) === 0)
          for (const [i, show] of shows.entries()) show(fx, { x: 3.6 * i, y: 0, z: 0 }, () => step * STEP);
        // Comes after the shows here, as they are given their start: what begins at this step is
        // already part of its picture.
        fx.update(step * STEP);
      }
    },
  };
}

export const models: GalleryModels = { glow, blasts };
