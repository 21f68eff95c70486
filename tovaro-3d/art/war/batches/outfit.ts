/**
 * What a batch makes of a model: one shape for each of its materials, which listens to the instances, and the names of
 * what it wants to hear.
 */

import {
  BufferAttribute,
  BufferGeometry,
  type Material,
  Matrix4,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { copyMaterial, derive, inject } from '../../../core/material.ts';
import { set } from '../../../core/set.ts';
import { battleMaterial, legEncode } from '../skins/battle-material.ts';
import { teamMaterial, variants } from '../skins/looks.ts';
import { movedBy, withSteps } from '../skins/motion.ts';
import { constant } from '../skins/troop-models.ts';

/** The attributes that tell one soldier from another, and their numbers of floats. No phone has room for one more. */
const SOLDIER = { aPhase: 1, aQual: 1, aTeam: 3, aFur: 3, aHit: 1, aWpn: 1, aAtkM: 1 };

/** The parts that figures move. No model has more than two of them, and phones have no room for a third. */
const MOVING = ['arm', 'ram', 'ladder', 'gun', 'doors', 'armR', 'armL'];

const REST = new Matrix4();

/** A part that moves: the place of its hinge, and the way back from there. */
export interface Limb {
  name: string;
  hinge: Matrix4;
  back: Matrix4;
}

export interface Outfit {
  looks: { geometry: BufferGeometry; material: Material }[];
  /** Attributes of the instances, and their numbers of floats. */
  wants: Record<string, number>;
  limbs: Limb[];
  /** The way of one cycle of its legs, for soldiers. */
  stride: number;
}

/** Meshes and instances take turns in one picture: each kind needs a material of its own. */
export const instancedMaterial = variants(copyMaterial);

const hasMap = (material: Material) => Boolean((material as MeshStandardMaterial).map);

/** The attributes for the rows of each limb's matrix. */
export const LIMB_ROWS = [1, 2].map((limb) => ['x', 'y', 'z'].map((row) => `aLimb${limb}${row}`));

/** The variants that move one limb, and two. */
const posedMaterials = [1, 2].map((count) => {
  const limbs = LIMB_ROWS.slice(0, count);
  const moves = limbs.map((rows, i) => `if (aLimb == ${i + 1}.0) return vec3(${rows.map((row) => `dot(${row}, p)`)});`);
  const declared = `attribute vec4 ${limbs.flat()};
vec3 posed(vec4 p) {
  ${moves.join('\n  ')}
  return p.xyz;
}`;
  return variants((base: Material) =>
    derive(base, `limbs ${count}`, (shader) => {
      const limb = hasMap(base) ? 'attribute float aLimb;' : '#define aLimb uv.x';
      const head = inject(shader.vertexShader, '#include <common>', `${limb}\n${declared}`);
      const normals = '#include <beginnormal_vertex>';
      const turned = inject(head, normals, 'objectNormal = posed(vec4(objectNormal, 0.0));');
      shader.vertexShader = inject(turned, '#include <begin_vertex>', 'transformed = posed(vec4(transformed, 1.0));');
    }),
  );
});

/**
 * The variant for the fallen, who lie still and fade away. Soldiers have no room for an opacity of their own: it
 * takes the place of their phase.
 */
const fadeMat = variants((base: Material) => {
  const opacity = movedBy(base).motion ? 'aPhase' : 'aFade';
  const still = { time: 'float t = 0.0;\nph = 0.0;' };
  const faded = withSteps(base, `quilFade ${opacity}`, still, (shader) => {
    const declared = `${opacity === 'aFade' ? 'attribute float aFade;\n' : ''}varying float vFade;`;
    const vertex = inject(shader.vertexShader, '#include <common>', declared);
    shader.vertexShader = inject(vertex, '#include <begin_vertex>', `vFade = ${opacity};`);
    const fragment = inject(shader.fragmentShader, '#include <common>', 'varying float vFade;');
    shader.fragmentShader = inject(fragment, '#include <dithering_fragment>', 'gl_FragColor.a *= vFade;');
  });
  return set(faded, { transparent: true });
});

/** The variant of a material that listens to instances, and what it asks them. */
function listener(base: Material, geometry: BufferGeometry, limbs: number, fading: boolean) {
  const soldier = movedBy(base).motion !== undefined;
  // Engines and far soldiers have no more than a team.
  const cloth = hasMap(base) && base.vertexColors;
  const material = soldier ? battleMaterial(base) : cloth ? teamMaterial(base) : instancedMaterial(base);
  const wants: Record<string, number> = {
    ...(soldier && SOLDIER),
    ...((cloth || geometry.hasAttribute('aTeam')) && { aTeam: 3 }),
    ...(geometry.hasAttribute('aRig') && { aGait: 4 }),
    ...(fading && !soldier && { aFade: 1 }),
  };
  for (const row of LIMB_ROWS.slice(0, limbs).flat()) wants[row] = 4;
  if (fading) return { material: fadeMat(material), wants };
  return { material: limbs > 0 ? posedMaterials[limbs - 1]!(material) : material, wants };
}

/** A geometry with buffers of its own on the GPU, whose numbers are those of another. */
function sameNumbers(geometry: BufferGeometry): BufferGeometry {
  const same = new BufferGeometry();
  const again = ({ array, itemSize, normalized }: BufferAttribute) => new BufferAttribute(array, itemSize, normalized);
  for (const [name, attribute] of Object.entries(geometry.attributes))
    same.setAttribute(name, attribute instanceof BufferAttribute ? again(attribute) : attribute.clone());
  if (geometry.index) same.setIndex(again(geometry.index));
  same.boundingBox = geometry.boundingBox?.clone() ?? null;
  same.boundingSphere = geometry.boundingSphere?.clone() ?? null;
  return same;
}

/** Takes all meshes of a model but those that are hidden or show its own effects. The fallen move no limb. */
export function* outfit(template: Object3D, fading = false): Generator<void, Outfit> {
  template.updateWorldMatrix(true, true);
  const home = template.matrixWorld.clone().invert();
  const limbs: Limb[] = [];
  const meshes: [Mesh, limb: number][] = [];
  const walk = (object: Object3D, limb: number): void => {
    if ((object as Mesh).geometry) meshes.push([object as Mesh, limb]);
    for (const child of object.children) {
      const { part, fx } = child.userData;
      if (!child.visible || fx !== undefined) continue;
      if (fading || !MOVING.includes(part)) {
        walk(child, limb);
        continue;
      }
      const hinge = home.clone().multiply(child.matrixWorld);
      walk(child, limbs.push({ name: part, hinge, back: hinge.clone().invert() }));
    }
  };
  walk(template, 0);

  const shapes = new Map<Material, BufferGeometry[]>();
  for (const [{ geometry, material, matrixWorld }, limb] of meshes) {
    const place = home.clone().multiply(matrixWorld);
    const own = place.equals(REST) ? sameNumbers(geometry) : geometry.clone().applyMatrix4(place);
    own.userData = {};
    const [base] = [material].flat() as [Material];
    shapes.set(base, [...(shapes.get(base) ?? []), constant(own, 'aLimb', [limb])]);
    yield;
  }

  const wants = {};
  const looks: Outfit['looks'] = [];
  let stride = 0;
  for (const [base, list] of shapes) {
    const geometry = list.length > 1 ? mergeGeometries(list) : list[0]!;
    // Every program keeps a place for `uv`, also where no picture needs it; what moves in its shader may.
    if (!hasMap(base) && !base.userData.uv) geometry.setAttribute('uv', geometry.getAttribute('aLimb'));
    if (!hasMap(base) || limbs.length === 0) geometry.deleteAttribute('aLimb');
    const { material, wants: own } = listener(base, geometry, limbs.length, fading);
    Object.assign(wants, own);
    if ('aAtkM' in own) {
      const part = geometry.getAttribute('aPart');
      if (part) geometry.setAttribute('aPart', part.clone());
      stride = legEncode(geometry);
    }
    looks.push({ geometry, material });
    yield;
  }
  return { looks, wants, limbs, stride };
}
