/** A float flies out on a line, waits, dips; and a fish leaps out of the water to the pet. */

import { Matrix4, Vector3 } from 'three';
import { ROD_TIP } from '../../../art/pets/outfits/tools.ts';
import { at, LINE_PIECES, lineAt } from '../swarm.ts';
import { type GatherFx, Phase, type Prop, type Work } from './prop.ts';

const FLIGHT = 0.6;
const BITE = 1.4;
const LEAP_AT = 0.45;
const LEAP = 0.7;
const SPRAY = 0xbfe8ff;

const WORLD = new Matrix4();

const { sin, min, PI } = Math;

export function fishWork(prop: Prop, fx: GatherFx): Work {
  const phase = new Phase<'held' | 'flies' | 'waits' | 'bites'>(fx, 'held');
  const tip = new Vector3();
  const water = new Vector3();
  const float = new Vector3();
  const from = new Vector3();
  const to = new Vector3();
  let splashed = false;
  let paid = false;
  /** The pet has cast again while it still pulled the last fish in. */
  let castNext = false;

  const splash = (size: number, life: number) =>
    fx.flash({ shape: 'ring', at: water, from: 0.2, to: size, life, color: SPRAY });

  function leap(age: number): void {
    const j = min(1, (age - LEAP_AT) / LEAP);
    const { x, z } = prop.pet.position;
    if (j < 1) {
      to.set(x, 0.6, z);
      from.lerpVectors(water, to, j);
      const fish = at(from.x, from.y + 1.1 * sin(j * PI), from.z);
      fish.lookAt(x, fish.position.y + 0.6 * Math.cos(j * PI), z);
      fish.rotateZ(0.3 * sin(30 * age));
      fx.draw('fish', WORLD, fish);
    } else if (!paid) {
      paid = true;
      fx.gain(prop);
      fx.burst('catchDrops', to.set(x, 0.8, z));
    }
  }

  function bite(age: number): void {
    float.copy(water);
    if (age < 0.6) float.y -= 0.1 * sin((min(1, age / 0.15) * PI) / 2);
    if (!splashed) {
      splashed = true;
      fx.burst('biteSplash', water);
      splash(1.3, 0.7);
    }
    if (age > LEAP_AT) leap(age);
    if (age <= BITE) return;
    phase.to(castNext ? 'flies' : 'held');
    castNext = false;
  }

  return {
    beat(kind) {
      if (kind === 'cast') {
        // The fish on the line comes first, or it would never arrive.
        if (phase.name === 'bites') castNext = true;
        else phase.to('flies');
      } else if (kind === 'reel' && phase.name === 'waits') {
        splashed = false;
        paid = false;
        phase.to('bites');
      }
    },

    step() {
      const { hand } = prop.parts;
      const [ahead, aside] = [Math.cos(prop.yaw), sin(prop.yaw)];
      hand.updateWorldMatrix(true, false);
      tip.copy(ROD_TIP).applyMatrix4(hand.matrixWorld);
      water.set(prop.at.x + aside * prop.reach, prop.water + 0.04, prop.at.z + ahead * prop.reach);
      const { name, age } = phase;
      if (name === 'flies') {
        const k = min(1, age / FLIGHT);
        float.lerpVectors(tip, water, k);
        float.y += 0.9 * sin(k * PI);
        if (k === 1) {
          phase.to('waits');
          fx.burst('castSplash', water);
          splash(1, 0.6);
        }
      } else if (name === 'waits') {
        float.copy(water);
        float.y += 0.015 * sin(3 * fx.clock);
      } else if (name === 'bites') bite(age);
      else float.set(tip.x + 0.1 * aside, tip.y - 0.4, tip.z + 0.1 * ahead);
      fx.draw('buoy', WORLD, at(float.x, float.y, float.z));
      const slack = name === 'flies' ? 0.05 : 0.18;
      for (let i = 0; i < LINE_PIECES; i++) fx.draw('thread', WORLD, lineAt(i, tip, float, slack));
    },
  };
}
