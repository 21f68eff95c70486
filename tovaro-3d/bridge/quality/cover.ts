/** The last picture of a scene stays on screen while the scene is built anew behind it. */

import { peekRenderer } from '../../services/gl/renderer.ts';
import { fadeOut, overRoot, PATIENCE_MS, watchTime } from '../fade.ts';
import { type BridgeState, liveScene } from '../state.ts';

const POLL_MS = 100;
const ENOUGH_CHUNKS = 4;
const LONGEST_MS = 5000;
/** The first chunks still get their shadows and plants. */
const SETTLE_MS = 450;

/** What is on screen now; null when there is nothing to keep. */
export function takePicture(s: BridgeState): HTMLCanvasElement | null {
  const scene = liveScene(s);
  const canvas = peekRenderer(s.root)?.domElement;
  if (!scene?.draw || !canvas) return null;
  try {
    scene.draw();
    const picture = document.createElement('canvas');
    picture.width = canvas.width;
    picture.height = canvas.height;
    picture.getContext('2d')!.drawImage(canvas, 0, 0);
    return picture;
  } catch {
    return null;
  }
}

export function coverWith(s: BridgeState, picture: HTMLElement): void {
  s.switching.cover?.remove();
  picture.setAttribute('aria-hidden', 'true');
  picture.style.objectFit = 'cover';
  overRoot(s.root, picture, 5);
  s.switching.cover = picture;
}

export function uncoverWhenReady(s: BridgeState): void {
  clearInterval(s.switching.coverTimer);
  const watched = watchTime(() => s.settings.paused);
  const isReady = (now: number) => {
    const { world } = s.live;
    // As long as no land comes there is nothing to build.
    if (world && !world.overviewOn() && world.isBuilding?.() === false) return true;
    if (world) return Number(world.perfStats().chunks) >= ENOUGH_CHUNKS || now >= LONGEST_MS;
    return liveScene(s)?.isBuilding?.() !== true || now >= PATIENCE_MS;
  };
  let readyAt = Number.POSITIVE_INFINITY;
  s.switching.coverTimer = window.setInterval(() => {
    const now = watched();
    if (isReady(now)) readyAt = Math.min(readyAt, now);
    if (now - readyAt < SETTLE_MS) return;
    clearInterval(s.switching.coverTimer);
    if (s.switching.cover) fadeOut(s.switching.cover);
    s.switching.cover = null;
  }, POLL_MS);
}
