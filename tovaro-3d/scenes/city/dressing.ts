/** Tells the dressing what the city looks like in this frame. */

import type { BusyPet } from '../../layers/dress/api.ts';
import type { PetTask } from '../../model/types.ts';
import { clearingsOf } from './clearings.ts';
import type { CityContext } from './context.ts';

/** Pets that go more slowly, in tiles per second, have arrived. */
const STILL = 0.1;

/** Call it while labels and models are filled. */
export function updateDress(ctx: CityContext, dt: number): void {
  const { data, hidden, overview, pets, layers } = ctx;
  const shown = { dress: !overview && !hidden.has('dress'), crews: !overview && !hidden.has('ambient') };
  const busy: BusyPet[] = [];
  for (const pet of pets.values()) {
    const { key, group, yaw, speed, entry } = pet;
    const task = key === '__me' ? data.me?.pet?.task : (entry.record.task as PetTask | null);
    if (!task) continue;
    const { x, z } = group.position;
    const turn = (to: number) => void (pet.yaw = to);
    busy.push({ key, x, z, yaw, still: !entry.moving && speed < STILL, task, turn });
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
      pets: [...pets.values()].filter(({ group }) => group.visible).map(({ group }) => group.position),
      busy,
      clearings: () => clearingsOf(ctx),
      night: layers.sky.night,
      heavy: ctx.heavy,
    },
    shown,
  );
}
