/** The card that hides a change of scene until the new one can be seen. */

import { set } from '../core/set.ts';
import { peekRenderer, warmPending, warmStep } from '../services/gl/renderer.ts';
import { letterSpacing } from '../services/text/text.ts';

/** Enough for the chunks around the camera to be built. */
const LEAST_FRAMES = 12;
const LONGEST_MS = 5000;
/** A scene that never comes to stand may not keep its player out. */
export const PATIENCE_MS = 60_000;
/** A longer gap between two looks is a rest. */
const LONGEST_FRAME_MS = 2000;
const FADE_MS = 350;

/** Covers the whole root; `level` puts it above the canvas and other covers. */
export function overRoot(root: HTMLElement, element: HTMLElement, level: number): void {
  if (getComputedStyle(root).position === 'static') root.style.position = 'relative';
  set(element.style, {
    position: 'absolute',
    top: '0',
    left: '0',
    width: '100%',
    height: '100%',
    zIndex: String(level),
    pointerEvents: 'none',
    transition: `opacity ${FADE_MS}ms ease-out`,
  });
  root.append(element);
}

export function fadeOut(element: HTMLElement): void {
  set(element.style, { opacity: '0', pointerEvents: 'none' });
  setTimeout(() => element.remove(), FADE_MS + 50);
}

/** What goes on under a card. */
interface Doing {
  /** Whether the scene is still to come. */
  isBuilding(): boolean;
  isPaused(): boolean;
}

export function sceneFade(root: HTMLElement, doing: Doing, title = '', subtitle = ''): HTMLElement {
  const card = document.createElement('div');
  set(card.style, {
    display: 'grid',
    justifyItems: 'center',
    alignContent: 'center',
    gap: '10px',
    textAlign: 'center',
    color: '#f6ead2',
    font: '14px system-ui, sans-serif',
    background: 'radial-gradient(circle at 50% 42%, #4a3322, #1d130c)',
  });
  if (title || subtitle) card.setAttribute('role', 'status');
  if (title)
    line(card, title, {
      font: '800 22px system-ui, sans-serif',
      letterSpacing: letterSpacing(title, 6),
      textShadow: '0 2px 12px #000a',
    });
  if (subtitle) line(card, subtitle, { letterSpacing: letterSpacing(subtitle, 3), opacity: '0.8' });
  card.append(dots());
  overRoot(root, card, 50);
  // Nobody may tap what he does not see yet.
  set(card.style, { pointerEvents: 'auto', userSelect: 'none', webkitUserSelect: 'none' });
  liftWhenSeen(root, card, doing);
  return card;
}

/** How long the player has been looking, in ms: nobody does while the page or the phone rests. */
export function watchTime(isPaused: () => boolean): () => number {
  let passed = 0;
  let last = performance.now();
  return () => {
    const now = performance.now();
    if (!isPaused() && !document.hidden) passed += Math.min(now - last, LONGEST_FRAME_MS);
    last = now;
    return passed;
  };
}

/** Lifts the card once there is something to see under it. */
function liftWhenSeen(root: HTMLElement, card: HTMLElement, { isBuilding, isPaused }: Doing): void {
  const watched = watchTime(isPaused);
  let frames = 0;
  const frame = () => {
    if (!card.isConnected) return;
    const passed = watched();
    if (isPaused()) {
      requestAnimationFrame(frame);
      return;
    }
    frames++;
    const renderer = peekRenderer(root);
    // An interior starts drawing only when its shaders are ready, and nobody else finishes them meanwhile.
    if (renderer) warmStep(renderer, 8);
    const hidden = renderer?.domElement.style.opacity === '0';
    const early = frames < LEAST_FRAMES || warmPending() || hidden;
    if ((early && passed < LONGEST_MS) || (isBuilding() && passed < PATIENCE_MS)) requestAnimationFrame(frame);
    else fadeOut(card);
  };
  requestAnimationFrame(frame);
}

function line(card: HTMLElement, text: string, style: Partial<CSSStyleDeclaration>): void {
  const element = document.createElement('div');
  element.textContent = text;
  Object.assign(element.style, style);
  card.append(element);
}

const LOW = { transform: 'none', opacity: 0.35, easing: 'ease' };
const BOUNCE = [LOW, { ...LOW, transform: 'translateY(-6px)', opacity: 1, offset: 0.4 }, { ...LOW, offset: 0.8 }, LOW];

/** Three dots that keep bouncing while the page is busy building. Apps may forbid the page to write style sheets. */
function dots(): HTMLElement {
  const row = document.createElement('div');
  set(row.style, { display: 'grid', gridAutoFlow: 'column', gap: '8px' });
  for (const delay of [0, 150, 300]) {
    const dot = document.createElement('i');
    set(dot.style, { width: '7px', height: '7px', borderRadius: '50%', background: '#e8c25a' });
    dot.animate(BOUNCE, { duration: 1000, delay, iterations: Number.POSITIVE_INFINITY });
    row.append(dot);
  }
  return row;
}
