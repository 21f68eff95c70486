/** The marks on the field: rings, flags, bars, the deployment's tiles, what the selected squad can reach. */

import { type Group, Quaternion, Vector3 } from 'three';
import { setClock } from '../../../art/kit/moving.ts';
import type { CrownId } from '../../../art/pets/types.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { clamp } from '../../../core/motion.ts';
import { lookup } from '../../../core/outside.ts';
import { atSea } from '../open/intro.ts';
import { isOurs, liftU, onField, unitWorld } from '../places.ts';
import type { Side } from '../records.ts';
import type { BuildingState, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { drawTiles } from './deploy-tiles.ts';
import { createMarks, isNear, type Marks, put } from './marks.ts';
import { teamOf, teamOfHolder } from './names.ts';
import { drawOrders, drawSelected } from './selected.ts';

/** Their pools, which last as long as the scene. */
export interface Overlays {
  marks: Marks;
  /** Turns what it is given to the camera. */
  facing: Quaternion;
  /** Where the camera stands on the field. */
  eye: Vector3;
  dispose(): void;
}

export function createOverlays(root: Group): Overlays {
  const marks = createMarks(root);
  return {
    marks,
    facing: new Quaternion(),
    eye: new Vector3(),
    dispose() {
      for (const { mesh } of Object.values(marks)) disposeTree(mesh);
    },
  };
}

const OWN = 0x3ab04a;
const FOE = 0xd8382a;
const WATCHED: Readonly<Record<Side, number>> = { a: 0x4a9ae8, b: 0xe8a030 };
const HEALTH = { back: 0x1a140e, own: 0x5ad06a, foe: 0xf05a4a, mine: 0xffd84a };
/** Half the depth of a wall's walkway, which runs along z. */
const WALK = 0.35;
const MANUAL = { dark: 0x2a1808, bright: 0xffa21a, selected: 0xffe060 };
const CROWNS: Readonly<Record<CrownId, number>> = {
  silver: 0xe8eef8,
  gold: 0xffd54a,
  purplegold: 0xc080ff,
  diamond: 0xa8f0ff,
  black: 0x6a3a8a,
};

const spot = new Vector3();
const aside = new Vector3();

/** A bar that faces the camera, `share` of it filled. After the result nobody needs them. */
function bar(s: BattleState, at: Vector3, width: number, share: number, colour: number, high = 1): void {
  if (s.steps.over || isNear(s, at)) return;
  const { marks, facing } = s.overlays;
  const strip = (wide: number, tall: number, ahead: number, paint: number, from: number) => {
    aside
      .set(-from / 2, 0, ahead)
      .applyQuaternion(facing)
      .add(at);
    put(marks.bars, aside, [wide, tall * high, 1], paint, facing);
  };
  strip(width + 0.08, 0.2, -0.001, HEALTH.back, width + 0.08);
  strip(width * clamp(share, 0, 1), 0.14, 0.001, colour, width);
}

const sideColour = (s: BattleState, side: Side) => (s.spectator ? WATCHED[side] : side === s.mySide ? OWN : FOE);

function healthColour(s: BattleState, u: SquadState): number {
  if (s.spectator) return WATCHED[u.side];
  if (!isOurs(s, u)) return HEALTH.foe;
  return u.record.mine ? HEALTH.mine : HEALTH.own;
}

const barHeight = ({ kind, machine, on }: SquadState) =>
  kind === 'tower_cart' ? 4.2 : machine ? 3 : on === 'elephant' ? 3.2 : 2.6;

function drawSquad(s: BattleState, u: SquadState, t: number): void {
  const { marks, facing } = s.overlays;
  const lift = liftU(s, u);
  // Gone down with its ship.
  if (lift < -0.5) return;
  const at = unitWorld(s, u).clone();
  const colour = sideColour(s, u.side);
  const r = u.machine || u.on === 'elephant' ? 1.25 : 1.15;
  // A ship has a ring of its own, and its deck no room for another.
  const aboard = s.naval?.shipOf(u.id);
  if (!aboard) put(marks.rings, spot.copy(at).setY(0.04 + lift), [lift > 0 ? 0.55 : r, 1, r], colour);
  if (u.led && u.petAt && u.hurtAt === null) {
    const size = 0.62 + 0.04 * Math.sin(3 * t);
    put(marks.rings, spot.copy(u.petAt).setY(0.06 + lift), size, lookup(CROWNS, u.crown, CROWNS.gold));
    // Pets of both sides may look alike.
    if (!aboard) put(marks.rings, spot, 1.4 * size, colour);
  }
  const near = isNear(s, at);
  if (!u.machine && !near) {
    const ahead = u.kind === 'commander' ? -0.95 : 0.7;
    // Beside the elephants, not through them, and not before a pet that turns to whoever watches.
    const out = u.on === 'elephant' ? 1.2 : 0.55 + 0.6 * u.joy;
    const [sin, cos] = [Math.sin(u.yaw), Math.cos(u.yaw)];
    spot.set(at.x - out * cos + ahead * sin, lift, at.z + out * sin + ahead * cos);
    if (aboard) s.naval?.ontoDeck(u.id, spot);
    else if (lift > 0) spot.x = clamp(spot.x, at.x - WALK, at.x + WALK);
    put(marks.poles, spot, 1, 0xffffff);
    spot.y += 1.52;
    const cloth = s.teams.has(u.record.team ?? '') ? u.teamColor : colour;
    // Upright phones look along the field: there a victor's cloth turns, or it would hide the face of his pet.
    const turned = s.cam.front === 0 ? 0 : u.joy;
    put(marks.flags, spot, 1, cloth, u.yaw + (Math.PI / 2) * (1 + turned));
  }
  const high = lift + barHeight(u);
  bar(s, spot.copy(at).setY(high), 1.8, u.hpShow, healthColour(s, u));
  if (near || !u.mine || s.steps.over || (!u.manual && (u.stance ?? 'auto') === 'auto')) return;
  spot.copy(at).setY(high + 0.75 + 0.06 * Math.sin(3 * t + u.scatterSeed));
  put(marks.diamonds, spot, [1, 1.3, 1], MANUAL.dark, 1.5 * t);
  put(marks.diamonds, spot, [0.74, 0.97, 0.74], MANUAL.bright, 1.5 * t);
  if (u.id === s.hands.selected) put(marks.facing, spot, 1, MANUAL.selected, facing);
}

function drawBuilding(s: BattleState, b: BuildingState): void {
  if (b.look === 'broken' || b.hpShow >= (b.kind === 'wall' ? 0.9801 : 0.999)) return;
  const high = b.kind === 'arrow_tower' ? 5.4 : b.kind === 'gate' ? 5.2 : 3;
  const colour = isOurs(s, b) ? HEALTH.own : HEALTH.foe;
  bar(s, spot.copy(b.pos).setY(high), b.kind === 'gate' ? 2.4 : 1.6, b.hpShow, colour);
}

function drawCapture(s: BattleState): void {
  const { point, shown, by } = s.capture;
  if (!point || shown <= 0.005) return;
  const colour = by ? teamOf(s, by === 'b' ? 'b' : 'a', teamOfHolder(s, by)) : 0xffffff;
  bar(s, spot.copy(point.at).setY(6.4), 3.2, shown, colour, 1.6);
}

/** Draws all of them anew in every frame. */
export function frameOverlays(s: BattleState, t: number): void {
  const { marks, facing, eye } = s.overlays;
  const pools = Object.values(marks);
  setClock(t);
  s.root.getWorldQuaternion(facing).invert().multiply(s.camera.quaternion);
  s.root.worldToLocal(eye.copy(s.camera.position));
  for (const pool of pools) pool.begin();
  if (s.battle) {
    for (const u of s.units.values()) if (onField(u) && !atSea(s, u, t)) drawSquad(s, u, t);
    for (const b of s.builds.values()) drawBuilding(s, b);
    drawCapture(s);
    if (s.phase === 'deploy') drawTiles(s);
    else if (!s.steps.over) {
      drawSelected(s, t);
      drawOrders(s, t);
    }
  }
  for (const pool of pools) pool.end();
}
