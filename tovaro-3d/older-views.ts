/**
 * Phones carry web views of 2020 and later. The build takes care of younger syntax; here are the few younger
 * functions that the view and its libraries call. Imported before anything else.
 */

function fill(target: object, name: string, value: unknown): void {
  if (!(name in target)) Object.defineProperty(target, name, { value, configurable: true, writable: true });
}

function at(this: ArrayLike<unknown>, index: number): unknown {
  const whole = Math.trunc(index) || 0;
  return this[whole < 0 ? this.length + whole : whole];
}

type Corners = number | DOMPointInit | (number | DOMPointInit)[] | undefined;

/** Equal round corners are all that the view's plates use. */
function roundRect(this: CanvasRenderingContext2D, x: number, y: number, w: number, h: number, radii?: Corners): void {
  const wanted = [radii].flat()[0];
  const r = Math.min(typeof wanted === 'number' ? wanted : 0, Math.abs(w) / 2, Math.abs(h) / 2);
  this.moveTo(x + r, y);
  this.arcTo(x + w, y, x + w, y + h, r);
  this.arcTo(x + w, y + h, x, y + h, r);
  this.arcTo(x, y + h, x, y, r);
  this.arcTo(x, y, x + w, y, r);
  this.closePath();
}

/** Scenes take their listeners back with one signal, which Chromium ignores before version 90. */
function honourSignals(): void {
  let known = false;
  const probe = Object.defineProperty({}, 'signal', {
    get() {
      known = true;
      return undefined;
    },
  });
  const { addEventListener } = EventTarget.prototype;
  new EventTarget().addEventListener('probe', null, probe);
  if (known) return;
  EventTarget.prototype.addEventListener = function (type, listener, options) {
    const signal = typeof options === 'object' ? options.signal : undefined;
    if (signal?.aborted) return;
    addEventListener.call(this, type, listener, options);
    if (signal) addEventListener.call(signal, 'abort', () => this.removeEventListener(type, listener, options));
  };
}

/**
 * Stand-ins for references that give way to the garbage collector: they hold their object. three.js drops them with
 * what is disposed, and everything here is.
 */
class HeldRef<T extends object> {
  constructor(private readonly object: T) {}
  deref(): T {
    return this.object;
  }
}
class QuietRegistry {
  register(): void {}
  unregister(): void {}
}

const own = Object.prototype.hasOwnProperty;
fill(Object, 'hasOwn', (object: object, key: PropertyKey) => own.call(object, key));
for (const type of [Array, String, Object.getPrototypeOf(Int8Array)]) fill(type.prototype, 'at', at);
fill(String.prototype, 'replaceAll', function (this: string, search: string, by: string) {
  return this.split(search).join(by);
});
fill(globalThis, 'WeakRef', HeldRef);
fill(globalThis, 'FinalizationRegistry', QuietRegistry);
if (typeof CanvasRenderingContext2D !== 'undefined') fill(CanvasRenderingContext2D.prototype, 'roundRect', roundRect);
honourSignals();
