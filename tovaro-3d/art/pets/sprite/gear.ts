/** The round shield with its star, the sword with its ring of runes, and the aura that tells their rarity. */

import {
  AdditiveBlending,
  BoxGeometry,
  ConeGeometry,
  type Group,
  type Material,
  type MeshStandardMaterial,
  type Object3D,
  Sprite,
  SpriteMaterial,
} from 'three';
import type { Aura, BuilderKit, SpriteRig } from '../types.ts';
import { group, outline, put, ring, rod, softBox, spike, star, stone } from './forms.ts';
import { sparkTexture } from './spark.ts';

const GOLD = 0xf0c766;
const AURA = 0x7fd8ff;

type Glows = SpriteRig['glows'];

function glow(kit: BuilderKit, glows: Glows, color: number, strength: number): MeshStandardMaterial {
  const material = kit.glow(color, strength);
  glows.push({ material, base: material.emissiveIntensity });
  return material;
}

/** Small stones around a circle, in the xy plane or lying flat. */
function gems(kit: BuilderKit, parent: Object3D, material: Material, count: number, circle: number, radius: number) {
  for (let i = 0; i < count; i++) {
    const angle = (2 * Math.PI * i) / count;
    put(parent, stone(kit), material, [circle * Math.cos(angle), circle * Math.sin(angle), 0], radius);
  }
}

export function* buildShield(kit: BuilderKit, at: Group, glows: Glows): Generator<void, void> {
  const gold = kit.metal(GOLD, 0.16);
  outline(kit, put(at, rod(kit, 0.36, 0.36, 0.06), kit.toon(0xb49ae8), [0, 0, 0], 1, [Math.PI / 2, 0, 0]));
  put(at, ring(kit, 0.36, 0.04), gold);
  put(at, ring(kit, 0.27, 0.018), kit.metal(0xc9963e, 0.2), [0, 0, 0.035]);
  yield;
  gems(kit, group(at, [0, 0, 0.04]), glow(kit, glows, 0x9fd8ff, 0.9), 8, 0.315, 0.028);
  yield;
  put(at, star(kit, 0.15, 0.065, 0.03, { size: 0.015, steps: 3 }), gold, [0, 0, 0.04]);
  put(at, stone(kit, 0.05), glow(kit, glows, 0xfff4c2, 1.6), [0, 0, 0.09], 0.05);
}

/** Builds the sword upward from its grip, and returns its ring of runes, which spins. */
export function* buildSword(kit: BuilderKit, at: Group, glows: Glows): Generator<void, Group> {
  const gold = kit.metal(GOLD, 0.16);
  const silver = kit.metal(0xeef1fb, 0.12);
  const bar = kit.shape('bar', () => new BoxGeometry(1, 1, 1));
  const tip = kit.shape('blade tip', () => new ConeGeometry(Math.SQRT1_2, 1, 4).rotateY(Math.PI / 4));
  outline(kit, put(at, bar, silver, [0, 0.5, 0], [0.15, 0.78, 0.045]));
  put(at, tip, silver, [0, 0.99, 0], [0.15, 0.2, 0.045]);
  put(at, bar, glow(kit, glows, 0x9fd8ff, 1.4), [0, 0.5, 0], [0.03, 0.64, 0.05]);
  yield;
  put(at, softBox(kit, 0.22, 0.06, 0.08, 0.025), gold, [0, 0.1, 0]);
  yield;
  for (const side of [-1, 1]) put(at, spike(kit, 0.045, 0.2), gold, [0.15 * side, 0.15, 0], 1, [0, 0, -0.9 * side]);
  put(at, stone(kit, 0.045), glow(kit, glows, 0x7fd3ff, 1.5), [0, 0.1, 0.05], 0.045);
  put(at, rod(kit, 0.03, 0.03, 0.2), kit.toon(0x6c4fb3));
  for (const y of [-0.05, 0.03]) put(at, ring(kit, 0.034, 0.01), gold, [0, y, 0], 1, [Math.PI / 2, 0, 0]);
  put(at, stone(kit, 0.055), glow(kit, glows, 0xffd36b, 1.2), [0, -0.13, 0], 0.055);
  if (kit.effects) {
    const halo = new SpriteMaterial({
      map: sparkTexture(kit, 0xbfe4ff),
      blending: AdditiveBlending,
      opacity: 0.55,
      depthWrite: false,
    });
    const sprite = new Sprite(kit.track(halo));
    sprite.position.y = 0.55;
    sprite.scale.set(0.66, 1.1, 1);
    at.add(sprite);
  }
  const runes = group(at, [0, 0.55, 0]);
  gems(kit, group(runes, [0, 0, 0], [Math.PI / 2, 0, 0]), glow(kit, glows, 0xbfe4ff, 1.6), 5, 0.17, 0.025);
  return runes;
}

export function addAura(kit: BuilderKit, parent: Group, glows: Glows, height: number, r: number): Aura {
  const g = group(parent, [0, height, 0]);
  const band = put(g, ring(kit, r, 0.012), glow(kit, glows, AURA, 1.6), [0, 0, 0], 1, [Math.PI / 2, 0, 0]);
  const sprite = (opacity: number) => {
    const map = sparkTexture(kit, AURA);
    const made = new Sprite(kit.track(new SpriteMaterial({ map, opacity, depthWrite: false })));
    g.add(made);
    return made;
  };
  if (!kit.effects) return { g, ring: band, r, halo: null, parts: [] };
  const halo = sprite(0.55);
  halo.scale.setScalar(2.6 * r);
  const parts = Array.from({ length: 8 }, (_, i) => ({
    sprite: sprite(1),
    angle: (i * Math.PI) / 4,
    height: (i % 4) * 0.12 - 0.18,
  }));
  return { g, ring: band, r, halo, parts };
}
