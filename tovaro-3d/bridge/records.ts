/**
 * The last copy of everything the host pushed, one record for each concern: a scene that is built anew gets it all
 * again.
 */

import type { Outside } from '../core/outside.ts';
import type { ChunkStore } from '../model/chunks.ts';
import type { CityModel, MeRecord, PetRecord } from '../model/types.ts';
import type { RoomScene, RoomSpec } from '../scenes/interiors/api.ts';
import type { MarketData } from '../scenes/market/api.ts';
import type { SeaSummary } from '../scenes/sea/summary.ts';
import type { TempleState } from '../scenes/temple/api.ts';
import type { Furnishing } from './rooms/furnishing.ts';
import { noTownRecords } from './town-records.ts';

/** The city, and what lives in it from one record to the next. */
export const newTown = () => ({
  city: null as CityModel | null,
  store: new Map() as ChunkStore,
  /** The host streams the chunks by itself: nothing is asked for, nothing forgotten. */
  external: false,
  bases: null as { iso: string; bases: unknown[] } | null,
  ...noTownRecords(),
});

export const newPets = () => ({
  me: null as MeRecord | null,
  others: [] as PetRecord[],
  atSea: [] as PetRecord[],
  /** A look from the host's wardrobe, worn until the server tells of another. */
  triedOn: null as Outside | null,
  /** The revision of the server's last look. */
  lookRev: undefined as string | undefined,
  /** Look and colour that the scenes were last dressed with. */
  dressed: '',
  /** The own pet's level as last told. */
  level: { key: '', level: 0 },
});

/** A record that tells the server's time, with the local time at which it came. */
export interface Stamped {
  data: unknown;
  at: number;
}

export const newSea = () => ({
  summary: null as SeaSummary | null,
  /** By their place, in the order in which each first came. */
  chunks: new Map<string, Outside>(),
  ships: null as Stamped | null,
  pirates: null as Stamped | null,
  fog: [] as Outside[],
  docked: null as Outside[] | null,
  /** The bridge sailed out by itself, after the own pet. */
  followed: false,
});

export const newIndoors = () => ({
  room: null as RoomSpec | null,
  /** How dark it was outside when the room was built. */
  night: 0,
  /** Functions of the open building that are announced, but not there yet. */
  soon: [] as string[],
  /** The building that the bridge entered by itself, after the own pet. */
  followed: null as string | null,
  furnishing: null as Furnishing | null,
  /** What the pet is to do in a room that is still being built. */
  waiting: [] as ((room: RoomScene) => void)[],
  market: { stalls: [] } as MarketData,
  /** The stall at which the host knows the player to stand. */
  toldStall: null as unknown,
  offerings: null as TempleState | null,
});

/** Where a battle or the showcase was opened from; closing it leads back there. */
export type Origin = 'world' | 'sea';

export const newBattle = () => ({
  from: 'world' as Origin,
  /** The city around it at its opening. */
  city: undefined as string | undefined,
  /** Only the battle's own close command may leave it. */
  closing: false,
  /** The music that the battle asks for. */
  zone: null as string | null,
});

export const newShowcase = () => ({
  from: 'world' as Origin,
  /** The ships to look at, and the one shown last. */
  shown: null as Outside | null,
});
