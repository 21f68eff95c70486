/** Pets: where they are, what they look like and what they do. */

import type { Point } from '../core/motion.ts';
import type { Id, LegionRecord, Name, Path, PetColor, PvpRecord, Rarity, Time } from './basics.ts';

/** What a pet does. Without `path` it stays where it is. */
export interface TaskRecord {
  /** "move" for all that leads along a path. */
  kind: TaskKind | (string & {});
  /** What it looks like at work: "mine", "fish", "sail" … */
  activity?: Activity | (string & {});
  startedAt?: Time;
  endsAt?: Time;
  path?: Path;
  /** As below, or as your server has it. */
  detail?: TaskDetail | object;
  /** The parts of a trip out to fish: a boat leaves, casts its net and comes back. Without them the view divides it. */
  phases?: TaskPhase[];
}

/** All but "move" need no `activity`. */
export type TaskKind = 'move' | 'gather' | 'craft' | 'build' | 'farm' | 'learn' | 'heal' | 'rest' | 'eat';

export type Activity =
  | ('mine' | 'log' | 'gather' | 'harvest_tree' | 'fish' | 'sea_fish' | 'farm' | 'stall' | 'mail')
  | ('smelt' | 'carpentry' | 'weave' | 'pottery' | 'cook' | 'shipbuild' | 'craft' | 'build' | 'medicine')
  | ('learn' | 'heal' | 'rest' | 'eat' | 'sleep')
  /** Digs a hole, with a chest in it at the end. */
  | 'treasure'
  /** At sea, and ashore on an island. */
  | ('sail' | 'walk');

export interface TaskDetail {
  /** What is crafted: it chooses the bench and the words over the pet. */
  recipeId?: string;
  /** Of `kind` "build": which plot, and the level that the house gets. */
  plotId?: Id;
  level?: number;
  /** What it goes out to fish with. */
  ship?: PetShip;
  /** Its boat goes farther out. */
  far?: boolean;
  /** The quarry whose pile of stones grows; without it the nearest one's does. */
  nodeId?: Id;
}

export interface TaskPhase {
  name: 'board' | 'sail_out' | 'net' | 'sail_back';
  startsAt: Time;
  endsAt: Time;
}

export type PetShip = 'boat' | 'big_ship' | 'galleon';

export interface PetPosition extends Partial<Point> {
  /** The city's code, or the chart's `scene` for a pet at sea. */
  scene?: string;
  /** The official building that it is in. */
  inside?: Id | null;
  sea?: SeaPosition;
}

/** Of a pet at sea: its ship, and where that waits while the pet is ashore. */
export interface SeaPosition {
  mode?: 'sail' | 'land';
  ship?: PetShip;
  boat?: Point;
}

export interface LookRecord {
  /** Without it the colour decides. */
  form?: 'dragon' | 'sprite';
  /** Counts before the pet's own. */
  color?: PetColor;
  worn?: WornItem[];
  gear?: GearRecord;
  ride?: 'carriage' | 'elephant' | 'baby_elephant' | 'war_horse' | 'war_elephant';
  /** A new one ends what `petLook` tries on. */
  rev?: Id;
}

export type WornItem =
  'star_cap' | 'tech_coat' | 'star_backpack' | 'soft_ball' | 'magic_wand' | 'sneakers' | 'pet_shirt' | 'pet_dress';

export interface GearRecord {
  weapon?: Rarity;
  shield?: Rarity;
  crown?: 'silver' | 'gold' | 'purplegold' | 'diamond' | 'black';
}

/** The own pet; null for a player without one. */
export interface MeRecord {
  serverNow?: Time;
  pet: PetState | null;
}

/** All other pets nearby. */
export interface PetsRecord {
  serverNow?: Time;
  /** Then the list tells only of this scene: "THA~sea" for the sea. */
  scene?: string;
  pets: PetState[];
}

export interface LoadoutRecord {
  weapon?: string;
  shield?: string;
  crown?: string;
}

export interface PetState {
  key: string;
  /** The own pet's; others have a `petName`. */
  name?: Name;
  petName?: Name;
  /** Of the own pet: a higher one is celebrated. */
  level?: number;
  /** "gold", "mint" … or "#e07040". */
  color?: PetColor;
  /** As above, or as your server has it. */
  look?: LookRecord | object;
  pos?: PetPosition;
  task?: TaskRecord | null;
  /** A plate with the legion's name over the pet, framed in gold for its leader and in silver for officers. */
  legion?: PetLegion | null;
  pvp?: PvpRecord;
  /** It stands guard over a field, or helps a friend to. */
  guarding?: boolean;
  helpingGuard?: boolean;
  raidEvent?: RaidEvent;
  /** Weapon, shield and crown as items whose ids hold a rarity: "gear_weapon_ball_rare". */
  loadout?: LoadoutRecord;
  /** What it rides, if its look does not say so. */
  mount?: string | { itemId: string } | null;
  /** It has climbed down from what it rides. */
  dismounted?: boolean;
  /** What it goes out to fish with. */
  boat?: PetShip;
}

export interface PetLegion extends LegionRecord {
  role?: 'leader' | 'officer' | (string & {});
}

/** A raid on the pet: an alarm, a fight, and a cheer where it was driven off. Each `raidId` shows once. */
export interface RaidEvent {
  raidId: Id;
  /** Up to 40 s after this it still shows. */
  at: Time;
  /** Whether the pet itself is raided. */
  defender: 'self' | (string & {});
  /** Anything else is lost. */
  result: 'defended' | (string & {});
  /** Who raids. */
  by?: { key: string };
}

/** What the own pet has got: it floats up over it. */
export interface GainRecord {
  itemId: string;
  /** How many; 1 without it. */
  n?: number;
  name?: Name;
  /** An emoji, in place of a sign that fits the words. */
  icon?: string;
}
