/** Dressing a pet for its work and for battle. */

import type { BufferGeometry, SkinnedMesh } from 'three';
import { lookup } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { PetParts } from '../types.ts';
import { OUTFITS, type Outfit, PLAIN } from './activities.ts';
import { changeClothes, hangClothes, NONE, Tailor } from './clothes.ts';
import { HATS } from './hats.ts';
import { headpiece, type Loadout, loadoutOf, shield, sword } from './loadout.ts';
import type { ShapeName } from './pieces.ts';
import { FLOAT, TOOLS } from './tools.ts';
import { WEAR } from './wear.ts';

export interface Dress {
  activity: string;
  inTemple: boolean;
  outfit: Outfit;
  /** As it was given, and as it was read. */
  given: unknown;
  loadout: Loadout;
  clothes: SkinnedMesh;
  /** A hat or helmet hides what the look has on its head. */
  covered: boolean;
}

export function undressed(parts: PetParts): Dress {
  return {
    activity: '',
    inTemple: false,
    outfit: PLAIN,
    given: null,
    loadout: loadoutOf(null),
    clothes: hangClothes(parts),
    covered: false,
  };
}

type Shapes = Record<ShapeName, BufferGeometry>;

function sew(parts: PetParts, dress: Dress, shapes: Shapes): void {
  const { clothes, outfit, inTemple, loadout } = dress;
  const { head, hand, armL, gear, float, look } = parts;
  const tailor = new Tailor(parts, shapes);
  const { tool, other, wear, action } = outfit;
  const sprite = look.form === 'sprite';
  const onHead: Vec3 = [0, sprite ? -0.1 : 0, 0];
  const left: Vec3 = [-hand.position.x, hand.position.y, hand.position.z];

  const hat = inTemple ? undefined : outfit.hat;
  // What the look itself shows is not worn a second time.
  const crown = look.crown ? '' : loadout.crown;
  // Goggles sit so close that they can't nod by themselves.
  if (hat === 'goggles') tailor.hang(parts.outfit, HATS[hat], [0, head.position.y + onHead[1], 0]);
  else if (hat) tailor.hang(head, HATS[hat], onHead);
  else if (crown) tailor.hang(head, headpiece(crown), onHead);
  dress.covered = (hat ?? crown) !== '' && hat !== 'goggles';
  if (tool) tailor.hang(hand, TOOLS[tool].pieces, NONE, [TOOLS[tool].lean, 0, 0]);
  if (other) tailor.hang(armL, TOOLS[other].pieces, left, [TOOLS[other].lean, 0, 0]);
  if (wear) tailor.hang(parts.outfit, WEAR[wear], [0, sprite ? 0.09 : 0, 0]);
  float.visible = action === 'fish';
  if (float.visible) tailor.hang(float, FLOAT);

  if (loadout.weapon && !look.weapon)
    tailor.hang(gear, sword(loadout.weapon), [0.18, 0.5, sprite ? -0.6 : -0.7], [0.1, 0, 0.6]);
  if (loadout.shield && !look.shield) tailor.hang(parts.shield, shield(loadout.shield), NONE, [0, -Math.PI / 2, 0]);
  // A basket or a bag comes first.
  gear.position.z = wear === 'basket' || look.worn.includes('star_backpack') ? -0.28 : 0;
  changeClothes(clothes, tailor.geometry());
}

/** What other layers hung there belonged to the old work; they hang it up again if it goes on. */
function clearMounts({ hand, outfit, effects, float }: PetParts): void {
  for (const mount of [hand, outfit, effects]) mount.clear();
  effects.add(float);
}

export function dressFor(parts: PetParts, dress: Dress, activity: string, inTemple: boolean, shapes: Shapes): void {
  if (activity === dress.activity && inTemple === dress.inTemple) return;
  dress.activity = activity;
  dress.inTemple = inTemple;
  dress.outfit = lookup(OUTFITS, activity, PLAIN);
  clearMounts(parts);
  sew(parts, dress, shapes);
}

export function arm(parts: PetParts, dress: Dress, given: unknown, shapes: Shapes): void {
  if (given === dress.given) return;
  dress.given = given;
  const next = loadoutOf(given);
  const { weapon, crown, shield: guard } = dress.loadout;
  if (next.weapon === weapon && next.crown === crown && next.shield === guard) return;
  dress.loadout = next;
  sew(parts, dress, shapes);
}

/** Makes room for hats and tools, also for those of other layers, which say `hat` in their `userData`. */
export function makeRoom({ crest, head, hand, stow }: PetParts, { covered, outfit }: Dress): void {
  crest.visible = !covered && !head.children.some((child) => child.userData.hat);
  stow(outfit !== PLAIN || hand.children.length > 0);
}
