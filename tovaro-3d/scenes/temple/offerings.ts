/** The day's offerings on the altar: incense in its burner, candles in pairs, lotus flowers and garlands. */

import { Group } from 'three';
import { glow } from '../../art/kit/glow.ts';
import { Place } from '../../art/kit/place.ts';
import { disposeTree } from '../../core/dispose.ts';
import { clamp } from '../../core/motion.ts';
import { sameData } from '../../core/outside.ts';
import type { Vec3 } from '../../core/pieces.ts';
import { cylinder, ring, sphere } from '../../core/shapes.ts';
import type { TempleState } from './api.ts';

/** What is laid out at most. */
const MOST = { incense: 9, candles: 6, flowers: 8 };

/** The tip of a candle: where its flame stands, and how large that is. */
interface Flame {
  p: Vec3;
  size: number;
}

export interface Offerings {
  readonly group: Group;
  flames(): readonly Flame[];
  sticks(): number;
  /** Lays the day's counts out; the newest flower may fall into its place. */
  lay(state: TempleState, falling?: boolean): void;
  /** Moves a falling flower. */
  update(dt: number): void;
}

const FALL_S = 1.4;

interface Falling {
  group: Group;
  rest: number;
  clock: number;
}

function incense(place: Place, count: number): void {
  for (let i = 0; i < count; i++) {
    const a = (i / count) * 2 * Math.PI;
    const [x, z] = [0.08 * Math.cos(a), -1.45 + 0.08 * Math.sin(a)];
    place.add(cylinder(6), [x, 1.38, z], [0.016, 0.36, 0.016], 0xa0603a);
    place.add(sphere(6, 5), [x, 1.56, z], [0.026, 0.026, 0.026], glow(0xff3a10, 1.9));
  }
}

function candle(place: Place, x: number, z: number, height: number, size: number): Flame {
  place.add(cylinder(12), [x, 0.95 + height / 2, z], [0.07, height, 0.07], 0xf3ead0);
  place.add(cylinder(6), [x, 0.96 + height, z], [0.008, 0.03, 0.008], 0x3a2a20);
  place.add(cylinder(12), [x, 0.96, z], [0.15, 0.02, 0.15], 0xb08a3a);
  return { p: [x, 0.95 + height + 0.065, z], size };
}

/** Two large ones always burn; the day's own stand between them in pairs. */
function candles(place: Place, count: number): Flame[] {
  const flames = [-1, 1].map((side) => candle(place, 1.6 * side, -1.45, 0.42, 1));
  for (let i = 0; i < count; i++) {
    const x = 0.55 + Math.floor(i / 2) * 0.13;
    flames.push(candle(place, i % 2 ? x : -x, -1.25, 0.22, 0.8));
  }
  return flames;
}

function lotus(place: Place): void {
  const petals = (count: number, spread: number, lean: number, y: number, colour: number) => {
    for (let i = 0; i < count; i++) {
      const a = (i / count) * 2 * Math.PI;
      const petal = place.at([0, y, 0], [0, a, 0]).at([0, 0, spread], [lean, 0, 0]);
      petal.add(sphere(10, 8), [0, 0.05, 0], [0.072, 0.168, 0.03], colour);
    }
  };
  petals(8, 0.05, 0.75, 0.015, 0xf2b8c8);
  petals(5, 0.028, 0.3, 0.03, 0xf8ccd8);
  place.add(sphere(10, 8), [0, 0.075, 0], [0.06, 0.05, 0.06], 0xe8c050);
}

function garland(place: Place): void {
  place.add(ring(0.12, 20, 8), [0, 0.03, 0], [0.2, 0.2, 0.2], 0xf5f0e0, [Math.PI / 2, 0, 0]);
  for (let i = 0; i < 6; i++) {
    const a = (i / 6) * 2 * Math.PI;
    place.add(sphere(8, 6), [0.1 * Math.cos(a), 0.04, 0.1 * Math.sin(a)], [0.05, 0.05, 0.05], 0xe8a83a);
  }
  place.add(sphere(8, 6), [0, 0.03, 0.13], [0.05, 0.05, 0.07], 0xc03a30);
}

/** Lotus on the left, garland on the right, two pairs to a row. */
function flowerSpot(i: number): Vec3 {
  const pair = Math.floor(i / 2);
  const x = 0.42 + (pair % 2) * 0.18;
  return [i % 2 ? x : -x, 0.96, -1.95 + Math.floor(pair / 2) * 0.2];
}

/** The last one may be on its way down. */
function flowers(place: Place, count: number, drops: boolean): Falling | null {
  for (let i = 0; i < count; i++) {
    const build = i % 2 ? garland : lotus;
    const spot = flowerSpot(i);
    if (drops && i >= count - 1) return { group: place.moving(spot, build), rest: spot[1], clock: 0 };
    build(place.at(spot));
  }
  return null;
}

export function createOfferings(): Offerings {
  const group = new Group();
  let laid: typeof MOST | null = null;
  let flames: readonly Flame[] = [];
  let falling: Falling | null = null;

  return {
    group,
    flames: () => flames,
    sticks: () => laid?.incense ?? 0,
    lay(state, fall = false) {
      const next = {
        incense: clamp(state.incense, 0, MOST.incense),
        candles: clamp(state.candles, 0, MOST.candles),
        flowers: clamp(state.flowers, 0, MOST.flowers),
      };
      // The host soon tells once more what was just offered: a flower then falls on.
      if (sameData(next, laid)) return;
      for (const old of [...group.children]) disposeTree(old);
      const place = new Place();
      incense(place, next.incense);
      flames = candles(place, next.candles);
      falling = flowers(place, next.flowers, fall && next.flowers > (laid?.flowers ?? 0));
      laid = next;
      group.add(place.pieces.build());
    },
    update(dt) {
      if (!falling) return;
      falling.clock += dt;
      const share = Math.min(1, falling.clock / FALL_S);
      falling.group.position.y = falling.rest + 0.6 * (1 - share) ** 2;
      falling.group.rotation.y = 0.6 * share;
      if (share === 1) falling = null;
    },
  };
}
