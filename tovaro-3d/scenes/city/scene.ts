/**
 * The city around the own pet. This file makes the shared record and every layer once, puts the steps of a frame in
 * their order, and hands the bridge its controls; what is told later comes through `interface.ts`. Chunks come and go
 * with the camera, layers stay until the scene closes. One that keeps failing is switched off, and the town goes on
 * without it.
 */

import { PerspectiveCamera, Scene, Vector3 } from 'three';
import { HeavySlot } from '../../core/frame.ts';
import { cssColor } from '../../core/outside.ts';
import type { CityModel } from '../../model/types.ts';
import { smoothSkew } from '../../services/clock.ts';
import { createGuard } from '../../services/gl/guard.ts';
import { disposeScene, enterScene, softwareGpu, stillBuilding } from '../../services/gl/renderer.ts';
import { T } from '../../services/text/text.ts';
import { createPanels } from '../stage/panels.ts';
import { createActions } from './actions.ts';
import type { CityScene, CitySceneOptions } from './api.ts';
import { createCamera } from './camera/camera.ts';
import { newCameraState } from './camera/state.ts';
import { updateDoors } from './chunks/doors.ts';
import { createOutskirts } from './chunks/outskirts.ts';
import { createStatics } from './chunks/statics.ts';
import { createStreaming } from './chunks/streaming.ts';
import { type CityContext, sizeOf } from './context.ts';
import { publishDebug } from './debug.ts';
import { createFrameLoop, type FrameLoop, type FrameStep } from './frame.ts';
import { createGhosts } from './ghosts.ts';
import { disposeAll } from './guard.ts';
import { listen } from './input.ts';
import { createInterface } from './interface.ts';
import { type CityLayers, createLayers } from './layers.ts';
import { createMarks } from './marks.ts';
import { createLite } from './overview/lite.ts';
import { createCityPlane, isPlaneSeen } from './overview/plane.ts';
import { createPathCheck, streetsOf, wallNudge } from './paths.ts';
import { createPetSounds } from './pets/sounds.ts';
import { createPets } from './pets/sync.ts';
import { createPicking } from './picking.ts';
import { FOV, LITE_OFF, paletteOf, TIERS } from './settings.ts';
import { createShadows } from './shadows.ts';
import { perfStats } from './stats.ts';
import {
  createRaidSync,
  moveChunks,
  playEffects,
  updateEnvironment,
  updateLive,
  updateSky,
  updateWalls,
} from './steps.ts';
import { createTileReader, rawTile } from './tiles.ts';
import { patchVegCut } from './veg-cut.ts';
import { createVisibility } from './visibility.ts';
import { createWarmUp } from './warm-up.ts';

const LABEL = '人物视角：单指拖动转镜头，双指缩放，点地面让宠物走过去，点东西互动';

export function createContext(el: HTMLElement, city: CityModel, opts: CitySceneOptions): CityContext | null {
  const quality = opts.quality ?? (opts.reduced ? 'low' : 'high');
  const renderer = enterScene(el, { label: T(LABEL), town: quality });
  if (!renderer) return null;
  const tier = TIERS[quality];
  const data: CityContext['data'] = { city, me: null, others: [], treasureNear: false };
  const abort = new AbortController();
  return {
    el,
    opts,
    renderer,
    scene: new Scene(),
    camera: new PerspectiveCamera(FOV, 1, 0.1, 200),
    quality,
    low: quality === 'low',
    tier,
    shadow: softwareGpu() ? 0 : tier.shadow,
    palette: paletteOf(city.theme),
    data,
    skewClock: smoothSkew(),
    skew: 0,
    now: Date.now(),
    tick: 0,
    cam: newCameraState(),
    target: new Vector3(),
    size: sizeOf(el),
    panels: createPanels(),
    overview: false,
    hidden: new Set(),
    chunks: new Map(),
    fallow: new Map(),
    lite: new Map(),
    far: [],
    pets: new Map(),
    own: { at: null, place: null, away: false },
    petPlaces: [],
    heavy: new HeavySlot(),
    effects: [],
    spots: new Map(),
    houseSeen: opts.houses ?? new Map(),
    drawn: false,
    muteUntil: 0,
    // Filled right below, by layers that already read the rest.
    layers: {} as CityLayers,
    rideTime: { value: 0 },
    abort,
    guard: createGuard(abort.signal, (code) => opts.onError?.(code)),
    tileAt: createTileReader(() => data.city),
  };
}

export function createWorldScene(el: HTMLElement, city: CityModel, opts: CitySceneOptions): CityScene | null {
  const ctx = createContext(el, city, opts);
  if (!ctx) {
    el.textContent = T('这台设备不支持 3D，请切到俯视图。');
    opts.onError?.('NO_WEBGL');
    return null;
  }
  el.style.background = cssColor(ctx.palette.sky);
  ctx.renderer.domElement.tabIndex = 0;
  const sounds = createPetSounds(ctx);
  const layers = createLayers(ctx, sounds.beat);
  const marks = createMarks(ctx);
  const gestures = listen(ctx, createPicking(ctx, marks.hints));
  ctx.layers = Object.assign(ctx.layers, layers, { gestures });
  for (const material of layers.vegetation.allMats) patchVegCut(material);
  layers.marches.setNudge((p) => wallNudge(ctx.data.city, p));
  for (const layer of [layers.marches, layers.caravans, layers.mines])
    layer.setTile(
      (x, y) => rawTile(ctx.data.city, x, y),
      () => streetsOf(ctx),
    );

  const streaming = createStreaming(ctx);
  const lite = createLite(ctx);
  const plane = createCityPlane(ctx);
  const outskirts = createOutskirts(ctx);
  const pets = createPets(ctx);
  const actions = createActions(ctx);
  const statics = createStatics(ctx);
  const visibility = createVisibility(ctx, statics);
  const shadows = createShadows(ctx, layers.sky.sun, statics);
  const warmUp = createWarmUp(ctx, streaming.bare);
  const raid = createRaidSync(ctx);
  const camera = createCamera(ctx, gestures, streaming.bare);
  const ghosts = createGhosts(ctx);

  const names: FrameStep = ['name tags', pets.drawTags];
  const live: FrameStep = ['live layers', (dt) => updateLive(ctx, dt)];
  const after: readonly FrameStep[] = [
    ['pet sounds', sounds.update],
    [
      'streaming',
      (dt) => {
        const { x, z } = ctx.target;
        if (ctx.overview) lite.update(x, z, ctx.cam.dist > LITE_OFF, dt);
        else streaming.update(x, z);
        if (!streaming.settled()) stillBuilding(ctx.renderer);
        plane.update(isPlaneSeen(ctx));
        outskirts.update();
      },
    ],
    ['view report', () => opts.onView?.(ctx.target.x, ctx.target.z)],
    ['effects', (dt) => playEffects(ctx, dt)],
    ['sky', (dt) => updateSky(ctx, dt)],
    ['environment', (dt) => updateEnvironment(ctx, dt)],
    ['walls', () => updateWalls(ctx)],
    [
      'camera',
      () => {
        camera.compose();
        // What follows asks what the picture will show.
        ctx.camera.updateMatrixWorld();
      },
    ],
    ['pet visibility', pets.showHide],
    ['visibility', visibility.update],
    ['shadows', shadows],
    ['chunk motion', () => moveChunks(ctx)],
    ['ghosts', ghosts.update],
    ['actions', actions.update],
    names,
    ['marks', marks.update],
    ['doors', (dt) => updateDoors(ctx, dt)],
    live,
    ['gathering', () => layers.gather.update(ctx.now / 1000)],
    ['warm-up', () => warmUp.update(loop.stats.ready)],
    ['raids', raid],
  ];

  const loop: FrameLoop = createFrameLoop(ctx, {
    before: [['pets', pets.update]],
    aim: camera.aim,
    after,
    sized: [names, live],
    isBare: streaming.bare,
  });

  /** Objects hidden by the diagnostics are marked, so that exactly those come back. */
  function hideTop(on: boolean): void {
    const kept = new Set([...ctx!.chunks.values(), ...ctx!.pets.values()].map((entry) => entry.group as object));
    for (const top of ctx!.scene.children) {
      if (on && top.visible && !kept.has(top)) {
        top.visible = false;
        top.userData.perfOff = true;
      } else if (!on && top.userData.perfOff) {
        top.visible = true;
        delete top.userData.perfOff;
      }
    }
  }

  function dispose(): void {
    if (ctx!.abort.signal.aborted) return;
    ctx!.abort.abort();
    disposeAll(ctx!, {
      actions,
      marks,
      ghosts,
      pets,
      streaming,
      lite,
      plane,
      outskirts,
      visibility,
      statics,
      ...layers,
    });
    ctx!.renderer.shadowMap.enabled = false;
    disposeScene(ctx!.scene);
    ctx!.scene.clear();
  }

  publishDebug(ctx);
  loop.setPaused(false);
  return createInterface(ctx, {
    resize: loop.resize,
    checkPath: createPathCheck(ctx),
    marks,
    actions,
    draw: loop.draw,
    isBuilding: () => !ctx.drawn || streaming.bare(),
    perfStats: () => perfStats(ctx, loop.stats, streaming.settled()),
    hideTop,
    setPaused: loop.setPaused,
    dispose,
  });
}
