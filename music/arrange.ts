/** From a score to one ring of sound: every part by itself first, then all of them in one room. */

import { MinStd, textHash } from '../tovaro-3d/core/random.ts';
import type { Instrument } from './instruments.ts';
import { loudness } from './loudness.ts';
import { inRoom, type Room } from './room.ts';
import type { Note } from './score.ts';
import { lay, RATE, type Wave } from './sound.ts';

/** Encoded sound comes in packets of so many samples; a loop of whole packets needs no filling up. */
export const PACKET = 1024;

export interface Part {
  play: Instrument;
  notes: readonly Note[];
  /** How loud it is against the others while it plays, in dB. */
  level: number;
  octave?: number;
  /** How much of it goes into the room. */
  echo?: number;
}

export interface Piece {
  bars: number;
  /** Quarters a minute. */
  tempo: number;
  room: Room;
  parts: readonly Part[];
}

export function ringOf(seconds: number): Wave {
  return new Float32Array(PACKET * Math.round((seconds * RATE) / PACKET));
}

const hertz = (pitch: number) => 261.626 * 2 ** (pitch / 12);

export function arrange(name: string, { bars, tempo, room, parts }: Piece): Wave {
  const ring = ringOf((bars * 240) / tempo);
  const bar = ring.length / bars / RATE;
  const send = new Float32Array(ring.length);
  for (const [i, { play, notes, level, octave = 0, echo = 0.2 }] of parts.entries()) {
    const part = new Float32Array(ring.length);
    const chance = new MinStd(1 + (textHash(name, i) % 2_000_000_000));
    const played = notes.map((note) => ({
      ...note,
      at: note.at * bar,
      length: note.length * bar,
      hz: hertz(note.pitch + 12 * octave),
    }));
    for (const { at, sound } of play(played, chance)) lay(part, sound, at * RATE);
    const gain = 10 ** ((level - 20 - loudness(part)) / 20);
    lay(ring, part, 0, gain);
    lay(send, part, 0, gain * echo);
  }
  lay(ring, inRoom(send, room), 0);
  return ring;
}
