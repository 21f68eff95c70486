/** What an owner adds to the front yard: a shop sign, a vegetable bed, a private teleport. */

import { Group, Mesh, MeshBasicMaterial } from 'three';
import { shared } from '../../core/dispose.ts';
import { Pieces } from '../../core/pieces.ts';
import { cylinder } from '../../core/shapes.ts';
import { tag } from '../../model/chunk-site.ts';
import type { LabelMaker } from '../api.ts';
import { add, box, C, cone, cyl } from '../kit/prims.ts';
import { hoop } from '../kit/shapes.ts';
import { type House, teleportPlace, yardPlace } from './house.ts';

function shopSign({ pieces, anim, extras }: House, shop: string, label: LabelMaker | undefined): void {
  const at = [extras.teleport ? 0.75 : 1.15, 0, 1.6] as const;
  const p = pieces.frame(at);
  cyl(p, [0, 0.55, 0], [0.06, 1.1, 0.06], C.teakDark);
  box(p, [0, 1, 0.03], [0.67, 0.24, 0.02], C.gold);

  const swinging = new Pieces();
  box(swinging, [0, 0, 0], [0.75, 0.32, 0.05], C.red);
  const board = swinging.build();
  board.position.y = 1;
  const moving = tag(new Group(), { dyn: true }).add(board);
  const plate = label?.(shop, 2);
  if (plate) {
    plate.position.set(0, 1.42, 0);
    plate.scale.set(1.3, 0.33, 1);
    moving.add(plate);
  }
  p.attach(moving);
  anim.push((t) => {
    board.rotation.z = 0.03 * Math.sin(1.3 * t);
  });
}

const SEEDLINGS = [0x6aa84a, 0x8ccf5a, 0x5a9a3a] as const;

function vegetableBed({ pieces }: House, level: number): void {
  const [x, z] = yardPlace(level);
  const p = pieces.frame([x, 0, z], 0, 0.85);
  box(p, [0, 0.04, 0], [0.9, 0.08, 0.9], C.soil);
  for (let row = 0; row < 3; row++) {
    const depth = -0.3 + 0.3 * row;
    box(p, [0, 0.09, depth], [0.8, 0.04, 0.08], 0x5a3a22);
    for (let k = 0; k < 3; k++) cone(p, [-0.28 + 0.28 * k, 0.17, depth], [0.14, 0.18, 0.14], SEEDLINGS[(row + k) % 3]!);
  }
}

/** All teleports breathe alike, so one material serves them all. */
const ringLight = shared(new MeshBasicMaterial({ color: 0x8fd0e8, transparent: true, opacity: 0.9 }));
const columnLight = shared(
  new MeshBasicMaterial({ color: 0x8fd0e8, transparent: true, opacity: 0.18, depthWrite: false }),
);

function teleport({ pieces, anim }: House, level: number): void {
  const [x, z] = teleportPlace(level);
  const p = pieces.frame([x, 0, z]);
  add(p, hoop(), [0, 0.05, 0], [0.7, 0.7, 0.7], { material: ringLight, tint: 0xffffff }, [Math.PI / 2, 0, 0]);
  const column = new Mesh(cylinder(8), columnLight);
  column.position.y = 0.45;
  column.scale.set(0.6, 0.9, 0.6);
  p.attach(tag(new Group(), { dyn: true }).add(column));
  anim.push((t) => {
    const breath = Math.sin(2 * t);
    column.scale.y = 0.9 + 0.1 * breath;
    columnLight.opacity = 0.14 + 0.06 * breath;
  });
}

export function houseExtras(house: House, level: number, label?: LabelMaker): void {
  const { shop, yard, teleport: portal } = house.extras;
  if (shop) shopSign(house, shop, label);
  if (yard) vegetableBed(house, level);
  if (portal) teleport(house, level);
}
