/**
 * Three lets go of what it has put on the GPU when the owner is disposed. After a lost context that is too late: what
 * lives as long as the page would hold the old context's programs and buffers for good, and what goes with its scene
 * would have them deleted in a context that never knew them.
 */

import { EventDispatcher, type EventListener, type WebGLRenderer } from 'three';
import { set } from '../../core/set.ts';

type Owner = EventDispatcher<{ dispose: object }>;
type Listener = EventListener<object, 'dispose', Owner>;

interface Upload {
  owner: WeakRef<Owner>;
  listener: Listener;
}

interface Uploads {
  list: Upload[];
  /** The length at which those that have gone are left out. */
  tidyAt: number;
}

const LEAST = 1000;

/** Those of the renderer at work: whoever waits for a disposal now is three itself. */
let current: Uploads | null = null;

function inUse({ owner, listener }: Upload): boolean {
  return owner.deref()?.hasEventListener('dispose', listener) === true;
}

const { addEventListener } = EventDispatcher.prototype;
EventDispatcher.prototype.addEventListener = function (this: Owner, type: 'dispose', listener: Listener) {
  if (current && type === 'dispose' && !this.hasEventListener(type, listener)) {
    if (current.list.length >= current.tidyAt) {
      current.list = current.list.filter(inUse);
      current.tidyAt = Math.max(LEAST, 2 * current.list.length);
    }
    current.list.push({ owner: new WeakRef(this), listener });
  }
  (addEventListener as Owner['addEventListener']).call(this, type, listener);
} as typeof addEventListener;

/** Returns the function that makes three forget all it has put on the GPU; for a context that is lost. */
export function rememberUploads(renderer: WebGLRenderer): () => void {
  const uploads: Uploads = { list: [], tidyAt: LEAST };
  for (const name of ['render', 'compile', 'setRenderTarget'] as const) {
    const call = renderer[name] as (...args: unknown[]) => unknown;
    set(renderer, {
      [name](...args: unknown[]) {
        const before = current;
        current = uploads;
        try {
          return call.apply(renderer, args);
        } finally {
          current = before;
        }
      },
    });
  }
  return () => {
    for (const { owner, listener } of uploads.list.splice(0)) owner.deref()?.removeEventListener('dispose', listener);
  };
}
