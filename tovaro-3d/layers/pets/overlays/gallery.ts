/**
 * What a task hangs on pets. `?model=guarding&as=guard,help&t=3`, with `raid=defended` or `raid=lost` from the
 * start on. `?model=treasure&done=0.05,0.5,0.97`, or `find=wreck_chest&t=2`; `near=1` for glints.
 * `?model=at-sea&ship=boat,big_ship&done=0.05,0.3,0.5,0.7,0.9` sails; `?model=at-shore&t=3` fishes.
 */

import { CircleGeometry, Group, Mesh, MeshLambertMaterial } from 'three';
import { createPetKit } from '../../../art/pets/pet-kit.ts';
import type { PetParts } from '../../../art/pets/types.ts';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import type { PetTask } from '../../../model/types.ts';
import { createGuardKit } from '../guard.ts';
import { SEA } from '../sea/trip.ts';
import { createSeaKit } from '../sea.ts';
import { createTreasureKit } from '../treasure.ts';

const FRAME = 1 / 30;
const TASK = 100_000;

/** A task of which a share is done at the moment `ms`. */
function taskAt(activity: string, done: number, ms: number): PetTask {
  const iso = (time: number) => new Date(time).toISOString();
  return { id: 'one', activity, startedAt: iso(ms - done * TASK), endsAt: iso(ms + (1 - done) * TASK) };
}

/** Lives through the time up to the picture, as pets in a town do. */
function living({ quality, num, word }: ExhibitParams, activity: string, pose: (parts: PetParts, t: number) => void) {
  const kit = createPetKit(quality);
  const parts = kit.buildLook({ form: word('form', 'dragon'), color: word('color', 'coral') }, undefined, quality);
  parts.phase = 0;
  kit.dress(parts, activity);
  const object = new Group().add(parts.root);
  let at = -FRAME;
  const exhibit: Exhibit = {
    object,
    update(t) {
      while (at < Math.max(t, num('t', 0))) {
        at += FRAME;
        kit.animate(parts, at, FRAME, 0);
        pose(parts, at);
      }
    },
  };
  return exhibit;
}

function guarding(params: ExhibitParams): Exhibit {
  const guards = createGuardKit();
  const [as, result] = [params.word('as', 'guard'), params.word('raid', '')];
  const info = {
    guarding: as === 'guard',
    helping: as === 'help',
    raid: result ? { raidId: 1, at: 0, defender: 'self', result } : null,
    toward: params.num('toward', 0.6),
  };
  return living(params, '', (parts, t) =>
    guards.pose(parts, 'pet', info, { seconds: t, serverMs: 1000 * t, near: true }, 0),
  );
}

function treasure(params: ExhibitParams): Exhibit {
  const { num, word, quality } = params;
  const hunters = createTreasureKit(quality);
  const find = word('find', '');
  if (find) hunters.celebrate('pet', find, 0);
  return living(params, 'treasure', (parts, t) => {
    const task = find || num('near', 0) ? null : taskAt('treasure', num('done', 0.5), 1000 * num('t', 0));
    hunters.pose(parts, 'pet', task, { seconds: t, serverMs: 1000 * t, near: true }, num('near', 0) > 0);
  });
}

function fishing(params: ExhibitParams, activity: string): Exhibit {
  const { num, word, quality } = params;
  const sea = createSeaKit(quality);
  const shore = {
    x: 0,
    z: 0,
    // The picture's water lies as high as its ground.
    height: SEA,
    yaw: 0,
    boat: word('ship', 'boat'),
    tileAt: (_: number, z: number) => (z > 0 ? 's' : 'c'),
  };
  const exhibit = living(params, activity, (parts, t) => {
    const task = taskAt(activity, num('done', 0.3), 1000 * num('t', 0));
    sea.pose(parts, 'pet', task, { seconds: t, serverMs: 1000 * t, near: true }, shore);
    parts.root.position.y = sea.offsetOf('pet')?.y ?? 0;
  });
  const water = new Mesh(new CircleGeometry(3, 40), new MeshLambertMaterial({ color: 0x4e88a3 }));
  water.rotation.x = -Math.PI / 2;
  water.position.set(0, 0.01, activity === 'fish' ? 3.6 : 0);
  exhibit.object.add(water);
  return exhibit;
}

export const models: GalleryModels = {
  guarding,
  treasure,
  'at-sea': (params) => fishing(params, 'sea_fish'),
  'at-shore': (params) => fishing(params, 'fish'),
};
