/** What a little dragon's parts are made of. */

import { Color, DoubleSide } from 'three';
import type { BuilderKit, EggColor } from '../types.ts';

const DARK = 0x1c110b;
/**
 * Spread into the eye's dark and both irises before their colour, so all three share one gloss.
 */
const GLASS = { roughness: 0.18, clearcoat: 1, clearcoatRoughness: 0.03, envMapIntensity: 0.4 };

/**
 * Each call asks the kit for new materials. The kit of `kitFor` keeps only colour, metalness,
 * emissive, side and the transparent flag, so roughness, sheen and opacity have no effect on a
 * baked pet. The membrane's `DoubleSide` does count there: `bakeLook` adds a mirrored copy of a
 * wing piece that has it. `buildEye` lays the irises in array order, the 80% dark one first, the
 * 50% one above it.
 */
export function coats(kit: BuilderKit, { hex, gold }: EggColor) {
  // `gold` is absent for ordinary colours, which then count as not metallic.
  const polish = { roughness: gold ? 0.2 : 0.24, metalness: gold ? 0.6 : 0, clearcoat: 1, clearcoatRoughness: 0.05 };
  return {
    accent: kit.finish({ ...polish, color: hex }),
    membrane: kit.finish({
      ...polish,
      color: new Color(hex).lerp(new Color(0xffffff), 0.25),
      side: DoubleSide,
      transparent: true,
      opacity: 0.88,
    }),
    white: kit.finish({
      color: 0xfffcf7,
      roughness: 0.34,
      clearcoat: 1,
      clearcoatRoughness: 0.1,
      envMapIntensity: 0.9,
      sheen: 0.5,
      sheenColor: 0xffffff,
      sheenRoughness: 0.3,
    }),
    dark: kit.finish({ ...GLASS, color: DARK }),
    /** What light wakes at the bottom of a dark eye, from its rim to its depth. */
    iris: [0.8, 0.5].map((dark) => kit.finish({ ...GLASS, color: new Color(hex).lerp(new Color(DARK), dark) })),
    shine: kit.flat(0xffffff),
    blush: kit.finish({ color: 0xff9fb4, roughness: 0.6, transparent: true, opacity: 0.85 }),
    gold: kit.finish({
      color: 0xffd060,
      metalness: 0.9,
      roughness: 0.13,
      clearcoat: 1,
      clearcoatRoughness: 0.05,
      envMapIntensity: 3,
    }),
    belly: kit.finish({ color: 0xfff5dc, roughness: 0.32, clearcoat: 1, clearcoatRoughness: 0.1 }),
  };
}
export type Coats = ReturnType<typeof coats>;
