/** Gives every pet at work something to work at, as long as there is room, and keeps the two together. */

import { Matrix4, type Object3D, Vector3 } from 'three';
import type { PetParts } from '../../../art/pets/types.ts';
import { clamp } from '../../../core/motion.ts';
import { lookup } from '../../../core/outside.ts';
import type { WaterFinder } from '../api.ts';
import { bushWork } from './bush.ts';
import { farmWork } from './farm.ts';
import { fishWork } from './fish.ts';
import { faceWork, firstYaw, goAround, WORK_DISTANCE } from './place.ts';
import type { GatherFx, Prop, PropKind, Work } from './prop.ts';
import { rockWork } from './rock.ts';
import { treeWork } from './tree.ts';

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

export interface Workplaces {
  readonly fx: GatherFx;
  readonly low: boolean;
  readonly eye: Vector3 | undefined;
  /** By the pets' keys. */
  readonly props: Map<string, Prop>;
  findWater: WaterFinder | undefined;
}

interface Gatherer {
  key: string;
  pet: Object3D;
  rig: PetParts;
}

function place({ fx, eye, findWater }: Workplaces, { key, pet, rig }: Gatherer, kind: PropKind): Prop {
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
  return prop;
}

function strayed({ home, offset, pet }: Prop): boolean {
  const { x, z } = pet.position;
  return Math.hypot(x - home.x - (offset?.x ?? 0), z - home.z - (offset?.z ?? 0)) > STRAY;
}

/** The tiles of the shore may arrive after the pet. */
function seesWater({ fx, findWater }: Workplaces, prop: Prop): boolean {
  if (!prop.dry || fx.clock - prop.soughtAt <= 1) return false;
  prop.soughtAt = fx.clock;
  return findWater?.(prop.pet.position.x, prop.pet.position.z) != null;
}

/** Once per pet and frame. Nothing new is placed for a pet that does not stand yet. */
export function work(places: Workplaces, who: Gatherer, activity: string, near: boolean, stands: boolean): void {
  const { key, pet, rig } = who;
  const { fx, props, eye, low } = places;
  const trade = lookup(KINDS, activity, null);
  const kind = near && (!low || key === OWN) ? trade : null;
  let prop = props.get(key);
  if (prop) {
    prop.pet = pet;
    prop.parts = rig;
    if (prop.kind !== kind || strayed(prop) || seesWater(places, prop)) {
      props.delete(key);
      prop = undefined;
    }
  }
  const room = key === OWN || props.size - Number(props.has(OWN)) < MOST;
  if (kind && !prop && stands && room) {
    prop = place(places, who, kind);
    props.set(key, prop);
  }
  // One float is enough: the one in the water.
  if (trade === 'fish') rig.float.visible = !prop;
  if (!prop) return;
  prop.seen = fx.clock;
  goAround(prop, eye, fx.clock);
  faceWork(prop, fx.dt);
}

/** The work goes on, wherever somebody still is at it. */
export function workOn({ fx, props }: Workplaces): void {
  for (const [key, { seen }] of props) if (fx.clock - seen > FORGET) props.delete(key);
  for (const prop of props.values()) prop.work.step();
}
