/** Fingers on the two floors of a home: a piece belongs to the editor of its floor, and the nearest one counts. */

import type { Raycaster } from 'three';
import type { FurnishEditor } from './context.ts';

export interface Hands {
  readonly furnishing: boolean;
  /** A tap while furnishing. */
  tap(ray: Raycaster): void;
  /** A tap at other times: true when it met a piece that is not farther than `most`. */
  pick(ray: Raycaster, most: number): boolean;
  /** A finger that may drag a piece; true when it does, until `up`. */
  down(ray: Raycaster): boolean;
  move(ray: Raycaster): void;
  up(): void;
  /** Ends the drag as if it had never begun. */
  putBack(): void;
}

export function createHands(house: () => FurnishEditor, garden: FurnishEditor): Hands {
  let dragging: FurnishEditor | undefined;

  const floorUnder = (ray: Raycaster) => (garden.covers(ray) ? garden : house());

  /** Of pieces that were only just missed, those count that stand on the floor under the finger. */
  function nearest(ray: Raycaster): FurnishEditor | undefined {
    let [best, least]: [FurnishEditor | undefined, number] = [undefined, Number.POSITIVE_INFINITY];
    for (const editor of [house(), garden]) {
      const met = editor.meets(ray);
      if (met && !met.missed && met.distance < least) [best, least] = [editor, met.distance];
    }
    if (best) return best;
    const under = floorUnder(ray);
    return under.meets(ray) ? under : undefined;
  }

  return {
    get furnishing() {
      return house().active || garden.active;
    },
    tap(ray) {
      (nearest(ray) ?? floorUnder(ray)).tap(ray);
    },
    pick: (ray, most) => nearest(ray)?.pick(ray, most) ?? false,
    down(ray) {
      const editor = nearest(ray);
      dragging = editor?.down?.(ray) ? editor : undefined;
      return dragging !== undefined;
    },
    move: (ray) => dragging?.move?.(ray),
    up() {
      dragging?.up?.();
      dragging = undefined;
    },
    putBack() {
      dragging?.putBack?.();
      dragging = undefined;
    },
  };
}
