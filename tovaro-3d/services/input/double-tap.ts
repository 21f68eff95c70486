/** Tells whether a tap is the second of two at one place. */

const MS = 320;
const PX = 40;

export function createDoubleTap(): (event: PointerEvent) => boolean {
  let last = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0 };
  return ({ clientX: x, clientY: y, timeStamp: now }) => {
    const twice = now - last.at < MS && Math.hypot(x - last.x, y - last.y) < PX;
    last = { at: twice ? Number.NEGATIVE_INFINITY : now, x, y };
    return twice;
  };
}

/** Hands on the first of two taps at one place: by the second the view may already move, and something else be there. */
export function firstOfTwo(tap: (event: PointerEvent) => void): (event: PointerEvent) => void {
  const doubled = createDoubleTap();
  return (event) => {
    if (!doubled(event)) tap(event);
  };
}
