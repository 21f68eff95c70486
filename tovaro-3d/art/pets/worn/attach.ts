/** The clothes and toys of an element sprite, in white, navy and violet. */

import type { Group, Object3D } from 'three';
import { lookup } from '../../../core/outside.ts';
import { scaledKit } from '../bake-kit.ts';
import { SPRITE_SCALE } from '../sprite/build.ts';
import type { BuilderKit, ItemId, SpriteRig } from '../types.ts';
import { backpack, cap, coat, dress, shirt } from './clothes.ts';
import { ball, sneaker, wand } from './toys.ts';

type Mount = 'body' | 'hand' | 'feet';

const ITEMS: Record<ItemId, [Mount, (kit: BuilderKit, parent: Object3D) => Group]> = {
  star_cap: ['body', cap],
  tech_coat: ['body', coat],
  star_backpack: ['body', backpack],
  soft_ball: ['hand', ball],
  magic_wand: ['hand', wand],
  sneakers: ['feet', sneaker],
  pet_shirt: ['body', shirt],
  pet_dress: ['body', dress],
};

export const ITEM3D_IDS = Object.keys(ITEMS) as ItemId[];

/** Hangs an item on the sprite and returns what was added; a word that is no item adds nothing. */
export function attachItem(kit: BuilderKit, rig: SpriteRig, id: string): Group[] {
  const item = lookup(ITEMS, id, undefined);
  if (!item) return [];
  const [mount, make] = item;
  const parents: Object3D[] = mount === 'feet' ? rig.feet : [mount === 'hand' ? rig.arms[1] : rig.bodyG];
  return parents.map((parent) => make(scaledKit(kit, SPRITE_SCALE), parent));
}
