/** How a pet moves when it answers its player, laid over whatever it is doing. */

import type { Object3D } from 'three';
import { waveHand } from '../../../art/pets/animate/work.ts';
import type { PetParts } from '../../../art/pets/types.ts';

export type Reaction = 'ok' | 'no' | 'done' | 'idea' | 'talk';

/** Seconds. */
export const LASTS: Record<Reaction, number> = { ok: 0.95, no: 1.3, done: 1.7, talk: 2.5, idea: 60 };

const { sin, abs, min, PI } = Math;

/** What a reaction adds to the whole figure. */
interface Move {
  height: number;
  pitch: number;
  yaw: number;
  roll: number;
}

/** `e` is the time since the start, `k` the share of the whole that has passed. */
const MOVES: Record<Reaction, (move: Move, e: number, k: number, parts: PetParts) => void> = {
  ok(move, e) {
    if (e < 0.55) move.pitch = 0.32 * sin((2 * PI * e) / 0.55);
    if (e > 0.5) move.height = 0.35 * sin(PI * min(1, (e - 0.5) / 0.4));
  },
  no(move, e, k, { armL, armR }) {
    move.yaw = 0.42 * sin(14 * e) * (1 - 0.5 * k);
    armL.rotation.set(-0.3, 0, 1.35);
    armR.rotation.set(-0.3, 0, -1.35);
  },
  done(move, e, k) {
    move.yaw = 2 * PI * min(1, e / 0.9);
    move.height = 0.28 * abs(sin(6 * e)) * (1 - k);
  },
  idea(move, e) {
    move.roll = 0.12 * sin(2.6 * e);
  },
  talk(move, e, _, { head }) {
    move.height = 0.05 * abs(sin(9 * e));
    move.pitch = 0.08 * sin(7 * e);
    move.roll = 0.06 * sin(3.3 * e);
    head.rotation.x += 0.12 * sin(11 * e);
  },
};

const move: Move = { height: 0, pitch: 0, yaw: 0, roll: 0 };

/** `waiting`: the mark of an idea stands over the pet; it sways and waves until it is answered. */
export function moveReacting(
  root: Object3D,
  parts: PetParts,
  kind: Reaction | null,
  elapsed: number,
  share: number,
  waiting: boolean,
): void {
  move.height = move.pitch = move.yaw = move.roll = 0;
  const now = performance.now() / 1000;
  if (kind) MOVES[kind](move, elapsed, share, parts);
  else if (waiting) move.roll = 0.1 * sin(2.6 * now);
  if (waiting && kind !== 'no') waveHand(parts, now);
  root.position.y = move.height;
  root.rotation.x = move.pitch;
  root.rotation.y = move.yaw;
  // The animation sets the roll anew in each frame: a sleeping pet goes on lying.
  root.rotation.z += move.roll;
}
