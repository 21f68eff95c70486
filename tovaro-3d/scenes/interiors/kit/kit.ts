/**
 * What the builders of rooms are given. Metres; the origin on the floor in the room's middle, x to the right, z
 * towards the open front, where the camera stands.
 */

import type { Group, Object3D } from 'three';
import type { BoardPainter, SignText } from '../../../art/kit/boards.ts';
import type { Place } from '../../../art/kit/place.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { RoomFunction } from '../../../records.ts';
import type { Word } from '../../../services/text/text.ts';
import type { RoomSpec } from '../api.ts';

export interface RoomSize {
  W: number;
  D: number;
  H: number;
}

/** A thing that answers taps. */
export interface Prop {
  id: string;
  functions: RoomFunction[];
  /** In the room's space. */
  place: Place;
  object: Object3D;
  /** Where a pet works at it, in the room's frame; it stands before most. */
  worker?: Seat;
}

interface PropOptions {
  r?: Vec3;
  /** The text of its name plate, with its height above the prop's origin. */
  text?: Word;
  plate?: number;
  /** It tells whose place this is: other plates give way to it. */
  title?: boolean;
  worker?: Seat;
  /** It can come later, and be taken away again. */
  loose?: boolean;
}

export interface ShellSpec extends RoomSize {
  floor: number;
  wall: number;
  wainscot: number;
  ceiling: number;
  trim?: number;
  /** The columns of the front. */
  col?: number;
}

export interface Seat {
  p: Vec3;
  turn: number;
}

/** One of the people. Their hands are at about (±0.27, 0.2, 0.17) in their frame. */
export interface Clerk {
  /** The figure's frame, 1.3 times as large as the room's; it faces +z. */
  place: Place;
  /** All above the robe. What is added to it moves with the body. */
  body: Group;
}

/** Moves a part of the room; gets the scene's seconds. */
export type Anim = (t: number) => void;

export interface ShownFurniture {
  set(furniture: readonly unknown[]): void;
  dispose(): void;
}

export interface RoomKit {
  readonly spec: RoomSpec;
  readonly low: boolean;
  /** How dark it was outside when one entered, 0 to 1: what windows show. */
  readonly night: number;
  /** What stands still, in the room's frame. */
  readonly room: Place;
  /** Called in every frame. On the low tier they are posed once, unless `always` is set. */
  anim(move: Anim, always?: boolean): void;
  /** The hour of the town's day, 0 to 24. */
  hour(): number;
  /** A place for a guest. */
  seat(p: Vec3, turn: number): void;
  /** Those of the wanted functions that the building offers, in the order given. */
  fns(wanted: readonly RoomFunction[]): RoomFunction[];
  /** Builds a prop around its own origin. A "bed" or "hammock" is also a place to rest. */
  interactive(
    id: string,
    functions: readonly RoomFunction[],
    p: Vec3,
    build: (place: Place) => void,
    options?: PropOptions,
  ): Prop;
  /** Takes a loose prop away, if it is there. */
  remove(id: string): void;
  /** A robed clerk, with a plate of its role. It breathes and looks around by itself. */
  npc(place: Place, p: Vec3, colour?: number, role?: Word): Clerk;
  petBlob(place: Place, colour: number, p: Vec3, turn: number, name?: string): void;
  /** Builds what covers the room, and what hangs from it: one does not see it while one looks in from above. */
  cover(build: (room: Place) => void): void;
  /** Whether what covers the room is there to be seen. */
  roofed(): boolean;
  /** What shows the host's lists of furniture, for rooms whose owner may change something meanwhile. */
  furniture(shown: ShownFurniture): void;
  /** Floor, walls, ceiling and the frame of the open front. */
  shell(spec: ShellSpec, coffered?: boolean): void;
  lantern(p: Vec3): void;
  /** Warms the colours around a lamp, up to `reach` metres away. */
  glow(p: Vec3, power: number, reach: number): void;
  flame(place: Place, p: Vec3, size: number, count: number): void;
  /** A flickering light; rooms have room for a few, later ones only glow. */
  fireLight(p: Vec3, power: number): void;
  /** The sky's share of the light, for rooms that see it: 0 by day, 1 at night. */
  dusk(night: number): void;
  /** A board with a painted picture, facing +z of its frame; equal keys share their cell of the room's one texture. */
  board(place: Place, p: Vec3, size: readonly [number, number], key: string, paint: BoardPainter, r?: Vec3): void;
  /** A board with lines of text, facing +z of its frame. */
  sign(place: Place, p: Vec3, size: readonly [number, number], text: SignText, r?: Vec3): void;
}

/** Fills a room and tells its size. */
export type RoomBuilder = (kit: RoomKit) => RoomSize;
