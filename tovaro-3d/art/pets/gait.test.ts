/*
 * Runs the gait's GLSL on the GPU and measures where corners end up, so the tests check the shader
 * code itself and not a copy of it in TypeScript. One program is built when the module loads and
 * shared by the tests that move corners: `gaitAt` makes the gait values, `move` sends them through
 * the shader and reads the positions back. The last two tests need no GPU; they check on plain
 * geometry how corners are given to legs, head, tail and wheels. A browser with WebGL 2 is
 * required.
 */
import { BoxGeometry, BufferGeometry, Float32BufferAttribute } from 'three';
import { afterAll, expect, test } from 'vitest';
import { gaitCode, PART, STRIDE_K, writeGait } from './gait.ts';
import { autoQuadRig, rigGeometry, strideOfRig } from './gait-rig.ts';

/** Runs the gait's own shader code on the GPU and reads back where it puts each corner. */
const gl = document.createElement('canvas').getContext('webgl2')!;
// Browsers allow only a limited number of live contexts, so this one is given back at the end.
afterAll(() => gl.getExtension('WEBGL_lose_context')?.loseContext());
const program = gl.createProgram();
// The vertex shader declares the inputs around `gaitCode` and hands out the moved corner. The
// fragment shader does nothing but is needed for linking. `#version` has to be the very first
// characters of each source.
for (const [type, source] of [
  [
    gl.VERTEX_SHADER,
    `#version 300 es
in vec4 aRig; in vec4 aGait; in vec3 corner; out vec3 moved;
uniform float uGaitT; uniform float uGaitR;
${gaitCode}
void main() { moved = gaitMove(corner); }`,
  ],
  [gl.FRAGMENT_SHADER, '#version 300 es\nvoid main() {}'],
] as const) {
  const shader = gl.createShader(type)!;
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  gl.attachShader(program, shader);
}
// Has to come before linking, which is when the list of captured outputs takes effect.
gl.transformFeedbackVaryings(program, ['moved'], gl.SEPARATE_ATTRIBS);
gl.linkProgram(program);

interface Corner {
  at: [number, number, number];
  /** Part, pivot y, pivot z, pivot x. */
  rig: [number, number, number, number];
  /**
   * Four numbers, as `aGait` is read four at a time; any other count would shift the values of the
   * corners after it.
   */
  gait: number[];
}

/**
 * Draws each corner as one point and captures `moved` instead of pixels. Results come back in the
 * order of `corners`, in the animal's own units.
 */
function move(corners: Corner[], { time = 0, wheelR = 0.4 } = {}): { x: number; y: number; z: number }[] {
  gl.useProgram(program);
  gl.uniform1f(gl.getUniformLocation(program, 'uGaitT'), time);
  gl.uniform1f(gl.getUniformLocation(program, 'uGaitR'), wheelR);
  for (const [name, size, values] of [
    ['corner', 3, corners.flatMap(({ at }) => at)],
    ['aRig', 4, corners.flatMap(({ rig }) => rig)],
    ['aGait', 4, corners.flatMap(({ gait }) => gait)],
  ] as const) {
    const where = gl.getAttribLocation(program, name);
    gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
    gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(values), gl.STATIC_DRAW);
    gl.enableVertexAttribArray(where);
    // The pointer remembers the buffer bound at this moment, so each buffer is bound and filled
    // first, and unbinding it later takes nothing away.
    gl.vertexAttribPointer(where, size, gl.FLOAT, false, 0, 0);
  }
  const out = new Float32Array(corners.length * 3);
  const buffer = gl.createBuffer();
  gl.bindBuffer(gl.ARRAY_BUFFER, null);
  // This also binds the buffer to the general target, which is why the next line can give it its
  // size: 12 bytes a corner.
  gl.bindBufferBase(gl.TRANSFORM_FEEDBACK_BUFFER, 0, buffer);
  gl.bufferData(gl.TRANSFORM_FEEDBACK_BUFFER, out.byteLength, gl.STREAM_READ);
  gl.enable(gl.RASTERIZER_DISCARD);
  gl.beginTransformFeedback(gl.POINTS);
  gl.drawArrays(gl.POINTS, 0, corners.length);
  // Capturing has to end before the buffer may be read.
  gl.endTransformFeedback();
  gl.disable(gl.RASTERIZER_DISCARD);
  gl.getBufferSubData(gl.TRANSFORM_FEEDBACK_BUFFER, 0, out);
  return corners.map((_, i) => ({ x: out[i * 3]!, y: out[i * 3 + 1]!, z: out[i * 3 + 2]! }));
}

/**
 * `distance` is in tiles; dividing by `scale` turns it into the animal's own units. At size 0.3, 6
 * tiles are 20 units.
 */
function gaitAt(distance: number, walking: number, stride: number, scale = 1, seed = 0): number[] {
  const out: number[] = [];
  writeGait(out, 0, distance / scale, walking, stride, seed);
  return out;
}

test.each([
  { leg: 0.2, scale: 0.95, speed: 0.4 },
  { leg: 0.64, scale: 1, speed: 1.3 },
  { leg: 0.64, scale: 0.3, speed: 6 },
])('a planted sole stays where it is: leg $leg, size $scale, $speed tiles a second', ({ leg, scale, speed }) => {
  const stride = STRIDE_K * leg;
  // Two seconds at 60 frames each; at 1.3 tiles a second the last frame is at 2.58 tiles.
  const frames = Array.from({ length: 120 }, (_, i) => (i * speed) / 60);
  // The two front legs are half a cycle apart.
  for (const [part, offset] of [
    [PART.legFL, 0],
    [PART.legFR, 0.5],
  ] as const) {
    const soles = move(
      frames.map((way) => ({ at: [0.1, 0, 0.3], rig: [part, leg, 0.3, 0.1], gait: gaitAt(way, 1, stride, scale) })),
    );
    const steps = new Map<number, number[]>();
    frames.forEach((way, i) => {
      const cycle = way / (stride * scale) + offset;
      // A foot is on the ground in the first half of its cycle; stopping at 0.499 keeps rounding
      // at the moment of lifting out of the measurement.
      if (cycle % 1 > 0.499) return;
      const step = Math.floor(cycle);
      // The sole's place on the ground: the way walked plus its own z, brought back to tiles.
      // Frames are gathered by step, since each step has a new place.
      steps.set(step, [...(steps.get(step) ?? []), way + soles[i]!.z * scale]);
    });
    // Without this the loop below could pass with nothing to compare.
    expect(steps.size).toBeGreaterThan(1);
    for (const places of steps.values()) expect(Math.max(...places) - Math.min(...places)).toBeLessThan(0.002 * scale);
  }
});

test('a wheel rolls forward: what touches the ground stands still', () => {
  const radius = 0.4;
  const bottom = (way: number): Corner => ({
    at: [0.6, 0.02, -0.1],
    rig: [PART.wheel, 0.42, -0.1, 0.6],
    gait: gaitAt(way, 0, 1),
  });
  // The corner lies exactly one radius below the axle. After 0.01 tiles the wheel has turned 0.01
  // / 0.4 = 0.025 radians, which takes the corner back by as much as the wheel went forward; after
  // a full circumference it is at its old height.
  const [start, later, round] = move([bottom(0), bottom(0.01), bottom(2 * Math.PI * radius)], { wheelR: radius });
  expect(later!.z + 0.01).toBeCloseTo(start!.z, 4);
  expect(round!.y).toBeCloseTo(start!.y, 4);
});

test('a standing animal keeps its legs straight, swishes its tail and grazes now and then', () => {
  // The distance is not zero, so the legs have to be straight because `walking` is 0, not because
  // the cycle is at its start.
  const standing = gaitAt(0.37, 0, 1);
  const leg: Corner = { at: [0.2, 0, 0.5], rig: [PART.legHL, 0.6, 0.4, 0.2], gait: standing };
  const muzzle: Corner = { at: [0, 1.2, 1.2], rig: [PART.head, 1, 0.6, 0], gait: standing };
  const tail: Corner = { at: [0, 0.8, -1], rig: [PART.tail, 1, -0.7, 0], gait: standing };
  const [foot, head, tip] = move([leg, muzzle, tail], { time: 0.7 });
  expect(foot!.z).toBeCloseTo(0.5);
  expect(head!.y).toBeCloseTo(1.2);
  expect(Math.abs(tip!.x)).toBeGreaterThan(0.1);
  // Here 0.6 · time is π/2, at about 2.6 seconds, and the muzzle has to be more than 0.1 below its
  // resting height of 1.2.
  expect(move([muzzle], { time: Math.PI / 2 / 0.6 })[0]!.y).toBeLessThan(1.1);
});

/** A box of a body on four box legs, with a head in front. */
function beast(): BufferGeometry {
  const corners: number[] = [];
  const box = (width: number, height: number, depth: number, x: number, y: number, z: number) =>
    corners.push(
      ...new BoxGeometry(width, height, depth).translate(x, y, z).toNonIndexed().getAttribute('position').array,
    );
  for (const z of [0.5, -0.5]) for (const x of [-0.2, 0.2]) box(0.1, 0.5, 0.1, x, 0.25, z);
  box(0.6, 0.5, 1.4, 0, 0.75, 0);
  box(0.2, 0.3, 0.3, 0, 1.05, 0.85);
  return new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3));
}

test('an animal is split by its shape', () => {
  const geometry = beast();
  // The beast is 1.2 high and reaches from z −0.7 to 1. That puts the hips at 0.4 · 1.2 = 0.48,
  // the head ahead of 0.626 and above 0.66, and the tail behind −0.53.
  const spec = autoQuadRig(geometry, { legTopK: 0.4 });
  expect(spec.legs!.map(({ x, z }) => [x, z].map((v) => Math.round(v * 10) / 10))).toEqual([
    [-0.2, 0.5],
    [0.2, 0.5],
    [-0.2, -0.5],
    [0.2, -0.5],
  ]);
  expect(strideOfRig(geometry, spec)).toBeCloseTo(STRIDE_K * 0.48);
  expect(strideOfRig(geometry, {}, 0.42)).toBe(0.42);
  const rig = rigGeometry(geometry, spec).getAttribute('aRig');
  const position = geometry.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // Relies on `PART` numbering the legs 1 to 4 in the order of `spec.legs`; 0 means no leg and
    // falls through to the next line. The tops of the leg boxes, at 0.5, are above the hips and
    // count as body or tail.
    const leg = y < 0.48 ? 1 + (z > 0 ? 0 : 2) + (x > 0 ? 1 : 0) : 0;
    const expected = leg || (z > 0.61 && y > 0.66 ? PART.head : z < -0.53 ? PART.tail : PART.body);
    expect(rig.getX(i), `${x} ${y} ${z}`).toBe(expected);
  }
});

test('wheels come before legs, and the first leg before the second', () => {
  // In turn: inside the wheel and the first leg; inside both legs but not the wheel; inside both
  // legs and nearer to the second; above both hips.
  const points = [
    [0.6, 0.3, 0],
    [0.3, 0.3, 0],
    [0.05, 0.1, 0],
    [0.05, 0.6, 0],
  ];
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(points.flat(), 3));
  rigGeometry(geometry, {
    wheels: [{ x: 0.6, y: 0.4, z: 0, r: 0.4, xMin: 0.5 }],
    legs: [
      { x: 0.2, z: 0, r: 0.5, top: 0.5 },
      { x: 0, z: 0, r: 0.5, top: 0.5 },
    ],
  });
  const rig = geometry.getAttribute('aRig');
  expect(points.map((_, i) => rig.getX(i))).toEqual([PART.wheel, PART.legFL, PART.legFL, PART.body]);
});
