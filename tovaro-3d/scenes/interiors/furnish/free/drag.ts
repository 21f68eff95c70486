/** A finger that drags a piece over the floor. */

import { Box3, type Raycaster } from 'three';
import { clamp } from '../../../../core/motion.ts';
import type { Meeting } from '../context.ts';
import { snap } from '../fit.ts';
import { meetModel, passes } from '../models/meeting.ts';
import { bounceModel } from '../models/moving.ts';
import { type FreeFloor, HELD, pieceOf, pointOn } from './floor.ts';
import { moveHeld } from './hand.ts';
import { reportPlace, reportTap } from './reports.ts';
import { refresh, select } from './showing.ts';

/** The piece under a ray, the one in the player's hand included. While there is one, a miss means the floor. */
export function meetPiece({ context: { thumb }, models, held }: FreeFloor, ray: Raycaster): Meeting | null {
  const met = meetModel(models, ray, thumb);
  if (!held) return met;
  const hand = ray.intersectObject(held.group, true)[0];
  if (met && !met.missed && !(hand && hand.distance < met.distance)) return met;
  if (hand) return { id: HELD, distance: hand.distance, missed: false };
  const box = new Box3().setFromObject(held.group);
  const distance = passes(ray, box, thumb(box.distanceToPoint(ray.ray.origin)));
  return distance === undefined ? null : { id: HELD, distance, missed: true };
}

export function startDrag(floor: FreeFloor, ray: Raycaster): boolean {
  const met = floor.active ? meetPiece(floor, ray) : null;
  const piece = pieceOf(floor, met?.id);
  const point = pointOn(floor, ray);
  if (!met || !piece || !point) return false;
  const { id, group } = piece;
  const { selected } = floor;
  const offset = group.position.clone().sub(point).setY(0);
  const beside = id === HELD && met.missed ? point : null;
  floor.drag = { id, offset, from: group.position.clone(), moved: false, selected, beside };
  select(floor, id === HELD ? selected : id);
  return true;
}

export function moveDrag(floor: FreeFloor, ray: Raycaster): void {
  const { drag, layout } = floor;
  const at = pieceOf(floor, drag?.id)?.group.position;
  const point = pointOn(floor, ray);
  if (!drag || !at || !point) return;
  point.add(drag.offset);
  const x = clamp(snap(point.x, layout.grid), -layout.W / 2, layout.W / 2);
  const z = clamp(snap(point.z, layout.grid), -layout.D / 2, layout.D / 2);
  if (x === at.x && z === at.z) return;
  at.set(x, at.y, z);
  drag.moved ||= Math.hypot(x - drag.from.x, z - drag.from.z) > 0.001;
  refresh(floor);
}

/** A finger that has moved nothing has tapped. */
export function endDrag(floor: FreeFloor): void {
  if (!floor.drag) return;
  const { id, moved, beside } = floor.drag;
  floor.drag = null;
  refresh(floor);
  if (moved) reportPlace(floor, id);
  else if (beside) moveHeld(floor, beside);
  else if (id !== HELD) {
    bounceModel(floor.models, id);
    reportTap(floor, id, 'place');
  }
}

/** Ends the drag as if it had never begun: the host hears nothing. */
export function undoDrag(floor: FreeFloor): void {
  const { drag } = floor;
  if (!drag) return;
  pieceOf(floor, drag.id)?.group.position.copy(drag.from);
  floor.drag = null;
  select(floor, drag.selected);
}
