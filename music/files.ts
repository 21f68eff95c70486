/** Every sound file of the town, and how it is made. */

import { ambience } from './ambience.ts';
import { arrange, PACKET, type Piece } from './arrange.ts';
import { master, once } from './master.ts';
import * as outdoors from './outdoors.ts';
import * as rooms from './rooms.ts';
import { RATE, type Wave } from './sound.ts';
import { war_battle, war_deploy, war_lose, war_start, war_win } from './war.ts';

/**
 * Nothing is rendered here: make runs only when the function under a name is called.
 */
const map = <From>(makers: Readonly<Record<string, From>>, make: (name: string, from: From) => Wave) =>
  Object.entries(makers).map(([name, from]) => [name, () => make(name, from)] as const);

/**
 * Spreading the modules turns each of their exports into a song, so they may export nothing but
 * pieces.
 */
const songs: Readonly<Record<string, Piece>> = { ...outdoors, ...rooms, war_deploy, war_battle };
const stings: Readonly<Record<string, Piece>> = { war_start, war_win, war_lose };

/**
 * Ambience may look up to 2 seconds back for its quiet start, songs only 0.1. The stings fade
 * after master, so the fade is not levelled again.
 */
export const files: ReadonlyMap<string, () => Wave> = new Map([
  ...map(songs, (name, piece) => master(arrange(name, piece))),
  ...map(ambience, (_, make) => master(make(), 2)),
  ...map(stings, (name, piece) => once(master(arrange(name, piece)))),
]);

export { PACKET, RATE };
