/** Once per frame the records become drawn pets: who is there, whom one looks after now, and who shows. */

import { Fog, Frustum, Matrix4, Sphere } from 'three';
import { isInView } from '../../../core/in-view.ts';
import type { Spot } from '../../../core/motion.ts';
import type { CityContext } from '../context.ts';
import { createCrowds } from './crowd.ts';
import { entryOf, listPets } from './entries.ts';
import { createOwnPet } from './own.ts';
import { createPassing } from './passing.ts';
import { type CityPet, type PetEntry, sleeps } from './pet.ts';
import { createSpawner } from './spawn.ts';
import { createTags } from './tags.ts';
import { carry, HEAD, live, place } from './tend.ts';

/** After so many milliseconds without a frame, everybody may be elsewhere. */
const PAUSE_MS = 200;
/** Whom its record puts so many tiles farther is looked after at once: it may stand in the picture now. */
const LEAP = 1;
/** How far a boat reaches, in tiles. */
const BOAT = 4;

/** The nearest first. */
function byDistance(entries: readonly PetEntry[], { x, z }: Spot): PetEntry[] {
  const away = new Map(entries.map((entry) => [entry, Math.hypot(entry.x - x, entry.y - z)]));
  return [...entries].sort((a, b) => away.get(a)! - away.get(b)!);
}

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
  const findOwn = createOwnPet(ctx);
  let last = 0;
  const entries: PetEntry[] = [];
  /** Seconds since the last frame. */
  let dt = 0;
  /** Counts the passes over the records. */
  let pass = 0;
  const view = new Frustum();
  const projected = new Matrix4();
  const around = new Sphere();

  function tend(pet: CityPet): void {
    place(ctx, pet, crowds.spotOf(pet.key), passing.asideOf(pet.key), pet.unseen);
    pet.unseen = 0;
    carry(pet, layers.sea.offsetOf(pet.key));
    tags.write(pet, pet.entry);
    live(ctx, pet, last);
    carry(pet, layers.sea.offsetOf(pet.key));
  }

  function one(entry: PetEntry): void {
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

  function look(entry: PetEntry): void {
    ctx.guard.run('pet', one, entry.record, entry);
    const pet = pets.get(entry.key);
    if (pet) pet.pass = pass;
  }

  function update(): void {
    const now = performance.now();
    dt = last ? Math.min(0.1, (now - last) / 1000) : 0;
    listPets(ctx, now - last > PAUSE_MS, entries);
    last = now;
    crowds.update(entries, dt);
    passing.update(dt);
    pass++;
    spawner.open();
    const waiting: PetEntry[] = [];
    for (const entry of entries) {
      if (crowds.isLeftOut(entry)) continue;
      if (entry.mine || pets.has(entry.key)) look(entry);
      else waiting.push(entry);
    }
    // The neighbours of what the camera looks at come before the other end of the town.
    if (waiting.length > 0 && ctx.heavy.free) for (const entry of byDistance(waiting, ctx.target)) look(entry);
    for (const pet of pets.values()) {
      if (pet.pass === pass) continue;
      spawner.release(pet);
    }
    findOwn();
  }

  /** Whether anything of a pet may be in the picture: what it has with it, what floats over it, its shadow. */
  function mayShow({ group, ground, carried, ride, casting }: CityPet): boolean {
    const { x, z } = group.position;
    const high = 0.1 * group.position.distanceTo(ctx.camera.position);
    around.center.set(x, ground + 1 + high, z);
    around.radius = 2 + high + (ride?.ahead ?? 0) + (carried.lengthSq() > 0 ? BOAT : 0);
    if (isInView(view, around)) return true;
    if (!casting) return false;
    const { position, target } = layers.sky.sun;
    const half = (HEAD + (ride?.seatY ?? 0)) / 2 / Math.max(1, position.y - target.position.y);
    const [dx, dz] = [(target.position.x - position.x) * half, (target.position.z - position.z) * half];
    around.center.set(x + dx, ground, z + dz);
    around.radius = 2 + (ride?.ahead ?? 0) + Math.hypot(dx, dz);
    return isInView(view, around);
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
    // Emptied first, the list would grow anew in every frame.
    let count = 0;
    for (const pet of pets.values()) {
      const d = pet.group.position.distanceTo(camera.position);
      const subject = pet.mine || pet.key === cam.focus;
      pet.shown = shown && (subject || d >= 2.4) && (pet.mine || d < horizon);
      if (pet.shown) ctx.petPlaces[count++] = pet.group.position;
      const away = !subject && !(pet.shown && mayShow(pet));
      if (pet.away && !away) ctx.guard.run('pet', wake, pet.entry.record, pet);
      pet.away = away;
      pet.group.visible = pet.shown && !away;
    }
    ctx.petPlaces.length = count;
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
