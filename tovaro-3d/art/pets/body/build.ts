/**
 * The little dragon: a white ball of a body with big glossy eyes, gold horns and whiskers, small wings, a
 * curled tail and a pearl that circles above its head. Its accents take the colour of the egg it came from.
 */

import { Group, type Material, type Mesh, Vector3 } from 'three';
import { finish } from '../../../core/frame.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { blob, dome, group, patch, put, ring, times } from '../sprite/forms.ts';
import type { BuilderKit, EggColor, PetBodyParts } from '../types.ts';
import { type Coats, coats } from './coats.ts';
import {
  addPearl,
  BODY,
  buildBelly,
  buildFins,
  buildHorn,
  buildTail,
  buildWhisker,
  buildWing,
} from './dragon-parts.ts';

const pair = <T>(make: (side: -1 | 1) => T): [T, T] => [make(-1), make(1)];

/** An ellipsoid given by a radius and its stretch. */
function ball(kit: BuilderKit, parent: Group, material: Material, radius: number, at: Vec3, stretch: Vec3): Mesh {
  return blob(kit, parent, material, times(stretch, radius), at);
}

const EYE: Vec3 = [0.13, 0.153, 0.0715];

/** A light that lies on the round of an eye. */
function addGlint(kit: BuilderKit, eye: Group, coat: Coats, radius: number, x: number, y: number): void {
  const [width, height, depth] = EYE;
  const z = depth * Math.sqrt(1 - (x / width) ** 2 - (y / height) ** 2);
  const out = new Vector3(x / width ** 2, y / height ** 2, z / depth ** 2).normalize();
  const turn: Vec3 = [Math.atan2(-out.y, out.z), Math.asin(out.x), 0];
  dome(kit, eye, coat.shine, [radius, radius, 0.4 * radius], [x, y, z - 0.1 * radius], turn);
}

function buildEye(kit: BuilderKit, root: Group, coat: Coats, side: number): Group {
  // Turned out and up, so that it lies on the round of the face.
  const eye = group(root, [0.2 * side, 0.64, 0.535], [-0.14, 0.26 * side, 0]);
  dome(kit, eye, coat.dark, EYE);
  coat.iris.forEach((iris, i) => {
    put(
      eye,
      patch(kit, 0.85 - 0.25 * i, 0.5 - 0.18 * i, 0.62 + 0.16 * i, 0.14),
      iris,
      [0, 0, 0],
      times(EYE, 1.04 + 0.03 * i),
    );
  });
  addGlint(kit, eye, coat, 0.04, 0.035, 0.055);
  addGlint(kit, eye, coat, 0.02, -0.035, -0.04);
  return eye;
}

export const buildPet = (...args: Parameters<typeof shapePet>): PetBodyParts => finish(shapePet(...args));

/** Builds a pet's body in small portions. */
export function* shapePet(kit: BuilderKit, color: EggColor): Generator<void, PetBodyParts> {
  const coat = coats(kit, color);
  const root = new Group();
  const body = put(root, kit.sphere, coat.white, [0, 0.56, 0], BODY);
  put(root, patch(kit, 0.5, 0.36, -1.12, 0.5), coat.accent, [0, 0.56, 0], times(BODY, 1.025), [0, 0, 0.1]);
  pair((side) => ball(kit, root, coat.accent, 0.22, [0.585 * side, 0.56, 0], [0.28, 1, 1]));
  yield;
  const eyes = pair((side) => buildEye(kit, root, coat, side));
  yield;
  pair((side) => dome(kit, root, coat.blush, [0.075, 0.041, 0.03], [0.37 * side, 0.48, 0.44], [0, 0.6 * side, 0]));
  put(root, ring(kit, 0.055, 0.016, Math.PI, 0.5), coat.dark, [0, 0.5, 0.57], 1, [0, 0, Math.PI]);
  const paws = pair((side) => ball(kit, root, coat.white, 0.14, [0.56 * side, 0.38, 0.22], [0.8, 1, 0.8]));
  const feet = pair((side) => ball(kit, root, coat.accent, 0.15, [0.24 * side, 0.07, 0.18], [1, 0.55, 1.25]));

  yield;
  const horns = pair((side) => buildHorn(kit, root, coat, side));
  yield;
  const whiskers = pair((side) => buildWhisker(kit, root, coat, side));
  yield;
  const wings = pair((side) => buildWing(kit, root, coat, side));
  yield;
  buildFins(kit, root, coat);
  yield;
  const tail = buildTail(kit, root, coat);
  yield;
  buildBelly(kit, root, coat);
  yield;
  const orb = addPearl(kit, root);
  return { root, body, eyes, paws, feet, blinkAt: 2, dragon: { horns, whiskers, wings, tail, orb } };
}
