/** Plants: instances by kind and chunk, swaying in the wind where the device can pay for it. */

import {
  AdditiveBlending,
  BufferAttribute,
  type BufferGeometry,
  Euler,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  MeshLambertMaterial,
  Quaternion,
  Vector3,
} from 'three';
import { shared } from '../../core/dispose.ts';
import { wrapSeconds } from '../../core/frame.ts';
import { lightSpot } from '../../core/label.ts';
import { hook, inject } from '../../core/material.ts';
import type { Quality } from '../../core/quality.ts';
import { plane } from '../../core/shapes.ts';
import { type ChunkSite, tag } from '../../model/chunk-site.ts';
import { type PlantKind, type PlantShapes, plantShapes, trees } from './plants.ts';

export interface Plant {
  x: number;
  z: number;
  /** Scale, and turn about the vertical in radians. */
  s: number;
  r: number;
}

export interface Vegetation {
  readonly geos: PlantShapes;
  /** The simpler shape to draw where a plant is far away, and as its shadow. */
  plain(shape: BufferGeometry): BufferGeometry;
  /** All plant materials: what stands in front of the camera is cut out of these as a whole. */
  readonly allMats: readonly Material[];
  /** Plants a chunk: trees and bushes in instances, since each can vanish by itself in front of the camera. */
  plant(site: ChunkSite, kind: PlantKind, plants: readonly Plant[]): void;
  /** Spots of sunlight that the leaves let through to the forest floor; null for none. */
  dapples(spots: readonly Plant[]): InstancedMesh | null;
  /** Server time in seconds, darkness from 0 to 1. */
  update(t: number, night: number): void;
  dispose(): void;
}

const at = new Vector3();
const size = new Vector3();
const turn = new Euler();
const spin = new Quaternion();
const matrix = new Matrix4();

/** Each plant a little lighter or darker than its neighbours, by where it stands. */
export function plantTint(x: number, z: number): readonly [number, number, number] {
  const h = Math.abs((Math.sin(12.9898 * x + 78.233 * z) * 43758.5453) % 1);
  const v = 0.74 + 0.42 * h;
  return [v * (0.96 + 0.08 * h), v, 0.94 * v];
}

/** How far the wind bends most plants, and those that give way to it. */
const [STIFF, SOFT] = [0.045, 0.09];
const SOFT_KINDS: readonly string[] = ['palm', 'banana', 'bamboo'] satisfies PlantKind[];

/** Notes in shapes how far they give way, so that all plants share a material. */
function noteSway(shapes: Readonly<Record<string, BufferGeometry>>): void {
  for (const [kind, shape] of Object.entries(shapes)) {
    const sway = new Float32Array(shape.getAttribute('position').count);
    shape.setAttribute('aSway', new BufferAttribute(sway.fill(SOFT_KINDS.includes(kind) ? SOFT : STIFF), 1));
  }
}

/** The higher a vertex, the farther the wind bends it; every plant sways in its own time. */
function windy(material: Material, time: { value: number }): void {
  hook(material, 'windy', (shader) => {
    shader.uniforms.uWind = time;
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <common>',
      'attribute float aSway;\nuniform float uWind;',
    );
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <begin_vertex>',
      `{
        float phase = 0.0;
        #ifdef USE_INSTANCING
          phase = dot(instanceMatrix[3].xz, vec2(0.71, 0.53));
        #endif
        float bend = 0.6 * sin(1.7 * uWind + phase) + 0.25 * sin(3.1 * uWind + 1.7 * phase);
        bend *= aSway * max(0.0, position.y - 0.4);
        transformed += vec3(bend, -0.15 * abs(bend), 0.55 * bend);
      }`,
    );
  });
}

export function createVegetation(quality: Quality): Vegetation {
  const high = quality === 'high';
  const geos = plantShapes(high);
  const simple = high ? trees(false) : geos;
  const plain = new Map<BufferGeometry, BufferGeometry>([
    [geos.palm, simple.palm],
    [geos.broad, simple.broad],
  ]);
  const time = { value: 0 };
  const foliage = new MeshLambertMaterial({ vertexColors: true });
  if (high) {
    windy(foliage, time);
    noteSway(geos);
    noteSway(simple);
  }
  const spot = shared(
    lightSpot([0, 'rgba(255,236,170,0.9)'], [0.5, 'rgba(255,226,150,0.35)'], [0.97, 'rgba(255,220,140,0)']),
  );
  const light = new MeshBasicMaterial({
    map: spot,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    opacity: 0.45,
  });
  // Haze swallows light; it does not shine in its place.
  hook(light, 'light in haze', (shader) => {
    const haze = '#ifdef USE_FOG\ngl_FragColor.rgb -= fogFactor * haze;\n#endif';
    shader.fragmentShader = inject(shader.fragmentShader, '#include <fog_fragment>', haze);
  });
  // Chunks come and go; these stay until the scene ends.
  const shapes = [...Object.values(geos), ...plain.values()];
  for (const resource of [...shapes, foliage, light]) shared(resource);

  function instances(
    shape: BufferGeometry,
    material: Material,
    plants: readonly Plant[],
    place: (plant: Plant) => Matrix4,
  ): InstancedMesh {
    const mesh = new InstancedMesh(shape, material, plants.length);
    for (const [i, plant] of plants.entries()) mesh.setMatrixAt(i, place(plant));
    mesh.computeBoundingSphere();
    return mesh;
  }

  function batch(kind: PlantKind, plants: readonly Plant[]): InstancedMesh {
    const mesh = instances(geos[kind], foliage, plants, ({ x, z, s, r }) =>
      matrix.compose(at.set(x, 0, z), spin.setFromEuler(turn.set(0, r, 0)), size.setScalar(s)),
    );
    const tints = new Float32Array(plants.length * 3);
    for (const [i, { x, z }] of plants.entries()) tints.set(plantTint(x, z), i * 3);
    mesh.instanceColor = new InstancedBufferAttribute(tints, 3);
    // After the silhouette that a pet behind a house gets: plants step aside for it instead.
    mesh.renderOrder = 2;
    return tag(mesh, { veg: kind, tree: true });
  }

  return {
    geos,
    plain: (shape) => plain.get(shape) ?? shape,
    allMats: [foliage],
    plant(site, kind, plants) {
      if (kind === 'flowers')
        for (const { x, z, s, r } of plants) site.pieces.soft().place(geos.flowers, plantTint(x, z), [x, 0, z], s, r);
      else if (plants.length > 0) site.group.add(batch(kind, plants));
    },
    dapples(spots) {
      if (spots.length === 0) return null;
      const mesh = instances(plane(true), light, spots, ({ x, z, s, r }) =>
        matrix.compose(at.set(x, 0.045, z), spin.setFromEuler(turn.set(0, r, 0)), size.set(s, 1, 0.7 * s)),
      );
      mesh.renderOrder = 1;
      return tag(mesh, { veg: 'dapple', noPick: true });
    },
    update(t, night) {
      time.value = wrapSeconds(t, 10_000);
      light.opacity = (0.42 + 0.08 * Math.sin(0.0013 * t)) * (1 - 0.85 * night);
    },
    dispose() {
      for (const resource of [...shapes, foliage, light]) resource.dispose();
      spot.dispose();
    },
  };
}
