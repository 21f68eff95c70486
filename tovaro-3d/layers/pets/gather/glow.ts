/** Light that flares up and dies away, and rings that widen on water. One draw call for each shape. */

import {
  AdditiveBlending,
  BufferAttribute,
  type BufferGeometry,
  type Camera,
  Color,
  CylinderGeometry,
  DoubleSide,
  MeshBasicMaterial,
  Object3D,
  RingGeometry,
  Shape,
  ShapeGeometry,
  type Vector3,
} from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { lerp } from '../../../core/motion.ts';
import { sharedShape } from '../../../core/shapes.ts';

type FlashShape = 'ring' | 'pillar' | 'star';

interface Flash {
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

// Added light fades with its colour: no instance needs an opacity of its own.
const look = { transparent: true, depthWrite: false, side: DoubleSide, blending: AdditiveBlending };
const light = shared(new MeshBasicMaterial(look));
const beam = shared(new MeshBasicMaterial({ ...look, vertexColors: true }));

const flatRing = () => new RingGeometry(0.4, 0.62, 32).rotateX(-Math.PI / 2);

/** Both its walls shine on the pet inside, which has to stay visible; it fades towards its top. */
function tube(): BufferGeometry {
  const shape = new CylinderGeometry(0.55, 0.75, 6, 18, 1, true).translate(0, 3, 0);
  const { count } = shape.getAttribute('position');
  const shades = Float32Array.from({ length: 3 * count }, (_, i) => (i < 1.5 * count ? 0.02 : 0.35));
  return shape.setAttribute('color', new BufferAttribute(shades, 3));
}

function star(): BufferGeometry {
  const outline = new Shape();
  for (let corner = 0; corner < 10; corner++) {
    const [angle, radius] = [(corner * Math.PI) / 5, corner % 2 === 0 ? 0.17 : 0.07];
    outline.lineTo(radius * Math.sin(angle), -radius * Math.cos(angle));
  }
  // A new outline starts in the middle.
  outline.curves.shift();
  return new ShapeGeometry(outline);
}

function poolOf(parent: Object3D, name: FlashShape, shape: () => BufferGeometry, material = light): InstancePool {
  const pool = new InstancePool(sharedShape(`flash ${name}`, shape), material, { tinted: true });
  // Also over the water of flooded fields.
  pool.mesh.renderOrder = 3;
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
  const pools: Record<FlashShape, InstancePool> = {
    ring: poolOf(parent, 'ring', flatRing),
    pillar: poolOf(parent, 'pillar', tube, beam),
    star: poolOf(parent, 'star', star),
  };
  const all = Object.values(pools);
  const place = new Object3D();
  const tint = new Color();
  let clock = 0;
  let flashes: (Flash & { start: number })[] = [];
  let ripples: { x: number; y: number; z: number; start: number }[] = [];

  const draw = (shape: FlashShape, color: number, strength: number) => {
    place.updateMatrix();
    // The picture adds up display colours, and this is linear light.
    pools[shape].push(place.matrix, tint.setHex(color).multiplyScalar(strength ** 2.2));
  };

  function drawFlash({ shape, at, from, to, life, color, start, speed }: Flash & { start: number }): void {
    const k = (clock - start) / life;
    place.position.copy(at);
    // A star is flat and would vanish when seen from its side.
    if (speed && camera) place.quaternion.copy(camera.quaternion);
    else place.rotation.set(0, 0, 0);
    if (shape === 'pillar') place.scale.set(1 + 0.3 * k, Math.max(0.001, Math.min(1, k / 0.15)), 1 + 0.3 * k);
    else place.scale.setScalar(lerp(from, to, 1 - (1 - k) ** 2));
    draw(shape, color, 0.75 * (k < 0.15 ? k / 0.15 : 1 - (k - 0.15) / 0.85));
  }

  return {
    flash(flash) {
      if (flashes.length >= MOST_FLASHES) flashes.shift();
      flashes.push({ ...flash, at: flash.at.clone(), start: clock });
    },

    ripple({ x, y, z }) {
      if (ripples.length >= RIPPLES) ripples.shift();
      const near = () => (Math.random() - 0.5) * 0.1;
      ripples.push({ x: x + near(), y: y + 0.065, z: z + near(), start: clock });
    },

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
      place.rotation.set(0, 0, 0);
      for (const { x, y, z, start } of ripples) {
        const k = (clock - start) / RIPPLE_LIFE;
        place.position.set(x, y, z);
        place.scale.setScalar(0.45 + 1.4 * k);
        draw('ring', 0xe8f8ff, 0.4 * (1 - k));
      }
      for (const pool of all) pool.end();
    },

    dispose() {
      for (const pool of all) pool.dispose();
    },
  };
}
