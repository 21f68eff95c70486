/** The soft round glow of halos and sparkles. */

import { NoColorSpace, type Texture } from 'three';
import { lightSpot } from '../../../core/label.ts';
import { linearRgb } from '../../../core/outside.ts';
import type { BuilderKit } from '../types.ts';

export function sparkTexture(kit: BuilderKit, color: number): Texture {
  return kit.texture(`spark ${color}`, () => {
    const tint = linearRgb(color).map((channel) => Math.round(255 * channel));
    const texture = lightSpot([0, 'rgba(255,255,255,1)'], [0.3, `rgba(${tint},0.75)`], [1, `rgba(${tint},0)`]);
    // The tint is in linear light already, so that a glow shows the very colour it was asked for.
    texture.colorSpace = NoColorSpace;
    return texture;
  });
}
