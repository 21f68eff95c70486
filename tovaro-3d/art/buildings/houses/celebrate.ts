/** A finished house: a fountain of golden sparks, small fireworks and a ring that widens on the ground. */

import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Points,
  PointsMaterial,
  RingGeometry,
  type Texture,
  Vector3,
} from 'three';
import { disposeTree, shared } from '../../../core/dispose.ts';
import { lightSpot } from '../../../core/label.ts';

const GOLD = 0xffd76a;
const SECONDS = 4;
const GRAVITY = 2.2;
const BURSTS = [0xff6a4a, GOLD, 0x7fd0ff] as const;

let dot: Texture | undefined;

function softDot(): Texture {
  dot ??= shared(lightSpot([0, '#fff'], [0.35, 'rgba(255,255,255,0.85)'], [1, 'rgba(255,255,255,0)']));
  return dot;
}

function cloud(positions: Float32Array, color: number, size: number, opacity: number): Points {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(positions, 3));
  const look = { transparent: true, blending: AdditiveBlending, depthWrite: false, map: softDot() };
  const points = new Points(geometry, new PointsMaterial({ color, size, opacity, ...look }));
  points.frustumCulled = false;
  return points;
}

type Effect = { object: Object3D; advance(elapsed: number, dt: number): void };

function sparks(at: Vector3, count: number): Effect {
  const positions = new Float32Array(3 * count);
  const speeds = new Float32Array(3 * count);
  for (let i = 0; i < 3 * count; i += 3) {
    const angle = 2 * Math.PI * Math.random();
    const spread = 0.6 + 1.2 * Math.random();
    positions.set([at.x, at.y + 0.5, at.z], i);
    speeds.set([spread * Math.cos(angle), 1.5 + 2.2 * Math.random(), spread * Math.sin(angle)], i);
  }
  const object = cloud(positions, GOLD, 0.42, 1);
  return {
    object,
    advance(elapsed, dt) {
      for (let i = 0; i < positions.length; i++) {
        if (i % 3 === 1) speeds[i]! -= GRAVITY * dt;
        positions[i]! += speeds[i]! * dt;
        if (i % 3 === 1) positions[i] = Math.max(0.05, positions[i]!);
      }
      object.geometry.getAttribute('position').needsUpdate = true;
      (object.material as PointsMaterial).opacity = Math.max(0, 1 - elapsed / 3.2);
    },
  };
}

function burst(at: Vector3, index: number, count: number): Effect {
  const directions = new Float32Array(3 * count);
  const direction = new Vector3();
  for (let i = 0; i < count; i++) direction.randomDirection().toArray(directions, 3 * i);
  const object = cloud(directions, BURSTS[index]!, 0.5, 0);
  const height = at.y + 3.2 + 0.4 * index;
  object.position.set(at.x + 1.2 * (index - 1), height, at.z + (index % 2 === 0 ? -0.4 : 0.6));
  object.visible = false;
  return {
    object,
    advance(elapsed) {
      const k = elapsed - 0.5 - 0.55 * index;
      if (k < 0) return;
      object.visible = true;
      object.scale.setScalar(1.6 * Math.min(1, k / 0.6));
      object.position.y = height - 0.6 * k * k;
      (object.material as PointsMaterial).opacity = k < 0.1 ? 10 * k : Math.max(0, 1 - (k - 0.1) / 1.2);
    },
  };
}

function ring(at: Vector3): Effect {
  const look = { transparent: true, blending: AdditiveBlending, side: DoubleSide, depthWrite: false };
  const material = new MeshBasicMaterial({ color: GOLD, opacity: 0.8, ...look });
  const object = new Mesh(new RingGeometry(0.9, 1.05, 48), material);
  object.position.set(at.x, 0.08, at.z);
  object.rotation.x = -Math.PI / 2;
  return {
    object,
    advance(elapsed) {
      const q = Math.min(1, elapsed / 1.6);
      object.scale.setScalar(1 + 2.6 * q);
      material.opacity = 0.8 * (1 - q);
    },
  };
}

/** Call the result with each frame's seconds: it gives false once everything is over and freed. */
export function celebrate(parent: Object3D, at: Vector3, low: boolean): (dt: number) => boolean {
  const effects = [sparks(at, low ? 40 : 90), ring(at)];
  for (let i = 0; i < (low ? 2 : 3); i++) effects.push(burst(at, i, low ? 30 : 48));
  for (const { object } of effects) parent.add(object);
  let elapsed = 0;
  return (dt) => {
    elapsed += dt;
    for (const effect of effects) effect.advance(elapsed, dt);
    if (elapsed <= SECONDS) return true;
    for (const { object } of effects) disposeTree(object);
    return false;
  };
}
