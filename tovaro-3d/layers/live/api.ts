/**
 * The live layers as the city drives them, and a quiet version of each: it shows nothing and knows nothing,
 * and stands in wherever a layer is missing or has been switched off.
 */

import { Group, type Raycaster } from 'three';
import type { Standing } from '../../art/env/gatherings.ts';
import type { Streets } from '../../art/env/standing.ts';
import type { TeamLook } from '../../art/war/flags/team-flag.ts';
import type { Point, Spot } from '../../core/motion.ts';
import type { Outside } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import type { CityModel, TileBounds } from '../../model/types.ts';
import type { Labels } from './labels.ts';
import type { LiveModels } from './models.ts';

/** What the live layers share. Plates and models are filled anew in every frame, while the layers are updated. */
export interface LiveKit {
  quality: Quality;
  labels: Labels;
  /** Soldiers, horses, elephants and carts. */
  models: LiveModels;
}

/** A square of tiles on which nothing may grow: `r` tiles around its middle one. */
export interface Clearing extends Point {
  r: number;
}

/** What the live layers get to know of a frame. */
export interface LiveFrame {
  /** Server time in ms. */
  now: number;
  /** Counts the frames, for what need not be done in each. */
  tick: number;
  /** The point on the ground that the camera looks at, and how far around it people show. */
  at: Spot;
  radius: number;
  /** Where the camera stands, and how far that is from there. */
  eye: Spot;
  far: number;
  /** The resource nodes in the picture that somebody holds. */
  held: readonly HeldNode[];
}

/** What all live layers are to the city. Whoever gets a record of the host has a `set` for it, too. */
export interface LiveLayer {
  group?: Group;
  /** In every frame, while labels and models are filled. */
  update(frame: LiveFrame): void;
  /** Where nothing may grow. */
  clearings?(): Clearing[];
  /** What a tap meets. */
  pick?(ray: Raycaster): Outside | null;
  dispose(): void;
}

export interface CaravanLayer extends LiveLayer {
  group: Group;
  entries: Group;
  count(): number;
  update(frame: Pick<LiveFrame, 'now' | 'at' | 'radius'>): void;
  set(data: unknown): void;
  setBlockers(city: CityModel): void;
  setTile(tileAt: (x: number, y: number) => string, streets: () => Streets): void;
  /** Routes of the last feed that could not be placed, as route@place. */
  skipped(): string[];
  entrySpots(): (Point & { kind: string })[];
}

/** A pet at the head of its army. */
export interface General extends Spot {
  /** How high it sits; undefined while it is not in the picture. */
  seat?: number;
}

export interface MarchLayer extends LiveLayer {
  group: Group;
  /** Whether that pet leads a column now. */
  leads(key: string): boolean;
  leadsMine(): boolean;
  /** The head of a column, by march id, pet key, battle id, or "mine"; or the camp of a pet in the field. */
  leaderPos(key: string): Spot | null;
  /** The pet of that key, or the player's own as "mine", at the head of its army; null before that can be seen. */
  general(key: string): General | null;
  /** Whether the army that this names can be seen now; its models come first from then on. */
  shows(key: string): boolean;
  heads(): Spot[];
  update(frame: Pick<LiveFrame, 'now' | 'at' | 'radius'>): void;
  set(data: unknown): void;
  setWild(data: unknown): void;
  /** Where armies and rebels camp. */
  clearings(): Clearing[];
  setNudge(nudge: (p: Point) => Point): void;
  setTile(tileAt: (x: number, y: number) => string, streets: () => Streets): void;
  /** A finger means those whom it only just misses, too: within a `share` of the usual reach. */
  pick(ray: Raycaster, share?: number): Outside | null;
}

export interface JobLayer extends LiveLayer {
  update(frame: Pick<LiveFrame, 'now' | 'tick' | 'at'>): void;
  set(jobs: unknown[]): void;
  mergeBoxes(boxes: TileBounds[], jobs: unknown[]): void;
  hasMineActive(serverMs: number): boolean;
}

export interface MineLayer extends LiveLayer {
  group: Group;
  /** Works on the model of a place, a little; false when none is missing. */
  work(): boolean;
  update(frame: Pick<LiveFrame, 'now' | 'tick' | 'at' | 'eye' | 'far'>): void;
  set(data: unknown): void;
  clearings(): Clearing[];
  setTile(tileAt: (x: number, y: number) => string, streets: () => Streets): void;
  pos(id: string): Point | null;
  /** What pets go round in the camps beside them. */
  standing(): readonly Standing[];
  active(): boolean;
  /** The mines as they show on the host's map; colours as CSS texts. */
  dots(): (Point & { mine: boolean; color: string })[];
  pick(ray: Raycaster): Outside | null;
}

/** A resource node that somebody holds: `pole` is the top of their flagpole, `top` that of the node. */
export interface HeldNode extends Spot {
  id: string;
  top: number;
  pole: readonly [x: number, y: number, z: number];
  name: string;
  flag: TeamLook;
  /** The holder's stash is full. */
  full: boolean;
}

export interface NodeLayer extends LiveLayer {
  group: Group;
  /** Flies their flags and shows their names. */
  update(frame: Pick<LiveFrame, 'at' | 'held'>): void;
}

export interface CampLayer extends LiveLayer {
  group: Group;
  bounds(): TileBounds | null;
  /** What stands in the camera's way near the view: six numbers each, like a chunk's occluders. */
  obstacles(): readonly number[];
  clearings(): Clearing[];
  update(frame: Pick<LiveFrame, 'at'>): void;
  setSection(data: unknown): void;
  setSlots(data: unknown): void;
  pick(ray: Raycaster): Outside | null;
}

export interface HarbourLayer extends LiveLayer {
  group: Group;
  /** Slipways and berths. */
  clearings(): Clearing[];
  update(frame: Pick<LiveFrame, 'now'>): void;
  setYard(data: unknown): void;
  setNavy(data: unknown): void;
  pick(ray: Raycaster): Outside | null;
}

const nothing = () => {};
const none = () => null;
const no = () => false;

export const quietCaravans = (): CaravanLayer => ({
  group: new Group(),
  entries: new Group(),
  count: () => 0,
  update: nothing,
  set: nothing,
  setBlockers: nothing,
  setTile: nothing,
  skipped: () => [],
  entrySpots: () => [],
  dispose: nothing,
});

export const quietMarches = (): MarchLayer => ({
  group: new Group(),
  leads: no,
  leadsMine: no,
  leaderPos: none,
  general: none,
  shows: no,
  heads: () => [],
  update: nothing,
  set: nothing,
  setWild: nothing,
  clearings: () => [],
  setNudge: nothing,
  setTile: nothing,
  pick: none,
  dispose: nothing,
});

export const quietJobs = (): JobLayer => ({
  update: nothing,
  set: nothing,
  mergeBoxes: nothing,
  hasMineActive: no,
  dispose: nothing,
});

const nobody: readonly Standing[] = [];

export const quietMines = (): MineLayer => ({
  group: new Group(),
  update: nothing,
  work: no,
  set: nothing,
  clearings: () => [],
  setTile: nothing,
  pos: none,
  standing: () => nobody,
  active: no,
  dots: () => [],
  pick: none,
  dispose: nothing,
});

export const quietNodes = (): NodeLayer => ({
  group: new Group(),
  update: nothing,
  dispose: nothing,
});

export const quietCamp = (): CampLayer => ({
  group: new Group(),
  bounds: none,
  obstacles: () => [],
  clearings: () => [],
  update: nothing,
  setSection: nothing,
  setSlots: nothing,
  pick: none,
  dispose: nothing,
});

export const quietHarbour = (): HarbourLayer => ({
  group: new Group(),
  clearings: () => [],
  update: nothing,
  setYard: nothing,
  setNavy: nothing,
  pick: none,
  dispose: nothing,
});
