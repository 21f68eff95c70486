/** What shines by itself: lanterns, lamps and the windows of those who are at home. */

import type { Material } from 'three';
import { linearRgb } from '../../core/outside.ts';
import type { Tint } from '../../core/triangles.ts';
import { nightGlow, shining } from './night-glow.ts';

/** A colour on a material of its own. */
export interface Finish {
  material: Material;
  tint: Tint;
}

/** A plain colour, or one with a finish such as `glow(0xffd890)`. */
export type Paint = number | Finish;

/** A part that shines in its own colour, weakly by day and about three times as strongly at night. */
export const glow = (colour: number, strength = 0.8): Finish => ({
  material: nightGlow,
  tint: shining(linearRgb(colour), strength),
});

const DARK_GLASS = 0x3a3430;
/** Lamplight behind curtains: dimmer and redder than the lamps outside. */
const litGlass: Finish = { material: nightGlow, tint: [0.5, 0.42, 0.34] };

/** Window glass: dark by day, and lit at night where somebody is at home. */
export const glass = (lit: boolean): Paint => (lit ? litGlass : DARK_GLASS);
