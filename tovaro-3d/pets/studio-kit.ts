/** The kit for pets that are drawn as they are built, in the light of a studio with reflections. */

import {
  ACESFilmicToneMapping,
  BackSide,
  DirectionalLight,
  HemisphereLight,
  MeshBasicMaterial,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  PMREMGenerator,
  type Scene,
  SRGBColorSpace,
  type WebGLRenderer,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { disposeTree } from '../core/dispose.ts';
import { type Detail, kitShapes } from './builder-kit.ts';
import type { BuilderKit } from './types.ts';

/** Polished metal shows every edge. */
const DETAIL: Detail = [75, 1.5];

export interface Disposable {
  dispose(): void;
}

/** Lights the scene and makes its kit. All that the kit makes is added to `disposables`, for the caller to free. */
export async function makeKit(renderer: WebGLRenderer, scene: Scene, disposables: Disposable[]): Promise<BuilderKit> {
  const track = <T extends Disposable>(resource: T): T => {
    disposables.push(resource);
    return resource;
  };
  // These settings stay on the renderer and affect whatever it draws later.
  renderer.outputColorSpace = SRGBColorSpace;
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.toneMappingExposure = 1;

  // The room is rendered once into a blurred reflection map. The tracked render target owns that
  // texture and outlives the generator, so room and generator can go at once.
  const generator = new PMREMGenerator(renderer);
  const room = new RoomEnvironment();
  scene.environment = track(generator.fromScene(room, 0.03)).texture;
  disposeTree(room);
  generator.dispose();

  // The lights go into the scene and not into `disposables`; a second kit for the same scene would
  // add four more.
  scene.add(new HemisphereLight(0xffffff, 0xe4d6ff, 0.9));
  for (const [color, strength, at] of [
    [0xfff6ee, 2.2, [2.5, 4, 5]],
    [0xcbb8ff, 2.4, [-3, 2.5, -4]],
    [0xffe9c8, 1.4, [3.5, 1.5, -3]],
  ] as [number, number, [number, number, number]][]) {
    // A directional light shines from its position towards the origin, so only the direction
    // counts, not the distance. Two of the three shine from negative z.
    const light = new DirectionalLight(color, strength);
    light.position.set(...at);
    scene.add(light);
  }

  // Every call makes and tracks a new material, even for a colour used before, so callers do well
  // to keep what they get.
  const finish = (parameters: MeshPhysicalMaterialParameters) => track(new MeshPhysicalMaterial(parameters));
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
    // At metalness 1 the surface has no diffuse colour and lives on the environment's reflections,
    // hence their strength of 1.4 against 0.3 for `toon`.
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
