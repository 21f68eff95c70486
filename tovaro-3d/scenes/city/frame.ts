/** One frame of the city: everything moves, then one picture is drawn. The order stands in one table. */

import { Scene } from 'three';
import { clamp } from '../../core/motion.ts';
import { set } from '../../core/set.ts';
import type { Step } from '../../services/gl/guard.ts';
import { createLoop, type Loop } from '../../services/gl/loop.ts';
import { hideScene, revealScene, warmPending, warmStep } from '../../services/gl/renderer.ts';
import { hasLand } from './chunks/versions.ts';
import { type CityContext, serverNow, sizeOf } from './context.ts';
import { OV_ON, pixelRatioFor } from './settings.ts';

/** As a share of the picture's height. */
const LOWER = 0.13;
const FPS_EVERY_MS = 10_000;
/** Frames that only place the camera and measure the tags, so that the first picture is a good one. */
const SILENT_FRAMES = 2;
/** How long the first picture waits for the land around the camera … */
const LAND_PATIENCE_MS = 1000;
/** … and, when that has come, until all of it stands. */
const TOWN_PATIENCE_MS = 3000;

export interface FrameStats {
  /** Eased milliseconds of a frame's own work, of the drawing alone, and between frames. */
  cpu: number;
  render: number;
  interval: number;
  /** Pictures drawn or prepared since the camera knew what to look at. */
  ready: number;
}

export type FrameStep = Step<[dt: number]>;

export interface FrameLoop extends Loop {
  stats: FrameStats;
  /** Forces the canvas size and pixel ratio to be worked out again. */
  resize(): void;
  draw(): void;
}

interface FrameParts {
  /** Before the camera knows what to look at. */
  before: readonly FrameStep[];
  aim(): boolean;
  /** Once it does. */
  after: readonly FrameStep[];
  /** What is as large as the screen wants it: also when that changes between two frames. */
  sized: readonly FrameStep[];
  /** Whether something around has yet to be built. */
  isBare(): boolean;
}

export function createFrameLoop(ctx: CityContext, parts: FrameParts): FrameLoop {
  const { el, renderer, camera, guard, scene } = ctx;
  const stats: FrameStats = { cpu: 0, render: 0, interval: 16.7, ready: 0 };
  const nothing = new Scene();
  /** The canvas as it is, and how far the picture's centre lies from its own. */
  const fitted = { w: 0, h: 0, x: 0, y: 0 };
  /** The first picture has been drawn: later ones never wait. */
  let shown = false;
  let waitsSince = 0;
  /** Nobody knows yet what there is to look at. */
  let hidden = false;

  const observer = new ResizeObserver(() => {
    ctx.size = sizeOf(el);
    if (ctx.drawn && !hidden) guard.run('resize', redraw);
  });
  observer.observe(el);
  ctx.abort.signal.addEventListener('abort', () => observer.disconnect());

  /** The page is painted right after it has been laid out: it shows no picture of the old size. */
  function redraw(): void {
    fit();
    if (guard.all(parts.sized, 0)) draw();
  }

  /** The picture's centre moves into the part that host panels leave free. */
  function fit(): void {
    const { width: w, height: h } = ctx.size;
    const resized = w !== fitted.w || h !== fitted.h;
    if (resized) {
      renderer.setPixelRatio(pixelRatioFor(ctx.quality, w, h));
      renderer.setSize(w, h);
      camera.aspect = w / h;
    }
    const { top, bottom, left, right } = ctx.panels.insets;
    const x = -(Math.min(left, 0.6 * w) - Math.min(right, 0.6 * w)) / 2;
    const y = -(Math.min(top, 0.45 * h) - Math.min(bottom, 0.6 * h)) / 2 - ctx.panels.bare * lowered(w, h);
    if (!resized && x === fitted.x && y === fitted.y) return;
    set(fitted, { w, h, x, y });
    camera.setViewOffset(w, h, x, y, w, h);
  }

  /** On an upright phone the pet stands below the middle: the town behind it is worth more than paving before it. */
  function lowered(w: number, h: number): number {
    const { dist, pitch } = ctx.cam;
    // A flat view shows the sky already, and on the low tier the mist is near.
    const town = clamp((pitch - 0.2) / 0.4, 0.3, 1) * (ctx.quality === 'low' ? 0.5 : 1);
    const share = town * clamp((dist - 3) / 6, 0, 1) * clamp((60 - dist) / 30, 0, 1);
    return Math.round(LOWER * clamp((h - w) / h, 0, 0.4) * 2.5 * h * share);
  }

  function draw(): void {
    const started = performance.now();
    renderer.render(ctx.hidden.has('scene') ? nothing : scene, camera);
    if (hidden) revealScene(renderer, 0.35);
    hidden = false;
    ctx.drawn = true;
    stats.render += 0.05 * (performance.now() - started - stats.render);
  }

  function work(dt: number): void {
    ctx.panels.glide(dt);
    fit();
    ctx.skew = ctx.skewClock.get();
    ctx.now = serverNow(ctx);
    ctx.heavy.open();
    if (!guard.all(parts.before, dt)) return;
    if (!parts.aim()) {
      if (!hidden) hideScene(renderer);
      hidden = true;
      return;
    }
    ctx.tick++;
    setOverview(ctx.cam.dist > OV_ON + 0.5);
    if (!guard.all(parts.after, dt) || ctx.hidden.has('render')) return;
    if (++stats.ready > SILENT_FRAMES && isPresentable()) draw();
  }

  /**
   * Before the first picture all programs go to the driver at once, which many phones compile side by side while
   * the town is being built. A first picture without that stands still for each of them in turn. Bare land is none,
   * unless the host takes long.
   */
  function isPresentable(): boolean {
    if (shown) return true;
    const now = performance.now();
    if (stats.ready === SILENT_FRAMES + 1) {
      waitsSince = now;
      void renderer.compileAsync(scene, camera);
    }
    const compiled = !warmPending() || warmStep(renderer);
    shown = compiled && now - waitsSince >= patience();
    return shown;
  }

  function patience(): number {
    const { city } = ctx.data;
    if (city.chunked && !hasLand(city, ctx.target)) return LAND_PATIENCE_MS;
    return parts.isBare() && !ctx.opts.isCovered?.() ? TOWN_PATIENCE_MS : 0;
  }

  function setOverview(on: boolean): void {
    if (on === ctx.overview) return;
    ctx.overview = on;
    for (const group of ctx.lite.values()) group.visible = on;
    ctx.opts.onOverview3d?.(on);
  }

  function frame(now: number, passed: number): void {
    stats.interval += 0.05 * (passed - stats.interval);
    if (ctx.hidden.has('all')) return;
    try {
      work(Math.min(0.05, passed / 1000));
    } catch (error) {
      // Placing the camera and drawing can't be left out: they are tried again with the next frame.
      guard.report('frame', error);
    }
    stats.cpu += 0.05 * (performance.now() - now - stats.cpu);
  }

  const loop = createLoop({ signal: ctx.abort.signal, reports: ctx.opts, fpsEveryMs: FPS_EVERY_MS }, frame);
  return {
    ...loop,
    stats,
    draw,
    resize() {
      fitted.w = 0;
    },
  };
}
