/**
 * The world answers pets at work: they get a tree, a rock, a patch, a bush or the water's fish beside them, and
 * every blow of theirs shows. What they earn floats up.
 */

import { type Camera, Group, Matrix4, type Object3D, Vector3 } from 'three';
import type { PetParts } from '../../art/pets/types.ts';
import { clamp } from '../../core/motion.ts';
import { lookup } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import { tag } from '../../model/chunk-site.ts';
import { createPuffs } from '../../services/gl/puffs.ts';
import type { GatherLayer, WaterFinder } from './api.ts';
import { createGains } from './gains.ts';
import { burst } from './gather/bursts.ts';
import { bushWork } from './gather/bush.ts';
import { farmWork } from './gather/farm.ts';
import { fishWork } from './gather/fish.ts';
import { createGlow } from './gather/glow.ts';
import { createParts } from './gather/parts.ts';
import { faceWork, firstYaw, goAround, WORK_DISTANCE } from './gather/place.ts';
import type { GatherFx, Prop, PropKind, Work } from './gather/prop.ts';
import { rockWork } from './gather/rock.ts';
import { treeWork } from './gather/tree.ts';
import { celebrateLevel } from './level-up.ts';

const KINDS: Record<string, PropKind> = {
  log: 'tree',
  mine: 'rock',
  fish: 'fish',
  sea_fish: 'fish',
  farm: 'farm',
  gather: 'bush',
  harvest_tree: 'fruit',
};

const WORKS: Record<PropKind, (prop: Prop, fx: GatherFx) => Work> = {
  tree: treeWork,
  rock: rockWork,
  fish: fishWork,
  farm: farmWork,
  bush: bushWork,
  fruit: bushWork,
};

/** Props of other pets at once. The own one always has its own, and on the low tier it alone. */
const MOST = 6;
const OWN = '__me';
/** A pet that is no longer posed loses its prop after this many seconds. */
const FORGET = 1;
/** A pet that has moved this far from its work has left it. */
const STRAY = 0.3;
const RIPPLE_EVERY = 0.8;
/** The longest step of the clock: after a pause the work goes on where it was. */
const LONGEST_STEP = 0.25;

export function createGatherFx(scene: Object3D, quality: Quality, camera: Camera | null = null): GatherLayer {
  const low = quality === 'low';
  const group = tag(new Group(), { noPick: true });
  group.name = 'gatherfx';
  scene.add(group);
  const puffs = createPuffs(group, quality);
  const parts = createParts(group);
  const glow = createGlow(group, camera);
  const props = new Map<string, Prop>();
  const eye = camera?.position;
  /** When a wading pet makes its next ring. */
  const ripples = new Map<string, number>();
  let isFlooded: Parameters<GatherLayer['setFloodFinder']>[0] | undefined;
  let findWater: WaterFinder | undefined;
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
  const gains = createGains(group, fx, eye);

  function place(key: string, kind: PropKind, pet: Object3D, rig: PetParts): Prop {
    const { x, z } = pet.position;
    const water = kind === 'fish' ? findWater?.(x, z) : undefined;
    let yaw = kind === 'fish' ? pet.rotation.y : firstYaw(key, pet, eye);
    if (water) yaw = Math.atan2(water.x - x, water.z - z);
    const distance = WORK_DISTANCE[kind];
    const at = new Vector3(x + Math.sin(yaw) * distance, 0, z + Math.cos(yaw) * distance);
    const prop: Prop = {
      kind,
      pet,
      parts: rig,
      at,
      turn: yaw,
      frame: new Matrix4().makeRotationY(yaw).setPosition(at),
      home: { x, z },
      offset: null,
      walk: null,
      hiddenSince: null,
      yaw,
      facing: yaw,
      reach: water ? clamp(water.d + 0.4, 1.1, 3.5) : 1.1,
      dry: water === null,
      water: water?.y ?? pet.position.y,
      soughtAt: Number.NEGATIVE_INFINITY,
      seen: fx.clock,
      work: { step() {} },
    };
    prop.work = WORKS[kind](prop, fx);
    props.set(key, prop);
    return prop;
  }

  function strayed({ home, offset, pet }: Prop): boolean {
    const { x, z } = pet.position;
    return Math.hypot(x - home.x - (offset?.x ?? 0), z - home.z - (offset?.z ?? 0)) > STRAY;
  }

  /** The tiles of the shore may arrive after the pet. */
  function seesWater(prop: Prop): boolean {
    if (!prop.dry || fx.clock - prop.soughtAt <= 1) return false;
    prop.soughtAt = fx.clock;
    return findWater?.(prop.pet.position.x, prop.pet.position.z) != null;
  }

  return {
    offsetOf: (key) => props.get(key)?.offset ?? null,

    setFloodFinder(find) {
      isFlooded = find;
    },

    setWaterFinder(find) {
      findWater = find;
    },

    pose(key, pet, rig, activity, near, stands = true) {
      const trade = lookup(KINDS, activity, null);
      const kind = near && (!low || key === OWN) ? trade : null;
      let prop = props.get(key);
      if (prop) {
        prop.pet = pet;
        prop.parts = rig;
        if (prop.kind !== kind || strayed(prop) || seesWater(prop)) {
          props.delete(key);
          prop = undefined;
        }
      }
      const room = key === OWN || props.size - Number(props.has(OWN)) < MOST;
      if (kind && !prop && stands && room) prop = place(key, kind, pet, rig);
      // One float is enough: the one in the water.
      if (trade === 'fish') rig.float.visible = !prop;
      if (!prop) return;
      prop.seen = fx.clock;
      goAround(prop, eye, fx.clock);
      faceWork(prop, fx.dt);
    },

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
      for (const [key, { seen }] of props) if (fx.clock - seen > FORGET) props.delete(key);
      parts.begin();
      for (const prop of props.values()) prop.work.step();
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
