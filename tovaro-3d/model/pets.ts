/** Pets as the host sends them, and where they stand on the way of their task. */

import { clamp, type Point, type Polyline, placeAt, polyline } from '../core/motion.ts';
import {
  finite,
  isRecord,
  lookup,
  parseColor,
  parsePath,
  parsePoint,
  parseTime,
  record,
  text,
} from '../core/outside.ts';
import { set } from '../core/set.ts';
import type { LookRecord, PetPosition, PetState, TaskRecord } from '../records.ts';
import type { MeRecord, PetPlace, PetRecord, PetTask } from './types.ts';

interface PetColor {
  /** The colour it hatched in. Nobody hatches white, red or black. */
  egg?: string;
  /** Its softer tone on small figures and on sails. */
  soft: number;
}

const GREEN: PetColor = { egg: '#2ee6a6', soft: 0x8fd18a };
const BLUE: PetColor = { egg: '#3db8ff', soft: 0x7fb2e5 };
const YELLOW: PetColor = { egg: '#ffd93b', soft: 0xf0dc7a };
const PURPLE: PetColor = { egg: '#9b6bff', soft: 0xb79be0 };
const ORANGE: PetColor = { egg: '#ff7a45', soft: 0xf0a35e };

/** The words in which the host names a pet's colour. */
export const PET_COLORS = {
  pink: { egg: '#ff4fa0', soft: 0xf2a3b8 },
  mint: GREEN,
  sky: BLUE,
  lemon: YELLOW,
  grape: PURPLE,
  coral: ORANGE,
  gold: { egg: '#ffc233', soft: 0xe8c25a },
  green: GREEN,
  blue: BLUE,
  yellow: YELLOW,
  purple: PURPLE,
  orange: ORANGE,
  white: { soft: 0xf2f2ee },
  red: { soft: 0xe5776b },
  black: { soft: 0x555555 },
} as const satisfies Record<string, PetColor>;

export const colorNamed = (word: string): PetColor | null => lookup<PetColor, null>(PET_COLORS, word, null);

/** The colour in which a pet, an owner or a general is drawn as a small figure: that of its look before its own. */
export function petColor<F>(pet: unknown, fallback: F): number | F {
  const { color, look } = record<PetState>(pet);
  const told = record<LookRecord>(look).color ?? color;
  const hex = parseColor(told, -1);
  return hex >= 0 ? hex : (colorNamed(text(told).trim().toLowerCase())?.soft ?? fallback);
}

/** Server time in milliseconds; NaN when unreadable. */
const toMs = parseTime;

/** A task with its path as points; null when there is none. */
export function normTask(task: unknown): PetTask | null {
  if (!isRecord<TaskRecord>(task)) return null;
  return ('path' in task ? { ...task, path: parsePath(task.path) } : task) as PetTask;
}

export function normPet(pet: unknown): PetRecord {
  const source = record<PetState>(pet);
  return { ...source, key: text(source.key), pos: normPlace(source.pos), task: normTask(source.task) } as PetRecord;
}

export function normMe(me: unknown): MeRecord {
  const source = record<MeRecord>(me);
  if (!isRecord<PetState>(source.pet)) return source as MeRecord;
  const { pet } = source;
  // Without a word of its task it goes on with that.
  const task = pet.task === undefined ? undefined : normTask(pet.task);
  return { ...source, pet: { ...pet, pos: normPlace(pet.pos), task } } as MeRecord;
}

/** The city whose code a pet's `scene` begins with; empty where the host names its places otherwise. */
export function cityIn(scene: unknown): string {
  const [city = ''] = text(scene).split('~');
  return /^[A-Z]{3}$/.test(city) ? city : '';
}

export const isAfloat = (scene: unknown): boolean => text(scene).endsWith('~sea');

/** Whether a pet is somewhere else than in a city's streets and houses: what its place says means nothing there. */
export function isElsewhere(scene: unknown, iso3: string): boolean {
  const city = cityIn(scene);
  // A city that the host has prepared itself may have no code.
  return isAfloat(scene) || (city !== '' && iso3 !== '' && city !== iso3);
}

/** A coordinate that is no number is left out, so that nobody can reckon with it. */
function normPlace(pos: unknown): PetPlace {
  const place = record<PetPosition>(pos);
  return { ...place, x: finite(place.x), y: finite(place.y) } as PetPlace;
}

interface PathPos extends Point {
  moving: boolean;
}

interface Walk {
  line: Polyline;
  start: number;
  end: number;
}

/** A pet's own place, as far as the host has told it. */
type Place = Partial<Point> | null | undefined;

/** The walk of each task, measured when it is first asked for; tasks are never changed in place. */
const walks = new WeakMap<PetTask, Walk>();

function walkOf(task: PetTask, fallback: Place): Walk {
  let walk = walks.get(task);
  if (walk) return walk;
  const { path = [] } = task;
  const points = path.length > 0 ? path : [task.from, task.to].map((end) => parsePoint(end) ?? parsePoint(fallback));
  walk = {
    line: polyline(points.filter((at) => at !== null)),
    start: toMs(task.startedAt),
    end: toMs(task.endsAt),
  };
  // Without a path the line may hang on the fallback, which can change.
  if (path.length > 0) walks.set(task, walk);
  return walk;
}

/** The share of a walk done at a server time; NaN when the task does not say when. */
function shareOf(walk: Walk, t: number): number {
  return clamp((t - walk.start) / Math.max(1, walk.end - walk.start), 0, 1);
}

/**
 * Where a pet stands at a server time; null when neither its task nor the fallback gives a place. The answer is `at`:
 * whoever asks in every frame has a record for it.
 */
export function posAt(
  task: PetTask | null | undefined,
  fallback: Place,
  t: number,
  at: PathPos = { x: 0, y: 0, moving: false },
): PathPos | null {
  if (task?.kind === 'move') {
    const walk = walkOf(task, fallback);
    const share = shareOf(walk, t);
    const { line } = walk;
    if (line.points.length > 0 && !Number.isNaN(share)) {
      placeAt(line, share * line.total, at);
      at.moving = share < 1 && line.total > 0;
      return at;
    }
  }
  const rest = parsePoint(fallback);
  return rest && set(at, { x: rest.x, y: rest.y, moving: false });
}

/** How far to both sides a corner is rounded, in tiles. */
const CORNER = 0.6;
const before: Point = { x: 0, y: 0 };
const after: Point = { x: 0, y: 0 };

/** As `posAt`, with rounded corners: on a diagonal staircase of tiles a pet walks straight. */
export function posAtSmooth(
  task: PetTask | null | undefined,
  fallback: Place,
  t: number,
  out?: PathPos,
): PathPos | null {
  const at = posAt(task, fallback, t, out);
  if (!at?.moving || !task) return at;
  const walk = walkOf(task, fallback);
  const { line } = walk;
  if (line.points.length < 3) return at;
  // As `smoothAlong` does, without a look ahead: every pet under way asks in every frame.
  const far = shareOf(walk, t) * line.total;
  const reach = Math.min(CORNER, far, line.total - far);
  if (reach < 0.001) return at;
  placeAt(line, far - reach, before);
  placeAt(line, far + reach, after);
  at.x = (before.x + after.x + 2 * at.x) / 4;
  at.y = (before.y + after.y + 2 * at.y) / 4;
  return at;
}
