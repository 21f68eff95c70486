/** Which pets craft, what they make, and how far it is. */

import { clamp } from '../../../core/motion.ts';
import { lookup, parseTime, record, text } from '../../../core/outside.ts';
import { BLOCKED, holds } from '../../../model/tiles.ts';
import type { PetTask } from '../../../model/types.ts';
import { curLang } from '../../../services/text/text.ts';
import type { Spot } from '../../live/api.ts';
import type { BusyPet, DressFrame } from '../api.ts';
import { type Names, RECIPES } from './recipes.ts';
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

const MAKING: Names = ['制作中：', 'Making: ', 'กำลังทำ: '];
const COOKING: Names = ['做饭', 'crafting', 'กำลังทำ'];
const CRAFTING: Names = ['加工', 'crafting', 'กำลังทำ'];

type Site = Pick<DressFrame, 'city' | 'tileAt'>;

/** How long a task takes that does not tell its end. */
const UNKNOWN_MS = 60_000;

/** The station stands so far ahead of its pet. */
const AHEAD = 1.3;
const SHIP_AHEAD = 1.7;

export interface Job {
  key: string;
  station: Station;
  name: string;
  /** What its label says. */
  title: string;
  x: number;
  z: number;
  /** Its front looks at the pet. */
  yaw: number;
  startsAt: number;
  endsAt: number;
}

export function isCrafting(task: PetTask): boolean {
  return task.kind !== 'move' && (task.kind === 'craft' || CRAFTS.has(text(task.activity)));
}

/** Burmese reads the English words. */
function inWords([zh, en, th]: Names): string {
  const lang = curLang();
  return lang === 'zh' ? zh : lang === 'th' ? th : en;
}

/** Whether a bench has room before a pet: not in walls or water, nor in a house or yard where the pet is not itself. */
function hasRoom({ city, tileAt }: Site, pet: Spot, yaw: number, ahead: number): boolean {
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  const houses = [...city.officials, ...city.plots.filter(({ building }) => building)];
  const others = houses
    .map(({ x, y, w, h }) => ({ x0: x, y0: y, x1: x + w, y1: y + h }))
    .filter((house) => !holds(house, pet.x, pet.z));
  return [-0.8, 0, 0.8].every((aside) =>
    [ahead - 0.3, ahead + 0.5].every((far) => {
      const [x, z] = [pet.x + far * sin + aside * cos, pet.z + far * cos - aside * sin];
      return !BLOCKED.includes(tileAt(Math.floor(x), Math.floor(z))) && !others.some((house) => holds(house, x, z));
    }),
  );
}

/** To the sides, if there is no room ahead, and behind it at last. */
const TURNS = [0, 1, -1, 2, -2, 3, -3, 4].map((eighths) => (eighths * Math.PI) / 4);

/** The same for as long as a pet does one task. */
export const jobKey = ({ key, task }: BusyPet): string => `${key}:${text(task.id) || text(task.startedAt)}`;

export function jobOf(pet: BusyPet, now: number, site: Site): Job {
  const { task } = pet;
  const activity = text(task.activity);
  const recipe = lookup(RECIPES, text(record(task.detail).recipeId) || text(task.recipeId), undefined);
  const station = recipe?.station ?? lookup(WORKPLACE, activity, 'bench');
  const ahead = station === 'hull' ? SHIP_AHEAD : AHEAD;
  const yaw = pet.yaw + (TURNS.find((turn) => hasRoom(site, pet, pet.yaw + turn, ahead)) ?? 0);
  const [startsAt, endsAt] = [parseTime(task.startedAt), parseTime(task.endsAt)];
  const name = inWords(recipe?.names ?? (activity === 'cook' ? COOKING : CRAFTING));
  return {
    key: jobKey(pet),
    station,
    name,
    // "Making: crafting" would say one thing twice.
    title: recipe ? inWords(MAKING) + name : name,
    x: pet.x + ahead * Math.sin(yaw),
    z: pet.z + ahead * Math.cos(yaw),
    yaw: yaw + Math.PI,
    startsAt: Number.isNaN(startsAt) ? now : startsAt,
    endsAt: Number.isNaN(endsAt) ? now + UNKNOWN_MS : endsAt,
  };
}

export const progressOf = ({ startsAt, endsAt }: Job, now: number): number =>
  clamp((now - startsAt) / Math.max(1, endsAt - startsAt), 0, 1);
