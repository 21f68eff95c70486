/** What the parts of the sound engine share. */

import type { SoundFiles } from './files.ts';
import type { Loop } from './loop.ts';
import type { Mixer, Volumes } from './mixer.ts';
import type { SoundZone } from './zones.ts';

export type SoundState = 'suspended' | 'running';

export interface SoundContext {
  /** The page's one way to the speaker, open from the first time that anything could be heard. */
  desk: { context: AudioContext; mixer: Mixer } | null;
  /** No sound can be had: no context is ever opened again. */
  dead: boolean;
  paused: boolean;
  volumes: Volumes;
  listeners: AbortController;
  /** Once, when the desk stands. */
  onOpen: () => void;
  onState: ((state: SoundState) => void) | undefined;
  /** What the host has heard last, and the timer of a silence that may yet end by itself. */
  told: SoundState | null;
  doubt: number;

  files: SoundFiles;
  /** Effects that stand in for made ones; their table is asked for once. */
  recorded: Map<string, AudioBuffer>;
  asked: boolean;

  /** Where the listener is, as one text and as what sounds there. */
  place: string;
  zone: SoundZone | null;
  music: Loop | null;
  ambience: Map<string, Loop>;
  /** What the music of the last battle's result sounds through. */
  result: GainNode | null;
  /** When music last answered an event, and when the next chance sound may come: page milliseconds. */
  stungAt: number;
  nextAccent: number;
}
