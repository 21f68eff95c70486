/** The squares that glowing particles are drawn with, and the shader that places them. */

import {
  BufferAttribute,
  CustomBlending,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  OneFactor,
  ShaderMaterial,
} from 'three';
import { glowShapes } from './glow-shapes.ts';

/**
 * The mode in `iP.z` is compared with 0.5 and 1.5 because attributes are floats. Squares that face
 * the camera get their corners added in eye space; those on the ground, along x and z before the
 * view is applied. A stretched one follows its direction as seen on screen and shortens as that
 * points at the camera, but never below its size. Cell 5 means column 1, row 1 from the top.
 */
const vertexShader = /* glsl */ `
attribute vec3 iPos;
attribute vec4 iDir;
attribute vec4 iCol;
attribute vec4 iP;
varying vec2 vUv;
varying vec4 vCol;
void main() {
  vec2 c = position.xy;
  float size = iP.x;
  vec2 turned = size * mat2(cos(iP.y), sin(iP.y), -sin(iP.y), cos(iP.y)) * c;
  vec4 eye = modelViewMatrix * vec4(iPos, 1.0);
  if (iP.z < 0.5) eye.xy += turned;
  else if (iP.z < 1.5) eye = modelViewMatrix * vec4(iPos + vec3(turned.x, 0.0, turned.y), 1.0);
  else {
    vec2 along = (modelViewMatrix * vec4(iDir.xyz, 0.0)).xy;
    float seen = length(along);
    along = seen > 0.0001 ? along / seen : vec2(0.0, 1.0);
    eye.xy += vec2(-along.y, along.x) * c.x * size + along * c.y * max(size, iDir.w * seen);
  }
  gl_Position = projectionMatrix * eye;
  vec2 cell = vec2(mod(iP.w, 4.0), floor(iP.w / 4.0));
  vUv = vec2((cell.x + 0.5 + c.x) / 4.0, 1.0 - (cell.y + 0.5 - c.y) / 2.0);
  vCol = iCol;
}`;

/**
 * The sign of the alpha is only a flag: −0.5 has the strength of 0.5 but keeps its colour. The
 * fourth power keeps the white to the core: 55% where the shape is full, about 3% where it is half
 * as bright.
 */
const fragmentShader = /* glsl */ `
uniform sampler2D map;
varying vec2 vUv;
varying vec4 vCol;
void main() {
  float m = texture2D(map, vUv).r;
  float a = m * abs(vCol.a);
  if (a < 0.004) discard;
  float hot = vCol.a < 0.0 ? 0.0 : 1.0;
  gl_FragColor = vec4(mix(vCol.rgb, vec3(1.0), m * m * m * m * 0.55 * hot) * a, 1.0);
}`;

/** `iDir` is a direction with its length, `iCol` has a negative alpha where it stays coloured, `iP` is size, turn, mode, cell. */
export function createQuads(capacity: number) {
  const geometry = new InstancedBufferGeometry();
  const corners = new Float32Array([-0.5, -0.5, 0, 0.5, -0.5, 0, 0.5, 0.5, 0, -0.5, 0.5, 0]);
  geometry.setAttribute('position', new BufferAttribute(corners, 3));
  geometry.setIndex([0, 1, 2, 0, 2, 3]);
  const attribute = (name: string, size: number) => {
    const made = new InstancedBufferAttribute(new Float32Array(capacity * size), size).setUsage(DynamicDrawUsage);
    geometry.setAttribute(name, made);
    return made;
  };
  // Both sides must be drawn: squares on the ground wind so that their front looks down, and
  // stretched ones come out mirrored.
  const material = new ShaderMaterial({
    uniforms: { map: { value: glowShapes() } },
    vertexShader,
    fragmentShader,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    blending: CustomBlending,
    blendSrc: OneFactor,
    blendDst: OneFactor,
  });
  const mesh = new Mesh(geometry, material);
  mesh.name = 'fx:glow';
  // The shader places the squares, so bounds taken from the four corners would say nothing of
  // where they are, and culling could hide them all.
  mesh.frustumCulled = false;
  mesh.renderOrder = 8;
  mesh.raycast = () => {};
  return {
    mesh,
    places: attribute('iPos', 3),
    ways: attribute('iDir', 4),
    colors: attribute('iCol', 4),
    looks: attribute('iP', 4),
  };
}
