/** Who makes each scene. A factory gives null when the device has no 3D. */

import type { WebGLRenderer } from 'three';
import { renderPortrait } from '../art/pets/portrait.ts';
import type { PetLook } from '../art/pets/types.ts';
import type { CityModel } from '../model/types.ts';
import type { WarScene, WarSceneOptions } from '../scenes/battle/api.ts';
import { createWarScene } from '../scenes/battle/scene.ts';
import type { CityScene, CitySceneOptions } from '../scenes/city/api.ts';
import { createWorldScene } from '../scenes/city/scene.ts';
import type { RoomScene, RoomSceneOptions, RoomSpec } from '../scenes/interiors/api.ts';
import { createRoomScene } from '../scenes/interiors/scene.ts';
import type { MarketData, MarketStreet, MarketStreetOptions } from '../scenes/market/api.ts';
import { createMarketStreet } from '../scenes/market/scene.ts';
import type { SeaScene, SeaSceneOptions } from '../scenes/sea/api.ts';
import { createSeaScene } from '../scenes/sea/scene.ts';
import type { SeaSummary } from '../scenes/sea/summary.ts';
import type { Shipyard, ShipyardOptions } from '../scenes/showcase/api.ts';
import { createShipyard } from '../scenes/showcase/scene.ts';
import type { TempleScene, TempleSceneOptions } from '../scenes/temple/api.ts';
import { createTempleScene } from '../scenes/temple/scene.ts';

export interface SceneFactories {
  createWorldScene(root: HTMLElement, city: CityModel, options: CitySceneOptions): CityScene | null;
  createSeaScene(root: HTMLElement, summary: SeaSummary, options: SeaSceneOptions): SeaScene | null;
  createTempleScene(root: HTMLElement, options: TempleSceneOptions): TempleScene | null;
  createRoomScene(root: HTMLElement, spec: RoomSpec, options: RoomSceneOptions): RoomScene | null;
  createMarketStreet(root: HTMLElement, market: MarketData, options: MarketStreetOptions): MarketStreet | null;
  createWarScene(root: HTMLElement, options: WarSceneOptions): WarScene | null;
  createShipyard(root: HTMLElement, options: ShipyardOptions): Shipyard | null;
  /** A picture of a pet as a PNG address; throws when it cannot be drawn. */
  renderPortrait(renderer: WebGLRenderer, look: PetLook | undefined, color: string | undefined, size: number): string;
}

export const scenes: SceneFactories = {
  createWorldScene,
  createRoomScene,
  createMarketStreet,
  createTempleScene,
  createWarScene,
  createSeaScene,
  createShipyard,
  renderPortrait,
};
