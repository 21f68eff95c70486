/** Keeps one failing layer from taking the picture down with it. */

import type { CityContext } from './context.ts';

const reported = new WeakMap<CityContext, Set<string>>();

/** Tells the host and the console about a failure, the first time it happens in this scene. */
export function reportOnce(ctx: CityContext, name: string, error: unknown): void {
  const known = reported.get(ctx) ?? new Set();
  reported.set(ctx, known);
  if (known.has(name)) return;
  known.add(name);
  console.error(`The city's ${name} failed:`, error);
  ctx.opts.onError?.(`LAYER_FAILED:${name}`);
}

const STRIKES = 3;

/** Runs a step of the frame; one that keeps failing is left out from then on. */
export function createGuard(ctx: CityContext): (name: string, step: () => void) => void {
  const strikes = new Map<string, number>();
  return (name, step) => {
    const count = strikes.get(name) ?? 0;
    if (count >= STRIKES) return;
    try {
      step();
    } catch (error) {
      strikes.set(name, count + 1);
      reportOnce(ctx, name, error);
    }
  };
}
