/**
 * The last copy of everything the host pushed, one record for each concern: a scene that is built anew gets it all
 * again.
 */

import type { PetLook } from '../art/pets/types.ts';
import type { Unread } from '../core/outside.ts';
import type { ChunkStore } from '../model/chunks.ts';
import type { CityModel, MePet, MeRecord, PetRecord } from '../model/types.ts';
import type { ChunkRecord, ShowcaseRecord } from '../records.ts';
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
  /** The level of each house as last shown, by its plot: one that has risen since is celebrated. */
  houses: new Map<string, number>(),
  /** What each record said when the scenes took it: the same again is no news. */
  said: new Map<string, { value: unknown; words: string }>(),
  ...noTownRecords(),
});

export const newPets = () => ({
  me: null as MeRecord | null,
  /** The own pet as it was last told to be in the open city. */
  ashore: null as MePet | null,
  others: [] as PetRecord[],
  atSea: [] as PetRecord[],
  /** Where the view last followed the own pet to: a sea, a building, or null for outdoors. */
  followedTo: undefined as string | null | undefined,
  /** The server's look of the own pet, also under one that is tried on. */
  look: undefined as PetLook | undefined,
  /** A look from the host's wardrobe, worn until the server tells of another. */
  triedOn: null as PetLook | null,
  /** The revision of the server's last look. */
  lookRev: undefined as string | undefined,
  /** Look and colour that the scenes were last dressed with. */
  dressed: '',
  /** The own pet's level as last told. */
  level: { key: '', level: 0 },
  /** A level that has not been celebrated yet; 0 for none. */
  risen: 0,
  /** The scene, by the count of switches, that knows of it and waits for the pet. */
  risenIn: -1,
  /** The host has told what the own pet gains: the view no longer guesses. */
  gains: false,
});

/** A record that tells the server's time, with the local time at which it came. */
export interface Stamped {
  data: unknown;
  at: number;
}

/** What the host has told of the fog, in one: explored pieces and known islands stay so. */
export interface Explored {
  lit: number[];
  islands: string[];
  off: boolean;
}

export const newSea = () => ({
  summary: null as SeaSummary | null,
  /** By their place, in the order in which each first came. */
  chunks: new Map<string, Unread<ChunkRecord>>(),
  ships: null as Stamped | null,
  pirates: null as Stamped | null,
  fog: null as Explored | null,
  docked: null as unknown[] | null,
  /** The chart is open for the own pet's voyage, and closes with it. */
  sailedWithPet: false,
});

export const newIndoors = () => ({
  room: null as RoomSpec | null,
  /** How dark it was outside when the room was built. */
  night: 0,
  /** Functions of the open building that are announced, but not there yet. */
  soon: [] as string[],
  /** The building that the bridge entered by itself, after the own pet. */
  enteredWithPet: null as string | null,
  /** The one where the player was with his pet when the host opened another room. */
  openedFrom: null as string | null,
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
  shown: null as Unread<ShowcaseRecord> | null,
});
