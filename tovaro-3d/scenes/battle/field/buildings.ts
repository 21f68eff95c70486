/** Walls, gates and towers: from their records to their models on the field. */

import { Box3, Matrix4, Quaternion, Vector3 } from 'three';
import { CELL, cellPos, fwdYaw } from '../grid.ts';
import type { Damage, WarBuilding } from '../records.ts';
import { type BuildingSegment, type BuildingState, NEVER } from '../squad.ts';
import type { BattleState } from '../state.ts';

const ROOM = 64;

/** A building's look by its hit points. */
export const stateOf = (hp: number, max: number): Damage =>
  hp <= 0 ? 'broken' : hp / Math.max(1, max) > 0.6 ? 'ok' : 'damaged';

export function buildBuilding(s: BattleState, record: WarBuilding): BuildingState {
  const { id, kind, side, level: lv, w, hp, hpMax, pos } = record;
  const b: BuildingState = {
    record,
    id,
    kind,
    side,
    lv,
    w,
    hp,
    hpMax,
    hpShow: hp / hpMax,
    segments: [],
    look: record.state ?? stateOf(hp, hpMax),
    pos: cellPos(s.grid, pos[0] + (w - 1) / 2, pos[1]),
    fireAt: NEVER,
    shake: 0,
  };
  placeBuilding(s, b);
  return b;
}

const UP = new Vector3(0, 1, 0);

/** How high squads stand on a wall of this level. */
export const wallHeight = (level: number): number => (((1.6 + 0.3 * level) * CELL) / 3) * 1.05;

/** A wall's model is this high up to its walkway. */
const walkway = (level: number) => 1.7 + 0.3 * level;

function sizeOf({ kind, w, lv }: BuildingState): Vector3 {
  const size = new Vector3();
  if (kind === 'wall') return size.set(CELL / 3, wallHeight(lv) / walkway(lv), CELL / 3);
  if (kind === 'gate') return size.setScalar((w * CELL) / 4.6);
  return size.setScalar(kind === 'palisade' ? CELL / 3.1 : kind === 'battery' ? 0.8 : 0.85);
}

/** Walls and palisades have a model for each of their cells. */
const long = (kind: string) => kind === 'wall' || kind === 'palisade';

export const batchOfBuilding = ({ models }: BattleState, { kind, level }: WarBuilding, look: Damage) =>
  models.buildingBatch(kind, level, look, ROOM);

/** Gives a building the models of its state, in place of those it had. */
export function placeBuilding(s: BattleState, b: BuildingState): void {
  freeBuilding(b);
  const batch = batchOfBuilding(s, b.record, b.look);
  const turn = new Quaternion().setFromAxisAngle(UP, fwdYaw(b.side));
  const spots = long(b.kind)
    ? Array.from({ length: b.w }, (_, i) => cellPos(s.grid, b.record.pos[0] + i, b.record.pos[1]))
    : [b.pos];
  b.segments = spots.map((at) => {
    const seg: BuildingSegment = { batch: batch, slot: -1, matrix: new Matrix4().compose(at, turn, sizeOf(b)) };
    batch.own(batch.alloc(0, s.teams.get(b.record.team ?? '')?.color), seg);
    batch.set(seg.slot, seg.matrix);
    return seg;
  });
}

const part = new Box3();
const room = new Box3();

/** Sets `body` to what a building fills of its own cells. */
export function bodyOf({ segments, pos, w }: BuildingState, body: Box3): Box3 {
  body.makeEmpty();
  for (const { batch, matrix } of segments) body.union(batch.measure(part).applyMatrix4(matrix));
  room.min.set(pos.x - CELL / 2, 0, pos.z - (w * CELL) / 2);
  room.max.set(pos.x + CELL / 2, Number.POSITIVE_INFINITY, pos.z + (w * CELL) / 2);
  return body.intersect(room);
}

export function freeBuilding(b: BuildingState): void {
  for (const seg of b.segments) seg.batch.release(seg.slot);
  b.segments = [];
}

/** Finds the columns where squads can stand on the wall; to be called whenever a wall's state changes. */
export function refreshWallTop({ grid, builds }: BattleState): void {
  grid.wallTop.clear();
  for (const { kind, look, record, w, lv } of builds.values()) {
    if (kind !== 'wall' || look === 'broken' || Math.round(record.pos[1]) !== grid.wallRow) continue;
    for (let i = 0; i < w; i++) grid.wallTop.set(record.pos[0] + i, wallHeight(lv));
  }
}
