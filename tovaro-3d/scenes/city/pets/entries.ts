/** Reads the pushed records: which pets show in the city now, where they stand and what they do. */

import { rideIdOf } from '../../../art/pets/rides/rides.ts';
import { type Also, parseTime, record, text } from '../../../core/outside.ts';
import { isElsewhere, posAt, posAtSmooth } from '../../../model/pets.ts';
import type { CityModel, Lang, PetRecord, PetTask } from '../../../model/types.ts';
import type { LookRecord } from '../../../records.ts';
import { curLang, localName } from '../../../services/text/text.ts';
import type { CityContext } from '../context.ts';
import { keepOffWall, onRoads } from '../paths.ts';
import { type PetEntry, sleeps } from './pet.ts';

/** Task kinds that name their own activity. */
const WORK = new Set(['gather', 'craft', 'build', 'farm', 'learn', 'heal', 'rest', 'eat']);

/** What a task shows, and when: nothing before its start and from its end on. */
interface Work {
  word: string;
  start: number;
  end: number;
}

function workOf(task: PetTask | null | undefined): Work {
  return {
    word: text(task?.activity) || (WORK.has(task?.kind ?? '') ? task!.kind! : ''),
    start: task?.startedAt ? parseTime(task.startedAt) : 0,
    end: task?.endsAt ? parseTime(task.endsAt) : Number.POSITIVE_INFINITY,
  };
}

type Mount = Also<'itemId' | 'kind'>;

function rideOf(pet: PetRecord): string {
  if (pet.dismounted) return '';
  const mount = pet.mount;
  const ridden = record<Mount>(mount).itemId ?? record<Mount>(mount).kind ?? mount;
  return rideIdOf(record<LookRecord>(pet.look).ride) ?? rideIdOf(ridden) ?? '';
}

/** What a record says, as long as the city and the language are the same; only who is under way moves meanwhile. */
interface Reading {
  entry: PetEntry;
  /** What it comes on. */
  ride: string;
  city: CityModel;
  lang: Lang;
  work: Work;
  /** What its record says of its place means nothing in this city. */
  elsewhere: boolean;
  /** From this server time on it stays where it is, or nowhere. */
  stands: number;
  placed: boolean;
}

const readings = new WeakMap<PetRecord, Reading>();

function read(ctx: CityContext, pet: PetRecord, mine: boolean): Reading {
  const { city } = ctx.data;
  const lang = curLang();
  const known = readings.get(pet);
  if (known?.city === city && known.lang === lang && known.entry.mine === mine) return known;
  const reading: Reading = {
    entry: begin(city, pet, mine),
    ride: rideOf(pet),
    city,
    lang,
    work: workOf(pet.task),
    elsewhere: isElsewhere(pet.pos?.scene, city.iso3),
    stands: Number.POSITIVE_INFINITY,
    placed: false,
  };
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
    ride: '',
    inTemple: home?.kind === 'temple' || home?.kind === 'pagoda',
    record: pet,
  };
}

/** What a pet does now, and where; null when it stands nowhere, or marches at the head of a column. */
export function entryOf(ctx: CityContext, pet: PetRecord, mine: boolean): PetEntry | null {
  const { marches } = ctx.layers;
  if ((mine && marches.leadsMine()) || (pet.key && marches.leads(pet.key))) return null;
  const { now } = ctx;
  const reading = read(ctx, pet, mine);
  const { entry, work } = reading;
  if (reading.elsewhere) return null;
  entry.activity = work.start <= now && now < work.end ? work.word : '';
  if (now < reading.stands) walkOn(ctx, reading);
  // Nobody works from the saddle, but "walk" and "ride" are no work.
  entry.ride = entry.activity && pet.task?.kind !== 'move' ? '' : reading.ride;
  return reading.placed ? entry : null;
}

function walkOn(ctx: CityContext, reading: Reading): void {
  const { entry, city } = reading;
  const { task, pos } = entry.record;
  // To look for a way takes a while, and of whoever is not drawn yet only the surroundings matter.
  const isDrawn = entry.mine || ctx.pets.has(entry.key);
  let at = posAtSmooth(isDrawn ? onRoads(ctx, task) : task, pos, ctx.now, entry);
  // Once there it belongs to the tile that its record names, whatever stands on it.
  if (!at?.moving) at = posAt(task, pos, ctx.now, entry);
  reading.placed = at !== null;
  reading.stands = at?.moving ? Number.POSITIVE_INFINITY : ctx.now;
  if (at) keepOffWall(city, entry);
}

/**
 * The other pets in the order of their records, the own one last. `all` wakes those beside the picture, too. Who asks in
 * each frame gives the last list to be filled anew.
 */
export function listPets(ctx: CityContext, all = false, out: PetEntry[] = []): PetEntry[] {
  let count = 0;
  for (const pet of ctx.data.others) {
    const drawn = ctx.pets.get(pet.key);
    const asleep = !all && drawn?.entry.record === pet && sleeps(drawn, ctx.tick);
    const entry = asleep ? drawn.entry : entryOf(ctx, pet, false);
    if (entry) out[count++] = entry;
  }
  const own = ctx.data.me?.pet;
  const entry = own && entryOf(ctx, own as PetRecord, true);
  if (entry) out[count++] = entry;
  out.length = count;
  return out;
}
