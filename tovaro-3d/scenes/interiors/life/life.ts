/** What the own pet does in a room: it stands at the door and looks in, works, rests, or walks about its home. */

import type { Object3D, Vector3 } from 'three';
import type { PetParts } from '../../../art/pets/types.ts';
import { freePicture } from '../../../layers/pets/reactions/keep-inside.ts';
import { speechScale } from '../../../layers/pets/reactor.ts';
import type { StageFrame } from '../../stage/stage.ts';
import type { RoomContext } from '../context.ts';
import { pauseWalk, updateWalk } from './walk.ts';
import { atWork } from './work.ts';

const SPEECH = 0.42;
/** How high letters of speech are on the screen, at least. */
const LETTER_PX = 12;
/** How far a sleeper's eyes are open. */
const ASLEEP = 0.12;

/** The pet that is shown now: the camera turns around it. */
export const shownPet = (ctx: RoomContext): Object3D => atWork(ctx)?.group ?? ctx.actor.group;

/** The pet's answers to its player. What it says can be read from wherever the camera stands. */
function answer({ stage, reactor }: RoomContext, at: Vector3, headY: number, root: Object3D, parts: PetParts): void {
  const { camera, el, scene, insets } = stage;
  const [width, height] = [Math.max(1, el.clientWidth), Math.max(1, el.clientHeight)];
  const pixel = stage.pixelAt(camera.position.distanceTo(at));
  reactor.follow(scene, at, headY, Math.max(SPEECH, speechScale(LETTER_PX * pixel)));
  reactor.apply(root, parts);
  reactor.keepInside(camera, freePicture({ width, height }, insets));
}

export function live(ctx: RoomContext, { t, dt }: StageFrame): void {
  const { stage, home, actor, sleeper, walk } = ctx;
  const { group, inner, parts, kit } = actor;
  const worker = atWork(ctx);
  if (walk) {
    pauseWalk(walk, worker !== null || sleeper.resting || home?.hands.furnishing === true);
    if (updateWalk(walk, dt)) stage.poke();
  }
  if (worker) {
    kit.animate(worker.parts, t, dt, 0);
    answer(ctx, worker.group.position, 0.95, worker.parts.root, worker.parts);
    return;
  }
  const walking = walk?.walking === true;
  kit.animate(parts, t, dt, walking ? 1 : 0);
  group.position.y = stage.low || walking ? 0 : 0.02 * Math.abs(Math.sin(t / 0.9));
  sleeper.update(stage.low ? 1.3 : t);
  if (sleeper.resting) for (const eye of parts.eyes) eye.scale.y = ASLEEP * eye.userData.sy;
  inner.rotation.z = 0;
  answer(ctx, group.position, 1, inner, parts);
}
