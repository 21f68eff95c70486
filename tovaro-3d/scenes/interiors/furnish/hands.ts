/** Fingers on the two floors of a home: a piece belongs to the editor of its floor, and the nearest one counts. */

import type { Raycaster } from 'three';
import type { FurnishEditor, Meeting } from './context.ts';

export interface Hands {
  readonly furnishing: boolean;
  meets(ray: Raycaster): Meeting | null;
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

/** The editors of both floors; the house may get another one. */
export interface Floors {
  house: FurnishEditor;
  readonly garden: FurnishEditor;
}

const floorUnder = ({ house, garden }: Floors, ray: Raycaster) => (garden.covers(ray) ? garden : house);

/** Of pieces that were only just missed, those count that stand on the floor under the finger. */
function nearest(floors: Floors, ray: Raycaster): FurnishEditor | undefined {
  let [best, least]: [FurnishEditor | undefined, number] = [undefined, Number.POSITIVE_INFINITY];
  for (const editor of [floors.house, floors.garden]) {
    const met = editor.meets(ray);
    if (met && !met.missed && met.distance < least) [best, least] = [editor, met.distance];
  }
  if (best) return best;
  const under = floorUnder(floors, ray);
  return under.meets(ray) ? under : undefined;
}

export function createHands(floors: Floors): Hands {
  let dragging: FurnishEditor | undefined;
  return {
    get furnishing() {
      return floors.house.isActive() || floors.garden.isActive();
    },
    meets: (ray) => nearest(floors, ray)?.meets(ray) ?? null,
    tap: (ray) => (nearest(floors, ray) ?? floorUnder(floors, ray)).tap(ray),
    pick: (ray, most) => nearest(floors, ray)?.pick(ray, most) ?? false,
    down(ray) {
      const editor = nearest(floors, ray);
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
