/** The own pet and the others. Where the own pet goes, the view follows: to sea, into the temple, into rooms. */

import { isRecord, list, record, text } from '../../core/outside.ts';
import { normMe, normPet, posAt } from '../../model/pets.ts';
import type { MePet, MeRecord, OfficialBuilding } from '../../model/types.ts';
import { hasRoom, isResting, roomKindOf } from '../../scenes/interiors/rooms.ts';
import { guests } from '../builders/room.ts';
import { ensureScene } from '../builders/scene.ts';
import { clear, switchMode } from '../modes.ts';
import { later, need, send } from '../report.ts';
import { openRoom, withSoon } from '../rooms/open.ts';
import type { BridgeState } from '../state.ts';
import { clock, serverNow } from '../time.ts';

/** More than this would only keep the page from drawing. */
const MOST_PETS = 3000;

export const playerCommands = {
  me(s: BridgeState, data: unknown): void {
    const source = record(data);
    // Null is a player without a pet.
    need(source.pet === null || isRecord(source.pet), 'me.pet');
    if (!s.town.external) clock(s, source.serverNow);
    const me = whereItWas(s, normMe(source));
    celebrateLevel(s, me);
    takeLook(s, me);
    s.pets.me = me;
    s.live.world?.setMe(me);
    s.live.room?.setResting(isResting(me.pet?.task, serverNow(s)));
    s.live.sea?.setMe(me);
    // What the player opened to look at stays open; the first record after it leads back to the pet.
    if (s.mode !== 'war' && s.mode !== 'shipyard') followOwnPet(s, me);
  },

  others(s: BridgeState, data: unknown): void {
    const source = record(data);
    const found = Array.isArray(data) ? data : data === null ? [] : source.pets;
    need(Array.isArray(found), 'pets');
    if (!s.town.external) clock(s, source.serverNow);
    const pets = list(found, MOST_PETS).filter(isRecord);
    if (atSea(source.scene) || (pets.length > 0 && pets.every(({ pos }) => atSea(record(pos).scene)))) {
      s.pets.atSea = pets.map(normPet);
      s.live.sea?.setPets(s.pets.atSea);
      return;
    }
    const { myKey } = s.settings;
    s.pets.others = pets.filter((pet) => !pet.mine && !(myKey && text(pet.key) === myKey)).map(normPet);
    s.live.world?.setOthers(s.pets.others);
    s.live.room?.setGuests(guests(s));
  },

  /** A look from the host's wardrobe, worn until the server tells of another. */
  petLook(s: BridgeState, data: unknown): void {
    const { pets } = s;
    const look = record(data);
    pets.triedOn = look.form || look.kind || look.color ? { ...look } : null;
    if (pets.me?.pet) {
      const { look: _, ...pet } = pets.me.pet;
      pets.me = { ...pets.me, pet: { ...pet, ...(pets.triedOn && { look: pets.triedOn }) } };
      pets.dressed = lookKey(pets.me);
      s.live.world?.setMe(pets.me);
    }
    dressAnew(s);
  },
};

/** What the last record told of the same pet. */
function lastOf(s: BridgeState, { pet }: MeRecord): MePet | undefined {
  const last = s.pets.me?.pet;
  return pet && last && text(pet.key) === text(last.key) ? last : undefined;
}

/** A record that does not say where the own pet is leaves it where it was: it may only tell of a new level. */
function whereItWas(s: BridgeState, me: MeRecord): MeRecord {
  const { pet } = me;
  const before = lastOf(s, me);
  if (!pet || !before) return me;
  const told = { ...pet.pos };
  const elsewhere = told.scene !== undefined && told.scene !== before.pos?.scene;
  if (elsewhere || told.x !== undefined || told.y !== undefined) return me;
  const at = posAt(before.task, before.pos, serverNow(s));
  const silent = Object.values(told).every((value) => value === undefined);
  return { ...me, pet: { ...pet, pos: { ...(silent ? before.pos : told), x: at?.x, y: at?.y } } };
}

function atSea(scene: unknown): boolean {
  return text(scene).endsWith('~sea');
}

/** A pet that has risen since its last record celebrates. */
function celebrateLevel(s: BridgeState, { pet }: MeRecord): void {
  const level = Number(pet?.level);
  if (!pet || !(level > 0)) return;
  const key = text(pet.key);
  const before = s.pets.level;
  if (before.key === key && before.level > 0 && level > before.level && s.live.world)
    later(s, () => s.live.world?.play('me', 'level_up', undefined, 'level_up', { level }));
  s.pets.level = { key, level };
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
  if (pet && pets.triedOn) pet.look = pets.triedOn;
  const before = lastOf(s, me);
  if (pet && before) {
    if (pet.look === undefined) pet.look = before.look;
    if (pet.color === undefined) pet.color = before.color;
  }
  const key = lookKey(me);
  if (pets.dressed && key !== pets.dressed) later(s, () => dressAnew(s));
  pets.dressed = key;
}

function lookKey({ pet }: MeRecord): string {
  return JSON.stringify(pet?.look ?? null) + text(pet?.color);
}

/** Interiors and the temple draw the own pet once, when they are built. One still to be built needs nothing. */
function dressAnew(s: BridgeState): void {
  if (s.live.room && s.indoors.room) switchMode(s, 'room', s.indoors.room.id, true);
  else if (s.live.temple) {
    clear(s);
    ensureScene(s);
  }
}

function followOwnPet(s: BridgeState, { pet }: MeRecord): void {
  const scene = text(pet?.pos?.scene);
  if (atSea(scene)) {
    if (s.mode === 'sea' || !s.settings.autoInterior) return;
    if (s.sea.summary?.scene === scene) {
      s.sea.followed = true;
      switchMode(s, 'sea', undefined, true);
    } else send(s, { type: 'needSea', iso3: scene.split('~')[0]!, scene });
    return;
  }
  if (s.mode === 'sea') {
    if (!s.sea.followed) return;
    s.sea.followed = false;
    switchMode(s, 'world', undefined, true);
    return;
  }
  if (s.settings.autoInterior) enterWithPet(s, text(pet?.pos?.inside) || null);
}

function enterWithPet(s: BridgeState, inside: string | null): void {
  const building = s.town.city?.officials.find(({ id }) => id === inside);
  if (building?.kind === 'temple' && s.mode !== 'temple') {
    s.indoors.followed = inside;
    switchMode(s, 'temple', inside);
  } else if (building && hasInterior(building) && !(s.mode === 'room' && s.indoors.room?.id === inside)) {
    s.indoors.followed = inside;
    const functions = withSoon(s, building);
    const workshop = text(building.workshop);
    openRoom(s, {
      kind: kindOf(building),
      id: building.id,
      ...(functions && { functions }),
      ...(workshop && { workshop }),
    });
  } else if (s.indoors.followed && inside !== s.indoors.followed) {
    s.indoors.followed = null;
    switchMode(s, 'world', inside);
  }
}

function kindOf({ interior, kind }: OfficialBuilding): string {
  return roomKindOf(text(interior) || kind);
}

function hasInterior(building: OfficialBuilding): boolean {
  return hasRoom(kindOf(building), building.workshop, building.id);
}
