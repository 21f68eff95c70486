/** The city's shared record with all its layers, for tests that step one concern without the frame loop. */

import type { Quality } from '../../core/quality.ts';
import { parseCity } from '../../model/city.ts';
import type { CityModel } from '../../model/types.ts';
import type { CitySceneOptions } from './api.ts';
import type { CityContext } from './context.ts';
import { createLayers } from './layers.ts';
import { createContext } from './scene.ts';

/** A city of grass, or of what `tile` says, with further records of the summary. */
export function meadow(
  width: number,
  height: number,
  more: Record<string, unknown> = {},
  tile: (x: number, y: number) => string = () => 'g',
): CityModel {
  const tiles = Array.from({ length: height }, (_, y) => Array.from({ length: width }, (_, x) => tile(x, y)).join(''));
  return parseCity({ city: { iso3: 'THA', width, height, tiles }, ...more });
}

/** One element serves all: every other would get a renderer of its own. */
const el = document.createElement('div');
el.style.cssText = 'width:64px;height:64px';
document.body.append(el);

export function testContext(
  city: CityModel,
  quality: Quality = 'medium',
  options: Partial<CitySceneOptions> = {},
): CityContext {
  const ctx = createContext(el, city, { quality, ...options } as CitySceneOptions)!;
  Object.assign(
    ctx.layers,
    createLayers(ctx, () => {}),
  );
  return ctx;
}
