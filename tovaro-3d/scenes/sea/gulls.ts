/** Gulls that circle over the camera's target and over the own boat. */

import { type BufferGeometry, DoubleSide, Euler, Matrix4, MeshLambertMaterial, Quaternion, Vector3 } from 'three';
import { drawFirst, instanced } from '../../core/instances.ts';
import type { Quality } from '../../core/quality.ts';
import { hash1 } from '../../core/random.ts';
import { sphere } from '../../core/shapes.ts';
import { Triangles } from '../../core/triangles.ts';
import { OWN_BOAT } from './boats/boat.ts';
import type { SeaContext } from './context.ts';

const COUNT: Readonly<Record<Quality, number>> = { low: 3, medium: 6, high: 10 };

const WHITE = 0xf6f6f2;
const GREY = 0x9aa2a8;

/** A slim body, and wings that bend at the elbow; their tips are grey. */
function bird(): BufferGeometry {
  const out = new Triangles();
  out.add(sphere(6, 4), new Matrix4().makeScale(0.16, 0.14, 0.7), WHITE);
  for (const side of [1, -1]) {
    const face = (tint: number, ...corners: [x: number, y: number, z: number][]) =>
      out.polygon(
        corners.flatMap(([x, y, z]) => [side * x, y, z]),
        tint,
      );
    face(WHITE, [0.05, 0, 0.12], [0.45, 0.26, 0.12], [0.45, 0.26, -0.08], [0.05, 0, -0.12]);
    face(WHITE, [0.45, 0.26, 0.12], [0.72, 0.22, 0.02], [0.45, 0.26, -0.08]);
    face(GREY, [0.72, 0.22, 0.02], [1, 0.14, -0.16], [0.45, 0.26, -0.08]);
  }
  return out.geometry();
}

export function createGulls(ctx: SeaContext): () => void {
  const count = COUNT[ctx.quality];
  // Seen from below they would be dark.
  const material = new MeshLambertMaterial({ vertexColors: true, emissive: 0xb0b0ac, side: DoubleSide });
  const mesh = instanced(bird(), material, count);
  ctx.stage.scene.add(mesh);
  const place = new Matrix4();
  const at = new Vector3();
  const turn = new Quaternion();
  const angles = new Euler();
  const size = new Vector3();

  return () => {
    const t = ctx.now / 1000;
    material.emissiveIntensity = 1 - 0.9 * ctx.night;
    for (let i = 0; i < count; i++) {
      const centre = (i >= count / 2 && ctx.boats.get(OWN_BOAT)?.at) || ctx.target;
      const way = i % 2 ? 1 : -1;
      const angle = t * (0.18 + 0.2 * hash1(i, 2)) * way + 2.1 * i;
      const radius = 5 + 9 * hash1(i, 1);
      const height = 5 + 4 * hash1(i, 3) + 0.6 * Math.sin(t / 1.5 + i);
      at.set(centre.x + radius * Math.cos(angle), height, centre.z + radius * Math.sin(angle));
      // Banked into the turn; the wings beat by turning over.
      turn.setFromEuler(angles.set(0.15 * way, -angle + (i % 2 ? 0 : Math.PI), 0));
      size.set(0.45, 0.5 * Math.sin(t / 0.11 + 3 * i), 0.45);
      mesh.setMatrixAt(i, place.compose(at, turn, size));
    }
    drawFirst(mesh, count);
  };
}
