/** A finger that drags a piece over the floor. */

import type { Raycaster } from 'three';
import { clamp } from '../../../../core/motion.ts';
import type { Meeting } from '../context.ts';
import { snap } from '../fit.ts';
import { meetModel } from '../models/meeting.ts';
import { bounceModel } from '../models/moving.ts';
import { type FreeFloor, HELD, pieceOf, pointOn } from './floor.ts';
import { reportPlace, reportTap } from './reports.ts';
import { refresh, select } from './showing.ts';

/** The piece under a ray, the one in the player's hand included. */
export function meetPiece({ models, held }: FreeFloor, ray: Raycaster): Meeting | null {
  const met = meetModel(models, ray);
  const hand = held && ray.intersectObject(held.group, true)[0];
  if (!hand || (met && !met.missed && met.distance < hand.distance)) return met;
  return { id: HELD, distance: hand.distance, missed: false };
}

export function startDrag(floor: FreeFloor, ray: Raycaster): boolean {
  const piece = floor.active ? pieceOf(floor, meetPiece(floor, ray)?.id) : null;
  const point = pointOn(floor, ray);
  if (!piece || !point) return false;
  const { id, group } = piece;
  const { selected } = floor;
  const offset = group.position.clone().sub(point).setY(0);
  floor.drag = { id, offset, from: group.position.clone(), moved: false, selected };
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
  const { id, moved } = floor.drag;
  floor.drag = null;
  refresh(floor);
  if (moved) reportPlace(floor, id);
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
