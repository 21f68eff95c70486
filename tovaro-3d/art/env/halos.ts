/** The shine in the air around lamps, after dark. */

import { AdditiveBlending, BufferAttribute, BufferGeometry, Mesh, ShaderMaterial } from 'three';
import { shared } from '../../core/dispose.ts';
import { tag } from '../../model/chunk-site.ts';
import type { HaloPoint } from './light-list.ts';

export interface Halos {
  /** Halos as one mesh, which goes with what it is added to. */
  make(points: readonly HaloPoint[]): Mesh;
  update(night: number): void;
  dispose(): void;
}

/** Where they begin to fade, and from where on none is seen. */
const REACH = [26, 52];

/** The corners of a square, each with its halo's centre. */
const CORNERS = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const;

// Squares that face the camera: points would be cut to the largest size that the device allows.
const VERTEX = /* glsl */ `
attribute vec3 aSpot;
attribute vec3 aShine;
uniform float uOp;
uniform vec2 uReach;
varying vec2 vSpot;
varying vec3 vShine;

void main() {
  vec4 centre = modelViewMatrix * vec4(position, 1.0);
  float distance = -centre.z;
  vSpot = aSpot.xy;
  vShine = aShine * uOp * (1.0 - smoothstep(uReach.x, uReach.y, distance));
  // In front of its lamp, which would hide the brightest part.
  centre.z += min(0.3, 0.5 * distance);
  centre.xy += aSpot.xy * aSpot.z * 0.275;
  gl_Position = projectionMatrix * centre;
}
`;

const FRAGMENT = /* glsl */ `
varying vec2 vSpot;
varying vec3 vShine;

void main() {
  // Bright in the middle, then straight down to 0.75, 0.18 and nothing.
  float r = min(length(vSpot), 1.0);
  float light = r < 0.18 ? mix(1.0, 0.75, r / 0.18)
    : r < 0.45 ? mix(0.75, 0.18, (r - 0.18) / 0.27)
    : 0.18 * (1.0 - r) / 0.55;
  gl_FragColor = vec4(vShine * light, 1.0);
}
`;

export function createHalos(): Halos {
  const opacity = { value: 0 };
  const material = shared(
    new ShaderMaterial({
      uniforms: { uOp: opacity, uReach: { value: REACH } },
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      transparent: true,
      depthWrite: false,
      blending: AdditiveBlending,
      toneMapped: false,
    }),
  );

  return {
    make(points) {
      const places = new Float32Array(points.length * 12);
      const spots = new Float32Array(points.length * 12);
      const colours = new Uint8Array(points.length * 16);
      const index = new (points.length > 16_383 ? Uint32Array : Uint16Array)(points.length * 6);
      for (const [i, { x, y, z, s, c }] of points.entries()) {
        const corner = i * 4;
        for (const [k, [u, v]] of CORNERS.entries()) {
          places.set([x, y, z], (corner + k) * 3);
          spots.set([u, v, s], (corner + k) * 3);
          // Added to the finished picture as they are, so these stay in screen colours.
          colours.set([c >> 16, (c >> 8) & 255, c & 255], (corner + k) * 4);
        }
        index.set([corner, corner + 1, corner + 2, corner, corner + 2, corner + 3], i * 6);
      }
      const geometry = new BufferGeometry();
      geometry.setAttribute('position', new BufferAttribute(places, 3));
      geometry.setAttribute('aSpot', new BufferAttribute(spots, 3));
      geometry.setAttribute('aShine', new BufferAttribute(colours, 4, true));
      geometry.setIndex(new BufferAttribute(index, 1));
      geometry.computeBoundingSphere();
      geometry.boundingSphere!.radius += 1;
      const mesh = tag(new Mesh(geometry, material), { merged: true, noPick: true });
      mesh.renderOrder = 3;
      return mesh;
    },
    update(night) {
      opacity.value = Math.max(0, (night - 0.05) / 0.95) * 0.85;
      material.visible = night > 0.05;
    },
    dispose: () => material.dispose(),
  };
}
