/** Once per frame the records become drawn pets: placed, turned, dressed, posed. */

import { Fog, Vector3 } from 'three';
import { approach, clamp, damp, turnTowards } from '../../../core/motion.ts';
import { record } from '../../../core/outside.ts';
import { setHeadroom } from '../../../layers/pets/headroom.ts';
import { freePicture } from '../../../layers/pets/reactions/keep-inside.ts';
import type { PetTask } from '../../../model/types.ts';
import { probe } from '../../../services/probe.ts';
import type { CityContext } from '../context.ts';
import { inFloodedField } from '../lookups.ts';
import { groundHeight } from '../settings.ts';
import { createCrowds } from './crowd.ts';
import { listPets } from './entries.ts';
import type { CityPet, PetEntry } from './pet.ts';
import { createSpawner } from './spawn.ts';
import { createTags, tagScale, tagTop } from './tags.ts';

/** Distances from the camera up to which pets show what they work at, what they wear, and light through their wings. */
const NEAR = 30;
const DRESSED = 48;
const GLASSY = 12;
/** From here on a pet is a few pixels tall; the high tier draws more of them. */
const SMALL = { low: 18, medium: 22, high: 40 };
const HEAD = 1.55;
const ASHORE = new Vector3();

interface CityPets {
  update(): void;
  /** Which of them are drawn, once the camera's distance is known. */
  showHide(): void;
  dispose(): void;
}

export function createPets(ctx: CityContext): CityPets {
  const { layers, pets } = ctx;
  const crowds = createCrowds(ctx);
  const tags = createTags(ctx);
  const spawner = createSpawner(ctx, tags);
  let last = 0;

  /** Moves a pet and all that goes with it from its place at the shore to its boat, or back. */
  function carry({ group, carried }: CityPet, offset: Readonly<Vector3> | null): void {
    group.position.sub(carried).add(carried.copy(offset ?? ASHORE));
  }

  function place(pet: CityPet, dx: number, dz: number, dt: number): void {
    const { group, entry } = pet;
    carry(pet, null);
    const prop = layers.gather.offsetOf(pet.key);
    const x = entry.x + 0.5 + dx + (prop?.x ?? 0);
    const z = entry.y + 0.5 + dz + (prop?.z ?? 0);
    const [gx, gz] = [x - group.position.x, z - group.position.z];
    if (Math.abs(gx) + Math.abs(gz) > 0.01) pet.yaw = Math.atan2(gx, gz);
    group.rotation.y = pet.placed ? turnTowards(group.rotation.y, pet.yaw, approach(10, dt)) : pet.yaw;
    const gap = Math.hypot(gx, gz);
    const jump = !pet.placed || gap > 4;
    const share = jump ? 1 : damp(14, dt);
    group.position.x += gx * share;
    group.position.z += gz * share;
    const tile = [Math.floor(group.position.x), Math.floor(group.position.z)] as const;
    const ground = groundHeight(ctx.tileAt(...tile)) - layers.env.dug(ctx.data.city, ...tile);
    pet.ground += (ground - pet.ground) * share;
    group.position.y = pet.ground + (pet.ride?.seatY ?? 0);
    pet.placed = true;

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
      probe.track(
        'pet',
        pet.key,
        { x: px, z: pz },
        pet.walking > 0 || pet.ride !== null,
        performance.now(),
        ctx.camera,
      );
    }
  }

  function inPaddy(pet: CityPet): boolean {
    const { x, z } = pet.group.position;
    const { fields } = ctx.data.city;
    const key = `${Math.floor(x)},${Math.floor(z)},${fields.length}`;
    if (key !== pet.paddyKey) {
      pet.paddyKey = key;
      pet.paddy = inFloodedField(fields, x, z);
    }
    return pet.paddy;
  }

  /** The order of these calls is the order in which poses lie over each other. */
  function live(pet: CityPet, dt: number): void {
    const { entry, parts, key, group } = pet;
    const { record: source, inTemple, moving, mine } = entry;
    const { petKit, raid, gather, reactor, treasure, sea } = layers;
    const seconds = ctx.now / 1000;
    const activity = moving ? '' : entry.activity;
    const distance = group.position.distanceTo(ctx.camera.position);
    const near = distance < NEAR;
    const top = tagTop(pet.tags, ctx.camera);
    setHeadroom(group, top);
    petKit.dress(parts, activity, inTemple);
    petKit.setLoadout(parts, inTemple ? null : source.loadout);
    raid.setPet(key, parts.head, inTemple ? null : source.pvp, mine, group.position.y + top);
    petKit.animate(parts, pet.clock, dt, pet.walking);
    gather.pose(key, group, parts, pet.ride || sea.offsetOf(key) ? '' : activity, near, pet.walking === 0);
    if (near && !pet.ride && inPaddy(pet)) gather.wade(key, group.position);
    if (mine) {
      reactor.follow(ctx.scene, group.position, Math.max(HEAD, top), 1.2 * tagScale(distance));
      reactor.apply(parts.root, parts);
      reactor.keepInside(ctx.camera, freePicture(ctx.el, ctx.insets));
    }
    parts.details.visible = mine || (distance < GLASSY && !ctx.low);
    parts.simplify(!mine && distance > SMALL[ctx.quality]);
    parts.clothes.visible = distance < DRESSED || mine;
    if (moving || pet.ride || inTemple) {
      for (const kit of [layers.guard, treasure, sea]) kit.forget(key, parts);
      return;
    }
    const task = source.task as PetTask | null;
    layers.guard.pose(parts, key, guardInfo(pet), { seconds, serverMs: ctx.now, near }, group.rotation.y);
    treasure.pose(parts, key, task, { seconds, serverMs: ctx.now, near }, mine && ctx.data.treasureNear);
    const [x, z] = [group.position.x - pet.carried.x, group.position.z - pet.carried.z];
    const shore = { x, z, height: pet.ground, yaw: group.rotation.y, boat: source.boat, tileAt: ctx.tileAt };
    sea.pose(parts, key, task, { seconds: pet.clock, serverMs: ctx.now, near }, shore);
  }

  /** What guards a field, and where the raider stands. */
  function guardInfo({ entry, group }: CityPet) {
    const { guarding, helpingGuard: helping, raidEvent: raid } = entry.record;
    const by = record(record(raid).by).key;
    const raider = by ? pets.get(by === ctx.data.me?.pet?.key ? '__me' : String(by))?.group.position : undefined;
    const toward = raider ? Math.atan2(raider.x - group.position.x, raider.z - group.position.z) : null;
    return { guarding, helping, raid, toward };
  }

  function one(entry: PetEntry, spot: { x: number; z: number } | undefined, dt: number): void {
    const pet = spawner.obtain(entry);
    if (!pet) return;
    pet.entry = entry;
    place(pet, spot?.x ?? 0, spot?.z ?? 0, dt);
    carry(pet, layers.sea.offsetOf(pet.key));
    tags.update(pet, entry);
    live(pet, dt);
    carry(pet, layers.sea.offsetOf(pet.key));
  }

  function update(): void {
    const now = performance.now();
    const dt = last ? Math.min(0.1, (now - last) / 1000) : 0;
    last = now;
    const entries = listPets(ctx);
    const spots = crowds(entries, dt);
    const seen = new Set<string>();
    spawner.open();
    for (const entry of entries) {
      seen.add(entry.key);
      ctx.guard.run('pet', () => one(entry, spots.get(entry.key), dt), entry.record);
    }
    tags.declutter(dt);
    for (const pet of [...pets.values()]) {
      if (seen.has(pet.key)) continue;
      spawner.release(pet);
      // Nobody is left to whom its thoughts would belong.
      if (pet.mine) layers.reactor.react('none');
    }
  }

  function showHide(): void {
    const { fog } = ctx.scene;
    const horizon = ctx.quality !== 'high' && fog instanceof Fog ? fog.far + 1 : Number.POSITIVE_INFINITY;
    const shown = !ctx.hidden.has('pets') && ctx.cam.dist < 150;
    const named = !ctx.hidden.has('labels') && ctx.cam.dist > 3.2;
    for (const pet of pets.values()) {
      const d = pet.group.position.distanceTo(ctx.camera.position);
      const inTheWay = !pet.mine && pet.key !== ctx.cam.focus && d < 2.4;
      pet.group.visible = shown && !inTheWay && (pet.mine || d < horizon);
      if (!named) pet.tags.name.sprite.visible = false;
    }
  }

  return {
    update,
    showHide,
    dispose() {
      for (const pet of [...pets.values()]) spawner.release(pet);
      tags.dispose();
    },
  };
}
