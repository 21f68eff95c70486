/** The town's own folk in every outfit, `&act=hammer` at work, and each craft at its bench: `?model=folk`, `crafts`. */

import { PET_FUR } from '../../art/env/life/blob-pet.ts';
import type { ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { createCrafting } from './crafts/crafting.ts';
import { showPart } from './exhibit.ts';
import { OUTFITS } from './figures/outfits.ts';
import { type Act, driveWorkers, wayAround, wayBetween, worker } from './workers.ts';

const folk = (params: ExhibitParams) =>
  showPart(
    params,
    () => {
      const act = params.word('act', 'idle') as Act;
      const all = OUTFITS.map((outfit, i) => {
        // Rows of five around the middle: the thirteenth pet, with i = 12, stands at x 0 and z
        // 1.6.
        const at = { x: 1.5 * ((i % 5) - 2), z: 1.6 * (Math.floor(i / 5) - 1) };
        return worker({
          ...at,
          outfit,
          act,
          phase: i,
          fur: PET_FUR[i % PET_FUR.length]!,
          ...(act === 'walk' ? { way: wayBetween(at, { x: at.x, z: at.z + 3 }) } : {}),
          ...(act === 'circle' ? { round: wayAround(at, 0.5, i) } : {}),
        });
      });
      return {
        // The frame's `now` is in milliseconds, while the workers count in seconds.
        update: ({ dt, now, crowd, pets }) => driveWorkers(all, dt, now / 1000, crowd, pets),
        stats: () => ({}),
        dispose() {},
      };
    },
    { far: 14 },
  );

const MADE = [
  ...['plank', 'iron_ingot', 'cloth', 'stone_brick', 'tom_yum'],
  ...['clay_brick', 'galleon', 'medicine', 'fishing_net', 'treasure_map'],
];

const crafts = (params: ExhibitParams) => {
  const busy = MADE.map((recipeId, i) => {
    // The first five benches stand at z -1.2 and the other five at 2.6, with x from -6.8 to 6.8.
    const at = { x: 3.4 * ((i % 5) - 2), z: i < 5 ? -1.2 : 2.6, yaw: Math.PI, still: true, mount: 0, turn() {} };
    const task = { kind: 'craft', detail: { recipeId }, startedAt: '1970-01-01T00:00:00Z' };
    // The tasks start at time zero and last from 10 seconds for the first to 55 for the tenth. An
    // eleventh recipe would end at second 60, which is no valid time, so a longer list needs
    // another sum here.
    return { ...at, key: `${i}`, task: { ...task, endsAt: `1970-01-01T00:00:${String(10 + 5 * i)}Z` } };
  });
  return showPart(params, createCrafting, { far: 22, frame: { busy } });
};

export const models: GalleryModels = { folk, crafts };
