/** The few materials all baked pets and rides share, and how a part's own material becomes its colour. */

import {
  Color,
  DoubleSide,
  type Material,
  MeshDepthMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  Vector2,
} from 'three';
import { shared } from '../../core/dispose.ts';
import { derive, hook, inject } from '../../core/material.ts';
import type { Quality } from '../../core/quality.ts';

/**
 * How much of a scene's light falls on pets: what comes from lamps and the sun, and what comes from all around. Rooms
 * are lit for dark wood, and would bleach them.
 */
export const petLight = { value: new Vector2(1, 1) };

/**
 * Lets the surface shine in its own colour, so that pets stay cheerful at night and in shadow, and gives it the
 * soft bright edge of fur. The fourth channel of a corner's colour says how plain it is: at 0 it is a light itself.
 */
function selfLit<M extends Material>(material: M, strength: number): M {
  return hook(material, `self-lit ${strength}`, (shader) => {
    shader.uniforms.uPetLight = petLight;
    shader.fragmentShader = inject(shader.fragmentShader, '#include <common>', 'uniform vec2 uPetLight;');
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <emissivemap_fragment>',
      `#ifdef USE_COLOR
totalEmissiveRadiance += vColor.rgb * mix( 1.3, ${strength.toFixed(2)}, vColor.a );
diffuseColor.rgb *= vColor.a;
#endif`,
    );
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <lights_fragment_end>',
      `float petEdge = 1.0 - saturate( dot( normal, normalize( vViewPosition ) ) );
reflectedLight.indirectDiffuse *= uPetLight.y * ( 1.0 + 1.6 * petEdge * petEdge );
reflectedLight.directDiffuse *= uPetLight.x;
reflectedLight.directSpecular *= uPetLight.x;`,
    );
  });
}

interface PetMaterials {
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

/** Every corner of a pet moves with one joint alone, from where it was made: three would reckon with four, and with more. */
const ONE_BONE = {
  skinbase_vertex: 'mat4 bone = getBoneMatrix( skinIndex.x );',
  skinnormal_vertex: 'objectNormal = mat3( bone ) * objectNormal;',
  skinning_vertex: 'transformed = ( bone * vec4( transformed, 1.0 ) ).xyz;',
};

/** A pet's material for skinned meshes, which need a program of their own. */
export function skinOf(material: Material): Material {
  let skin = skins.get(material);
  if (!skin) {
    skin = derive(material, 'one bone', (shader) => {
      for (const [chunk, code] of Object.entries(ONE_BONE))
        shader.vertexShader = shader.vertexShader.replace(
          `#include <${chunk}>`,
          `#ifdef USE_SKINNING\n${code}\n#endif`,
        );
    });
    skins.set(material, shared(skin));
  }
  return skin;
}

/** What pets draw their shadows with. */
export const shade = skinOf(new MeshDepthMaterial());

/** The light of the town bleaches bright colours; with a little less light in them they keep what they are. */
export function deepened(tint: Color): Color {
  const { r, g, b } = tint;
  return tint.multiplyScalar(1 - 0.3 * (Math.max(r, g, b) - Math.min(r, g, b)));
}

/** Polished metal has no reflections to live on here; a fuller colour stands in for them. */
export function metalTint(color: Color | number): Color {
  return deepened(new Color(color).offsetHSL(0, 0.05, -0.02));
}

const white = new Color(0xffffff);

export function glows(material: Material): boolean {
  const { emissive } = material as Partial<MeshStandardMaterial>;
  return emissive !== undefined && emissive.getHex() !== 0;
}

/** All that a baked part keeps of its material: its colour, and how plain it is. */
export function bakedTint(material: Material): readonly [red: number, green: number, blue: number, plain: number] {
  const { color = white, metalness = 0, emissive } = material as Partial<MeshStandardMaterial>;
  const light = glows(material);
  const tint = color.clone();
  if (light) tint.lerp(emissive!, 0.5);
  else if (metalness > 0.5) tint.copy(metalTint(tint));
  else deepened(tint);
  // What is drawn without light shines by half.
  return [tint.r, tint.g, tint.b, light ? 0.15 : emissive ? 1 : 0.6];
}
