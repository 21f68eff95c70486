/**
 * Soft puffs of dust and smoke in one draw call. They blend normally, since glowing particles cannot show
 * earthy brown or black.
 */

import {
  Box3,
  BufferGeometry,
  Color,
  DynamicDrawUsage,
  InterleavedBuffer,
  InterleavedBufferAttribute,
  type Object3D,
  type PerspectiveCamera,
  Points,
  type Scene,
  ShaderMaterial,
  Sphere,
  Vector2,
  Vector3,
  type WebGLRenderer,
} from 'three';
import { clamp } from '../../core/motion.ts';
import { linearRgb } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import { tag } from '../../model/chunk-site.ts';

/** One emission. Lengths in world units, times in seconds; every puff varies a little around these. */
export interface PuffOptions {
  /** The box in which puffs start. */
  spread?: number;
  /** Horizontal speed. */
  speed?: number;
  /** Upward speed. */
  up?: number;
  delay?: number;
  life?: number;
  /** Diameter at the start and at the end. */
  size?: number;
  size1?: number;
  /** Opacity at its peak. */
  alpha?: number;
  /** Downward pull; negative lets smoke rise. */
  grav?: number;
  drag?: number;
  col?: number;
  /** Fades at the same rate all its life, like smoke; without it most is gone at half time, like dust. */
  even?: boolean;
}

export interface PuffPool {
  /** The number of puffs alive. */
  readonly busy: number;
  emit(point: { x: number; y: number; z: number }, n: number, options?: PuffOptions): void;
  /** Once per frame; any clock in seconds will do, also the server's. */
  update(seconds: number): void;
  clear(): void;
  dispose(): void;
}

const CAPACITY: Record<Quality, number> = { high: 600, medium: 320, low: 160 };
const EMISSION: Record<Quality, number> = { high: 1, medium: 0.75, low: 0.5 };
/** When the pool is full, only every so many slots are searched for the oldest puff. */
const SAMPLED = 7;
const FADE_IN = 0.12;
const FLOOR = 0.05;

/** What the GPU gets of each puff: how many numbers, in this order. */
const SENT = { position: 3, aSize: 1, aSeed: 1, aCol: 4 } as const;
/** Their places in its row. */
const [X, Y, Z, SIZE, OPACITY, SENT_ROW] = [0, 1, 2, 3, 8, 9];

/** One puff's other numbers: their places in its row. */
const [VX, VY, VZ, AGE, LIFE, SIZE0, SIZE1, ALPHA, GRAV, DRAG, EVEN, ROW] = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11];

const vertexShader = /* glsl */ `
attribute float aSize;
attribute float aSeed;
attribute vec4 aCol;
uniform float uScale;
uniform float fogNear;
uniform float fogFar;
varying vec4 vCol;
varying float vFog;
varying float vSeed;
void main() {
  vec4 eye = modelViewMatrix * vec4(position, 1.0);
  gl_Position = projectionMatrix * eye;
  gl_PointSize = clamp(aSize * uScale / max(0.1, -eye.z), 0.0, 256.0);
  vFog = smoothstep(fogNear, fogFar, -eye.z);
  vSeed = aSeed;
  // Right before the lens it would veil the whole picture.
  vCol = vec4(aCol.rgb, aCol.a * smoothstep(1.0, 4.0, -eye.z));
}`;

const fragmentShader = /* glsl */ `
uniform vec3 fogColor;
varying vec4 vCol;
varying float vFog;
varying float vSeed;
void main() {
  vec2 p = gl_PointCoord * 2.0 - 1.0;
  float r = length(p);
  if (r > 1.0) discard;
  float a = atan(p.y, p.x);
  float ragged = r + 0.12 * sin(3.0 * a + 6.28 * vSeed) + 0.08 * sin(5.0 * a + 17.0 * vSeed);
  float alpha = vCol.a * (1.0 - smoothstep(0.35, 1.0, ragged));
  if (alpha < 0.01) discard;
  vec3 lit = vCol.rgb * (0.82 - 0.18 * p.y);
  gl_FragColor = vec4(mix(lit, fogColor, 0.8 * vFog), alpha);
  #include <colorspace_fragment>
}`;

const surface = new Vector2();
const bounds = new Box3();
const corner = new Vector3();

export function createPuffs(parent: Object3D, tier: Quality, random: () => number = Math.random): PuffPool {
  const capacity = CAPACITY[tier];
  const rows = new Float32Array(capacity * ROW);
  const geometry = new BufferGeometry();
  const sent = new Float32Array(capacity * SENT_ROW);
  const buffer = new InterleavedBuffer(sent, SENT_ROW).setUsage(DynamicDrawUsage);
  let offset = 0;
  for (const [name, size] of Object.entries(SENT)) {
    geometry.setAttribute(name, new InterleavedBufferAttribute(buffer, size, offset));
    offset += size;
  }
  geometry.setDrawRange(0, 0);
  const around = (geometry.boundingSphere = new Sphere());

  const uniforms = {
    uScale: { value: 400 },
    fogColor: { value: new Color() },
    fogNear: { value: 60 },
    fogFar: { value: 130 },
  };
  const material = new ShaderMaterial({ uniforms, vertexShader, fragmentShader, transparent: true, depthWrite: false });
  const points = tag(new Points(geometry, material), { noPick: true });
  points.name = 'land:puffs';
  points.renderOrder = 5;
  points.visible = false;
  points.raycast = () => {};
  points.onBeforeRender = (renderer, scene, camera) => {
    const height = pictureHeight(renderer);
    const { fov = 40 } = camera as Partial<PerspectiveCamera>;
    uniforms.uScale.value = height / (2 * Math.tan((fov * Math.PI) / 360));
    const fog = (scene as Scene).fog as { isFog?: boolean; color: Color; near: number; far: number } | null;
    if (!fog?.isFog) return;
    uniforms.fogColor.value.copy(fog.color);
    // Below zero it says more than where fog begins: see `RoundFog`.
    uniforms.fogNear.value = Math.abs(fog.near);
    uniforms.fogFar.value = fog.far;
  };
  parent.add(points);

  let live = 0;
  let clock: number | undefined;

  const show = () => {
    geometry.setDrawRange(0, live);
    points.visible = live > 0;
  };

  const freeSlot = (): number => {
    if (live < capacity) return live++;
    let oldest = 0;
    for (let slot = SAMPLED; slot < capacity; slot += SAMPLED)
      if (rows[slot * ROW + AGE]! > rows[oldest * ROW + AGE]!) oldest = slot;
    return oldest;
  };

  const start = (point: { x: number; y: number; z: number }, options: PuffOptions) => {
    const { spread = 0.3, speed = 1, up = 0.6, delay = 0, life = 1.4, size = 0.5, size1 = size * 2.4 } = options;
    const slot = freeSlot();
    const x = point.x + (random() - 0.5) * spread;
    const y = point.y + (random() - 0.5) * spread * 0.4;
    const z = point.z + (random() - 0.5) * spread;
    const angle = random() * 6.2832;
    const flat = speed * (0.4 + 0.6 * random());
    const row = slot * ROW;
    rows[row + VX] = Math.cos(angle) * flat;
    rows[row + VY] = up * (0.6 + 0.6 * random());
    rows[row + VZ] = Math.sin(angle) * flat;
    // Ages, not times of birth: a 32-bit float cannot hold the seconds since 1970 to the minute.
    rows[row + AGE] = -delay - 0.05 * random();
    rows[row + LIFE] = life * (0.75 + 0.5 * random());
    rows[row + SIZE0] = size * (0.8 + 0.4 * random());
    rows[row + SIZE1] = size1 * (0.8 + 0.4 * random());
    rows[row + ALPHA] = options.alpha ?? 0.7;
    rows[row + GRAV] = options.grav ?? -0.2;
    rows[row + DRAG] = options.drag ?? 1.6;
    rows[row + EVEN] = options.even ? 1 : 0;
    const [r, g, b] = linearRgb(options.col ?? 0xc8b088);
    const shade = 0.85 + 0.25 * random();
    const noise = Math.sin(x * 12.9898 + z * 78.233) * 43758.5453;
    const seed = noise - Math.floor(noise);
    sent.set([x, y, z, 0, seed, r * shade, g * shade, b * shade, 0], slot * SENT_ROW);
  };

  const move = (from: number, slot: number) => {
    rows.copyWithin(slot * ROW, from * ROW, (from + 1) * ROW);
    sent.copyWithin(slot * SENT_ROW, from * SENT_ROW, (from + 1) * SENT_ROW);
  };

  /** Moves a puff by `dt` and works out how it looks at its age. */
  const advance = (slot: number, age: number, dt: number) => {
    const row = slot * ROW;
    const shown = slot * SENT_ROW;
    const decay = Math.exp(-rows[row + DRAG]! * dt);
    rows[row + VX]! *= decay;
    rows[row + VY] = rows[row + VY]! * decay - rows[row + GRAV]! * dt;
    rows[row + VZ]! *= decay;
    sent[shown + X]! += rows[row + VX]! * dt;
    sent[shown + Y] = Math.max(FLOOR, sent[shown + Y]! + rows[row + VY]! * dt);
    sent[shown + Z]! += rows[row + VZ]! * dt;
    const u = age / rows[row + LIFE]!;
    const rest = (1 - u) * (1 - u);
    const size0 = rows[row + SIZE0]!;
    sent[shown + SIZE] = size0 + (rows[row + SIZE1]! - size0) * (1 - rest);
    const left = rows[row + EVEN] ? 1 - u : rest * (1 - 0.3 * u);
    sent[shown + OPACITY] = rows[row + ALPHA]! * Math.min(1, age / FADE_IN) * left;
  };

  /** None is drawn or sent while all are out of view. */
  const measure = () => {
    let largest = 0;
    bounds.makeEmpty();
    for (let at = 0; at < live * SENT_ROW; at += SENT_ROW) {
      bounds.expandByPoint(corner.fromArray(sent, at));
      largest = Math.max(largest, sent[at + SIZE]!);
    }
    bounds.getBoundingSphere(around).radius += largest;
  };

  return {
    get busy() {
      return live;
    },

    emit(point, n, options = {}) {
      const count = Math.max(1, Math.round(n * EMISSION[tier]));
      for (let i = 0; i < count; i++) start(point, options);
    },

    update(seconds) {
      // A clock that was set back must not freeze the puffs until it catches up.
      const passed = Math.max(0, seconds - (clock ?? seconds));
      clock = seconds;
      const dt = clamp(passed, 0, 0.1);
      let kept = 0;
      for (let slot = 0; slot < live; slot++) {
        const age = rows[slot * ROW + AGE]! + passed;
        if (age > rows[slot * ROW + LIFE]!) continue;
        if (slot !== kept) move(slot, kept);
        rows[kept * ROW + AGE] = age;
        if (age >= 0) advance(kept, age, dt);
        else sent[kept * SENT_ROW + SIZE] = sent[kept * SENT_ROW + OPACITY] = 0;
        kept++;
      }
      live = kept;
      show();
      if (live === 0) return;
      measure();
      buffer.clearUpdateRanges();
      buffer.addUpdateRange(0, live * SENT_ROW);
      buffer.needsUpdate = true;
    },

    clear() {
      live = 0;
      show();
    },

    dispose() {
      points.removeFromParent();
      geometry.dispose();
      material.dispose();
    },
  };
}

function pictureHeight(renderer: WebGLRenderer): number {
  return renderer.getRenderTarget()?.height ?? renderer.getDrawingBufferSize(surface).y;
}
