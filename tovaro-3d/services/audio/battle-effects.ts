/** The sounds of battle. */

import type { BattleEffect } from '../../model/sounds.ts';
import {
  after,
  band,
  deep,
  type Effect,
  fresh,
  high,
  horn,
  low,
  mix,
  random,
  row,
  sawtooth,
  scatter,
  sine,
  square,
  thud,
  triangle,
} from './synth.ts';

/**
 * The pitch is drawn once and held in f because four of the five parts are multiples of it;
 * separate draws would detune them against each other. With f = 1400 the parts lie at 1400, 2100,
 * 2940 and 700, while the noise band stays at 3200 whatever is drawn. war_impact plays this same
 * effect 0.02 after its thud, so a change here alters two sounds.
 */
const clash: Effect = fresh(() => {
  const f = random(1250, 1700);
  return mix(
    square(f, 0.07, 0.001, 0.07),
    sine(1.5 * f, 0.2, 0.001, 0.4),
    sine(2.1 * f, 0.09, 0.001, 0.28),
    triangle(0.5 * f, 0.1, 0.001, 0.12),
    band(3200, 1.2, 0.26, 0.001, 0.05),
  );
});

/**
 * The Record type demands a recipe for each BattleEffect, so a new name there does not compile
 * until it has an entry here. SFX spreads this table into its own, and elephant_trumpet,
 * siege_ram, wall_collapse, gate_break and battle play entries of it by name, so a change here is
 * heard in the town too. In war_gate_break the strength 1 - 0.18 * i sinks with each blow and
 * would turn negative at i = 6 (1 - 1.08 = -0.08), which limits how long that row may grow.
 */
export const warSfx: Readonly<Record<BattleEffect, Effect>> = {
  war_horn: mix(horn(233, 0.5), after(0.5, horn(311, 0.4)), after(0.95, horn(349, 1.2))),
  war_rout: mix(horn(349, 0.6), after(0.6, horn(262, 1.2))),
  war_charge: mix(
    row(4, 0.05, () => {
      // One draw has to serve both ends of the voice: the last argument is 1.15 times the first,
      // so 200 goes with 230. Two separate draws could put the second below the first and turn
      // some of the voices downward. Because the draw is made inside the callback, the voices of
      // the row need not share a pitch.
      const f = random(160, 250);
      return sawtooth(f, 0.04, 0.12, 0.7, 1.15 * f);
    }),
    band(700, 2.5, 0.12, 0.12, 0.7, 950),
    band(1800, 3, 0.05, 0.12, 0.6),
  ),
  war_clash: clash,
  war_block: fresh(() =>
    mix(
      triangle(random(260, 320), 0.26, 0.002, 0.12, 180),
      band(1500, 1.2, 0.2, 0.001, 0.06),
      sine(2600, 0.025, 0.002, 0.2),
    ),
  ),
  war_impact: mix(thud(110, 1.15, 0.3), after(0.02, clash), low(1800, 0.7, 0.2, 0.002, 0.3)),
  war_bow: row(
    4,
    0.035,
    () =>
      mix(
        triangle(random(170, 210), 0.13, 0.002, 0.14, 110),
        triangle(random(640, 760), 0.06, 0.002, 0.07, 420),
        band(1900, 1.5, 0.08, 0.002, 0.05),
      ),
    { loose: 0.02 },
  ),
  war_arrows: row(5, 0.06, () => band(random(2300, 2900), 3, 0.14, 0.05, 0.3, 600), { loose: 0.04 }),
  war_arrow_hit: row(
    3,
    0.05,
    () => mix(triangle(random(330, 410), 0.14, 0.001, 0.07, 190), band(1700, 1.5, 0.12, 0.001, 0.04)),
    {
      loose: 0.03,
    },
  ),
  war_hooves: row(6, 0.09, () => mix(deep(random(95, 115), 0.28, 0.003, 0.08, 60), low(900, 0.7, 0.12, 0.002, 0.04)), {
    late: 0.03,
  }),
  war_elephant: mix(
    sawtooth(380, 0.12, 0.08, 0.7, 720),
    after(0.05, square(560, 0.05, 0.08, 0.6, 900)),
    band(1100, 3, 0.16, 0.08, 0.7, 1500),
  ),
  war_stomp: mix(thud(55, 1.2, 0.45), after(0.02, low(400, 0.7, 0.25, 0.004, 0.25))),
  war_cannon: mix(
    deep(75, 0.8, 0.002, 0.8, 32),
    low(2400, 0.7, 0.6, 0.002, 0.25, 300),
    high(3000, 0.7, 0.25, 0.001, 0.04),
    after(0.1, low(500, 0.7, 0.2, 0.05, 1.2)),
  ),
  war_explode: mix(
    deep(55, 0.7, 0.004, 0.9, 28),
    low(1600, 0.7, 0.6, 0.004, 0.9, 180),
    scatter(5, 0.15, 0.65, () => band(1800, 1.5, 0.14, 0.002, 0.05)),
  ),
  war_catapult: mix(
    row(6, 0.07, () => mix(square(1200, 0.02, 0.001, 0.02), band(900, 2, 0.1, 0.001, 0.03))),
    after(0.5, thud(90, 0.6), band(400, 1.2, 0.2, 0.08, 0.3, 1400)),
  ),
  war_rock: mix(
    thud(80, 1.1, 0.5),
    low(1100, 0.7, 0.3, 0.003, 0.4, 250),
    scatter(6, 0.1, 0.6, () => band(random(2200, 3700), 2, 0.09, 0.001, 0.03)),
  ),
  war_ram: mix(thud(70, 1.2, 0.5), triangle(140, 0.25, 0.003, 0.2, 100), low(500, 0.7, 0.3, 0.003, 0.25)),
  war_gate_break: mix(
    high(2500, 0.7, 0.25, 0.001, 0.1),
    sawtooth(180, 0.12, 0.04, 0.5, 90),
    after(
      0.15,
      row(4, 0.17, (i) => thud(random(60, 90), 1 - 0.18 * i)),
    ),
    after(0.2, low(700, 0.7, 0.22, 0.05, 1.2)),
  ),
  war_palisade_fall: mix(
    row(5, 0.09, () => mix(deep(random(150, 210), 0.25, 0.002, 0.1, 90), band(1200, 1.5, 0.2, 0.001, 0.05)), {
      loose: 0.05,
    }),
    after(0.3, low(600, 0.7, 0.3, 0.03, 0.6)),
  ),
  war_collapse: mix(
    low(900, 0.7, 0.45, 0.05, 1.4, 150),
    row(4, 0.22, () => thud(random(50, 90), 0.7), { loose: 0.1 }),
  ),
  war_hammer: mix(
    square(640, 0.07, 0.001, 0.05, 520),
    sine(1700, 0.12, 0.001, 0.22),
    band(2600, 1.5, 0.2, 0.001, 0.04),
  ),
  war_cart: fresh(() => mix(sawtooth(random(120, 150), 0.07, 0.1, 0.4, 150), band(500, 3, 0.2, 0.08, 0.4))),
  war_place: mix(thud(120, 0.6, 0.15), low(1500, 0.7, 0.3, 0.002, 0.05)),
};
