/** A small chart for tests: real layers over tiles that the test lays, without the frame. */

import type { Outside } from '../../core/outside.ts';
import { drawNothing } from '../../core/test-drawing.ts';
import type { SeaSceneOptions } from './api.ts';
import type { SeaContext } from './context.ts';
import { createLayers } from './layers.ts';
import { createContext } from './scene.ts';
import { parseSummary } from './summary.ts';

drawNothing();

export interface TestChart {
  ctx: SeaContext;
  /** Looks straight down on a place from a height; the picture is 400 pixels wide and high. */
  lookAt(x: number, z: number, height: number): void;
  /** The pixel of the page at which a place in the world shows. */
  pixelOf(x: number, height: number, z: number): [x: number, y: number];
  dispose(): void;
}

/** Rows are the letters of the tiles; all below and beside them is deep water. */
export function openChart(more: Outside = {}, rows: string[] = [], opts: SeaSceneOptions = {}): TestChart {
  const el = document.createElement('div');
  el.style.cssText = 'width:400px;height:400px;position:absolute;left:20px;top:10px';
  document.body.append(el);
  const sea = { city: 'THA', scene: 'THA~sea', width: 640, height: 640 };
  const ctx = createContext(el, parseSummary({ sea, ...more })!, { quality: 'low', ...opts })!;
  Object.assign(ctx.layers, createLayers(ctx));
  ctx.grid.put({ x0: 0, y0: 0, rows });
  const { camera, canvas } = ctx.stage;
  Object.assign(canvas.style, { width: '400px', height: '400px' });
  return {
    ctx,
    lookAt(x, z, height) {
      camera.position.set(x, height, z);
      camera.up.set(0, 0, -1);
      camera.lookAt(x, 0, z);
      camera.aspect = 1;
      camera.updateProjectionMatrix();
      camera.updateMatrixWorld();
    },
    pixelOf(x, height, z) {
      const { left, top } = canvas.getBoundingClientRect();
      const at = ctx.target.clone().set(x, height, z).project(camera);
      return [left + 200 * (at.x + 1), top + 200 * (1 - at.y)];
    },
    dispose() {
      ctx.stage.dispose();
      el.remove();
    },
  };
}
