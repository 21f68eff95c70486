/** A flock that circles over the camera by day. */

import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Euler,
  Matrix4,
  MeshBasicMaterial,
  Quaternion,
  type Scene,
  Vector3,
} from 'three';
import { wrapSeconds } from '../../../core/frame.ts';
import { InstancePool } from '../../../core/instances.ts';
import { hook, inject } from '../../../core/material.ts';
import type { Spot } from '../../../core/motion.ts';
import { linearRgb } from '../../../core/outside.ts';
import { tag } from '../../../model/chunk-site.ts';
import { probe } from '../../../services/probe.ts';

const CREAM = 0xf4f1e8;
const SLATE = 0x59616b;

type Corner = readonly [x: number, y: number, z: number, color: number];

/** Facing +z: a slim body, so that it is a bird from the side, too, and on each side a swept wing with a dark tip. */
function bird(): Corner[] {
  const [beak, tail]: Corner[] = [
    [0, 0.01, 0.24, SLATE],
    [0, 0, -0.24, CREAM],
  ];
  const round: Corner[] = [
    [0, 0.05, 0.04, CREAM],
    [0.05, 0, 0.04, CREAM],
    [0, -0.05, 0.04, CREAM],
    [-0.05, 0, 0.04, CREAM],
  ];
  const body = round.flatMap((one, i) => {
    const next = round[(i + 1) % 4]!;
    return [beak!, one, next, tail!, next, one];
  });
  const wings = [-1, 1].flatMap((side): Corner[] => {
    const [front, back]: Corner[] = [
      [0, 0.02, 0.13, CREAM],
      [0, 0.02, -0.07, CREAM],
    ];
    const [bend, inner, tip]: Corner[] = [
      [0.2 * side, 0.02, 0.11, CREAM],
      [0.19 * side, 0.02, -0.03, CREAM],
      [0.42 * side, 0.02, -0.08, SLATE],
    ];
    return [front!, bend!, back!, bend!, inner!, back!, bend!, tip!, inner!];
  });
  return [...body, ...wings];
}

const FLAP = `
  float beat = sin(9.0 * uBeat + aSeed);
  float glide = step(0.0, sin(0.5 * uBeat + aSeed));
  float wing = abs(position.x);
  transformed.y += 1.1 * wing * beat * (1.0 - 0.85 * glide) - 0.12 * wing * glide;
  // One that crosses close before the camera would be a white shape over half the picture.
  transformed *= smoothstep(7.0, 15.0, -(modelViewMatrix * instanceMatrix[3]).z);
`;

interface Birds {
  show(on: boolean): void;
  update(t: number, dt: number, at: Spot): void;
  dispose(): void;
}

export function createBirds(scene: Scene, count: number): Birds {
  const shape = new BufferGeometry();
  const corners = bird();
  const colors = corners.flatMap(([, , , color]) => linearRgb(color));
  shape.setAttribute('position', new BufferAttribute(new Float32Array(corners.flatMap((one) => one.slice(0, 3))), 3));
  shape.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
  const beat = { value: 0 };
  const material = hook(new MeshBasicMaterial({ vertexColors: true, side: DoubleSide }), 'envBird', (shader) => {
    shader.uniforms.uBeat = beat;
    const declared = 'attribute float aSeed;\nuniform float uBeat;';
    const head = inject(shader.vertexShader, '#include <common>', declared);
    shader.vertexShader = inject(head, '#include <begin_vertex>', FLAP);
  });
  const pool = new InstancePool(shape, material, { capacity: count, culled: true, extra: { aSeed: 1 } });
  tag(pool.mesh, { noPick: true, dyn: true });
  scene.add(pool.mesh);
  const seeds = Array.from({ length: count }, (_, i) => [1.9 * i]);
  let centre: Spot | null = null;
  let generation = 0;
  const [place, spot, turn, tilt, size] = [
    new Matrix4(),
    new Vector3(),
    new Quaternion(),
    new Euler(),
    new Vector3(1.2, 1.2, 1.2),
  ];
  return {
    show(on) {
      pool.mesh.visible = on && pool.count > 0;
    },
    update(t, dt, at) {
      const far = centre ? Math.hypot(at.x - centre.x, at.z - centre.z) : Number.POSITIVE_INFINITY;
      if (!centre || far > 40) {
        centre = { x: at.x, z: at.z };
        generation++;
      } else if (far > 0) {
        const step = Math.min(far, far * Math.min(1, 1.2 * dt), 8 * dt) / far;
        centre.x += (at.x - centre.x) * step;
        centre.z += (at.z - centre.z) * step;
      }
      const angle = 0.07 * t;
      const cx = centre.x + 14 * Math.cos(angle);
      const cz = centre.z + 14 * Math.sin(angle);
      pool.begin();
      for (let i = 0; i < count; i++) {
        const m = 1.3 * i;
        const wide = 0.6 + 0.25 * i;
        const x = cx + Math.sin(2.4 * i) * wide + 0.3 * Math.sin(0.9 * t + m);
        const z = cz + Math.cos(2.4 * i) * wide;
        spot.set(x, 9 + 0.4 * Math.cos(1.7 * i) + 0.4 * Math.sin(0.6 * t + m), z);
        turn.setFromEuler(tilt.set(0, -angle, 0.2 * Math.sin(0.9 * t + m)));
        pool.push(place.compose(spot, turn, size), undefined, seeds[i]);
        if (probe.on) probe.track('envBird', `${i}:${generation}`, { x, z }, true, t * 1000);
      }
      pool.end();
      beat.value = wrapSeconds(t, 4 * Math.PI * 250);
    },
    dispose() {
      pool.dispose();
      shape.dispose();
      material.dispose();
    },
  };
}
