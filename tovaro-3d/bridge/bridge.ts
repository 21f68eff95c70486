/**
 * The bridge stands between host and scene. It carries out one command after the other, keeps the last copy of every
 * record, and owns the one scene on screen: whichever is made next, for another mode, tier or language, gets all that
 * the host has told. It asks for what the view lacks, and lets the host know what players do. It decides no outcome.
 */

import { isRecord, lookup } from '../core/outside.ts';
import { createSoundEngine } from '../services/audio/engine.ts';
import { createSoundEvents } from '../services/audio/march-sounds.ts';
import { onRestored } from '../services/gl/renderer.ts';
import { onLang } from '../services/text/text.ts';
import { changeTier } from './commands/quality.ts';
import { type BridgeMessage, type CommandName, commands } from './commands/table.ts';
import { rebuild, relabel } from './modes.ts';
import { err, guarded } from './report.ts';
import { scenes } from './scenes.ts';
import { type BridgeState, createState, liveScene } from './state.ts';
import { startTimers } from './timers.ts';
import type { Report } from './wire.ts';

interface Bridge {
  /** Carries out a command at once; whatever it causes is reported before this returns. */
  postMessage(message: BridgeMessage | string): void;
}

/** After these a scene's frame rate tells nothing for a while. */
const INTERRUPTING: ReadonlySet<CommandName> = new Set([
  'pause',
  'resume',
  'viewport',
  'init',
  'city',
  'sea',
  'room',
  'temple',
  'shipyard',
]);

/** What happens in the town waits for one that is built with the next frame, as rites wait for the temple. */
const IN_TOWN: ReadonlySet<CommandName> = new Set([
  'camera',
  'flyToXY',
  'focusMine',
  'marker',
  'gain',
  'play',
  'fx',
  'petReact',
  'petBubble',
]);

export function createBridge(root: HTMLElement, sink: (report: Report) => void, factories = scenes): Bridge {
  const sound = createSoundEngine((state) => sink({ type: 'audio', state }));
  const events = createSoundEvents((name, volume) => sound.play(name, volume));
  const s: BridgeState = createState({
    root,
    sink,
    scenes: factories,
    sound,
    events,
    changeTier: (tier) => changeTier(s, tier),
  });
  s.stop = startTimers(s);
  onLang(() => relabel(s));
  // Phones take the GPU away from pages in the background. What was drawn on it is lost; the records are not.
  onRestored((renderer) => {
    if (renderer.domElement.parentNode === root && liveScene(s)) guarded(s, () => rebuild(s, false));
  });
  return {
    postMessage: (message) =>
      guarded(s, () => handle(s, typeof message === 'string' ? (JSON.parse(message) as BridgeMessage) : message)),
  };
}

function handle(s: BridgeState, message: BridgeMessage): void {
  const { type, data } = isRecord(message) ? message : { type: undefined };
  const command: ((s: BridgeState, data: never) => void) | null = lookup(commands, type, null);
  if (!command) {
    err(s, 'UNKNOWN_TYPE', String(type));
    return;
  }
  if (INTERRUPTING.has(type!)) s.auto.interruptedAt = performance.now();
  const waits = s.mode === 'world' ? IN_TOWN.has(type!) : s.mode === 'temple' && type === 'play';
  if (s.switching.buildWaits && waits) s.switching.waiting.push(() => command(s, data as never));
  else command(s, data as never);
}
