/** What the host's panels cover. The picture glides out of their way in every scene alike: when a sheet opens, nothing leaps. */

import { clamp, lerp } from '../../core/motion.ts';
import { finite, isRecord } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { ViewInsets } from '../../model/types.ts';

/** The share of the way that is left after a second. */
const LEFT = 0.001;
/** So near, in pixels, it has arrived. */
const NEAR = 0.3;
const SIDES = ['top', 'bottom', 'left', 'right'] as const;

export interface Panels {
  /** As the host told it last. */
  readonly told: Readonly<ViewInsets>;
  /** As far as the picture has gone along. */
  readonly insets: ViewInsets;
  /** How much of the picture's height is its own: 1 without panels above or below, 0 with them. */
  readonly bare: number;
  tell(next: unknown): void;
  /** Once in a frame: whether the picture still moves. */
  glide(dt: number): boolean;
}

const none = (): ViewInsets => ({ top: 0, bottom: 0, left: 0, right: 0 });

export const shareLeft = (dt: number): number => clamp(LEFT ** dt, 0, 1);

export function createPanels(): Panels {
  const [told, insets] = [none(), none()];
  const wanted = () => Number(told.top + told.bottom === 0);
  let bare = 1;
  /** Nobody has seen a picture that could leap. */
  let unseen = true;
  let still = true;

  function arrive(): void {
    set(insets, told);
    bare = wanted();
    still = true;
  }

  return {
    told,
    insets,
    get bare() {
      return bare;
    },
    tell(next) {
      for (const side of SIDES)
        told[side] = Math.max(0, finite(isRecord<ViewInsets>(next) ? next[side] : undefined, told[side]));
      still = false;
      if (unseen) arrive();
    },
    glide(dt) {
      unseen = false;
      if (still) return false;
      const left = shareLeft(dt);
      for (const side of SIDES) insets[side] = lerp(told[side], insets[side], left);
      bare = lerp(wanted(), bare, left);
      if (SIDES.every((side) => Math.abs(insets[side] - told[side]) < NEAR)) arrive();
      return true;
    },
  };
}
