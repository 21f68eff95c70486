/** From the look a host sends to the look that is drawn. */

import { lookup, record, text } from '../../core/outside.ts';
import { colorNamed, PET_COLORS } from '../../model/pets.ts';
import type { GearRecord } from '../../records.ts';
import { isEggColor } from './body/egg-colors.ts';
import { CROWNS } from './crowns/styles.ts';
import { hiddenUnderGear } from './dragon/items.ts';
import type { CrownId, ItemId, PetForm, PetLook, ResolvedLook } from './types.ts';
import { ITEM3D_IDS } from './worn/attach.ts';

const PINK = PET_COLORS.pink.egg;

/** The auras of weapons and shields. */
const RARITY: Record<string, string> = {
  common: '#8c939b',
  fine: '#3fae4a',
  rare: '#3b82f6',
  epic: '#9b59d0',
  legend: '#f08a24',
  legendary: '#f08a24',
  myth: '#d7263d',
};

/** The aura of a rarity word; empty when there is no such gear. */
export function auraOf(word: string): string {
  return word && lookup(RARITY, word, '#f0c766');
}

function hexOf(color: string): string {
  const digits = /^#?([0-9a-f]{6})$/.exec(color);
  if (digits) return `#${digits[1]}`;
  return colorNamed(color)?.egg ?? PINK;
}

/** `colorName` is the pet's colour, for looks that name none: a word or a hex text. */
export function lookOf(look: PetLook | null | undefined, colorName?: unknown): ResolvedLook {
  const { form, kind, color, worn, gear } = record(look) as PetLook;
  const hex = hexOf(
    text(color ?? colorName)
      .trim()
      .toLowerCase(),
  );
  const asked = text(form ?? kind).toLowerCase();
  const born: PetForm = isEggColor(Number.parseInt(hex.slice(1), 16)) ? 'dragon' : 'sprite';
  const { weapon, shield, crown } = record<GearRecord>(gear);
  const items = Array.isArray(worn) ? worn : Object.values(record(worn));
  return {
    form: asked === 'sprite' || asked === 'dragon' ? asked : born,
    hex,
    worn: items.filter((id): id is ItemId => (ITEM3D_IDS as unknown[]).includes(id)).sort(),
    weapon: text(weapon),
    shield: text(shield),
    crown: typeof crown === 'string' && Object.hasOwn(CROWNS, crown) ? (crown as CrownId) : '',
  };
}

/** The items that show: each once, and none that makes way for gear. */
export function shownItems(look: ResolvedLook): ItemId[] {
  return [...new Set(look.worn)].filter((id) => !hiddenUnderGear(id, look));
}

/** Looks with one key look the same, whatever words the host chose for them. */
export function drawnKey(look: ResolvedLook): string {
  const color = look.form === 'dragon' ? look.hex : PINK;
  return [look.form, color, shownItems(look), auraOf(look.weapon), auraOf(look.shield), look.crown].join('|');
}
