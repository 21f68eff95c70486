/** How a sprite stands and breathes. The pose depends on the arguments alone. */

import type { Aura, SpriteRig } from '../types.ts';
import { BODY_RADII, SHIELD_SPLAY } from './build.ts';

const { sin, cos } = Math;

function poseAura({ halo, ring, parts, r }: Aura, t: number, reduced: boolean): void {
  const pulse = reduced ? 1 : 0.85 + 0.25 * sin(3.2 * t);
  if (halo) {
    halo.scale.setScalar(2.6 * r * pulse);
    halo.material.opacity = 0.4 + 0.25 * pulse;
  }
  ring.rotation.z = 1.2 * t;
  ring.scale.setScalar(1 + 0.08 * sin(2.4 * t));
  for (const { sprite, angle, height } of parts) {
    const around = reduced ? angle : angle + 2.2 * t;
    const radius = r * (1.05 + 0.15 * sin(3 * t + 2 * angle));
    const twinkle = reduced ? 0.8 : 0.5 + 0.5 * sin(6 * t + 3 * angle);
    const y = reduced ? height : height + 0.08 * sin(2 * t + angle);
    sprite.position.set(cos(around) * radius, y, sin(around) * radius);
    sprite.scale.setScalar(0.07 + 0.07 * twinkle);
    sprite.material.opacity = 0.5 + 0.5 * twinkle;
  }
}

export function animateIdle(rig: SpriteRig, seconds: number, reduced: boolean, hop = 0, phase = 0): void {
  const t = seconds + phase;
  const breath = reduced ? 0 : sin(2.4 * t);
  rig.bodyG.position.y = 0.03 * breath + hop;
  for (const foot of rig.feet) foot.position.y = 0.16 + 0.9 * hop;
  const [width, height, depth] = BODY_RADII;
  const stretch = 1 + 0.015 * breath;
  rig.body.scale.set(width * (2 - stretch), height * stretch, depth);
  const sway = (i: number) => (reduced ? 0.15 : 0.15 + 0.08 * sin(2.4 * t + i));
  rig.arms[0].rotation.z = sway(0) + (hop > 0 ? 0.25 : 0) - SHIELD_SPLAY;
  rig.arms[1].rotation.z = -(sway(1) + (hop > 0 ? 0.6 : 0));
  for (const eye of rig.eyes) eye.scale.y = t % 3.6 > 3.45 ? 0.12 : 1;
  for (const { material, base } of rig.glows)
    material.emissiveIntensity = reduced ? base : base * (0.8 + 0.35 * sin(3 * t));
  if (!reduced) for (const spinning of rig.orbit) spinning.rotation.y = 1.6 * t;
  for (const aura of rig.auras) poseAura(aura, t, reduced);
}
