/** The few materials all baked pets and rides share, and how a part's own material becomes its colour. */

import { Color, DoubleSide, type Material, MeshLambertMaterial, MeshStandardMaterial } from 'three';
import { shared } from '../core/dispose.ts';
import { derive, hook, inject } from '../core/material.ts';
import type { Quality } from '../model/types.ts';

/** Lets the surface shine in its own colour, so that pets stay cheerful at night and in shadow. */
function selfLit<M extends Material>(material: M, strength: number): M {
  return hook(material, `self-lit ${strength}`, (shader) => {
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <emissivemap_fragment>',
      `#ifdef USE_COLOR
totalEmissiveRadiance += vColor.rgb * ${strength.toFixed(2)};
#endif`,
    );
  });
}

export interface PetMaterials {
  solid: Material;
  /** Thin and translucent. */
  wing: Material;
}

/** A wing never covers itself, so one pass will do for both its sides. */
const THIN = { vertexColors: true, side: DoubleSide, transparent: true, opacity: 0.9, forceSinglePass: true };

const diffuse: PetMaterials = {
  solid: shared(selfLit(new MeshLambertMaterial({ vertexColors: true }), 0.32)),
  wing: shared(selfLit(new MeshLambertMaterial(THIN), 0.3)),
};
const glossy: PetMaterials = {
  solid: shared(selfLit(new MeshStandardMaterial({ vertexColors: true, roughness: 0.38, metalness: 0.04 }), 0.3)),
  wing: shared(selfLit(new MeshStandardMaterial({ ...THIN, roughness: 0.4 }), 0.28)),
};

export function matsOf(tier: Quality): PetMaterials {
  return tier === 'low' ? diffuse : glossy;
}

const skins = new Map<Material, Material>();

/** Every corner of a pet moves with one joint alone: three reads four from the bones' texture unless told so. */
const ONE_BONE = `#ifdef USE_SKINNING
mat4 boneMatX = getBoneMatrix( skinIndex.x );
mat4 boneMatY = boneMatX;
mat4 boneMatZ = boneMatX;
mat4 boneMatW = boneMatX;
#endif`;

/** The same material for skinned meshes, which need a program of their own. */
export function skinOf(material: Material): Material {
  let skin = skins.get(material);
  if (!skin) {
    skin = derive(material, 'one bone', (shader) => {
      shader.vertexShader = shader.vertexShader.replace('#include <skinbase_vertex>', ONE_BONE);
    });
    skins.set(material, shared(skin));
  }
  return skin;
}

/** Polished metal has no reflections to live on here; a fresher colour stands in for them. */
export function metalTint(color: number): Color {
  return new Color(color).offsetHSL(0, 0.05, 0.06);
}

const white = new Color(0xffffff);

/** All that a baked part keeps of its material. */
export function bakedTint(material: Material): Color {
  const { color, metalness = 0, emissive } = material as Partial<MeshStandardMaterial>;
  const tint = color?.clone() ?? new Color(0xffffff);
  if (metalness > 0.5) tint.offsetHSL(0, 0.05, 0.06);
  if (emissive && emissive.getHex() !== 0) tint.lerp(white, 0.35);
  return tint;
}
