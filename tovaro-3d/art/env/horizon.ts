/** What closes the view where the map ends: hills far off, and nearer ones with a city wall and palms. */

import { BufferAttribute, BufferGeometry, Color, DoubleSide, Mesh, ShaderMaterial } from 'three';
import { clamp, lerp, smooth01 } from '../../core/motion.ts';
import { SKY_ORDER } from './sky-dome.ts';

/** Silhouettes are drawn on a sheet of this many units, y downwards, that goes twice round the horizon. */
const WIDTH = 2048;
const HEIGHT = 256;

/** Above this the hills rise with the camera, or it would look down on them as on a fence. */
const EYE = 14;

interface Horizon {
  mesh: Mesh;
  /** The silhouettes' colours; their feet lie in the mist, so that the ground runs into them without an edge. */
  far: Color;
  near: Color;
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
  readonly points: number[] = [];
  /** For each corner how high in its ring it stands, how high what it grows on, and which ring that is. */
  readonly rise: number[] = [];
  /** What is drawn next grows there. Hills stand for themselves. */
  root: number | null = null;

  constructor(
    private readonly ring: Ring,
    private readonly which: 0 | 1,
  ) {}

  private point(x: number, y: number, turn: number): void {
    const angle = (x / WIDTH + turn) * Math.PI;
    const { radius, foot, height } = this.ring;
    this.points.push(radius * Math.sin(angle), foot + (1 - y / HEIGHT) * height, radius * Math.cos(angle));
    this.rise.push(1 - y / HEIGHT, 1 - (this.root ?? y) / HEIGHT, this.which);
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
}

function farHills(): Sheet {
  const sheet = new Sheet(FAR, 0);
  sheet.hills(16, (x) => 120 + 34 * Math.sin(x / 140) + 12 * Math.sin(x / 47 + 1.3) + 6 * chance(x, 1));
  return sheet;
}

/** Where the wall of another town stands; elsewhere the land is open. */
const walled = (x: number) => Math.sin(x / 300) > 0.55;
const WALL = 194;
const ground = (x: number) => 182 + 18 * Math.sin(x / 90);

function nearHills(): Sheet {
  const sheet = new Sheet(NEAR, 1);
  sheet.hills(8, (x) => (walled(x) ? WALL : ground(x) + 5 * chance(x, 2)));
  for (let x = 0; x < WIDTH; x += 16)
    if (walled(x) && walled(x + 8)) sheet.fan([x, WALL], [x, WALL - 6], [x + 8, WALL - 6], [x + 8, WALL]);
  for (let i = 0; i < 40; i++) {
    const x = WIDTH * chance(i, 3);
    const base = walled(x) ? WALL : ground(x);
    sheet.root = base;
    sheet.fan([x - 1.5, base + 4], [x - 1.5, base - 34], [x + 1.5, base - 34], [x + 1.5, base + 4]);
    for (let k = 0; k < 6; k++) {
      const [cx, cy] = [x + 9 * Math.cos(k), base - 36 + 3 * Math.sin(k)];
      const frond = Array.from({ length: 6 }, (_, j) => {
        const [a, b] = [12 * Math.cos((j * Math.PI) / 3), 3 * Math.sin((j * Math.PI) / 3)];
        return [cx + a * Math.cos(k) - b * Math.sin(k), cy + a * Math.sin(k) + b * Math.cos(k)] as const;
      });
      sheet.fan(...frond);
    }
  }
  return sheet;
}

const FAR: Ring = { radius: 86, foot: -3, height: 26 };
const NEAR: Ring = { radius: 78, foot: -2, height: 16 };

const VERTEX = /* glsl */ `
attribute vec3 aRise;
uniform float above;
varying vec2 vRise;

void main() {
  vRise = vec2(mix(aRise.x, aRise.y, above), aRise.z);
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`;

const FRAGMENT = /* glsl */ `
uniform vec3 far;
uniform vec3 near;
uniform vec3 mist;
varying vec2 vRise;

void main() {
  gl_FragColor = vec4(mix(mist, vRise.y > 0.5 ? near : far, smoothstep(0.1, 0.75, vRise.x)), 1.0);
  #include <colorspace_fragment>
}
`;

/** Both rings as one shape, the nearer one last. */
function rings(): BufferGeometry {
  const sheets = [farHills(), nearHills()];
  const all = (of: 'points' | 'rise') => Float32Array.from(sheets.flatMap((sheet) => sheet[of]));
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(all('points'), 3))
    .setAttribute('aRise', new BufferAttribute(all('rise'), 3));
}

export function createHorizon(): Horizon {
  const above = { value: 0 };
  const uniforms = { far: { value: new Color() }, near: { value: new Color() }, mist: { value: new Color() }, above };
  const material = new ShaderMaterial({
    uniforms,
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    side: DoubleSide,
    depthWrite: false,
    fog: false,
    toneMapped: false,
  });
  const mesh = new Mesh(rings(), material);
  mesh.renderOrder = SKY_ORDER + 1;
  mesh.frustumCulled = false;
  return {
    mesh,
    far: uniforms.far.value,
    near: uniforms.near.value,
    mist: uniforms.mist.value,
    follow(x, y, z) {
      mesh.position.set(x, Math.max(0, y - EYE), z);
      // From above the hills' feet are lost in the mist, and their palms with them: they would float.
      above.value = clamp((y - EYE) / EYE, 0, 1);
    },
    dispose() {
      mesh.removeFromParent();
      mesh.geometry.dispose();
      material.dispose();
    },
  };
}
