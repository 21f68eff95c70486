/*
 * Builds moving exhibits for the gallery: a ride by itself, a pet as scenes pose it, and a general
 * drawn from instanced pools. Each builder makes its object once, and its `update` reads the
 * speed, walk or raise numbers again on each call. Poses come straight from `t`, with nothing
 * added up between calls, so the same `t` and numbers give the same step. `rideModels` gathers the
 * builders under the names the gallery asks for.
 */
import { Group, InstancedMesh, Matrix4, type Mesh } from 'three';
import { borrowGeometry } from '../../core/dispose.ts';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { addGaitAttr, writeGait } from './gait.ts';
import { RIDE_IDS, type RideId, rideGaitMesh, rideIdOf } from './rides/rides.ts';
import { buildLookRig } from './rig.ts';
import { lookGaitT, lookRideTemplate, lookTemplate, type TemplateData } from './templates.ts';
import type { PetLook } from './types.ts';

/** `walk` from 0 to 1; `t` seconds at one tile a second. */
function ride(id: RideId, { quality, num }: ExhibitParams): Exhibit {
  const time = { value: 0 };
  const made = rideGaitMesh(id, quality, time);
  const object = new Group().add(made.g);
  made.g.position.y = made.seatY;
  return {
    object,
    update(t) {
      // `rideGaitMesh` was given this same object, so its value must be written in place; a new
      // object here would not reach it.
      time.value = t;
      made.setGait(t * num('speed', 1), num('walk', 1), 0.3);
    },
  };
}

/** The look that the words of an address describe. */
export function lookIn({ word }: ExhibitParams): PetLook {
  // `worn` splits at a space, a plus or a dot: `tech_coat.sneakers` gives two ids. Unknown ids are
  // not sorted out here; `lookOf` does that.
  return {
    form: word('form', 'dragon'),
    color: word('color', 'sky'),
    worn: word('worn', '').split(/[ +.]/),
    gear: { weapon: word('weapon', ''), shield: word('shield', ''), crown: word('crown', '') },
  };
}

/** A pet as scenes pose it. `raise` turns its right arm. */
function rig(params: ExhibitParams): Exhibit {
  const parts = buildLookRig(lookIn(params), undefined, params.quality);
  return {
    object: parts.root,
    update(t) {
      // Radians. The minus sign swings a hanging arm forward, to +z, where the pet faces.
      parts.armR.rotation.x = -params.num('raise', 0);
      parts.tail.rotation.y = 0.3 * Math.sin(2 * t);
    },
  };
}

/** A general as marches draw it, in a pool of instances; `ride` mounts it. */
function general(params: ExhibitParams): Exhibit {
  const ride = rideIdOf(params.word('ride', ''));
  const look = lookIn(params);
  const template = ride
    ? lookRideTemplate(look, undefined, params.quality, 1, ride)
    : lookTemplate(look, undefined, params.quality, 1);
  const { stride } = template.userData as TemplateData;
  const object = new Group();
  const gaits = (template.children as Mesh[]).map(({ geometry, material }) => {
    // `addGaitAttr` puts `aGait` on the geometry, so each pool needs a geometry object of its own.
    const pool = new InstancedMesh(borrowGeometry(geometry), material, 1);
    pool.setMatrixAt(0, new Matrix4());
    object.add(pool);
    return addGaitAttr(pool);
  });
  return {
    object,
    update(t) {
      lookGaitT.value = t;
      for (const gait of gaits) {
        // With `speed=1.5` and `walked=4`, two seconds give a distance of 7. `walk=0` stills the
        // legs, but the distance goes on growing unless `speed` is 0 too.
        writeGait(gait.array, 0, t * params.num('speed', 1) + params.num('walked', 0), params.num('walk', 1), stride);
        gait.needsUpdate = true;
      }
    },
  };
}

export const rideModels: GalleryModels = {
  ...Object.fromEntries(RIDE_IDS.map((id) => [id, (params: ExhibitParams) => ride(id, params)])),
  rig,
  general,
};
