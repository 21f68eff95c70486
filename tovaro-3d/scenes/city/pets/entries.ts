/** Reads the pushed records: which pets show in the city now, where they stand and what they do. */

import { rideIdOf } from '../../../art/pets/rides/rides.ts';
import { parseTime, record, text } from '../../../core/outside.ts';
import { posAt, posAtSmooth } from '../../../model/pets.ts';
import type { PetRecord, PetTask } from '../../../model/types.ts';
import { localName } from '../../../services/text/text.ts';
import type { CityContext } from '../context.ts';
import { onRoads, wallNudge } from '../paths.ts';
import type { PetEntry } from './pet.ts';

/** Task kinds that name their own activity. */
const WORK = new Set(['gather', 'craft', 'build', 'farm', 'learn', 'heal', 'rest', 'eat']);

/** What a task shows at this server time; nothing before its start and from its end on. */
function activityOf(task: PetTask | null | undefined, now: number): string {
  if (!task) return '';
  const word = text(task.activity) || (WORK.has(task.kind ?? '') ? task.kind! : '');
  const start = task.startedAt ? parseTime(task.startedAt) : 0;
  const end = task.endsAt ? parseTime(task.endsAt) : Number.POSITIVE_INFINITY;
  return start <= now && now < end ? word : '';
}

function rideOf(pet: PetRecord): string {
  if (pet.dismounted) return '';
  const mount = pet.mount;
  const word = record(pet.look).ride || (record(mount).itemId ?? record(mount).kind ?? mount);
  return rideIdOf(word) ?? '';
}

function entryOf(ctx: CityContext, pet: PetRecord, mine: boolean): PetEntry | null {
  const { x, y, inside } = pet.pos ?? {};
  const rest = { x: x ?? Number.NaN, y: y ?? Number.NaN };
  const walked = posAtSmooth(onRoads(ctx, pet.task), rest, ctx.now);
  // Once there it belongs to the tile that its record names, whatever stands on it.
  const at = walked?.moving ? walked : posAt(pet.task, rest, ctx.now);
  if (!at) return null;
  const { x: px, y: py } = wallNudge(ctx.data.city, at);
  const home = inside ? ctx.data.city.officials.find((official) => official.id === String(inside)) : undefined;
  return {
    key: mine ? '__me' : pet.key,
    petKey: text(pet.key) || '__me',
    mine,
    name: localName(mine ? pet.name : pet.petName) || localName(mine ? pet.petName : pet.name),
    color: pet.color,
    x: px,
    y: py,
    moving: at.moving,
    activity: activityOf(pet.task, ctx.now),
    ride: rideOf(pet),
    inTemple: home?.kind === 'temple' || home?.kind === 'pagoda',
    record: pet,
  };
}

/** The other pets in the order of their records, the own one last. One that leads a column marches there. */
export function listPets(ctx: CityContext): PetEntry[] {
  const { marches } = ctx.layers;
  const out: PetEntry[] = [];
  for (const pet of ctx.data.others) {
    const entry = marches.leads(pet.key) ? null : entryOf(ctx, pet, false);
    if (entry) out.push(entry);
  }
  const own = ctx.data.me?.pet;
  if (own && !marches.leadsMine() && !(own.key && marches.leads(own.key))) {
    const entry = entryOf(ctx, own as PetRecord, true);
    if (entry) out.push(entry);
  }
  return out;
}
