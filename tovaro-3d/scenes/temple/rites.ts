/** What happens at the altar when the player asks for it. Each rite is reported when its time is up. */

import { MeshStandardMaterial, type Object3D } from 'three';
import { Place } from '../../art/kit/place.ts';
import { lookup } from '../../core/outside.ts';
import { Pieces } from '../../core/pieces.ts';
import { cylinder, sphere } from '../../core/shapes.ts';
import type { Actor } from '../stage/actor.ts';
import type { Air } from './air.ts';

/** Seconds until a rite is reported. */
const DONE: Readonly<Record<string, number>> = {
  wai: 4.8,
  fortune: 3.1,
  gold_leaf: 1.6,
  flower: 1.4,
  incense: 3,
  candle: 1.5,
};
/**
 * An action that has no entry in DONE is still reported, after this time, so the host gets its
 * answer for any name.
 */
const UNKNOWN_S = 1.5;

export interface Rites {
  readonly objects: readonly Object3D[];
  play(action: string, report: () => void): void;
  /** Whether a flower has been offered since the last layout: the newest one then falls into place. */
  takeFlower(): boolean;
  update(dt: number): void;
}

export function createRites(pet: Actor, air: Air): Rites {
  // Seconds since each movement began. A negative value means at rest, and update then skips it;
  // the movements run independently, so several can play at once.
  const clocks = { bow: -1, shake: -1, flash: -1, drop: -1 };
  let flower = false;

  // The statuette's parts share this one material, so flash lights them all by changing it alone.
  const metal = new MeshStandardMaterial({ color: 0xe0b55a, metalness: 0.85, roughness: 0.3, emissive: 0x4a3008 });
  metal.emissiveIntensity = 0.2;
  const small = new Place(new Pieces().in(metal));
  const gold = { material: metal, tint: 0xffffff };
  small.add(sphere(14, 10), [0, 0.12, 0], [0.22, 0.26, 0.18], gold);
  small.add(sphere(14, 10), [0, 0.05, 0.03], [0.34, 0.1, 0.24], gold);
  small.add(sphere(12, 9), [0, 0.3, 0], [0.12, 0.13, 0.12], gold);
  small.add(cylinder(8, 0), [0, 0.39, 0], [0.05, 0.1, 0.05], gold);
  small.add(cylinder(16), [0, 0.01, 0], [0.36, 0.03, 0.28], gold);
  const statuette = small.pieces.build();
  statuette.position.set(1.2, 0.95, -1.75);

  const holder = new Place();
  holder.add(cylinder(14, 1.12), [0, 0, 0], [0.16, 0.38, 0.16], 0x7a3a1a);
  for (const y of [-0.12, 0.12]) holder.add(cylinder(14), [0, y, 0], [0.178, 0.03, 0.178], 0xd8a83a);
  for (let i = 0; i < 7; i++) {
    // Steps of 2.4 radians, about 137.5 degrees, spread the seven sticks round the tube without
    // any two lining up.
    const a = i * 2.4;
    const p = [0.04 * Math.cos(a), 0.16, 0.04 * Math.sin(a)] as const;
    holder.add(cylinder(5), p, [0.016, 0.5, 0.016], 0xd8b070, [0.05 * Math.sin(a), 0, -0.1 * Math.cos(a)]);
  }
  const tube = holder.pieces.build();
  tube.position.set(-1.2, 1.14, -1.55);

  const one = new Place();
  one.add(cylinder(6), [0, 0, 0], [0.02, 0.5, 0.02], 0xe0b870);
  const stick = one.pieces.build();
  stick.visible = false;

  // Three bows of 1.6 seconds make the 4.8 that DONE gives 'wai'. Each follows half a sine: at 2.4
  // seconds the beat is 1.5, so the second bow is at its deepest, 0.45 radians. The call that
  // finds three beats over puts body and arms upright before the clock rests.
  function bow(clock: number): void {
    const beat = clock / 1.6;
    const count = Math.floor(beat);
    const on = count < 3;
    pet.inner.rotation.x = on ? 0.45 * Math.sin((beat - count) * Math.PI) : 0;
    for (const arm of [pet.parts.armL, pet.parts.armR]) if (arm) arm.rotation.x = on ? -1.25 : 0;
    if (!on) clocks.bow = -1;
  }

  // The swing shrinks evenly to nothing over 2.2 seconds, so the tube stops without a jerk. Only
  // then does the stick appear and its fall begin.
  function shake(clock: number): void {
    const on = clock < 2.2;
    tube.rotation.z = on ? 0.12 * Math.sin(18 * clock) * (1 - clock / 2.2) : 0;
    tube.rotation.x = on ? 0.05 * Math.sin(18 * clock + 1) * (1 - clock / 2.2) : 0;
    if (on) return;
    clocks.shake = -1;
    clocks.drop = 0;
    stick.visible = true;
  }

  // Falls for 0.9 seconds, which ends 3.1 seconds after the start of 'fortune', just when that
  // rite is reported. The stick then lies still until its clock reaches 8.
  function drop(clock: number): void {
    const q = Math.min(1, clock / 0.9);
    stick.position.set(-1.2 + 0.35 * q, 1.5 - 0.52 * q, -1.5 + 0.2 * q);
    stick.rotation.z = 1.45 * q;
    if (clock < 8) return;
    stick.visible = false;
    clocks.drop = -1;
  }

  function flash(clock: number): void {
    const on = clock < 1.6;
    metal.emissive.setHex(on ? 0xffd060 : 0x4a3008);
    metal.emissiveIntensity = on ? 1.6 * Math.sin((clock / 1.6) * Math.PI) : 0.35;
    if (!on) clocks.flash = -1;
  }
  const moves = { bow, shake, flash, drop };

  return {
    objects: [statuette, tube, stick],
    play(action, report) {
      // The report hangs on a timer and not on the clocks, so it also comes for 'candle', which
      // moves nothing here.
      setTimeout(report, lookup(DONE, action, UNKNOWN_S) * 1000);
      if (action === 'wai') clocks.bow = 0;
      else if (action === 'gold_leaf') clocks.flash = 0;
      else if (action === 'incense') air.stir();
      else if (action === 'flower') flower = true;
      else if (action === 'fortune') {
        clocks.shake = 0;
        // A stick that still lies there waits for the next one.
        clocks.drop = -1;
      }
    },
    // Reading clears the mark, so several flowers offered between two layouts count as one.
    takeFlower() {
      const offered = flower;
      flower = false;
      return offered;
    },
    update(dt) {
      // The order matters: shake starts the drop clock, and drop, coming later in the same pass,
      // places the stick before it is first drawn.
      for (const name of ['bow', 'shake', 'flash', 'drop'] as const) {
        if (clocks[name] < 0) continue;
        clocks[name] += dt;
        moves[name](clocks[name]);
      }
    },
  };
}
