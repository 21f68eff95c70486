/** The own pet and the others. Where the own pet goes, the view follows: to sea, into the temple, into rooms. */

import type { PetLook } from '../../art/pets/types.ts';
import { type Also, isRecord, list, record, text } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import { cityIn, isAfloat, isElsewhere, normMe, normPet, posAt } from '../../model/pets.ts';
import type { MePet, MeRecord, OfficialBuilding, PetRecord } from '../../model/types.ts';
import type { PetsRecord } from '../../records.ts';
import { hasRoom, isResting, roomKindOf } from '../../scenes/interiors/rooms.ts';
import { showLevel } from '../builders/city.ts';
import { guests } from '../builders/room.ts';
import { keepView, rebuild, switchMode } from '../modes.ts';
import { later, need, send } from '../report.ts';
import { openRoom, withSoon } from '../rooms/open.ts';
import { readRoomSpec } from '../rooms/spec.ts';
import type { BridgeState } from '../state.ts';
import { clock, due, orderOf, serverNow } from '../time.ts';

/** More than this would only keep the page from drawing. */
const MOST_PETS = 3000;
/** Before a chart is asked for again. */
const SEA_RETRY_MS = 10_000;

export const playerCommands = {
  me(s: BridgeState, data: unknown): void {
    const source = record<MeRecord>(data);
    // Null is a player without a pet.
    need(source.pet === null || isRecord(source.pet), 'me.pet');
    const isNews = orderOf(s, source.serverNow);
    if (!s.town.external) clock(s, source.serverNow);
    const told = normMe(source);
    // One without a place may have overtaken the one that tells where the pet has gone, and what it does there.
    const hasMoved = tellsPlace(told) && isNews('me: place');
    const isBusy = (hasMoved || told.pet?.task !== undefined) && isNews('me: task');
    const me = isNews('me') ? renewed(s, told) : hasMoved || isBusy ? caughtUp(s, told, hasMoved, isBusy) : null;
    if (!me) return;
    const { city } = s.town;
    if (me.pet && city && !isElsewhere(me.pet.pos?.scene, city.iso3)) s.pets.ashore = me.pet;
    s.pets.me = me;
    later(s, () => showLevel(s));
    if (s.pets.others.some((other) => isOwn(s, other))) setOthers(s, s.pets.others);
    if (s.pets.atSea.some((other) => isOwn(s, other))) setAtSea(s, s.pets.atSea);
    s.live.world?.setMe(me);
    s.live.room?.setResting(isResting(me.pet?.task, serverNow(s)));
    s.live.sea?.setMe(me);
    if (s.mode !== 'war' && s.mode !== 'shipyard' && !s.switching.isClosed) followOwnPet(s, me);
  },

  others(s: BridgeState, data: unknown): void {
    const source = record<PetsRecord & Also<'iso3'>>(data);
    const found = Array.isArray(data) ? data : data === null ? [] : source.pets;
    need(Array.isArray(found), 'pets');
    const isNews = orderOf(s, source.serverNow);
    if (!s.town.external) clock(s, source.serverNow);
    const all = list(found, MOST_PETS).filter(isRecord).map(normPet);
    const pets = all.filter(({ pos }) => !isAbroad(s, pos.scene ?? source.scene));
    // An answer that comes after a journey tells nothing of this city.
    const place = text(source.scene) || text(source.iso3);
    if (isAbroad(s, place) || (all.length > 0 && pets.length === 0)) return;
    if (!isNews(`pets ${place}`)) return;
    const sails = ({ pos }: PetRecord) => isAfloat(pos.scene ?? source.scene);
    const afloat = pets.filter(sails);
    const ashore = pets.filter((pet) => !sails(pet));
    // A list that names its scene says nothing of the other one, nor does one of sailors alone.
    if (!text(source.scene) && afloat.length > 0 && all.every(sails)) leaveTown(s, all);
    else if (!isAfloat(source.scene)) setOthers(s, ashore);
    if (afloat.length > 0 || isAfloat(source.scene) || !text(source.scene)) setAtSea(s, afloat);
  },

  /** A look from the host's wardrobe, worn until the server tells of another. */
  petLook(s: BridgeState, data: unknown): void {
    const { pets } = s;
    const look = record<PetLook>(data);
    pets.triedOn = look.form || look.kind || look.color ? { ...look } : null;
    if (pets.me?.pet) {
      const { look: _, ...pet } = pets.me.pet;
      const worn = pets.triedOn ?? pets.look;
      const before = pets.dressed;
      pets.me = { ...pets.me, pet: { ...pet, ...(worn && { look: worn }) } };
      pets.dressed = lookKey(pets.me);
      s.live.world?.setMe(pets.me);
      s.live.sea?.setMe(pets.me);
      if (pets.dressed !== before) dressAnew(s);
    }
  },
};

function isOwn(s: BridgeState, { key, mine }: PetRecord): boolean {
  return Boolean(mine) || (key !== '' && (key === s.settings.myKey || key === text(s.pets.me?.pet?.key)));
}

/** The others on land; hosts list the own pet, too. */
function setOthers(s: BridgeState, pets: PetRecord[]): void {
  s.pets.others = pets.filter((pet) => !isOwn(s, pet));
  s.live.world?.setOthers(s.pets.others);
  s.live.room?.setGuests(guests(s));
}

/** Who is at sea is not in town. */
function leaveTown(s: BridgeState, afloat: readonly PetRecord[]): void {
  const gone = new Set(afloat.map(({ key }) => key));
  const left = s.pets.others.filter(({ key }) => !gone.has(key));
  if (left.length < s.pets.others.length) setOthers(s, left);
}

function setAtSea(s: BridgeState, pets: PetRecord[]): void {
  s.pets.atSea = pets.filter((pet) => !isOwn(s, pet));
  s.live.sea?.setPets(s.pets.atSea);
}

function renewed(s: BridgeState, told: MeRecord): MeRecord {
  const me = whereItWas(s, told);
  celebrateLevel(s, me);
  takeLook(s, me);
  return me;
}

const tellsPlace = ({ pet }: MeRecord): boolean =>
  pet?.task?.kind === 'move' || Object.values(pet?.pos ?? {}).some((value) => value !== undefined);

/** The own pet as it is known, but where or at what an older record has it; null when that is of another pet. */
function caughtUp(s: BridgeState, told: MeRecord, hasMoved: boolean, isBusy: boolean): MeRecord | null {
  const now = lastOf(s, told);
  const { pet } = whereItWas(s, told);
  if (!pet || !now) return null;
  const at = posAt(pet.task, pet.pos, serverNow(s));
  const place = hasMoved && { pos: { ...pet.pos, x: at?.x, y: at?.y } };
  return { ...s.pets.me, pet: { ...now, ...place, ...(isBusy && { task: pet.task ?? null }) } };
}

/** What the last record told of the same pet. */
function lastOf(s: BridgeState, { pet }: MeRecord): MePet | undefined {
  const last = s.pets.me?.pet;
  return pet && last && text(pet.key) === text(last.key) ? last : undefined;
}

/** A record that does not say where the own pet is leaves it on its way: it may only tell of a new level. */
function whereItWas(s: BridgeState, me: MeRecord): MeRecord {
  const { pet } = me;
  const before = lastOf(s, me);
  if (!pet || !before) return me;
  const told = { ...pet.pos };
  // No house stands at sea, whether a scene is named or not.
  const scene = told.scene ?? (told.inside && isAfloat(before.pos?.scene) ? '' : before.pos?.scene);
  if (scene !== before.pos?.scene || told.x !== undefined || told.y !== undefined) return me;
  const at = posAt(before.task, before.pos, serverNow(s));
  const place = { x: at?.x, y: at?.y };
  if (Object.values(told).some((value) => value !== undefined))
    return { ...me, pet: { ...pet, pos: { ...told, ...place } } };
  const task = pet.task === undefined ? before.task : pet.task;
  return { ...me, pet: { ...pet, pos: { ...before.pos, ...place }, task } };
}

/** Whether a pet's place names a city by its code, and neither this one nor that of the open chart. */
function isAbroad({ town, sea }: BridgeState, scene: unknown): boolean {
  const city = cityIn(scene);
  return town.city !== null && city !== '' && city !== town.city.iso3 && city !== sea.summary?.iso3;
}

/** A pet that has risen since its last record celebrates, in town. */
function celebrateLevel(s: BridgeState, { pet }: MeRecord): void {
  const level = Number(pet?.level);
  if (!pet || !(level > 0)) return;
  const key = text(pet.key);
  const before = s.pets.level;
  const isNew = before.key !== key || before.level === 0;
  // After an older record that came late, nobody rises to the same level again.
  if (isNew || level > before.level) set(s.pets, { risen: isNew ? 0 : level, risenIn: -1, level: { key, level } });
}

/**
 * The server's look counts from its next revision on; until then the wardrobe's stays. What a record leaves out of
 * look and colour is as it was.
 */
function takeLook(s: BridgeState, me: MeRecord): void {
  const { pets } = s;
  const { pet } = me;
  if (pet?.look) {
    const rev = JSON.stringify(pet.look.rev ?? pet.look);
    if (rev !== pets.lookRev) pets.triedOn = null;
    pets.lookRev = rev;
  }
  if (pet) {
    const before = lastOf(s, me);
    if (before && pet.look === undefined) pet.look = pets.look;
    if (before && pet.color === undefined) pet.color = before.color;
    pets.look = pet.look;
    if (pets.triedOn) pet.look = pets.triedOn;
  }
  const key = lookKey(me);
  if (key !== pets.dressed) later(s, () => dressAnew(s));
  pets.dressed = key;
}

/** Empty without a pet. */
function lookKey({ pet }: MeRecord): string {
  return pet ? JSON.stringify(pet.look ?? null) + text(pet.color) : '';
}

/** Interiors and the temple draw the own pet once, when they are built. One still to be built needs nothing. */
function dressAnew(s: BridgeState): void {
  if (s.live.temple) rebuild(s);
  if (!s.live.room) return;
  const lookOn = keepView(s);
  switchMode(s, 'room', s.indoors.room?.id, true);
  lookOn();
}

/**
 * Goes along when the pet has gone elsewhere. While it stays, the view is the player's: he may furnish his home or
 * stroll along the market while his pet works in the hall.
 */
function followOwnPet(s: BridgeState, { pet }: MeRecord): void {
  const scene = text(pet?.pos?.scene);
  const inside = text(pet?.pos?.inside) || null;
  if (isAfloat(scene)) sailWithPet(s, scene);
  else if (s.mode !== 'sea') followInside(s, scene, inside);
  // A chart that the host opened on its own stays open.
  else if (s.sea.sailedWithPet) {
    s.sea.sailedWithPet = false;
    s.pets.followedTo = undefined;
    // The record of its landing may be lost: it can be in a building by now.
    followInside(s, scene, inside);
    if (s.mode === 'sea') switchMode(s, 'world', undefined, true);
  }
}

function followInside(s: BridgeState, scene: string, inside: string | null): void {
  if (s.settings.autoInterior && !isAbroad(s, scene) && (inside !== s.pets.followedTo || isLeftBehind(s, inside)))
    enterWithPet(s, inside);
}

/** A battle and the showcase lead back to the town, also those who were with their pet before. */
function isLeftBehind(s: BridgeState, inside: string | null): boolean {
  return s.mode === 'world' && inside !== null && inside === s.indoors.enteredWithPet;
}

function sailWithPet(s: BridgeState, scene: string): void {
  const { sea, pets, settings } = s;
  if (s.mode === 'sea' && sea.summary?.scene === scene) {
    // One that sails out onto an open chart leads home from there, too: hosts tell of chart and pet in either order.
    sea.sailedWithPet ||= settings.autoInterior && scene !== pets.followedTo;
    pets.followedTo = scene;
  }
  if (!settings.autoInterior || scene === pets.followedTo || (s.mode === 'sea' && !sea.sailedWithPet)) return;
  if (sea.summary?.scene !== scene) {
    const now = Date.now();
    // Each answer would open the chart again, also for a player who has left it by then.
    const { sent } = s;
    if (scene === sent.sea && !due(sent.charts.get(scene) ?? 0, now, SEA_RETRY_MS)) return;
    sent.sea = scene;
    sent.charts.set(scene, now);
    send(s, { type: 'needSea', iso3: scene.split('~')[0]!, scene });
    return;
  }
  switchMode(s, 'sea', undefined, true);
}

function enterWithPet(s: BridgeState, inside: string | null): void {
  const building = s.town.city?.officials.find(({ id }) => id === inside);
  // It has gone elsewhere since a room was opened from there.
  s.indoors.openedFrom = null;
  // A building that no summary has named yet may still come.
  s.pets.followedTo = building || inside === null ? inside : undefined;
  if (building?.kind === 'temple' && s.mode !== 'temple') {
    s.indoors.enteredWithPet = inside;
    switchMode(s, 'temple', inside);
  } else if (building && hasInterior(building) && !(s.mode === 'room' && s.indoors.room?.id === inside)) {
    s.indoors.enteredWithPet = inside;
    const { id, workshop } = building;
    openRoom(s, readRoomSpec({ kind: kindOf(building), id, workshop }, withSoon(s, building)));
  } else if (s.indoors.enteredWithPet && inside !== s.indoors.enteredWithPet) {
    s.indoors.enteredWithPet = null;
    switchMode(s, 'world', inside);
  }
}

function kindOf({ interior, kind }: OfficialBuilding): string {
  return roomKindOf(text(interior) || kind);
}

function hasInterior(building: OfficialBuilding): boolean {
  return hasRoom(kindOf(building), building.workshop, building.id);
}
