/**
 * Living pets, each with a picture of its own: `?model=worker&activity=mine,log,fish&t=2` at work,
 * `?model=armed&weapon=rare&helmet=gold&shield=epic` with battle gear, `?model=answer&kind=idea&say=Hello` answering
 * their player.
 */

import {
  CircleGeometry,
  Color,
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  PerspectiveCamera,
  Scene,
} from 'three';
import type { ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import type { PetKit } from '../activity-api.ts';
import { createPetKit } from '../kit.ts';
import { createReactor } from '../reactor.ts';
import type { PetParts } from '../types.ts';

const FRAME = 1 / 30;

function stageOf({ num, night }: ExhibitParams): { scene: Scene; camera: PerspectiveCamera } {
  const scene = new Scene();
  scene.background = new Color(0xcfe3ea).lerp(new Color(0x0c1430), night);
  const ground = new Mesh(
    new CircleGeometry(40, 24).rotateX(-Math.PI / 2),
    new MeshLambertMaterial({ color: 0x9aa86a }),
  );
  // At night 0 the sun has strength 2.4 and the sky 1.6; at night 1 they keep 0.5 and 0.4.
  const sun = new DirectionalLight(0xfff0d8, 2.4 - 1.9 * night);
  sun.position.set(2, 4, 3);
  scene.add(ground, sun, new HemisphereLight(0xe8f2ff, 0x8a7a5a, 1.6 - 1.2 * night));
  const camera = new PerspectiveCamera(28, 1, 0.1, 100);
  // The angles come in degrees, and the direction built from them has length 1, so `far` alone
  // sets the distance: zoom=2 gives 2.8. Raising the camera by the same 0.75 that it looks at
  // keeps the elevation true.
  const [az, el, far] = [(num('az', 30) * Math.PI) / 180, (num('el', 18) * Math.PI) / 180, 5.6 / num('zoom', 1)];
  camera.position.set(Math.sin(az) * Math.cos(el), Math.sin(el), Math.cos(az) * Math.cos(el)).multiplyScalar(far);
  camera.position.y += 0.75;
  camera.lookAt(0, 0.75, 0);
  return { scene, camera };
}

function living(params: ExhibitParams, prepare: (kit: PetKit, parts: PetParts) => void) {
  const { quality, word, num } = params;
  const kit = createPetKit(quality);
  const look = {
    form: word('form', 'dragon'),
    color: word('color', 'sky'),
    worn: word('worn', '').split('+'),
    gear: { weapon: word('sword', ''), crown: word('crown', '') },
  };
  const parts = kit.buildLook(look, undefined, quality);
  parts.phase = num('phase', 0);
  prepare(kit, parts);
  const stage = stageOf(params);
  stage.scene.add(parts.root);
  let at = 0;
  return {
    object: parts.root,
    parts,
    stage,
    // A call plays at most about the last second, in frames of 1/30. With t=2 on the first call,
    // `at` jumps from 0 to 1 and some 30 frames follow; a t that is not ahead of `at` plays none.
    update(t: number) {
      // A picture of one moment shows what the moments before it have left in the air.
      for (at = Math.max(at, t - 1); at < t; at += FRAME) kit.animate(parts, at, FRAME, 0);
    },
  };
}

export const models: GalleryModels = {
  worker: (params) =>
    living(params, (kit, parts) => kit.dress(parts, params.word('activity', 'mine'), params.word('temple', '') !== '')),
  armed: (params) =>
    living(params, (kit, parts) => {
      // The loadout has query words of its own: `helmet` fills its crown, while `crown` and
      // `sword` go into the look's gear.
      const { word } = params;
      kit.dress(parts, word('activity', ''));
      kit.setLoadout(parts, {
        weapon: word('weapon', 'rare'),
        crown: word('helmet', 'gold'),
        shield: word('shield', 'epic'),
      });
    }),
  answer: (params) => {
    const pet = living(params, () => {});
    const reactor = createReactor();
    const { scene } = pet.stage;
    // Both times are in milliseconds, so the reaction is asked for 60 seconds and the speech for
    // 15.
    reactor.react(params.word('kind', 'idea'), 60_000);
    reactor.say(params.word('say', ''), 15_000);
    return {
      ...pet,
      // `animate` restores the rest pose, so the reaction is applied after it, once per call
      // however many frames were played.
      update(t) {
        pet.update(t);
        reactor.follow(scene, scene.position, 1.5, 0.6);
        reactor.apply(pet.object, pet.parts);
      },
    };
  },
};
