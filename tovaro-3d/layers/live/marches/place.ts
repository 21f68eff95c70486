/** Puts figures, flags and fires into the picture of one frame. */

import { Matrix4 } from 'three';
import type { Batch } from '../../../art/war/batches/batch.ts';
import { packQual } from '../../../art/war/skins/looks.ts';
import { POLE } from '../../../art/war/train/props.ts';
import { type Mount, SOLDIERS, type SoldierKind } from '../../../art/war/troops/kinds.ts';
import type { Pose } from '../../../core/motion.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { ArmyLook } from './columns.ts';
import type { Hit, MarchKit } from './kit.ts';
import { beside } from './track.ts';

/** The size of battle models here: their tiles are larger than the city's. */
export const SIZE = 0.85;
const SIZES: Readonly<Record<Mount, number>> = { foot: SIZE, horse: 0.72 * SIZE, elephant: 0.9 * SIZE };
export const sizeOf = (kind: SoldierKind): number => SIZES[SOLDIERS[kind].on];

/** What throws a shadow, in sizes of the model: wide, high and long. */
const BULK: Readonly<Record<Mount, Vec3>> = {
  foot: [0.66, 0.95, 0.66],
  horse: [0.6, 2, 1.6],
  elephant: [1.4, 3, 2],
};

const matrix = new Matrix4();
const part = new Matrix4();

function compose({ x, z, yaw }: Pose, y: number, scale: number, lean = 0): Matrix4 {
  matrix.makeRotationY(yaw);
  if (lean !== 0) matrix.multiply(part.makeRotationZ(lean));
  return matrix.multiply(part.makeScale(scale, scale, scale)).setPosition(x, y, z);
}

export interface Manner {
  scale?: number;
  /** Above the ground. */
  y?: number;
  /** Tiles behind it; null for those who stand. */
  walked?: number | null;
  seed?: number;
  lean?: number;
  team?: number;
  fur?: number;
  army?: ArmyLook;
  bulk?: Vec3 | null;
}

/** What it takes to put figures into a picture. */
export type Company = Pick<MarchKit, 'models' | 'shade' | 'dry'>;

const PLAIN: Manner = {};

/** Puts one thing there, if its model is ready. `size` and `shape` are those of its kind. */
export function put(
  kit: Company,
  batch: Batch | null,
  at: Pose,
  manner = PLAIN,
  size = SIZE,
  shape: Vec3 = BULK.foot,
): void {
  if (!batch || kit.dry) return;
  const { scale = size, y = 0, walked = null, seed = 0, lean = 0, army, bulk = shape } = manner;
  const team = manner.team ?? army?.team;
  const slot = batch.alloc(army ? packQual(army) : 0, team, manner.fur, seed);
  batch.set(slot, compose(at, y, scale, lean));
  batch.setLookGait(slot, (walked ?? 0) / scale, walked === null ? 0 : 1, seed);
  if (!bulk) return;
  const [w, h, d] = bulk;
  matrix.makeRotationY(at.yaw).multiply(part.makeScale(w * scale, h * scale, d * scale));
  kit.shade.push(matrix.setPosition(at.x, y + (h * scale) / 2, at.z));
}

/** Soldiers, riders and those who push. */
export function putSoldier(kit: Company, kind: SoldierKind, level: number, at: Pose, manner: Manner): void {
  put(kit, kit.models.soldier(kind, level), at, manner, sizeOf(kind), BULK[SOLDIERS[kind].on]);
}

export interface Hoist {
  /** The height of the pole, and how wide the flag is. */
  height?: number;
  width?: number;
  y?: number;
  seed?: number;
  /** To its right, in radians. */
  lean?: number;
}

/** An army's flag. It streams backwards, and hangs where its pole leans low. */
export function hoist(
  kit: MarchKit,
  army: ArmyLook,
  at: Pose,
  { height = 1.9, width = 0.85, y = 0, seed = 0, lean = 0.06 }: Hoist,
): void {
  const pole = kit.models.prop('pole');
  put(kit, pole, at, { scale: height / POLE, y, lean, bulk: null });
  if (kit.dry || !pole) return;
  const top = height - 0.06 - 0.375 * width;
  const swing = 0.2 * Math.sin((kit.now / 1000) * 2 + seed);
  const foot = beside(at, 0, -Math.sin(lean) * top, Math.PI / 2 + swing);
  const droop = lean > 0.5 ? -0.8 : 0;
  kit.flags.push(compose(foot, y + Math.cos(lean) * top, width, droop), army.team, army.emblem ?? 'sword');
}

export function burn(kit: Company, at: Pose): void {
  put(kit, kit.models.fire(), at, { scale: 0.9, bulk: null });
}

/** Notes a spot that can be tapped. */
export function tappable(kit: MarchKit, id: string, kind: Hit['kind'], { x, z }: Pose, h: number): void {
  if (!kit.dry) kit.hits.push({ id, kind, x, z, h });
}
