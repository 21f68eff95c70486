/** The door between the bridge and the city scene. */

import type { Point } from '../../core/motion.ts';
import type { Outside } from '../../core/outside.ts';
import type { SceneApi, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { CityModel, MeRecord, PetRecord, TileBounds, ViewInsets } from '../../model/types.ts';

/** What a tap in the city met; kinds add fields of their own. */
export interface CityPick extends Outside {
  kind: string;
  id?: string | number;
  key?: string;
  x?: number;
  y?: number;
  tile?: string;
}

interface HouseDone {
  plotId: string;
  level: number;
  name: string;
  mine: boolean;
}

export interface CitySceneOptions extends SceneReports, SceneSettings {
  /** May the user tap the own pet? */
  pickSelf?: boolean;
  /** The level of each house as last shown, by its plot; the scene keeps it up to date. */
  houses?: Map<string, number>;
  /** Where the own pet was last in town: one looks there while it is somewhere else. */
  ashore?: Point | null;
  /** Whether something hides the picture, as the door's card does until the town stands. */
  isCovered?(): boolean;
  /** The host tells what the own pet gains: nothing is guessed. */
  realGains?: boolean;
  onPick?(pick: CityPick, at: Point): void;
  onAnimDone?(target: string, action: string, id?: unknown): void;
  /** One has seen the own pet's new level. */
  onLevelUp?(): void;
  onHouseDone?(done: HouseDone): void;
  onOverview3d?(on: boolean): void;
  onPetTap?(): void;
  /** Every frame: the point the camera looks at, in tiles with fractions. */
  onView?(x: number, y: number): void;
}

export interface CameraView {
  follow: boolean;
  x: number;
  y: number;
  yaw: number;
  pitch: number;
  dist: number;
}

/** All that the player and the host have made of the camera, for the city that is built in this one's place. */
export interface KeptCamera {
  yaw: number;
  pitch: number;
  dist: number;
  /** The point it looks at. */
  x: number;
  z: number;
  /** Whom it follows: the own pet, another one, or a march. */
  follow: boolean;
  focus: string | null;
  followMarch: string | null;
  /** The view before a march was followed, and whether the march is seen from near. */
  followView: { pitch: number; dist: number } | null;
  marchClose: boolean;
  /** The player has moved the view, and zoomed it. */
  touched: boolean;
  userZoomed: boolean;
}

/** What the celebration of a level shows. */
export interface LevelUp {
  level?: number;
  /** Stands before the words. */
  label?: string;
}

export interface SoundSpot extends Point {
  kind: string;
}

export interface MapImage {
  width: number;
  height: number;
  scale: number;
  url: string;
  missing: number;
}

export interface CityScene extends SceneApi {
  setCity(city: CityModel): void;
  setMe(me: MeRecord | null): void;
  setOthers(pets: PetRecord[]): void;
  setSkew(ms: number): void;
  setViewport(insets: ViewInsets): void;
  setPaused(paused: boolean): void;
  setHints(hints: { id: string; icon: string }[]): void;
  setCaravans(data: unknown): void;
  setMarches(data: unknown): void;
  setWild(data: unknown): void;
  setCamp(data: unknown): void;
  setYard(data: unknown): void;
  setNavy(data: unknown): void;
  setCampSlots(data: unknown): void;
  setJobs(jobs: unknown[]): void;
  mergeJobs(boxes: TileBounds[], jobs: unknown[]): void;
  setMines(data: unknown): void;
  setWeather(data: unknown): void;
  setTreasureNear(near: boolean): void;
  setPerf(hide: string[]): void;
  highlight(ids: string[]): void;
  setMarker(tile: Point | null): void;
  /** `levelUp` belongs to the action "level_up". */
  play(who: string, action: string, id?: unknown, report?: string, levelUp?: LevelUp): void;
  floatText(who: string, text: string): void;
  petReact(kind: string, options: { ms?: number }): void;
  petBubble(text: string, ms?: number): void;
  gain(items: unknown): void;
  camera(view: { yaw?: number; pitch?: number; dist?: number }): void;
  centerOn(x: number, y: number): void;
  follow(): void;
  followMarch(id: string, close?: boolean): void;
  zoomBy(factor: number): void;
  setOverview(on: boolean): void;
  resetCamera(): void;
  following(): boolean;
  followTarget(): string | null;
  overviewOn(): boolean;
  getCamera(): CameraView;
  /** A city that takes another one's place goes on with the same view, on the same pet or march. */
  keepCamera(): KeptCamera;
  resumeCamera(kept: KeptCamera): void;
  marchSpots(): Point[];
  soundSpots(): SoundSpot[];
  jobsMineActive(): boolean;
  minesActive(): boolean;
  minePos(id: string): Point | null;
  mutePet(ms: number): void;
  mapImage(size?: number): MapImage;
  perfStats(): Outside;
}
