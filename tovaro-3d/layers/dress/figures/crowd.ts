/**
 * Everybody who belongs to the town itself, drawn with a call for those who are near and one for all others, however
 * many outfits they wear. It is filled anew in every frame.
 */

import { type Camera, Euler, Frustum, Group, Matrix4, Quaternion, Sphere, Vector3 } from 'three';
import { openAt } from '../../../art/kit/opening.ts';
import { gaitMaterial } from '../../../art/pets/gait.ts';
import { wrapSeconds } from '../../../core/frame.ts';
import { isInView } from '../../../core/in-view.ts';
import { InstancePool } from '../../../core/instances.ts';
import type { Spot } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import { tag } from '../../../model/chunk-site.ts';
import { dyedMaterial, figureShape } from './figure.ts';
import { OUTFITS, type Outfit } from './outfits.ts';

/** One of them, as it stands in this frame. */
export interface Figure {
  x: number;
  y: number;
  z: number;
  /** Turns in radians: 0 looks towards +z; a positive pitch leans forward. */
  yaw: number;
  pitch: number;
  roll: number;
  size: number;
  fur: number;
  /** The phase of its legs in radians, and how much they walk, 0 to 1. */
  step: number;
  walking: number;
  seed: number;
}

export interface Crowd {
  group: Group;
  /** Starts a frame around what the camera looks at; `t` runs in seconds. */
  begin(at: Spot, camera: Camera, t: number): void;
  /** Whether somebody of that size would show there: who stands still beside the picture need not be posed. */
  sees(place: Pick<Figure, 'x' | 'y' | 'z' | 'size'>): boolean;
  /** False when it is too far away, out of the picture, or one too many. */
  push(outfit: Outfit, figure: Figure): boolean;
  end(): void;
  dispose(): void;
}

/** How far from the middle of the view one still sees them. */
const FAR: Readonly<Record<Quality, number>> = { low: 26, medium: 34, high: 44 };
/** Nearer to the middle of the view than this they have all their details. */
const NEAR: Readonly<Record<Quality, number>> = { low: 0, medium: 16, high: 22 };
/** This far from the middle of the view they throw shadows. */
const SHADED = 16;
/** The most of them, near and far. */
const MOST: Readonly<Record<Quality, number>> = { low: 72, medium: 72, high: 96 };

/** What throws the shadow of a figure of size 1. */
const belly = new Matrix4().makeScale(0.56, 0.56, 0.54).setPosition(0, 0.28, 0);

/** Those who are near throw their shadows through `shade`. */
export function createCrowd(quality: Quality, shade: InstancePool): Crowd {
  const time = { value: 0 };
  const group = new Group();
  group.name = 'crowd';
  const levels = [false, true].map((far) => {
    const material = gaitMaterial(dyedMaterial(), { low: far || quality === 'low', time });
    const extra = { aGait: 4, aOutfit: 1 };
    const pool = new InstancePool(figureShape(far), material, { limit: MOST[quality], tinted: true, extra });
    group.add(tag(pool.mesh, { noPick: true, dyn: true }));
    return { pool, material };
  });
  const [near, far] = levels as [(typeof levels)[0], (typeof levels)[0]];
  const frustum = new Frustum();
  const matrix = new Matrix4();
  const [place, turn, spin, size] = [new Vector3(), new Euler(0, 0, 0, 'YXZ'), new Quaternion(), new Vector3()];
  const bounds = new Sphere();
  const values = [0, 0, 0, 0, 0];
  let middle: Spot = { x: 0, z: 0 };

  const awayFrom = ({ x, z }: Spot) => Math.sqrt((x - middle.x) ** 2 + (z - middle.z) ** 2);

  function sees(place: Pick<Figure, 'x' | 'y' | 'z' | 'size'>): boolean {
    if (awayFrom(place) > FAR[quality]) return false;
    bounds.center.set(place.x, place.y + 0.5 * place.size, place.z);
    bounds.radius = place.size;
    return isInView(frustum, bounds);
  }

  return {
    group,
    sees,
    begin(at, camera, t) {
      middle = at;
      time.value = wrapSeconds(t, 10_000);
      frustum.setFromProjectionMatrix(matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
      for (const { pool } of levels) pool.begin();
    },
    push(outfit, figure) {
      if (!sees(figure)) return false;
      // Archers go with their tower when that opens before the camera, and come back with it.
      const share = 1 - openAt(figure.x, figure.y, figure.z);
      if (share < 0.1) return false;
      const away = awayFrom(figure);
      spin.setFromEuler(turn.set(figure.pitch, figure.yaw, figure.roll));
      matrix.compose(place.set(figure.x, figure.y, figure.z), spin, size.setScalar(figure.size * share));
      values[0] = figure.step;
      values[1] = figure.walking;
      values[3] = figure.seed;
      values[4] = OUTFITS.indexOf(outfit);
      const isNear = away < NEAR[quality];
      if (!(isNear ? near : far).pool.push(matrix, figure.fur, values)) return false;
      if (away < SHADED) shade.push(matrix.multiply(belly));
      return true;
    },
    end() {
      for (const { pool } of levels) pool.end();
    },
    dispose() {
      for (const { pool, material } of levels) {
        pool.dispose();
        pool.mesh.geometry.dispose();
        material.dispose();
      }
      group.removeFromParent();
    },
  };
}
