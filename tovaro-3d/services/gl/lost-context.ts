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
  /** All of its renderer. */
  uploads: Set<Upload>;
}

/** Those of the renderer at work: whoever waits for a disposal now is three itself. */
let current: Set<Upload> | null = null;

const byOwner = new WeakMap<Owner, Upload[]>();

/** Many owners are never disposed of, only forgotten. */
const LEAST = 1000;
const tidyAt = new WeakMap<Set<Upload>, number>();

function tidy(uploads: Set<Upload>): void {
  if (uploads.size < (tidyAt.get(uploads) ?? LEAST)) return;
  for (const upload of uploads) if (!upload.owner.deref()) uploads.delete(upload);
  tidyAt.set(uploads, Math.max(LEAST, 2 * uploads.size));
}

const { addEventListener, removeEventListener } = EventDispatcher.prototype;
EventDispatcher.prototype.addEventListener = function (this: Owner, type: 'dispose', listener: Listener) {
  if (current && type === 'dispose' && !this.hasEventListener(type, listener)) {
    tidy(current);
    const upload = { owner: new WeakRef(this), listener, uploads: current };
    current.add(upload);
    byOwner.set(this, [...(byOwner.get(this) ?? []), upload]);
  }
  (addEventListener as Owner['addEventListener']).call(this, type, listener);
} as typeof addEventListener;

/** Three takes its listener back when the owner is disposed: old web views would hold it for as long as it is listed. */
EventDispatcher.prototype.removeEventListener = function (this: Owner, type: 'dispose', listener: Listener) {
  const own = type === 'dispose' ? byOwner.get(this) : undefined;
  if (own)
    byOwner.set(
      this,
      own.filter((upload) => upload.listener !== listener || !upload.uploads.delete(upload)),
    );
  (removeEventListener as Owner['removeEventListener']).call(this, type, listener);
} as typeof removeEventListener;

/** Returns the function that makes three forget all it has put on the GPU; for a context that is lost. */
export function rememberUploads(renderer: WebGLRenderer): () => void {
  const uploads = new Set<Upload>();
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
    for (const { owner, listener } of [...uploads]) owner.deref()?.removeEventListener('dispose', listener);
    uploads.clear();
  };
}
