/** What the own pet sounds like: its steps on each ground, its tools, a teleport. */

import { Vector3 } from 'three';
import type { BeatKind, PetParts } from '../../../art/pets/types.ts';
import { lookup } from '../../../core/outside.ts';
import type { Sound } from '../../../model/sounds.ts';
import type { CityContext } from '../context.ts';
import { rawTile } from '../tiles.ts';

const STEP: Record<string, Sound> = {
  R: 'step_stone',
  O: 'step_stone',
  W: 'step_stone',
  G: 'step_stone',
  M: 'step_stone',
  m: 'step_stone',
  g: 'step_grass',
  F: 'step_grass',
  f: 'step_dirt',
  P: 'step_dirt',
  c: 'step_sand',
};

/** Work without beats of its own, and how often it sounds. */
const TIMED: Record<string, readonly [sound: Sound, every: number]> = {
  treasure: ['dig', 1800],
  build: ['hammer', 800],
};
const STEP_MS = 320;
/** Where the pet went while nobody looked it has not teleported. */
const PAUSE_MS = 1000;

interface PetSounds {
  /** A beat of any pet's animation; only the own one is heard. */
  beat(parts: PetParts, kind: BeatKind): void;
  update(): void;
}

export function createPetSounds(ctx: CityContext): PetSounds {
  const { cam, opts } = ctx;
  const before = new Vector3(Number.NaN);
  const place = new Vector3();
  let seenAt = 0;
  let stepAt = 0;
  let workAt = 0;

  return {
    beat(parts, kind) {
      const own = ctx.pets.get('__me');
      const now = performance.now();
      if (own?.parts !== parts || ctx.overview || !cam.follow || cam.followMarch || now < ctx.muteUntil) return;
      if (kind !== 'step') {
        opts.onSound?.(kind, 0.75);
        return;
      }
      if (now - stepAt < STEP_MS) return;
      stepAt = now;
      const { x, z } = own.group.position;
      const tile = rawTile(ctx.data.city, Math.floor(x), Math.floor(z));
      const afloat = ctx.layers.sea.offsetOf('__me') !== null;
      opts.onSound?.(afloat ? 'step_wood' : lookup(STEP, tile, 'step_dirt'), 0.45);
    },
    update() {
      const own = ctx.pets.get('__me');
      if (!own) {
        before.x = Number.NaN;
        return;
      }
      const now = performance.now();
      const last = seenAt;
      seenAt = now;
      place.subVectors(own.group.position, own.carried);
      if (before.distanceTo(place) > 8 && now - last < PAUSE_MS) opts.onSound?.('teleport', 1);
      before.copy(place);
      const timed = lookup(TIMED, own.entry.moving ? '' : own.entry.activity, null);
      if (!timed || ctx.overview || now < ctx.muteUntil || now - workAt < timed[1]) return;
      workAt = now;
      opts.onSound?.(timed[0], 0.7);
    },
  };
}
