/** The shell of a home: closed on all sides, and open wherever one looks in from. */

import type { Scene, Vector3 } from 'three';
import { GOLD, HALL, Place } from '../../../art/kit/place.ts';
import { shaded } from '../../../art/kit/tones.ts';
import { approach } from '../../../core/motion.ts';
import type { ShellSpec } from '../kit/kit.ts';
import { buildCeiling, buildFloor, buildWall, column, styleOf } from '../kit/shell.ts';
import { createVeil, type Veil } from './veil.ts';

const THICK = 0.15;
const DOOR = { w: 1.3, h: 2.2 } as const;

const SIDES = ['front', 'back', 'left', 'right', 'top'] as const;
export type Side = (typeof SIDES)[number];

/** How much of a side stays when one looks through it: of the front nothing, since one mostly stands there. */
const REST: Record<Side, number> = { front: 0, back: 0.18, left: 0.18, right: 0.18, top: 0 };
/** A camera that stands right in the plane of a wall must not make it come and go. */
const SLACK = 0.12;

interface Walls {
  /** What is hung here fades with its wall. In the room's frame. */
  readonly sides: Readonly<Record<Side, Place>>;
  /** Brings the finished sides into the scene. */
  finish(): void;
  /** Fades what stands between the camera and the room, or its pet in the yard; true while something changes. */
  update(eye: Vector3, dt: number, pet?: Vector3): boolean;
  /** Whether the ceiling is there to be seen. */
  readonly roofed: boolean;
  /** Takes the ceiling away altogether. */
  open(on: boolean): void;
}

function front(place: Place, spec: ShellSpec): void {
  const { W, D, H, wall, col = HALL.red, trim = HALL.gold } = spec;
  const style = styleOf(spec);
  const w = (W - DOOR.w) / 2;
  const inside = place.at([0, 0, D / 2], [0, Math.PI, 0]);
  for (const side of [-1, 1]) {
    buildWall(inside.at([side * (DOOR.w / 2 + w / 2), 0, 0]), w, H, style, []);
    // The frame covers the ends of the walls.
    place.box([side * (DOOR.w / 2 + 0.035), DOOR.h / 2, D / 2], [0.1, DOOR.h, 0.28], trim);
  }
  place.box([0, (DOOR.h + H) / 2, D / 2], [DOOR.w, H - DOOR.h, THICK], wall);
  place.box([0, DOOR.h + 0.035, D / 2], [DOOR.w + 0.2, 0.1, 0.3], trim);
  const z = D / 2 - 0.25;
  // Below the tops of the walls, which one sees from above.
  place.box([0, H - 0.18, z], [W, 0.3, 0.3], col);
  place.box([0, H - 0.32, z], [W, 0.05, 0.32], GOLD);
}

/** What remains on the ground of a wall that has faded, so that one sees where the room ends. */
function sills(room: Place, { W, D, wainscot }: ShellSpec): void {
  const colour = shaded(wainscot, 0.7);
  const [h, t] = [0.1, THICK + 0.06];
  for (const side of [-1, 1]) {
    room.box([(side * W) / 2, h / 2 - 0.02, 0], [t, h, D + 0.03], colour);
    const w = (W - DOOR.w) / 2;
    room.box([side * (DOOR.w / 2 + w / 2), h / 2 - 0.02, D / 2], [w + 0.02, h, t], colour);
  }
  room.box([0, h / 2 - 0.02, -D / 2], [W + 0.03, h, t], colour);
  room.box([0, 0, D / 2], [DOOR.w, 0.03, 0.34], HALL.stoneDark);
}

/** `posts` are those of the back wall. */
export function buildWalls(scene: Scene, room: Place, spec: ShellSpec, posts: readonly number[]): Walls {
  const { W, D, H } = spec;
  const style = styleOf(spec);
  buildFloor(room, W, D, spec.floor);
  sills(room, spec);
  for (const side of [-1, 1]) column(room, side * (W / 2 - 0.25), D / 2 - 0.25, H, 0.28, spec.col ?? HALL.red);

  const sides = Object.fromEntries(SIDES.map((side) => [side, new Place()])) as Record<Side, Place>;
  buildWall(sides.back.at([0, 0, -D / 2]), W, H, style, posts);
  for (const [side, place] of [[-1, sides.left] as const, [1, sides.right] as const]) {
    const clear = [0.035 * D, -0.31 * D].map((z) => side * z);
    buildWall(place.at([(side * W) / 2, 0, 0], [0, (-side * Math.PI) / 2, 0]), D, H, style, clear);
  }
  front(sides.front, spec);
  buildCeiling(sides.top, W, D, H, spec.ceiling, false);

  const veils = new Map<Side, Veil>();
  const opacity = new Map<Side, number>();
  const cut = new Set<Side>();
  let opened = false;

  const beyond = ({ x, y, z }: Vector3): Record<Side, number> => ({
    front: z - D / 2,
    back: -z - D / 2,
    left: -x - W / 2,
    right: x - W / 2,
    top: y - H,
  });

  return {
    sides,
    finish() {
      for (const side of SIDES) {
        const group = sides[side].pieces.build();
        veils.set(side, createVeil(group));
        scene.add(group);
      }
    },
    update(eye, dt, pet = eye) {
      let changing = false;
      const far = beyond(eye);
      far.front = Math.max(far.front, beyond(pet).front);
      for (const [side, veil] of veils) {
        if (far[side] > SLACK) cut.add(side);
        else if (far[side] < 0) cut.delete(side);
        const goal = side === 'top' && opened ? 0 : cut.has(side) ? REST[side] : 1;
        const now = opacity.get(side);
        if (now === goal) continue;
        // The first picture already shows the room open.
        const next = now === undefined ? goal : now + (goal - now) * approach(8, dt);
        const value = Math.abs(next - goal) < 0.005 ? goal : next;
        opacity.set(side, value);
        veil.set(value);
        changing = true;
      }
      return changing;
    },
    get roofed() {
      return (opacity.get('top') ?? 0) > 0.5;
    },
    open(on) {
      opened = on;
    },
  };
}
