/**
 * Pets at work with all that answers them: `?model=gathering&activity=log,mine,fish&at=4,6`, in seconds since
 * they began. `paddy=1` floods the field, `level=Lv.7` celebrates, `gain=mango` reports three of an item and
 * `raid=1` draws a sword. `?model=granary&at=0.1,2` opens its doors.
 */

import { Group, Vector3 } from 'three';
import { disc, stageOf } from '../../art/pets/exhibit-stage.ts';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { createGatherFx } from './gather.ts';
import { createPvpLayer } from './raid.ts';

const FRAME = 1 / 30;

function gathering(params: ExhibitParams): Exhibit {
  const { quality, num, word } = params;
  const stage = stageOf(params, num('y', 0.9), 7);
  const { scene, camera } = stage;
  const activity = word('activity', 'log');
  const kit = createPetKit(quality);
  const gather = createGatherFx(scene, quality, camera);
  const raid = createPvpLayer(scene);
  const parts = kit.buildLook({ form: word('form', 'dragon'), color: word('color', 'sky') }, undefined, quality);
  const pet = new Group().add(parts.root);
  scene.add(pet);
  const pond = disc(1.4, 0x4e88a3);
  pond.position.set(2.6, 0, 1);
  if (activity === 'fish') scene.add(pond);
  gather.setWaterFinder((x, z) => ({ x: 2.6, y: 0, z: 1, d: Math.hypot(2.6 - x, 1 - z) - 0.6 }));
  gather.setFloodFinder(() => num('paddy', 0) > 0);
  kit.hooks.fx = gather.beat;
  kit.dress(parts, activity);
  parts.phase = 0;
  const pvp = { on: num('raid', 0) > 0, lockedUntil: 3_725_000 };
  const home = new Vector3();
  const [level, gain] = [word('level', ''), word('gain', '')];
  let at = 0;

  function step(): void {
    at += FRAME;
    const offset = gather.offsetOf('__me');
    pet.position.set(home.x + (offset?.x ?? 0), 0, home.z + (offset?.z ?? 0));
    kit.animate(parts, at, FRAME, 0);
    gather.pose('__me', pet, parts, activity, true);
    if (num('paddy', 0)) gather.wade('__me', pet.position);
    raid.setPet('__me', parts.head, pvp, true);
    gather.update(at);
    raid.tick(1000 * at, camera, 0);
  }

  step();
  if (level) gather.levelUp(pet, level);
  if (gain) gather.gainItems(pet, [{ itemId: gain, name: gain, n: 3 }]);
  return {
    object: pet,
    stage,
    update(t) {
      for (const end = num('at', t); at < end; ) step();
    },
  };
}

function granary(params: ExhibitParams): Exhibit {
  const stage = stageOf(params, 0.7, 7);
  const raid = createPvpLayer(stage.scene);
  raid.setPlot({ id: 'one', x: -3.3, y: -3.3 }, { on: true });
  raid.tick(0, stage.camera, 0);
  let at = 0;
  return {
    object: new Group(),
    stage,
    update(t) {
      for (const end = params.num('at', t); at < end; at += FRAME) raid.tick(1000 * at, stage.camera, 0);
    },
  };
}

export const models: GalleryModels = { gathering, granary };
