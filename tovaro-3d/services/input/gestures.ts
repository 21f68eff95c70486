/**
 * Reads fingers, mouse and wheel on a scene's canvas and tells the scene what the hands want of its camera, the
 * same way in every scene. The camera itself belongs to the scene.
 */

import { clamp, type Point } from '../../core/motion.ts';
import { set } from '../../core/set.ts';
import { Inertia } from './inertia.ts';

export interface GestureHandlers {
  begin?(kind: 'pan' | 'pinch' | 'wheel'): void;
  /** Pixels of a one-finger or left-button drag. */
  pan?(dx: number, dy: number): void;
  /** Come closer by the factor `f` at a point of the canvas, in its pixels. */
  zoom?(f: number, x: number, y: number): void;
  /** Radians that the camera goes round clockwise, seen from above: two fingers turn the ground, and the mouse the view. */
  rotate?(da: number): void;
  /** Pixels of two fingers pushed up or down together, or of the mouse while it turns the view; one finger tilts alike. */
  tilt?(dy: number): void;
  /**
   * A short touch that hardly moved: the scene picks what stands there. Of two at one place only the first is told: by
   * the second the view may move already, and something else be there.
   */
  tap?(event: PointerEvent): void;
  /** The second of two near each other; true when it has a meaning of its own. A third says nothing more. */
  doubleTap?(event: PointerEvent): boolean;
  /** True takes this finger for the scene itself, which then drags something with it. */
  claim?(event: PointerEvent): boolean | undefined;
  /** A claimed finger moves, farther than one slips that only touches. */
  drag?(event: PointerEvent): void;
  /** A claimed finger lets go of what it has dragged, or only touched. */
  drop?(event: PointerEvent, dragged: boolean): void;
  /**
   * Whatever the claimed finger drags goes back, without a result: a second one `pinches`, or the phone has taken the
   * finger away or was turned.
   */
  unclaim?(pinches: boolean): void;
  /** False while the camera must not move; taps are still told. */
  enabled?(): boolean;
}

/** What two fingers or the wheel hold while they move the view: where they took it and where it is now, on the page. */
export interface Hold {
  readonly from: Point;
  readonly at: Point;
}

export interface Gestures {
  /** One frame of two fingers, or of the slide after a release; tells whether that still runs. */
  tick(dt: number): boolean;
  /** Ends the slide, for a scene that takes over its camera. */
  stop(): void;
  /** Whether a finger or button is down. */
  busy(): boolean;
  pointers(): number;
  /** Stays the same record until something else is held; null when nothing is. */
  held(): Hold | null;
}

const TAP_PX = 12;
const TAP_MS = 600;
/** Whoever taps twice out of habit comes down again within this time, and so near. */
const AGAIN_MS = 300;
const AGAIN_PX = 24;
/** Whoever means to tap twice looks less closely where. */
const DOUBLE_PX = 40;
/** No slide is seen for longer. */
const SLIDE_MS = 500;
/** Fingers closer together than this give no sound ratio. */
const PINCH_PX = 8;
/** Below this distance the line through two fingers wobbles too much to turn by. */
const TWIST_PX = 60;
/** A larger turn within a sixtieth of a second is noise. */
const TWIST_RAD = 0.35;
const MOUSE_TURN = 0.006;
/** What browsers mean by a wheel step that is told in lines. */
const LINE_PX = 16;
/** Browsers tell of a trackpad's pinch as of a wheel with the Ctrl key: a hundred for each factor of e. */
const TRACKPAD = 0.01;

interface Touch extends Point {
  time: number;
}

interface Finger extends Point {
  /** Where and when it came down, as long as it may be a tap. */
  press: Touch | null;
}

interface Pair extends Point {
  distance: number;
  angle: number;
  time: number;
}

function pairOf(a: Point, b: Point, time: number): Pair {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, distance: Math.hypot(dx, dy), angle: Math.atan2(dy, dx), time };
}

/** The line through two fingers has no direction: the change of its angle folds into −π/2 … π/2. */
function lineTurn(from: number, to: number): number {
  const turn = to - from;
  return turn - Math.PI * Math.round(turn / Math.PI);
}

/** What a pair has done since it was another one, in pixels where nothing else is said. */
function compare(old: Pair, now: Pair) {
  const turn = lineTurn(old.angle, now.angle);
  const push = now.y - old.y;
  const spread = Math.abs(now.distance - old.distance);
  const twist = Math.abs(turn) * now.distance;
  return { turn, push, spread, twist, most: Math.max(Math.hypot(now.x - old.x, push), spread, twist) };
}

const isWide = (): boolean => innerWidth > innerHeight;

export function createGestures(canvas: HTMLElement, handlers: GestureHandlers, signal: AbortSignal): Gestures {
  const fingers = new Map<number, Finger>();
  const inertia = new Inertia();
  const enabled = () => handlers.enabled?.() !== false;
  let claimed = false;
  let panning = false;
  let mouseTurns = false;
  /** How the page lay when the first finger came down. */
  let wide = false;
  /** The finger came down to halt the view. */
  let halts = false;
  let letGoAt = 0;
  /** Where the first of the last taps at one place came down, and when the last of them was over. */
  let last: Touch | null = null;
  /** It was the second of two, and had a meaning of its own. */
  let doubled = false;
  /** The first two fingers: as they came, as they were in the last frame, and when one of them has moved since. */
  let start: Pair | null = null;
  let pair: Pair | null = null;
  let movedAt = 0;
  let pinching = false;
  let hold: Hold | null = null;
  /** The hands have let go, and a frame has passed since. */
  let over = false;

  const zoomBy = (factor: number) => {
    const box = canvas.getBoundingClientRect();
    const { x, y } = hold!.at;
    handlers.zoom?.(factor, x - box.left, y - box.top);
  };

  const takePair = (time: number): Pair | null => {
    const [a, b] = fingers.values();
    return a && b ? pairOf(a, b, time) : null;
  };

  function take({ x, y }: Point): void {
    hold = { from: { x, y }, at: { x, y } };
    over = false;
  }

  function beginPinch(from: Pair): void {
    pinching = true;
    for (const finger of fingers.values()) finger.press = null;
    inertia.forget();
    take(from);
    handlers.begin?.('pinch');
  }

  function onDown(event: PointerEvent): void {
    const spot = { x: event.clientX, y: event.clientY };
    if (fingers.size === 0) {
      // A mouse points at what it clicks, though the wheel's last notch may still glide on. Where frames fail to come,
      // the picture stands, and a tap is one.
      halts = inertia.isFast() && event.timeStamp - letGoAt < SLIDE_MS && event.pointerType !== 'mouse';
      inertia.stop();
      pinching = panning = over = false;
      hold = null;
      wide = isWide();
      mouseTurns = event.pointerType === 'mouse' && (event.button === 2 || event.shiftKey);
      claimed = handlers.claim?.(event) === true;
    }
    try {
      canvas.setPointerCapture(event.pointerId);
    } catch {
      // The finger has already gone again; its moves over the canvas still arrive.
    }
    fingers.set(event.pointerId, { ...spot, press: pinching ? null : { ...spot, time: event.timeStamp } });
    if (fingers.size !== 2) return;
    start = pair = takePair(event.timeStamp)!;
    movedAt = 0;
    if (claimed) handlers.unclaim?.(true);
    if (claimed || pinching) beginPinch(pair);
    claimed = false;
  }

  function onMove(event: PointerEvent): void {
    const finger = fingers.get(event.pointerId);
    if (!finger) return;
    const dx = event.clientX - finger.x;
    const dy = event.clientY - finger.y;
    finger.x = event.clientX;
    finger.y = event.clientY;
    const { press } = finger;
    if (press && Math.hypot(finger.x - press.x, finger.y - press.y) > TAP_PX) finger.press = null;
    if (claimed) {
      if (!finger.press) handlers.drag?.(event);
    } else if (pair) movedAt = event.timeStamp;
    else moveOne(finger, dx, dy, event.timeStamp);
  }

  /**
   * What two fingers have done since the last frame. Browsers tell of one after the other: in between, two that are
   * pushed together look like two that turn.
   */
  function movePair(): void {
    if (!start || !pair || movedAt === 0) return;
    const old = pair;
    const now = takePair(movedAt)!;
    pair = now;
    movedAt = 0;
    // Until they have moved, each may still be a tap.
    if (!pinching && compare(start, now).most <= TAP_PX) return;
    if (!pinching) beginPinch(old);
    // A scene may have taken its camera over in the middle.
    if (!hold) take(old);
    set(hold!.at, { x: now.x, y: now.y });
    if (!enabled()) return;
    const { turn, push, spread, twist } = compare(old, now);
    if (Math.abs(push) > spread + twist) {
      handlers.tilt?.(push);
      inertia.record(now.time, { tilt: push });
      return;
    }
    const zoom = Math.min(old.distance, now.distance) > PINCH_PX ? Math.log(now.distance / old.distance) : 0;
    if (zoom !== 0) zoomBy(Math.exp(zoom));
    const noise = Math.abs(turn) > TWIST_RAD * Math.max(1, (now.time - old.time) * 0.06);
    // The ground goes with the fingers, so the camera goes the other way.
    const round = noise || now.distance <= TWIST_PX ? 0 : -turn;
    if (round !== 0) handlers.rotate?.(round);
    inertia.record(now.time, { zoom, turn: round });
  }

  function moveOne({ press }: Finger, dx: number, dy: number, time: number): void {
    // The finger left behind by a pinch must not make the view jump.
    if (pinching) return;
    if (!panning) {
      if (press) return;
      panning = true;
      if (enabled()) handlers.begin?.('pan');
      return;
    }
    if (!enabled()) return;
    if (mouseTurns) {
      handlers.rotate?.(dx * MOUSE_TURN);
      handlers.tilt?.(dy);
      inertia.record(time, { turn: dx * MOUSE_TURN, tilt: dy });
    } else {
      handlers.pan?.(dx, dy);
      inertia.record(time, { x: dx, y: dy });
    }
  }

  /** How far from the last tap this one came down, if that has only just been. */
  function again({ x, y, time }: Touch, ended: number): number {
    const away = last && time - last.time <= AGAIN_MS ? Math.hypot(x - last.x, y - last.y) : Number.POSITIVE_INFINITY;
    if (last && away < AGAIN_PX) last.time = ended;
    else last = { x, y, time: ended };
    return away;
  }

  function tap(event: PointerEvent, press: Touch): void {
    const away = again(press, event.timeStamp);
    if (doubled && away < DOUBLE_PX) return;
    doubled = away < DOUBLE_PX && handlers.doubleTap?.(event) === true;
    if (!doubled && away >= AGAIN_PX) handlers.tap?.(event);
  }

  function letGo(event: PointerEvent, { press }: Finger): void {
    if (event.type === 'pointercancel' || (press && again(press, event.timeStamp) < AGAIN_PX))
      handlers.unclaim?.(false);
    else handlers.drop?.(event, !press);
  }

  function onUp(event: PointerEvent): void {
    movePair();
    const finger = fingers.get(event.pointerId);
    if (!finger) return;
    fingers.delete(event.pointerId);
    start = pair = takePair(event.timeStamp);
    if (pair && pinching) take(pair);
    const cancelled = event.type === 'pointercancel';
    const { press } = finger;
    const tapped = !claimed && !cancelled && !halts && press && event.timeStamp - press.time <= TAP_MS;
    if (tapped) tap(event, press);
    if (fingers.size > 0) return;
    if (claimed) {
      claimed = false;
      letGo(event, finger);
    } else if (tapped || cancelled || !enabled()) stop();
    else {
      letGoAt = event.timeStamp;
      inertia.release(letGoAt);
    }
  }

  /** On a page that was turned, fingers are elsewhere without having moved: whatever they did is over. */
  function onTurn(): void {
    if (fingers.size === 0 || wide === isWide()) return;
    if (claimed) handlers.unclaim?.(false);
    claimed = false;
    fingers.clear();
    start = pair = null;
    stop();
  }

  function onWheel(event: WheelEvent): void {
    event.preventDefault();
    if (!enabled()) return;
    handlers.begin?.('wheel');
    take({ x: event.clientX, y: event.clientY });
    const unit = [1, LINE_PX, canvas.clientHeight][event.deltaMode] ?? 1;
    const way = -event.deltaY * unit;
    if (event.ctrlKey) {
      zoomBy(Math.exp(clamp(way * TRACKPAD, -0.25, 0.25)));
      return;
    }
    const step = clamp(way * 0.0016, -0.5, 0.5);
    zoomBy(Math.exp(0.55 * step));
    inertia.nudgeZoom(4.5 * step);
  }

  function tick(dt: number): boolean {
    movePair();
    if (fingers.size > 0) return false;
    if (over || !enabled()) stop();
    over = !inertia.running;
    if (over) return false;
    const { x, y, zoom, turn, tilt } = inertia.glide(dt);
    if (x !== 0 || y !== 0) handlers.pan?.(x, y);
    if (zoom !== 0) zoomBy(Math.exp(zoom));
    if (turn !== 0) handlers.rotate?.(turn);
    if (tilt !== 0) handlers.tilt?.(tilt);
    return inertia.running;
  }

  function stop(): void {
    inertia.stop();
    hold = null;
  }

  // Without this the web view takes a drag for scrolling and cancels the pointer.
  canvas.style.touchAction = 'none';
  canvas.addEventListener('pointerdown', onDown, { signal });
  canvas.addEventListener('pointermove', onMove, { signal });
  canvas.addEventListener('pointerup', onUp, { signal });
  canvas.addEventListener('pointercancel', onUp, { signal });
  addEventListener('resize', onTurn, { signal });
  canvas.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  canvas.addEventListener('wheel', onWheel, { signal, passive: false });

  return { tick, stop, busy: () => fingers.size > 0, pointers: () => fingers.size, held: () => hold };
}
