/** The clothes and toys of a dragon, made to its own measure. */

import type { Group } from 'three';
import { lookup } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { moveWith } from '../joints.ts';
import { band, blob, cloth, group, put, ring, rod, skirt, softBox, star } from '../sprite/forms.ts';
import type { BuilderKit, DragonDress, ItemId } from '../types.ts';

const { PI, sin, cos, sqrt, max } = Math;

const GOLD = 0xf2c45a;
const WHITE = 0xffffff;
const CREAM = 0xfbfaff;
const RED = 0xe0305a;
const STAR_BEVEL = { size: 0.01, steps: 1 };
/**
 * A ring is made upright in x and y; this turn lays it flat around the body. Its own y then runs
 * along z, so the second number of a ring's size is its depth.
 */
const FLAT: Vec3 = [PI / 2, 0, 0];
/** Where hand-held things are, in front of the paw. */
const WEAPON_AT: Vec3 = [0.62, 0.36, 0.3];
/**
 * Coat and shirt hang here, so their heights count from the middle of the body; the dress counts
 * from the root.
 */
const BODY_CENTRE: Vec3 = [0, 0.56, 0];

/**
 * Builds an item under `root` and returns the groups it hung there. It is a list because sneakers
 * are two groups, one for each leg.
 */
type Maker = (kit: BuilderKit, root: Group) => Group[];

/** A ring around the body, at an angle from its top. */
function girdle(kit: BuilderKit, node: Group, color: number | 'gold', angle: number, tube: number, radii: Vec3): void {
  const [width, height, depth] = radii;
  const material = color === 'gold' ? kit.metal(GOLD, 0.25) : kit.toon(color);
  // At this angle the body's cross-section is an ellipse. For the coat's 0.6π it is 0.645 · 0.951
  // = 0.613 wide and 0.615 · 0.951 = 0.585 deep, at height 0.58 · −0.309 = −0.179, which is the
  // upper edge of the cloth.
  const size: Vec3 = [width * sin(angle), depth * sin(angle), 1];
  put(node, ring(kit, 1, tube, 2 * PI, width), material, [0, height * cos(angle), 0], size, FLAT);
}

const capOn: Maker = (kit, root) => {
  const cap = moveWith('crest', group(root, [0, 1, 0.03]));
  put(cap, band(kit, 0, PI / 2, 0.4), kit.toon(0x5d7bff), [0, 0, 0], [0.4, 0.22, 0.4]);
  // The brim is a flat disc pushed forward, its back inside the dome and its front edge tipped
  // down.
  put(cap, rod(kit, 0.3, 0.3, 0.025), kit.toon(0x4560e0), [0, 0.01, 0.27], [1.1, 1, 0.8], [0.16, 0, 0]);
  // On the slope of the dome, and turned with it.
  put(cap, star(kit, 0.09, 0.04, 0.03, STAR_BEVEL), kit.metal(GOLD, 0.25), [0, 0.12, 0.335], 1, [-0.78, 0, 0]);
  return [cap];
};

const backpackOn: Maker = (kit, root) => {
  const pack = group(root, [0, 0.6, -0.66]);
  put(pack, softBox(kit, 0.5, 0.46, 0.2, 0.07), kit.toon(0xff9f43));
  put(pack, softBox(kit, 0.36, 0.16, 0.06, 0.03), kit.toon(0xffbe76), [0, -0.11, -0.11]);
  // Turned half round, because the outer side of the pack faces −z.
  put(pack, star(kit, 0.1, 0.045, 0.03, STAR_BEVEL), kit.metal(GOLD, 0.25), [0, 0.07, -0.12], 1, [0, PI, 0]);
  const strap = kit.toon(0xe07f22);
  for (const x of [-0.16, 0.16]) put(pack, ring(kit, 0.2, 0.025, PI), strap, [x, 0.12, 0.2], 1, [0, PI / 2, 0]);
  return [pack];
};

const coatOn: Maker = (kit, root) => {
  const coat = group(root, BODY_CENTRE);
  const radii: Vec3 = [0.645, 0.58, 0.615];
  put(coat, band(kit, 0.6 * PI, 0.76 * PI, 0.645), cloth(kit, 0x35c3c9), [0, 0, 0], radii);
  girdle(kit, coat, 'gold', 0.6 * PI, 0.02, radii);
  const gold = kit.metal(GOLD, 0.25);
  // Solves the coat's ellipsoid for z at x = 0, so that each button sits 0.01 outside the cloth:
  // at y −0.25 that is 0.615 · 0.902 + 0.01 = 0.565. Change `radii` and these numbers together.
  for (const y of [-0.25, -0.36]) blob(kit, coat, gold, 0.03, [0, y, 0.615 * sqrt(1 - (y / 0.58) ** 2) + 0.01]);
  return [coat];
};

const shirtOn: Maker = (kit, root) => {
  const shirt = group(root, BODY_CENTRE);
  put(shirt, band(kit, 0.59 * PI, 0.88 * PI, 0.66), cloth(kit, 0x6fb7e8), [0, 0, 0], [0.66, 0.6, 0.63]);
  girdle(kit, shirt, CREAM, 0.59 * PI, 0.025, [0.665, 0.6, 0.635]);
  girdle(kit, shirt, 0x3f7fb8, 0.88 * PI, 0.022, [0.665, 0.6, 0.635]);
  const button = kit.toon(CREAM);
  // As on the coat, but over an ellipsoid slightly larger than the shirt: y −0.46 gives z 0.43.
  // `max` keeps the root from becoming NaN if a button is ever put below −0.61.
  for (const y of [-0.22, -0.3, -0.38, -0.46])
    blob(kit, shirt, button, 0.03, [0, y, 0.64 * sqrt(max(0, 1 - (y / 0.61) ** 2)) + 0.01]);
  return [shirt];
};

const dressOn: Maker = (kit, root) => {
  const dress = group(root);
  put(dress, skirt(kit, 0.6, 0.74, 0.3), cloth(kit, 0xff8fb8), [0, 0.23, 0], [1, 1, 0.95]);
  const dot = kit.toon(0xfff6fa);
  // The count has to be even, or two neighbours at the same height would meet where the circle
  // closes.
  for (let i = 0; i < 14; i++) {
    const angle = (2 * PI * i) / 14;
    const y = i % 2 ? 0.28 : 0.16;
    // Follows the slope of the skirt, 0.01 outside it: 0.75 at the hem (y 0.08), 0.61 at the waist
    // (y 0.38). The upper dots, at 0.28, come out at 0.657.
    const away = 0.75 - (0.14 * (y - 0.08)) / 0.3;
    blob(kit, dress, dot, 0.03, [away * sin(angle), y, 0.95 * away * cos(angle)]);
  }
  const ribbon = kit.toon(RED);
  put(dress, ring(kit, 1, 0.025, 2 * PI, 0.6), ribbon, [0, 0.38, 0], [0.6, 0.57, 1], FLAT);
  for (const side of [-1, 1])
    blob(kit, dress, ribbon, [0.075, 0.05, 0.025], [0.06 * side, 0.38, 0.59], [0, 0, 0.4 * side]);
  return [dress];
};

const ballOn: Maker = (kit, root) => {
  const [x, y, z] = WEAPON_AT;
  const ball = moveWith('weapon', group(root, [x + 0.04, y + 0.06, z + 0.06]));
  blob(kit, ball, kit.toon(0xff6b9a), 0.15);
  put(ball, ring(kit, 0.152, 0.018), kit.toon(WHITE), [0, 0, 0], 1, [0, PI / 2, 0]);
  return [ball];
};

const wandOn: Maker = (kit, root) => {
  const [x, y, z] = WEAPON_AT;
  // The group's origin is the grip: the rod runs from 0.075 below it to 0.475 above, and the tilt
  // leans the star outwards.
  const wand = moveWith('weapon', group(root, [x, y, z + 0.04], [0, 0, -0.3]));
  put(wand, rod(kit, 0.025, 0.03, 0.55), kit.toon(0x6c4fb3), [0, 0.2, 0]);
  put(wand, star(kit, 0.11, 0.05, 0.04, STAR_BEVEL), kit.glow(0xffd86b, 1), [0, 0.52, 0]);
  return [wand];
};

const sneakersOn: Maker = (kit, root) =>
  ([-1, 1] as const).map((side) => {
    // The dragon looks along +z, so its right side is −x.
    const shoe = moveWith(side < 0 ? 'legR' : 'legL', group(root, [0.24 * side, 0.07, 0.19]));
    const upper: Vec3 = [0.165 * 1.05, 0.165 * 0.62, 0.165 * 1.3];
    put(shoe, band(kit, 0, 0.6 * PI, 0.165), kit.toon(0xff5e5e), [0, 0, 0], upper);
    // The sole spans −0.0625 to −0.0275, and the upper ends at −0.032, inside it, so no gap shows
    // between them.
    put(shoe, rod(kit, 0.17, 0.17, 0.035), kit.toon(WHITE), [0, -0.045, 0], [1.05, 1, 1.32]);
    return shoe;
  });

const MAKERS: Record<ItemId, Maker> = {
  star_cap: capOn,
  tech_coat: coatOn,
  star_backpack: backpackOn,
  soft_ball: ballOn,
  magic_wand: wandOn,
  sneakers: sneakersOn,
  pet_shirt: shirtOn,
  pet_dress: dressOn,
};

/** Hangs an item on the dragon and returns what was added; a word that is no item adds nothing. */
export function attachDragonItem(kit: BuilderKit, dress: DragonDress, id: string): Group[] {
  // Items hang on the dragon's root, not on `mount`, because their sizes are already the dragon's
  // own.
  return lookup(MAKERS, id, undefined)?.(kit, dress.dragon.root) ?? [];
}

/** Whether an item makes way for the gear: the cap for a crown, toys for a weapon. */
export function hiddenUnderGear(id: string, gear: { weapon: string; crown: string }): boolean {
  // The cap depends on the crown alone and toys on the weapon alone; for other ids the answer is
  // false.
  if (id === 'star_cap') return gear.crown !== '';
  return (id === 'soft_ball' || id === 'magic_wand') && gear.weapon !== '';
}
