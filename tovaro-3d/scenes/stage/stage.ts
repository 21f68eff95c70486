/**
 * What all scenes under a roof have in common, the temple hall and the market street too: a renderer or a notice,
 * a dark canvas until the shaders are ready, the player's own camera around the pet, the frame loop and its reports.
 */

import { Color, Matrix4, PerspectiveCamera, Scene, type WebGLRenderer } from 'three';
import { cssColor } from '../../core/outside.ts';
import { Portions } from '../../core/portions.ts';
import type { SceneReports } from '../../model/scene-api.ts';
import type { ViewInsets } from '../../model/types.ts';
import { createGuard, type Step } from '../../services/gl/guard.ts';
import { createLoop } from '../../services/gl/loop.ts';
import { disposeScene, enterScene, revealScene } from '../../services/gl/renderer.ts';
import { createGestures, type GestureHandlers, type Gestures } from '../../services/input/gestures.ts';
import type { OrbitView } from '../../services/input/orbit.ts';
import { gpuInfo, lowEnd } from '../../services/quality.ts';
import { letterSpacing, T } from '../../services/text/text.ts';
import { createPanels } from './panels.ts';

interface StageOptions extends SceneReports {
  reduced?: boolean;
  /** What a screen reader says of the picture. */
  label: string;
  /** Shown on devices where the shaders block the first picture. */
  notice: string;
  background: number;
  /** Seconds of the first fade. */
  fade: number;
  /** Stands in the element on devices without 3D. */
  refusal?: string;
  /** Drawn pixels for each of the page's, by the size of the picture; the stage has a ratio of its own. */
  ratioFor?(width: number, height: number): number;
  /** How often the frame rate is told. */
  fpsEveryMs?: number;
}

/** A camera that fingers move: the orbit view, or a scene's own. */
export type StageCamera = Pick<OrbitView, 'orbit' | 'zoom' | 'twist' | 'tilt' | 'reset' | 'isCustom'>;

export interface StageFrame {
  /** Seconds since the last frame, at most 0.05, and since the page began. */
  dt: number;
  t: number;
}

export type StageStep = Step<[frame: StageFrame]>;

export interface Stage {
  readonly el: HTMLElement;
  readonly renderer: WebGLRenderer;
  readonly canvas: HTMLCanvasElement;
  readonly scene: Scene;
  readonly camera: PerspectiveCamera;
  readonly low: boolean;
  /** Ends frames and listeners with the scene. */
  readonly signal: AbortSignal;
  /** What the host's panels cover, as far as the picture has gone along. */
  readonly insets: ViewInsets;
  /** Milliseconds since the picture faded in; 0 before. */
  entered(): number;
  /** The player is in already: the camera does not come in once more. */
  skipEntry(): void;
  /** Lets the player's fingers move the camera; other handlers are the scene's own. */
  control(camera: StageCamera, handlers?: GestureHandlers): void;
  /** Builds in portions what is to stand here. A scene that closes meanwhile gives it up. */
  build(begin: () => Generator<void>): void;
  /** Does what the host asks for, once there is a scene to do it with. */
  whenBuilt(act: () => void): void;
  /** Does it now, or with the first picture: what lasts a moment only would have passed before anybody looks. */
  whenSeen(act: () => void): void;
  /** Whether the first picture is still to come. */
  isBuilding(): boolean;
  draw(): void;
  /**
   * Starts the frames with their steps in order, and shows the picture once `prepare` and the shaders are through.
   * A step that keeps failing is left out and reported once.
   */
  open(steps: readonly StageStep[], prepare?: Promise<unknown>): void;
  /** The metres that a pixel of the page shows at this distance. */
  pixelAt(distance: number): number;
  /** Draws only when something changed: the camera, a `poke`, or two seconds. */
  setLazy(lazy: boolean): void;
  poke(): void;
  /** A pixel ratio for measurements; null gives back the stage's own. */
  setPixelRatio(ratio: number | null): void;
  setHidden(hidden: boolean): void;
  setViewport(insets: ViewInsets): void;
  setPaused(paused: boolean): void;
  resetView(): void;
  isCustom(): boolean;
  dispose(): void;
}

const LAZY_MS = 2000;

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));

/** Null on a device without 3D: the notice then stands in the element, and the host has been told. */
export function createStage(el: HTMLElement, options: StageOptions): Stage | null {
  const renderer = enterScene(el, { label: options.label, hidden: true });
  if (!renderer) {
    el.textContent = options.refusal ?? T('这台设备不支持 3D。');
    options.onError?.('NO_WEBGL');
    return null;
  }
  const low = options.reduced === true || lowEnd();
  const canvas = renderer.domElement;
  const abort = new AbortController();
  const { signal } = abort;
  const scene = new Scene();
  scene.background = new Color(options.background);
  el.style.background = cssColor(options.background);
  const camera = new PerspectiveCamera(42, 1, 0.1, 80);
  const panels = createPanels();
  const ownRatio = Math.min(low ? 1 : 1.75, devicePixelRatio);
  renderer.setPixelRatio(ownRatio);

  let paused = false;
  let steps: readonly StageStep[] | null = null;
  let orbit: StageCamera | undefined;
  let gestures: Gestures | undefined;
  let hidden = false;
  let readyAt = 0;
  const awaited: (() => void)[] = [];
  let inside = false;
  let size = '';
  let lazy = false;
  let poked = true;
  let drawnAt = 0;
  const seen = [new Matrix4(), new Matrix4()] as const;

  function resize(): void {
    const [w, h] = [Math.max(1, el.clientWidth), Math.max(1, el.clientHeight)];
    if (size === `${w} ${h}`) return;
    size = `${w} ${h}`;
    if (options.ratioFor) renderer!.setPixelRatio(options.ratioFor(w, h));
    renderer!.setSize(w, h);
    camera.aspect = w / h;
    poked = true;
  }

  function changed(now: number): boolean {
    camera.updateMatrixWorld();
    const moved = !seen[0].equals(camera.matrixWorld) || !seen[1].equals(camera.projectionMatrix);
    if (!moved && !poked && now - drawnAt <= LAZY_MS) return false;
    seen[0].copy(camera.matrixWorld);
    seen[1].copy(camera.projectionMatrix);
    poked = false;
    drawnAt = now;
    return true;
  }

  const guard = createGuard(signal, (code) => options.onError?.(code));
  const loop = createLoop({ signal, reports: options, fpsEveryMs: options.fpsEveryMs ?? 10_000 }, (now, passed) => {
    const dt = Math.min(0.05, passed / 1000);
    resize();
    panels.glide(dt);
    gestures?.tick(passed / 1000);
    if (!guard.all(steps ?? [], { dt, t: now / 1000 })) return;
    if (readyAt > 0 && !hidden && (!lazy || changed(now))) renderer.render(scene, camera);
  });

  const portions = new Portions({
    unseen: () => paused || document.hidden,
    failed: (error) => guard.report('building', error),
  });

  function whenBuilt(act: () => void): void {
    if (!portions.pending) act();
    // One that fails may not keep back the next, and none follows one that has made the host leave.
    else portions.whenBuilt(() => signal.aborted || guard.run('command', act));
  }

  async function enter(prepare?: Promise<unknown>): Promise<void> {
    await prepare?.catch(() => {});
    if (signal.aborted) return;
    const notice = gpuInfo()?.parallel ? null : noticeOver(el, options.notice);
    // What blocks the page comes after a frame that has shown the notice.
    await nextFrame();
    if (notice) await nextFrame();
    if (!signal.aborted) await renderer!.compileAsync(scene, camera).catch(() => {});
    notice?.remove();
    if (signal.aborted) return;
    readyAt = performance.now();
    poked = true;
    revealScene(renderer!, options.fade);
    for (const act of awaited.splice(0)) guard.run('command', act);
  }

  return {
    el,
    renderer,
    canvas,
    scene,
    camera,
    low,
    signal,
    insets: panels.insets,
    entered: () => (inside ? Number.POSITIVE_INFINITY : readyAt > 0 ? performance.now() - readyAt : 0),
    skipEntry() {
      inside = true;
    },
    control(view, handlers = {}) {
      orbit = view;
      gestures = createGestures(
        canvas,
        { pan: view.orbit, zoom: view.zoom, rotate: view.twist, tilt: view.tilt, ...handlers },
        signal,
      );
    },
    build: (begin) => portions.build(begin),
    whenBuilt,
    whenSeen(act) {
      if (readyAt > 0) act();
      else awaited.push(act);
    },
    isBuilding: () => readyAt === 0 && (steps !== null || portions.pending),
    draw: () => renderer.render(scene, camera),
    open(all, prepare) {
      steps = all;
      loop.setPaused(paused);
      void enter(prepare);
    },
    pixelAt: (far) => (2 * Math.tan((camera.fov * Math.PI) / 360) * far) / Math.max(1, el.clientHeight),
    setLazy(on) {
      lazy = on;
      poked = true;
    },
    poke() {
      poked = true;
    },
    setPixelRatio(ratio) {
      renderer.setPixelRatio(ratio ?? ownRatio);
      size = '';
    },
    setHidden(on) {
      hidden = on;
      poked = true;
    },
    setViewport(next) {
      panels.tell(next);
      poked = true;
    },
    setPaused(on) {
      paused = on;
      if (steps) loop.setPaused(on);
      if (on) portions.goOn();
    },
    // The last scene's view, which this one may still take over, came before.
    resetView: () =>
      whenBuilt(() => {
        gestures?.stop();
        orbit?.reset();
      }),
    isCustom: () => orbit?.isCustom() ?? false,
    dispose() {
      abort.abort();
      portions.drop();
      disposeScene(scene);
    },
  };
}

function noticeOver(el: HTMLElement, text: string): HTMLElement {
  const notice = document.createElement('div');
  notice.textContent = text;
  notice.setAttribute('role', 'status');
  notice.style.cssText =
    'position:absolute;left:0;top:0;width:100%;height:100%;display:flex;align-items:center;justify-content:center;color:#e8d3a0;' +
    'font:16px system-ui,sans-serif;opacity:.85;pointer-events:none';
  notice.style.letterSpacing = letterSpacing(text, 4);
  el.append(notice);
  return notice;
}
