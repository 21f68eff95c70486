/** What an owner adds to the front yard: a shop sign, a vegetable bed, a private teleport. */

import { BoxGeometry, MeshLambertMaterial } from 'three';
import { shared } from '../../../core/dispose.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import { keepMoving, moving } from '../../kit/moving.ts';
import { add, box, cone, cyl, HOUSE } from '../../kit/prims.ts';
import { hoop } from '../../kit/shapes.ts';
import type { LabelMaker } from '../api.ts';
import type { House } from './house.ts';
import type { HouseLevel } from './levels.ts';
import { shimmer, tube } from './shimmer.ts';

/** A board 1 wide whose uvs say how far along it a corner is, for the wind that rocks it. */
const board = () =>
  sharedShape('sign board', () => {
    const shape = new BoxGeometry(1, 1, 1);
    const position = shape.getAttribute('position');
    const uv = shape.getAttribute('uv');
    for (let i = 0; i < position.count; i++) uv.setX(i, position.getX(i));
    return shape;
  });

const rocking = moving(
  shared(new MeshLambertMaterial({ vertexColors: true, name: 'signs' })),
  'signs',
  'transformed.y += 0.0225 * uv.x * sin(1.3 * uTime);',
);
rocking.userData.uv = true;

function shopSign(house: House, shop: string, label: LabelMaker | undefined): void {
  const p = house.pieces.frame([house.extras.teleport ? 0.75 : 1.15, 0, 1.6]);
  cyl(p, [0, 0.55, 0], [0.06, 1.1, 0.06], HOUSE.teakDark);
  add(p, board(), [0, 1, 0], [0.75, 0.32, 0.05], { material: rocking, tint: HOUSE.red });
  box(p, [0, 1, 0.03], [0.67, 0.24, 0.02], HOUSE.gold);
  keepMoving(house);
  const plate = label?.(shop, 2);
  if (!plate) return;
  plate.position.set(0, 1.42, 0);
  plate.scale.set(1.3, 0.33, 1);
  p.attach(tag(plate, { dyn: true }));
}

const SEEDLINGS = [0x6aa84a, 0x8ccf5a, 0x5a9a3a] as const;

function vegetableBed({ pieces }: House, [x, z]: HouseLevel['bed']): void {
  const p = pieces.frame([x, 0, z], 0, 0.85);
  box(p, [0, 0.04, 0], [0.9, 0.08, 0.9], HOUSE.soil);
  for (let row = 0; row < 3; row++) {
    const depth = -0.3 + 0.3 * row;
    box(p, [0, 0.09, depth], [0.8, 0.04, 0.08], 0x5a3a22);
    for (let k = 0; k < 3; k++) cone(p, [-0.28 + 0.28 * k, 0.17, depth], [0.14, 0.18, 0.14], SEEDLINGS[(row + k) % 3]!);
  }
}

const PORTAL = 0x8fd0e8;

/** It hovers: the plinths of some houses reach under it. */
function teleport(house: House, [x, z]: HouseLevel['teleport']): void {
  shimmer(house, 'ring', { shape: hoop(), colour: PORTAL, at: [x, 0.2, z], size: 0.7, turn: [Math.PI / 2, 0, 0] });
  shimmer(house, 'column', { shape: tube(), colour: PORTAL, at: [x, 0.45, z], size: [0.6, 0.9, 0.6] });
}

export function houseExtras(house: House, level: HouseLevel, label?: LabelMaker): void {
  const { shop, yard, teleport: portal } = house.extras;
  if (shop) shopSign(house, shop, label);
  if (yard) vegetableBed(house, level.bed);
  if (portal) teleport(house, level.teleport);
}
