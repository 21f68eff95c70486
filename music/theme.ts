/**
 * The town's song. It keeps to the five steps 1 2 3 5 6, and each place plays it in its own way. All calm places share
 * its tempo and the key of C, in which the effects ring too: whatever sounds at once, sounds together.
 */

import type { Room } from './room.ts';

export const TEMPO = 72;

export const opening = `
  5 1' - 6   5 - 3 -  |  2 3 5 3   2 - - .  |  3 5 - 6   1' - 6 5  |  6 - - -   - . . .`;
export const answer = `
  5 1' - 6   5 - 3 -  |  2 3 5 3   2 - 1 -  |  6, 1 - 2  3 - 5 3   |  1 - - -   - . . .`;
export const height = `
  3' - - 2'  1' - 6 - |  1' - 6 5  6 - - .  |  2' - - 1' 6 - 5 -   |  3 5 6 1'  2' - - .`;
export const close = `
  5 1' - 6   5 - 3 -  |  2 3 5 3   2 - - .  |  3 5 - 3   2 - 1 6,  |  1 - - -   - . . .`;

export const openingChords = 'C | G | Am | F';
export const answerChords = 'C | G | F G | C';
export const heightChords = 'Am | F | Dm | G';
export const closeChords = 'C | G | Am F | C';

/** The song from one step higher up, where it sounds earnest. */
export const earnest = `
  6 2' - 1'  6 - 5 -  |  3 5 6 5   3 - - .  |  5 6 - 1'  2' - 1' 6 |  1' - - -  - . . .`;
export const earnestClose = `
  6 2' - 1'  6 - 5 -  |  3 5 6 5   3 - 2 -  |  3 5 - 3   2 - 1 2   |  6, - - -  - . . .`;
export const earnestChords = 'Am | C | F G | Am';
export const earnestCloseChords = 'Am | C | Am G | Am';

/** The song at half its pace. */
export const slowOpening = `
  5 - 1' -  - - 6 -  |  5 - - -  3 - - .  |  2 - 3 -  5 - 3 -  |  2 - - -  - - . .  |
  3 - 5 -   - - 6 -  |  1' - - - 6 - 5 -  |  6 - - -  - - - -  |  - - . .  . . . .`;
export const slowClose = `
  5 - 1' -  - - 6 -  |  5 - - -  3 - - .  |  2 - 3 -  5 - 3 -  |  2 - - -  - - . .  |
  3 - 5 -   - - 3 -  |  2 - - -  1 - 6, - |  1 - - -  - - - -  |  - - . .  . . . .`;
export const slowOpeningChords = 'C | C | G | G | Am | Am | F | F';
export const slowCloseChords = 'C | C | G | G | Am | F | C | C';

export const air: Room = { seconds: 0.9, size: 1, hz: 3500 };
export const hall: Room = { seconds: 2.6, size: 1.9, hz: 2800 };
