/** Builds the pets of the city, other ones a heavy step a frame, and frees them. */

import { Box3, Group, Mesh, Vector3 } from 'three';
import { type RideId, rideGaitMesh } from '../../../art/pets/rides/rides.ts';
import { disposeTree } from '../../../core/dispose.ts';
import type { Quality } from '../../../core/quality.ts';
import { set } from '../../../core/set.ts';
import { PETS } from '../../../layers/pets/attach.ts';
import type { PetRecord } from '../../../model/types.ts';
import { page } from '../../../services/page.ts';
import type { CityContext } from '../context.ts';
import type { CityPet, PetEntry } from './pet.ts';
import { createRing, layRing } from './ring.ts';
import { addSilhouette } from './silhouette.ts';
import { petTags } from './tags.ts';

/** A pet that is not drawn needs no matrices. */
class PetGroup extends Group {
  override updateMatrixWorld(force?: boolean): void {
    if (this.visible) super.updateMatrixWorld(force);
  }
}

const BUILD_MS = 6;
const BAKE_MS = 4;

/** What a pet's model is built from, by record: they come anew every few seconds, not every frame. */
const identities = new WeakMap<PetRecord, { ride: string; text: string }>();

function identityOf({ petKey, ride, color, record }: PetEntry): string {
  let identity = identities.get(record);
  if (identity?.ride !== ride) {
    identity = { ride, text: [petKey, ride, color, JSON.stringify(record.look ?? null)].join('|') };
    identities.set(record, identity);
  }
  return identity.text;
}

interface Spawner {
  /** A new pass over the pets begins. */
  open(): void;
  /** The drawn pet of an entry; null while its turn has not come. One whose look changes keeps the old one so long. */
  obtain(entry: PetEntry): CityPet | null;
  release(pet: CityPet): void;
}

export function createSpawner(ctx: CityContext): Spawner {
  const { layers, pets } = ctx;
  const pass = { started: 0, built: 0, baked: false };
  let turns = 0;

  function release(pet: CityPet): void {
    layers.raid.dropPet(pet.key);
    for (const kit of [layers.guard, layers.treasure, layers.sea]) kit.forget(pet.key, pet.parts);
    disposeTree(pet.group);
    pets.delete(pet.key);
  }

  /** Only the own pet and the one that the camera turns around show every detail: of others a phone could not. */
  function tierOf({ mine, key }: PetEntry): Quality {
    if (mine) return ctx.quality === 'high' ? 'high' : 'medium';
    return key === ctx.cam.focus ? ctx.quality : 'low';
  }

  function build(entry: PetEntry, identity: string, before: CityPet | undefined): CityPet {
    const { mine, record } = entry;
    if (before) release(before);
    const staged = !mine && !before && !page.__quilNoSpawnSplit;
    const parts = layers.petKit.buildLook(record.look, entry.color, tierOf(entry));
    const ride = entry.ride ? rideGaitMesh(entry.ride as RideId, ctx.quality, ctx.rideTime) : null;
    const group = new PetGroup();
    // Actions tilt the pet about its own axes, wherever it looks.
    group.rotation.order = 'YXZ';
    group.add(parts.root);
    const ring = mine ? createRing() : null;
    if (ring) group.add(ring);
    if (ride) group.add(ride.g);
    group.traverse((object) => {
      if (object instanceof Mesh) object.renderOrder = PETS;
    });
    if (mine) addSilhouette(parts);
    parts.root.visible = !staged;
    ctx.scene.add(group);
    const pet: CityPet = {
      key: entry.key,
      mine,
      group,
      ring,
      parts,
      tags: petTags(mine),
      entry,
      identity,
      tier: tierOf(entry),
      carried: new Vector3(),
      fresh: staged,
      ride: ride && {
        seatY: ride.seatY,
        ahead: new Box3().setFromObject(ride.g).max.z,
        distance: 0,
        moving: 0,
        setGait: ride.setGait,
      },
      placed: false,
      x: entry.x,
      y: entry.y,
      shown: true,
      away: false,
      turn: turns++,
      unseen: 0,
      unposed: Number.POSITIVE_INFINITY,
      ground: 0,
      yaw: 0,
      speed: 0,
      clock: ctx.now / 1000,
      walking: 0,
      paddyKey: Number.NaN,
      paddy: false,
      pass: 0,
      casting: false,
    };
    layRing(pet);
    if (before) {
      const { placed, ground, yaw, speed, clock } = before;
      set(pet, { placed, ground, yaw, speed, clock });
      group.position.copy(before.group.position).sub(before.carried);
      group.rotation.y = before.group.rotation.y;
    }
    pets.set(entry.key, pet);
    return pet;
  }

  function mayBuild(entry: PetEntry): boolean {
    const { record, color } = entry;
    if (!ctx.heavy.free || (pass.built > 0 && performance.now() - pass.started > BUILD_MS)) return false;
    const budget = pass.baked ? 0 : BAKE_MS;
    pass.baked = true;
    const ready = layers.petKit.lookReady(record.look, color, tierOf(entry), budget);
    ctx.heavy.claim();
    if (ready) pass.built++;
    return ready;
  }

  return {
    release,
    open: () => set(pass, { started: performance.now(), built: 0, baked: false }),
    obtain(entry) {
      const pet = pets.get(entry.key);
      const identity = identityOf(entry);
      if (pet?.identity !== identity || pet.tier !== tierOf(entry)) {
        if (entry.mine || mayBuild(entry)) return build(entry, identity, pet);
      } else if (pet.fresh) {
        // Built in one frame, drawn from the next one on.
        pet.parts.root.visible = true;
        pet.fresh = false;
        ctx.heavy.claim();
      }
      return pet ?? null;
    },
  };
}
