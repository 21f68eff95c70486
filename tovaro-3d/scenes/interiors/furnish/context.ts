/** What the home and its furnishing editors share. Metres and degrees, in the frame of the editor's own floor. */

import type { Raycaster, Scene } from 'three';
import type { Place } from '../../../art/kit/place.ts';
import type { Also, Unread } from '../../../core/outside.ts';
import type { FurnishCommand as HostCommand } from '../../../messages.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import type { FreePiece, SlotPiece } from '../../../records.ts';
import type { Thumb } from './models/meeting.ts';

/** A rectangle on the floor, turned about its middle. */
export interface Footprint {
  id: string;
  x: number;
  z: number;
  w: number;
  d: number;
  rot: number;
}

/** The floor that furniture is placed on. */
export interface RoomLayout {
  W: number;
  D: number;
  H: number;
  /** The steps that places and headings snap to; 0 for none. */
  grid: number;
  rotStep: number;
  /** What every corner keeps from the edges. */
  wallGap: number;
  /** How deep the way in stays free. */
  doorClear: number;
  door: { x: number; width: number };
  fixed: (Footprint & { rug?: boolean })[];
  keepout: (Footprint & { code?: string })[];
}

/** A piece as hosts send it, on a numbered place or free. */
export type OutsidePiece = (FreePiece | SlotPiece) & Also<'mount'>;

export interface PlacedItem {
  id: string;
  /** The id as the host sent it. */
  sent: string | number;
  itemId: string;
  mount: string;
  x: number;
  z: number;
  rot: number;
  roomSlot: number | null;
  place: { mount?: string; w?: number; d?: number } | null;
  special?: unknown;
}

/**
 * One command of the host; every field may be missing, and none can be trusted. With `hold`, `at` is where the piece
 * stood before the home was built anew, and its heading.
 */
export type FurnishCommand = Partial<Record<keyof HostCommand, unknown>>;

/** Builds any piece around its own origin. */
export type Draw = (place: Place, itemId: string) => void;

export interface FurnishContext {
  scene: Scene;
  level: number;
  draw: Draw;
  /** Whether the ceiling is there to be seen. */
  roofed(): boolean;
  /** Lets a piece answer as the house's own furniture does; true when it did. */
  use(itemId: string): boolean;
  post(message: SceneMessage): void;
  err(code: string): void;
  /** Asks for a new picture. */
  poke(): void;
  thumb: Thumb;
  /** Takes the ceiling away, with all that hangs there, or brings it back. */
  openCeiling(on: boolean): void;
}

/** The piece under a ray. When none is hit, one that was only just missed counts. */
export interface Meeting {
  id: string;
  distance: number;
  missed: boolean;
}

/** Both editors, as the home drives them. */
export interface FurnishEditor {
  isActive(): boolean;
  cmd(command: FurnishCommand): void;
  setItems(items: readonly unknown[]): void;
  meets(ray: Raycaster): Meeting | null;
  /** Whether a ray that meets nothing ends on this floor. */
  covers(ray: Raycaster): boolean;
  /** A tap while furnishing. */
  tap(ray: Raycaster): void;
  /** A tap at other times: true when it met a placed piece, nothing of the house being in front of it by `most`. */
  pick(ray: Raycaster, most?: number): boolean;
  update(t: number, dt: number): void;
  /** What a walking pet keeps clear of, in the room's frame. */
  obstacles(): Footprint[];
  /** Whether the editor knows a piece by this id, or a place by this number. */
  has(id: unknown): boolean;
  /** The pieces, where the editor keeps their list itself. */
  list(): Unread<OutsidePiece>[] | null;
  /** The items of pieces that the list only names; null when there never was a list. */
  unplaced(): string[] | null;
  isHolding(): boolean;
  /** What the host can mean that says no without a name; null when it was told of nothing. */
  refusable(): { fits: boolean; at: number } | null;
  /** Fingers that drag a piece; the camera stands still meanwhile. Only where pieces are placed freely. */
  down?(ray: Raycaster): boolean;
  move?(ray: Raycaster): void;
  up?(): void;
  /** Ends the drag as if it had never begun: the host hears nothing. */
  putBack?(): void;
  dispose(): void;
}
