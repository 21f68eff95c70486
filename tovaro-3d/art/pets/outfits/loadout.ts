/** A pet's battle gear: a sword on the back, a crown or helmet, a shield on the left arm. */

import { lookup, record, text } from '../../../core/outside.ts';
import type { LoadoutRecord } from '../../../records.ts';
import type { Piece } from './pieces.ts';

/** Item ids hold the word of their tier; the first one found counts. */
const TIER: Record<string, number> = {
  common: 0x9a9aa2,
  fine: 0x5ab06a,
  rare: 0x4a8ad8,
  epic: 0xa060e0,
  legend: 0xe8b830,
  legendary: 0xe8b830,
  myth: 0xff5a3a,
};

const CROWN: Record<string, readonly [band: number, gem: number]> = {
  silver: [0xc8c8d0, 0x8ad8ff],
  gold: [0xe8c040, 0xd83a3a],
  purplegold: [0xa060e0, 0xe8c040],
  diamond: [0xbfefff, 0xffffff],
  black: [0x2a2a30, 0xd83a3a],
};

export interface Loadout {
  weapon: string;
  crown: string;
  shield: string;
}

export function loadoutOf(value: unknown): Loadout {
  const { weapon, crown, shield } = record<LoadoutRecord>(value);
  return { weapon: text(weapon), crown: text(crown), shield: text(shield) };
}

export function tierColor(value: string): number {
  const word = Object.keys(TIER).find((tier) => value.includes(tier));
  return lookup(TIER, value, TIER[word ?? 'common']!);
}

export function sword(value: string): Piece[] {
  const color = tierColor(value);
  return [
    ['box', 0xd8d8e0, [0, 0.4, 0], [0.1, 0.76, 0.03]],
    ['box', color, [0, 0, 0], [0.32, 0.07, 0.08]],
    ['cylinder', 0x5a3a22, [0, -0.12, 0], [0.06, 0.22, 0.06]],
    ['sphere', color, [0, -0.25, 0], [0.1, 0.1, 0.1]],
  ];
}

/** A crown for the styles of crowns, for crafted items a helmet; made like a hat. */
export function headpiece(value: string): Piece[] {
  const style = lookup(CROWN, value, null);
  if (!style) {
    const color = tierColor(value);
    return [
      ['sphere', color, [0, 0.02, 0], [0.9, 0.58, 0.86]],
      ['box', color, [0, 0.26, 0], [0.08, 0.22, 0.62]],
    ];
  }
  const [band, gem] = style;
  const points = Array.from({ length: 5 }, (_, k): Piece => {
    const angle = Math.PI / 2 + (k * 2 * Math.PI) / 5;
    return ['cone', band, [0.28 * Math.cos(angle), 0.2, 0.28 * Math.sin(angle)], [0.13, 0.2, 0.13]];
  });
  return [
    ['cylinder', band, [0, 0.06, 0], [0.66, 0.14, 0.66]],
    ...points,
    ['sphere', gem, [0, 0.07, 0.33], [0.12, 0.12, 0.06]],
  ];
}

/** Facing outwards, to the left. */
export function shield(value: string): Piece[] {
  const color = tierColor(value);
  return [
    ['cylinder', 0x8a5a32, [0, 0, 0], [0.44, 0.06, 0.44], [Math.PI / 2, 0, Math.PI / 2]],
    ['ring', color, [0.02, 0, 0], [0.44, 0.44, 0.5], [0, Math.PI / 2, 0]],
    ['sphere', color, [0.04, 0, 0], [0.08, 0.14, 0.14]],
  ];
}
