/**
 * A corner of town under its own sky: `?model=outdoors&hour=19&weather=storm&quality=medium`. `x`, `z`, `dist`,
 * `pitch` and `yaw` (degrees) place the camera.
 */

import { type Mesh, PerspectiveCamera, Scene, Vector3 } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { finite } from '../../core/outside.ts';
import { Pieces } from '../../core/pieces.ts';
import { tileHash } from '../../core/random.ts';
import { set } from '../../core/set.ts';
import type { ChunkSite } from '../../model/chunk-site.ts';
import { rawTile } from '../../model/tiles.ts';
import type { CityModel, Plot } from '../../model/types.ts';
import { GAME_DAY_MS, gameHour } from '../../services/clock.ts';
import { createHouseKit } from '../buildings/houses/kit.ts';
import { placeHouse } from '../buildings/houses/placement.ts';
import { type CityEnv, createCityEnv } from './city-env.ts';
import { forestPatch } from './forest.ts';
import type { PlantKind } from './plants.ts';
import { type Herd, ranch } from './ranch.ts';
import { sampleCity, sampleGround, sampleSite } from './sample-site.ts';
import { createSky } from './sky.ts';
import { createVegetation, type Plant, type Vegetation } from './vegetation.ts';
import { weatherOf } from './weather.ts';

/**
 * Tiles along each side of the town; `stage` cuts it into sites of 32, so this should stay a
 * multiple of 32.
 */
const SIDE = 96;

function corner(): CityModel {
  const rect = (type: string, x: number, y: number, w: number, h: number) => ({ type, x, y, w, h });
  // Two rows of three plots. Plot 4 has neither owner nor building and shows the empty look; the
  // others have levels 1, 2, 3, 4 and 2.
  const plots = [0, 1, 2, 3, 4, 5].map((i) => ({
    id: `plot ${i}`,
    x: 50 + 5 * (i % 3),
    y: i < 3 ? 51 : 57,
    w: 4,
    h: 4,
    facing: i < 3 ? 's' : 'north',
    owner: i === 4 ? undefined : { key: 'someone' },
    building: i === 4 ? null : { level: 1 + (i % 4) },
  }));
  // The water lies inside the beach's rectangle, two tiles in from three of its edges. The plots
  // are taken from the list above, so the tiles and the plot records can't drift apart.
  const grid = [
    rect('forest', 0, 0, 44, 46),
    rect('beach', 66, 6, 30, 34),
    rect('water', 68, 8, 28, 30),
    rect('road', 46, 0, 3, SIDE),
    rect('road', 0, 47, SIDE, 3),
    rect('road', 50, 32, 15, 15),
    rect('road', 50, 55, 15, 2),
    rect('farm', 6, 56, 30, 24),
    rect('mine', 70, 60, 20, 20),
    ...plots.map(({ x, y, w, h }) => rect('plot', x, y, w, h)),
  ];
  // `x1` and `y1` name the last tile, not the one after it: the square's road starts at 50 and is
  // 15 wide, so its bounds end at 64.
  const bounds = (x0: number, y0: number, x1: number, y1: number) => [{ x0, y0, x1, y1 }];
  return sampleCity(SIDE, grid, {
    plots,
    districts: [
      { kind: 'square', bounds: bounds(50, 32, 64, 46) },
      { kind: 'residential', bounds: bounds(49, 51, 66, 62) },
      { kind: 'market', bounds: bounds(0, 47, 45, 49) },
    ],
  });
}

const HEIGHTS: Readonly<Record<string, number>> = { w: -0.18, s: -0.25, c: -0.04 };
const COLOURS: Readonly<Record<string, number>> = {
  g: 0x8a9a5b,
  P: 0xb9ab7d,
  f: 0x94ad5e,
  F: 0x4d6a3b,
  M: 0x8b7f6c,
  c: 0xd8c596,
  w: 0x4e88a3,
};
/**
 * The two tables are looked up separately: `s` has a height of -0.25 but no colour of its own, and
 * takes the default one.
 */
const look = (tile: string) => ({ height: HEIGHTS[tile] ?? 0, colour: COLOURS[tile] ?? 0xc8b089 });

/**
 * Plants are gathered by kind over the whole site first, so that `vegetation.plant` is called once
 * per kind and not once per tile.
 */
function grow(site: ChunkSite, vegetation: Vegetation): void {
  const plants = new Map<PlantKind, Plant[]>();
  const add = (kind: PlantKind, plant: Plant) => void plants.set(kind, [...(plants.get(kind) ?? []), plant]);
  const spots: Plant[] = [];
  for (let y = site.y0; y < site.y1; y++)
    for (let x = site.x0; x < site.x1; x++) {
      const tile = site.tileAt(x, y);
      const plant = { x: x + 0.5, z: y + 0.5, s: 0.7 + 0.7 * tileHash(x, y, 4), r: 6.28 * tileHash(x, y, 5) };
      // Each roll has its own last number, so whether something grows, what it is, its size and
      // its turn don't depend on one another.
      const [some, which] = [tileHash(x, y, 0), tileHash(x, y, 1)];
      // `some` is shared by this chain of tests, so the shares add up: on `g`, below 0.03 is a
      // palm and 0.03 to 0.06 a bush or flowers.
      if (tile === 'c' ? some < 0.1 : tile === 'g' && some < 0.03) add('palm', plant);
      else if (tile === 'g' && some < 0.06) add(which < 0.5 ? 'bush' : 'flowers', plant);
      else if (tile === 'F' && forestPatch(x, y) === 0) {
        // The limits on `which` are running totals: 30% palm, 45% broad, 13% banana and 12%
        // bamboo. Tiles above 0.88 in `some` stay treeless and are kept for the dapples.
        if (some < 0.32) add(which < 0.3 ? 'palm' : which < 0.75 ? 'broad' : which < 0.88 ? 'banana' : 'bamboo', plant);
        else if (some > 0.88) spots.push(plant);
      } else if (tile === 'F' && forestPatch(x, y) === 1 && some < 0.09) add(some < 0.05 ? 'bush' : 'flowers', plant);
    }
  for (const [kind, list] of plants) vegetation.plant(site, kind, list);
  const dapples = site.quality === 'low' ? null : vegetation.dapples(spots);
  if (dapples) site.group.add(dapples);
}

const houses = createHouseKit();

function home(site: ChunkSite, env: CityEnv, plot: Plot, level: number): void {
  const { x, z, yaw, scale, yard, room } = placeHouse(plot, level, false);
  const low = site.quality === 'low';
  // The yard is turned about the plot's middle but not scaled, whereas the house gets its own
  // place and scale. The spread copies of `site` swap only `pieces` and share everything else with
  // it.
  const yardFrame = site.pieces.frame([plot.x + plot.w / 2, 0, plot.y + plot.h / 2], yaw);
  env.frontYard({ ...site, pieces: yardFrame }, { level, low, seed: tileHash(plot.x, plot.y, 71), ...yard! });
  // The house itself is built into the pieces that this call returns, so it has to come first.
  const pieces = env.house({ ...site, pieces: site.pieces.frame([x, 0, z], yaw, scale) }, plot, level, room);
  houses.house({ ...site, pieces }, level, {}, undefined, tileHash(plot.x, plot.y, 61));
}

function build(site: ChunkSite, env: CityEnv, vegetation: Vegetation): void {
  const ground = sampleGround(site, env.tiles(site), env.ground.material, look);
  site.group.add(ground);
  grow(site, vegetation);
  for (const plot of site.city.plots) {
    // A plot belongs to the site that holds its first corner, and is built there whole. With
    // `w=5`, the first of the twelve houses covers x 30 to 34 across the border at 32, and is
    // still built just once.
    if (plot.x < site.x0 || plot.x >= site.x1 || plot.y < site.y0 || plot.y >= site.y1) continue;
    const level = finite(plot.building?.level, 0);
    env.plotEdge(site, plot, level > 0 ? 'house' : 'empty');
    if (level > 0) home(site, env, plot, level);
  }
  // `Array.from` runs the decorating to its end in one go, before the pieces are built in the next
  // line.
  Array.from(env.decorate(site));
  site.group.add(site.pieces.build());
  // This comes last because it reaches only what is already in the group. The ground takes shadows
  // but casts none.
  site.group.traverse((object) => {
    object.castShadow = object !== ground && (object as Mesh).isMesh;
    object.receiveShadow = true;
  });
}

/** Server time at which it is this hour of the game day. */
function timeOf(hour: number): number {
  let best = 0;
  // Hours apart around the clock, so that midnight is no border: for hour 23 and a game hour of 1,
  // (1 - 23 + 36) % 24 is 14, and 2 remain.
  const away = (ms: number) => Math.abs(((gameHour(ms) - hour + 36) % 24) - 12);
  for (let ms = 0; ms < GAME_DAY_MS; ms += 1000) if (away(ms) < away(best)) best = ms;
  return best;
}

/** Twelve houses along two streets: `?model=houses&level=2&w=5&h=5&style=thatch`; without a level, all sorts. */
function twelve(params: ExhibitParams): Exhibit {
  const { num, word } = params;
  const [w, h, level] = [num('w', 4), num('h', 4), num('level', 0)];
  // The first six end where the road begins, at y 48, and the others start behind it at 51. Each
  // row is laid out around x 48: for a width of 4 they start at 33, 38, 43, 48, 53 and 58.
  const plots = Array.from({ length: 12 }, (_, i) => ({
    id: `plot-${num('id', 1) + i}`,
    x: 48 + (i % 6) * (w + 1) - 3 * (w + 1),
    y: i < 6 ? 48 - h : 51,
    w,
    h,
    facing: i < 6 ? 'south' : word('facing', 'north'),
    owner: { key: 'someone' },
    building: { level: level || [1, 2, 3, 2, 1, 3, 2, 1, 2, 3, 4, 1][i]!, style: word('style', '') },
  }));
  const grid = [{ type: 'road', x: 0, y: 48, w: SIDE, h: 3 }, ...plots.map((plot) => ({ ...plot, type: 'plot' }))];
  return stage(params, sampleCity(SIDE, grid, { plots }));
}

const outdoors = (params: ExhibitParams) => stage(params, corner());

function stage({ quality, num, word }: ExhibitParams, city: CityModel): Exhibit {
  const scene = new Scene();
  const sky = createSky(scene, quality);
  const vegetation = createVegetation(quality);
  const env = createCityEnv({ quality, scene });
  for (let row = 0; row < SIDE / 32; row++)
    for (let column = 0; column < SIDE / 32; column++) {
      const site = sampleSite(city, column, row, quality);
      build(site, env, vegetation);
      scene.add(site.group);
    }
  const at = new Vector3(num('x', 49), 0, num('z', 48));
  const distance = num('dist', 15);
  const [yaw, pitch] = [num('yaw', 30), num('pitch', 37)].map((degrees) => (degrees * Math.PI) / 180);
  const camera = new PerspectiveCamera(55, 1, 0.1, 400);
  // Yaw 0 looks from the +z side, and pitch lifts the camera. The defaults put it about 6 along x,
  // 9 up and 10.4 along z from the point it watches.
  camera.position
    .set(Math.sin(yaw!) * Math.cos(pitch!), Math.sin(pitch!), Math.cos(yaw!) * Math.cos(pitch!))
    .multiplyScalar(distance)
    .add(at);
  camera.lookAt(at.x, 1, at.z);
  const { shadow } = sky.sun;
  sky.sun.castShadow = quality !== 'low';
  shadow.mapSize.setScalar(quality === 'high' ? 2048 : 1024);
  shadow.normalBias = 0.04;
  shadow.bias = -0.0004;
  // The shadow map has a fixed number of pixels, so its box grows with the camera's distance only
  // as needed: 19.5 to each side at 15 tiles, and never over 48.
  const reach = Math.min(48, 0.9 * distance + 6);
  set(shadow.camera, { left: -reach, right: reach, top: reach, bottom: -reach, near: 1, far: 120 });
  const ms = timeOf(num('hour', 12));
  sky.setWeather(weatherOf(word('weather', 'clear')));
  const land = { width: SIDE, height: SIDE, built: SIDE };
  // A step of 1000 before the first picture, against at most 0.05 in later frames, gives whatever
  // the sky eases over time a long run. `ms` stays fixed, so the hour doesn't move on.
  sky.update(ms, at, camera, 1000, land);
  let before = 0;
  return {
    object: scene,
    stage: { scene, camera },
    update(t) {
      // After a pause, such as a hidden tab, the step is cut to 0.05 and nothing jumps.
      const dt = Math.min(0.05, t - before);
      before = t;
      sky.update(ms, at, camera, dt, land);
      // Read after `sky.update`, so that plants and lamps follow this frame's sky and not the last
      // one's.
      const { night, lamps, wet } = sky;
      vegetation.update(t, night);
      env.update(t, night, wet, lamps);
      const tileAt = (x: number, y: number) => rawTile(city, x, y);
      env.tick({ t, dt, night, city, tileAt, at, viewH: 900, fov: camera.fov, show: true, me: null, pets: [] });
    },
  };
}

/** One of each kind, in a row: `?model=plants&quality=low`. */
function plants({ quality }: ExhibitParams): Exhibit {
  const vegetation = createVegetation(quality);
  const site = sampleSite(sampleCity(32, []), 0, 0, quality);
  const kinds = Object.keys(vegetation.geos) as PlantKind[];
  for (const [i, kind] of kinds.entries()) vegetation.plant(site, kind, [{ x: 1.7 * i, z: 0, s: 1, r: 0 }]);
  return { object: site.group, update: (t) => vegetation.update(t, 0) };
}

/** `?model=ranch&animal=elephant&tier=5`. */
function herds({ quality, num, word }: ExhibitParams): Exhibit {
  const pieces = new Pieces();
  const anim: ((seconds: number) => void)[] = [];
  // Fills both `pieces` and `anim`, so it must run before the pieces are built.
  ranch({ pieces, anim, quality }, word('animal', 'horse') as Herd, num('tier', 3));
  return { object: pieces.build(), update: (t) => anim.forEach((move) => void move(t)) };
}

export const models: GalleryModels = { ranch: herds, outdoors, houses: twelve, plants };
