/**
 * Pets at work with all that answers them: `?model=gathering&activity=log,mine,fish&at=4,6`, in seconds since
 * they began. `paddy=1` floods the field, `level=Lv.7` celebrates, `gain=mango` reports three of an item and
 * `raid=1` draws a sword. `?model=granary&at=0.1,2` opens its doors.
 */

import {
  CircleGeometry,
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  PerspectiveCamera,
  Scene,
  Vector3,
} from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { createPetKit } from '../kit.ts';
import { createGatherFx } from './gather.ts';
import { createPvpLayer } from './raid.ts';

const FRAME = 1 / 30;

function stageOf({ num, night }: ExhibitParams, height: number): { scene: Scene; camera: PerspectiveCamera } {
  const scene = new Scene();
  scene.background = new Color(0xcfe3ea).lerp(new Color(0x0c1430), night);
  const disc = (radius: number, color: number) =>
    new Mesh(new CircleGeometry(radius, 32).rotateX(-Math.PI / 2), new MeshLambertMaterial({ color }));
  const ground = disc(40, 0x9aa86a);
  // Just below the pond's height of 0, or the two discs would flicker through each other.
  ground.position.y = -0.01;
  const sun = new DirectionalLight(0xfff0d8, 2.4 - 1.9 * night);
  sun.position.set(2, 4, 3);
  scene.add(ground, sun, new HemisphereLight(0xe8f2ff, 0x8a7a5a, 1.6 - 1.2 * night));
  const pond = disc(1.4, 0x4e88a3);
  pond.position.set(2.6, 0, 1);
  pond.visible = false;
  pond.name = 'pond';
  scene.add(pond);
  const camera = new PerspectiveCamera(32, 1, 0.1, 100);
  const [az, el, far] = [(num('az', 30) * Math.PI) / 180, (num('el', 25) * Math.PI) / 180, 7 / num('zoom', 1)];
  camera.position.set(Math.sin(az) * Math.cos(el), Math.sin(el), Math.cos(az) * Math.cos(el)).multiplyScalar(far);
  camera.position.y += height;
  camera.lookAt(0, height, 0);
  // The camera belongs to no scene and nothing has been drawn yet, but the first step already
  // hands it to the raid layer, so its world matrix is brought up to date here.
  camera.updateMatrixWorld();
  return { scene, camera };
}

function gathering(params: ExhibitParams): Exhibit {
  const { quality, num, word } = params;
  const stage = stageOf(params, num('y', 0.9));
  const { scene, camera } = stage;
  const activity = word('activity', 'log');
  const kit = createPetKit(quality);
  const gather = createGatherFx(scene, quality, camera);
  const raid = createPvpLayer(scene);
  const parts = kit.buildLook({ form: word('form', 'dragon'), color: word('color', 'sky') }, undefined, quality);
  const pet = new Group().add(parts.root);
  scene.add(pet);
  scene.getObjectByName('pond')!.visible = activity === 'fish';
  // The answer is always the pond's centre, and `d` is the distance to a circle of 0.6 around it,
  // negative inside. From the origin, hypot(2.6, 1) = 2.79 less 0.6 gives 2.19.
  gather.setWaterFinder((x, z) => ({ x: 2.6, z: 1, d: Math.hypot(2.6 - x, 1 - z) - 0.6 }));
  gather.setFloodFinder(() => num('paddy', 0) > 0);
  kit.hooks.fx = gather.beat;
  kit.dress(parts, activity);
  parts.phase = 0;
  const pvp = { on: num('raid', 0) > 0, lockedUntil: 3_725_000 };
  const home = new Vector3();
  const [level, gain] = [word('level', ''), word('gain', '')];
  let at = 0;

  // One frame of 1/30 s. The group is placed first, and `pose` follows `animate`, which restores
  // the rest pose and would undo it; the gather layer's update comes after the pet. The raid layer
  // counts in milliseconds, hence the factor 1000.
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

  // One frame runs ahead, so that the pet has been placed at its offset when a level or a gain is
  // reported at it.
  step();
  if (level) gather.levelUp(pet, level);
  if (gain) gather.gainItems(pet, [{ itemId: gain, name: gain, n: 3 }]);
  return {
    object: pet,
    stage,
    // With `at=4` the first call plays the roughly 120 frames up to 4 s and later calls none;
    // without it the clock catches up with t. Frames are played one by one, as the work builds on
    // those before.
    update(t) {
      for (const end = num('at', t); at < end; ) step();
    },
  };
}

function granary(params: ExhibitParams): Exhibit {
  const stage = stageOf(params, 0.7);
  const raid = createPvpLayer(stage.scene);
  raid.setPlot({ id: 'one', x: -3.3, y: -3.3 }, { on: true });
  raid.tick(0, stage.camera, 0);
  let at = 0;
  return {
    object: new Group(),
    stage,
    // The tick comes before the frame is added, so with an end of 0 nothing runs here and the
    // picture rests on the tick made at set-up.
    update(t) {
      for (const end = params.num('at', t); at < end; at += FRAME) raid.tick(1000 * at, stage.camera, 0);
    },
  };
}

export const models: GalleryModels = { gathering, granary };
