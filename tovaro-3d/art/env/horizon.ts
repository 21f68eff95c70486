/** What closes the view where the map ends: hills far off, and nearer ones with a city wall and palms. */

import { BufferAttribute, BufferGeometry, Color, DoubleSide, Mesh, ShaderMaterial } from 'three';
import { lerp, smooth01 } from '../../core/motion.ts';
import { SKY_ORDER } from './sky-dome.ts';

/** Silhouettes are drawn on a sheet of this many units, y downwards, that goes twice round the horizon. */
const WIDTH = 2048;
const HEIGHT = 256;

/** Above this the hills rise with the camera, or it would look down on them as on a fence. */
const EYE = 14;

export interface Horizon {
  mesh: Mesh;
  /** The silhouette's colour; its foot lies in the mist, so that the ground runs into it without an edge. */
  tint: Color;
  mist: Color;
  follow(x: number, y: number, z: number): void;
  dispose(): void;
}

interface Ring {
  radius: number;
  foot: number;
  height: number;
}

const chance = (i: number, k: number) => {
  const v = Math.sin(12.9898 * i + 78.233 * k) * 43758.5453;
  return v - Math.floor(v);
};

/** Writes triangles drawn on the sheet onto the inside of a ring. */
class Sheet {
  private readonly points: number[] = [];

  constructor(private readonly ring: Ring) {}

  private point(x: number, y: number, turn: number): void {
    const angle = (x / WIDTH + turn) * Math.PI;
    const { radius, foot, height } = this.ring;
    this.points.push(radius * Math.sin(angle), foot + (1 - y / HEIGHT) * height, radius * Math.cos(angle));
  }

  /** A fan around its first point, seen from inside the ring. */
  fan(...corners: (readonly [number, number])[]): void {
    for (const turn of [0, 1])
      for (let i = 2; i < corners.length; i++)
        for (const [x, y] of [corners[0]!, corners[i - 1]!, corners[i]!]) this.point(x, y, turn);
  }

  /** Fills everything below an outline with a corner every `step` units. */
  hills(step: number, outline: (x: number) => number): void {
    const closed = (x: number) => {
      // The outline ends where it began, so that no cliff stands where the sheet meets itself.
      const late = smooth01((x - WIDTH + 240) / 240);
      return late > 0 ? lerp(outline(x), outline(x - WIDTH), late) : outline(x);
    };
    for (let x = 0; x < WIDTH; x += step) {
      const next = x + step;
      this.fan([x, HEIGHT], [x, closed(x)], [next, closed(next)], [next, HEIGHT]);
    }
  }

  geometry(): BufferGeometry {
    return new BufferGeometry().setAttribute('position', new BufferAttribute(Float32Array.from(this.points), 3));
  }
}

function farHills(): BufferGeometry {
  const sheet = new Sheet(FAR);
  sheet.hills(16, (x) => 120 + 34 * Math.sin(x / 140) + 12 * Math.sin(x / 47 + 1.3) + 6 * chance(x, 1));
  return sheet.geometry();
}

function nearHills(): BufferGeometry {
  const sheet = new Sheet(NEAR);
  sheet.hills(8, (x) => {
    const merlon = Math.floor(x / 8) % 4 < 2;
    return Math.sin(x / 300) > 0.55 ? (merlon ? 188 : 196) : 182 + 18 * Math.sin(x / 90) + 5 * chance(x, 2);
  });
  for (let i = 0; i < 40; i++) {
    const x = WIDTH * chance(i, 3);
    const base = 180 + 18 * Math.sin(x / 90);
    sheet.fan([x - 1.5, base + 4], [x - 1.5, base - 34], [x + 1.5, base - 34], [x + 1.5, base + 4]);
    for (let k = 0; k < 6; k++) {
      const [cx, cy] = [x + 9 * Math.cos(k), base - 36 + 3 * Math.sin(k)];
      const frond = Array.from({ length: 8 }, (_, j) => {
        const [a, b] = [12 * Math.cos((j * Math.PI) / 4), 3 * Math.sin((j * Math.PI) / 4)];
        return [cx + a * Math.cos(k) - b * Math.sin(k), cy + a * Math.sin(k) + b * Math.cos(k)] as const;
      });
      sheet.fan(...frond);
    }
  }
  return sheet.geometry();
}

const FAR: Ring = { radius: 86, foot: -3, height: 26 };
const NEAR: Ring = { radius: 78, foot: -2, height: 16 };

const VERTEX = /* glsl */ `
uniform vec2 span;
varying float vRise;

void main() {
  vRise = (position.y - span.x) / span.y;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`;

const FRAGMENT = /* glsl */ `
uniform vec3 tint;
uniform vec3 mist;
varying float vRise;

void main() {
  gl_FragColor = vec4(mix(mist, tint, smoothstep(0.02, 0.3, vRise)), 1.0);
  #include <colorspace_fragment>
}
`;

export function createHorizon(which: 'far' | 'near'): Horizon {
  const ring = which === 'far' ? FAR : NEAR;
  const uniforms = {
    tint: { value: new Color() },
    mist: { value: new Color() },
    span: { value: [ring.foot, ring.height] },
  };
  const material = new ShaderMaterial({
    uniforms,
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    side: DoubleSide,
    depthWrite: false,
    fog: false,
    toneMapped: false,
  });
  const mesh = new Mesh(which === 'far' ? farHills() : nearHills(), material);
  mesh.renderOrder = SKY_ORDER + (which === 'far' ? 1 : 2);
  mesh.frustumCulled = false;
  return {
    mesh,
    tint: uniforms.tint.value,
    mist: uniforms.mist.value,
    follow: (x, y, z) => void mesh.position.set(x, Math.max(0, y - EYE), z),
    dispose() {
      mesh.removeFromParent();
      mesh.geometry.dispose();
      material.dispose();
    },
  };
}
