/** Ships as they are drawn: each one shape with one material, lanterns, sails and flags included. */

import { type BufferGeometry, Group, type Mesh, type Object3D, Vector3 } from 'three';
import { shared } from '../../../core/dispose.ts';
import { copyMaterial, hook, inject } from '../../../core/material.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { Triangles } from '../../../core/triangles.ts';
import { moving } from '../../kit/moving.ts';
import { townMaterial } from '../../kit/night-glow.ts';
import { createWarKit, type LookState } from '../model-kit.ts';
import { createNavyShips, NAVY_KINDS, type NavyKind, type NavyMarks } from './navy.ts';
import { createShips, type OlderKind } from './older.ts';
import type { Wind } from './ship.ts';

/** The town's material with flat faces. `aWind` is how far the wind moves a corner along x and z. */
export const shipMaterial = shared(copyMaterial(townMaterial));
shipMaterial.name = 'ships';
shipMaterial.flatShading = true;
hook(shipMaterial, 'rigging', (shader) => {
  shader.vertexShader = inject(shader.vertexShader, '#include <common>', 'attribute vec2 aWind;');
});
moving(
  shipMaterial,
  'wind',
  `
    float gust = 2.6 * uTime + 0.31 * modelMatrix[3].x + 0.17 * modelMatrix[3].z - 2.2 * position.z - 0.9 * position.y;
    transformed.xz += aWind * (sin(gust) + 0.4 * sin(2.3 * gust));
  `,
);

const STILL = [0, 0] as const;

const inSmoke = ({ userData, parent }: Object3D): boolean =>
  userData.fx !== undefined || (parent !== null && inSmoke(parent));

/** One more attribute of a ship's shape: the same four numbers for all corners of a piece. */
interface Mark {
  name: string;
  of(piece: Mesh): readonly [number, number, number, number];
}

/** One shape of a model's pieces, or of those that `take` chooses, in the model's own frame. */
export function bakeShip(
  model: Object3D,
  take: (piece: Mesh) => boolean = () => true,
  mark: Mark | null = null,
): BufferGeometry {
  const triangles = new Triangles({ extra: { aWind: 2, ...(mark && { [mark.name]: 4 }) } });
  triangles.gather(model, {
    take: (piece) => piece.visible && !inSmoke(piece) && take(piece),
    tint: (piece) => piece.userData.tint,
    extra(piece) {
      const wind = piece.userData.wind as Wind | undefined;
      const own = mark?.of(piece) ?? [];
      return wind ? (out, at, x, y, z) => out.set([...wind(x, y, z), ...own], at) : [...STILL, ...own];
    },
  });
  return triangles.geometry();
}

export type ShipKind = NavyKind | OlderKind;

const isNavy = (kind: ShipKind): kind is NavyKind => NAVY_KINDS.includes(kind as NavyKind);

/** How deep the older ships lie in the water. */
export const DRAUGHT = 0.1;

/** A model as it floats, its waterline at height 0. What it says of itself stands in the `userData` of its only child. */
export function launchShip(kind: ShipKind, low: boolean, state: LookState = 'ok'): Group {
  const kit = createWarKit({ low });
  const model = isNavy(kind) ? createNavyShips(kit).ship(kind, state) : createShips(kit).ship(kind, state);
  if (!isNavy(kind)) model.position.y = -DRAUGHT;
  return new Group().add(model);
}

/** A whole ship in one shape. It is built at its first use, and all who draw one share it. */
export const shipShape = (kind: ShipKind, low: boolean, state: LookState = 'ok'): BufferGeometry =>
  sharedShape(`ship ${kind} ${low} ${state}`, () => {
    const ship = launchShip(kind, low, state);
    const shape = bakeShip(ship);
    shape.userData = ship.children[0]!.userData;
    return shape;
  });

/** The skiff's oars of one side, moved so that they turn about the origin, and where they belong. */
interface Oars {
  shape: BufferGeometry;
  pivot: Vec3;
}

const row = (side: number, low: boolean): Oars => {
  const shape = sharedShape(`oars ${side} ${low}`, () => {
    const model = createNavyShips(createWarKit({ low })).ship('skiff');
    const oars = model.children.filter(({ userData }) => userData.oar === side);
    const pivot = new Vector3();
    for (const { position } of oars) pivot.addScaledVector(position, 1 / oars.length);
    const made = bakeShip(model, ({ userData }) => userData.oar === side).translate(-pivot.x, -pivot.y, -pivot.z);
    made.userData = { pivot: pivot.toArray() };
    return made;
  });
  return { shape, pivot: shape.userData.pivot as Vec3 };
};

/** The skiff in three parts, for those who let it row. */
export const rowingSkiff = (low: boolean) => ({
  hull: sharedShape(`skiff without oars ${low}`, () =>
    bakeShip(createNavyShips(createWarKit({ low })).ship('skiff'), ({ userData }) => userData.oar === undefined),
  ),
  oars: [row(-1, low), row(1, low)] as const,
});

/** Where the guns, the masts and the commander of a navy ship stand. */
export const navyMarks = (kind: NavyKind, low: boolean): NavyMarks => shipShape(kind, low).userData as NavyMarks;
