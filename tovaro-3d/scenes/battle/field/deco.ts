/** Legions' flags on gates and towers, and the ring and flag of the capture point. */

import { DoubleSide, Group, Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import { add } from '../../../art/kit/prims.ts';
import { cloth, flagPaint, type TeamLook } from '../../../art/war/flags/team-flag.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { clamp } from '../../../core/motion.ts';
import { Pieces, type Vec3 } from '../../../core/pieces.ts';
import { set } from '../../../core/set.ts';
import { cylinder } from '../../../core/shapes.ts';
import { report } from '../answers.ts';
import { CELL } from '../grid.ts';
import { teamOf, teamOfHolder } from '../screen/names.ts';
import type { BattleState } from '../state.ts';

export interface Deco {
  readonly group: Group;
  /** Those on gates and towers. */
  flags: Group | null;
  /** The part of the ring that is taken, and the flag in its middle with the team it belongs to. */
  taken: MeshBasicMaterial | null;
  flag: Group | null;
  holder: string | null;
}

export function createDeco(root: Group): Deco {
  const group = new Group();
  group.name = 'deco';
  root.add(group);
  return { group, flags: null, taken: null, flag: null, holder: null };
}

const POLE = 0x4a2a14;

/** A flag that flies along the columns, so that both armies see its picture. */
function flag(pieces: Pieces, at: Vec3, high: number, wide: number, look: TeamLook): void {
  const p = pieces.frame(at, -Math.PI / 2);
  p.place(cylinder(5), POLE, [0, high / 2, 0], [0.1, high, 0.1]);
  add(p, cloth(), [0.05, high - 0.4 * wide, 0], [wide, 0.75 * wide, 1], flagPaint(look, 0.07 * wide));
}

/** Builds them, once buildings, teams and capture point stand. */
export function buildDeco(s: BattleState): void {
  raiseFlags(s);
  if (s.capture.point) ring(s, s.capture.point.r);
  setFlag(s);
}

/** Puts flags on all gates and towers that stand; to be called whenever one of them falls. */
export function raiseFlags({ deco, builds, teams }: BattleState): void {
  const pieces = new Pieces();
  for (const { kind, look, record, w, pos } of builds.values()) {
    const team = teams.get(record.team ?? '');
    if (!team || look === 'broken') continue;
    const size = (w * CELL) / 4.6;
    if (kind === 'gate')
      for (const side of [-1.75, 1.75]) flag(pieces, [pos.x, 4.3 * size, pos.z + side * size], 2.2, 1.3, team);
    if (kind === 'arrow_tower') flag(pieces, [pos.x, 4.6, pos.z], 1.6, 0.9, team);
  }
  if (deco.flags) disposeTree(deco.flags);
  deco.flags = pieces.build();
  deco.group.add(deco.flags);
}

/** One circle, and over it the part that is taken. */
function ring({ deco, capture, low }: BattleState, r: number): void {
  const parts = low ? 40 : 64;
  const shape = new RingGeometry(r - 0.32, r, parts).rotateX(-Math.PI / 2);
  const circle = (color: number, opacity: number, high: number, share: () => number) => {
    const look = { color, opacity, transparent: true, depthWrite: false, side: DoubleSide };
    const mesh = new Mesh(shape, new MeshBasicMaterial(look));
    mesh.position.copy(capture.point!.at).setY(high);
    mesh.renderOrder = high;
    mesh.onBeforeRender = () => shape.setDrawRange(0, 6 * Math.floor(clamp(share(), 0, 1) * parts));
    deco.group.add(mesh);
    return mesh.material;
  };
  circle(0xf2e6c0, 0.45, 0.033, () => 1);
  deco.taken = circle(0xffffff, 0.95, 0.036, () => capture.shown);
}

/** A pole that waits for an army. */
const NOBODY = { color: 0x9a9a9a, emblem: 'star' };

/** Shows whose the capture point is, and who takes it. */
export function setFlag(s: BattleState): void {
  const { deco, capture, teams } = s;
  if (!capture.point || !deco.taken) return;
  const { by } = capture;
  deco.taken.color.set(by ? teamOf(s, 'a', teamOfHolder(s, by)) : 0xffffff);
  const team = teamOfHolder(s, capture.holder) ?? '';
  const holder = teams.has(team) ? team : '';
  if (holder === deco.holder) return;
  deco.holder = holder;
  if (deco.flag) disposeTree(deco.flag);
  deco.flag = null;
  try {
    const pieces = new Pieces();
    const { x, z } = capture.point.at;
    // Without a foot: squads stand around it.
    flag(pieces, [x, 0, z], 4.8, 1.8, teams.get(holder) ?? NOBODY);
    deco.flag = pieces.build();
    deco.group.add(deco.flag);
  } catch (error) {
    report(s, 'WAR_FLAG', error);
  }
}

export function clearDeco({ deco }: BattleState): void {
  for (const piece of [...deco.group.children]) disposeTree(piece);
  set(deco, { flags: null, taken: null, flag: null, holder: null });
}
