/**
 * Living pets, each with a picture of its own: `?model=worker&activity=mine,log,fish&t=2` at work, `walk=1` walking,
 * `?model=armed&weapon=rare&helmet=gold&shield=epic` with battle gear, `?model=answer&kind=idea&say=Hello` answering
 * their player.
 */

import { stageOf } from '../../../art/pets/exhibit-stage.ts';
import { createPetKit } from '../../../art/pets/pet-kit.ts';
import type { PetKit, PetParts } from '../../../art/pets/types.ts';
import type { ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { createReactor } from '../reactor.ts';

const FRAME = 1 / 30;

function living(params: ExhibitParams, prepare: (kit: PetKit, parts: PetParts) => void) {
  const { quality, word, num } = params;
  const kit = createPetKit(quality);
  const look = {
    form: word('form', 'dragon'),
    color: word('color', 'sky'),
    worn: word('worn', '').split('+'),
    gear: { weapon: word('sword', ''), shield: word('guard', ''), crown: word('crown', '') },
  };
  const parts = kit.buildLook(look, undefined, quality);
  parts.phase = num('phase', 0);
  prepare(kit, parts);
  const stage = stageOf(params, 0.75, 5.6);
  stage.scene.add(parts.root);
  let at = 0;
  return {
    object: parts.root,
    parts,
    stage,
    update(t: number) {
      // A picture of one moment shows what the moments before it have left in the air.
      for (at = Math.max(at, t - 1); at < t; at += FRAME) {
        parts.root.position.z = num('walk', 0) * (at + FRAME - t);
        kit.animate(parts, at, FRAME, num('walk', 0));
      }
    },
  };
}

export const models: GalleryModels = {
  worker: (params) =>
    living(params, (kit, parts) => kit.dress(parts, params.word('activity', 'mine'), params.word('temple', '') !== '')),
  armed: (params) =>
    living(params, (kit, parts) => {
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
    reactor.react(params.word('kind', 'idea'), 60_000);
    reactor.say(params.word('say', ''), 15_000);
    return {
      ...pet,
      update(t) {
        pet.update(t);
        reactor.follow(scene, scene.position, 1.5, 0.6);
        reactor.apply(pet.object, pet.parts);
      },
    };
  },
};
