/**
 * Far soldiers: one card that turns to the camera and shows the near model from the nearest of eight sides, as the
 * battle's camera looks down on it. The picture knows the team's cloth in black and in white, so that every team's
 * colour lies between the two.
 */

import {
  BufferAttribute,
  BufferGeometry,
  DirectionalLight,
  HemisphereLight,
  InstancedMesh,
  LinearMipmapLinearFilter,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  OrthographicCamera,
  Scene,
  Sphere,
  SRGBColorSpace,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { shared } from '../../../core/dispose.ts';
import { hook, inject } from '../../../core/material.ts';
import { offScreen } from '../../../services/gl/off-screen.ts';
import { onRestored } from '../../../services/gl/renderer.ts';
import { isPlaceholder, SENT_TEAM } from './looks.ts';
import { movedBy } from './motion.ts';

/** Pixels of one side's picture; four stand in a row, two rows for each cloth. */
const CELL = 96;
const SIDES = 8;
/** How steeply the pictures look down. */
const TILT = 0.85;
const [SIN, COS] = [Math.sin(TILT), Math.cos(TILT)];

export interface Impostor {
  geo: BufferGeometry;
  mat: MeshBasicMaterial;
  rt: WebGLRenderTarget;
}

/** What a picture has to hold, seen from every side: up from the feet as the picture shows it. */
interface Frame {
  bottom: number;
  side: number;
  /** The model's true height. */
  height: number;
}

/** What draws each renderer's pictures again: they exist on its GPU only. */
const portraits = new WeakMap<WebGLRenderer, (() => void)[]>();
onRestored((renderer) => {
  for (const draw of portraits.get(renderer) ?? []) draw();
});

/** The card for a model, in the pose that `mat` gives it at rest. Cloth in the placeholder colour takes `aTeam`. */
export function impostorGeo(src: BufferGeometry, mat: Material, renderer: WebGLRenderer): Impostor {
  const frame = framed(src);
  const rt = new WebGLRenderTarget(4 * CELL, 4 * CELL, {
    colorSpace: SRGBColorSpace,
    generateMipmaps: true,
    minFilter: LinearMipmapLinearFilter,
  });
  rt.texture.userData.quilKeep = true;
  const draw = () => portray(src, mat, renderer, rt, frame);
  draw();
  const drawn = portraits.get(renderer) ?? [];
  portraits.set(renderer, drawn);
  drawn.push(draw);
  return { geo: card(frame), mat: pictured(rt), rt };
}

function framed(src: BufferGeometry): Frame {
  const { array, count } = src.getAttribute('position');
  let [width, bottom, top, height] = [0, 0, 0, 0];
  for (let i = 0; i < 3 * count; i += 3) {
    const [x, y, z] = [array[i]!, array[i + 1]!, array[i + 2]!];
    const away = Math.sqrt(x * x + z * z);
    width = Math.max(width, 2 * away);
    bottom = Math.min(bottom, y * COS - away * SIN);
    top = Math.max(top, y * COS + away * SIN);
    height = Math.max(height, y);
  }
  return { bottom, side: 1.02 * Math.max(width, top - bottom), height };
}

/** In the light of a battlefield. */
function studio(crowd: InstancedMesh): Scene {
  const sun = new DirectionalLight(0xfff0d0, 1.9);
  sun.position.set(-8, 16, 10);
  return new Scene().add(new HemisphereLight(0xfff4e0, 0x5a6a3a, 1.7), sun, crowd);
}

/** Has the shader of all pictures made while the page goes on: the first one that is drawn would wait for it. */
export function beginPictures(mat: Material, renderer: WebGLRenderer): void {
  const target = new WebGLRenderTarget(1, 1, { colorSpace: SRGBColorSpace });
  // Which fields a model has decides on its shader, too.
  const any = new BufferGeometry();
  for (const [name, size] of [
    ['position', 3],
    ['normal', 3],
    ['color', 4],
  ] as const)
    any.setAttribute(name, new BufferAttribute(new Float32Array(size), size));
  offScreen(renderer, target, () => renderer.compile(studio(new InstancedMesh(any, mat, 1)), new OrthographicCamera()));
  target.dispose();
}

/** Draws all sides at once, as a crowd of eight who look in different directions. */
function portray(
  src: BufferGeometry,
  mat: Material,
  renderer: WebGLRenderer,
  rt: WebGLRenderTarget,
  { bottom, side }: Frame,
): void {
  const camera = new OrthographicCamera(0, 4 * side, 2 * side, 0, 0.1, 100);
  camera.position.set(0, 50 * SIN, 50 * COS);
  camera.lookAt(0, 0, 0);
  const anim = movedBy(mat).uniforms?.uAnim ?? { value: 0 };
  const animated = anim.value;
  anim.value = 0;
  rt.scissorTest = true;
  const model = src.clone();
  const color = model.getAttribute('color');
  model.setAttribute('aPhase', new BufferAttribute(new Float32Array(color.count), 1));
  const cloth: number[] = [];
  for (let i = 0; i < color.count; i++) if (isPlaceholder(color, i, SENT_TEAM)) cloth.push(i);
  const crowd = new InstancedMesh(model, mat, SIDES);
  for (let i = 0; i < SIDES; i++) {
    const up = Math.floor(i / 4) * side - bottom;
    const place = new Matrix4().makeRotationY((-i * 2 * Math.PI) / SIDES);
    crowd.setMatrixAt(i, place.setPosition(((i % 4) + 0.5) * side, up * COS, -up * SIN));
  }
  crowd.frustumCulled = false;
  const scene = studio(crowd);
  // Black cloth first, then white.
  for (const light of [0, 1]) {
    for (const i of cloth) color.setXYZ(i, light, light, light);
    color.needsUpdate = true;
    rt.viewport.set(0, 2 * light * CELL, 4 * CELL, 2 * CELL);
    rt.scissor.copy(rt.viewport);
    offScreen(renderer, rt, () => renderer.render(scene, camera));
  }
  model.dispose();
  crowd.dispose();
  anim.value = animated;
}

/** Leans from the ground before the feet back to the model's height, so that its picture fits from the battle's view. */
function card({ bottom, side, height }: Frame): BufferGeometry {
  const front = -bottom / SIN;
  const back = (height * COS - bottom - side) / SIN;
  const half = side / 2;
  const geo = new BufferGeometry();
  const corners = [-half, 0, front, half, 0, front, half, height, back, -half, height, back];
  geo.setAttribute('position', new BufferAttribute(new Float32Array(corners), 3));
  geo.setAttribute('uv', new BufferAttribute(new Float32Array([0, 0, 0.25, 0, 0.25, 0.25, 0, 0.25]), 2));
  geo.setIndex([0, 1, 2, 0, 2, 3]);
  geo.computeVertexNormals();
  geo.boundingSphere = new Sphere(new Vector3(0, height / 2, 0), Math.hypot(height / 2, half, Math.max(front, -back)));
  return geo;
}

function pictured(rt: WebGLRenderTarget): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ map: rt.texture, alphaTest: 0.5 });
  return hook(shared(material), 'impostor', (shader) => {
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <common>',
      'attribute vec3 aTeam;\nvarying vec3 vTeam;',
    );
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <begin_vertex>',
      `mat4 own = modelMatrix;
#ifdef USE_INSTANCING
own *= instanceMatrix;
#endif
vec3 eye = cameraPosition - own[3].xyz;
// Hidden soldiers have no size, and so no way to the camera.
vec2 way = normalize(vec2(dot(eye, own[0].xyz), dot(eye, own[2].xyz) + 1e-6));
transformed.xz = mat2(way.y, -way.x, way.x, way.y) * transformed.xz;
float side = mod(floor(${SIDES / 2}.0 * atan(way.x, way.y) / PI + ${SIDES}.5), ${SIDES}.0);
vMapUv += 0.25 * vec2(mod(side, 4.0), floor(side / 4.0));
vTeam = aTeam;`,
    );
    shader.fragmentShader = inject(shader.fragmentShader, '#include <common>', 'varying vec3 vTeam;');
    // Towards the outline the picture fades into black: dividing by its cover takes that out.
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <map_fragment>',
      `vec3 white = texture2D(map, vMapUv + vec2(0.0, 0.5)).rgb;
diffuseColor.rgb = diffuse * mix(sampledDiffuseColor.rgb, white, vTeam) / max(sampledDiffuseColor.a, 0.01);`,
    );
  });
}
