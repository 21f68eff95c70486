/**
 * Tells when the first full picture stands: the view has answered, nothing it asked for is still on its way, it
 * has built what it was given, and nothing covers its canvas. Whatever is missing is said by name.
 */

import type { Host } from './host.ts';

export interface Picture {
  /** What had not come when the time was up; empty for a full picture. */
  missing: string[];
  /** The view's own account of itself, from its last "debug" answer. */
  state: Record<string, unknown> | null;
}

/** How often the picture must be found as it was, some frames apart, before it counts as full. */
const STEADY_ROUNDS = 4;

/** What is missing for the canvas to be seen, such as the end of a fade, a snapshot or a notice over it. */
export function coverOf(view: Window): string | undefined {
  const canvas = view.document.querySelector('canvas');
  if (!canvas?.width) return 'a drawing canvas';
  if (view.getComputedStyle(canvas).opacity !== '1') return 'a canvas that has faded in';
  const whole = canvas.getBoundingClientRect();
  for (const other of canvas.parentElement!.children) {
    if (other === canvas) continue;
    const { width, height } = other.getBoundingClientRect();
    const covers = width >= whole.width * 0.95 && height >= whole.height * 0.95;
    const { opacity, visibility, display, backgroundImage, backgroundColor } = view.getComputedStyle(other);
    const clear = backgroundImage === 'none' && /rgba\(.*, 0\)|transparent/.test(backgroundColor);
    const shown = Number(opacity) > 0.01 && visibility !== 'hidden' && display !== 'none';
    if (covers && shown && (other.tagName === 'IMG' || !clear)) return 'an uncovered canvas';
  }
  return undefined;
}

const record = (value: unknown) => (value && typeof value === 'object' ? (value as Record<string, unknown>) : {});

/** With no `rounds` the picture may still change: on a slow machine pets come and go from each look to the next. */
export async function fullPicture(
  host: Host,
  frame: HTMLIFrameElement,
  patience: number,
  rounds = STEADY_ROUNDS,
): Promise<Picture> {
  const end = performance.now() + patience;
  let state: Picture['state'] = null;
  let missing: string[] = [];
  let built = [0, 0, 0];
  let steady = 0;
  while (performance.now() < end) {
    await twoFrames(frame.contentWindow!);
    const asked = host.heard.get('needChunks');
    missing = [];
    if (!host.heard.has('ready')) missing.push('the "ready" message');
    else {
      state = (await host.state()) ?? null;
      if (!state) missing.push('an answer to "debug"');
      const outdoors = state?.mode === 'world';
      if (outdoors && !asked) missing.push('a request for chunks');
      else if (host.waiting > 0) missing.push('chunks on their way');
      const perf = record(state?.perf ?? state?.sea);
      const gl = record(state?.gl);
      if (outdoors && !state?.perf) missing.push('a city scene');
      else if (!gl.calls) missing.push('a drawn frame');
      // From high above the view shows a simpler city, and the full chunks rest.
      const high = Number(record(state?.camera).dist) > 40;
      if (perf.settled === false && !high) missing.push('chunks still being built');
      const cover = coverOf(frame.contentWindow!);
      if (cover) missing.push(cover);
      // More chunks, pets or geometries mean that the view is still building; a few come and go with every step.
      const now = [perf.chunks, perf.pets, gl.geometries].map(Number);
      const same = now.every((count, i) => !(Math.abs(count - built[i]!) > (i < 2 ? 0 : 3)));
      steady = same ? steady + 1 : 0;
      built = now;
      if (missing.length === 0 && steady < rounds) missing.push('a picture that stays as it is');
    }
    if (missing.length === 0) break;
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
  return { missing, state };
}

function twoFrames(view: Window): Promise<void> {
  return new Promise((resolve) => {
    // A view that is busy or not there must not hold up the watch.
    setTimeout(resolve, 3000);
    view.requestAnimationFrame(() => view.requestAnimationFrame(() => resolve()));
  });
}
