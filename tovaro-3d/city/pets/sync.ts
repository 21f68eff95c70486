/** Once per frame the records become drawn pets: placed, turned, dressed, posed; built and freed within budget. */

import { DoubleSide, Fog, Group, Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import { disposeTree, shared } from '../../core/dispose.ts';
import { approach, clamp, damp, turnTowards } from '../../core/motion.ts';
import { record } from '../../core/outside.ts';
import { sharedShape } from '../../core/shapes.ts';
import type { PetTask } from '../../model/types.ts';
import { type RideId, rideGaitMesh } from '../../pets/rides/rides.ts';
import { probe } from '../../probe.ts';
import type { CityContext } from '../context.ts';
import { createCrowds } from './crowd.ts';
import { listPets } from './entries.ts';
import type { CityPet, PetEntry } from './pet.ts';
import { createTags, nameTag } from './tags.ts';

const NEAR = 30;
const BUILD_MS = 6;
const BAKE_MS = 4;
const HEAD = 2.3;

const ringMaterial = shared(new MeshBasicMaterial({ color: 0xffe27a, side: DoubleSide }));
/**
 * A ring is made standing upright in the xy plane; the quarter turn lays it flat with its front
 * upwards.
 */
const ringShape = () => sharedShape('own pet ring', () => new RingGeometry(0.5, 0.62, 24).rotateX(-Math.PI / 2));

/**
 * Whatever `build` turns into meshes has to be in this string, since `obtain` replaces a pet only
 * when it changes. The name is not in it: a renamed pet keeps its meshes. A missing look and a
 * null one count as the same.
 */
function identityOf(entry: PetEntry): string {
  return [entry.petKey, entry.ride, entry.color, JSON.stringify(entry.record.look ?? null)].join('|');
}

export interface CityPets {
  update(): void;
  /** Which of them are drawn, once the camera's distance is known. */
  showHide(): void;
  dispose(): void;
}

export function createPets(ctx: CityContext): CityPets {
  const { layers, pets } = ctx;
  const crowds = createCrowds(ctx);
  const tags = createTags(ctx);
  let last = 0;

  // The layers are told while the parts still exist, and the tree is disposed after that. Since
  // this also removes the pet from the table, the next `obtain` for its key starts from nothing.
  function release(pet: CityPet): void {
    layers.raid.dropPet(pet.key);
    for (const kit of [layers.guard, layers.treasure, layers.sea]) kit.forget(pet.key, pet.parts);
    tags.release(pet.tags);
    disposeTree(pet.group);
    pets.delete(pet.key);
  }

  function build(entry: PetEntry, identity: string): CityPet {
    const { mine, record: source } = entry;
    // Other pets are built hidden and marked fresh, and `obtain` shows them when it next meets
    // them, so building and first drawing fall into different frames. The player's own pet is seen
    // at once.
    const staged = !mine && !(globalThis as { __quilNoSpawnSplit?: unknown }).__quilNoSpawnSplit;
    const parts = layers.petKit.buildLook(source.look, entry.color, mine ? 'high' : undefined);
    const group = new Group();
    const tag = nameTag(entry.name, mine);
    group.add(parts.root, tag.name.sprite);
    if (mine) {
      const ring = new Mesh(ringShape(), ringMaterial);
      ring.position.y = 0.03;
      group.add(ring);
    }
    const ride = entry.ride ? rideGaitMesh(entry.ride as RideId, ctx.quality, ctx.rideTime) : null;
    if (ride) group.add(ride.g);
    // Only the figure is hidden; the name and a ride hang on the group itself and are not.
    parts.root.visible = !staged;
    ctx.scene.add(group);
    const pet: CityPet = {
      key: entry.key,
      mine,
      group,
      parts,
      tags: tag,
      entry,
      identity,
      fresh: staged,
      ride: ride && { seatY: ride.seatY, setGait: ride.setGait, distance: 0, moving: 0 },
      placed: false,
      yaw: 0,
      speed: 0,
      clock: ctx.now / 1000,
      walking: 0,
      paddyKey: '',
      paddy: false,
      casting: false,
    };
    pets.set(entry.key, pet);
    return pet;
  }

  /** Other pets come one heavy step a frame: a slice of the bake, the build, the first draw. */
  function obtain(entry: PetEntry, started: number, built: { count: number; baked: boolean }): CityPet | null {
    const identity = identityOf(entry);
    let pet = pets.get(entry.key) ?? null;
    // A changed look frees the old pet before there is a new one. The player's own is rebuilt in
    // this same call, while another may stay away for some frames until its turn comes.
    if (pet && pet.identity !== identity) {
      release(pet);
      pet = null;
    }
    if (pet) {
      if (pet.fresh) {
        pet.parts.root.visible = true;
        pet.fresh = false;
        // The first draw of a figure counts as this frame's heavy step too, though nothing was
        // built.
        ctx.heavy.claim();
      }
      return pet;
    }
    if (entry.mine) return build(entry, identity);
    // The elapsed time matters only from the second build on, so a frame in which other work has
    // already used up the 6 ms can still bring one pet.
    if (!ctx.heavy.free || (built.count > 0 && performance.now() - started > BUILD_MS)) return null;
    // Only the first look asked for in a frame gets time for baking; later ones get 0.
    const budget = built.baked ? 0 : BAKE_MS;
    built.baked = true;
    const ready = layers.petKit.lookReady(entry.record.look, entry.color, undefined, budget);
    ctx.heavy.claim();
    // With null the caller skips this pet for the frame and asks again in the next, which goes on
    // until the look is ready.
    if (!ready) return null;
    built.count++;
    return build(entry, identity);
  }

  function place(pet: CityPet, dx: number, dz: number, dt: number): void {
    const { group, entry } = pet;
    const prop = layers.gather.offsetOf(pet.key);
    // The half moves from the tile's corner to its middle; `dx` is the crowd's offset, and the
    // gathering layer may add its own.
    const x = entry.x + 0.5 + dx + (prop?.x ?? 0);
    const z = entry.y + 0.5 + dz + (prop?.z ?? 0);
    const [gx, gz] = [x - group.position.x, z - group.position.z];
    // A yaw of 0 faces along +z, so a step along +x gives a quarter turn. When the pet is nearly
    // at its goal the direction would be noise, and the old yaw stays.
    if (Math.abs(gx) + Math.abs(gz) > 0.01) pet.yaw = Math.atan2(gx, gz);
    group.rotation.y = pet.placed ? turnTowards(group.rotation.y, pet.yaw, approach(10, dt)) : pet.yaw;
    const gap = Math.hypot(gx, gz);
    // A pet that is new or more than 4 tiles from its goal is set there directly instead of
    // gliding across the map.
    const jump = !pet.placed || gap > 4;
    const share = jump ? 1 : damp(14, dt);
    group.position.set(group.position.x + gx * share, pet.ride ? pet.ride.seatY : 0, group.position.z + gz * share);
    pet.placed = true;

    // A jump counts as standing still, or one frame would yield an enormous speed. The test for a
    // `dt` of 0 keeps the first frame from dividing by zero.
    const speed = jump || dt === 0 ? 0 : (gap * share) / dt;
    pet.speed += (speed - pet.speed) * approach(6, dt);
    const hurries = entry.moving || pet.speed > 0.25;
    // The animation clock follows the smoothed speed: 1.2 tiles a second run it at normal pace,
    // 0.3 would give 0.25 but is held at 0.6, and 3 would give 2.5 but is held at 1.8. A resting
    // pet's clock runs in real time.
    pet.clock += dt * (hurries ? clamp(pet.speed / 1.2, 0.6, 1.8) : 1);
    // The last test is the way still left after this frame's glide, so the legs go on until the
    // pet has all but arrived.
    const steps = entry.moving || pet.speed > 0.15 || gap * (1 - share) > 0.012;
    pet.walking = !pet.ride && steps ? 1 : 0;
    if (pet.ride) {
      // The gait is driven by distance covered, not by time, so the ride's legs slow down and stop
      // together with it.
      pet.ride.distance += pet.speed * dt;
      pet.ride.moving += ((entry.moving ? 1 : 0) - pet.ride.moving) * approach(4, dt);
      pet.ride.setGait(pet.ride.distance, pet.ride.moving);
    }
    if (probe.on) {
      const { x: px, z: pz } = group.position;
      probe.track('pet', pet.key, px, pz, ctx.camera, pet.walking > 0 || pet.ride !== null, performance.now());
    }
  }

  function inPaddy(pet: CityPet): boolean {
    const { x, z } = pet.group.position;
    const { fields } = ctx.data.city;
    // The fields are searched again only when the pet enters another tile or the number of fields
    // changes; otherwise the last answer is reused.
    const key = `${Math.floor(x)},${Math.floor(z)},${fields.length}`;
    if (key !== pet.paddyKey) {
      pet.paddyKey = key;
      pet.paddy = fields.some(
        (f) =>
          f['ground'] === 'paddy' && x > f.x + 0.12 && x < f.x + f.w - 0.12 && z > f.y + 0.12 && z < f.y + f.h - 0.12,
      );
    }
    return pet.paddy;
  }

  /** The order of these calls is the order in which poses lie over each other. */
  function live(pet: CityPet, dt: number): void {
    const { entry, parts, key, group } = pet;
    const { record: source, inTemple, moving, mine } = entry;
    const { petKit, raid, gather, reactor, guard, treasure, sea } = layers;
    const seconds = ctx.now / 1000;
    // A moving pet has no activity, whatever its record says, so it is not dressed or posed for
    // work on the way.
    const activity = moving ? '' : entry.activity;
    // This needs the position that `place` has just set, which is why `update` calls that first.
    const near = group.position.distanceTo(ctx.camera.position) < NEAR;
    petKit.dress(parts, activity, inTemple);
    petKit.setLoadout(parts, inTemple ? null : source['loadout']);
    raid.setPet(key, parts.head, inTemple ? null : source['pvp'], mine);
    // Walking uses the pet's own clock, which speeds up with it; the poses further down get the
    // scene's time.
    petKit.animate(parts, pet.clock, dt, pet.walking);
    gather.pose(key, group, parts, pet.ride ? '' : activity, near);
    if (near && !pet.ride && inPaddy(pet)) gather.wade(key, group.position);
    if (mine) {
      reactor.follow(ctx.scene, group.position, HEAD, 1);
      reactor.apply(parts.root, parts);
    }
    parts.details.visible = near || mine;
    if (moving || pet.ride || inTemple) {
      // The three kits pose only a pet that stands on its own feet outside a temple. Any other is
      // dropped from them here, so that nothing of an earlier pose stays on it.
      for (const kit of [guard, treasure, sea]) kit.forget(key, parts);
      return;
    }
    const task = source.task as PetTask | null;
    guard.pose(parts, key, guardInfo(source), seconds, ctx.now, near, group.rotation.y);
    treasure.pose(parts, key, task, seconds, ctx.now, near, { hint: mine && ctx.data.treasureNear });
    const { x, z } = group.position;
    const city = ctx.data.city;
    sea.pose(parts, key, task, seconds, ctx.now, near, { city, x, z, yaw: group.rotation.y, boat: source['boat'] });
  }

  /** What guards a field, and where the raider stands. */
  function guardInfo(source: PetEntry['record']) {
    const by = record(record(source['raidEvent'])['by'])['key'];
    // The player's own pet is kept under '__me' and not under its record's key, so a raid by the
    // player has to be translated before the lookup.
    const raider = by ? pets.get(by === ctx.data.me?.pet?.key ? '__me' : String(by)) : undefined;
    const own = pets.get(source.key) ?? pets.get('__me');
    const toward =
      raider && own
        ? Math.atan2(raider.group.position.x - own.group.position.x, raider.group.position.z - own.group.position.z)
        : null;
    // `toward` is the yaw from this pet to the raider, and null when either of them is not drawn.
    return { guarding: source['guarding'], helping: source['helpingGuard'], raid: source['raidEvent'], toward };
  }

  function update(): void {
    const started = performance.now();
    // The first call has no earlier time and gets 0. The cap of 0.1 s keeps a long pause, such as
    // a tab in the background, from becoming one huge step.
    const dt = last ? Math.min(0.1, (started - last) / 1000) : 0;
    last = started;
    const entries = listPets(ctx);
    // Offsets depend on who else is there, so they are worked out from the whole list before any
    // pet is placed.
    const spots = crowds(entries);
    // All `obtain` calls of this frame share this record; it is what limits them together.
    const built = { count: 0, baked: false };
    const seen = new Set<string>();
    for (const entry of entries) {
      seen.add(entry.key);
      const pet = obtain(entry, started, built);
      if (!pet) continue;
      // `place` and `live` read the entry from the pet, so a kept pet needs the new one first.
      pet.entry = entry;
      const spot = spots.get(entry.key);
      place(pet, spot?.x ?? 0, spot?.z ?? 0, dt);
      tags.update(pet, entry);
      live(pet, dt);
    }
    tags.declutter(dt);
    // Pets whose records are gone are freed in the same frame. The loop runs over a copy because
    // `release` deletes from the table.
    for (const pet of [...pets.values()]) if (!seen.has(pet.key)) release(pet);
  }

  function showHide(): void {
    const { fog } = ctx.scene;
    // Linear fog covers everything beyond `far` completely, so at lower quality pets past it can
    // be left out unnoticed. Without such fog there is no limit.
    const horizon = ctx.quality !== 'high' && fog instanceof Fog ? fog.far + 1 : Number.POSITIVE_INFINITY;
    const shown = !ctx.hidden.has('pets') && ctx.cam.dist < 150;
    // The loop below only switches names off and never on.
    const named = !ctx.hidden.has('labels') && ctx.cam.dist > 3.2;
    for (const pet of pets.values()) {
      const d = pet.group.position.distanceTo(ctx.camera.position);
      // A pet this close to the camera would fill the picture; the player's own and the focused
      // one are exempt.
      const inTheWay = !pet.mine && pet.key !== ctx.cam.focus && d < 2.4;
      pet.group.visible = shown && !inTheWay && (pet.mine || d < horizon);
      if (!named) pet.tags.name.sprite.visible = false;
    }
  }

  return {
    update,
    showHide,
    dispose() {
      // Each release hands its tags back, so `tags` itself has to go last.
      for (const pet of [...pets.values()]) release(pet);
      tags.dispose();
    },
  };
}
