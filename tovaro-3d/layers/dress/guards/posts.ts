/** Who stands guard: halberdiers on both sides of a gate, archers on gatehouses and towers. */

import { type Axis, type Centre, type GateOpening, outward, type TileAt } from '../../../art/buildings/walls/layout.ts';
import { CORNER_TOP, GATE_HALF_DEPTH, PIER_TILES, PIER_TOP, TOWER_TOP } from '../../../art/buildings/walls/sizes.ts';
import { PET_FUR } from '../../../art/env/life/blob-pet.ts';
import { approach, type Spot } from '../../../core/motion.ts';
import { hash1 } from '../../../core/random.ts';
import { BLOCKED } from '../../../model/tiles.ts';
import type { DressFrame } from '../api.ts';
import type { Figure } from '../figures/crowd.ts';
import { makeWay } from '../workers.ts';

/** One who stands guard, and what it does at the moment. */
export interface Post extends Spot {
  y: number;
  yaw: number;
  /** Halberdiers stand on the ground and bow to the player's pet. */
  outfit: 'spear' | 'archer';
  size: number;
  fur: number;
  phase: number;
  /** How far it looks aside, where it is turning to, and when it chooses anew. */
  look: number;
  lookTo: number;
  lookAt: number;
  /** Seconds left of its bow, and until it may bow again. */
  bow: number;
  rest: number;
  /** How much of it is there, as with all who stand still. */
  here: number;
}

/** How far archers stand from the middle of the wall: between the pavilion and the battlements. */
const CORNER_EDGE = 1.25;
const TOWER_EDGE = 1;

/** The turn of those who look along the wall's own axis, or across it. */
export const yawAlong = (axis: Axis, way: number) => (axis === 'x' ? (way * Math.PI) / 2 : way > 0 ? 0 : Math.PI);
const yawAcross = (axis: Axis, way: number) => yawAlong(axis === 'x' ? 'z' : 'x', way);

function post(outfit: Post['outfit'], { x, z }: Spot, y: number, yaw: number, size: number, key: number): Post {
  const luck = hash1(Math.floor(3 * x), Math.floor(3 * z), key);
  return {
    outfit,
    x,
    y,
    z,
    yaw,
    size,
    fur: PET_FUR[Math.floor(PET_FUR.length * luck)]!,
    phase: 50 * luck,
    look: 0,
    lookTo: 0,
    lookAt: 4 * luck,
    bow: 0,
    rest: 0,
    here: 1,
  };
}

/** Two archers watch from a corner, one along each side; the low tier has one. */
export function cornerPosts(x: number, y: number, centre: Centre, low: boolean): Post[] {
  const [cx, cz] = [x + 0.5, y + 0.5];
  const [ox, oz] = [outward(cx, centre.x), outward(cz, centre.z)];
  const one = (u: number, v: number, yaw: number, key: number) =>
    post('archer', { x: cx + u * ox, z: cz + v * oz }, CORNER_TOP, yaw, 1.25, key);
  const east = one(CORNER_EDGE, 0.55, yawAlong('x', ox), 21);
  return low ? [east] : [east, one(0.55, CORNER_EDGE, yawAlong('z', oz), 22)];
}

export function towerPost(x: number, y: number, axis: Axis, out: number): Post {
  const [u, v] = axis === 'x' ? [0, TOWER_EDGE * out] : [TOWER_EDGE * out, 0];
  return post('archer', { x: x + 0.5 + u, z: y + 0.5 + v }, TOWER_TOP, yawAcross(axis, out), 1.25, 23);
}

/** What stands at a gate, and where its braziers burn. */
export function gatePosts(
  { axis, a, b, cx, cz }: GateOpening,
  centre: Centre,
  tileAt: TileAt,
  low: boolean,
): { posts: Post[]; braziers: Spot[] } {
  const out = axis === 'x' ? outward(cz, centre.z) : outward(cx, centre.x);
  const half = (b - a + 1) / 2;
  const at = (u: number, v: number): Spot =>
    axis === 'x' ? { x: cx + u, z: cz + v * out } : { x: cx + v * out, z: cz + u };
  const free = ({ x, z }: Spot) => !` ${BLOCKED}`.includes(tileAt(Math.floor(x), Math.floor(z)));
  const ends = [-1, 1];
  const posts = (low ? [1] : [1, -1]).flatMap((side) =>
    ends
      .map((end) => at(end * (half + 0.52), side * (GATE_HALF_DEPTH + 0.55)))
      .filter(free)
      .map((spot) => post('spear', spot, 0, yawAcross(axis, side * out), 1.6, 0)),
  );
  for (const end of ends) {
    const spot = at(end * (half + PIER_TILES - 0.275), 0.3);
    posts.push(post('archer', spot, PIER_TOP, yawAcross(axis, out), 1.1, 9 + end));
  }
  const braziers = low ? [] : ends.map((end) => at(end * (half + 1.55), GATE_HALF_DEPTH + 0.85)).filter(free);
  return { posts, braziers };
}

const BOW = 1.6;
/** A pet this near is greeted, a while after the last one. */
const GREETS = 2.6;
const BOW_EVERY = 9;

const figure: Figure = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0, size: 1, fur: 0, step: 0, walking: 0, seed: 0 };

/** Lets a guard look around, shift its weight and greet. */
export function standGuard(one: Post, { t, dt, me, pets, crowd }: DressFrame): void {
  if (!crowd.sees(one)) {
    one.here = -1;
    return;
  }
  const { x, y, z, yaw, outfit, size, fur, phase } = one;
  const second = Math.floor(t);
  let shown = size;
  if (t > one.lookAt) {
    one.lookAt = t + 2.5 + 4 * hash1(second, Math.floor(phase), 3);
    const luck = hash1(Math.floor(7 * t), Math.floor(3 * phase), 4);
    one.lookTo = luck < 0.4 ? 0 : luck < 0.7 ? 0.55 : -0.55;
  }
  one.look += (one.lookTo - one.look) * approach(2.5, dt);
  one.rest -= dt;
  one.bow = Math.max(0, one.bow - dt);
  if (outfit === 'spear') {
    if (me && one.rest <= 0 && Math.hypot(me.x - x, me.z - z) < GREETS) {
      one.rest = BOW_EVERY;
      if (hash1(second, Math.floor(phase), 6) < 0.6) one.bow = BOW;
    }
    shown *= makeWay(one, pets, dt);
    if (shown === 0) return;
  }
  const bent = Math.sin(Math.PI * (1 - one.bow / BOW));
  const sway = Math.sin(0.8 * t + phase);
  figure.x = x + 0.025 * sway * Math.cos(yaw);
  figure.y = y;
  figure.z = z - 0.025 * sway * Math.sin(yaw);
  figure.yaw = yaw + one.look * (1 - bent);
  figure.pitch = 0.45 * bent;
  figure.roll = 0.04 * sway;
  figure.size = shown;
  figure.fur = fur;
  figure.seed = phase;
  crowd.push(outfit, figure);
}
