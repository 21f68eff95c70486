/** What a pet tells its player stays in the picture, however close the camera comes. */

import { type Camera, type Group, type Sprite, Vector3 } from 'three';
import { type Rect, screenRect } from '../../../core/label.ts';
import { clamp } from '../../../core/motion.ts';

const axis = new Vector3();

/** The smallest rectangle around all. */
function around(rects: readonly Rect[]): Rect {
  const x = Math.min(...rects.map((rect) => rect.x));
  const y = Math.min(...rects.map((rect) => rect.y));
  const right = Math.max(...rects.map((rect) => rect.x + rect.width));
  const top = Math.max(...rects.map((rect) => rect.y + rect.height));
  return { x, y, width: right - x, height: top - y };
}

/** Moves and shrinks a group until its visible sprites lie within a part of the picture. */
export function keepInside(holder: Group, sprites: readonly Sprite[], camera: Camera, free: Rect): void {
  const shown = sprites.filter(({ visible }) => visible);
  const look = () => shown.map((sprite) => screenRect(sprite, camera)).filter((rect) => rect !== null);
  let rects = look();
  if (rects.length === 0) return;
  let whole = around(rects);
  const fits = Math.min(1, free.width / whole.width, free.height / whole.height);
  if (fits < 1) {
    holder.scale.multiplyScalar(fits);
    rects = look();
    whole = around(rects);
  }
  const dx = clamp(whole.x, free.x, free.x + free.width - whole.width) - whole.x;
  const dy = clamp(whole.y, free.y, free.y + free.height - whole.height) - whole.y;
  const [wide, high] = rects[0]!.unit;
  holder.position.addScaledVector(axis.setFromMatrixColumn(camera.matrixWorld, 0), dx / wide);
  holder.position.addScaledVector(axis.setFromMatrixColumn(camera.matrixWorld, 1), dy / high);
}
