/** The kit for pets that are drawn as they are built, in the light of a studio with reflections. */

import {
  ACESFilmicToneMapping,
  BackSide,
  DirectionalLight,
  DoubleSide,
  HemisphereLight,
  MeshBasicMaterial,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  type Scene,
  SRGBColorSpace,
  type WebGLRenderer,
} from 'three';
import { type Detail, kitShapes } from './bake-kit.ts';
import { studioReflections } from './studio-reflections.ts';
import type { BuilderKit } from './types.ts';

/** Polished metal shows every edge. */
const DETAIL: Detail = [75, 1.5];

/**
 * Three compiles a program for each set of features, and on weak phones each takes a good part of a second. With
 * every feature switched on, however faintly, there are two: one for what is opaque and one for the rest.
 */
const NONE = 1e-5;
const ALIKE = { side: DoubleSide, forceSinglePass: true };

export interface Disposable {
  dispose(): void;
}

/** Lights the scene and makes its kit. All that the kit makes is added to `disposables`, for the caller to free. */
export function makeKit(renderer: WebGLRenderer, scene: Scene, disposables: Disposable[]): BuilderKit {
  const track = <T extends Disposable>(resource: T): T => {
    disposables.push(resource);
    return resource;
  };
  renderer.outputColorSpace = SRGBColorSpace;
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.toneMappingExposure = 1;

  const envMap = track(studioReflections());
  scene.add(new HemisphereLight(0xffffff, 0xe4d6ff, 0.9));
  for (const [color, strength, at] of [
    [0xfff6ee, 2.2, [2.5, 4, 5]],
    [0xcbb8ff, 2.4, [-3, 2.5, -4]],
    [0xffe9c8, 1.4, [3.5, 1.5, -3]],
  ] as [number, number, [number, number, number]][]) {
    const light = new DirectionalLight(color, strength);
    light.position.set(...at);
    scene.add(light);
  }

  const finish = (parameters: MeshPhysicalMaterialParameters) =>
    track(
      // The reflections belong to the material: those of a scene would ignore how strongly it asks for them.
      new MeshPhysicalMaterial({ envMap, clearcoat: NONE, sheen: NONE, ...parameters, ...ALIKE }),
    );
  return {
    ...kitShapes(DETAIL, track),
    effects: true,
    track,
    outlineMat: track(new MeshBasicMaterial({ color: 0x5b4785, side: BackSide })),
    toon: (color) =>
      finish({
        color,
        roughness: 0.45,
        clearcoat: 0.8,
        clearcoatRoughness: 0.2,
        sheen: 0.18,
        sheenColor: 0xffffff,
        envMapIntensity: 0.3,
      }),
    flat: (color) => track(new MeshBasicMaterial({ color })),
    metal: (color, roughness = 0.22) =>
      finish({ color, roughness, metalness: 1, clearcoat: 0.6, envMapIntensity: 1.4 }),
    glow: (color, strength = 1.2) =>
      finish({
        color,
        roughness: 0.15,
        clearcoat: 1,
        emissive: color,
        emissiveIntensity: strength,
        transparent: true,
        opacity: 0.92,
      }),
    finish,
  };
}
