/** What a battle begins with. */

import { createCapture } from '../field/capture.ts';
import { createGrid } from '../grid.ts';
import { createHands } from '../hands/hands.ts';
import { createDetail } from '../squads/detail.ts';
import { createLeaders } from '../squads/leaders.ts';
import type { Fight } from '../state.ts';
import { createQueue } from '../steps/queue.ts';
import { createIntro } from './intro.ts';

export const newFight = (): Fight => ({
  battle: null,
  phase: 'none',
  mySide: 'a',
  spectator: false,
  stepMs: 2000,
  endsAt: Number.NaN,
  marchUntil: Number.NaN,
  grid: createGrid(),
  teams: new Map(),
  units: new Map(),
  builds: new Map(),
  corpses: [],
  strength: { now: null, end: null, start: {}, reserve: { a: 0, b: 0 }, reserveMen: { a: 0, b: 0 } },
  capture: createCapture(),
  intro: createIntro(),
  steps: createQueue(),
  hands: createHands(),
  detail: createDetail(),
  leaders: createLeaders(),
  pace: new Map(),
  blades: new Map(),
});
