/** A patch is hoed, sown and watered; its crops grow and are brought in. */

import { Color, Vector3 } from 'three';
import { damp } from '../../../core/motion.ts';
import { at } from '../swarm.ts';
import { beyond, type GatherFx, Phase, type Prop, type Work } from './prop.ts';

const FURROWS = 3;
const CROPS = 9;
const SOW = 1.3;
const SEEDS = 8;
const WATER = 2;
const GROW = 7;
const HARVEST = 1;
const SOIL = new Color(0x7a5636);
const WET_SOIL = new Color(0x4e3420);

/** How fast crops grow towards their size, and shrink when they are cut; shares of the way per second. */
const SHOOT = 5;
const CUT = 6.3;

const { floor, min } = Math;

export function farmWork(prop: Prop, fx: GatherFx): Work {
  const phase = new Phase<'till' | 'sow' | 'water' | 'grow' | 'harvest'>(fx, 'till');
  const sizes = new Float32Array(CROPS);
  const where = new Vector3();
  const soil = SOIL.clone();
  let furrows = 0;
  let flooded = false;
  /** Seeds or showers thrown in this phase, so that slow frames throw as many as fast ones. */
  let thrown = 0;

  const cropAt = (i: number) => where.set(-0.35 + 0.35 * (i % 3), flooded ? 0.04 : 0.05, -0.25 + 0.25 * floor(i / 3));

  function next(name: typeof phase.name): void {
    thrown = 0;
    phase.to(name);
  }

  function over(i: number, height: number): Vector3 {
    return cropAt(i).applyMatrix4(prop.frame).setY(height);
  }

  function resize(rate: number, size: number): void {
    const share = damp(rate, fx.dt);
    for (let i = 0; i < CROPS; i++) sizes[i]! += (size * (0.85 + 0.08 * (i % 3)) - sizes[i]!) * share;
  }

  const STEPS: Record<typeof phase.name, (age: number) => void> = {
    till() {},
    sow(age) {
      for (; thrown < min(SEEDS, floor(6 * age) + 1); thrown++) fx.burst('seed', over((2 * thrown) % CROPS, 0.5));
      if (age > SOW) next('water');
    },
    water(age) {
      for (; thrown < floor(8 * age) + 1; thrown++) {
        where.set((Math.random() - 0.5) * 0.8, 0.9, (Math.random() - 0.5) * 0.6).applyMatrix4(prop.frame);
        fx.burst('watering', where);
      }
      soil.lerpColors(SOIL, WET_SOIL, min(1, age / 1.6));
      if (age > WATER) next('grow');
    },
    grow(age) {
      const k = min(1, age / GROW);
      resize(SHOOT, k < 0.3 ? 0.35 : k < 0.65 ? 0.7 : 1);
      if (k < 1) return;
      for (let i = 0; i < CROPS; i++) fx.burst('harvestGlints', over(i, 0.4));
      fx.flash({ shape: 'ring', at: beyond(prop, 0, 0.08), from: 0.3, to: 1.6, life: 0.8, color: 0xffe08a });
      fx.gain(prop);
      next('harvest');
    },
    harvest(age) {
      resize(CUT, 0);
      if (age <= HARVEST) return;
      sizes.fill(0);
      soil.copy(SOIL);
      furrows = 0;
      next('till');
    },
  };

  function draw(): void {
    // In a flooded field the crops stand in the water.
    if (!flooded) {
      fx.draw('patch', prop.frame, at(0, 0.025, 0), soil);
      for (let i = 0; i < furrows; i++) fx.draw('furrow', prop.frame, at(0, 0.055, -0.25 + 0.25 * i));
    }
    const ripe = phase.name === 'harvest' || (phase.name === 'grow' && phase.age > 0.65 * GROW);
    for (let i = 0; i < CROPS; i++) {
      if (sizes[i]! < 0.01) continue;
      const { x, y, z } = cropAt(i);
      fx.draw(ripe ? 'crop' : 'sprout', prop.frame, at(x, y, z, sizes[i]!));
    }
  }

  return {
    beat(kind) {
      if (kind !== 'hoe' || phase.name !== 'till') return;
      fx.burst('hoeClods', beyond(prop, 0, 0.1));
      fx.burst('hoeDust', beyond(prop, 0, 0.1));
      if (++furrows === FURROWS) next('sow');
    },
    step() {
      flooded = fx.isFlooded(prop.at);
      STEPS[phase.name](phase.age);
      draw();
    },
  };
}
