/** The whole chart in one picture: islands, port and the near sea, in the part that the host's panels leave free. */

import { PerspectiveCamera, Vector3 } from 'three';
import type { ViewInsets } from '../../../model/types.ts';
import type { SeaContext } from '../context.ts';
import { pitchOf } from './view.ts';

/** Pixels around the outermost places: their names reach beyond them. */
const MARGIN = 44;
const STEPS = 6;

/** What has to be seen. */
function placesOf({ summary, centre }: SeaContext): Vector3[] {
  const { islands, port, spots } = summary;
  const places = islands.flatMap(({ bounds: { x0, y0, x1, y1 } }) => [
    new Vector3(x0, 0, y0),
    new Vector3(x1 + 1, 0, y0),
    new Vector3(x0, 0, y1 + 1),
    new Vector3(x1 + 1, 0, y1 + 1),
  ]);
  for (const { x, y, zone } of spots) if (zone === 'sea_near') places.push(new Vector3(x, 0, y));
  for (const aside of [-60, 60]) places.push(new Vector3(centre.x - 100, 0, centre.y + aside));
  places.push(new Vector3(Math.max(port.x, port.pier.x1 + 3), 0, port.y));
  return places;
}

/** Moves the view so that all of them fill the free part of the picture. */
export function createWholeView(ctx: SeaContext): () => void {
  const { view, target, stage } = ctx;
  const places = placesOf(ctx);
  const probe = new PerspectiveCamera();
  const seen = new Vector3();
  let fitted = '';

  function fit(w: number, h: number, { top, bottom, left, right }: ViewInsets): void {
    const [wide, high] = [Math.max(80, w - left - right - 2 * MARGIN), Math.max(80, h - top - bottom - 2 * MARGIN)];
    probe.fov = stage.camera.fov;
    probe.aspect = w / h;
    probe.far = 1e5;
    probe.updateProjectionMatrix();
    for (let i = 0; i < STEPS; i++) {
      const [yaw, pitch] = [view.yaw, pitchOf(view)];
      probe.position.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch));
      probe.position.multiplyScalar(view.dist).add(target);
      probe.lookAt(target);
      probe.updateMatrixWorld();
      const [xs, ys] = [[] as number[], [] as number[]];
      for (const place of places) {
        seen.copy(place).project(probe);
        xs.push(((seen.x + 1) * w) / 2);
        ys.push(((1 - seen.y) * h) / 2);
      }
      const [x0, x1, y0, y1] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)];
      // Tiles for each pixel, at the point looked at.
      const tiles = (2 * view.dist * Math.tan((probe.fov * Math.PI) / 360)) / h;
      const across = tiles * ((x0 + x1) / 2 - (left + w - right) / 2);
      const down = (tiles * ((y0 + y1) / 2 - (top + h - bottom) / 2)) / Math.sin(pitch);
      target.x += across * Math.cos(yaw) + down * Math.sin(yaw);
      target.z += down * Math.cos(yaw) - across * Math.sin(yaw);
      view.dist *= Math.max((x1 - x0) / wide, (y1 - y0) / high);
    }
  }

  return () => {
    if (!view.whole) {
      fitted = '';
      return;
    }
    const { clientWidth: w, clientHeight: h } = stage.el;
    const { top, bottom, left, right } = stage.insets;
    const shape = [w, h, top, bottom, left, right].join();
    if (shape === fitted || w === 0 || h === 0) return;
    fitted = shape;
    fit(w, h, stage.insets);
  };
}
