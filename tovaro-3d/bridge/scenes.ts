/** Who makes each scene. A factory gives null when the device has no 3D. */

import type { WebGLRenderer } from 'three';
import type { WarScene, WarSceneOptions } from '../battle/api.ts';
import type { CityScene, CitySceneOptions } from '../city/api.ts';
import { createWorldScene } from '../city/scene.ts';
import type { Outside } from '../core/outside.ts';
import type { RoomScene, RoomSceneOptions, RoomSpec } from '../interiors/api.ts';
import type { MarketData, MarketStreet, MarketStreetOptions } from '../market/api.ts';
import type { CityModel } from '../model/types.ts';
import { renderPortrait } from '../pets/portrait.ts';
import type { SeaScene, SeaSceneOptions } from '../sea/api.ts';
import type { SeaSummary } from '../sea/summary.ts';
import type { Shipyard, ShipyardOptions } from '../showcase/api.ts';
import type { TempleScene, TempleSceneOptions } from '../temple/api.ts';
import { standIns } from './stand-in.ts';

export interface SceneFactories {
  createWorldScene(root: HTMLElement, city: CityModel, options: CitySceneOptions): CityScene | null;
  createSeaScene(root: HTMLElement, summary: SeaSummary, options: SeaSceneOptions): SeaScene | null;
  createTempleScene(root: HTMLElement, options: TempleSceneOptions): TempleScene | null;
  createRoomScene(root: HTMLElement, spec: RoomSpec, options: RoomSceneOptions): RoomScene | null;
  createMarketStreet(root: HTMLElement, market: MarketData, options: MarketStreetOptions): MarketStreet | null;
  createWarScene(root: HTMLElement, options: WarSceneOptions): WarScene | null;
  createShipyard(root: HTMLElement, options: ShipyardOptions): Shipyard | null;
  /** A picture of a pet as a PNG address; throws when it cannot be drawn. */
  renderPortrait(renderer: WebGLRenderer, look: Outside | undefined, color: string | undefined, size: number): string;
}

/** A finished scene takes its stand-in's place by being named here. */
export const scenes: SceneFactories = {
  ...standIns(),
  createWorldScene,
  renderPortrait,
};
