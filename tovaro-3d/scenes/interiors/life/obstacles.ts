/** What the pet keeps clear of in its home besides the pieces that the player has placed. */

import { Vector3 } from 'three';
import type { Footprint } from '../furnish/context.ts';
import { layoutFor } from '../furnish/layout.ts';
import type { Home } from '../home/home.ts';
import type { Prop, RoomSize } from '../kit/kit.ts';

const DOOR = 1.3;

/** The front wall beside the door: the pet goes out into the yard through the middle. */
function frontWall({ W, D }: RoomSize): Footprint[] {
  const w = W / 2 - DOOR / 2;
  return [-1, 1].map((side) => ({ id: 'front_wall', x: (side * (W / 2 + DOOR / 2)) / 2, z: D / 2, w, d: 0.2, rot: 0 }));
}

/** The house's own furniture, with what it only has because the player owns it. */
export function fixedObstacles(home: Home, props: readonly Prop[]): Footprint[] {
  const known = layoutFor(home.level).fixed;
  const others = props
    .filter(({ id }) => !known.some((one) => one.id === id))
    .map(({ id, place: { bounds }, object: { position } }) => {
      const [{ x, z }, size] = [bounds.getCenter(new Vector3()).add(position), bounds.getSize(new Vector3())];
      return { id, x, z, w: size.x, d: size.z, rot: 0 };
    });
  return [...known.filter(({ rug }) => !rug), ...others, ...frontWall(home)];
}
