/*
 * Runs the motion's GLSL on the GPU and checks where it puts single corners. `moved` places the
 * steps in a fragment shader, with the soldier's attributes as uniforms, and reads the new
 * position back as a colour. The expected numbers follow from the formulas at moments where the
 * waves are easy to work out. The last tests add `legEncode`, which writes leg lengths into
 * `aPart` and returns the stride that the feet have to match.
 */
import {
  BufferAttribute,
  BufferGeometry,
  FloatType,
  Mesh,
  NearestFilter,
  OrthographicCamera,
  RawShaderMaterial,
  WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { expect, test } from 'vitest';
import { PART } from '../builder.ts';
import { battleMaterial, legEncode } from './battle-material.ts';
import { idle, type Motion, motionCode, movedBy } from './motion.ts';
import { troopMaterial } from './troop-material.ts';
import { SWING, WEAPON_GLSL } from './weapon-swing.ts';

const inputs = ['aPart', 'aPhase', 'aWpn', 'aAtkM', 'aHit', 'uTime', 'uAnim', 'uAttack'] as const;
type Inputs = Partial<Record<(typeof inputs)[number], number>>;

const renderer = new WebGLRenderer();
/**
 * Floats, because positions are negative or above 1 and a target of bytes would clamp them.
 */
const target = new WebGLRenderTarget(1, 1, { type: FloatType, minFilter: NearestFilter, magFilter: NearestFilter });
/**
 * One triangle that reaches past the corners of the view and so covers the single pixel. The
 * vertex shader ignores the camera.
 */
const triangle = new BufferGeometry().setAttribute(
  'position',
  new BufferAttribute(new Float32Array([-1, -1, 0, 3, -1, 0, -1, 3, 0]), 3),
);

/** Where the GPU moves a corner to. */
function moved(motion: Motion, at: readonly number[], given: Inputs): number[] {
  const material = new RawShaderMaterial({
    vertexShader: 'attribute vec3 position; void main() { gl_Position = vec4(position, 1.0); }',
    fragmentShader: `precision highp float;
uniform vec3 at;
${inputs.map((name) => `uniform float ${name};`).join('\n')}
${WEAPON_GLSL}
void main() { vec3 transformed = at; ${motionCode(motion)} gl_FragColor = vec4(transformed, 1.0); }`,
    uniforms: { at: { value: at } },
  });
  // Inputs that a case leaves out are 0, so `uAnim` stops the clock of `idle` unless a case sets
  // it.
  for (const name of inputs) material.uniforms[name] = { value: given[name] ?? 0 };
  renderer.setRenderTarget(target);
  renderer.render(new Mesh(triangle, material), new OrthographicCamera());
  const out = new Float32Array(4);
  renderer.readRenderTargetPixels(target, 0, 0, 1, 1, out);
  return [...out.subarray(0, 3)];
}

const near = (values: readonly number[]) => values.map((value) => expect.closeTo(value, 3));
const fighting = movedBy(battleMaterial(troopMaterial(true))).motion!;

test('troops move by their parts and phases', () => {
  // The sine is 1 here, so with `t` at 0 each wave stands at its peak. The spear moves by 0.05 and
  // 0.28 * 0.5 = 0.14; a foot at height 0 has the weight 0.9 and goes 0.9 * 0.18 = 0.162 ahead and
  // 0.9 * 0.12 = 0.108 up.
  const quarter = Math.PI / 2;
  const cases: [string, number[], Inputs, number[]][] = [
    ['a frozen spear at rest', [0.3, 1, 0], { aPart: 1, uTime: 7, uAttack: 1 }, [0.3, 1, 0]],
    [
      'a frozen spear in its own pose',
      [0.3, 1, 0],
      { aPart: 1, aPhase: quarter, uTime: 7, uAttack: 0.5 },
      [0.3, 1.05, 0.14],
    ],
    ['a body that bobs', [0, 0.5, 0], { aPhase: quarter, uAnim: 1 }, [0, 0.53, 0]],
    ['a hip', [0, 0.9, 0], { aPart: 4, aPhase: quarter }, [0, 0.9, 0]],
    ['a foot swung ahead, and lifted', [0, 0, 0], { aPart: 4.3, aPhase: quarter }, [0, 0.108, 0.162]],
    ['the other foot, behind on the ground', [0, 0, 0], { aPart: 5.2, aPhase: quarter }, [0, 0, -0.162]],
    ['the root of a trunk', [0, 1.4, 1], { aPart: 3, aPhase: 1 }, [0, 1.4, 1]],
  ];
  for (const [what, at, given, wanted] of cases) expect(moved(idle, at, given), what).toEqual(near(wanted));
});

test('weapons strike by their kind and strength, also where nothing else moves', () => {
  const tip = [0.3, 1.55, 0.15];
  /** The clock at a moment of the blow. */
  const blow = (p: number, aWpn: number, aAtkM: number) => ({ aPart: PART.weapon, aWpn, aAtkM, uTime: p / 0.95 });
  // The tip stands 1 above the point at y 0.55 and z 0.15. Tilted forward about it by 1.2 radians,
  // it comes to about y 0.91 and z 1.08, from where the spear is drawn back by 0.3 or thrust by
  // 0.72.
  const levelled = [0.3, 0.55 + Math.cos(1.2), 0.15 + Math.sin(1.2)] as const;
  // `aAtkM` carries the march in steps of 2 above the strength: 1 + 2 * 1007 has to strike like a
  // plain 1.
  const cases: [string, Inputs, number[]][] = [
    ['no strength', blow(0.4, SWING.thrust, 0), tip],
    ['a spear drawn back', blow(0.35, SWING.thrust, 1), [0.3, levelled[1], levelled[2] - 0.3]],
    ['a spear thrust, while marching', blow(0.5, SWING.thrust, 1 + 2 * 1007), [0.3, levelled[1], levelled[2] + 0.72]],
    ['an arrow drawn', blow(0.2, SWING.bow, 1), [0.3, 1.55, 0.01]],
    ['an arrow on its way', blow(0.5, SWING.bow, 1), [-0.34, 0.45, 0.1]],
    ['a weak shot', blow(0.5, SWING.bow, 0.5), tip],
  ];
  for (const [what, given, wanted] of cases) expect(moved(fighting, tip, given), what).toEqual(near(wanted));
  const hand = [0.34, 0.3, 0.12];
  expect(moved(fighting, hand, blow(0.5, SWING.hammer, 1))).toEqual(near(hand));
});

/** A corner for each height, on the legs. */
function legs(...heights: number[]): BufferGeometry {
  const shape = new BufferGeometry();
  shape.setAttribute('position', new BufferAttribute(new Float32Array(heights.flatMap((y) => [0, y, 0])), 3));
  // Corners alternate between the two legs, 4 and 5, the whole numbers to which `legEncode` adds a
  // fraction.
  return shape.setAttribute('aPart', new BufferAttribute(new Float32Array(heights.map((_, i) => 4 + (i % 2))), 1));
}

test('planted feet stay where they tread', () => {
  for (const heights of [
    [0, 0, 1.28],
    [0, 0, 0.09],
  ]) {
    const shape = legs(...heights);
    // Has to run before `foot` reads `aPart`, since it changes that attribute in place.
    const stride = legEncode(shape);
    const foot = (step: number) =>
      moved(fighting, [0, 0, 0], { aPart: shape.getAttribute('aPart').getX(0), aAtkM: 2 * (step + 65 * 15) });
    const [, , start] = foot(0);
    for (const step of [8, 20, 31]) {
      const [, y, z] = foot(step);
      // A planted foot slides back under the body as fast as the body advances. At step 8 of 64
      // that is an eighth of the stride, and adding it gives the starting place again.
      expect([y, z! + (step / 64) * stride]).toEqual(near([0, start!]));
    }
    expect(foot(48)[1]).toBeGreaterThan(0.09);
  }
});

test('the stride follows the legs', () => {
  // The stride is 1.64 times the legs' extent but at least 0.88, and 0 for legs without height.
  // The part gains an eighth of the extent, 1.28 / 8 = 0.16, and stops at 0.45: from 4.5 on, the
  // shader would take it for the other leg.
  const cases: [heights: number[], stride: number, part: number][] = [
    [[0, 1.28], 1.64 * 1.28, 4.16],
    [[0, 0.25], 0.88, 4 + 0.25 / 8],
    [[0, 5], 8.2, 4.45],
    [[-0.2, 1], 1.64 * 1.2, 4.15],
    [[0, 0], 0, 4],
  ];
  for (const [heights, stride, part] of cases) {
    const shape = legs(...heights);
    expect(legEncode(shape)).toBeCloseTo(stride);
    expect(shape.getAttribute('aPart').getX(0)).toBeCloseTo(part);
  }
  expect(legEncode(new BufferGeometry())).toBe(0);
});
