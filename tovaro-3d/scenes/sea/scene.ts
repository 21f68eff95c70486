/**
 * The sea chart. This file makes its shared record and its layers, puts the steps of a frame in their order, and hands
 * the bridge its controls. Chunks of the chart are asked for as the view comes near, and kept; boats are wished for by
 * whoever sails, anew in every frame.
 */

import { Vector3 } from 'three';
import { setClock } from '../../art/kit/moving.ts';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { wrapSeconds } from '../../core/frame.ts';
import { set } from '../../core/set.ts';
import { createLabels } from '../../layers/live/labels.ts';
import { lampsAt, nightAt, smoothSkew, wallNow } from '../../services/clock.ts';
import { createGestures } from '../../services/input/gestures.ts';
import { T } from '../../services/text/text.ts';
import { pixelRatioFor } from '../city/settings.ts';
import { createStage, type StageFrame, type StageStep } from '../stage/stage.ts';
import type { SeaScene, SeaSceneOptions } from './api.ts';
import { createCamera } from './camera/camera.ts';
import { createHands } from './camera/hands.ts';
import { DEFAULT_VIEW } from './camera/view.ts';
import { createSeaGrid } from './chart/grid.ts';
import { createRouter } from './chart/router.ts';
import type { SeaContext } from './context.ts';
import { fogTexture } from './fog/fog.ts';
import { createInterface } from './interface.ts';
import { createLayers, type SeaLayers } from './layers.ts';
import { createReports } from './reports.ts';
import type { SeaSummary } from './summary.ts';
import { createUniforms } from './uniforms.ts';

const LABEL = '海上：单指拖动转镜头，双指缩放，点海面让船开过去';
const SKY = 0xbfe0ee;
/** Labels painted in one frame. */
const NEW_LABELS = 8;
/** Boards over jobs are read from closer by only. */
const JOBS_FROM = 90;

export function createContext(el: HTMLElement, summary: SeaSummary, opts: SeaSceneOptions): SeaContext | null {
  const quality = opts.quality ?? (opts.reduced ? 'low' : 'high');
  const stage = createStage(el, {
    ...opts,
    reduced: quality === 'low',
    label: T(LABEL),
    notice: T('海图'),
    refusal: T('这台设备不支持 3D，请切到俯视图。'),
    ratioFor: (w, h) => pixelRatioFor(quality, w, h),
    background: SKY,
    fade: 0.5,
    fpsEveryMs: 2000,
  });
  if (!stage) return null;
  stage.camera.fov = 50;
  const { width, height, chunkSize, zones, port } = summary;
  const grid = createSeaGrid(width, height, chunkSize);
  const locked = zones.filter((zone) => zone.locked).map(({ ring }) => ring[0]);
  return {
    stage,
    opts,
    quality,
    low: quality === 'low',
    summary,
    grid,
    router: createRouter(grid),
    centre: zones[0]?.center ?? { x: port.x, y: port.y },
    lockRadius: Math.min(9999, ...locked),
    data: { me: null, others: [], docked: [], ships: null, cargo: null, pirates: [], navy: null },
    skewClock: smoothSkew(),
    now: wallNow(),
    shipNow: wallNow(),
    shipClock: null,
    seconds: 0,
    night: 0,
    view: { ...DEFAULT_VIEW },
    target: new Vector3(port.x - 6, 0, port.y + 0.5),
    me: null,
    fleet: null,
    boats: new Map(),
    moorings: new Map(),
    labels: createLabels(NEW_LABELS),
    uniforms: createUniforms(summary, fogTexture()),
    obstacles: new Set(),
    // Filled right below, by layers that already read the rest.
    layers: {} as SeaLayers,
  };
}

function tellTime(ctx: SeaContext): void {
  const { uniforms } = ctx;
  ctx.now = wallNow() + ctx.skewClock.get();
  ctx.shipNow = ctx.shipClock ? wallNow() + ctx.shipClock.get() : ctx.now;
  ctx.seconds = wrapSeconds(ctx.now / 1000, 10_000);
  ctx.night = nightAt(ctx.now);
  uniforms.uTime.value = ctx.seconds;
  uniforms.uNight.value = ctx.night;
  setClock(ctx.now / 1000);
  setNightGlow(lampsAt(ctx.now));
}

/** What a frame does, in order. Labels are shown where the camera stands by then. */
function stepsOf(ctx: SeaContext, layers: SeaLayers, placeCamera: (dt: number, passed: number) => void): StageStep[] {
  const { fog, sky, water, props, signs, landmarks, markers, boats, gulls, marker, jobs } = layers;
  const { labels, target, view } = ctx;
  let frame = 0;
  let last = 0;
  const camera = ({ dt, t }: StageFrame) => {
    placeCamera(dt, t - last);
    last = t;
  };
  const showLabels = () => {
    labels.begin();
    signs.update();
    boats.showSigns();
    if (view.dist < JOBS_FROM) jobs.update({ now: ctx.now, tick: frame++, at: target });
    labels.end(ctx.stage.camera, ctx.stage.el.clientHeight);
  };
  return [
    ['clock', () => tellTime(ctx)],
    ['streaming', layers.streaming.update],
    ['building', layers.building.update],
    ['boats', ({ dt }) => boats.update(dt)],
    ['fog', fog.update],
    ['props', props.update],
    ['landmarks', ({ dt }) => landmarks.update(dt)],
    ['markers', ({ dt }) => markers.update(dt)],
    ['gulls', gulls],
    ['tap marker', marker.update],
    ['camera', camera],
    ['sky', sky.update],
    ['water', water.update],
    ['clouds', fog.place],
    ['labels', showLabels],
    ['reports', createReports(ctx)],
  ];
}

export function createSeaScene(el: HTMLElement, summary: SeaSummary, opts: SeaSceneOptions): SeaScene | null {
  const ctx = createContext(el, summary, opts);
  if (!ctx) return null;
  const { stage } = ctx;
  const layers = set(ctx.layers, createLayers(ctx));
  const gestures = createGestures(stage.canvas, createHands(ctx), stage.signal);
  stage.open(stepsOf(ctx, layers, createCamera(ctx, gestures)));
  return createInterface(ctx, gestures);
}
