/** Puts a little dragon into the sprite rig: it takes over sword and shield, and the sprite's body is hidden. */

import type { Vec3 } from '../../../core/pieces.ts';
import { BODY } from '../body/dragon-parts.ts';
import { BODY_RADII, SHIELD_SPLAY } from '../sprite/build.ts';
import { group } from '../sprite/forms.ts';
import type { DragonDress, PetBodyParts, SpriteRig } from '../types.ts';

/** How large a dragon stands in the sprite rig; a finished look shrinks the rig by the same. */
export const DRAGON_IN_RIG = 1.6;
/** The sprite's body, as large as the dragon's; what was made for the one then fits the other. */
const MOUNT: Vec3 = [BODY[0] / BODY_RADII[0], BODY[1] / BODY_RADII[1], BODY[2] / BODY_RADII[2]];

export function dressDragon(rig: SpriteRig, dragon: PetBodyParts): DragonDress {
  for (const child of rig.root.children) child.visible = false;
  dragon.root.scale.setScalar(DRAGON_IN_RIG);
  rig.root.add(dragon.root);
  const mount = group(dragon.root, [0, -0.074, 0], [0, 0, 0], MOUNT);
  // A dragon's arms are shorter than a sprite's: from here the sword's grip lies in one paw, the shield before
  // the other and clear of the ground.
  const weaponHand = group(mount, [0.64, 1.17, 0.03], [0, 0, -0.15]);
  const shieldHand = group(mount, [-0.7, 1.08, -0.08], [0, 0, 0.15 - 0.6 * SHIELD_SPLAY]);
  weaponHand.add(rig.weaponG);
  shieldHand.add(rig.shieldG);
  return { dragon, mount, weaponHand, shieldHand };
}
