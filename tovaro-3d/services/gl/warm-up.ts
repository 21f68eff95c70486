/**
 * Shader programs are finished before a scene's first picture. A compile only hands them to the driver; without
 * parallel compilation the first frame would have to finish dozens at once.
 */

import type { WebGLRenderer } from 'three';
import { type Program, programsOf } from './internals.ts';

/** How long a scene waits for its programs before it draws regardless. */
const COMPILE_LIMIT = 3000;
const WARM_LIMIT = 4000;
const POLL = 10;

const queue = new Set<Program>();
const finished = new WeakSet<Program>();
let lastCompile = 0;

function expired(): boolean {
  return performance.now() - lastCompile >= WARM_LIMIT;
}

/** Programs are still waiting, and not for too long. */
export function warmPending(): boolean {
  return queue.size > 0 && !expired();
}

/** After a lost context: its programs will never be ready. */
export function forgetPrograms(): void {
  queue.clear();
}

/** Finishes waiting programs for about `budgetMs` milliseconds; true when none is left. */
export function warmStep(renderer: WebGLRenderer, budgetMs = 12): boolean {
  const start = performance.now();
  // A lost context finishes nothing, and gets other programs when it comes back.
  if (expired() || renderer.getContext().isContextLost()) queue.clear();
  for (const program of queue) {
    if (performance.now() - start > budgetMs) break;
    if (!program.isReady()) continue;
    queue.delete(program);
    finished.add(program);
    try {
      program.getUniforms();
    } catch {
      // The first draw reports a broken program.
    }
  }
  return queue.size === 0;
}

/**
 * Replaces three's own `compileAsync`, which may wait forever for a material that lost its program. Give the
 * scene when compiling a part of it, or its programs are built without lights and fog.
 */
export function safeCompileAsync(renderer: WebGLRenderer): void {
  renderer.compileAsync = (root, camera, scene = null) =>
    new Promise((resolve) => {
      const start = performance.now();
      const waiting = new Set<Program>();
      try {
        renderer.compile(root, camera, scene);
      } catch {
        resolve(root);
        return;
      }
      for (const program of programsOf(renderer)) {
        if (finished.has(program)) continue;
        waiting.add(program);
        queue.add(program);
      }
      lastCompile = performance.now();
      const poll = () => {
        try {
          for (const program of waiting) if (!queue.has(program) || program.isReady()) waiting.delete(program);
        } catch {
          waiting.clear();
        }
        if (waiting.size === 0 || performance.now() - start >= COMPILE_LIMIT) resolve(root);
        else setTimeout(poll, POLL);
      };
      setTimeout(poll, 0);
    });
}
