/** Keeps one failing layer from taking the picture down with it. */

import type { Object3D } from 'three';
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

/**
 * Runs a step of the frame with its time; one that keeps failing is left out from then on. A step that is done for
 * each of many names the `one` it is done for: only that is left out, until another takes its place.
 */
export function createGuard(
  ctx: CityContext,
): (name: string, step: (time: number) => void, time: number, one?: object) => void {
  const strikes = new WeakMap<object, number>();
  return (name, step, time, one = step) => {
    const count = strikes.get(one) ?? 0;
    if (count >= STRIKES) return;
    try {
      step(time);
    } catch (error) {
      strikes.set(one, count + 1);
      reportOnce(ctx, name, error);
    }
  };
}

type Call = (...args: unknown[]) => unknown;

/**
 * The same layer with guarded calls. A call that fails gives what `quiet` would, or null; after a few of them the
 * layer is switched off, and what it shows goes with it.
 */
export function guarded<L extends object>(ctx: CityContext, name: string, layer: L, quiet?: L): L {
  const instead = (quiet ?? {}) as Record<string, Call | undefined>;
  const safe: Record<string, unknown> = Object.create(layer);
  let strikes = 0;
  for (const [key, call] of Object.entries(layer)) {
    if (typeof call !== 'function' || key === 'dispose') continue;
    safe[key] = (...args: unknown[]) => {
      if (strikes < STRIKES)
        try {
          return (call as Call).apply(layer, args);
        } catch (error) {
          reportOnce(ctx, name, error);
          if (++strikes === STRIKES && 'group' in layer) (layer.group as Object3D).removeFromParent();
        }
      return instead[key]?.(...args) ?? null;
    };
  }
  return safe as L;
}

/** Ends all of them, in order, whatever happens to one. */
export function disposeAll(ctx: CityContext, parts: Readonly<Record<string, object>>): void {
  for (const [name, part] of Object.entries(parts))
    try {
      (part as { dispose?(): void }).dispose?.();
    } catch (error) {
      reportOnce(ctx, name, error);
    }
}
