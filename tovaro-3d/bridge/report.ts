/** Telling the host, and work that waits until the current command is done. */

import type { ChannelMessage } from '../messages.ts';
import type { SceneMessage } from '../model/scene-api.ts';
import type { BridgeState } from './state.ts';
import type { Report } from './wire.ts';

export function send(s: BridgeState, report: Report): void {
  s.sink(report);
}

export function err(s: BridgeState, code: string, message?: string): void {
  send(s, { type: 'error', code, ...(message && { message }) });
}

export function done(s: BridgeState, target: string, action: string, id?: unknown): void {
  send(s, { type: 'animDone', target, action, ...(id !== undefined && id !== null && id !== '' && { id }) });
}

/** Ends a command for want of something in its record: the name is answered, and nothing has changed yet. */
export function need(held: unknown, name: string): asserts held {
  if (!held) throw new TypeError(name);
}

/** Runs work on what the host sent: whatever cannot be read is answered, and the view lives on. */
export function guarded(s: BridgeState, work: () => void): void {
  try {
    work();
  } catch (error) {
    err(s, 'BAD_MESSAGE', error instanceof Error ? error.message : String(error));
  }
}

/** Runs right after the current command, before any timer or frame. */
export function later(s: BridgeState, work: () => void): void {
  queueMicrotask(() => guarded(s, work));
}

/** A scene's own message goes to the host as it is. */
export function pass(s: BridgeState, message: SceneMessage): void {
  send(s, message as ChannelMessage);
}
