/** What a pet tells its player stays in the picture, however close the camera comes. */

import { type Camera, type Group, type Sprite, Vector3 } from 'three';
import { type Rect, screenRect } from '../../../core/label.ts';
import { clamp } from '../../../core/motion.ts';
import type { ViewInsets } from '../../../model/types.ts';

const axis = new Vector3();

/** The part of a picture that the host's panels leave free, but its edge. */
export function freePicture({ width, height }: Pick<Rect, 'width' | 'height'>, insets: ViewInsets): Rect {
  const [left, right] = [insets.left / width, insets.right / width];
  const [top, bottom] = [insets.top / height, insets.bottom / height];
  const inner = (from: number, to: number) => Math.max(0.5, 1.92 - 2 * (from + to));
  return { x: 2 * left - 0.96, y: 2 * bottom - 0.96, width: inner(left, right), height: inner(bottom, top) };
}

/** The smallest rectangle around all. */
function around(rects: readonly Rect[]): Rect {
  const x = Math.min(...rects.map((rect) => rect.x));
  const y = Math.min(...rects.map((rect) => rect.y));
  const right = Math.max(...rects.map((rect) => rect.x + rect.width));
  const top = Math.max(...rects.map((rect) => rect.y + rect.height));
  return { x, y, width: right - x, height: top - y };
}

/** How far beyond the picture's edge somebody is still just beside it; the edge itself is at 1. */
const BESIDE = 1.25;

/** Whether somebody who stands at `feet` and is so tall is in the picture, or just beside it. */
export function isInSight(feet: Vector3, tall: number, camera: Camera): boolean {
  const ends = [0, tall].map((up) =>
    feet
      .clone()
      .setY(feet.y + up)
      .project(camera),
  );
  const out = (beyond: (end: Vector3) => boolean) => ends.every(beyond);
  return !(
    out(({ z }) => z > 1) ||
    out(({ x }) => x < -BESIDE) ||
    out(({ x }) => x > BESIDE) ||
    out(({ y }) => y < -BESIDE) ||
    out(({ y }) => y > BESIDE)
  );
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
