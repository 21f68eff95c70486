/** Pets as scenes show them: built from a look, dressed for their task, moving. One kit for each scene. */

import type { Quality } from '../../core/quality.ts';
import { solid } from '../../core/shapes.ts';
import { animate } from './animate/animate.ts';
import { createChips } from './animate/chips.ts';
import { type Motion, motionOf } from './animate/motion.ts';
import type { Effects } from './animate/work.ts';
import { bakeStep } from './bake-cache.ts';
import { arm, type Dress, dressFor, makeRoom, undressed } from './outfits/dress.ts';
import { shapesOf } from './outfits/pieces.ts';
import { buildLookRig } from './rig.ts';
import type { PetKit, PetLook, PetParts } from './types.ts';

interface Life {
  dress: Dress;
  motion: Motion;
  /** The last frame in which it moved. */
  frame: number;
}

export function createPetKit(quality: Quality): PetKit {
  const shapes = shapesOf(quality === 'high');
  const chips = quality === 'low' ? null : createChips(solid(8));
  // Held weakly, so a pet that its scene lets go of takes its state along without telling the kit.
  const lives = new WeakMap<PetParts, Life>();
  const hooks: PetKit['hooks'] = {};
  const effects: Effects = {
    beat(parts, kind) {
      hooks.beat?.(parts, kind);
      hooks.fx?.(parts, kind);
    },
    // In a low kit this does nothing, while `beat` still reaches the hooks.
    burst: (parts, at, count, color) => chips?.burst(parts.effects, at, count, color),
  };
  let frame = 0;

  function lifeOf(parts: PetParts): Life {
    let life = lives.get(parts);
    if (!life) lives.set(parts, (life = { dress: undressed(parts), motion: motionOf(parts), frame: -1 }));
    return life;
  }

  return {
    hooks,
    buildLook(look, colorName, tier = quality) {
      const parts = buildLookRig(look as PetLook, colorName, tier);
      // Made at once, so that `undressed` and `motionOf` get the pet as it was built, before a
      // caller can change it.
      lifeOf(parts);
      return parts;
    },
    lookReady: (look, colorName, tier = quality, budgetMs = 4) => bakeStep(look as PetLook, colorName, tier, budgetMs),
    dress(parts, activity, inTemple = false) {
      dressFor(parts, lifeOf(parts).dress, activity, inTemple, shapes);
    },
    setLoadout(parts, loadout) {
      arm(parts, lifeOf(parts).dress, loadout ?? null, shapes);
    },
    animate(parts, seconds, dt, walking) {
      const life = lifeOf(parts);
      // Whoever moves a second time tells that a new frame has begun.
      if (life.frame === frame) {
        // The chips are shared, so they may move on only once a frame, however many pets there
        // are. With pets A and B, both are marked 0 in the first frame; when A comes again its
        // mark equals `frame`, which becomes 1 and moves the chips, and B, still at 0, just takes
        // the new mark. It also works when some pets are skipped.
        frame++;
        chips?.update(dt);
      }
      life.frame = frame;
      makeRoom(parts, life.dress);
      animate(parts, life.motion, life.dress.outfit.action, effects, { walking: walking > 0, seconds, dt });
    },
    dispose: () => chips?.dispose(),
  };
}
