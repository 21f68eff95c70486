/** The own pet and the others. Where the own pet goes, the view follows: to sea, into the temple, into rooms. */

import { isRecord, record, text } from '../../core/outside.ts';
import { normMe, normPet } from '../../model/pets.ts';
import type { MeRecord, OfficialBuilding } from '../../model/types.ts';
import { hasRoom, isResting, roomKindOf } from '../../scenes/interiors/rooms.ts';
import { guests } from '../builders/room.ts';
import { ensureScene } from '../builders/scene.ts';
import { clear, switchMode } from '../modes.ts';
import { page } from '../page.ts';
import { later, send } from '../report.ts';
import { openRoom, withSoon } from '../rooms/open.ts';
import type { BridgeState } from '../state.ts';
import { clock } from '../time.ts';
import type { BridgeMessage } from '../wire.ts';

export const playerCommands = {
  me(s: BridgeState, { data }: BridgeMessage): void {
    const source = record(data);
    if (!s.external) clock(s, source.serverNow);
    const me = normMe(source);
    s.me = me;
    celebrateLevel(s, me);
    takeLook(s, me);
    s.live.world?.setMe(me);
    s.live.room?.setResting(isResting(me.pet?.task));
    s.live.sea?.setMe(me);
    // What the player opened to look at stays open; the first record after it leads back to the pet.
    if (s.mode !== 'war' && s.mode !== 'shipyard') followOwnPet(s, me);
  },

  others(s: BridgeState, { data }: BridgeMessage): void {
    const source = record(data);
    if (!s.external) clock(s, source.serverNow);
    const found = Array.isArray(data) ? data : (source.pets ?? []);
    if (!Array.isArray(found)) throw new TypeError('pets');
    const pets = found.filter(isRecord);
    if (atSea(source.scene) || (pets.length > 0 && pets.every(({ pos }) => atSea(record(pos).scene)))) {
      s.seaPets = pets.map(normPet);
      s.live.sea?.setPets(s.seaPets);
      return;
    }
    s.others = pets.filter((pet) => !pet.mine && !(s.myKey && text(pet.key) === s.myKey)).map(normPet);
    s.live.world?.setOthers(s.others);
    s.live.room?.setGuests(guests(s));
  },

  /** A look from the host's wardrobe, worn until the server tells of another. */
  petLook(s: BridgeState, { data }: BridgeMessage): void {
    const look = record(data);
    s.lookOverride = look.form || look.kind || look.color ? { ...look } : null;
    if (s.me?.pet) {
      const { look: _, ...pet } = s.me.pet;
      s.me = { ...s.me, pet: { ...pet, ...(s.lookOverride && { look: s.lookOverride }) } };
      s.lastLookKey = lookKey(s.me);
      s.live.world?.setMe(s.me);
    }
    dressAnew(s);
  },
};

function atSea(scene: unknown): boolean {
  return text(scene).endsWith('~sea');
}

/** A pet that has risen since its last record celebrates. */
function celebrateLevel(s: BridgeState, { pet }: MeRecord): void {
  const level = Number(pet?.level);
  if (!pet || !(level > 0)) return;
  const key = text(pet.key);
  const { meLv } = s;
  if (meLv.key === key && meLv.level > 0 && level > meLv.level && s.live.world) {
    page.__quilPlay = { level };
    later(s, () => s.live.world?.play('me', 'level_up', undefined, 'level_up'));
  }
  s.meLv = { key, level };
}

/** The server's look counts from its next revision on; until then the wardrobe's stays. */
function takeLook(s: BridgeState, me: MeRecord): void {
  const { pet } = me;
  if (pet?.look) {
    const rev = JSON.stringify(pet.look.rev ?? pet.look);
    if (rev !== s.lastMeLookRev) s.lookOverride = null;
    s.lastMeLookRev = rev;
  }
  if (pet && s.lookOverride) pet.look = s.lookOverride;
  const key = lookKey(me);
  if (s.lastLookKey && key !== s.lastLookKey) later(s, () => dressAnew(s));
  s.lastLookKey = key;
}

function lookKey({ pet }: MeRecord): string {
  return JSON.stringify(pet?.look ?? null) + text(pet?.color);
}

/** Interiors and the temple draw the own pet once, when they are built. One still to be built needs nothing. */
function dressAnew(s: BridgeState): void {
  if (s.live.room && s.roomSpec) switchMode(s, 'room', s.roomSpec.id, true);
  else if (s.live.temple) {
    clear(s);
    ensureScene(s);
  }
}

function followOwnPet(s: BridgeState, { pet }: MeRecord): void {
  const scene = text(pet?.pos?.scene);
  if (atSea(scene)) {
    if (s.mode === 'sea' || !s.autoInterior) return;
    if (s.seaSum?.scene === scene) {
      s.seaAuto = true;
      switchMode(s, 'sea', undefined, true);
    } else send(s, { type: 'needSea', iso3: scene.split('~')[0]!, scene });
    return;
  }
  if (s.mode === 'sea') {
    if (!s.seaAuto) return;
    s.seaAuto = false;
    switchMode(s, 'world', undefined, true);
    return;
  }
  if (s.autoInterior) enterWithPet(s, text(pet?.pos?.inside) || null);
}

function enterWithPet(s: BridgeState, inside: string | null): void {
  const building = s.city?.officials.find(({ id }) => id === inside);
  if (building?.kind === 'temple' && s.mode !== 'temple') {
    s.autoInside = inside;
    switchMode(s, 'temple', inside);
  } else if (building && hasInterior(building) && !(s.mode === 'room' && s.roomSpec?.id === inside)) {
    s.autoInside = inside;
    const functions = withSoon(s, building);
    const workshop = text(building.workshop);
    openRoom(s, {
      kind: kindOf(building),
      id: building.id,
      ...(functions && { functions }),
      ...(workshop && { workshop }),
    });
  } else if (s.autoInside && inside !== s.autoInside) {
    s.autoInside = null;
    switchMode(s, 'world', inside);
  }
}

function kindOf({ interior, kind }: OfficialBuilding): string {
  return roomKindOf(text(interior) || kind);
}

function hasInterior(building: OfficialBuilding): boolean {
  return hasRoom(kindOf(building), building.workshop, building.id);
}
