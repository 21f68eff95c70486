/** Horses and elephants without riders, as the stables keep them, and their young. */

import { BufferAttribute, type BufferGeometry } from 'three';
import { Kept } from '../../../core/kept.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { elephantGeo } from './elephant.ts';
import { horseBody, warHorse } from './horse.ts';
import { recipe } from './recipe.ts';

const TEAM = 0x2a8a3a;
const MANE = 0x3a2414;

const made = new Kept<BufferGeometry>(80);

/** `variant` is "war", "wild", "foal" or a plain animal; every kind but "horse" is an elephant. */
export function mountShape(kind: string, variant: string, lv = 3, team = TEAM, lod = 0): BufferGeometry {
  return made.get([kind, variant, lv, team, lod].join(':'), () => {
    // At its size, near detail would not show.
    const detail = variant === 'foal' ? 1 : lod;
    const geometry = kind === 'horse' ? horse(variant, lv, team, detail) : elephant(variant, lv, team, detail);
    const corners = geometry.getAttribute('position').count;
    geometry.setAttribute('aPhase', new BufferAttribute(new Float32Array(corners), 1));
    return geometry;
  });
}

function horse(variant: string, lv: number, team: number, lod: number): BufferGeometry {
  const k = recipe(lod, lv, team);
  if (variant === 'war') warHorse(k);
  else if (variant === 'wild') horseBody(k, 0xc49a62, MANE, 0x5a3a24, true);
  else horseBody(k, 0xa8784a, MANE, 0, true);
  const geometry = k.b.done();
  if (variant === 'foal')
    rejuvenate(geometry, { head: [0, 1.72, 0.98], near: 0.5, bigger: 1.4, legs: 0.82, longer: 1.18 });
  return geometry;
}

function elephant(variant: string, lv: number, team: number, lod: number): BufferGeometry {
  const young = variant === 'foal';
  const geometry = elephantGeo(lod, lv, team, { tack: variant === 'war', riders: false, tusks: !young });
  if (young) rejuvenate(geometry, { head: [0, 1.38, 1], near: 0.75, bigger: 1.3, legs: 0.75, longer: 1.12 });
  return geometry;
}

interface Youth {
  /** Everything so near to the head's middle grows by a factor. */
  head: Vec3;
  near: number;
  bigger: number;
  /** What is below this height becomes longer by a factor, and lifts the rest. */
  legs: number;
  longer: number;
}

/** Of what it then is, so much is left. */
const YOUNG = 0.6;

/** Gives a grown animal a young one's shape, in place. */
function rejuvenate(geometry: BufferGeometry, { head, near, bigger, legs, longer }: Youth): void {
  const places = geometry.getAttribute('position');
  for (let i = 0; i < places.count; i++) {
    const from = [places.getX(i) - head[0], places.getY(i) - head[1], places.getZ(i) - head[2]] as const;
    const away = Math.hypot(...from) / near;
    const weight = away < 1 ? Math.min(1, (1 - away) / 0.3) : 0;
    const grown = (bigger - 1) * weight;
    const y = places.getY(i) + from[1] * grown;
    const lifted = Math.min(y, legs) * (longer - 1);
    places.setXYZ(
      i,
      YOUNG * (places.getX(i) + from[0] * grown),
      YOUNG * (y + lifted),
      YOUNG * (places.getZ(i) + from[2] * grown),
    );
  }
  geometry.computeBoundingBox();
  geometry.computeBoundingSphere();
}
