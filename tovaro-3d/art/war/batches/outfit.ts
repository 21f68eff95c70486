/**
 * What a batch makes of a model: for each of its meshes a shape of its own, a material that listens to the instances,
 * and the names of what it wants to hear.
 */

import {
  type BufferGeometry,
  type Material,
  Matrix4,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
} from 'three';
import { copyMaterial, inject } from '../../../core/material.ts';
import { battleMaterial, legEncode } from '../skins/battle-material.ts';
import { teamMaterial, variants } from '../skins/looks.ts';
import { movedBy, withSteps } from '../skins/motion.ts';

/** The attributes that tell one soldier from another, and their numbers of floats. No phone has room for one more. */
const SOLDIER = { aPhase: 1, aQual: 1, aTeam: 3, aFur: 3, aHit: 1, aWpn: 1, aAtkM: 1 };

export interface Outfit {
  geometry: BufferGeometry;
  material: Material;
  wants: Record<string, number>;
  /** The part that moves the mesh, "" for the rigid body, and where it hinges. */
  part: string;
  pivot: Matrix4;
  /** The way of one cycle of its legs, for soldiers. */
  stride: number;
}

/** Meshes and instances take turns in one picture: each kind needs a material of its own. */
export const instancedMaterial = variants(copyMaterial);

/**
 * The variant for the fallen, who lie still and fade away. Soldiers have no room for an opacity of their own: it
 * takes the place of their phase.
 */
export const fadeMat = variants((base: Material) => {
  const opacity = movedBy(base).motion ? 'aPhase' : 'aFade';
  const still = { time: 'float t = 0.0;\nph = 0.0;' };
  const faded = withSteps(base, `quilFade ${opacity}`, still, (shader) => {
    const declared = `${opacity === 'aFade' ? 'attribute float aFade;\n' : ''}varying float vFade;`;
    const vertex = inject(shader.vertexShader, '#include <common>', declared);
    shader.vertexShader = inject(vertex, '#include <begin_vertex>', `vFade = ${opacity};`);
    const fragment = inject(shader.fragmentShader, '#include <common>', 'varying float vFade;');
    shader.fragmentShader = inject(fragment, '#include <dithering_fragment>', 'gl_FragColor.a *= vFade;');
  });
  return Object.assign(faded, { transparent: true });
});

function wear({ geometry, material }: Mesh, fading: boolean): Pick<Outfit, 'material' | 'wants'> {
  const [base] = [material].flat() as [MeshStandardMaterial];
  const soldier = movedBy(base).motion !== undefined;
  // Engines and far soldiers have no more than a colour.
  const cloth = base.map && base.vertexColors;
  const own = soldier ? battleMaterial(base) : cloth ? teamMaterial(base) : instancedMaterial(base);
  const wants = {
    ...(soldier && SOLDIER),
    ...((cloth || geometry.hasAttribute('aTeam')) && { aTeam: 3 }),
    ...(geometry.hasAttribute('aRig') && { aGait: 4 }),
    ...(fading && !soldier && { aFade: 1 }),
  };
  return { material: fading ? fadeMat(own) : own, wants };
}

const still = new Matrix4();

/** All meshes of a model but those that are hidden or show its own effects. */
export function outfits(template: Object3D, fading = false): Outfit[] {
  template.updateWorldMatrix(true, true);
  const home = template.matrixWorld.clone().invert();
  const found: Outfit[] = [];
  const walk = (object: Object3D, part: string, pivot: Matrix4): void => {
    const mesh = object as Mesh;
    if (mesh.isMesh) {
      const geometry = mesh.geometry.clone();
      geometry.userData = {};
      const place = pivot.clone().invert().multiply(home).multiply(mesh.matrixWorld);
      if (!place.equals(still)) geometry.applyMatrix4(place);
      const worn = wear(mesh, fading);
      found.push({ geometry, ...worn, part, pivot, stride: 'aAtkM' in worn.wants ? legEncode(geometry) : 0 });
    }
    for (const child of object.children) {
      const { part: own, fx } = child.userData;
      if (!child.visible || fx !== undefined) continue;
      if (own === undefined) walk(child, part, pivot);
      else walk(child, own, home.clone().multiply(child.matrixWorld));
    }
  };
  walk(template, '', still);
  return found;
}
