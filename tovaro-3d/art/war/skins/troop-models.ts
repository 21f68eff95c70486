/** Soldiers and generals in their materials, from near and from far. */

import { BufferAttribute, type BufferGeometry, Mesh, type WebGLRenderer } from 'three';
import { finish } from '../../../core/frame.ts';
import { Kept } from '../../../core/kept.ts';
import { linearRgb } from '../../../core/outside.ts';
import { shapeGeneral } from '../troops/general.ts';
import type { SoldierKind } from '../troops/kinds.ts';
import type { Shaping } from '../troops/recipe.ts';
import { troopShape } from '../troops/troops.ts';
import { type Impostor, impostorGeo } from './impostor.ts';
import { SENT_TEAM } from './looks.ts';
import { troopMaterial } from './troop-material.ts';

function triCount(geometry: BufferGeometry): number {
  return (geometry.index?.count ?? geometry.getAttribute('position').count) / 3;
}

/** Gives every corner the same value, which a batch replaces by one for each instance. */
export function constant(geometry: BufferGeometry, name: string, value: readonly number[]): BufferGeometry {
  const { count } = geometry.getAttribute('position');
  const values = new Float32Array(count * value.length);
  if (value.some((one) => one !== 0)) for (let i = 0; i < count; i++) values.set(value, i * value.length);
  return geometry.setAttribute(name, new BufferAttribute(values, value.length));
}

/** A soldier for batches, on the geometry and the material that all of its kind share. */
export function troopModel(kind: SoldierKind, lv: number, lod: number, team: number, low = false): Mesh {
  return new Mesh(troopShape(kind, lod, lv, team), troopMaterial(low));
}

const generals = new Kept<BufferGeometry>(48);

export function generalModel(team: number, fur?: number, low = false) {
  const geometry = generals.get(`${team}:${fur ?? ''}`, () => finish(general(team, fur)));
  return { mesh: new Mesh(geometry, troopMaterial(low)), tris: triCount(geometry) };
}

function* general(team: number, fur?: number): Shaping {
  return constant(yield* shapeGeneral(team, fur), 'aPhase', [0]);
}

/** Makes one in small portions, so that `troop2General` has it at hand. */
export function* prepareGeneral(team: number, fur?: number): Generator<void, void> {
  const geometry = yield* general(team, fur);
  generals.get(`${team}:${fur ?? ''}`, () => geometry);
}

/** By kind and level: one picture serves all teams. */
const impostors = new WeakMap<WebGLRenderer, Map<string, Impostor>>();

/** The far soldier, two triangles. A batch may give each instance a team colour of its own as `aTeam`. */
export function troop2Impostor(renderer: WebGLRenderer, kind: SoldierKind, lv: number, team: number): Mesh {
  const known = impostors.get(renderer) ?? new Map<string, Impostor>();
  impostors.set(renderer, known);
  const key = `${kind}:${lv}`;
  let impostor = known.get(key);
  if (!impostor) {
    impostor = impostorGeo(troopShape(kind, 0, lv, SENT_TEAM), troopMaterial(true), renderer);
    known.set(key, impostor);
  }
  return new Mesh(constant(impostor.geo.clone(), 'aTeam', linearRgb(team)), impostor.mat);
}
