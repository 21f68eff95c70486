/** One chunk of the city while it is being built: what builders may read, and where their work goes. */

import type { Group, Object3D } from 'three';
import type { Pieces } from '../core/pieces.ts';
import type { Quality } from '../core/quality.ts';
import type { Signed } from './pick-tile.ts';
import type { CityModel } from './types.ts';

export interface ChunkSite {
  /** The chunk's tiles: x0 ≤ x < x1, y0 ≤ y < y1. */
  x0: number;
  y0: number;
  x1: number;
  y1: number;
  city: CityModel;
  quality: Quality;
  /** The tile's character, with the ground of laid-out markets resolved; a blank where nothing has arrived. */
  tileAt(x: number, y: number): string;
  /** Static parts, in world coordinates. */
  pieces: Pieces;
  /** Objects that move, are instanced or answer taps by themselves, in world coordinates. */
  group: Group;
  /** Called in every frame with the server time in seconds. */
  anim: ((seconds: number) => void)[];
}

/** The marks that objects of a chunk carry for the passes that read them later. */
export interface MeshTags {
  /** The ground mesh: receives shadows, is never an occluder or see-through. */
  ground?: boolean;
  /** Plants: a kind; they vanish one by one in front of the camera. */
  veg?: string;
  tree?: boolean;
  /** Static parts in one mesh. */
  merged?: boolean;
  /** Moves or changes after the build. */
  dyn?: boolean;
  /** Taps pass through. */
  noPick?: boolean;
  /** A resource node's id, and whether it is a plant that can vanish in front of the camera. */
  node?: string;
  plant?: boolean;
  /** A plot's annex, by its invisible pick box. */
  annex?: { id: string; plotId: string };
  /** A legion slot's id, by its invisible pick box. */
  slot?: string;
  /** What a plate names: it answers taps as that does. */
  sign?: Signed;
  /** The visible city wall: taps on it go to the nearest walkable tile. */
  citywall?: boolean;
  /** Hidden together by the host's diagnostic switches. */
  perfCat?: 'walls';
  /** Outdoor scenery, and those of its meshes that may join the city-wide instance pool. */
  outdoor?: boolean;
  poolable?: boolean;
  /** Category in the count of draw calls. */
  kind?: string;
}

export function tag<T extends Object3D>(object: T, tags: MeshTags): T {
  Object.assign(object.userData, tags);
  return object;
}

export function tagsOf(object: Object3D): Readonly<MeshTags> {
  return object.userData;
}
