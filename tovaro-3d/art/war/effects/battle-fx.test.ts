/*
 * Checks the battle effects by numbers, without drawing them. A seeded generator feeds their
 * randomness, so each run throws the same dice. Compared are `fx.busy`, for what is under way, and
 * the instance count of a pool's mesh, for what would be drawn after an update. Times are passed
 * in by hand, so a single update may jump over whole flights.
 */
import { type InstancedMesh, Scene } from 'three';
import { expect, test } from 'vitest';
import { MinStd } from '../../../core/random.ts';
import { createFx } from './battle-fx.ts';
import { fxLimits } from './fx-pools.ts';

const HERE = { x: 0, y: 0, z: 0 };
const THERE = { x: 0, y: 0, z: 10 };

function battle(quality: 'high' | 'medium' | 'low' = 'high') {
  const scene = new Scene();
  const dice = new MinStd(1);
  const fx = createFx(scene, quality, () => dice.unit());
  /** How many of a shape are drawn at a moment. */
  const drawn = (name: string, now: number) => {
    fx.update(now);
    return (scene.getObjectByName(`fx:${name}`) as InstancedMesh).count;
  };
  return { fx, drawn };
}

test('the low tier shows only what flies, muzzle flames and hits', () => {
  const { fx, drawn } = battle('low');
  for (const show of [fx.dust, fx.smoke, fx.debris, fx.sparks]) show(HERE, 9, 0);
  fx.shockwave(HERE, 1, 0);
  fx.crater(HERE, 0);
  expect(fx.busy).toBe(0);
  fx.explode(HERE, 0);
  fx.rockHit(HERE, 0);
  fx.muzzle(HERE, 0, 0);
  // The blast and the boulder leave one flash each, the muzzle a flame and a flash; its smoke
  // rings round to 0 on this tier.
  expect(fx.busy).toBe(4);
  fx.clear();
  // Half of 5, rounded up, makes 3 arrows. They start within 0.35 s and fly 1 s over these 10
  // units, so all are up at 0.4 and gone by 2.
  fx.volley(HERE, THERE, 5, 0);
  expect(drawn('arrows', 0.4)).toBe(3);
  expect([drawn('streaks', 0.5), drawn('arrows', 2)]).toEqual([0, 0]);
});

test('counts are halved on medium, and halves count', () => {
  const { fx } = battle('medium');
  fx.dust(HERE, 1, 0);
  expect(fx.busy).toBe(1);
  // 1.5 rounds up to 2, which makes 3 with the one before.
  fx.dust(HERE, 3, 0);
  expect(fx.busy).toBe(3);
});

test('whoever hears of a hit may fire again or clear everything', () => {
  const { fx } = battle();
  const hits: string[] = [];
  const hit =
    (name: string, then = () => {}) =>
    () => {
      hits.push(name);
      then();
    };
  fx.stone(HERE, THERE, 0, hit('never'), 9);
  fx.ball(HERE, THERE, 0, hit('first', fx.clear));
  fx.ball(
    HERE,
    THERE,
    0,
    hit('again', () => fx.ball(HERE, THERE, 1, hit('second'))),
  );
  // The newest lands first: `again` fires one more ball, then `first` clears it away together with
  // the waiting stone.
  fx.update(1);
  expect(hits).toEqual(['again', 'first']);
  fx.update(20);
  expect([hits.length, fx.busy]).toEqual([2, 0]);
  fx.ball(
    HERE,
    THERE,
    20,
    hit('third', () => fx.ball(HERE, THERE, 21, hit('fourth'))),
  );
  fx.update(21);
  fx.update(22);
  expect(hits.slice(2)).toEqual(['third', 'fourth']);
});

test('arrows stay in the ground for a while', () => {
  for (const [quality, seconds] of [
    ['high', 7],
    ['medium', 3.5],
  ] as const) {
    const { fx, drawn } = battle(quality);
    let hits = 0;
    fx.volley(HERE, THERE, 40, 0, { onHit: () => hits++ });
    expect(drawn('arrows', 0.36)).toBe(40);
    const stuck = drawn('arrows', 3);
    expect(stuck).toBeGreaterThan(10);
    expect(stuck).toBeLessThan(40);
    expect([fx.busy, hits]).toEqual([0, 1]);
    // The wait counts from the update at 3 that found them landed, not from the landings
    // themselves between 1 and 1.35.
    expect([drawn('arrows', 3 + seconds - 0.1), drawn('arrows', 3 + seconds + 0.1)]).toEqual([stuck, 0]);
  }
});

test('too much of anything is left out', () => {
  const { fx, drawn } = battle();
  for (let i = 0; i < 50; i++) fx.dust(HERE, 30, 0);
  expect([fx.busy, drawn('puffs', 0.1)]).toEqual([900, fxLimits('high').puffs]);
  fx.clear();
  // 2500 arrows are asked for, and firing stops one past 1.4 times the limit: 1484 + 1.
  for (let i = 0; i < 50; i++) fx.volley(HERE, THERE, 50, 0);
  expect(fx.busy).toBe(Math.floor(1.4 * fxLimits('high').arrows) + 1);
});
