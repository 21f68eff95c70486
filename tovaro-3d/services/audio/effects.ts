/**
 * Every short sound of the town by name. Scenes, layers and the host ask for these names; nothing here needs a
 * file. Two more names, "war_victory" and "war_defeat", are music and belong to the engine.
 */

import type { SoundEffect } from '../../model/sounds.ts';
import { warSfx } from './battle-effects.ts';
import {
  after,
  band,
  clop,
  deep,
  type Effect,
  fresh,
  gullCall,
  high,
  horn,
  low,
  mix,
  notes,
  random,
  row,
  sawtooth,
  scatter,
  sine,
  square,
  stroke,
  thud,
  triangle,
  voice,
  whinny,
  wood,
} from './synth.ts';

/** Another entry of the catalogue, looked up when it plays. */
const also =
  (name: SoundEffect, volume = 1): Effect =>
  (out, t, v) =>
    SFX[name](out, t, v * volume);

/**
 * Four names in SFX share this one value, and none of them has an entry in SFX_GAIN. The loudness
 * test holds "chest" to 6 to 9 dB over the music as a reward and the other three to -3 to 9, so
 * the recipe has to fit the narrower range to suit them all. The last step wraps the notes and the
 * shimmer in one after(), which keeps them together when 0.5 is changed.
 */
const chest = mix(
  sawtooth(130, 0.09, 0.05, 0.35, 95),
  after(0.38, square(900, 0.04, 0.002, 0.04)),
  after(
    0.5,
    notes([1047, 1319, 1568, 2093], 0.08, (f) => triangle(f, 0.2, 0.006, 0.5)),
    high(6000, 0.5, 0.05, 0.05, 0.6),
  ),
);

/**
 * Two notes 0.08 apart, about a fifth from each other (1175 / 784 is 1.5). The recipe is short so
 * that it can be repeated: reward starts it at 0.25 and again at 0.37, which puts the four notes
 * at 0.25, 0.33, 0.37 and 0.45, still in order. A gap wider than 0.12 here would make the two
 * coins cross.
 */
const coin = mix(wood(784, 0.8, 0.22), after(0.08, wood(1175, 0.7, 0.32)));

/**
 * The volume multiplies the level of both parts, so their balance of 0.45 to 0.3 holds at any
 * strength: leave asks for 0.8 and gets 0.36 and 0.24. It is set when the effect is built and is
 * separate from the volume that the effect is given when it plays.
 */
const knock = (volume: number) => mix(deep(90, 0.45 * volume, 0.004, 0.14), low(500, 0.7, 0.3 * volume, 0.004, 0.08));

/**
 * The creak and its noise have the same times, 0.06 and 0.3, and the knock waits until 0.42, so
 * the door is heard to shut after it has swung. knock is called while the module loads, so it has
 * to be declared above this line.
 */
const door = mix(sawtooth(210, 0.05, 0.06, 0.3, 160), band(900, 4, 0.08, 0.06, 0.3), after(0.42, knock(1)));

/**
 * The three pitches stand as 1 to 2 to 3 (49, 98, 147) and so melt into one note; move them
 * together or they fall apart into a chord. The length d goes to all of them so that they end as
 * one. ship_horn starts its second blast at 1.7, after a first of 1.4; a longer first blast needs
 * a later second one.
 */
const blast = (d: number) => mix(sawtooth(98, 0.12, 0.15, d), sawtooth(147, 0.08, 0.15, d), deep(49, 0.15, 0.15, d));

/**
 * The literal reads chest, coin, door, knock and blast while it is being built, so they must stand
 * above it. An entry that uses another entry has to go through also(), which looks the name up
 * only when the sound plays; reading SFX directly in here would throw, as it is not yet
 * initialised. also() hands on the volume and applies no SFX_GAIN, so a part keeps the raw level
 * of its recipe. The spread comes last, so a battle recipe would win over one of the same name
 * above. A new name also changes the count of 101 in the tests.
 */
export const SFX: Readonly<Record<SoundEffect, Effect>> = {
  // Steps of pets and armies.
  step_stone: mix(low(900, 0.7, 0.22, 0.008, 0.06), deep(140, 0.1, 0.006, 0.05)),
  step_dirt: low(700, 0.7, 0.45, 0.008, 0.08),
  step_grass: low(1800, 0.5, 0.2, 0.02, 0.09),
  step_wood: mix(deep(175, 0.2, 0.006, 0.1), low(700, 0.7, 0.12, 0.006, 0.04)),
  step_sand: low(1100, 0.5, 0.3, 0.03, 0.12),
  march_steps: row(4, 0.3, () =>
    mix(
      row(3, 0.015, () => low(600, 0.7, 0.45, 0.006, 0.08)),
      after(0.02, square(random(3200, 3800), 0.006, 0.002, 0.02)),
    ),
  ),

  // Steps of animals and carts.
  camel_step: mix(deep(88, 0.4, 0.014, 0.16, 70), after(0.01, low(900, 0.7, 0.14, 0.01, 0.08))),
  horse_clop: mix(wood(520, 0.8, 0.05), after(0.09, wood(440, 0.7, 0.05)), low(1400, 0.7, 0.06, 0.006, 0.03)),
  elephant_step: mix(deep(56, 0.6, 0.02, 0.32, 42), low(400, 0.7, 0.25, 0.015, 0.2)),
  cart_roll: mix(low(600, 0.7, 0.25, 0.08, 0.5), after(0.1, deep(130, 0.1, 0.05, 0.3, 110))),
  hooves: row(6, 0.16, () => clop(1), { late: 0.04 }),

  // Beats of work.
  pick: stroke((k) => mix(sine(520 * k, 0.2, 0.006, 0.12, 780 * k), after(0.05, wood(1047 * k, 0.5, 0.15)))),
  chop: stroke((k) => mix(deep(150 * k, 0.35, 0.006, 0.12, 80 * k), low(1400 * k, 0.7, 0.2, 0.006, 0.05))),
  hoe: stroke((k) => mix(low(600 * k, 0.7, 0.55, 0.02, 0.14), deep(110 * k, 0.14, 0.006, 0.12, 70 * k))),
  hammer: stroke((k) =>
    mix(sine(240 * k, 0.35, 0.006, 0.1), wood(420 * k, 0.45, 0.08), low(900, 0.7, 0.1, 0.006, 0.03)),
  ),
  saw: stroke((k) => mix(band(900 * k, 2, 0.3, 0.03, 0.16, 1500 * k), sine(180 * k, 0.05, 0.03, 0.14))),
  cast: stroke((k) =>
    mix(band(500 * k, 1, 0.22, 0.12, 0.2, 2400 * k), after(0.55, low(1200 * k, 0.7, 0.28, 0.01, 0.25, 300))),
  ),
  reel: stroke((k) =>
    mix(
      row(8, 0.05, () => wood(900 * k, 0.35, 0.04)),
      after(0.45, low(1600 * k, 0.7, 0.28, 0.02, 0.3, 400)),
    ),
  ),
  splash: low(1800, 0.7, 0.4, 0.01, 0.4, 300),
  net: mix(band(400, 1, 0.25, 0.1, 0.25, 1600), after(0.45, low(2500, 0.7, 0.35, 0.01, 0.6, 250))),
  dig: stroke((k) => mix(low(900 * k, 0.7, 0.32, 0.02, 0.16), after(0.28, low(700 * k, 0.7, 0.3, 0.02, 0.18)))),

  // Rewards and progress.
  chest,
  wreck_chest: chest,
  open_chest: chest,
  lift_chest: chest,
  level_up: mix(
    notes([523, 659, 784, 1047, 1319], 0.09, (f) => triangle(f, 0.28, 0.006, 0.6)),
    after(0.45, sine(1568, 0.15, 0.01, 1.2)),
    after(0.4, high(7000, 0.5, 0.06, 0.2, 1)),
  ),
  build_done: mix(also('hammer'), after(0.22, also('hammer')), after(0.5, also('level_up'))),
  coin,
  harvest: coin,
  teleport: mix(
    sine(300, 0.2, 0.05, 0.6, 1600),
    band(3000, 2, 0.08, 0.05, 0.6, 8000),
    after(
      0.4,
      notes([1568, 2093, 2637], 0.06, (f) => sine(f, 0.12, 0.006, 0.5)),
    ),
  ),
  quest_ding: mix(wood(784, 0.9, 0.4), after(0.12, wood(1175, 0.9, 0.6))),
  item: notes([659, 880, 1047], 0.07, (f) => wood(f, 0.8, 0.25)),
  reward: mix(
    also('item'),
    after(0.25, also('coin')),
    after(0.37, also('coin', 0.8)),
    after(
      0.5,
      notes([1047, 1319, 1568], 0.08, (f) => triangle(f, 0.18, 0.006, 0.5)),
    ),
  ),

  // The host's buttons and the doors of the town.
  click: wood(660, 0.5, 0.06),
  open: mix(wood(523, 0.7), after(0.06, wood(784, 0.7))),
  close: mix(wood(784, 0.7), after(0.06, wood(523, 0.7))),
  deny: mix(sine(330, 0.25, 0.006, 0.14), after(0.13, sine(262, 0.25, 0.006, 0.2))),
  buy: mix(also('coin'), after(0.2, wood(523, 0.7, 0.25))),
  sell: notes([784, 988, 1175], 0.08, (f) => wood(f, 0.8, 0.25)),
  hire: mix(also('coin'), after(0.25, thud(90, 0.5)), after(0.3, voice(160, 0.25, 1, 720, 1200))),
  leave: mix(knock(0.8), after(0.12, sawtooth(170, 0.05, 0.05, 0.3, 220))),
  door,
  door_open: door,

  // What is heard now and then in a part of the town.
  bird: fresh(() => {
    // Drawn before the row, so that all chirps of one call share a pitch and sound like one bird;
    // with f = 3000 each chirp is given 3000 and 4050. The floor of a draw from 2 to 5 gives 2, 3
    // or 4 chirps. Both draws stay inside the function because at module level they would be made
    // once and hold for as long as the page is open.
    const f = random(2600, 3800);
    return row(Math.floor(random(2, 5)), 0.13, () => sine(f, 0.12, 0.01, 0.07, 1.35 * f));
  }),
  gull: mix(gullCall, after(0.34, gullCall)),
  pigeon: row(6, 0.07, () => band(900, 1.5, 0.2, 0.015, 0.05)),
  frog: row(3, 0.16, () => square(180, 0.06, 0.01, 0.1, 140)),
  chime: fresh(() => {
    // The floor turns the draw into an index from 0 to 4, and the "!" relies on the draw staying
    // below 5. The upper bound must follow the length of the list: too small and the last notes
    // are never picked, too large and f is undefined and the pitch NaN. The second sine, at 2.76
    // times the note (1568 gives about 4328), is no whole multiple, which makes it ring like
    // metal; it is much softer than the note and shorter.
    const f = [1568, 1760, 2093, 2349, 2637][Math.floor(random(0, 5))]!;
    return mix(sine(f, 0.16, 0.006, 1.5), sine(2.76 * f, 0.02, 0.006, 0.6));
  }),
  far_hammer: row(3, 0.42, () => mix(sine(1700, 0.06, 0.006, 0.15), band(2400, 2, 0.05, 0.006, 0.04))),

  // Animals.
  horse_neigh: mix(whinny, after(1, band(700, 1, 0.12, 0.02, 0.3))),
  horse_snort: mix(
    band(900, 1.2, 0.3, 0.015, 0.12),
    after(0.05, low(400, 0.7, 0.25, 0.02, 0.2)),
    sawtooth(90, 0.07, 0.02, 0.2, 70),
  ),
  elephant_trumpet: also('war_elephant'),
  feed: mix(
    row(4, 0.09, () => band(random(2600, 3400), 1.5, 0.12, 0.02, 0.06)),
    after(
      0.45,
      row(3, 0.22, () => mix(deep(120, 0.28, 0.01, 0.09, 80), low(900, 0.7, 0.12, 0.01, 0.06))),
    ),
    after(1.2, also('horse_snort', 0.6)),
  ),
  foal_born: mix(
    notes([784, 988, 1175, 1568], 0.11, (f) => triangle(f, 0.22, 0.006, 0.7)),
    after(0.4, high(7000, 0.5, 0.05, 0.1, 0.8)),
    after(0.7, triangle(1400, 0.12, 0.05, 0.55, 900)),
  ),

  // Loading, carts and docks.
  crate: mix(
    thud(150, 0.8, 0.18),
    triangle(420, 0.12, 0.002, 0.08, 300),
    after(0.01, band(1400, 1.5, 0.15, 0.003, 0.06)),
    after(0.12, triangle(380, 0.06, 0.002, 0.05)),
  ),
  crate_take: mix(
    sawtooth(240, 0.05, 0.05, 0.2, 300),
    band(1100, 3, 0.12, 0.05, 0.2),
    after(0.3, thud(190, 0.6, 0.16)),
  ),
  cart: mix(
    fresh(() => sawtooth(random(140, 170), 0.05, 0.12, 0.45, 165)),
    low(300, 0.7, 0.35, 0.08, 0.7),
    row(4, 0.24, () => clop(0.7), { late: 0.05 }),
  ),
  load_point: mix(also('crate'), after(0.35, also('crate', 0.8)), after(0.6, voice(180, 0.3, 0.8))),
  dock_work: mix(
    voice(170, 0.35, 1, 650, 1100),
    after(0.5, voice(150, 0.45, 0.9, 700, 1050)),
    after(1, also('crate', 0.7)),
    after(1.4, also('crate', 0.5)),
  ),
  ship_horn: mix(blast(1.4), after(1.7, blast(2.2))),

  // Armies on the march and soldiers in town.
  march_drum: mix(
    ...[0, 1, 2, 2.5, 3, 4, 5, 6, 6.5, 7].map((beat) =>
      after(0.32 * beat, beat % 1 === 0 ? thud(75, 0.75, 0.35) : thud(120, 0.4, 0.35)),
    ),
    row(4, 0.64, () => high(5000, 0.6, 0.05, 0.002, 0.15)),
  ),
  march: mix(also('march_drum', 0.8), after(0.1, horn(233, 0.5, 0.8)), after(0.6, horn(311, 1, 0.8))),
  horn_triumph: mix(
    notes([262, 330, 392], 0.22, (f) => horn(f, 0.25)),
    after(0.7, horn(523, 1.4), thud(80, 0.7)),
  ),
  horn_retreat: mix(horn(196, 0.9), after(0.9, horn(147, 1.6))),
  drill_chant: row(3, 0.55, () =>
    mix(
      ...[130, 147, 164, 181].map((f) => after(random(0, 0.03), voice(f + random(0, 10), 0.22, 0.7, 750, 1250))),
      after(0.02, thud(85, 0.35, 0.15)),
    ),
  ),
  weapon_clash: row(
    3,
    0.28,
    () => {
      // Drawn inside the callback, so that the strikes differ in pitch, unlike the chirps of bird,
      // which share one. Both tones of a strike hang on the same draw: 2000 goes with 2940. The
      // range starts above the 1700 where that of the battle's own clash ends, which helps to keep
      // the two apart, as the tests ask of any two recipes that are not listed as twins.
      const f = random(1900, 2800);
      return mix(square(f, 0.05, 0.002, 0.08), sine(1.47 * f, 0.12, 0.002, 0.25), high(4000, 0.7, 0.12, 0.002, 0.04));
    },
    { loose: 0.06 },
  ),
  cheer: mix(
    band(1100, 1, 0.25, 0.25, 1.6, 1500),
    scatter(10, 0, 1.2, () => voice(random(220, 380), random(0.3, 0.6), 1.2, 800, 1400)),
  ),
  celebrate: mix(
    also('horn_triumph'),
    after(0.6, also('cheer', 0.9)),
    after(
      1.2,
      row(6, 0.18, () => mix(high(2000, 0.7, 0.12, 0.002, 0.06), sine(200, 0.2, 0.003, 0.1, 90)), { loose: 0.08 }),
    ),
    after(
      1.6,
      notes([1568, 2093, 2637], 0.1, (f) => sine(f, 0.08, 0.006, 0.5)),
    ),
  ),
  defense_up: mix(
    also('hammer'),
    after(0.2, also('hammer')),
    after(0.45, thud(70)),
    after(0.55, horn(294, 0.3, 0.7)),
    after(0.85, horn(392, 0.8, 0.7)),
  ),
  battle: mix(thud(70), after(0.3, thud(70)), after(0.2, also('war_horn', 1.8)), after(0.9, also('weapon_clash'))),
  siege_ram: also('war_ram'),
  wall_collapse: also('war_collapse'),
  gate_break: also('war_gate_break'),

  // What a pet says.
  pet_ok: mix(
    sine(660, 0.2, 0.008, 0.09, 990),
    after(0.11, sine(880, 0.22, 0.008, 0.12, 1320), sine(1760, 0.05, 0.008, 0.1)),
  ),
  pet_no: mix(triangle(520, 0.22, 0.008, 0.14, 430), after(0.2, triangle(470, 0.22, 0.008, 0.2, 340))),
  pet_done: mix(
    notes([784, 988, 1175, 1568], 0.07, (f) => sine(f, 0.18, 0.008, 0.25)),
    after(0.3, sine(2093, 0.1, 0.008, 0.5)),
    after(0.2, high(7000, 0.5, 0.03, 0.05, 0.4)),
  ),
  pet_idea: mix(sine(1319, 0.2, 0.008, 0.12), sine(2637, 0.04, 0.008, 0.1), after(0.09, sine(1760, 0.2, 0.008, 0.3))),
  pet_talk: row(5, 0.09, () => {
    // One syllable. The pitch is kept because the end is reckoned from it: 600 goes to 720 or to
    // 510, with even chances, so the chatter rises and falls without a pattern. The direct call of
    // Math.random is covered by the seeded one that the tests put in its place, so a rendered
    // pet_talk stays the same from run to run.
    const f = random(480, 860);
    return triangle(f, 0.2, 0.008, 0.06, f * (Math.random() < 0.5 ? 1.2 : 0.85));
  }),

  ...warSfx,
};

/**
 * Gives each name its place beside the music; it goes by the name asked for, not by what a recipe is made of.
 * `effects.test.ts` prints how loud each is.
 */
export const SFX_GAIN: Readonly<Partial<Record<SoundEffect, number>>> = {
  step_stone: 3.8,
  step_dirt: 5.1,
  step_grass: 4.6,
  step_wood: 1.35,
  step_sand: 4.3,
  march_steps: 2.3,
  camel_step: 0.55,
  horse_clop: 1.3,
  elephant_step: 0.35,
  cart_roll: 1.35,
  hooves: 4.5,
  chop: 0.75,
  hoe: 1.45,
  hammer: 0.8,
  saw: 3.1,
  cast: 3,
  reel: 2.5,
  dig: 4.5,
  coin: 0.6,
  harvest: 0.6,
  quest_ding: 0.85,
  item: 0.7,
  click: 1.65,
  open: 0.75,
  close: 0.65,
  deny: 0.8,
  buy: 0.65,
  sell: 0.6,
  hire: 0.7,
  door: 0.85,
  door_open: 0.8,
  bird: 1.9,
  gull: 2.6,
  pigeon: 8.2,
  frog: 5,
  chime: 0.45,
  far_hammer: 3.5,
  horse_snort: 3.5,
  elephant_trumpet: 1.25,
  feed: 1.25,
  crate: 0.65,
  crate_take: 0.85,
  cart: 3.3,
  load_point: 0.65,
  march_drum: 0.8,
  horn_retreat: 1.7,
  drill_chant: 1.6,
  cheer: 1.45,
  battle: 0.65,
  siege_ram: 0.4,
  gate_break: 0.75,
  pet_no: 1.25,
  pet_idea: 0.75,
  pet_talk: 1.35,
  war_horn: 1.9,
  war_rout: 1.6,
  war_charge: 2.9,
  war_clash: 0.55,
  war_block: 1.3,
  war_impact: 0.3,
  war_bow: 1.55,
  war_arrows: 3.9,
  war_arrow_hit: 2.3,
  war_elephant: 1.55,
  war_stomp: 0.35,
  war_cannon: 0.25,
  war_explode: 0.35,
  war_rock: 0.45,
  war_ram: 0.4,
  war_palisade_fall: 1.7,
  war_cart: 2.3,
};
