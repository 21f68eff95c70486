/**
 * The render resolution follows the device: measured once, as soon as the town around the camera stands, and only
 * lowered afterwards, but for a second measurement where the device seems to have more to give. Every change reallocates
 * the drawing surface, and going up and down again made pictures flicker.
 */

import type { WebGLRenderer } from 'three';
import { pauseSense } from '../../core/frame.ts';
import { clamp } from '../../core/motion.ts';
import { probe } from '../probe.ts';

/** All times are monotonic milliseconds. */
export interface ResolutionState {
  /** The pixel ratio a scene last asked for. */
  want: number;
  /** The share of it that the device can draw. */
  k: number;
  /** The pixel ratio in force. */
  cur: number;
  on: boolean;
  /** Frames in the current window. */
  frames: number;
  /** When the window began; 0 without one. */
  t0: number;
  last: number;
  isPause: (passed: number) => boolean;
  /** The first frame of all, or of the scene that is measured anew. */
  born: number;
  /** When the scene was last known to be still under construction. */
  builtAt: number;
  /** Whether the factor has been measured. */
  locked: boolean;
  /** Slow windows in a row since then. */
  slow: number;
  /** Smooth ones in a row. */
  smooth: number;
  /** It has been measured for a second time. */
  again: boolean;
  changedAt: number;
  /** A ratio to apply before the next picture; 0 for none. */
  pending: number;
}

const LEAST_FACTOR = 0.6;
const LEAST_RATIO = 0.5;
/** Shaders and the first pets come after the scene itself. */
const SETTLING = 2000;
/** A town that changes all the time is measured as it is. */
const LONGEST_BUILDING = 40_000;
const MEASURING = 4000;
const WATCHING = 2000;
const BETWEEN_DROPS = 60_000;
const SMOOTH_FPS = 52;
/** Smooth windows before a second measurement: a minute of them, or fewer where a new scene hides the change. */
const STEADY = 30;
const STEADY_BEFORE_SCENE = 5;

export function freshResolution(): ResolutionState {
  return {
    want: 1,
    k: 1,
    cur: 1,
    on: true,
    frames: 0,
    t0: 0,
    last: 0,
    isPause: pauseSense(),
    born: 0,
    builtAt: 0,
    locked: false,
    slow: 0,
    smooth: 0,
    again: false,
    changedAt: 0,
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

function openWindow(state: ResolutionState, now: number): void {
  state.t0 = now;
  state.frames = 0;
}

function measureAgain(state: ResolutionState, now: number): void {
  state.again = true;
  state.locked = false;
  setFactor(state, 1, now);
}

/** Whether a picture tells nothing of the device yet. */
function unsettled({ locked, born, builtAt }: ResolutionState, now: number): boolean {
  return !locked && now - Math.max(born, Math.min(builtAt, born + LONGEST_BUILDING)) < SETTLING;
}

/** Another scene comes, and nobody sees how its first pictures change. */
export function openScene(state: ResolutionState, now: number): void {
  if (!state.locked || state.again || state.k === 1 || state.smooth < STEADY_BEFORE_SCENE) return;
  measureAgain(state, now);
  state.born = now;
}

/** Counts a picture that reached the screen, and decides on the factor at the end of a window. */
export function countFrame(state: ResolutionState, now: number): void {
  if (!state.on) return;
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
  if (!state.locked) {
    state.locked = true;
    // The cost of filling grows with the number of pixels, so with the factor's square.
    setFactor(state, fps >= SMOOTH_FPS ? 1 : clamp(Math.sqrt(fps / 55), LEAST_FACTOR, 1), now);
    return;
  }
  state.slow = fps < 28 ? state.slow + 1 : 0;
  state.smooth = fps >= SMOOTH_FPS ? state.smooth + 1 : 0;
  if (state.k < 1 && !state.again && state.smooth >= STEADY) measureAgain(state, now);
  if (state.slow < 5 || state.k <= LEAST_FACTOR + 0.001 || now - state.changedAt <= BETWEEN_DROPS) return;
  state.slow = 0;
  setFactor(state, Math.max(LEAST_FACTOR, state.k * 0.85), now);
}

const states = new WeakMap<WebGLRenderer, ResolutionState>();

/** The scene is still being built: how fast it draws says little of the device. */
export function stillBuilding(renderer: WebGLRenderer): void {
  const state = states.get(renderer);
  if (state) state.builtAt = performance.now();
}

/** A scene takes the renderer over. */
export function sceneOpens(renderer: WebGLRenderer): void {
  const state = states.get(renderer);
  if (state) openScene(state, performance.now());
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
    if (Math.abs(ratio - renderer.getPixelRatio()) > 0.001) probe.note('pixelRatio');
    setPixelRatio(ratio);
  };

  renderer.setPixelRatio = (ratio) => {
    if (!(ratio > 0)) return;
    if (!state.on || !state.locked) {
      state.want = ratio;
      state.cur = ratioFor(state);
    }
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
