/**
 * The toolbox of engines, camps and ships: teak with Thai red and gold. A model is put together from single pieces,
 * so that damage can reach each of them, and then poured into a few meshes.
 */

import { type BufferGeometry, Group, Matrix4, Mesh, type Object3D } from 'three';
import { facetMaterial, Pieces, type Vec3 } from '../../core/pieces.ts';
import { box, cone, cylinder, sphere } from '../../core/shapes.ts';
import type { Paint } from '../kit/glow.ts';

export const WAR = {
  teak: 0x7a4a26,
  teakDark: 0x4a2a14,
  teakLight: 0xa06a3a,
  plank: 0x9a6a3e,
  rope: 0xc8a868,
  iron: 0x6a6e76,
  bronze: 0xb07a3a,
  cloth: 0xc8b890,
  red: 0x9a2a1a,
  gold: 0xd8a83a,
  stone: 0x9a948a,
  stoneDark: 0x77726a,
  thatch: 0xc8a860,
  tile: 0x8a2a1a,
  char: 0x2a2420,
  hide: 0x8a6a4a,
} as const;

/** How whole a building, an engine or a ship is. */
export type LookState = 'ok' | 'damaged' | 'broken';

/** Levels run from 1 to 3. */
export const clampLevel = (level: number): number => Math.max(1, Math.min(3, Math.round(level)));

/** The unit shapes of a tier: a piece's scale is its size. */
interface UnitShapes {
  box: BufferGeometry;
  cyl: BufferGeometry;
  cyl6: BufferGeometry;
  sph: BufferGeometry;
  cone: BufferGeometry;
  /** A pyramid whose base runs along x and z. */
  cone4: BufferGeometry;
  wheel: BufferGeometry;
}

/**
 * What the pieces of a model say in their `userData`:
 * - `part`: a group that moves by itself ("arm", "ram", "ladder", "shield", "roof", "gun", "doors", "w0" …);
 * - `wheel`: a wheel, which never loses pieces to mere damage;
 * - `terrain`: ground, rock or water, which damage leaves alone;
 * - `fx`: an effect of the model's own, such as smoke; batches leave it out.
 */
export interface WarKit {
  readonly low: boolean;
  readonly geo: UnitShapes;
  put(group: Object3D, shape: BufferGeometry, paint: Paint, p?: Vec3, s?: Vec3, r?: Vec3): Mesh;
  box(group: Object3D, p: Vec3, s: Vec3, paint: Paint, r?: Vec3): Mesh;
  cyl(group: Object3D, p: Vec3, s: Vec3, paint: Paint, r?: Vec3): Mesh;
  wheel(group: Object3D, p: Vec3, radius?: number): Group;
  flag(group: Object3D, p: Vec3, height?: number, color?: number): void;
  thaiRoof(group: Object3D, y: number, width: number, tiers?: number): void;
}

const ZERO: Vec3 = [0, 0, 0];
const ONE: Vec3 = [1, 1, 1];

export function createWarKit({ low }: { low: boolean }): WarKit {
  const sides = low ? 6 : 10;
  const geo: UnitShapes = {
    box: box(),
    cyl: cylinder(sides),
    cyl6: cylinder(6),
    sph: low ? sphere(8, 6) : sphere(12, 8),
    cone: cone(sides),
    cone4: cone(4, true),
    wheel: cylinder(low ? 8 : 12),
  };
  const kit: WarKit = {
    low,
    geo,
    put(group, shape, paint, p = ZERO, s = ONE, r = ZERO) {
      const plain = typeof paint === 'number';
      const mesh = new Mesh(shape, plain ? facetMaterial : paint.material);
      mesh.userData.tint = plain ? paint : paint.tint;
      mesh.position.set(...p);
      mesh.scale.set(...s);
      mesh.rotation.set(...r);
      group.add(mesh);
      return mesh;
    },
    box: (group, p, s, paint, r) => kit.put(group, geo.box, paint, p, s, r),
    cyl: (group, p, s, paint, r) => kit.put(group, geo.cyl, paint, p, s, r),
    wheel(group, p, radius = 0.42) {
      const wheel = new Group();
      wheel.position.set(...p);
      wheel.userData.wheel = true;
      const lying: Vec3 = [0, 0, Math.PI / 2];
      kit.put(wheel, geo.wheel, WAR.teakDark, ZERO, [2 * radius, 0.14, 2 * radius], lying);
      kit.put(wheel, geo.wheel, WAR.iron, ZERO, [2.04 * radius, 0.08, 2.04 * radius], lying);
      // Hub and spokes look outwards on both sides of a cart.
      const out = p[0] < 0 ? -1 : 1;
      kit.cyl(wheel, [0.05 * out, 0, 0], [0.18, 0.2, 0.18], WAR.bronze, lying);
      kit.box(wheel, [0.075 * out, 0, 0], [0.04, 0.07, 1.8 * radius], WAR.teakLight);
      kit.box(wheel, [0.075 * out, 0, 0], [0.04, 1.8 * radius, 0.07], WAR.teakLight);
      group.add(wheel);
      return wheel;
    },
    flag(group, [x, y, z], height = 1, color = WAR.red) {
      kit.cyl(group, [x, y + height / 2, z], [0.05, height, 0.05], WAR.teakDark);
      kit.box(group, [x + 0.22, y + height - 0.16, z], [0.42, 0.28, 0.02], color);
      kit.put(group, geo.sph, WAR.gold, [x, y + height, z], [0.08, 0.08, 0.08]);
    },
    thaiRoof(group, y, width, tiers = 2) {
      let [middle, s] = [y, width];
      for (let i = 0; i < tiers; i++) {
        if (i > 0) middle += 0.3 * s;
        s = width * (1 - 0.28 * i);
        kit.put(group, geo.cone4, WAR.tile, [0, middle, 0], [1.42 * s, 0.42 * s, 1.42 * s]);
        kit.box(group, [0, middle - 0.2 * s, 0], [1.05 * s, 0.05, 1.05 * s], WAR.gold);
      }
      kit.put(group, geo.cone, WAR.gold, [0, middle + 0.21 * s + 0.18, 0], [0.12, 0.5, 0.12]);
    },
  };
  return kit;
}

/** Writes a model into `pieces`; parts that move and effects stay objects with their places. */
export function pour(model: Object3D, pieces: Pieces): void {
  model.updateMatrixWorld(true);
  const home = new Matrix4().copy(model.matrixWorld).invert();
  const place = new Matrix4();
  const walk = (object: Object3D): void => {
    if (!object.visible) return;
    const { part, fx, tint } = object.userData;
    if (object !== model && (part !== undefined || fx !== undefined)) {
      const own = poured(object);
      place.multiplyMatrices(home, object.matrixWorld).decompose(own.position, own.quaternion, own.scale);
      pieces.attach(own);
      return;
    }
    const mesh = object as Mesh;
    if (mesh.isMesh)
      pieces
        .in([mesh.material].flat()[0]!)
        .put(mesh.geometry, tint ?? 0xffffff, place.multiplyMatrices(home, mesh.matrixWorld));
    for (const child of [...object.children]) walk(child);
  };
  walk(model);
}

/** The model as few meshes: one a material for what stands still, and for each part that moves. */
export function poured(model: Object3D): Group {
  const pieces = new Pieces().in(facetMaterial);
  pour(model, pieces);
  const group = pieces.build();
  group.userData = { ...model.userData };
  return group;
}
