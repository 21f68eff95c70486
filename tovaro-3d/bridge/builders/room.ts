/** Interiors, and the market street that stands in their place. */

import { record, text } from '../../core/outside.ts';
import { petColor } from '../../model/pets.ts';
import type { HomeOwner, LookRecord } from '../../records.ts';
import type { Guest, RoomScene, RoomSpec } from '../../scenes/interiors/api.ts';
import { isResting } from '../../scenes/interiors/rooms.ts';
import { localName } from '../../services/text/text.ts';
import { night } from '../flow/night.ts';
import { frameRate } from '../quality/auto.ts';
import { err, pass, send } from '../report.ts';
import { noteFurnished, replayFurnishing } from '../rooms/furnishing.ts';
import { isOldNews, noteMarket } from '../rooms/market.ts';
import { type BridgeState, reduced } from '../state.ts';
import { serverNow } from '../time.ts';
import { petOptions } from './pet.ts';

export function buildRoom(s: BridgeState): void {
  const spec = s.indoors.room;
  if (!spec) return;
  const options = {
    ...petOptions(s),
    skew: s.time.skew.get(),
    reduced: reduced(s),
    onFps: (value: number) => frameRate(s, value),
    onError: (code: string) => err(s, code),
  };
  const room =
    spec.kind === 'market'
      ? s.scenes.createMarketStreet(s.root, s.indoors.market, {
          ...options,
          onMarket: (message) => {
            if (isOldNews(s, message)) return;
            noteMarket(s, message);
            pass(s, message);
          },
        })
      : s.scenes.createRoomScene(s.root, withOwner(s, spec), {
          ...options,
          petKey: s.settings.myKey,
          onSound: (name, volume) => s.sound.play(name, volume),
          onPetTap: () => send(s, { type: 'petTap' }),
          onTap: ({ prop, functions, building }) => {
            const soon = s.indoors.soon.filter((name) => functions.includes(name));
            send(s, { type: 'roomTap', prop, functions, building, soon });
          },
          onFurnish: (message) => {
            noteFurnished(s, message);
            pass(s, message);
          },
        });
  if (!room) return;
  s.live = { room };
  s.indoors.night = night(s);
  room.setPerf?.(s.settings.hidden);
  room.setViewport(s.settings.insets);
  room.setGuests(guests(s));
  room.setResting(isResting(s.pets.me?.pet?.task, serverNow(s)));
  if (s.settings.paused) room.setPaused(true);
  replayFurnishing(s, room);
  tellWaiting(s, room);
}

/** A home says little of its owner, whose pet is to look as it does in the street: pink where nobody told a colour. */
function withOwner({ pets }: BridgeState, spec: RoomSpec): RoomSpec {
  const owner = record<HomeOwner>(spec.owner);
  const pet = pets.others.find(({ key }) => key === text(owner.key));
  return pet ? { ...spec, owner: { ...owner, look: null, color: petColor(pet, petColor(owner, 'pink')) } } : spec;
}

/** What the pet is to say and do here. */
export function tellWaiting(s: BridgeState, room: RoomScene): void {
  room.whenSeen(() => {
    for (const tell of s.indoors.waiting.splice(0)) tell(room);
  });
}

/** The other pets that are in the open building. */
export function guests(s: BridgeState): Guest[] {
  const id = s.indoors.room?.id;
  if (!id) return [];
  return s.pets.others
    .filter(({ pos }) => text(pos.inside) === id)
    .map(({ key, petName, color, look }) => ({
      key,
      name: localName(petName),
      color: text(record<LookRecord>(look).color) || color,
    }));
}
