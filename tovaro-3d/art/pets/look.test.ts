/*
 * Pins down how a host's loose look becomes the one that is drawn, and when two looks may share a
 * bake. The first table feeds raw looks through `lookOf`, the second test compares their
 * `drawnKey`, and the last asks the helpers in `templates.ts` about raw looks.
 */
import { expect, test } from 'vitest';
import { drawnKey, lookOf } from './look.ts';
import { hasLook, lookKey, petWeapon, rideFor } from './templates.ts';
import type { PetLook } from './types.ts';

const plain = { worn: [], weapon: '', shield: '', crown: '' };

// Each row holds a name, the look, the pet's own colour and the fields to expect. Names such as
// `constructor` and `toString` make sure that what objects inherit is not taken for an entry.
test.each<[string, PetLook | null, string | undefined, object]>([
  ['an egg colour makes a dragon', { color: 'FF4FA0' }, undefined, { form: 'dragon', hex: '#ff4fa0', ...plain }],
  ['any other colour a sprite', { color: '#123456' }, 'mint', { form: 'sprite', hex: '#123456' }],
  ['unless the form says so', { color: '#ABCDEF', form: 'DRAGON' }, undefined, { form: 'dragon', hex: '#abcdef' }],
  ['an unknown form hides the kind', { form: 'cat', kind: 'sprite' }, 'sky', { form: 'dragon', hex: '#3db8ff' }],
  ['the kind stands in for a form', { kind: 'sprite' }, 'sky', { form: 'sprite' }],
  ['a name with blanks', null, ' MINT ', { form: 'dragon', hex: '#2ee6a6' }],
  ['a name nobody knows', null, 'constructor', { form: 'dragon', hex: '#ff4fa0' }],
  ['no colour is none', { color: null }, 'mint', { hex: '#2ee6a6' }],
  ['an empty colour is a colour', { color: '' }, 'mint', { hex: '#ff4fa0' }],
  [
    'only items with a model are worn',
    { worn: { head: 'star_cap', feet: 'sneakers', neck: 'toString', back: null } },
    undefined,
    { worn: ['sneakers', 'star_cap'] },
  ],
  ['a list of items', { worn: ['pet_shirt', 7] }, undefined, { worn: ['pet_shirt'] }],
  [
    'gear',
    { gear: { weapon: 'rare', shield: 'odd', crown: 'constructor' } },
    undefined,
    { weapon: 'rare', shield: 'odd', crown: '' },
  ],
])('%s', (_, look, colorName, expected) => {
  // `toMatchObject` checks only the fields a row names, but an array must match in full, order
  // included; `worn` comes out sorted.
  expect(lookOf(look, colorName)).toMatchObject(expected);
});

test('looks share a bake exactly when they are drawn alike', () => {
  // The form is set first so that a colour can't choose it; a look that names its own form still
  // wins.
  const key = (look: PetLook) => drawnKey(lookOf({ form: 'dragon', ...look }));
  // Unknown rarity words share one fallback aura, a crown hides the cap, items count once, and a
  // sprite's colour is left out of the key.
  const same: [PetLook, PetLook][] = [
    [{ gear: { weapon: 'x1' } }, { gear: { weapon: 'x2' } }],
    [{ gear: { weapon: 'legend' } }, { gear: { weapon: 'legendary' } }],
    [{ worn: { a: 'star_cap' }, gear: { crown: 'gold' } }, { gear: { crown: 'gold' } }],
    [{ worn: { a: 'sneakers', b: 'sneakers' } }, { worn: ['sneakers'] }],
    [
      { form: 'sprite', color: '#111111' },
      { form: 'sprite', color: '#222222' },
    ],
  ];
  for (const [a, b] of same) expect(key(a)).toBe(key(b));
  const all = [{}, { color: 'mint' }, { gear: { weapon: 'x' } }, { gear: { shield: 'x' } }, { worn: ['sneakers'] }];
  // Five different looks must give five keys. The same word as weapon and as shield differs by its
  // place in the key.
  expect(new Set(all.map(key)).size).toBe(all.length);
  // The four empty places after the colour are items, weapon aura, shield aura and crown.
  expect(lookKey({ form: 'sprite', color: '#ff4fa0' })).toBe('sprite|#ff4fa0||||');
});

test('what marches and battles ask about a look', () => {
  // An empty `worn` already counts as a look, while `rev` alone doesn't.
  expect([{}, null, { rev: 3 }, { worn: {} }].map(hasLook)).toEqual([false, false, false, true]);
  // A weapon in the gear goes before a wand that is worn.
  expect(petWeapon({ worn: ['magic_wand'], gear: { weapon: 'epic' } })).toEqual({ weapon: 'sword', shield: false });
  expect(petWeapon({ worn: ['soft_ball', 'magic_wand'], gear: { shield: 'epic' } })).toEqual({
    weapon: 'wand',
    shield: true,
  });
  // The look's own ride wins over the second argument, in any case of letters; the argument counts
  // when the look names none.
  expect(rideFor({ ride: 'WAR_HORSE' }, 'elephant')).toBe('war_horse');
  expect(rideFor({ ride: 'warhorse' })).toBe('carriage');
  expect(rideFor({ ride: 'baby horse' })).toBe('baby_elephant');
  expect(rideFor({}, 'war_elephant')).toBe('war_elephant');
  expect(rideFor({ ride: 'dragon' })).toBeUndefined();
});
