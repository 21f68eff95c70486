/** Tells the dressing what the city looks like in this frame. */

import { Vector3 } from 'three';
import type { BusyPet } from '../../layers/dress/api.ts';
import { isCrafting } from '../../layers/dress/crafts/jobs.ts';
import type { PetTask } from '../../model/types.ts';
import { castOcc } from './camera/occlusion.ts';
import { clearingsOf } from './clearings.ts';
import { type CityContext, isSeen } from './context.ts';
import type { CityPet } from './pets/pet.ts';

/** Pets that go more slowly, in tiles per second, have arrived. */
const STILL = 0.1;

const isStill = ({ entry, speed }: CityPet) => !entry.moving && speed < STILL;

/** The same records in every frame: a town has many who work. */
const working = new WeakMap<CityPet, BusyPet>();

function busyPet(pet: CityPet, task: PetTask): BusyPet {
  let busy = working.get(pet);
  if (!busy) {
    const turn = (yaw: number) => void (pet.yaw = yaw);
    busy = { key: pet.key, x: 0, z: 0, yaw: 0, still: false, mount: 0, task, turn };
    working.set(pet, busy);
  }
  busy.x = pet.group.position.x;
  busy.z = pet.group.position.z;
  // Only some have seen from where it came: its place decides, and everybody sees its bench on the same side.
  busy.yaw = Math.atan2(busy.x, busy.z);
  busy.still = isStill(pet);
  busy.away = pet.away;
  busy.mount = pet.ride?.ahead ?? 0;
  busy.task = task;
  return busy;
}

const way = new Vector3();

/** Whether no house or wall hides a place from the camera. */
function sees(ctx: CityContext, x: number, y: number, z: number): boolean {
  way.copy(ctx.camera.position).sub({ x, y, z });
  const far = way.length();
  way.divideScalar(far);
  return castOcc(ctx, [x, y, z], [way.x, way.y, way.z], far) >= far;
}

/** Call it while labels and models are filled. */
export function updateDress(ctx: CityContext, dt: number): void {
  const { data, hidden, overview, pets, layers } = ctx;
  const shown = { dress: !overview && !hidden.has('dress'), crews: !overview && !hidden.has('ambient') };
  const busy: BusyPet[] = [];
  for (const pet of pets.values()) {
    const task = pet.mine ? data.me?.pet?.task : (pet.entry.record.task as PetTask | null);
    if (task && isCrafting(task)) busy.push(busyPet(pet, task));
  }
  layers.dress.update(
    {
      dt,
      now: ctx.now,
      city: data.city,
      camp: layers.camp.bounds(),
      tileAt: ctx.tileAt,
      at: ctx.target,
      camera: ctx.camera,
      me: pets.get('__me')?.group.position ?? null,
      pets: ctx.petPlaces,
      standing: () => [...pets.values()].filter(isStill).map(({ group }) => group.position),
      busy,
      sees: (x, y, z) => sees(ctx, x, y, z),
      clearings: () => clearingsOf(ctx),
      seen: isSeen(ctx),
      night: layers.sky.night,
      heavy: ctx.heavy,
    },
    shown,
  );
}
