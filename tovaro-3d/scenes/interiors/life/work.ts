/** The own pet at its work in a room: a second pet takes the place of the one at the door. */

import { Group } from 'three';
import type { PetParts } from '../../../art/pets/types.ts';
import type { Outside } from '../../../core/outside.ts';
import { scaleToHeight } from '../../stage/actor.ts';
import type { RoomContext } from '../context.ts';
import { isWork, workSpot } from './work-spot.ts';

export interface Worker {
  group: Group;
  parts: PetParts;
}

const HEIGHT = 0.85;
const BEAT_MS = 250;

/** The pet that works now. */
export const atWork = ({ activity, worker }: RoomContext): Worker | null => (activity ? worker : null);

function hire({ stage, actor, opts }: RoomContext): Worker {
  const parts = actor.kit.buildLook(opts.petLook, opts.petColorName ?? undefined);
  scaleToHeight(parts.root, HEIGHT);
  const group = new Group().add(parts.root);
  stage.scene.add(group);
  return { group, parts };
}

export function setActivity(ctx: RoomContext, wanted: string): void {
  const { actor, built, size } = ctx;
  const activity = isWork(wanted) ? wanted : '';
  if (activity === ctx.activity) return;
  ctx.activity = activity;
  if (activity) {
    const { group, parts } = (ctx.worker ??= hire(ctx));
    const { x, z, yaw, prop } = workSpot(activity, built.props, size);
    ctx.prop = prop;
    group.position.set(x, 0, z);
    group.rotation.y = yaw;
    actor.kit.dress(parts, activity);
  }
  if (ctx.worker) ctx.worker.group.visible = activity !== '';
  actor.group.visible = activity === '';
}

/** Lets the strokes of its tools be heard, but not every one. */
export function soundWork({ actor, opts }: RoomContext): void {
  let beatAt = 0;
  actor.kit.hooks.beat = (_, kind) => {
    const now = performance.now();
    if (kind === 'step' || now - beatAt < BEAT_MS) return;
    beatAt = now;
    opts.onSound?.(kind, 0.7);
  };
}

/** For diagnostics. */
export const tellWork = ({ activity, prop, built }: RoomContext): Outside => ({
  activity,
  prop,
  props: built.props.map(({ id, functions }) => `${id}:${functions.join('/')}`),
});
