/** The materials that soldiers, mounts and engines wear. */

import { MeshLambertMaterial, MeshStandardMaterial, Vector2 } from 'three';
import { shared } from '../../../core/dispose.ts';
import { troopAtlas } from '../atlas.ts';
import { withMotion } from './motion.ts';

type Surface = MeshLambertMaterial | MeshStandardMaterial;

function surface(low: boolean): Surface {
  const atlas = troopAtlas();
  if (low) return new MeshLambertMaterial({ map: atlas.map, vertexColors: true });
  return new MeshStandardMaterial({
    map: atlas.map,
    normalMap: atlas.normal,
    normalScale: new Vector2(0.9, 0.9),
    roughnessMap: atlas.orm,
    metalnessMap: atlas.orm,
    roughness: 1,
    metalness: 1,
    vertexColors: true,
  });
}

/** A material with a clock of its own, in `userData.uniforms`. The low tier's stands still. */
export function ownTroopMaterial(low: boolean): Surface {
  return withMotion(surface(low), low ? 'troop2L' : 'troop2H', !low);
}

const made = new Map<string, Surface>();

function once(key: string, make: () => Surface): Surface {
  let material = made.get(key);
  if (!material) made.set(key, (material = shared(make())));
  return material;
}

/** The one that all troops of a tier share: one clock moves them all. */
export const troopMaterial = (low = false) => once(`troop ${low}`, () => ownTroopMaterial(low));

/** The surface of troops for what stands still or moves by itself: engines, carts and herds. */
export const atlasMaterial = (low = false) => once(`atlas ${low}`, () => surface(low));
