/** What moves among the placed pieces, and the common meshes of all that stands still. */

import { disposeTree } from '../../../../core/dispose.ts';
import { approach, turnTowards } from '../../../../core/motion.ts';
import { set } from '../../../../core/set.ts';
import { isShown, type Model, type Models } from './models.ts';

const BOUNCE_S = 0.3;

/**
 * The angle left to turn, compared with a tolerance in radians. A piece within it is joined at the
 * angle it has.
 */
const isTurning = ({ group: { rotation }, heading }: Model) =>
  Math.abs(turnTowards(rotation.y, heading, 1) - rotation.y) > 1e-4;

/** These pieces may move; all others are joined. */
export function freeModels(models: Models, ids: readonly (string | null | undefined)[]): void {
  const { chosen, all } = models;
  const next = new Set(ids.filter((id): id is string => id != null));
  if (next.size === chosen.size && [...next].every((id) => chosen.has(id))) return;
  // Pieces that are let go return to the floor before the next join writes their height into the
  // common mesh.
  for (const id of chosen) {
    const model = all.get(id);
    if (model && !next.has(id)) model.group.position.y = 0;
  }
  set(models, { chosen: next, stale: true });
}

/**
 * The time is not known here; the first `updateModels` afterwards sets the start.
 */
export function bounceModel(models: Models, id: string): void {
  set(models, { bouncing: { id, start: null }, stale: true });
}

/** Writes the still pieces anew into common meshes. */
function join(models: Models): void {
  const { all, chosen, bouncing, standing, hanging, roofed } = models;
  for (const one of models.joined) disposeTree(one);
  standing.clear();
  hanging.clear();
  for (const model of all.values()) {
    const { id, group, shape } = model;
    // Each of these still changes its own matrix from frame to frame, which a common mesh could
    // not follow.
    const free = chosen.has(id) || bouncing?.id === id || isTurning(model);
    group.visible = free && isShown(models, model);
    if (free) continue;
    // Brings the matrix up to the present position, angle and scale before the geometry is written
    // with it.
    group.updateMatrix();
    for (const { geometry, material } of shape.parts)
      (shape.hangs ? hanging : standing).in(material).put(geometry, 0xffffff, group.matrix);
  }
  const joined = [standing.build(), hanging.build()] as const;
  joined[1].visible = roofed;
  models.group.add(...joined);
  set(models, { joined, stale: false });
}

function turn(models: Models, dt: number): boolean {
  // Gathered before the step, so a piece that arrives in this very frame still counts as a change
  // of the picture.
  const turning = [...models.all.values()].filter(isTurning);
  for (const model of turning) {
    const { rotation } = model.group;
    const left = turnTowards(rotation.y, model.heading, 1) - rotation.y;
    rotation.y += Math.abs(left) < 0.01 ? left : left * approach(12, dt);
    if (!isTurning(model)) models.stale = true;
  }
  return turning.length > 0;
}

function bounce(models: Models, t: number): boolean {
  const { bouncing, all } = models;
  if (!bouncing) return false;
  // At 0.15 seconds after the start the share is 0.5 and the scale 1.08; from a share of 1 on it
  // is 1 again. An id without a piece simply lets the time run out.
  bouncing.start ??= t;
  const share = (t - bouncing.start) / BOUNCE_S;
  all.get(bouncing.id)?.group.scale.setScalar(share < 1 ? 1 + 0.08 * Math.sin(Math.PI * share) : 1);
  if (share >= 1) set(models, { bouncing: null, stale: true });
  return true;
}

/** Moves what turns or bounces; true when the picture has changed. */
export function updateModels(models: Models, t: number, dt: number, roofed: boolean): boolean {
  // The roof, the turns and the bounce may each make the meshes stale, so they come first and one
  // join serves them all.
  if (roofed !== models.roofed) set(models, { roofed, stale: true });
  // Both calls stand on their own lines because `turned || bounce(...)` would hold up the bounce
  // while something turns.
  const turned = turn(models, dt);
  const bounced = bounce(models, t);
  if (!models.stale) return turned || bounced;
  join(models);
  return true;
}
