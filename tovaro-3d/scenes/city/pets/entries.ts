/** Reads the pushed records: which pets show in the city now, where they stand and what they do. */

import { rideIdOf } from '../../../art/pets/rides/rides.ts';
import { parseTime, record, text } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { posAt, posAtSmooth } from '../../../model/pets.ts';
import type { CityModel, Lang, PetRecord, PetTask } from '../../../model/types.ts';
import { curLang, localName } from '../../../services/text/text.ts';
import type { CityContext } from '../context.ts';
import { onRoads, wallNudge } from '../paths.ts';
import { type PetEntry, sleeps } from './pet.ts';

/** Task kinds that name their own activity. */
const WORK = new Set(['gather', 'craft', 'build', 'farm', 'learn', 'heal', 'rest', 'eat']);

/** What a task shows at this server time; nothing before its start and from its end on. */
function activityOf(task: PetTask | null | undefined, now: number): string {
  if (!task) return '';
  let read = tasks.get(task);
  if (!read) {
    const word = text(task.activity) || (WORK.has(task.kind ?? '') ? task.kind! : '');
    const start = task.startedAt ? parseTime(task.startedAt) : 0;
    const end = task.endsAt ? parseTime(task.endsAt) : Number.POSITIVE_INFINITY;
    tasks.set(task, (read = { word, start, end }));
  }
  return read.start <= now && now < read.end ? read.word : '';
}

/** What each task says; tasks are never changed in place. */
const tasks = new WeakMap<PetTask, { word: string; start: number; end: number }>();

function rideOf(pet: PetRecord): string {
  if (pet.dismounted) return '';
  const mount = pet.mount;
  const word = record(pet.look).ride || (record(mount).itemId ?? record(mount).kind ?? mount);
  return rideIdOf(word) ?? '';
}

/** What a record says, as long as the city and the language are the same; only who is under way moves meanwhile. */
interface Reading {
  entry: PetEntry;
  city: CityModel;
  lang: Lang;
  /** Null while it is unknown or changes. */
  place: 'some' | 'none' | null;
}

const readings = new WeakMap<PetRecord, Reading>();

function read(ctx: CityContext, pet: PetRecord, mine: boolean): Reading {
  const { city } = ctx.data;
  const lang = curLang();
  const known = readings.get(pet);
  if (known?.city === city && known.lang === lang && known.entry.mine === mine) return known;
  const reading: Reading = { entry: begin(city, pet, mine), city, lang, place: null };
  readings.set(pet, reading);
  return reading;
}

function begin(city: CityModel, pet: PetRecord, mine: boolean): PetEntry {
  const inside = pet.pos?.inside;
  const home = inside ? city.officials.find((official) => official.id === String(inside)) : undefined;
  return {
    key: mine ? '__me' : pet.key,
    petKey: text(pet.key) || '__me',
    mine,
    name: localName(mine ? pet.name : pet.petName) || localName(mine ? pet.petName : pet.name),
    color: pet.color,
    x: 0,
    y: 0,
    moving: false,
    activity: '',
    ride: rideOf(pet),
    inTemple: home?.kind === 'temple' || home?.kind === 'pagoda',
    record: pet,
  };
}

/** What a pet does now, and where; null when it stands nowhere, or marches at the head of a column. */
export function entryOf(ctx: CityContext, pet: PetRecord, mine: boolean): PetEntry | null {
  const { marches } = ctx.layers;
  if ((mine && marches.leadsMine()) || (pet.key && marches.leads(pet.key))) return null;
  const reading = read(ctx, pet, mine);
  const { entry, city } = reading;
  entry.activity = activityOf(pet.task, ctx.now);
  if (reading.place) return reading.place === 'some' ? entry : null;
  const { x, y } = pet.pos ?? {};
  const rest = { x: x ?? Number.NaN, y: y ?? Number.NaN };
  const walked = posAtSmooth(onRoads(ctx, pet.task), rest, ctx.now);
  // Once there it belongs to the tile that its record names, whatever stands on it.
  const at = walked?.moving ? walked : posAt(pet.task, rest, ctx.now);
  if (pet.task?.kind !== 'move') reading.place = at ? 'some' : 'none';
  if (!at) return null;
  const { x: px, y: py } = wallNudge(city, at);
  return set(entry, { x: px, y: py, moving: at.moving });
}

/** The other pets in the order of their records, the own one last. */
export function listPets(ctx: CityContext): PetEntry[] {
  const out: PetEntry[] = [];
  for (const pet of ctx.data.others) {
    const drawn = ctx.pets.get(pet.key);
    const asleep = drawn?.entry.record === pet && sleeps(drawn, ctx.tick);
    const entry = asleep ? drawn.entry : entryOf(ctx, pet, false);
    if (entry) out.push(entry);
  }
  const own = ctx.data.me?.pet;
  const entry = own && entryOf(ctx, own as PetRecord, true);
  if (entry) out.push(entry);
  return out;
}
