/**
 * Pets on the turntable. One pet by its words: `?model=pet&color=mint&worn=tech_coat.sneakers&crown=gold`, or
 * `form=sprite`, `weapon=epic`, `shield=rare`. The others are sheets of many (`floor=0`; `turn` in degrees; `far=1` as they are drawn from afar).
 */

import { Group, type Object3D } from 'three';
import type { ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { MinStd } from '../../core/random.ts';
import { CROWNS } from './crowns/styles.ts';
import { lookIn, rideModels } from './gallery-rides.ts';
import { buildLookRig } from './rig.ts';
import type { PetLook } from './types.ts';
import { ITEM3D_IDS } from './worn/attach.ts';

/**
 * The order and length of these lists decide which looks a seed gives, so a new entry changes the
 * random sheet.
 */
const COLORS = ['pink', 'mint', 'sky', 'lemon', 'grape', 'coral', 'gold'];
const RARITIES = ['common', 'fine', 'rare', 'epic', 'legend', 'myth'];
const FORMS = ['dragon', 'sprite'];

/** Pets in rows above each other. */
function sheet({ quality, num }: ExhibitParams, looks: PetLook[], columns: number, turns = [0]): Group {
  const out = new Group();
  // Eight looks at three turns fill 24 places, which makes four rows of six.
  const rows = Math.ceil((looks.length * turns.length) / columns);
  for (const [i, look] of looks.entries())
    for (const [j, turn] of turns.entries()) {
      const { root, details, simplify } = buildLookRig(look, undefined, quality);
      if (num('far', 0) > 0) {
        details.visible = false;
        simplify(true);
      }
      // The turns of one look lie side by side. With three turns and six columns, look 2 starts at
      // place 6, the first of the second row.
      const place = i * turns.length + j;
      // Row 0 is the top one. Place 7 of 24 in six columns stands at x 2.1 and y 4.
      root.position.set(2.1 * (place % columns), 2 * (rows - 1 - Math.floor(place / columns)), 0);
      root.rotation.y = ((turn + num('turn', 0)) * Math.PI) / 180;
      out.add(root);
    }
  return out;
}

/** Each look from the front, the side and the back. */
const around = (params: ExhibitParams, looks: PetLook[]) => sheet(params, looks, 6, [20, 90, 160]);

/**
 * One seed gives the same looks as long as the draws keep their order. `maybe` takes one number on
 * a miss and two on a hit, so a changed chance also shifts what comes after it.
 */
function randomLooks(count: number, seed: number): PetLook[] {
  const random = new MinStd(seed);
  // Relies on `unit()` staying below 1 and on a list that isn't empty; the `!` would hide a miss.
  const any = <T>(from: readonly T[]): T => from[Math.floor(random.unit() * from.length)]!;
  const maybe = (chance: number, from: readonly string[]) => (random.unit() < chance ? any(from) : '');
  return Array.from({ length: count }, () => ({
    form: random.unit() < 0.7 ? 'dragon' : 'sprite',
    color: any(COLORS),
    worn: [maybe(0.5, ITEM3D_IDS), maybe(0.3, ITEM3D_IDS)],
    gear: { weapon: maybe(0.4, RARITIES), shield: maybe(0.3, RARITIES), crown: maybe(0.3, Object.keys(CROWNS)) },
  }));
}

const pet = (params: ExhibitParams): Object3D => buildLookRig(lookIn(params), undefined, params.quality).root;

export const models: GalleryModels = {
  ...rideModels,
  pet,
  looks: (params) => sheet(params, randomLooks(40, params.num('seed', 7)), 8),
  // One sprite is enough, since `drawnKey` gives all sprites the same colour.
  bodies: (params) =>
    around(params, [...COLORS.map((color) => ({ form: 'dragon', color })), { form: 'sprite', color: 'grape' }]),
  // Form, colour and gear still come from the address; only `worn` is replaced.
  items: (params) =>
    around(
      params,
      ITEM3D_IDS.map((id) => ({ ...lookIn(params), worn: [id] })),
    ),
  // The whole `gear` is replaced, so a weapon or shield in the address doesn't show here.
  crowns: (params) =>
    around(
      params,
      Object.keys(CROWNS).map((crown) => ({ ...lookIn(params), gear: { crown } })),
    ),
  // Two forms in six rarities make 12 looks, or 36 pets in six rows. Form and colour are fixed,
  // whatever the address says.
  gear: (params) =>
    around(
      params,
      FORMS.flatMap((form) => RARITIES.map((word) => ({ form, color: 'coral', gear: { weapon: word, shield: word } }))),
    ),
};
