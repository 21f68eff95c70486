/**
 * The light of a room. How many point lights there are is compiled into every shader: all rooms have the same, and
 * those without a fire stay dark.
 */

import { AmbientLight, Color, DirectionalLight, HemisphereLight, PointLight, type Scene } from 'three';
import { petLight } from '../../../art/pets/materials.ts';
import { lerp } from '../../../core/motion.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { Anim, RoomSize } from './kit.ts';

const FIRES = 3;
const MOONLIGHT = new Color(0x8fa2e8);
/** What pets take of a room's light: from its lamps, and from all around by day and by night. */
const PET_LAMPS = 0.42;
const PET_AROUND = [0.21, 0.45] as const;

interface RoomLights {
  /** A flickering fire; false when the room has no light left for it. */
  fire(p: Vec3, power: number, anim: (move: Anim) => void): boolean;
  /** Darkens what comes from the sky: 0 by day, 1 at night. */
  dusk(night: number): void;
  /** Hangs the lamps where the finished room wants them. */
  fit(size: RoomSize): void;
  /** Pets outside see the light as it is. */
  dispose(): void;
}

export function createLights(scene: Scene, low: boolean): RoomLights {
  const key = new DirectionalLight(0xfff4e4, 1.9);
  const warm = new PointLight(0xffdcae, 16, 0, 1.4);
  const fires = low ? [] : Array.from({ length: FIRES }, () => new PointLight(0xff8a3a, 0, 9, 1.6));
  const sky = new HemisphereLight(0xfff6ea, 0xc8a888, 2.9);
  scene.add(sky, new AmbientLight(0xffeedd, 0.6), ...[key, key.target, warm, ...fires]);
  petLight.value.set(PET_LAMPS, PET_AROUND[0]);
  let used = 0;
  return {
    fire(p, power, anim) {
      const light = fires[used++];
      if (!light) return false;
      light.position.set(...p);
      anim((t) => {
        light.intensity = power * (0.85 + 0.12 * Math.sin(11 * t) + 0.06 * Math.sin(27 * t));
      });
      return true;
    },
    dusk(night) {
      sky.intensity *= 1 - 0.72 * night;
      sky.color.lerp(MOONLIGHT, 0.8 * night);
      key.intensity *= 1 - 0.8 * night;
      key.color.lerp(MOONLIGHT, night);
      petLight.value.y = lerp(...PET_AROUND, night);
    },
    fit({ W, D, H }) {
      key.position.set(-3, H + 4, D + 4);
      warm.position.set(0, 0.6 * H, 0);
      warm.distance = 1.8 * Math.max(W, D);
    },
    dispose: () => void petLight.value.set(1, 1),
  };
}
