/** Keeps one failing layer from taking the picture down with it. */

import type { Object3D } from 'three';
import { STRIKES } from '../../services/gl/guard.ts';
import type { CityContext } from './context.ts';

type Call = (...args: unknown[]) => unknown;

/**
 * A layer whose calls are guarded. One that fails gives what `quiet` would, or null; after a few of them the layer is
 * switched off, and what it shows goes with it.
 */
export function guarded<L extends object>({ guard }: CityContext, name: string, layer: L, quiet?: L): L {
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
          guard.report(name, error);
          if (++strikes === STRIKES && 'group' in layer) (layer.group as Object3D).removeFromParent();
        }
      return instead[key]?.(...args) ?? null;
    };
  }
  return safe as L;
}

/** Ends all of them, in order, whatever happens to one. */
export function disposeAll({ guard }: CityContext, parts: Readonly<Record<string, object>>): void {
  for (const [name, part] of Object.entries(parts))
    try {
      (part as { dispose?(): void }).dispose?.();
    } catch (error) {
      guard.report(name, error);
    }
}
