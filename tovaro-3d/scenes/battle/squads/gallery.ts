/**
 * `?model=commander` shows what commanders do, a line for each weapon and from left to right as time passes. `act` is
 * "fight", "march", "hit", "hurt", "cheer", or a skill such as "puff"; `from` and `to` are its seconds.
 */

import { Matrix4, Vector3 } from 'three';
import { createModels } from '../../../art/war/batches/models.ts';
import { soldierKind } from '../../../art/war/troops/kinds.ts';
import type { GalleryModels } from '../../../core/gallery.ts';
import { skillOf } from '../fight/skill-kinds.ts';
import { NEVER, type PetWeapon, type SoldierSlot } from '../squad.ts';
import type { Actor } from './commander-acts.ts';
import { actOf } from './commander-pose.ts';

const PETS: readonly [PetWeapon, unknown][] = [
  ['sword', { form: 'dragon', gear: { weapon: 'epic', shield: 'rare' } }],
  ['sword', { form: 'sprite', gear: { weapon: 'fine' } }],
  ['wand', { form: 'sprite', worn: ['magic_wand'] }],
  ['ball', { form: 'sprite', worn: ['soft_ball'] }],
  ['none', { form: 'dragon' }],
  ['bow', { form: 'sprite' }],
];
const COLOURS = ['pink', 'blue', 'gold', 'green', 'red', 'white'];
const COLUMNS = 9;

export const models: GalleryModels = {
  commander({ quality, renderer, num, word }) {
    const models = createModels(quality, renderer);
    const act = word('act', 'fight');
    const [from, to, kind] = [num('from', 0), num('to', 1 / 0.95), soldierKind(word('kind', ''))];
    const known = ['fight', 'march', 'hit', 'hurt', 'cheer'].includes(act);
    const actor = (weapon: PetWeapon): Actor => ({
      state: act === 'fight' ? 'fight' : 'idle',
      weapon,
      armed: act === 'fight' ? 1 : 0,
      joy: act === 'cheer' ? 1 : 0,

      walked: 0,
      walking: act === 'march' ? 1 : 0,
      castAt: known ? NEVER : 0,
      castSkill: skillOf(act),
      hurtAt: act === 'hurt' ? 0 : null,
      knockedAt: act === 'hit' ? 0 : NEVER,
      knockForce: 1,
      blockAt: NEVER,
      chargeAt: NEVER,
    });
    const [place, size] = [new Matrix4(), new Vector3()];
    for (const [row, [weapon, look]] of PETS.entries()) {
      const batch = models.generalBatch(weapon === 'bow' ? 'archer' : kind, COLUMNS, false, look, COLOURS[row]);
      const u = actor(weapon);
      for (let i = 0; i < COLUMNS; i++) {
        const t = from + (i / COLUMNS) * (to - from);
        if (act === 'march') u.walked = t;
        const { x, y, z, yaw, pitch, width, height, arms } = actOf(u, { troop: kind, phase: 0 } as SoldierSlot, t);
        place.makeRotationY(yaw + num('turn', 0.6)).multiply(new Matrix4().makeRotationX(pitch));
        place
          .scale(size.set(width, height, width))
          .setPosition(1.9 * (i - (COLUMNS - 1) / 2) + x, y, 2.2 * (row - 2.5) + z);
        batch.set(batch.alloc(), place, arms);
      }
    }
    models.commit();
    return models.root;
  },
};
