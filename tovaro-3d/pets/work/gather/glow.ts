/** Light that flares up and dies away, and rings that widen on water. One draw call for each kind. */

import {
  AdditiveBlending,
  BufferAttribute,
  type BufferGeometry,
  type Camera,
  CylinderGeometry,
  DoubleSide,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  Object3D,
  RingGeometry,
  Shape,
  ShapeGeometry,
  type Vector3,
} from 'three';
import { borrowGeometry, shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { hook, inject } from '../../../core/material.ts';
import { lerp } from '../../../core/motion.ts';
import { sharedShape } from '../../../core/shapes.ts';

export type FlashShape = 'ring' | 'pillar' | 'star';

export interface Flash {
  shape: FlashShape;
  at: Vector3;
  /** Scale at the start and at the end. */
  from: number;
  to: number;
  /** In seconds. */
  life: number;
  color: number;
  /** It flies, and falls. */
  speed?: Vector3;
}

const MOST_FLASHES = 64;
const GRAVITY = 4;
const RIPPLES = 8;
const RIPPLE_LIFE = 1.6;

/** Every instance has an opacity of its own. */
function fading(look: MeshBasicMaterialParameters): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ transparent: true, depthWrite: false, side: DoubleSide, ...look });
  return shared(
    hook(material, 'fade', (shader) => {
      // The opacity travels from the attribute `aFade`, which `poolOf` declares under the same
      // name, through a varying into the alpha. With additive blending a lower alpha adds less
      // light.
      const vertex = inject(shader.vertexShader, '#include <common>', 'attribute float aFade;\nvarying float vFade;');
      shader.vertexShader = inject(vertex, '#include <begin_vertex>', 'vFade = aFade;');
      const fragment = inject(shader.fragmentShader, '#include <common>', 'varying float vFade;');
      shader.fragmentShader = inject(fragment, '#include <color_fragment>', 'diffuseColor.a *= vFade;');
    }),
  );
}

const light = fading({ blending: AdditiveBlending });
const beam = fading({ blending: AdditiveBlending, vertexColors: true });
const foam = fading({});

const flatRing = () => new RingGeometry(0.4, 0.62, 32).rotateX(-Math.PI / 2);

/** Both its walls shine on the pet inside, which has to stay visible; it fades towards its top. */
function tube(): BufferGeometry {
  // Moved up by 3 so that its foot is at 0 and a growing height scale lets it rise from the
  // ground.
  const shape = new CylinderGeometry(0.55, 0.75, 6, 18, 1, true).translate(0, 3, 0);
  const { count } = shape.getAttribute('position');
  // Two rows of 19 corners, the top one first, make 38 corners and 114 values: the first 57 get
  // 0.02, the rest 0.35.
  const shades = Float32Array.from({ length: 3 * count }, (_, i) => (i < 1.5 * count ? 0.02 : 0.35));
  return shape.setAttribute('color', new BufferAttribute(shades, 3));
}

function star(): BufferGeometry {
  const outline = new Shape();
  // Ten corners, 36 degrees apart, alternate between radius 0.17 and 0.07. The first `lineTo` also
  // draws a line from the centre to corner 0; taking it away leaves nine edges, and the shape
  // closes itself with the tenth.
  for (let corner = 0; corner < 10; corner++) {
    const [angle, radius] = [(corner * Math.PI) / 5, corner % 2 === 0 ? 0.17 : 0.07];
    outline.lineTo(radius * Math.sin(angle), -radius * Math.cos(angle));
  }
  // A new outline starts in the middle.
  outline.curves.shift();
  return new ShapeGeometry(outline);
}

const SHAPES: Record<FlashShape, () => BufferGeometry> = { ring: flatRing, pillar: tube, star };

function poolOf(parent: Object3D, name: FlashShape, material: MeshBasicMaterial, limit: number): InstancePool {
  const shape = borrowGeometry(sharedShape(`flash ${name}`, SHAPES[name]));
  const pool = new InstancePool(shape, material, { capacity: limit, limit, tinted: true, extra: { aFade: 1 } });
  parent.add(pool.mesh);
  return pool;
}

export interface Glow {
  flash(flash: Flash): void;
  ripple(at: Vector3): void;
  update(clock: number, dt: number): void;
  dispose(): void;
}

export function createGlow(parent: Object3D, camera: Camera | null): Glow {
  // At most 64 flashes of all shapes live at once, so the ring and star pools suffice even if all
  // are of one shape.
  const pools: Record<FlashShape, InstancePool> = {
    ring: poolOf(parent, 'ring', light, MOST_FLASHES),
    pillar: poolOf(parent, 'pillar', beam, 8),
    star: poolOf(parent, 'star', light, MOST_FLASHES),
  };
  const water = poolOf(parent, 'ring', foam, RIPPLES);
  water.mesh.renderOrder = 3;
  const all = [...Object.values(pools), water];
  // One object and one array serve every draw, so what they hold is good only until the next.
  const place = new Object3D();
  const fade = [0];
  let clock = 0;
  let flashes: (Flash & { start: number })[] = [];
  let ripples: { x: number; z: number; start: number }[] = [];

  const draw = (pool: InstancePool, color: number, opacity: number) => {
    place.updateMatrix();
    fade[0] = opacity;
    pool.push(place.matrix, color, fade);
  };

  function drawFlash({ shape, at, from, to, life, color, start, speed }: Flash & { start: number }): void {
    const k = (clock - start) / life;
    place.position.copy(at);
    // A star is flat and would vanish when seen from its side.
    if (speed && camera) place.quaternion.copy(camera.quaternion);
    else place.rotation.set(0, 0, 0);
    // A pillar ignores `from` and `to`: it reaches full height at k = 0.15 and never has height 0,
    // which would make its matrix singular. The other shapes start fast and slow down: at k = 0.5
    // they are three quarters of the way.
    if (shape === 'pillar') place.scale.set(1 + 0.3 * k, Math.max(0.001, Math.min(1, k / 0.15)), 1 + 0.3 * k);
    else place.scale.setScalar(lerp(from, to, 1 - (1 - k) ** 2));
    // Opacity climbs to 0.75 at k = 0.15, then falls evenly: 0.375 at k = 0.575 and 0 at the end.
    draw(pools[shape], color, 0.75 * (k < 0.15 ? k / 0.15 : 1 - (k - 0.15) / 0.85));
  }

  return {
    // `at` is cloned because `update` moves it, but `speed` is kept as given and changed by
    // gravity, so every flying flash needs a vector of its own. When the list is full, the oldest
    // makes room.
    flash(flash) {
      if (flashes.length >= MOST_FLASHES) flashes.shift();
      flashes.push({ ...flash, at: flash.at.clone(), start: clock });
    },

    // The height of the point is ignored. A random shift of up to 0.05 each way keeps repeated
    // ripples at one spot from coinciding.
    ripple({ x, z }) {
      if (ripples.length >= RIPPLES) ripples.shift();
      const near = () => (Math.random() - 0.5) * 0.1;
      ripples.push({ x: x + near(), z: z + near(), start: clock });
    },

    // What has outlived its time is dropped before drawing, so `k` stays below 1. Ages come from
    // the clock; `dt` serves only the flight.
    update(now, dt) {
      clock = now;
      flashes = flashes.filter(({ start, life }) => clock - start < life);
      ripples = ripples.filter(({ start }) => clock - start < RIPPLE_LIFE);
      for (const pool of all) pool.begin();
      for (const flash of flashes) {
        if (flash.speed) {
          flash.at.addScaledVector(flash.speed, dt);
          flash.speed.y -= GRAVITY * dt;
        }
        drawFlash(flash);
      }
      // A flash that flies may have left the camera's turn on the shared object, and ripples have
      // to lie flat.
      place.rotation.set(0, 0, 0);
      for (const { x, z, start } of ripples) {
        const k = (clock - start) / RIPPLE_LIFE;
        place.position.set(x, 0.065, z);
        place.scale.setScalar(0.45 + 1.4 * k);
        draw(water, 0xe8f8ff, 0.55 * (1 - k));
      }
      for (const pool of all) pool.end();
    },

    // The materials stay, as every glow uses the same three.
    dispose() {
      for (const pool of all) {
        pool.dispose();
        pool.mesh.geometry.dispose();
      }
    },
  };
}
