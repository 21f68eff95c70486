/**
 * Everything around the city's buildings and its folk: ground, lamps, yards, crops, decor and the life that
 * belongs to no record. The city scene makes one and calls it at fixed points of a chunk's build and a frame.
 */

import type { Group, Scene, Vector3 } from 'three';
import type { Spot } from '../../core/motion.ts';
import type { Pieces } from '../../core/pieces.ts';
import type { Quality } from '../../core/quality.ts';
import { box } from '../../core/shapes.ts';
import type { ChunkSite } from '../../model/chunk-site.ts';
import type { CityModel, Field, MeRecord, Plot } from '../../model/types.ts';
import type { Room } from '../buildings/houses/placement.ts';
import { setNightGlow } from '../kit/night-glow.ts';
import type { ModelSite } from '../kit/site.ts';
import { lampPost } from '../props/lamp-posts.ts';
import { plantField } from './crops/field.ts';
import { type CityGround, createCityGround } from './ground-material.ts';
import type { GroundTiles, TileSource } from './ground-tiles.ts';
import { createHalos } from './halos.ts';
import { createAmbient } from './life/ambient.ts';
import { type LightMap, LightSheet, type LightSource, paintLightMap } from './light-map.ts';
import { chunkLights } from './night-lights.ts';
import { gather } from './outdoor/gathering.ts';
import { landTiles } from './outdoor/ground.ts';
import { createMoored } from './outdoor/moored.ts';
import { createMovers } from './outdoor/movers.ts';
import type { Berths, Mooring } from './outdoor/piers.ts';
import { pitDepth } from './outdoor/quarries.ts';
import { dressRegions } from './outdoor/regions.ts';
import { dressSites } from './outdoor/sites.ts';
import { outdoorStalls } from './outdoor-stalls.ts';
import { plazaDecor } from './plaza.ts';
import { dressBackyard } from './yards/backyard.ts';
import { type FrontYard, frontYard } from './yards/front-yard.ts';
import { paintOf, styleOf } from './yards/style.ts';

type PlotState = 'empty' | 'owned' | 'shop' | 'house';

/** What moves in a frame, and around what. */
export interface EnvFrame {
  /** Server time and the frame's length, in seconds. */
  t: number;
  dt: number;
  night: number;
  city: CityModel;
  tileAt(x: number, y: number): string;
  /** The point the camera looks at. */
  at: Vector3;
  /** The drawing's height in pixels, the camera's field of view in degrees. */
  viewH: number;
  fov: number;
  /** False in the overview: the small life hides, what counts goes on. */
  show: boolean;
  me: MeRecord | null;
  /** Where the visible pets stand. */
  pets: readonly { x: number; z: number }[];
}

export interface CityEnv {
  readonly ground: CityGround;
  /** How far the tile's ground is dug away. Nobody wants to walk there. */
  dug(city: CityModel, x: number, y: number): number;
  /** The ground of a chunk; the first step of its build. */
  tiles(site: TileSource): GroundTiles;
  plotEdge(site: ChunkSite, plot: Plot, state: PlotState): void;
  /**
   * Dresses what lies around a finished house, in the frame of its model. The house itself is then built into
   * the pieces that come back: they give its roof, walls and door the plot's own colours.
   */
  house(site: ModelSite, plot: Plot, level: number, room: Room): Pieces;
  /** The strip between house and street, in a frame at the plot's centre with the street towards +z. */
  frontYard(site: ModelSite, yard: FrontYard): void;
  /** What grows on a field. */
  drawCrop(site: ChunkSite, field: Field): void;
  /** Scenery of the regions outside the streets: farms, mines, coasts. */
  regions(site: ChunkSite): Generator<void, void>;
  /**
   * The last step of a chunk's build: lamps, decor, light on the ground. Yields between portions of work.
   */
  decorate(site: ChunkSite): Generator<void, void>;
  /** Lets lamps shine on the ground of a chunk, until it is released; the last step of its build. */
  shine(chunk: Group, lamps: readonly LightSource[], site: TileSource): void;
  /** The players' boats that lie in the harbour. */
  boats(): readonly Mooring[];
  /** Frees what `decorate` and `shine` made for a chunk, before the scene frees the rest. */
  release(chunk: Group): void;
  /** Server time in seconds, darkness, wetness and the brightness of lamps; before `tick` in every frame. */
  update(t: number, night: number, wet: number, lamps?: number): void;
  tick(frame: EnvFrame): void;
  dispose(): void;
}

interface CityEnvOptions {
  quality: Quality;
  /** Walkers, birds and crews follow the camera through it. */
  scene: Scene;
  /** Where the harbour keeps room for ships. */
  berths?: () => Berths;
}

const KERBS: Readonly<Record<PlotState, { colour: number; height: number }>> = {
  empty: { colour: 0xa49c84, height: 0.05 },
  owned: { colour: 0x8a6a44, height: 0.08 },
  shop: { colour: 0xb8ae98, height: 0.08 },
  house: { colour: 0xa8987a, height: 0.08 },
};

export function createCityEnv({ quality, scene, berths = () => [] }: CityEnvOptions): CityEnv {
  const low = quality === 'low';
  const lightSize = low ? 64 : 128;
  const lights = new LightSheet(lightSize);
  const ground = createCityGround(low, lights);
  const halos = createHalos();
  const lightMaps = new Map<Group, LightMap>();
  /** Where the camera looked when the ground was last lit; null once a chunk has come or gone. */
  let litAt: Spot | null = null;
  const life = createAmbient(scene, quality);
  const movers = createMovers(scene);
  const moored = createMoored(scene, low, berths);

  function shine(chunk: Group, lamps: readonly LightSource[], { x0, y0 }: TileSource): void {
    const map = paintLightMap(lamps, x0, y0, lightSize);
    if (map) lightMaps.set(chunk, map);
    litAt = null;
  }

  return {
    ground,
    dug: pitDepth,
    tiles: (site) => landTiles(site, low),
    plotEdge: ({ pieces }, plot, state) => kerb(pieces, plot, state),
    house({ pieces }, plot, level, room) {
      dressBackyard(pieces, plot, level, quality, room);
      return pieces.painted(paintOf(styleOf(plot, level)));
    },
    frontYard: ({ pieces }, yard) => frontYard(pieces, yard),
    drawCrop: plantField,
    regions: (site) => dressRegions(site, movers, berths()),
    *decorate(site) {
      const { lights: sources, posts, halos: points } = chunkLights(site);
      for (const post of posts) lampPost(site.pieces, post);
      yield;
      plazaDecor(site);
      yield;
      outdoorStalls(site);
      yield;
      yield* dressSites(site);
      // Nothing that needs a release is made before the last portion: a build may be given up between two.
      shine(site.group, sources, site);
      if (quality === 'high' && points.length > 0) site.group.add(halos.make(points));
    },
    shine,
    boats: moored.boats,
    release(chunk) {
      lightMaps.delete(chunk);
      litAt = null;
    },
    update(t, night, wet, lamps = night) {
      ground.update(t, night, wet, lamps);
      setNightGlow(lamps);
      halos.update(lamps);
    },
    tick(frame) {
      const { x, z } = frame.at;
      if (!litAt || Math.max(Math.abs(x - litAt.x), Math.abs(z - litAt.z)) > 1) {
        litAt = { x, z };
        lights.show(lightMaps.values(), x, z);
      }
      life.update(frame);
      movers.draw(frame.at);
      moored.update(frame);
      if (frame.me) gather(frame.me, frame.city, frame.dt);
    },
    dispose() {
      for (const part of [life, movers, moored]) part.dispose();
      ground.dispose();
      halos.dispose();
      lights.texture.dispose();
    },
  };
}

/** A low kerb just inside the plot's edge. */
function kerb(pieces: Pieces, { x, y, w, h }: Plot, state: PlotState): void {
  const { colour, height } = KERBS[state];
  const [cx, cz] = [x + w / 2, y + h / 2];
  for (const side of [-1, 1]) {
    pieces.place(box(), colour, [cx, height / 2, cz + side * (h / 2 - 0.1)], [w - 0.2, height, 0.1]);
    pieces.place(box(), colour, [cx + side * (w / 2 - 0.1), height / 2, cz], [0.1, height, h - 0.2]);
  }
}
