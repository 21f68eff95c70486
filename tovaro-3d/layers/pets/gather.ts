/**
 * The world answers pets at work: they get a tree, a rock, a patch, a bush or the water's fish beside them, and
 * every blow of theirs shows. What they earn floats up.
 */

import { type Camera, Group, type Object3D } from 'three';
import { clamp } from '../../core/motion.ts';
import type { Quality } from '../../core/quality.ts';
import { tag } from '../../model/chunk-site.ts';
import { createPuffs } from '../../services/gl/puffs.ts';
import type { GatherLayer } from './api.ts';
import { createGains } from './gains.ts';
import { burst } from './gather/bursts.ts';
import { createGlow } from './gather/glow.ts';
import { createParts } from './gather/parts.ts';
import type { GatherFx } from './gather/prop.ts';
import { type Workplaces, work, workOn } from './gather/workplaces.ts';
import { celebrateLevel } from './level-up.ts';

const RIPPLE_EVERY = 0.8;
/** The longest step of the clock: after a pause the work goes on where it was. */
const LONGEST_STEP = 0.25;

export function createGatherFx(
  scene: Object3D,
  quality: Quality,
  camera: Camera | null = null,
  realGains = false,
): GatherLayer {
  const low = quality === 'low';
  const group = tag(new Group(), { noPick: true });
  group.name = 'gatherfx';
  scene.add(group);
  const puffs = createPuffs(group, quality);
  const parts = createParts(group);
  const glow = createGlow(group, camera);
  const eye = camera?.position;
  /** When a wading pet makes its next ring. */
  const ripples = new Map<string, number>();
  let isFlooded: Parameters<GatherLayer['setFloodFinder']>[0] | undefined;
  let serverSeconds = Number.NaN;

  const fx = {
    clock: 0,
    dt: 0,
    draw: parts.draw,
    flash: glow.flash,
    burst: (name, at) => burst(puffs, name, at, low),
    isFlooded: ({ x, z }) => isFlooded?.(x, z) === true,
    gain: ({ kind, pet }) => gains.guess(kind, pet),
  } satisfies GatherFx;
  const gains = createGains(group, fx, eye, realGains);
  const places: Workplaces = { fx, low, eye, props: new Map(), findWater: undefined };
  const { props } = places;

  return {
    offsetOf: (key) => props.get(key)?.offset ?? null,

    setFloodFinder(find) {
      isFlooded = find;
    },

    setWaterFinder(find) {
      places.findWater = find;
    },

    pose: (key, pet, rig, activity, near, stands = true) => work(places, { key, pet, rig }, activity, near, stands),

    wade(key, at) {
      if (ripples.has(key)) return;
      ripples.set(key, fx.clock + RIPPLE_EVERY);
      glow.ripple(at);
    },

    beat(rig, kind) {
      for (const prop of props.values()) if (prop.parts === rig) prop.work.beat?.(kind);
    },

    gainItems: gains.report,

    levelUp(at, text) {
      celebrateLevel(at, text, { ...fx, float: gains.float }, low);
    },

    update(seconds) {
      fx.dt = clamp(seconds - serverSeconds || 0, 0, LONGEST_STEP);
      serverSeconds = seconds;
      fx.clock += fx.dt;
      for (const [key, until] of ripples) if (until <= fx.clock) ripples.delete(key);
      parts.begin();
      workOn(places);
      parts.end();
      gains.update();
      glow.update(fx.clock, fx.dt);
      puffs.update(fx.clock);
    },

    dispose() {
      props.clear();
      for (const part of [puffs, parts, glow, gains]) part.dispose();
      group.removeFromParent();
    },
  };
}
