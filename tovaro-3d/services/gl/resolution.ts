/**
 * The render resolution follows the device. Each scene asks for a pixel ratio of its own; which share of it the device
 * can draw is measured in the town, as soon as it stands around the camera, and only lowered afterwards, but for another
 * measurement where the device seems to have more to give. Every change reallocates the drawing surface, and going up
 * and down again made pictures flicker: whatever did not help is tried again after ever longer times.
 */

import type { WebGLRenderer } from 'three';
import { pauseSense } from '../../core/frame.ts';
import { lerp } from '../../core/motion.ts';
import type { Quality } from '../../core/quality.ts';
import { probe } from '../probe.ts';

/** All times are monotonic milliseconds. */
export interface ResolutionState {
  /** The pixel ratio that the scene on screen asked for. */
  want: number;
  /** The share of it that the device can draw. */
  k: number;
  /** The pixel ratio in force. */
  cur: number;
  on: boolean;
  /** Whether the town is on screen: other scenes are lighter, and say nothing of it. */
  inTown: boolean;
  /** The tier that was measured last. */
  tier: Quality | null;
  /** Frames in the current window. */
  frames: number;
  /** When the window began; 0 without one. */
  t0: number;
  last: number;
  isPause: (passed: number) => boolean;
  /** The town's first frame. */
  born: number;
  /** When the town was last known to be still under construction. */
  builtAt: number;
  /** Whether the factor has been measured. */
  locked: boolean;
  /** How long it has been slow since then; slower pictures count for more. */
  slow: number;
  /** Smooth windows in a row. */
  smooth: number;
  /** So many times it has been measured anew. */
  again: number;
  /** The factor that was smooth before it was measured anew, until it has turned out whether the new one is; 0 for none. */
  proven: number;
  changedAt: number;
  /** Factor and rate before the factor was lowered, until it has turned out whether that helps. */
  before: { k: number; fps: number } | null;
  /** At this rate fewer pixels brought nothing: something else holds the pictures up, such as a phone that saves power. */
  bound: number;
  /** So many times fewer pixels brought nothing. */
  vain: number;
  /** A ratio to apply before the next picture; 0 for none. */
  pending: number;
}

export const LEAST_FACTOR = 0.6;
const LEAST_RATIO = 0.5;
/** Shaders and the first pets come after the scene itself. */
const SETTLING = 2000;
/** A town that changes all the time is measured as it is. */
const LONGEST_BUILDING = 40_000;
const MEASURING = 4000;
const WATCHING = 2000;
const BETWEEN_DROPS = 60_000;
const SMOOTH_FPS = 52;
/** Ten seconds below the one, or half a minute below the other, and the factor falls. */
const SLOW_FPS = 28;
const TIRED_FPS = 50;
const SLOW_ENOUGH = 15;
/** Fewer pixels that help bring at least this share of the pictures that they would bring if nothing else took time. */
const GAIN = 0.2;
/** Smooth windows before a second measurement: a minute of them. */
const STEADY = 30;
/** Each time after the first comes so many times later: by then a phone may have cooled down, or be charged again. */
const LATER = 4;

export function freshResolution(): ResolutionState {
  return {
    want: 1,
    k: 1,
    cur: 1,
    on: true,
    inTown: false,
    tier: null,
    frames: 0,
    t0: 0,
    last: 0,
    isPause: pauseSense(),
    born: 0,
    builtAt: 0,
    locked: false,
    slow: 0,
    smooth: 0,
    again: 0,
    proven: 0,
    changedAt: 0,
    before: null,
    bound: Number.POSITIVE_INFINITY,
    vain: 0,
    pending: 0,
  };
}

function ratioFor(state: ResolutionState): number {
  return state.on ? Math.max(LEAST_RATIO, state.want * state.k) : state.want;
}

function setFactor(state: ResolutionState, k: number, now: number): void {
  state.k = k;
  state.changedAt = now;
  const ratio = ratioFor(state);
  if (Math.abs(ratio - state.cur) > 0.001) state.cur = state.pending = ratio;
}

/** Draws fewer pixels, unless that has brought nothing at such a rate of late. */
function lower(state: ResolutionState, share: number, fps: number, now: number): void {
  const k = Math.max(LEAST_FACTOR, state.k * share);
  const isVain = fps > 0.8 * state.bound && now - state.changedAt <= BETWEEN_DROPS * LATER ** (state.vain - 1);
  if (k > state.k - 0.001 || isVain) return;
  state.before = { k: state.k, fps };
  setFactor(state, k, now);
}

function openWindow(state: ResolutionState, now: number): void {
  state.t0 = now;
  state.frames = 0;
}

/** Whether a picture tells nothing of the device yet. */
function unsettled({ born, builtAt }: ResolutionState, now: number): boolean {
  return now - Math.max(born, Math.min(builtAt, born + LONGEST_BUILDING)) < SETTLING;
}

/** A scene comes; the town names its tier. On another one it is measured anew, from the present share on. */
export function openScene(state: ResolutionState, tier: Quality | null): void {
  state.inTown = tier !== null;
  state.born = state.t0 = 0;
  if (!tier || tier === state.tier) return;
  state.tier = tier;
  state.locked = false;
  state.again = state.proven = state.vain = state.slow = state.smooth = 0;
  state.before = null;
  state.bound = Number.POSITIVE_INFINITY;
}

/** Counts a picture that reached the screen, and decides on the factor at the end of a window. */
export function countFrame(state: ResolutionState, now: number): void {
  if (!state.on || !state.inTown) return;
  state.born ||= now;
  const paused = state.t0 === 0 || state.isPause(now - state.last);
  state.last = now;
  if (paused || unsettled(state, now)) {
    openWindow(state, now);
    return;
  }
  state.frames++;
  const span = now - state.t0;
  if (span < (state.locked || state.again ? WATCHING : MEASURING)) return;
  const fps = (state.frames * 1000) / span;
  openWindow(state, now);
  if (state.locked) watch(state, fps, now);
  else {
    state.locked = true;
    // The cost of filling grows with the number of pixels, so with the factor's square.
    if (fps < SMOOTH_FPS) lower(state, Math.sqrt(fps / 55), fps, now);
  }
}

function watch(state: ResolutionState, fps: number, now: number): void {
  const { before, proven } = state;
  state.before = null;
  if (proven > 0 && proven < state.k && fps < SMOOTH_FPS) {
    setFactor(state, Math.max(proven, 0.9 * state.k), now);
    return;
  }
  state.proven = 0;
  if (before && fps < Math.min(SMOOTH_FPS, before.fps * lerp(1, (before.k / state.k) ** 2, GAIN))) {
    state.bound = before.fps;
    state.vain++;
    setFactor(state, before.k, now);
    return;
  }
  state.slow = fps < SLOW_FPS ? state.slow + 3 : fps < TIRED_FPS ? state.slow + 1 : 0;
  state.smooth = fps >= SMOOTH_FPS ? state.smooth + 1 : 0;
  if (state.k < 1 && state.smooth >= STEADY * LATER ** state.again) {
    state.again++;
    state.proven = state.k;
    state.locked = false;
    state.smooth = 0;
    state.bound = Number.POSITIVE_INFINITY;
    setFactor(state, 1, now);
  } else if (state.slow >= SLOW_ENOUGH && now - state.changedAt > BETWEEN_DROPS) {
    state.slow = 0;
    lower(state, 0.85, fps, now);
  }
}

const states = new WeakMap<WebGLRenderer, ResolutionState>();

/** The scene is still being built: how fast it draws says little of the device. */
export function stillBuilding(renderer: WebGLRenderer): void {
  const state = states.get(renderer);
  if (state) state.builtAt = performance.now();
}

/** A scene takes the renderer over; the town names its tier. */
export function sceneOpens(renderer: WebGLRenderer, town: Quality | null): void {
  const state = states.get(renderer);
  if (state) openScene(state, town);
}

/** What the debug report tells of a renderer's resolution. */
export function dynResState(
  renderer: WebGLRenderer,
): Pick<ResolutionState, 'on' | 'want' | 'cur' | 'k' | 'locked'> | null {
  const state = states.get(renderer);
  if (!state) return null;
  const short = (value: number) => Math.round(value * 100) / 100;
  return { on: state.on, want: short(state.want), cur: short(state.cur), k: short(state.k), locked: state.locked };
}

/** Decorates the renderer; the render fixes go on top of it. */
export function dynamicResolution(renderer: WebGLRenderer, state = freshResolution()): void {
  const setPixelRatio = renderer.setPixelRatio.bind(renderer);
  const render = renderer.render.bind(renderer);
  states.set(renderer, state);

  const apply = (ratio: number) => {
    state.pending = 0;
    // Every reallocation blanks the picture, which showed as a flash whenever a scene opened.
    if (Math.abs(ratio - renderer.getPixelRatio()) <= 0.001) return;
    probe.note('pixelRatio');
    setPixelRatio(ratio);
  };

  renderer.setPixelRatio = (ratio) => {
    if (!(ratio > 0)) return;
    state.want = ratio;
    state.cur = ratioFor(state);
    apply(state.cur);
  };

  renderer.render = (scene, camera) => {
    const toScreen = renderer.getRenderTarget() === null;
    // Never after a picture: the surface is blank until the next one.
    if (toScreen && state.pending > 0) apply(state.pending);
    render(scene, camera);
    if (toScreen) countFrame(state, performance.now());
  };
}
