/** Which pets craft, what they make, where their benches have room, and how far it is. */

import { clamp, type Spot } from '../../../core/motion.ts';
import { lookup, parseTime, record, text } from '../../../core/outside.ts';
import { BLOCKED, holds } from '../../../model/tiles.ts';
import type { PetTask, TileBounds } from '../../../model/types.ts';
import type { TaskDetail } from '../../../records.ts';
import { T } from '../../../services/text/text.ts';
import type { BusyPet, DressFrame } from '../api.ts';
import { RECIPES } from './recipes.ts';
import type { Station } from './stations.ts';

/** Where a craft is at home when the server names no recipe. */
const WORKPLACE: Readonly<Record<string, Station>> = {
  smelt: 'forge',
  carpentry: 'bench',
  weave: 'loom',
  pottery: 'kiln',
  cook: 'stove',
  shipbuild: 'hull',
  medicine: 'mortar',
  craft: 'bench',
  fish: 'net',
};

const CRAFTS = new Set(['smelt', 'carpentry', 'weave', 'pottery', 'cook', 'shipbuild', 'medicine', 'craft']);

/** The own pet's key. */
export const OWN = '__me';

type Site = Pick<DressFrame, 'city' | 'tileAt'>;

/** How long a task takes that does not tell its end. */
const UNKNOWN_MS = 60_000;

/** The station stands so far ahead of its pet. */
const AHEAD = 1.3;
const SHIP_AHEAD = 1.7;

export interface Job {
  key: string;
  station: Station;
  /** What is made. */
  name: string;
  startsAt: number;
  endsAt: number;
}

export function isCrafting(task: PetTask): boolean {
  return task.kind !== 'move' && (task.kind === 'craft' || CRAFTS.has(text(task.activity)));
}

export interface Bench extends Spot {
  station: Station;
  /** Its front looks at the pet. */
  yaw: number;
}

/** How far from its middle a bench and what lies around it reach, and how far a pet. */
const reachOf = (station: Station) => (station === 'hull' ? 1.4 : 1.15);
const PET_REACH = 0.45;
/** A pet may shift so far before its bench. */
const SLACK = 0.25;

/** `Math.hypot` would leave garbage for each of thousands. */
const away = (a: Spot, b: Spot) => Math.sqrt((a.x - b.x) ** 2 + (a.z - b.z) ** 2);
const aheadOf = (station: Station, { mount }: BusyPet) =>
  (station === 'hull' ? SHIP_AHEAD : AHEAD) + Math.max(0, mount - PET_REACH);

/** Whether nobody else stands or works where a pet may have its bench. */
function isFree(bench: Bench, pet: BusyPet, benches: readonly Bench[], pets: readonly Spot[]): boolean {
  const reach = reachOf(bench.station);
  for (const other of benches) if (away(bench, other) < reach + reachOf(other.station)) return false;
  const room = (reach + PET_REACH) ** 2;
  for (const other of pets) {
    const dx = other.x - bench.x;
    const dz = other.z - bench.z;
    if (dx * dx + dz * dz < room && away(other, pet) >= PET_REACH) return false;
  }
  return true;
}

/** No bench reaches farther from its pet. */
const NEAR = 6;

/**
 * Tells whether the ground before a pet takes a bench: not in walls or water, nor in a house or yard where the pet is
 * not itself.
 */
function groundFor(station: Station, pet: BusyPet, { city, tileAt }: Site): (bench: Bench) => boolean {
  const ahead = aheadOf(station, pet);
  const houses: TileBounds[] = [];
  const add = ({ x, y, w, h }: Record<'x' | 'y' | 'w' | 'h', number>) => {
    // A town has hundreds, and a bench is near.
    if (pet.x < x - NEAR || pet.x > x + w + NEAR || pet.z < y - NEAR || pet.z > y + h + NEAR) return;
    const house = { x0: x, y0: y, x1: x + w, y1: y + h };
    if (!holds(house, pet.x, pet.z)) houses.push(house);
  };
  for (const official of city.officials) add(official);
  for (const plot of city.plots) if (plot.building) add(plot);
  return ({ yaw }) => {
    const [sin, cos] = [-Math.sin(yaw), -Math.cos(yaw)];
    return [-0.8, 0, 0.8].every((aside) =>
      [ahead - 0.3, ahead + 0.5].every((far) => {
        const [x, z] = [pet.x + far * sin + aside * cos, pet.z + far * cos - aside * sin];
        return !BLOCKED.includes(tileAt(Math.floor(x), Math.floor(z))) && !houses.some((house) => holds(house, x, z));
      }),
    );
  };
}

/** Whether a pet stands before its bench with nobody else in it, and nothing has been built there meanwhile. */
export function fits(
  bench: Bench,
  pet: BusyPet,
  site: Site,
  benches: readonly Bench[],
  pets: readonly Spot[],
): boolean {
  const far = away(bench, pet) - aheadOf(bench.station, pet);
  return Math.abs(far) < SLACK && isFree(bench, pet, benches, pets) && groundFor(bench.station, pet, site)(bench);
}

/** To the sides, if there is no room ahead, and behind it at last. */
const TURNS = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6, -6, 7, -7, 8].map((part) => (part * Math.PI) / 8);

/** Where a pet has room for its bench: on open ground, and not where others stand and work. The own pet gets one in any case. */
export function findRoom(
  station: Station,
  pet: BusyPet,
  site: Site,
  benches: readonly Bench[],
  pets: readonly Spot[],
): Bench | null {
  const ahead = aheadOf(station, pet);
  const all = TURNS.map((turn): Bench => {
    const yaw = pet.yaw + turn;
    return { station, x: pet.x + ahead * Math.sin(yaw), z: pet.z + ahead * Math.cos(yaw), yaw: yaw + Math.PI };
  });
  const possible = all.filter(groundFor(station, pet, site));
  const free = possible.find((bench) => isFree(bench, pet, benches, pets));
  if (free || pet.key !== OWN) return free ?? null;
  const others = pets.filter((other) => away(other, pet) >= PET_REACH);
  const room = (bench: Bench) => Math.min(...others.map((other) => away(other, bench)));
  return possible.reduce((best, bench) => (room(bench) > room(best) ? bench : best), possible[0] ?? all[0]!);
}

const keys = new WeakMap<BusyPet, { task: PetTask; key: string }>();

/** Names a pet's work: one key for as long as it does one task. */
export function jobKey(pet: BusyPet): string {
  const { task } = pet;
  let known = keys.get(pet);
  if (known?.task !== task) {
    known = { task, key: `${pet.key}:${text(task.id) || text(task.startedAt)}` };
    keys.set(pet, known);
  }
  return known.key;
}

export function jobOf(pet: BusyPet, now: number): Job {
  const { task } = pet;
  const activity = text(task.activity);
  const recipe = lookup(RECIPES, text(record<TaskDetail>(task.detail).recipeId) || text(task.recipeId), undefined);
  const station = recipe?.station ?? lookup(WORKPLACE, activity, 'bench');
  const [startsAt, endsAt] = [parseTime(task.startedAt), parseTime(task.endsAt)];
  return {
    key: jobKey(pet),
    station,
    name: T(recipe?.name ?? (activity === 'cook' ? '做饭' : '加工')),
    startsAt: Number.isNaN(startsAt) ? now : startsAt,
    endsAt: Number.isNaN(endsAt) ? now + UNKNOWN_MS : endsAt,
  };
}

export const progressOf = ({ startsAt, endsAt }: Job, now: number): number =>
  clamp((now - startsAt) / Math.max(1, endsAt - startsAt), 0, 1);
