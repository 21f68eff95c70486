/**
 * What moves and drifts in rooms: swinging lamps, cloth, tools at work, smoke, dust, sparks and water. Every pose
 * follows from the scene's seconds alone, so that a still picture is whole, too. Each costs one draw call, however many
 * things move in it; on the low tier they stand still, without smoke and dust.
 */

import { type BufferAttribute, type Group, Mesh, MeshPhongMaterial, Object3D, PlaneGeometry } from 'three';
import { createGlimmer } from '../../../art/kit/glimmer.ts';
import { glow } from '../../../art/kit/glow.ts';
import { GOLD, glass, HALL, Place, polish } from '../../../art/kit/place.ts';
import { InstancePool } from '../../../core/instances.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { lantern } from './fire.ts';
import type { Clerk, RoomKit } from './kit.ts';

const TURN = 2 * Math.PI;
const share = (value: number) => value - Math.floor(value);

interface SwayOptions {
  amp?: number;
  speed?: number;
  phase?: number;
  axis?: 'x' | 'y' | 'z';
}

/** Curtains, nets, keys and hammocks: an object that swings about its origin. Build it with `Place.moving`. */
export function sway(kit: RoomKit, object: Object3D, options: SwayOptions = {}): void {
  const { amp = 0.06, speed = 1.1, phase = 0, axis = 'x' } = options;
  const rest = object.rotation[axis];
  kit.anim((t) => {
    object.rotation[axis] = rest + amp * Math.sin(speed * t + phase);
  });
}

/** Nods forward and rests, like somebody who writes or hammers: for a clerk's `body`, or the arm of a tool. */
export function work(kit: RoomKit, object: Object3D, speed = 4, amp = 0.18, phase = 0): void {
  const rest = object.rotation.x;
  kit.anim((t) => {
    object.rotation.x = rest + amp * Math.max(0, Math.sin(speed * t + phase));
  });
}

/** Turns for ever, `speed` radians a second: wheels, fans and the sun on a board. */
export function spin(kit: RoomKit, object: Object3D, speed: number, axis: 'x' | 'y' | 'z' = 'z'): void {
  kit.anim((t) => {
    object.rotation[axis] = (speed * t) % TURN;
  });
}

/** Puts something into a clerk's hands; the result can move by itself, too. */
export function hold({ place, body }: Clerk, p: Vec3, build: (part: Place) => void, r?: Vec3): Group {
  const thing = place.moving(p, build, r, true);
  body.add(thing);
  return thing;
}

/**
 * Things of one shape that each move by themselves: hanging keys, fish, seedlings. There is one for each colour, which
 * tints what `build` placed; `pose` puts the i-th into the frame of `place`, from a fresh start each time.
 */
export function many(
  kit: RoomKit,
  place: Place,
  colours: readonly number[],
  build: (part: Place) => void,
  pose: (thing: Object3D, i: number, t: number) => void,
): void {
  const { geometry, material } = Place.shapeOf(build);
  const pool = new InstancePool(geometry, material, { capacity: colours.length, tinted: true });
  place.pieces.attach(pool.mesh);
  const thing = new Object3D();
  kit.anim((t) => {
    pool.begin();
    colours.forEach((colour, i) => {
      thing.position.set(0, 0, 0);
      thing.rotation.set(0, 0, 0);
      thing.scale.set(1, 1, 1);
      pose(thing, i, t);
      thing.updateMatrix();
      pool.push(thing.matrix, colour);
    });
    pool.end();
  });
}

interface SwingLanternOptions {
  colour?: number;
  /** From the ceiling to the top of the lamp. */
  cord?: number;
  phase?: number;
}

/** A lantern that swings from a point of the ceiling, and warms what hangs around it. */
export function swingLantern(kit: RoomKit, [x, y, z]: Vec3, options: SwingLanternOptions = {}): void {
  const { colour, cord = 0.9, phase = 0 } = options;
  const drop = cord + 0.16;
  kit.glow([x, y - drop, z], 0.6, 2);
  kit.cover((room) => {
    const lamp = room.moving([x, y, z], (part) => lantern(part, [0, -drop, 0], colour, drop), [0, 0, 0], true);
    kit.anim((t) => {
      lamp.rotation.set(0.05 * Math.sin(0.9 * t + 1.7 * phase), 0, 0.09 * Math.sin(1.3 * t + phase));
    });
  });
}

/** Brass oil lamps that stand on these points; their flames flicker each by itself. */
export function oilLamps(kit: RoomKit, place: Place, spots: readonly Vec3[]): void {
  const brass = polish(HALL.brass);
  for (const spot of spots) {
    const lamp = place.at(spot);
    lamp.cyl([0, 0.02, 0], [0.17, 0.04, 0.17], brass);
    lamp.sph([0, 0.07, 0], [0.16, 0.1, 0.16], brass);
    lamp.cyl([0, 0.12, 0], [0.08, 0.03, 0.08], brass);
    if (!kit.low) lamp.cyl([0, 0.21, 0], [0.12, 0.17, 0.12], glass(0xfff0c8, 0.3));
    lamp.cyl([0, 0.31, 0], [0.1, 0.025, 0.1], brass);
    lamp.sph([0, 0.335, 0], [0.035, 0.035, 0.035], GOLD);
  }
  many(
    kit,
    place,
    spots.map(() => 0xffffff),
    (part) => {
      part.sph([0, 0.3, 0], [0.42, 0.6, 0.42], glow(0xffb040, 1.6));
      part.cone([0, 0.66, 0], [0.34, 0.7, 0.34], glow(0xffd070, 1.6));
    },
    (flame, i, t) => {
      const [x, y, z] = spots[i]!;
      const phase = 2.4 * i;
      flame.position.set(x, y + 0.13, z);
      flame.scale.set(0.12, 0.12 * (0.85 + 0.25 * Math.sin(13 * t + phase) + 0.1 * Math.sin(31 * t + phase)), 0.12);
    },
  );
}

/** A ceiling fan; it hangs half a metre below `p`. */
export function fan(kit: RoomKit, [x, y, z]: Vec3, radius = 0.9): void {
  kit.cover((room) => {
    room.cyl([x, y - 0.22, z], [0.05, 0.44, 0.05], HALL.ink);
    const blades = room.moving(
      [x, y - 0.5, z],
      (part) => {
        part.cyl([0, 0, 0], [0.24, 0.12, 0.24], HALL.teakDark);
        part.cyl([0, -0.07, 0], [0.12, 0.04, 0.12], HALL.gold);
        for (let i = 0; i < 4; i++) {
          const blade = part.at([0, 0, 0], [0, (TURN * i) / 4, 0]);
          blade.box([0.16, 0, 0], [0.2, 0.03, 0.06], HALL.gold);
          blade.box([0.55 * radius, 0.01, 0], [0.9 * radius, 0.02, 0.2], HALL.teak, [0.16, 0, 0]);
        }
      },
      undefined,
      true,
    );
    spin(kit, blades, 2.2, 'y');
  });
}

interface SmokeOptions {
  count?: number;
  /** How far it drifts aside, and how high it rises. */
  spread?: number;
  rise?: number;
  colour?: number;
  /** The width of a puff at its end. */
  size?: number;
  /** Whether it rises now. */
  when?(): boolean;
}

/** Steam over a pot, smoke of a pipe, mist from a cave. It follows when `at` changes. */
export function smoke(kit: RoomKit, at: Vec3, options: SmokeOptions = {}): void {
  if (kit.low) return;
  const { count = 8, spread = 0.2, rise = 1.8, colour = 0xd8d0c4, size = 0.3 + 0.25 * rise, when } = options;
  const air = createGlimmer({ smoke: true });
  kit.room.pieces.attach(air.mesh);
  kit.anim((t) => {
    const [x, y, z] = at;
    air.begin();
    for (let i = 0; i < count && when?.() !== false; i++) {
      const q = share(0.32 * t + i / count);
      const [aside, ahead] = [Math.sin(5 * q + i) * (0.4 + q), 0.5 * q * Math.cos(4 * q + 2 * i)];
      const width = size * (0.35 + 0.65 * q);
      const opacity = 0.5 * Math.min(1, 5 * q) * (1 - q);
      air.spot([x + spread * aside, y + q * rise, z + spread * ahead], width, width, colour, opacity);
    }
    air.end();
  });
}

/** Dust in the light of a room, or what flies about at work: `size` is its box around `p`. */
export function motes(kit: RoomKit, [x, y, z]: Vec3, size: Vec3, count = 24, colour = 0xffe8b0): void {
  if (kit.low) return;
  const air = createGlimmer();
  kit.room.pieces.attach(air.mesh);
  kit.anim((t) => {
    air.begin();
    for (let i = 0; i < count; i++) {
      const seed = 7.31 * (i + 1);
      const q = share(0.05 * t + seed);
      const spot: Vec3 = [
        x + 0.5 * size[0] * Math.sin(7 * seed + 0.2 * t),
        y + size[1] * (q - 0.5),
        z + 0.5 * size[2] * Math.cos(3 * seed + 0.15 * t),
      ];
      air.spot(spot, 0.05, 0.05, colour, 0.7 * Math.sin(Math.PI * q));
    }
    air.end();
  });
}

/** Sparks off a grindstone or an anvil, in the frame of `place`: `path` tells where one is at the share `q` of its life. */
export function sparks(
  kit: RoomKit,
  place: Place,
  count: number,
  path: (q: number, i: number) => Vec3,
  /** Whether they fly at a time. */
  flies: (t: number) => boolean = () => true,
): void {
  const n = kit.low ? Math.min(3, count) : count;
  many(
    kit,
    place,
    Array.from({ length: n }, () => 0xffffff),
    (part) => void part.box([0, 0, 0], [1, 0.5, 0.5], glow(0xffc060, 1.9)),
    (spark, i, t) => {
      const q = share(1.7 * t + i / n);
      spark.position.set(...path(q, i));
      spark.rotation.set(0, i, 0.8 - 2 * q);
      spark.scale.setScalar(flies(t) ? 0.05 * (1 - 0.6 * q) : 0);
    },
  );
}

interface WaterOptions {
  colour?: number;
  /** Across the width. */
  segments?: number;
  amp?: number;
  opacity?: number;
}

/** A surface with small waves around `p`; the result is its height at a point of the room and a time. */
export function water(kit: RoomKit, [cx, cy, cz]: Vec3, [w, d]: readonly [number, number], options: WaterOptions = {}) {
  const { colour = 0x3f7f94, segments = 20, amp = 0.05, opacity = 0.88 } = options;
  const wave = (x: number, z: number, t: number) =>
    amp * (Math.sin(1.7 * x + 1.6 * t) + 0.6 * Math.cos(2.3 * z + 1.2 * t));
  const rows = Math.max(4, Math.round((segments * d) / w));
  const shape = new PlaneGeometry(w, d, segments, rows).rotateX(-Math.PI / 2);
  const places = shape.getAttribute('position') as BufferAttribute;
  const look = { color: colour, specular: 0x9ab4b8, shininess: 60, flatShading: true };
  const clear = kit.low ? {} : { transparent: true, opacity, depthWrite: false };
  const mesh = new Mesh(shape, new MeshPhongMaterial({ ...look, ...clear }));
  mesh.position.set(cx, cy, cz);
  kit.room.pieces.attach(mesh);
  kit.anim((t) => {
    for (let i = 0; i < places.count; i++) places.setY(i, wave(places.getX(i), places.getZ(i), t));
    places.needsUpdate = true;
  });
  return (x: number, z: number, t: number) => cy + wave(x - cx, z - cz, t);
}
