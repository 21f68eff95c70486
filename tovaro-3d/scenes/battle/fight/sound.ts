/** All sounds of a battle go through one gate, which damps what is far away and drops what would be a din. */

import { Vector3 } from 'three';
import type { Sound } from '../../../model/sounds.ts';
import type { BattleState } from '../state.ts';

/** What was let through: by name, and all of the last half second. */
export interface SoundGate {
  recent: Map<Sound, number[]>;
  all: number[];
}

export const createSoundGate = (): SoundGate => ({ recent: new Map(), all: [] });

/** Signals find room in any din. */
const SIGNALS = new Set<Sound>([
  'war_horn',
  'war_victory',
  'war_defeat',
  'war_rout',
  'war_gate_break',
  'cheer',
  'celebrate',
  'march_drum',
  'horn_triumph',
  'horn_retreat',
]);
/** What one would miss: it finds room when others do not, and is never faint. */
const WEIGHTY = new Set<Sound>([
  'war_catapult',
  'war_cannon',
  'war_ram',
  'war_rock',
  'war_explode',
  'war_elephant',
  'war_charge',
  'war_bow',
  'war_arrows',
  'war_arrow_hit',
  'war_clash',
  'war_impact',
]);
/** Of these, one at a time is enough. */
const SINGLE = new Set<Sound>([
  'war_clash',
  'war_block',
  'war_impact',
  'war_hooves',
  'war_stomp',
  'war_hammer',
  'war_cart',
]);

/** The seconds in which a name may sound once, or twice. */
const GAP = 0.25;
const GAPS: Readonly<Partial<Record<Sound, number>>> = {
  war_bow: 0.55,
  war_arrows: 0.7,
  war_arrow_hit: 0.55,
  war_catapult: 0.8,
  war_rock: 0.5,
  war_cannon: 0.4,
  war_explode: 0.4,
  war_ram: 0.8,
  war_clash: 0.45,
  war_block: 0.7,
  war_impact: 0.8,
  war_hammer: 1,
  war_cart: 1.6,
  war_stomp: 0.9,
  war_hooves: 1,
};

/** All names together, over this many seconds. */
const WINDOW = 0.5;
const FAINT = 0.35;

const place = new Vector3();

/** How loud something is where the camera looks: half as loud after some fourteen units. */
function heard(s: BattleState, at: Vector3, volume: number): number {
  const { tx, tz, zoom } = s.cam;
  s.root.localToWorld(place.copy(at));
  const away = Math.hypot(place.x - tx, place.z - tz);
  return (volume / (1 + Math.max(0, away - 4) / 10)) * (zoom < 0.7 ? 1.1 : 1);
}

/** Whether there is room for one more sound. */
function admits({ sound, clock, low }: BattleState, name: Sound, loud: number): boolean {
  const t = clock.now;
  const gap = GAPS[name] ?? GAP;
  const same = (sound.recent.get(name) ?? []).filter((at) => t - at < gap);
  const signal = SIGNALS.has(name);
  if (same.length >= (low || signal || SINGLE.has(name) ? 1 : 2)) return false;
  sound.recent.set(name, [...same, t]);
  if (signal) return true;
  sound.all = sound.all.filter((at) => t - at < WINDOW);
  const room = WEIGHTY.has(name) ? 7 : loud < FAINT ? 3 : 5;
  if (sound.all.length >= (low ? { 7: 5, 5: 3, 3: 2 }[room] : room)) return false;
  sound.all.push(t);
  return true;
}

/** Sounds at a place of the field, or everywhere. */
export function sfx(s: BattleState, name: Sound, at?: Vector3 | null, volume = 1): void {
  if (!s.options.onSound) return;
  const loud = at ? heard(s, at, volume) : volume;
  if (loud < 0.08 || !admits(s, name, loud)) return;
  s.options.onSound(name, Math.min(1, WEIGHTY.has(name) ? Math.max(0.3, loud) : loud));
}
