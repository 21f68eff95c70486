/** Which music, ambience and chance sounds belong to the place where the listener is. */

import { lookup, text } from '../../core/outside.ts';
import type { SoundEffect } from '../../model/sounds.ts';
import { districtAt, holds, rawTile, readBounds } from '../../model/tiles.ts';
import type { CityModel } from '../../model/types.ts';

export interface SoundZone {
  /** A file without its folder and ending. */
  readonly music: string;
  /** Files, and how loud they are: 1 is the most that leaves the music in front. */
  readonly amb: readonly (readonly [name: string, level: number])[];
  /** The effects heard now and then. */
  readonly accent: SoundEffect | readonly SoundEffect[] | null;
}

const zone = (music: string, amb: SoundZone['amb'] = [], accent: SoundZone['accent'] = null): SoundZone => ({
  music,
  amb,
  accent,
});

const home = zone('room', [['room_tone', 0.7]]);
const temple = zone('temple');
const trade = zone('town', [['crowd', 0.9]], 'coin');
const quiet = zone('town', [['wind_field', 0.8]], 'bird');
const shore = zone('sea', [['waves', 0.8]], 'gull');
const country = (level: number, ...animals: SoundEffect[]) =>
  zone('farm', [['wind_field', level]], animals.length > 0 ? [...animals, 'bird'] : 'bird');

/** Under a roof and in battle it makes no difference whether it is night. */
const INDOORS: Readonly<Record<string, SoundZone>> = {
  room: home,
  room_home: home,
  room_workshop: zone('workshop', [['room_tone', 0.7]]),
  room_barracks: zone('barracks', [['room_tone', 0.6]]),
  room_market: zone('market', [['crowd', 0.8]]),
  room_tea: zone('tea', [['room_tone', 0.6]]),
  room_stable: zone('farm', [['room_tone', 0.6]], ['horse_neigh', 'horse_snort']),
  room_elephant: zone('farm', [['room_tone', 0.6]], ['elephant_trumpet', 'horse_snort']),
  room_temple: temple,
  temple,
  war_deploy: zone('war_deploy'),
  war_battle: zone('war_battle'),
};

const OUTDOORS: Readonly<Record<string, SoundZone>> = {
  square: zone('town', [['crowd', 0.8]], 'pigeon'),
  market: trade,
  crafts: trade,
  docks: zone(
    'sea',
    [
      ['waves', 0.7],
      ['crowd', 0.4],
    ],
    ['gull', 'dock_work'],
  ),
  coast: shore,
  sea: shore,
  legion: zone('barracks', [['wind_field', 0.7]], ['drill_chant', 'weapon_clash', 'war_hooves']),
  parade: zone('barracks', [['crowd', 0.6]], ['drill_chant', 'weapon_clash']),
  depot: zone('town', [['crowd', 0.7]], ['crate', 'cart', 'crate_take']),
  stables: country(0.7, 'horse_neigh', 'horse_snort'),
  elephants: country(0.7, 'elephant_trumpet', 'horse_snort'),
  farm: country(0.8),
  forest: country(0.7),
  mine: zone('mine', [['mountain_wind', 0.8]], 'far_hammer'),
  crystal: zone('crystal', [['cave', 0.8]], 'chime'),
};

export const ZONE_KINDS: readonly string[] = [...Object.keys(INDOORS), ...Object.keys(OUTDOORS)];

const night = zone('night', [['insects', 0.7]]);
const nightBySea = zone('night', [['night_waves', 0.8]]);

export function zoneFor(kind: string, isNight: boolean, nearSea: boolean): SoundZone {
  const indoors = lookup(INDOORS, kind, null);
  if (indoors) return indoors;
  if (isNight) return nearSea ? nightBySea : night;
  return lookup(OUTDOORS, kind, quiet);
}

const ROOM_ZONE: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries({
    room_tea: 'teahouse',
    room_workshop:
      'workshop granary lumber_hut fisher_hut mine_cave farm_office dock legion_workshop legion_warehouse depot',
    room_barracks: 'barracks legion_hall legion_barracks legion_training gate watchtower',
    room_market: 'market shop fish_market board market_board festival_square',
    room_temple: 'pagoda temple',
    room_stable: 'stable horse_stable',
    room_elephant: 'elephant_shed',
  }).flatMap(([zoneKind, rooms]) => rooms.split(' ').map((room) => [room, zoneKind])),
);

/** The zone kind of a room; homes, schools and whatever else is a room sound like a home. */
export function roomZone(kind: unknown): string {
  return lookup(ROOM_ZONE, kind, 'room_home');
}

const SEA_STEPS = [-6, -3, 0, 3, 6];

function seaAround(city: CityModel, x: number, y: number): boolean {
  return SEA_STEPS.some((dy) =>
    SEA_STEPS.some((dx) => 's~'.includes(rawTile(city, Math.floor(x) + dx, Math.floor(y) + dy))),
  );
}

/** What a place in the city sounds like. */
export function zoneKindAt(
  city: CityModel | null | undefined,
  x: number,
  y: number,
): { kind: string; nearSea: boolean } {
  if (!city) return { kind: 'town', nearSea: false };
  const nearSea = seaAround(city, x, y);
  const district = districtAt(city, x, y);
  if (district) return { kind: text(district.kind), nearSea };
  const region = city.regions.find((r) => {
    const bounds = readBounds(r);
    return bounds && holds(bounds, x, y);
  });
  if (region) return { kind: text(region.id).includes('crystal') ? 'crystal' : text(region.kind), nearSea };
  return { kind: nearSea ? 'coast' : 'town', nearSea };
}
