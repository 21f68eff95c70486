/*
 * Loads the page in a frame, asks it for sound before any gesture, then taps it through the
 * browser's debugging protocol. The states the page posts must come in order: ready, suspended,
 * running.
 */
import { expect, test } from 'vitest';
import { cdp } from 'vitest/browser';

/** Where a point of this window lies in the browser's page, through all the frames around it. */
function inPage(x: number, y: number): { x: number; y: number } {
  // Works outward frame by frame. A frame laid out 400 wide but shown 200 wide has scale 0.5, so x
  // = 100 inside it lies at left + 50 outside.
  let at = { x, y };
  for (let frame = window.frameElement; frame; frame = frame.ownerDocument.defaultView!.frameElement) {
    const { left, top, width } = frame.getBoundingClientRect();
    const scale = width / (frame as HTMLElement).offsetWidth;
    at = { x: left + at.x * scale, y: top + at.y * scale };
  }
  return at;
}

test('the first touch of a finger lets the town sound', async () => {
  const told: unknown[] = [];
  const frame = document.createElement('iframe');
  // What other tests have touched before does not count in here.
  frame.allow = "autoplay 'none'";
  frame.style.cssText = 'position:absolute;left:0;top:0;width:200px;height:200px';
  window.addEventListener('message', ({ source, data }) => {
    if (source === frame.contentWindow) told.push(data.type === 'audio' ? data.state : data.type);
  });
  frame.src = '/tovaro-3d/index.html';
  document.body.append(frame);
  await expect.poll(() => told).toContain('ready');
  frame.contentWindow!.postMessage({ quil: ['audio', { mute: false }] }, '*');
  // Must come before the touch: the engine tells "running" only after it has told "suspended".
  await expect.poll(() => told).toContain('suspended');

  const touch = (type: 'touchStart' | 'touchEnd') =>
    cdp().send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchStart' ? [inPage(100, 100)] : [] });
  await touch('touchStart');
  await touch('touchEnd');
  await expect.poll(() => told).toContain('running');
  frame.remove();
});
