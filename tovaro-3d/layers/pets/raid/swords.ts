/** The small swords that hover over raiding pets, two draw calls for all of them. */

import {
  type Camera,
  DoubleSide,
  Euler,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  Quaternion,
  RingGeometry,
  Vector3,
} from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { derive, inject } from '../../../core/material.ts';
import { clamp } from '../../../core/motion.ts';
import { type Pieces, plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { set } from '../../../core/set.ts';
import { box, cone, cylinder, sharedShape, sphere } from '../../../core/shapes.ts';

const MOST = 60;
/** Above the mount of hats, and half the height of the sword itself. */
const HOVER = 1.3;
const HALF = 0.45;

const STEEL = 0xdfe6ee;
const GOLD = 0xe0b040;

function sword(pieces: Pieces): void {
  pieces.place(box(), STEEL, [0, 0, 0], [0.09, 0.52, 0.03]);
  pieces.place(box(), 0xffffff, [0, 0, 0.017], [0.02, 0.5, 0.005]);
  pieces.place(cone(4), STEEL, [0, -0.33, 0], [0.13, 0.16, 0.04], [Math.PI, 0, 0]);
  pieces.place(box(), GOLD, [0, 0.28, 0], [0.32, 0.05, 0.07]);
  for (const x of [-0.17, 0.17]) pieces.place(sphere(6, 4), GOLD, [x, 0.28, 0], 0.06);
  pieces.place(cylinder(6), 0x6a1e14, [0, 0.39, 0], [0.05, 0.17, 0.05]);
  pieces.place(sphere(6, 4), GOLD, [0, 0.5, 0], 0.08);
  pieces.place(sphere(6, 4), 0xe0302a, [0, 0.28, 0.04], [0.05, 0.05, 0.03]);
}

/** Bright enough to be seen at night. */
const bright = shared(
  derive(plainMaterial, 'raid sword', (shader) => {
    const glow = 'totalEmissiveRadiance += 0.4 * vColor.rgb;';
    shader.fragmentShader = inject(shader.fragmentShader, '#include <emissivemap_fragment>', glow);
  }),
);
const halo = shared(
  new MeshBasicMaterial({ color: 0xff5a3a, opacity: 0.55, transparent: true, depthWrite: false, side: DoubleSide }),
);

interface Sword {
  head: Object3D;
  /** The world height up to which the pet's tags reach. */
  tags: number;
  phase: number;
  /** Of its last frame in the world; 0 while its pet is not drawn. */
  size: number;
  at: Vector3;
}

interface Swords {
  get(key: string): Readonly<Sword> | undefined;
  /** False when too many are out already. */
  set(key: string, head: Object3D, tags: number): boolean;
  drop(key: string): void;
  tick(seconds: number, camera: Camera): void;
  dispose(): void;
}

const isShown = (object: Object3D | null): boolean => object === null || (object.visible && isShown(object.parent));

export function createSwords(parent: Object3D): Swords {
  const swords = new Map<string, Sword>();
  const options = { capacity: 8, limit: MOST, culled: true };
  const blades = new InstancePool(
    sharedShape('raid sword', () => shapeOf(sword)),
    bright,
    options,
  );
  const ring = sharedShape('raid halo', () => new RingGeometry(0.42, 0.5, 28).rotateX(-Math.PI / 2));
  const halos = new InstancePool(ring, halo, options);
  const place = new Matrix4();
  const turn = new Quaternion();
  const angles = new Euler(0, 0, 0, 'YXZ');
  const size = new Vector3();
  const eye = new Vector3();
  const below = new Vector3();
  parent.add(blades.mesh, halos.mesh);

  function draw(one: Sword, seconds: number): void {
    const { head, phase, at } = one;
    head.updateWorldMatrix(true, false);
    at.setFromMatrixPosition(head.matrixWorld);
    const [dx, dy, dz] = [eye.x - at.x, eye.y - at.y, eye.z - at.z];
    one.size = clamp(Math.hypot(dx, dy, dz) / 12, 1, 4.2);
    // Straight above, also over a pet that bends or sleeps.
    const clear = Math.max(at.y + HOVER * head.matrixWorld.getMaxScaleOnAxis(), one.tags + HALF * one.size);
    at.y = clear + 0.06 * Math.sin(1.6 * seconds + phase);

    // Seen from above it leans back, so that its whole length shows.
    const lean = Math.max(0, Math.atan2(dy, Math.hypot(dx, dz)) - 0.25) * 0.9;
    turn.setFromEuler(angles.set(-lean, Math.atan2(dx, dz), 0));
    below
      .set(0, -0.62 * one.size, 0)
      .applyQuaternion(turn)
      .add(at);
    const wide = one.size * (0.55 + 0.06 * Math.sin(2.4 * seconds + phase));
    halos.push(place.compose(below, turn, size.setScalar(wide)));
    const spin = spinning.setFromAxisAngle(UP, 1.1 * seconds + phase);
    blades.push(place.compose(at, turn.multiply(spin), size.setScalar(one.size)));
  }

  return {
    get: (key) => swords.get(key),

    set(key, head, tags) {
      const known = swords.get(key);
      if (known) set(known, { head, tags });
      else if (swords.size >= MOST) return false;
      else {
        const phase = (key.length * 7 + key.charCodeAt(0)) % 10;
        swords.set(key, { head, tags, phase, size: 0, at: new Vector3() });
      }
      return true;
    },

    drop(key) {
      swords.delete(key);
    },

    tick(seconds, camera) {
      eye.setFromMatrixPosition(camera.matrixWorld);
      for (const pool of [blades, halos]) pool.begin();
      for (const one of swords.values()) {
        if (isShown(one.head)) draw(one, seconds);
        else one.size = 0;
      }
      for (const pool of [blades, halos]) pool.end();
    },

    dispose() {
      swords.clear();
      blades.dispose();
      halos.dispose();
    },
  };
}

const UP = new Vector3(0, 1, 0);
const spinning = new Quaternion();
