/** What the builders of houses, officials and walls share with those who place their models. */

import type { Object3D, Vector3 } from 'three';
import type { CityModel, OfficialBuilding } from '../../model/types.ts';
import type { ModelSite } from '../kit/site.ts';

/** An opening that can get door leaves: the middle of its sill, its width and height, in the model's frame. */
export interface DoorRecord {
  x: number;
  y: number;
  z: number;
  w: number;
  h: number;
}

export interface HouseExtras {
  /** The text on the shop sign. */
  shop?: string | null;
  yard?: boolean;
  teleport?: boolean;
}

/** Makes a small plate with one line of text, `wide` times as wide as high. */
export type LabelMaker = (text: string, wide?: number) => Object3D;

export interface HouseKit {
  /** A house of level 0 (nothing) to 4 (the manor) for a plot of 4 × 4; a seed of 0.28 or more lights it at night. */
  house(site: ModelSite, level: number, extras?: HouseExtras, label?: LabelMaker, seed?: number): void;
  /** The scaffold of the level being built. */
  construction(site: ModelSite, level: number): void;
  /** Sparks and a golden ring at a finished house; call the result with each frame's seconds until it gives false. */
  celebrate(parent: Object3D, at: Vector3, low: boolean): (dt: number) => boolean;
  setNight(night: number): void;
  dispose(): void;
}

export interface OfficialKit {
  /**
   * An official building, with `w` and `h` already exchanged for one that faces east or west. Null for a kind
   * the kit does not draw; else the door, when it has one.
   */
  build(site: ModelSite, official: OfficialBuilding): { door: DoorRecord | null } | null;
}

type TileAt = (x: number, y: number) => string;

export interface WallKit {
  /**
   * The walls, towers and gatehouses on the tiles x0 ≤ x < x1, y0 ≤ y < y1, as up to three meshes, built in small
   * portions. A new build ends one that was left unfinished.
   */
  build(
    city: CityModel,
    tileAt: TileAt,
    x0: number,
    y0: number,
    x1: number,
    y1: number,
  ): Generator<void, readonly Object3D[]>;
  /** One plain mesh of the same for views from afar. */
  buildLite(city: CityModel, tileAt: TileAt, x0: number, y0: number, x1: number, y1: number): Object3D | null;
  update(seconds: number, night: number): void;
  dispose(): void;
}

/** Exteriors of players' military annexes and of legions' ground. */
export interface CampKit {
  /**
   * "barracks" and "horse_stable" on 4 × 4 tiles, "elephant_shed" on 5 × 5, the front towards +z. False for an id
   * that the kit does not draw.
   */
  annex(site: ModelSite, annex: { id: string; level: number; team: number | null; building: boolean }): boolean;
  /** A legion's campsite of 12, 16 or 20 tiles, or an empty slot, built in small portions. */
  slot(
    site: ModelSite,
    slot: { size: number; legion: { color: number; emblem: string } | null },
  ): Generator<void, void>;
}
