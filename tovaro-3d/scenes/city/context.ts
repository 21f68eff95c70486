/** The city scene's shared state: one record that every concern of the scene reads and writes. */

import type { Group, Mesh, Object3D, PerspectiveCamera, Scene, Vector3, WebGLRenderer } from 'three';
import type { HeavySlot } from '../../core/frame.ts';
import type { Quality } from '../../core/quality.ts';
import type { CityModel, MeRecord, PetRecord } from '../../model/types.ts';
import { type SkewClock, wallNow } from '../../services/clock.ts';
import type { Guard } from '../../services/gl/guard.ts';
import type { Panels } from '../stage/panels.ts';
import type { CitySceneOptions, SoundSpot } from './api.ts';
import type { CameraState } from './camera/state.ts';
import type { Chunk } from './chunks/chunk.ts';
import type { CityLayers } from './layers.ts';
import type { OwnPet } from './pets/own.ts';
import type { CityPet } from './pets/pet.ts';
import type { Palette, TierSettings } from './settings.ts';

export interface CityContext {
  el: HTMLElement;
  opts: CitySceneOptions;
  renderer: WebGLRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  quality: Quality;
  low: boolean;
  tier: TierSettings;
  /** Side of the sun's shadow map; 0 on the low tier and on software renderers. */
  shadow: number;
  palette: Palette;
  /** What the host pushed last. */
  data: { city: CityModel; me: MeRecord | null; others: PetRecord[]; treasureNear: boolean };
  skewClock: SkewClock;
  /** Smoothed server clock minus local clock, in ms, as of this frame. */
  skew: number;
  /** Server time of this frame in ms. */
  now: number;
  /** Counts frames, for checks that run every n-th. */
  tick: number;
  cam: CameraState;
  /** The point on the ground that the camera looks at. */
  target: Vector3;
  /** The size of `el`, at least 1: to ask the page for it in a frame may lay it out each time. */
  size: { width: number; height: number };
  panels: Panels;
  overview: boolean;
  /** Diagnostic classes that are hidden. */
  hidden: Set<string>;
  chunks: Map<string, Chunk>;
  /** How many clearings of each chunk have been given up: the land there is to grow over again. */
  fallow: Map<string, number>;
  lite: Map<string, Group>;
  /** What stands in the chunks that the overview shows. */
  far: readonly Mesh[];
  /** Drawn pets by key; the own one is "__me". */
  pets: Map<string, CityPet>;
  own: OwnPet;
  /** Where those of them stand that one would see by looking around. */
  petPlaces: Vector3[];
  /** The frame's one heavy job: a pet's bake, a march's model, a warm-up step, a prewarmed chunk. */
  heavy: HeavySlot;
  /** Functions of the frame's seconds; one that gives false leaves the list. */
  effects: ((dt: number) => boolean)[];
  spots: Map<string, SoundSpot>;
  /** The house level last seen on each plot. */
  houseSeen: Map<string, number>;
  /** The own pet's steps and work are silent until then, on the page's clock. */
  muteUntil: number;
  /** The first picture has been drawn. */
  drawn: boolean;
  layers: CityLayers;
  /** Shared by the shaders of all ridden mounts, in seconds. */
  rideTime: { value: number };
  /** Ends the scene's frames and all its listeners. */
  abort: AbortController;
  guard: Guard;
  /** The tile's character, with the ground of laid-out markets resolved; a blank where nothing has arrived. */
  tileAt(x: number, y: number): string;
}

export const sizeOf = ({ clientWidth, clientHeight }: HTMLElement): CityContext['size'] => ({
  width: Math.max(1, clientWidth),
  height: Math.max(1, clientHeight),
});

/** Whether the player looks at the town: its first picture has come, and no card covers it. */
export const isSeen = ({ drawn, opts }: CityContext): boolean => drawn && !opts.isCovered?.();

/** Does what the player should see once he can: a town that has just been opened has no picture yet, or a card over it. */
export function whenDrawn(ctx: CityContext, act: () => void): void {
  const waits = (): boolean => {
    if (!isSeen(ctx)) return true;
    act();
    return false;
  };
  if (waits()) ctx.effects.push(waits);
}

/** How long something about the own pet waits for it, once the town can be seen. */
const PATIENCE_MS = 5000;

/** Shows something about the own pet where that is seen: nothing is said over an empty street. */
export function withOwnPet(ctx: CityContext, act: (own: Object3D) => void): void {
  let since: number | undefined;
  const waits = (): boolean => {
    if (!isSeen(ctx)) return true;
    const now = performance.now();
    since ??= now;
    // In the background no frame ends the wait: what was said an hour ago is over.
    if (now - since >= PATIENCE_MS) return false;
    if (ctx.own.at) act(ctx.own.at);
    return !ctx.own.at;
  };
  if (waits()) ctx.effects.push(waits);
}

/** Server time in ms at this very moment, for what happens between two frames. */
export function serverNow(ctx: CityContext): number {
  return wallNow() + ctx.skew;
}
