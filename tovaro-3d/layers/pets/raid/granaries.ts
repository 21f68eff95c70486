/** Small granaries beside raided plots and fields. Their doors swing open, and sacks of grain slide out. */

import { type Camera, Frustum, Matrix4, type Object3D, Sphere, Vector3 } from 'three';
import { sack } from '../../../art/props/goods.ts';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { clamp, smooth01 } from '../../../core/motion.ts';
import { type Pieces, plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { box, cone, cylinder, sharedShape, sphere } from '../../../core/shapes.ts';

const MOST = 80;
const SWING = 0.8;
const FARTHEST = 70;

const DARK_WOOD = 0x5a3418;
const STRAW = 0xd8b860;

function body(pieces: Pieces): void {
  for (const x of [-0.3, 0.3])
    for (const z of [-0.25, 0.25]) pieces.place(cylinder(10), DARK_WOOD, [x, 0.12, z], [0.07, 0.24, 0.07]);
  pieces.place(box(), 0x8a5a32, [0, 0.52, -0.02], [0.78, 0.56, 0.62]);
  pieces.place(box(), 0x2a1a0e, [0, 0.52, 0.29], [0.5, 0.46, 0.02]);
  pieces.place(box(), DARK_WOOD, [0, 0.25, 0.02], [0.84, 0.05, 0.68]);
  pieces.place(cone(4, true), 0xa0402a, [0, 1.02, -0.02], [1.15, 0.5, 0.95]);
  pieces.place(box(), STRAW, [0, 0.8, 0.3], [0.86, 0.04, 0.04]);
  pieces.place(box(), STRAW, [0, 0.28, 0.4], [0.3, 0.01, 0.18]);
}

/** Around its hinge; it reaches to the middle of the doorway, on the side `s` of the hinge. */
const door = (s: 1 | -1) => (pieces: Pieces) => {
  pieces.place(box(), DARK_WOOD, [s * 0.125, 0, 0.01], [0.25, 0.46, 0.03]);
  pieces.place(sphere(12, 8), 0xe0b040, [s * 0.21, 0, 0.04], 0.03);
};

function spill(pieces: Pieces): void {
  const [light, dark] = [0xd8c08a, 0xb89a62];
  for (const [x, y, z, color] of [
    [-0.14, 0, 0, light],
    [0.14, 0, 0.02, dark],
    [0, 0.18, -0.02, light],
    [0.05, 0, 0.24, dark],
  ] as const) {
    sack(pieces, [x, y, z], 0.53, color);
  }
}

const MODELS = { body, left: door(1), right: door(-1), sacks: spill };
const material = shared(copyMaterial(plainMaterial));

interface Granary {
  on: boolean;
  /** 0 closed to 1 open. */
  open: number;
  place: Matrix4;
  bounds: Sphere;
}

interface Granaries {
  set(id: string, on: boolean, x: number, z: number, yaw: number, scale: number): void;
  drop(id: string): void;
  tick(seconds: number, dt: number, camera: Camera): void;
  dispose(): void;
}

export function createGranaries(parent: Object3D): Granaries {
  const granaries = new Map<string, Granary>();
  const pool = (name: keyof typeof MODELS): InstancePool => {
    const shape = sharedShape(`granary ${name}`, () => shapeOf(MODELS[name]));
    const made = new InstancePool(shape, material, { capacity: 8, limit: MOST });
    parent.add(made.mesh);
    return made;
  };
  const pools = { body: pool('body'), left: pool('left'), right: pool('right'), sacks: pool('sacks') };
  const all = Object.values(pools);
  const view = new Matrix4();
  const frustum = new Frustum();
  const eye = new Vector3();
  const part = new Matrix4();
  const turn = new Matrix4();

  function draw({ place, open, bounds }: Granary, seconds: number): void {
    const e = smooth01(open);
    pools.body.push(place);
    for (const s of [-1, 1]) {
      part.makeTranslation(s * 0.25, 0.52, 0.3).premultiply(place);
      (s < 0 ? pools.left : pools.right).push(part.multiply(turn.makeRotationY(s * e * 1.9)));
    }
    if (e <= 0.02) return;
    const size = 0.2 + 0.8 * e;
    part.makeTranslation(0, 0.3, 0.12 + 0.22 * e).premultiply(place);
    const sway = e > 0.99 ? 0.03 * Math.sin(1.3 * seconds + bounds.center.x) : 0;
    pools.sacks.push(part.multiply(turn.makeRotationZ(sway)).multiply(view.makeScale(size, size, size)));
  }

  return {
    set(id, on, x, z, yaw, scale) {
      let granary = granaries.get(id);
      if (!granary) {
        if (!on || granaries.size >= MOST) return;
        granary = { on, open: 0, place: new Matrix4(), bounds: new Sphere() };
        granaries.set(id, granary);
      }
      granary.on = on;
      granary.place
        .makeRotationY(yaw)
        .scale(new Vector3(scale, scale, scale))
        .setPosition(x, 0, z);
      granary.bounds.set(new Vector3(x, 0.6 * scale, z), scale);
    },

    drop(id) {
      granaries.delete(id);
    },

    tick(seconds, dt, camera) {
      eye.setFromMatrixPosition(camera.matrixWorld);
      frustum.setFromProjectionMatrix(view.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
      for (const one of all) one.begin();
      for (const [id, granary] of granaries) {
        const { on, bounds } = granary;
        granary.open = clamp(granary.open + (on ? dt : -dt) / SWING, 0, 1);
        if (!on && granary.open === 0) granaries.delete(id);
        else if (bounds.center.distanceTo(eye) <= FARTHEST && frustum.intersectsSphere(bounds)) draw(granary, seconds);
      }
      for (const one of all) one.end();
    },

    dispose() {
      granaries.clear();
      for (const one of all) one.dispose();
    },
  };
}
