/**
 * Cipher notation, as players of Thai music write it. Digits are the steps of the scale, with ' an octave higher and
 * with , an octave lower; "-" holds a note, "." is a rest, and "|" ends a bar. The signs of a bar share it evenly:
 * eight make eighths, twelve rock. What stands together shares one place: "56" is two quick notes, "1+5" sound at once.
 */

export interface Note {
  /** Both in bars. */
  at: number;
  length: number;
  /** Semitones above middle C; for drums simply the digit. */
  pitch: number;
  /** 0 to 1. */
  force: number;
}

export type Scale = readonly number[];
export const MAJOR: Scale = [0, 2, 4, 5, 7, 9, 11];
export const MINOR: Scale = [0, 2, 3, 5, 7, 8, 10];
/** For drums and cymbals: the digit tells the stroke. */
export const STROKES: Scale = [1, 2, 3, 4, 5, 6, 7];

const COUNTS = [1, 2, 3, 4, 6, 8, 12, 16];
const CELL = /[.-]|[1-7][',]*(?:\+[1-7][',]*)*/g;

function pitchOf(sign: string, scale: Scale): number {
  const octaves = [...sign].reduce((sum, mark) => sum + (mark === "'" ? 1 : mark === ',' ? -1 : 0), 0);
  return scale[Number(sign[0]) - 1]! + 12 * octaves;
}

/** The weight of a moment in its bar: the one, the half, the beats, and all between. */
function accent(at: number): number {
  const part = at % 1;
  return part === 0 ? 1 : part === 0.5 ? 0.92 : part % 0.25 === 0 ? 0.85 : 0.75;
}

export const barsOf = (text: string) => text.split('|');

export function read(text: string, scale: Scale = MAJOR): Note[] {
  const notes: Note[] = [];
  let held: Note[] = [];
  for (const [bar, line] of barsOf(text).entries()) {
    const signs = line.trim().split(/\s+/);
    if (!COUNTS.includes(signs.length)) throw new Error(`Bar ${bar + 1} has ${signs.length} signs: ${line}`);
    for (const [i, sign] of signs.entries()) {
      const cells = sign.match(CELL) ?? [];
      if (cells.join('') !== sign) throw new Error(`Bar ${bar + 1} cannot be read: ${sign}`);
      const length = 1 / signs.length / cells.length;
      for (const [k, cell] of cells.entries()) {
        const at = bar + i / signs.length + k * length;
        if (cell === '-') for (const note of held) note.length += length;
        else if (cell === '.') held = [];
        else {
          held = cell.split('+').map((one) => ({ at, length, pitch: pitchOf(one, scale), force: accent(at) }));
          notes.push(...held);
        }
      }
    }
  }
  return notes;
}

export const joined = (...parts: string[]) => parts.join('|');

/** Bars that are played again and again, up to so many. */
export const again = (text: string, bars: number) =>
  Array(bars / barsOf(text).length)
    .fill(text)
    .join('|');

export const strokes = (text: string, bars: number) => read(again(text, bars), STROKES);

/** Five strings each, from the bass up. Thirds are left out where the songs' five-note scale would rub on them. */
const CHORDS: Readonly<Record<string, string>> = {
  C: '1, 5, 1 3 5',
  Dm: '2, 6, 2 4 6',
  F: '4,, 1, 6, 1 5',
  G: '5,, 2, 5, 2 5',
  Am: '6,, 3, 6, 1 3',
};

/**
 * A plucked accompaniment: `chords` names one chord for each bar or two for its halves, and the patterns, in turn, say
 * which string is plucked when, 1 being the bass. Strings ring until the hand moves to the next chord.
 */
export function pick(chords: string, ...patterns: string[]): Note[] {
  return barsOf(chords).flatMap((line, bar) => {
    const names = line.trim().split(/\s+/);
    return read(patterns[bar % patterns.length]!, STROKES).map((note) => {
      const slot = Math.floor(note.at * names.length);
      const strings = CHORDS[names[slot]!]!.split(' ');
      const end = (slot + 1) / names.length;
      return { ...note, at: bar + note.at, length: end - note.at, pitch: pitchOf(strings[note.pitch - 1]!, MAJOR) };
    });
  });
}
