/**
 * Reads fingers, mouse and wheel on a scene's canvas and tells the scene what the hands want of its camera, the
 * same way in every scene. The camera itself belongs to the scene.
 */

import { clamp, type Point } from '../../core/motion.ts';
import { Inertia } from './inertia.ts';

export interface GestureHandlers {
  begin?(kind: 'pan' | 'pinch' | 'wheel'): void;
  /** Pixels of a one-finger or left-button drag. */
  pan?(dx: number, dy: number): void;
  /** Come closer by the factor `f` at a point of the canvas, in its pixels. */
  zoom?(f: number, x: number, y: number): void;
  /** Radians of a two-finger twist or of a turn with the mouse. */
  rotate?(da: number): void;
  /** Pixels of two fingers pushed together, or of the mouse while it turns the view. */
  tilt?(dy: number): void;
  /** A short touch that hardly moved: the scene picks what stands there. */
  tap?(event: PointerEvent): void;
  /** True takes this finger for the scene itself, which then drags something with it. */
  claim?(event: PointerEvent): boolean | undefined;
  /** A second finger has come, and two mean the view: whatever the claimed one drags goes back, without a result. */
  unclaim?(): void;
  /** False while the camera must not move; taps are still told. */
  enabled?(): boolean;
}

export interface Gestures {
  /** One frame of the slide after a release; tells whether it still runs. */
  tick(dt: number): boolean;
  /** Ends the slide, for a scene that takes over its camera. */
  stop(): void;
  /** Whether a finger or button is down. */
  busy(): boolean;
  pointers(): number;
}

const TAP_PX = 12;
const TAP_MS = 600;
/** Fingers closer together than this give no sound ratio. */
const PINCH_PX = 8;
/** Below this distance the line through two fingers wobbles too much to turn by. */
const TWIST_PX = 60;
/** A larger turn within one event is noise. */
const TWIST_RAD = 0.35;
/** Two fingers tilt only while they neither spread nor turn. */
const CALM = 0.012;
const MOUSE_TURN = 0.006;
/** What browsers mean by a wheel step that is told in lines. */
const LINE_PX = 16;

interface Pair extends Point {
  distance: number;
  angle: number;
}

function pairOf(a: Point, b: Point): Pair {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, distance: Math.hypot(dx, dy), angle: Math.atan2(dy, dx) };
}

/** The line through two fingers has no direction: the change of its angle folds into −π/2 … π/2. */
function lineTurn(from: number, to: number): number {
  const turn = to - from;
  return turn - Math.PI * Math.round(turn / Math.PI);
}

export function createGestures(canvas: HTMLElement, handlers: GestureHandlers, signal: AbortSignal): Gestures {
  const pointers = new Map<number, Point>();
  const inertia = new Inertia();
  const enabled = () => handlers.enabled?.() !== false;
  let down = { x: 0, y: 0, time: 0 };
  let moved = 0;
  let multi = false;
  let claimed = false;
  let panning = false;
  let mouseTurns = false;
  let pair: Pair | null = null;
  let zoomAt: Point = { x: 0, y: 0 };

  const onCanvas = (x: number, y: number): Point => {
    const box = canvas.getBoundingClientRect();
    return { x: x - box.left, y: y - box.top };
  };

  const takePair = (): Pair | null => {
    const [a, b] = pointers.values();
    return a && b ? pairOf(a, b) : null;
  };

  function onDown(event: PointerEvent): void {
    const spot = { x: event.clientX, y: event.clientY };
    if (pointers.size === 0) {
      inertia.stop();
      moved = 0;
      multi = panning = false;
      pair = null;
      down = { ...spot, time: event.timeStamp };
      mouseTurns = event.pointerType === 'mouse' && (event.button === 2 || event.shiftKey);
      claimed = handlers.claim?.(event) === true;
    }
    try {
      canvas.setPointerCapture(event.pointerId);
    } catch {
      // The finger has already gone again; its moves over the canvas still arrive.
    }
    pointers.set(event.pointerId, spot);
    if (pointers.size === 2) {
      if (claimed) handlers.unclaim?.();
      claimed = false;
      multi = true;
      pair = takePair();
      inertia.forget();
      handlers.begin?.('pinch');
    }
  }

  function onMove(event: PointerEvent): void {
    const last = pointers.get(event.pointerId);
    if (!last) return;
    const dx = event.clientX - last.x;
    const dy = event.clientY - last.y;
    last.x = event.clientX;
    last.y = event.clientY;
    if (claimed) return;
    if (pair) movePair(pair, event.timeStamp);
    else moveOne(dx, dy, event);
  }

  function movePair(old: Pair, time: number): void {
    const now = takePair()!;
    pair = now;
    moved = 99;
    if (!enabled()) return;
    const angle = lineTurn(old.angle, now.angle);
    const turn = Math.abs(angle) > TWIST_RAD ? 0 : angle;
    const factor = old.distance > PINCH_PX && now.distance > PINCH_PX ? now.distance / old.distance : 1;
    const zoom = Math.log(factor);
    const push = now.y - old.y;
    if (zoom !== 0) {
      zoomAt = onCanvas(now.x, now.y);
      handlers.zoom?.(factor, zoomAt.x, zoomAt.y);
    }
    const twists = now.distance > TWIST_PX && turn !== 0;
    if (twists) handlers.rotate?.(turn);
    const tilts = Math.abs(zoom) < CALM && Math.abs(turn) < CALM && push !== 0;
    if (tilts) handlers.tilt?.(push);
    inertia.record(time, { zoom, turn: twists ? turn : 0, tilt: tilts ? push : 0 });
  }

  function moveOne(dx: number, dy: number, event: PointerEvent): void {
    moved = Math.max(moved, Math.hypot(event.clientX - down.x, event.clientY - down.y));
    // The finger left behind by a pinch must not make the view jump.
    if (multi) return;
    if (!panning) {
      if (moved <= TAP_PX) return;
      panning = true;
      if (enabled()) handlers.begin?.('pan');
      return;
    }
    if (!enabled()) return;
    if (mouseTurns) {
      handlers.rotate?.(dx * MOUSE_TURN);
      handlers.tilt?.(dy);
      inertia.record(event.timeStamp, { turn: dx * MOUSE_TURN, tilt: dy });
    } else {
      handlers.pan?.(dx, dy);
      inertia.record(event.timeStamp, { x: dx, y: dy });
    }
  }

  function onUp(event: PointerEvent): void {
    if (!pointers.delete(event.pointerId)) return;
    if (pointers.size > 0) {
      pair = takePair();
      return;
    }
    pair = null;
    if (claimed) {
      claimed = false;
      return;
    }
    const cancelled = event.type === 'pointercancel';
    const tapped = !cancelled && !multi && !panning && moved <= TAP_PX && event.timeStamp - down.time <= TAP_MS;
    if (tapped) handlers.tap?.(event);
    else if (cancelled || !enabled()) inertia.stop();
    else inertia.release(event.timeStamp);
  }

  function onWheel(event: WheelEvent): void {
    event.preventDefault();
    if (!enabled()) return;
    handlers.begin?.('wheel');
    const unit = [1, LINE_PX, canvas.clientHeight][event.deltaMode] ?? 1;
    const step = -clamp(event.deltaY * unit * 0.0016, -0.5, 0.5);
    zoomAt = onCanvas(event.clientX, event.clientY);
    handlers.zoom?.(Math.exp(0.55 * step), zoomAt.x, zoomAt.y);
    inertia.nudgeZoom(4.5 * step);
  }

  function tick(dt: number): boolean {
    if (!inertia.running || pointers.size > 0) return false;
    if (!enabled()) {
      inertia.stop();
      return false;
    }
    const { x, y, zoom, turn, tilt } = inertia.speed;
    if (x !== 0 || y !== 0) handlers.pan?.(x * dt, y * dt);
    if (zoom !== 0) handlers.zoom?.(Math.exp(zoom * dt), zoomAt.x, zoomAt.y);
    if (turn !== 0) handlers.rotate?.(turn * dt);
    if (tilt !== 0) handlers.tilt?.(tilt * dt);
    inertia.decay(dt);
    return inertia.running;
  }

  // Without this the web view takes a drag for scrolling and cancels the pointer.
  canvas.style.touchAction = 'none';
  canvas.addEventListener('pointerdown', onDown, { signal });
  canvas.addEventListener('pointermove', onMove, { signal });
  canvas.addEventListener('pointerup', onUp, { signal });
  canvas.addEventListener('pointercancel', onUp, { signal });
  canvas.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  canvas.addEventListener('wheel', onWheel, { signal, passive: false });

  return { tick, stop: () => inertia.stop(), busy: () => pointers.size > 0, pointers: () => pointers.size };
}
