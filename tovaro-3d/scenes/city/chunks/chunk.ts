/** A built piece of the city, 32 × 32 tiles, with what later passes need to know of it. */

import { Group, type Mesh, type Object3D } from 'three';
import type { HeldNode } from '../../../layers/live/api.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import type { SoundSpot } from '../api.ts';
import type { CityContext } from '../context.ts';

/** A tree, fruit bush or rock that answers taps as an upright cylinder. */
export interface Deco {
  x: number;
  z: number;
  k: 'tree' | 'fruit' | 'rock';
  r: number;
  h: number;
  /** A plant's scale: those in front of the camera vanish, and answer no taps. */
  plant?: number;
}

/** A doorway of an enterable building in the world: the middle of its sill, its size and its turn. */
export interface DoorSpot {
  x: number;
  y: number;
  z: number;
  w: number;
  h: number;
  yaw: number;
  /** How far the leaves stand open, 0 to 1, and where they are going. */
  open: number;
  want: 0 | 1;
}

/** Once it stands, only what stirs by itself is placed anew. */
export class ChunkGroup extends Group {
  stirring: readonly Object3D[] | null = null;

  override updateMatrixWorld(force?: boolean): void {
    if (!this.stirring) super.updateMatrixWorld(force);
    else if (this.visible) for (const object of this.stirring) object.updateMatrixWorld(force);
  }
}

export interface Chunk {
  key: string;
  cx: number;
  cy: number;
  /** The version text of the model it was built from. */
  version: string;
  /** Drawn while something of it may be in the picture, or throws a shadow there. */
  group: ChunkGroup;
  /** Belongs to the town that one would see by looking around. */
  shown: boolean;
  anim: ((seconds: number) => void)[];
  /** Six numbers each: the boxes that hide the pet from the camera. */
  occluders: number[];
  deco: Deco[];
  doors: DoorSpot[];
  /** Plots and fields whose owners' raid state shows in this chunk. */
  pvpPlots: string[];
  pvpFields: string[];
  /** The ids of its places with sounds of their own. */
  spots: string[];
  /** Resource nodes that somebody holds. */
  held: HeldNode[];
  /** Meshes that cast shadows, once they have been looked for, and whether they do now. */
  casters: Mesh[] | null;
  casting: boolean;
  /** How many of its clearings had been given up when it was built. */
  fallow: number;
  /** Which of its eight neighbours had not arrived: roads, banks and walls at the edge are built again when they have. */
  missing: number;
  /** Plots on which something is being built. */
  sites: string[];
  /** When it looks different by itself, in server time: then it is built again. */
  renewAt: number;
  /** Called once when the chunk joins the scene: a build that is given up leaves no trace. */
  whenShown: (() => void)[];
  /** Inside the window; one that has left it stays hidden until its release. */
  wanted: boolean;
}

/** A chunk under construction: what the kits get, with the city and the chunk's own record. */
export interface ChunkBuild extends ChunkSite {
  ctx: CityContext;
  chunk: Chunk;
  /** Tiles on which nothing may grow, as y × 100000 + x. */
  keepOff: Set<number>;
  /** Trees that are resource nodes: they are planted together. */
  trees: { x: number; z: number }[];
}

/** Whoever is near hears what goes on there, for as long as the chunk stands. */
export function soundAt({ ctx, chunk }: ChunkBuild, id: string, spot: SoundSpot): void {
  chunk.spots.push(id);
  chunk.whenShown.push(() => ctx.spots.set(id, spot));
}

/** One step of the build. It yields between portions of work well below a millisecond. */
export type BuildStep = (build: ChunkBuild) => Generator<void, void> | void;
