/** Places a pet where its record has it, and lets it do there what it does. */

import { Vector3 } from 'three';
import { approach, clamp, damp, type Spot, turnTowards } from '../../../core/motion.ts';
import { record } from '../../../core/outside.ts';
import type { GuardInfo, Moment, Shore } from '../../../layers/pets/api.ts';
import { setHeadroom } from '../../../layers/pets/headroom.ts';
import { freePicture } from '../../../layers/pets/reactions/keep-inside.ts';
import type { PetTask } from '../../../model/types.ts';
import type { OwnerRecord, RaidEvent } from '../../../records.ts';
import { probe } from '../../../services/probe.ts';
import { type CityContext, isSeen } from '../context.ts';
import { inFloodedField } from '../lookups.ts';
import { groundHeight } from '../settings.ts';
import type { CityPet } from './pet.ts';
import { tagScale, tagTop } from './tags.ts';

/** Distances from the camera up to which pets show what they work at, what they wear, and light through their wings. */
const NEAR = 30;
const DRESSED = 48;
const GLASSY = 12;
/** From here on a pet is a few pixels tall; the high tier draws more of them. */
const SMALL = { low: 18, medium: 22, high: 40 };
/** How high the top of a pet's head is. */
export const HEAD = 1.55;
/** From each of these distances on a pet's pose holds 1/60 s longer; that of one who walks or works, from the next one on. */
const PACES = [10, 20, 30, 45] as const;
/** No pose shows for longer, in seconds. */
const STALE = 0.1;
const ASHORE = new Vector3();

/** What layers are told of each pet in turn: none keeps them. */
const moment: Moment = { seconds: 0, serverMs: 0, near: false };
const info: GuardInfo = { guarding: null, helping: null, raid: null, toward: null };
const shore: Shore = { x: 0, z: 0, height: 0, yaw: 0, boat: null, tileAt: () => ' ' };

/** Moves a pet and all that goes with it from its place at the shore to its boat, or back. */
export function carry({ group, carried }: CityPet, offset: Readonly<Vector3> | null): void {
  group.position.sub(carried).add(carried.copy(offset ?? ASHORE));
}

/** Brings a pet to where its record has it, but for its place in a crowd, and for how far it steps aside on its way. */
export function place(ctx: CityContext, pet: CityPet, spot: Spot, aside: Spot, dt: number): void {
  const { layers } = ctx;
  const { group, entry } = pet;
  carry(pet, null);
  const prop = layers.gather.offsetOf(pet.key);
  const x = entry.x + 0.5 + spot.x + aside.x + (prop?.x ?? 0);
  const z = entry.y + 0.5 + spot.z + aside.z + (prop?.z ?? 0);
  const gx = x - group.position.x;
  const gz = z - group.position.z;
  if (Math.abs(gx) + Math.abs(gz) > 0.01) pet.yaw = Math.atan2(gx, gz);
  // Nobody sees how one comes to its place beside the picture.
  const eased = pet.placed && !pet.away;
  const yaw = eased ? turnTowards(group.rotation.y, pet.yaw, approach(10, dt)) : pet.yaw;
  if (yaw !== group.rotation.y) group.rotation.y = yaw;
  const gap = Math.hypot(gx, gz);
  const jump = !pet.placed || gap > 4;
  const share = jump || !eased ? 1 : damp(14, dt);
  group.position.x += gx * share;
  group.position.z += gz * share;
  const tileX = Math.floor(group.position.x);
  const tileZ = Math.floor(group.position.z);
  const ground = groundHeight(ctx.tileAt(tileX, tileZ)) - layers.env.dug(ctx.data.city, tileX, tileZ);
  pet.ground += (ground - pet.ground) * share;
  group.position.y = pet.ground + (pet.ride?.seatY ?? 0);
  pet.placed = true;
  pet.x = entry.x;
  pet.y = entry.y;

  const speed = jump || dt === 0 ? 0 : (gap * share) / dt;
  pet.speed += (speed - pet.speed) * approach(6, dt);
  const hurries = entry.moving || pet.speed > 0.25;
  pet.clock += dt * (hurries ? clamp(pet.speed / 1.2, 0.6, 1.8) : 1);
  const steps = entry.moving || pet.speed > 0.15 || gap * (1 - share) > 0.012;
  pet.walking = !pet.ride && steps ? 1 : 0;
  if (pet.ride) {
    pet.ride.distance += pet.speed * dt;
    pet.ride.moving += ((entry.moving ? 1 : 0) - pet.ride.moving) * approach(4, dt);
    pet.ride.setGait(pet.ride.distance, pet.ride.moving, 0.3);
  }
  if (probe.on) {
    const { x: px, z: pz } = group.position;
    probe.track('pet', pet.key, { x: px, z: pz }, pet.walking > 0 || pet.ride !== null, performance.now(), ctx.camera);
  }
}

function inPaddy(ctx: CityContext, pet: CityPet): boolean {
  const { x, z } = pet.group.position;
  const { fields } = ctx.data.city;
  const key = (fields.length * 10_000 + Math.floor(z)) * 10_000 + Math.floor(x);
  if (key !== pet.paddyKey) {
    pet.paddyKey = key;
    pet.paddy = inFloodedField(fields, x, z);
  }
  return pet.paddy;
}

/** Dresses and poses a pet in the frame at `now`. The order of these calls is that in which poses lie over each other. */
export function live(ctx: CityContext, pet: CityPet, now: number): void {
  const { layers } = ctx;
  const { entry, parts, key, group } = pet;
  const { record: source, inTemple, moving, mine } = entry;
  const { petKit, raid, gather, reactor, treasure, sea } = layers;
  const activity = moving ? '' : entry.activity;
  const distance = group.position.distanceTo(ctx.camera.position);
  const near = distance < NEAR;
  const top = tagTop(pet.tags, ctx.camera);
  const due = isDue(ctx, pet, distance, now);
  parts.hold(!due);
  setHeadroom(group, top);
  raid.setPet(key, parts.head, inTemple ? null : source.pvp, mine, group.position.y + top);
  if (due) {
    petKit.dress(parts, activity, inTemple);
    petKit.setLoadout(parts, inTemple ? null : source.loadout);
    petKit.animate(parts, pet.clock, Math.min(STALE, pet.unposed), pet.walking);
    pet.unposed = 0;
  }
  gather.pose(key, group, parts, pet.ride || sea.offsetOf(key) ? '' : activity, near, pet.walking === 0);
  if (near && !pet.ride && inPaddy(ctx, pet)) gather.wade(key, group.position);
  if (!due) return;
  if (mine) {
    reactor.follow(ctx.scene, group.position, Math.max(HEAD, top), 1.2 * tagScale(distance));
    reactor.apply(parts.root, parts);
    reactor.keepInside(ctx.camera, freePicture(ctx.size, ctx.panels.insets));
  }
  parts.details.visible = mine || (distance < GLASSY && !ctx.low);
  parts.simplify(!mine && distance > SMALL[ctx.quality]);
  parts.clothes.visible = distance < DRESSED || mine;
  if (moving || pet.ride || inTemple) {
    layers.guard.forget(key, parts);
    treasure.forget(key, parts);
    sea.forget(key, parts);
    return;
  }
  const task = source.task as PetTask | null;
  moment.seconds = ctx.now / 1000;
  moment.serverMs = ctx.now;
  moment.near = near;
  layers.guard.pose(parts, key, guardInfo(ctx, pet), moment, group.rotation.y);
  treasure.pose(parts, key, task, moment, mine && ctx.data.treasureNear);
  if (!task) {
    sea.forget(key, parts);
    return;
  }
  shore.x = group.position.x - pet.carried.x;
  shore.z = group.position.z - pet.carried.z;
  shore.height = pet.ground;
  shore.yaw = group.rotation.y;
  shore.boat = source.boat;
  shore.tileAt = ctx.tileAt;
  moment.seconds = pet.clock;
  sea.pose(parts, key, task, moment, shore);
}

/** What guards a field, and where the raider stands. */
function guardInfo(ctx: CityContext, { entry, group }: CityPet): GuardInfo {
  const { pets, data } = ctx;
  const { guarding, helpingGuard, raidEvent: raid } = entry.record;
  info.guarding = guarding;
  info.helping = helpingGuard;
  // It shows once: a raid waits for somebody who sees it.
  info.raid = raid && isSeen(ctx) ? raid : null;
  info.toward = null;
  if (!raid) return info;
  const by = record<OwnerRecord>(record<RaidEvent>(raid).by).key;
  const raider = by ? pets.get(by === data.me?.pet?.key ? '__me' : String(by))?.group.position : undefined;
  if (raider) info.toward = Math.atan2(raider.x - group.position.x, raider.z - group.position.z);
  return info;
}

/** Whether a pet takes a new pose in this frame: from afar nobody sees that it is not every one. */
function isDue(ctx: CityContext, pet: CityPet, distance: number, now: number): boolean {
  const { key, mine, away, unposed, turn, walking, entry } = pet;
  // A boat carries its pet along with each pose.
  if (mine || key === ctx.cam.focus || away || unposed >= STALE || ctx.layers.sea.offsetOf(key)) return true;
  let every = walking > 0 || entry.activity ? 0 : 1;
  for (const from of PACES) if (distance > from) every++;
  // They take turns, and slow phones leave out none.
  return every < 2 || beat(now, every, turn) > beat(now - 1000 * unposed, every, turn);
}

const beat = (ms: number, every: number, turn: number) => Math.floor((60 * ms) / 1000 / every + 0.618 * turn);
