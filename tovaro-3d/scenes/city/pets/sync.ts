/** Once per frame the records become drawn pets: placed, turned, dressed, posed. */

import { Fog, Frustum, Matrix4, Sphere, Vector3 } from 'three';
import { approach, clamp, damp, turnTowards } from '../../../core/motion.ts';
import { record } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { setHeadroom } from '../../../layers/pets/headroom.ts';
import { freePicture } from '../../../layers/pets/reactions/keep-inside.ts';
import type { PetTask } from '../../../model/types.ts';
import { probe } from '../../../services/probe.ts';
import type { CityContext } from '../context.ts';
import { inFloodedField } from '../lookups.ts';
import { groundHeight } from '../settings.ts';
import { createCrowds } from './crowd.ts';
import { entryOf, listPets } from './entries.ts';
import { createPassing } from './passing.ts';
import { type CityPet, type PetEntry, sleeps } from './pet.ts';
import { createSpawner } from './spawn.ts';
import { createTags, tagScale, tagTop } from './tags.ts';

/** Distances from the camera up to which pets show what they work at, what they wear, and light through their wings. */
const NEAR = 30;
const DRESSED = 48;
const GLASSY = 12;
/** From here on a pet is a few pixels tall; the high tier draws more of them. */
const SMALL = { low: 18, medium: 22, high: 40 };
const HEAD = 1.55;
/** From each of these distances on a pet's pose holds 1/60 s longer; that of one who walks or works, from the next one on. */
const PACES = [10, 20, 30, 45] as const;
/** No pose shows for longer, in seconds. */
const STALE = 0.1;
const ASHORE = new Vector3();
/** After so many milliseconds without a frame, everybody may be elsewhere. */
const PAUSE_MS = 200;
/** Whom its record puts so many tiles farther is looked after at once: it may stand in the picture now. */
const LEAP = 1;
/** How far a boat reaches, in tiles. */
const BOAT = 4;

interface CityPets {
  update(): void;
  /** Which of them are drawn, once the camera stands where the picture is taken from. */
  showHide(): void;
  /** Their names and plates, once they stand where the picture has them. */
  drawTags(dt: number): void;
  dispose(): void;
}

export function createPets(ctx: CityContext): CityPets {
  const { layers, pets } = ctx;
  const crowds = createCrowds(ctx);
  const passing = createPassing(ctx);
  const tags = createTags(ctx);
  const spawner = createSpawner(ctx);
  let last = 0;
  /** Counts the passes over the records. */
  let pass = 0;
  const view = new Frustum();
  const projected = new Matrix4();
  const around = new Sphere();

  /** Moves a pet and all that goes with it from its place at the shore to its boat, or back. */
  function carry({ group, carried }: CityPet, offset: Readonly<Vector3> | null): void {
    group.position.sub(carried).add(carried.copy(offset ?? ASHORE));
  }

  function place(pet: CityPet, dt: number): void {
    const { group, entry } = pet;
    const { x: dx, z: dz } = crowds.spotOf(pet.key);
    const aside = passing.asideOf(pet.key);
    carry(pet, null);
    const prop = layers.gather.offsetOf(pet.key);
    const x = entry.x + 0.5 + dx + aside.x + (prop?.x ?? 0);
    const z = entry.y + 0.5 + dz + aside.z + (prop?.z ?? 0);
    const [gx, gz] = [x - group.position.x, z - group.position.z];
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
    set(pet, { placed: true, x: entry.x, y: entry.y });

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
    const key = (fields.length * 10_000 + Math.floor(z)) * 10_000 + Math.floor(x);
    if (key !== pet.paddyKey) {
      pet.paddyKey = key;
      pet.paddy = inFloodedField(fields, x, z);
    }
    return pet.paddy;
  }

  /** The order of these calls is the order in which poses lie over each other. */
  function live(pet: CityPet): void {
    const { entry, parts, key, group } = pet;
    const { record: source, inTemple, moving, mine } = entry;
    const { petKit, raid, gather, reactor, treasure, sea } = layers;
    const seconds = ctx.now / 1000;
    const activity = moving ? '' : entry.activity;
    const distance = group.position.distanceTo(ctx.camera.position);
    const near = distance < NEAR;
    const top = tagTop(pet.tags, ctx.camera);
    const due = isDue(pet, distance);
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
    if (near && !pet.ride && inPaddy(pet)) gather.wade(key, group.position);
    if (!due) return;
    if (mine) {
      reactor.follow(ctx.scene, group.position, Math.max(HEAD, top), 1.2 * tagScale(distance));
      reactor.apply(parts.root, parts);
      reactor.keepInside(ctx.camera, freePicture(ctx.size, ctx.insets));
    }
    parts.details.visible = mine || (distance < GLASSY && !ctx.low);
    parts.simplify(!mine && distance > SMALL[ctx.quality]);
    parts.clothes.visible = distance < DRESSED || mine;
    if (moving || pet.ride || inTemple) {
      for (const kit of [layers.guard, treasure, sea]) kit.forget(key, parts);
      return;
    }
    const task = source.task as PetTask | null;
    const moment = { seconds, serverMs: ctx.now, near };
    layers.guard.pose(parts, key, guardInfo(pet), moment, group.rotation.y);
    treasure.pose(parts, key, task, moment, mine && ctx.data.treasureNear);
    const [x, z] = [group.position.x - pet.carried.x, group.position.z - pet.carried.z];
    const shore = { x, z, height: pet.ground, yaw: group.rotation.y, boat: source.boat, tileAt: ctx.tileAt };
    sea.pose(parts, key, task, { ...moment, seconds: pet.clock }, shore);
  }

  /** What guards a field, and where the raider stands. */
  function guardInfo({ entry, group }: CityPet) {
    const { guarding, helpingGuard: helping, raidEvent: raid } = entry.record;
    const by = record(record(raid).by).key;
    const raider = by ? pets.get(by === ctx.data.me?.pet?.key ? '__me' : String(by))?.group.position : undefined;
    const toward = raider ? Math.atan2(raider.x - group.position.x, raider.z - group.position.z) : null;
    return { guarding, helping, raid, toward };
  }

  /** Whether a pet takes a new pose in this frame: from afar nobody sees that it is not every one. */
  function isDue({ key, mine, away, unposed, turn, walking, entry }: CityPet, distance: number): boolean {
    // A boat carries its pet along with each pose.
    if (mine || key === ctx.cam.focus || away || unposed >= STALE || layers.sea.offsetOf(key)) return true;
    let every = walking > 0 || entry.activity ? 0 : 1;
    for (const from of PACES) if (distance > from) every++;
    // They take turns, and slow phones leave out none.
    const beat = (ms: number) => Math.floor((60 * ms) / 1000 / every + 0.618 * turn);
    return every < 2 || beat(last) > beat(last - 1000 * unposed);
  }

  function tend(pet: CityPet): void {
    place(pet, pet.unseen);
    pet.unseen = 0;
    carry(pet, layers.sea.offsetOf(pet.key));
    tags.write(pet, pet.entry);
    live(pet);
    carry(pet, layers.sea.offsetOf(pet.key));
  }

  function one(entry: PetEntry, dt: number): void {
    const isNew = !pets.has(entry.key);
    const pet = spawner.obtain(entry);
    if (!pet) return;
    if (isNew) {
      wake(pet);
      return;
    }
    pet.entry = entry;
    pet.unseen += dt;
    pet.unposed += dt;
    const leaps = Math.abs(entry.x - pet.x) + Math.abs(entry.y - pet.y) > LEAP;
    if (leaps || !sleeps(pet, ctx.tick)) tend(pet);
  }

  /** Those that are drawn already, then the neighbours of what the camera looks at, then the other end of the town. */
  function* inTurn(entries: readonly PetEntry[]): Generator<PetEntry> {
    const waiting: PetEntry[] = [];
    for (const entry of entries) {
      if (crowds.isLeftOut(entry)) continue;
      if (entry.mine || pets.has(entry.key)) yield entry;
      else waiting.push(entry);
    }
    if (waiting.length === 0 || !ctx.heavy.free) return;
    const { x, z } = ctx.target;
    const byDistance = waiting.map((entry) => ({ entry, away: Math.hypot(entry.x - x, entry.y - z) }));
    for (const { entry } of byDistance.sort((a, b) => a.away - b.away)) yield entry;
  }

  function update(): void {
    const now = performance.now();
    const dt = last ? Math.min(0.1, (now - last) / 1000) : 0;
    const entries = listPets(ctx, now - last > PAUSE_MS);
    last = now;
    crowds.update(entries, dt);
    passing.update(dt);
    pass++;
    spawner.open();
    let entry: PetEntry;
    const next = () => one(entry, dt);
    for (entry of inTurn(entries)) {
      ctx.guard.run('pet', next, entry.record);
      const pet = pets.get(entry.key);
      if (pet) pet.pass = pass;
    }
    for (const pet of pets.values()) {
      if (pet.pass === pass) continue;
      spawner.release(pet);
      // Nobody is left to whom its thoughts would belong.
      if (pet.mine) layers.reactor.react('none');
    }
  }

  /** Whether anything of a pet may be in the picture: what it has with it, what floats over it, its shadow. */
  function isInView({ group, ground, carried, ride, casting }: CityPet, distance: number): boolean {
    const { x, z } = group.position;
    const high = 0.1 * distance;
    around.center.set(x, ground + 1 + high, z);
    around.radius = 2 + high + (ride?.ahead ?? 0) + (carried.lengthSq() > 0 ? BOAT : 0);
    if (view.intersectsSphere(around)) return true;
    if (!casting) return false;
    const { position, target } = layers.sky.sun;
    const half = (HEAD + (ride?.seatY ?? 0)) / 2 / Math.max(1, position.y - target.position.y);
    const [dx, dz] = [(target.position.x - position.x) * half, (target.position.z - position.z) * half];
    around.center.set(x + dx, ground, z + dz);
    around.radius = 2 + (ride?.ahead ?? 0) + Math.hypot(dx, dz);
    return view.intersectsSphere(around);
  }

  /** One that comes into the picture is looked after at once: its first moment there is a true one. */
  function wake(pet: CityPet): void {
    const entry = entryOf(ctx, pet.entry.record, pet.mine);
    if (!entry) return;
    pet.entry = entry;
    tend(pet);
  }

  function showHide(): void {
    const { camera, cam } = ctx;
    const { fog } = ctx.scene;
    view.setFromProjectionMatrix(projected.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
    const horizon = ctx.quality !== 'high' && fog instanceof Fog ? fog.far + 1 : Number.POSITIVE_INFINITY;
    const shown = !ctx.hidden.has('pets') && ctx.cam.dist < 150;
    ctx.petPlaces.length = 0;
    for (const pet of pets.values()) {
      const d = pet.group.position.distanceTo(camera.position);
      const subject = pet.mine || pet.key === cam.focus;
      pet.shown = shown && (subject || d >= 2.4) && (pet.mine || d < horizon);
      if (pet.shown) ctx.petPlaces.push(pet.group.position);
      const away = !subject && !(pet.shown && isInView(pet, d));
      if (pet.away && !away) ctx.guard.run('pet', () => wake(pet), pet.entry.record);
      pet.away = away;
      pet.group.visible = pet.shown && !away;
    }
  }

  return {
    update,
    showHide,
    drawTags: tags.draw,
    dispose() {
      for (const pet of [...pets.values()]) spawner.release(pet);
      tags.dispose();
    },
  };
}
