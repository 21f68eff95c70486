/** The song under a roof. */

import type { Piece } from './arrange.ts';
import { ching, klong, taps, thon } from './drums.ts';
import { bell, gong, guitar, khim, khong, ranat } from './instruments.ts';
import { again, joined, pick, read, strokes } from './score.ts';
import * as song from './theme.ts';
import { khlui, whistle } from './winds.ts';

/** At home one guitar is enough; somebody whistles along for a while. */
export const room: Piece = {
  bars: 16,
  tempo: song.TEMPO,
  room: song.air,
  parts: [
    {
      play: guitar,
      octave: 1,
      level: 0,
      notes: read(
        joined(
          song.opening,
          song.answer,
          `. . . .  . . 1' -   |  . . . .  . . 6 5  |  . . . .  . . 6 -  |  . . . .  5 6 5 3`,
          song.close,
        ),
      ),
    },
    {
      play: guitar,
      level: -4,
      notes: pick(
        joined(song.openingChords, song.answerChords, song.heightChords, song.closeChords),
        '1 . . 3  . . 2 .',
        '1 . . 3  . 2 3 .',
      ),
    },
    {
      play: whistle,
      octave: 1,
      level: -3,
      echo: 0.3,
      notes: read(joined('. | . | . | . | . | . | . | .', song.height, '. | . | . | .')),
    },
    {
      play: bell,
      octave: 2,
      level: -14,
      notes: read(`
        . .  |  . .  |  . .  |  . 1'  |  . .  |  . .  |  . .  |  . 5  |
        . .  |  . .  |  . .  |  . .   |  . .  |  . .  |  . .  |  . 1' `),
    },
  ],
};

/**
 * Each chord name or pair fills one bar, and with a single pattern each bar is plucked alike. In
 * the eleventh bar, `Am F`, the first half takes its strings from Am and the second from F: string
 * 2 at 0.5 is `1,` of F, pitch -12, and rings for half a bar. The melody has no "-", so its notes
 * are an eighth of a bar long each. The taps repeat two bars six times and the thon one bar twelve
 * times; a pattern whose bars do not divide 12 evenly would make `again` ask for a broken array
 * length and throw.
 */
export const workshop: Piece = {
  bars: 12,
  tempo: song.TEMPO,
  room: song.air,
  parts: [
    {
      play: ranat,
      octave: 1,
      level: 0,
      notes: read(`
        5 1' . 6   5 3 5 .  |  2 3 5 3   2 . 5 .  |  3 5 . 6   1' 6 1' .  |  6 5 6 1'  6 . . .  |
        6 . 6 1'   6 5 3 .  |  5 . 5 6   5 3 2 .  |  3 . 3 5   3 2 1 .    |  2 3 5 6   5 . . .  |
        5 1' . 6   5 3 5 .  |  2 3 5 3   2 . 5 .  |  3 5 . 3   2 1 6, .   |  1 . 5 .   1 . . .  `),
    },
    {
      play: guitar,
      level: -4,
      notes: pick('C | G | Am | F | Am | C | Am | G | C | G | Am F | C', '1 . 3+4 .  2 . 3+4 3'),
    },
    { play: taps, level: -19, notes: strokes('1 . 2 .  1 1 2 . | 1 . 2 .  1 . 2 2', 12) },
    { play: thon, level: -15, notes: strokes('1 . . .  1 . 3 .', 12) },
  ],
};

/**
 * Melody and chords are each put together from three fragments of four bars, so both must change
 * together to stay at 12. `joined` sets the "|" between fragments, which is why none may begin or
 * end with one: an empty bar would pass `read` without a word and push the later melody one bar
 * back, while `pick` would throw for want of a chord name. In the seventh bar, `F C`, the bass is
 * `4,,` (-19) at the start and `1,` (-12) from the half. The klong's two bars run six times, the
 * bar of taps twelve times.
 */
export const barracks: Piece = {
  bars: 12,
  tempo: song.TEMPO,
  room: song.air,
  parts: [
    {
      play: khlui,
      octave: 1,
      level: 0,
      notes: read(
        joined(
          song.earnest,
          `3' - - 2' 1' - 6 -  |  2' - - 1'  6 - 5 -  |  1' - - 6  5 - 3 -  |  5 - 6 5  3 - - .`,
          song.earnestClose,
        ),
      ),
    },
    {
      play: guitar,
      level: -4,
      notes: pick(joined(song.earnestChords, 'Am | G | F C | C', song.earnestCloseChords), '1 . 2+3 2+3  1 . 2+3 .'),
    },
    { play: klong, level: -12, notes: strokes('1 . . .  1 . 2 . | 1 . . .  1 . 2 2', 12) },
    { play: taps, level: -20, notes: strokes('. . 2 .  . . 2 2', 12) },
  ],
};

/** Everybody at once: the song runs along in quick notes, as players of the ranat love to do. */
export const market: Piece = {
  bars: 12,
  tempo: song.TEMPO,
  room: song.air,
  parts: [
    {
      play: ranat,
      octave: 1,
      level: 0,
      notes: read(`
        56 1'- 61' 65   5- 35 3- .   |  23 5- 35 32    2- 12 2- .   |
        35 6- 56 1'2'   1'- 61' 65 . |  6- 56 1'6 56   6- - . .     |
        3'- 2'3' 2'1' 61'  1'- 6- 5- . |  1'- 61' 65 35  6- 56 6- .   |
        2'- 1'2' 1'6 56  6- 5- 6- .  |  35 6- 56 1'2'  2'- - . .    |
        56 1'- 61' 65   5- 35 3- .   |  23 5- 35 32    2- 12 2- .   |
        35 6- 53 23     2- 12 16, .  |  1- 23 56 53    1- - . .     `),
    },
    {
      play: khim,
      level: -5,
      notes: pick(
        joined(song.openingChords, song.heightChords, song.closeChords),
        '1 3 4 3  5 3 4 3',
        '1 3 4 3  2 3 5 4',
      ),
    },
    { play: ching, level: -15, notes: strokes('1 . 2 .  1 . 2 .', 12) },
    { play: thon, level: -13, notes: strokes('1 . 2 3  . 2 1 2 | 1 . 2 3  . 2 22 2', 12) },
  ],
};

/** Two who take their time: the dulcimer speaks, the flute answers. */
export const tea: Piece = {
  bars: 12,
  tempo: song.TEMPO,
  room: song.air,
  parts: [
    {
      play: khim,
      octave: 1,
      level: 0,
      notes: read(`
        5 1' - 6  5 - 3 -  |  2 3 5 3  2 - - -  |  . . . .  . . . .  |  . . . .  . 5 6 1'  |
        3' - - 2' 1' - 6 - |  1' - 6 5 6 - - -  |  . . . .  . . . .  |  . . . .  . 3 5 6   |
        5 1' - 6  5 - 3 -  |  2 3 5 3  2 - - -  |  3 5 - 3  2 - 1 6, |  1 - - -  - - - -   `),
    },
    {
      play: khlui,
      octave: 1,
      level: 0,
      echo: 0.3,
      notes: read(`
        . . . .  . . . .   |  . . . .  . . . .  |  3 - 5 6  1' - 6 5 |  6 - - -  - . . .   |
        . . . .  . . . .   |  . . . .  . . . .  |  2' - 1' 6 5 - 6 - |  5 - - -  - . . .   |
        . . . .  . . . .   |  . . . .  . . . .  |  . . . .  . . . .  |  . . . .  5 - 3 -   `),
    },
    {
      play: guitar,
      level: -5,
      notes: pick(
        joined(song.openingChords, song.heightChords, song.closeChords),
        '1 . . 3  . . 4 .',
        '1 . 3 .  . . 2 .',
      ),
    },
  ],
};

/** The song as slow as incense, among bronze. */
export const temple: Piece = {
  bars: 16,
  tempo: song.TEMPO,
  room: song.hall,
  parts: [
    { play: khlui, octave: 1, level: 0, echo: 0.45, notes: read(joined(song.slowOpening, song.slowClose)) },
    {
      play: khong,
      level: -4,
      echo: 0.4,
      notes: read(`
        1 . 5 .   |  . . 5 .  |  2 . 5 .  |  . . 5 .   |  6, . 3 .  |  . . 3 .  |  1 . 6 .  |  . 5 6 1'  |
        1 . 5 .   |  . . 5 .  |  2 . 5 .  |  . . 5 .   |  6, . 3 .  |  1 . 6 .  |  1 . 5 .  |  . 5 3 1   `),
    },
    {
      play: gong,
      octave: -1,
      level: -8,
      notes: read('1 | . | 5, | . | 6, | . | 1 | . | 1 | . | 5, | . | 6, | . | 1 | .'),
    },
    { play: bell, octave: 2, level: -13, echo: 0.6, notes: read(again('. . . . | . . 5 . | . . . . | . . . 1', 16)) },
  ],
};
