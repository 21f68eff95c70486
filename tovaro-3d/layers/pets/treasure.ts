/**
 * Treasure hunters: the outfit and the digging of a pet whose task it is, chests that are opened once, and
 * glints around the own pet's feet while a treasure lies near.
 */

import type { PetParts } from '../../art/pets/types.ts';
import type { InstancePool } from '../../core/instances.ts';
import { lookup } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import { solid } from '../../core/shapes.ts';
import type { PetTask } from '../../model/types.ts';
import type { TreasureKit } from './api.ts';
import { createAttachments, type Prop } from './attach.ts';
import { spanOf } from './progress.ts';
import { at, fly, swarm } from './swarm.ts';
import { dig, makeSite } from './treasure/dig.ts';
import { makeHat, makeShovel, makeTelescope } from './treasure/explorer.ts';
import { liftChest, makeFind, openChest } from './treasure/find.ts';
import { CAPS, type Caps, glint } from './treasure/light.ts';

/** Seconds that a found chest is shown. */
const FIND = 3.2;

/** Which chest it is, and what the pet does with it. */
const FINDS = {
  wreck_chest: ['wreck', liftChest],
  lift_chest: ['chest', liftChest],
  open_chest: ['chest', openChest],
} as const;

interface Glints extends Prop {
  pool: InstancePool;
}

function makeGlints(): Glints {
  const pool = swarm(solid(8), glint, 8);
  return { object: pool.mesh, pool };
}

const { sin, cos, max, PI } = Math;

function twinkle({ pool }: Glints, seconds: number, { glints, moving }: Caps): void {
  fly(pool, glints, (i) => {
    const bright = max(0, sin(2.3 * seconds + 1.7 * i));
    if (bright <= 0.15) return null;
    const angle = (2 * PI * i) / glints + (moving ? 0.15 * seconds : 0);
    const radius = 0.9 + 0.5 * (i % 3);
    const size = 0.06 + 0.16 * bright;
    const place = at(radius * cos(angle), 0.06 + 0.1 * bright + size, radius * sin(angle), size);
    place.scale.y = 2 * size;
    place.rotation.set(0, moving ? 2 * seconds + i : i, 0);
    return place;
  });
}

const isDig = (task: PetTask | null) => task?.activity === 'treasure' || task?.kind === 'treasure';

export function createTreasureKit(quality: Quality): TreasureKit {
  const caps = CAPS[quality];
  const finds = new Map<string, { find: (typeof FINDS)[keyof typeof FINDS]; start: number }>();
  const props = createAttachments({
    hat: ['head', makeHat],
    shovel: ['hand', makeShovel],
    telescope: ['body', makeTelescope],
    site: ['root', makeSite],
    glints: ['root', makeGlints],
    wreck: ['root', makeFind(true)],
    chest: ['root', makeFind(false)],
  });

  /** False when there is none, or no longer. */
  function showFind(parts: PetParts, key: string, seconds: number, near: boolean): boolean {
    const found = finds.get(key);
    // It may have begun between two frames.
    const age = found ? seconds - found.start : FIND;
    if (!found || age < -1 || age >= FIND) {
      finds.delete(key);
      props.drop(parts, 'wreck', 'chest');
      return false;
    }
    const [chest, pose] = found.find;
    props.drop(parts, chest === 'wreck' ? 'chest' : 'wreck');
    pose(parts, props.hang(parts, chest), max(0, age), near, caps);
    return true;
  }

  return {
    pose(parts, key, task, { seconds, serverMs, near }, hint) {
      if (hint && near) twinkle(props.hang(parts, 'glints'), seconds, caps);
      else props.drop(parts, 'glints');
      if (showFind(parts, key, seconds, near)) return;
      if (!isDig(task)) {
        props.drop(parts, 'hat', 'shovel', 'telescope', 'site');
        return;
      }
      props.hang(parts, 'hat');
      const [shovel, telescope] = [props.hang(parts, 'shovel'), props.hang(parts, 'telescope')];
      const site = props.hang(parts, 'site');
      dig(parts, { shovel, telescope, site }, spanOf(task!.startedAt, task!.endsAt, serverMs), serverMs, near, caps);
    },

    celebrate(key, action, seconds) {
      finds.set(key, { find: lookup(FINDS, action, FINDS.open_chest), start: seconds });
    },

    forget(key, parts) {
      finds.delete(key);
      props.drop(parts);
    },

    dispose: () => finds.clear(),
  };
}
