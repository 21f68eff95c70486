/**
 * Gongs and drums at a marching pace. The key stays C, but with the darker steps 1 3 4 5 7, in which the war horns call.
 */

import type { Piece } from './arrange.ts';
import { ching, khaek, klong } from './drums.ts';
import { bell, gong, khong, ranat } from './instruments.ts';
import type { Room } from './room.ts';
import { again, joined, MINOR, type Note, read, strokes } from './score.ts';
import { khlui } from './winds.ts';

/**
 * Shared by all pieces here but the lost battle, which sets its own.
 */
const TEMPO = 126;
/**
 * The longest echo path takes 0.0367 * 1.5, about 0.055 seconds, and keeps about 0.71 of its
 * strength on each pass.
 */
const field: Room = { seconds: 1.1, size: 1.5, hz: 3000 };

/** A roll that begins far away. */
const rising = (notes: readonly Note[]) =>
  notes.map((note) => ({ ...note, force: note.force * (0.25 + 0.75 * note.at) }));

/**
 * Sixteen bars whose gaps belong to the answering khong in `war_deploy`: the first bar ends on 4
 * 5, and the second bar, a rest here, has 4 5 there. Moving a call means moving its answer too.
 */
const calls = `
  1 . 3 4  5 - - .   |  . . . .  . . . .   |  5 . 4 3  4 - - .   |  . . . .  . . . .  |
  1 . 3 4  5 - 7 -   |  5 - - .  . . . .   |  4 . 3 1  3 - - .   |  . . . .  . . . .  |
  5 . 7 1' 7 - 5 -   |  . . . .  . . . .   |  4 . 5 7  5 - 4 -   |  . . . .  . . . .  |
  1 . 3 4  5 - - .   |  7 - 5 -  4 - 3 -   |  4 . 3 1  7, - 5, - |  1 - - -  . . . .  `;

/**
 * All parts come to 16 bars. The gong's eight bars run twice, with 1 on the first bar and 5, on
 * the fifth, each a whole bar long because it is the only sign in its bar.
 */
export const war_deploy: Piece = {
  bars: 16,
  tempo: TEMPO,
  room: field,
  parts: [
    { play: khong, octave: 1, level: 0, echo: 0.3, notes: read(calls, MINOR) },
    {
      // The other side of the field repeats the end of each call.
      play: khong,
      level: -4,
      echo: 0.6,
      notes: read(
        `
        . . . .  . . . .  |  . . 4 5  . . . .  |  . . . .  . . . .  |  . . 3 4  . . . .  |
        . . . .  . . . .  |  . . 7 5  . . . .  |  . . . .  . . . .  |  . . 1 3  . . . .  |
        . . . .  . . . .  |  . . 7 5  . . . .  |  . . . .  . . . .  |  . . 5 4  . . . .  |
        . . . .  . . . .  |  . . . .  . . . .  |  . . . .  . . . .  |  . . . .  5 . 7 .  `,
        MINOR,
      ),
    },
    { play: gong, octave: -1, level: -8, notes: read(again('1 | . | . | . | 5, | . | . | .', 16), MINOR) },
    { play: klong, level: -6, notes: strokes('1 . . .  . . 2 .  |  1 . . 2  . . 2 .', 16) },
    { play: khaek, level: -7, notes: strokes('. . 1 .  . 2 1 .  |  . . 1 .  2 . 3 4', 16) },
    { play: ching, level: -16, notes: strokes('. . 2 . . . 2 .', 16) },
  ],
};

/**
 * The opening of the town's song step for step, with 2, 3 and 6 replaced by 3, 4 and 7.
 */
const attack = `
  5 1' - 7   5 - 4 -   |  3 4 5 4   3 - - .   |  4 5 - 7   1' - 7 5  |  7 - - -   - . . .  `;
/**
 * The song's answer, changed in the same way. Its last two eighths are a run-up: 5 7 climbs from 7
 * to 10 semitones, and the 1' that begins `charge` lands on 12.
 */
const advance = `
  5 1' - 7   5 - 4 -   |  3 4 5 4   3 - 1 -   |  7, 1 - 3  4 - 5 4   |  1 - - -   - . 5 7  `;
/**
 * Eight bars, twice as long as the other sections. The closing 7, at -2 leads into 1 at 0.
 */
const charge = `
  1' - 1' 7  1' - 3' - |  1' 7 5 -  7 - - .   |  5 - 5 4   5 - 7 -   |  5 4 3 -   4 - - .  |
  1' - 1' 7  1' - 3' - |  4' - 3' 1' 7 - 5 -  |  4 5 7 5   4 3 1 7,  |  1 - - -   - . . .  `;
/**
 * The first bar strikes on eighths 0, 3 and 6, across the beat; their accents are 1, 0.75 and
 * 0.85.
 */
const clash = `
  1 . . 1    . . 1 .   |  . . 3 .   . 3 4 .   |  5 . . 5   . . 5 .   |  . . 7 .   5 . 4 .  `;
/**
 * 4 + 4 + 8 + 4 + 4 bars make the 24 of `war_battle`; a change of any section must be carried into
 * its `bars` and the drum counts.
 */
const battle = joined(attack, advance, charge, clash, advance);

/**
 * Khong and ranat read the same text, so they stay in unison of rhythm whatever changes in
 * `battle`. The khaek has sixteen signs to a bar, twice as many as the klong, and both repeat two
 * bars twelve times.
 */
export const war_battle: Piece = {
  bars: 24,
  tempo: TEMPO,
  room: field,
  parts: [
    { play: khong, level: -2, notes: read(battle, MINOR) },
    { play: ranat, octave: 1, level: 1, notes: read(battle, MINOR) },
    { play: gong, octave: -1, level: -9, notes: read(again('1 | . | 5, | .', 24), MINOR) },
    { play: klong, level: -5, notes: strokes('1 . . 2  1 . 2 .  |  1 . . 2  1 2 2 .', 24) },
    {
      play: khaek,
      level: -5,
      notes: strokes('3 . 1 . 4 . 2 . 3 1 . 1 4 . 2 .  |  3 . 1 . 4 . 2 . 3 1 . 1 4 2 2 2', 24),
    },
    { play: ching, level: -13, notes: strokes('. . 2 .  . . 2 .', 24) },
  ],
};

/**
 * The roll grows toward the stroke at 1: `rising` scales force by 0.25 at the start, 0.625 at the
 * half and 1 at the second bar. Later strokes would go beyond their own force, so nothing may
 * follow that one. The last bar is silent.
 */
export const war_start: Piece = {
  bars: 3,
  tempo: TEMPO,
  room: field,
  parts: [
    { play: khong, octave: 1, level: 2, notes: read(". . . .  1 3 4 5 | 1+5+1' | .", MINOR) },
    { play: gong, octave: -1, level: -3, notes: read('. | 1 | .', MINOR) },
    { play: klong, level: -5, notes: rising(strokes('2 2 2 2 2 2 2 2 2 2 2 2 2 2 2 2 | 1 . . . | .', 3)) },
  ],
};

/**
 * No scale is given, so the victory is read in major: 3 is 4 semitones, not 3. Khong chord, gong,
 * drum and bell all strike at 1.5, and the lone "-" holds the khong's chord through the third bar,
 * 1.5 bars in all.
 */
export const war_win: Piece = {
  bars: 4,
  tempo: TEMPO,
  room: field,
  parts: [
    { play: khong, octave: 1, level: 0, notes: read("5 5 5 1' - 6 1' 2' | 3' - 2' 3' 5'+1' - - - | - | .") },
    { play: ranat, octave: 1, level: -2, notes: read("5 5 5 1' - 6 1' 2' | 3' - 2' 3' 5' - - - | . | .") },
    { play: gong, octave: -1, level: -3, notes: read('1 . | 5, 1 | . | .') },
    { play: klong, level: -3, notes: strokes('1 . 2 2 1 . 2 2 | 1 2 2 2 1 . . . | . | .', 4) },
    { play: bell, octave: 2, level: -10, echo: 0.5, notes: read(". | . . . . 1 3 5 1' | . | .") },
  ],
};

/**
 * Slower, and in the same field with a longer echo; `seconds` must come after the spread to
 * replace its value. The khlui's last 1 begins at 1.5 and is held over the bar line for 1.25 bars.
 */
export const war_lose: Piece = {
  bars: 4,
  tempo: 84,
  room: { ...field, seconds: 2 },
  parts: [
    {
      play: khlui,
      octave: 1,
      level: 0,
      echo: 0.4,
      notes: read('5 - 4 3  4 - - - | 3 - 1 7, 1 - - - | - - - . | .', MINOR),
    },
    { play: khong, level: -5, notes: read('1 . 5, . | 3, . 5, . | 1, . | .', MINOR) },
    { play: gong, octave: -1, level: -4, notes: read('1 | . | 1 | .', MINOR) },
    { play: klong, level: -6, notes: strokes('1 . . . | 1 . . . | 1 . . . | .', 4) },
  ],
};
