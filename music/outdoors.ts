/** The song in the open: streets, coast, fields, hills, and all of them by night. */

import type { Piece } from './arrange.ts';
import { ching, taps, thon } from './drums.ts';
import { bell, guitar, khim, khong, ranat } from './instruments.ts';
import { joined, pick, read, strokes } from './score.ts';
import * as song from './theme.ts';
import { khaen, khlui, whistle } from './winds.ts';

/**
 * The whistle at level 0 is the measure for the rest: arrange evens out the loudness of each part
 * first, so -4 puts the guitar at about 0.63 of its amplitude. A part's place in the list helps to
 * seed its chance, so a part put in between changes how the later ones are played. The scores
 * share the same 16 bars, as the four rows of four for the ranat show. Drum digits pick a stroke
 * from the kit: ching has two and thon three, and a higher digit would find none.
 */
export const town: Piece = {
  bars: 16,
  tempo: song.TEMPO,
  room: song.air,
  parts: [
    { play: whistle, octave: 1, level: 0, notes: read(joined(song.opening, song.answer, song.height, song.close)) },
    {
      play: guitar,
      level: -4,
      notes: pick(
        joined(song.openingChords, song.answerChords, song.heightChords, song.closeChords),
        '1 . 3 4  5 4 3 .',
        '1 . 3 4  2 . 5 4',
      ),
    },
    {
      // Fills the breath that the whistle takes after each line.
      play: ranat,
      octave: 1,
      level: -7,
      notes: read(`
        . . . .  . . . .  |  . . . .  . . . .  |  . . . .  . . . .  |  . . . .  . 5 6 1'  |
        . . . .  . . . .  |  . . . .  . . . .  |  . . . .  . . . .  |  . . . .  . 5 6 1'  |
        6 . . .  6 . . .  |  6 . . .  6 . 5 6  |  2 . . .  2 . . .  |  5 . . .  . . 6 5   |
        . . . .  . . . .  |  . . . .  . . . .  |  . . . .  . . . .  |  . . . .  3 2 1 .   `),
    },
    { play: ching, level: -17, notes: strokes('. . 1 . . . 2 .', 16) },
    { play: thon, level: -14, notes: strokes('1 . . 2 . 3 2 . | 1 . . 2 . 3 22 .', 16) },
  ],
};

/**
 * The chords are those of town, bar for bar, under another melody, so a change to them in the
 * theme reaches both. Whistle and guitar are written in twelve steps to a bar, three for each
 * quarter, and the bell in four, yet each fills 16 bars. The room is a copy of song.air, and
 * seconds must stand after the spread to replace the one in it. The bell sends half of itself to
 * the room, against the usual 0.2: at -13 dB that is 0.22 * 0.5, about 0.11.
 */
export const sea: Piece = {
  bars: 16,
  tempo: song.TEMPO,
  room: { ...song.air, seconds: 1.4 },
  parts: [
    {
      play: whistle,
      octave: 1,
      level: 0,
      echo: 0.3,
      notes: read(`
        5 - 1'  - - 6   5 - -   3 - -  |  2 - 3   5 - 3   2 - -   - - .  |
        3 - 5   - - 6   1' - -  6 - 5  |  6 - -   - - -   - - .   . . .  |
        5 - 1'  - - 6   5 - -   3 - -  |  2 - 3   5 - 3   2 - -   1 - -  |
        6, - 1  - - 2   3 - -   5 - 3  |  1 - -   - - -   - - .   . . .  |
        3' - -  - - 2'  1' - -  6 - -  |  1' - -  6 - 5   6 - -   - - .  |
        2' - -  - - 1'  6 - -   5 - -  |  3 - 5   6 - 1'  2' - -  - - .  |
        5 - 1'  - - 6   5 - -   3 - -  |  2 - 3   5 - 3   2 - -   - - .  |
        3 - 5   - - 3   2 - -   1 - 6, |  1 - -   - - -   - - .   . . .  `),
    },
    {
      play: guitar,
      level: -4,
      notes: pick(
        joined(song.openingChords, song.answerChords, song.heightChords, song.closeChords),
        '1 3 4  5 4 3  2 3 4  5 4 3',
      ),
    },
    {
      // Light on the water, now and then.
      play: bell,
      octave: 2,
      level: -13,
      echo: 0.5,
      notes: read(`
        . . . .  |  . . . .  |  . . . .  |  . 1' . 6   |  . . . .  |  . . . .  |  . . . .  |  . 5 . 1'  |
        . . . .  |  . . . 6  |  . . . .  |  . . . 5    |  . . . .  |  . . . .  |  . . . .  |  . 1' . 5  `),
    },
  ],
};

/**
 * The third line has chords of its own, 'Am | C | Am | G', in place of heightChords. The khaen
 * follows them bar by bar with 1+6, 1+5, 1+6 and 2+5, so a change to one needs a change to the
 * other, and a look at the third row of the whistle. Here taps plays only its stroke 3, the gourd,
 * at -20 dB: a tenth of the whistle's amplitude once arrange has made both equally loud.
 */
export const farm: Piece = {
  bars: 16,
  tempo: song.TEMPO,
  room: song.air,
  parts: [
    {
      play: whistle,
      octave: 1,
      level: 0,
      notes: read(`
        5 1' - 61'  5 - 3 5  |  2 3 5 35   2 - - .   |  3 5 - 6    1' 2' 1' 6  |  6 - - -  . . . .  |
        5 1' - 61'  5 - 3 5  |  2 3 5 35   2 - 1 -   |  6, 1 - 2   3 5 3 2     |  1 - - -  . . . .  |
        6 - 6 1'    6 5 3 -  |  5 - 5 6    5 3 2 -   |  3 - 3 5    6 5 6 1'    |  2' - - - . . . .  |
        5 1' - 61'  5 - 3 5  |  2 3 5 35   2 - - .   |  3 5 - 3    2 1 6, 2    |  1 - - -  . . . .  `),
    },
    {
      play: guitar,
      level: -5,
      notes: pick(
        joined(song.openingChords, song.answerChords, 'Am | C | Am | G', song.closeChords),
        '1 . 3+4+5 .  2 . 3+4+5 4',
      ),
    },
    {
      play: khaen,
      level: -8,
      notes: read(`
        1+5 -  1+5 -   |  2+5 -  2+5 -    |  1+6 -  1+6 -   |  1+6 - 1+6 5  |
        1+5 -  1+5 -   |  2+5 -  2+5 -    |  1+6 -  2+5 -   |  1+5 - 1+5 3  |
        1+6 -  1+6 -   |  1+5 -  1+5 -    |  1+6 -  1+6 -   |  2+5 - 2+5 6  |
        1+5 -  1+5 -   |  2+5 -  2+5 -    |  1+6 -  1+6 -   |  1+5 - 1+5 -  `),
    },
    { play: taps, level: -20, notes: strokes('3 . 3 3  3 . 3 .', 16) },
    { play: thon, level: -15, notes: strokes('1 . 2 .  . 1 2 .', 16) },
  ],
};

/**
 * Melody and chords are joined in the same order, opening before close, and must stay so to fit
 * each other. Two octaves up, the bell has four times the pitch and rings more briefly: body
 * scales its times by the root of 520 / hz, so at 2093 Hz the 3.4 seconds of the lowest tone
 * become about 1.7. The tone at 5.4 times that pitch would lie above 9000 Hz and is left out.
 */
export const night: Piece = {
  bars: 16,
  tempo: song.TEMPO,
  room: { ...song.air, seconds: 1.8, size: 1.4 },
  parts: [
    { play: khlui, octave: 1, level: 0, echo: 0.35, notes: read(joined(song.slowOpening, song.slowClose)) },
    {
      play: guitar,
      level: -2,
      notes: pick(joined(song.slowOpeningChords, song.slowCloseChords), '1 . 3 .  4 . 5 .', '. . 4 .  3 . 2 .'),
    },
    {
      play: bell,
      octave: 2,
      level: -14,
      echo: 0.5,
      notes: read(`
        . . . .  |  . . . .  |  . . . .  |  . . 5 .  |  . . . .  |  . . . .  |  . . 1' .  |  . 6 . 5  |
        . . . .  |  . . . .  |  . . . .  |  . . 5 .  |  . . . .  |  . . . .  |  . . 5 .   |  . 3 . 1  `),
    },
  ],
};

/** Under the hill: hammers of wood and bronze, and their echo. */
export const mine: Piece = {
  bars: 12,
  tempo: song.TEMPO,
  room: { seconds: 1.9, size: 1.6, hz: 2200 },
  parts: [
    {
      play: ranat,
      octave: 1,
      level: 0,
      echo: 0.35,
      notes: read(
        joined(
          song.earnest,
          `6 . 3 5  6 . 3 5  |  6 . 3 5  6 . 1' 6  |  5 . 2 3  5 . 2 3  |  5 . 2 3  5 . 6 5`,
          song.earnestClose,
        ),
      ),
    },
    {
      play: guitar,
      level: -3,
      notes: pick(joined(song.earnestChords, 'Am | Am | G | G', song.earnestCloseChords), '1 . . 2  . 3 2 .'),
    },
    {
      play: khong,
      level: -7,
      echo: 0.4,
      notes: read(`
        6, . . .  |  . . . .  |  . . . .  |  . 3 . 5  |  6, . . .  |  . . . .  |  5, . . .  |  . . . 3  |
        6, . . .  |  . . . .  |  . . . .  |  . 3 . .  `),
    },
    { play: taps, level: -18, echo: 0.5, notes: strokes('. . . 1  . . 2 . | . . . 1  . 2 . .', 12) },
  ],
};

/** Glass and water in the dark. */
export const crystal: Piece = {
  bars: 12,
  tempo: song.TEMPO,
  room: { seconds: 3.2, size: 2.1, hz: 3600 },
  parts: [
    {
      play: bell,
      octave: 1,
      level: 0,
      echo: 0.4,
      notes: read(`
        5 1' - 6   5 - 3 -  |  . . . .  2 3 5 -    |  3 5 - 6   1' - - -  |  . . . .  6 - 1' -  |
        3' - - 2'  1' - 6 - |  . . . .  5 6 1' -   |  2' - - 1' 6 - 5 -   |  . . . .  3 5 2' -  |
        5 1' - 6   5 - 3 -  |  . . . .  2 3 5 -    |  3 5 - 3   2 - 1 -   |  . . . .  5 - 1' -  `),
    },
    {
      play: khim,
      level: -4,
      notes: pick('C | G | Am | F | Am | F | Dm | G | C | G | Am F | C', '1 . 3 .  4 5 4 .', '1 . 3 4  5 . 4 .'),
    },
    {
      play: khlui,
      octave: 1,
      level: -6,
      echo: 0.6,
      notes: read(`
        . .  |  . .  |  . .  |  . .  |  6 -  |  - .  |  5 -  |  - .  |  . .  |  . .  |  3 -  |  1 .  `),
    },
  ],
};
