/** A floor with freely placed pieces: the editor's shared record, and what is asked of it everywhere. */

import { type Group, Plane, type Raycaster, Vector3 } from 'three';
import type { Footprint, FurnishContext, PlacedItem, RoomLayout } from '../context.ts';
import { check, snapAngle, type Verdict } from '../fit.ts';
import type { Models } from '../models/models.ts';
import type { Wish } from './answers.ts';
import type { Grid } from './grid.ts';

/** The id of the piece in the player's hand. */
export const HELD = '__hold';

/** A piece where it is now, be it on the floor or in the player's hand. */
interface Piece extends Footprint {
  itemId: string;
  mount: string;
  group: Group;
}

interface Drag {
  id: string;
  /** From the finger to the middle of the piece. */
  offset: Vector3;
  from: Vector3;
  moved: boolean;
  /** What was selected before. */
  selected: string | null;
  /** Where the finger came down beside the piece in the hand: a tap there moves it. */
  beside: Vector3 | null;
}

export interface FreeContext extends FurnishContext {
  layout: RoomLayout;
  /** Where the middle of this floor lies on the room's z axis. */
  oz: number;
  area?: 'yard';
}

export interface FreeFloor {
  readonly context: FreeContext;
  readonly models: Models;
  readonly grid: Grid;
  layout: RoomLayout;
  /** The host's last list. */
  items: readonly PlacedItem[];
  /** What the player has changed since, the newest last. */
  wishes: readonly Wish[];
  /** While furnishing. */
  active: boolean;
  selected: string | null;
  held: Omit<Piece, 'id' | 'x' | 'z'> | null;
  /** Pieces that the hand left for the next, and when: the host may be placing them. */
  left: readonly (Omit<Piece, 'group'> & { at: number })[];
  drag: Drag | null;
}

export function pieceOf({ held, models, items, layout }: FreeFloor, id: string | null | undefined): Piece | null {
  if (id === HELD) {
    if (!held) return null;
    const { x, z } = held.group.position;
    return { ...held, id, x, z };
  }
  const model = models.all.get(id ?? '');
  if (!model) return null;
  const { itemId, group, w, d, heading } = model;
  const { x, z } = group.position;
  const rot = snapAngle((heading * 180) / Math.PI, layout.rotStep);
  const mount = items.find((item) => item.id === model.id)?.mount ?? 'floor';
  return { id: model.id, itemId, mount, group, x, z, w, d, rot };
}

/** Whether a piece may stand where it is. */
export function judge(floor: FreeFloor, piece: Omit<Piece, 'group'>): Verdict {
  const others = [...floor.models.all.keys()].filter((id) => id !== piece.id).map((id) => pieceOf(floor, id)!);
  const standing = others.filter(({ mount }) => mount === 'floor');
  return check(floor.layout, piece, piece.mount, standing);
}

const ground = new Plane(new Vector3(0, 1, 0), 0);

/** Where a ray meets the floor, in the floor's own frame. */
export function pointOn({ context }: FreeFloor, ray: Raycaster): Vector3 | null {
  const point = ray.ray.intersectPlane(ground, new Vector3());
  if (point) point.z -= context.oz;
  return point;
}
