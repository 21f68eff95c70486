/** Every sound file of the town, and how it is made. */

import { arrange, type Piece } from './arrange.ts';
import { master } from './master.ts';
import * as outdoors from './outdoors.ts';
import * as rooms from './rooms.ts';
import type { Wave } from './sound.ts';

const pieces: Readonly<Record<string, Piece>> = { ...outdoors, ...rooms };

export const files: Readonly<Record<string, () => Wave>> = Object.fromEntries(
  Object.entries(pieces).map(([name, piece]) => [name, () => master(arrange(name, piece))]),
);
