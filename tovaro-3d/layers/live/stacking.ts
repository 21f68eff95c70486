/** Keeps plates from covering each other on the screen. */

export interface Box {
  /** Its middle. */
  x: number;
  /** Its lower edge; up is positive. */
  y: number;
  w: number;
  h: number;
}

/** The most heights that a plate rises: in a dense crowd some cover each other. */
const MOST = 7;
/** A plate that slides behind another has risen fully when it is covered by this share. */
const GENTLY = 0.3;

/**
 * How far each box has to rise to stand clear of those below it, and of those that stay where they are. None is pushed
 * out of the picture, which ends at `top`.
 */
export function liftsOf(boxes: readonly Box[], fixed: readonly Box[] = [], top = Number.POSITIVE_INFINITY): number[] {
  const lifts = new Array<number>(boxes.length).fill(0);
  const placed = [...fixed].sort((a, b) => a.y - b.y);
  const upwards = [...boxes.entries()].sort(([, a], [, b]) => a.y - b.y);
  for (const [i, { x, w, h, ...box }] of upwards) {
    let { y } = box;
    for (const other of placed) {
      const across = (w + other.w) / 2 - Math.abs(x - other.x);
      const up = other.y + other.h - y;
      if (across > 0 && up > 0 && other.y < y + h) y += up * Math.min(1, across / (GENTLY * Math.min(w, other.w)));
    }
    y = Math.min(y, box.y + MOST * h, Math.max(box.y, top - h));
    lifts[i] = y - box.y;
    const above = placed.findIndex((other) => other.y > y);
    placed.splice(above < 0 ? placed.length : above, 0, { x, y, w, h });
  }
  return lifts;
}
