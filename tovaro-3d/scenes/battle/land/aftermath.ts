/** The look around after the battle: what lies on the field, what still burns, and who cheers. */

import { Color, DoubleSide, Group, InstancedMesh, MeshLambertMaterial, Object3D, type Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { box, cylinder, plane, sharedShape, sphere } from '../../../core/shapes.ts';
import { T } from '../../../services/text/text.ts';
import { fewer } from '../context.ts';
import type { Side } from '../records.ts';
import { redraw, type SquadState } from '../squad.ts';
import { plantArrows } from './dressing.ts';
import { type FireTarget, ignite, mostFires } from './fires.ts';
import { dropped, type FallenFlag, flagDown, roomFor, type Wreck } from './losses.ts';
import { type LandState, scatter } from './state.ts';

export interface After {
  readonly parent: Group;
  group: Group | null;
}

export const createAfter = (parent: Group): After => ({ parent, group: null });

export function clearAfter({ after }: LandState): void {
  if (after.group) disposeTree(after.group);
  after.group = null;
}

/** What soldiers drop, lying on the ground. */
const DROPPED = [
  () =>
    shapeOf((p) => {
      p.place(box(), 0x6a4a2a, [0, 0.03, 0], [0.05, 0.05, 1.5]);
      p.place(box(), 0xb8bcc4, [0, 0.03, 0.84], [0.07, 0.03, 0.2]);
    }),
  () =>
    shapeOf((p) => {
      p.place(cylinder(10), 0x8a5a2a, [0, 0.04, 0], [0.6, 0.06, 0.6]);
      p.place(sphere(6, 4), 0xc8a050, [0, 0.06, 0], [0.2, 0.12, 0.2]);
    }),
  () =>
    shapeOf((p) => {
      p.place(box(), 0xb8bcc4, [0, 0.02, 0.1], [0.07, 0.02, 0.66]);
      p.place(box(), 0x6a4a2a, [0, 0.02, -0.32], [0.05, 0.04, 0.2]);
      p.place(box(), 0xc8a050, [0, 0.02, -0.22], [0.2, 0.04, 0.04]);
    }),
  () => shapeOf((p) => p.place(sphere(8, 6), 0x9a8a5a, [0, 0.04, 0], [0.34, 0.34, 0.34], [0.4, 0, 0])),
].map((make, kind) => () => sharedShape(`dropped ${kind}`, make));

const one = new Object3D();

function layWeapons(l: LandState, group: Group): void {
  const { ctx, losses } = l;
  const { rnd } = ctx;
  const squads = [...ctx.units.values()];
  const pieces: Wreck[] = [...losses.wrecks];
  for (const u of squads)
    if (u.machine && wrecked(u)) for (let i = 0; i < 4; i++) pieces.push(dropped(l, ctx.unitWorld(u), 2.4));
  for (let i = 0; i < 30 && squads.length > 0; i++)
    pieces.push(dropped(l, ctx.unitWorld(squads[Math.floor(rnd() * squads.length)]!), 3));
  for (const [kind, shape] of DROPPED.entries()) {
    const lying = pieces.filter((piece) => piece.kind === kind).slice(0, roomFor(l).pieces);
    if (lying.length === 0) continue;
    const mesh = new InstancedMesh(shape(), plainMaterial, lying.length);
    for (const [i, { at, yaw }] of lying.entries()) {
      one.position.copy(at).setY(0.02);
      one.rotation.set(kind === 3 ? rnd() : scatter(l, 0.3), yaw, kind === 0 ? 0.05 : scatter(l, 0.4));
      one.updateMatrix();
      mesh.setMatrixAt(i, one.matrix);
    }
    group.add(mesh);
  }
}

const wrecked = ({ dead, engine }: SquadState): boolean => dead || engine?.look === 'broken';

const pole = () =>
  sharedShape('fallen pole', () => shapeOf((p) => p.place(cylinder(4), 0x4a2a14, [0, 0.85, 0], [0.06, 1.7, 0.06])));
const cloth = () =>
  sharedShape('fallen cloth', () =>
    shapeOf((p) => p.frame([0, 1.45, 0], 0.3).place(plane(), 0xffffff, [0.31, 0, 0], [0.62, 0.42, 1])),
  );

function layFlags(l: LandState, winner: Side | null, group: Group): void {
  const { ctx, losses } = l;
  const flags: FallenFlag[] = losses.flags.slice(0, fewer(l, 10, 24));
  for (const u of ctx.units.values()) {
    if (flags.length >= roomFor(l).flags) break;
    if (u.machine || u.kind === 'commander' || (!u.dead && (!winner || u.side === winner))) continue;
    flags.push(flagDown(l, ctx.unitWorld(u), u.teamColor));
  }
  if (flags.length === 0) return;
  const poles = new InstancedMesh(pole(), plainMaterial, flags.length);
  const look = { vertexColors: true, side: DoubleSide };
  const cloths = new InstancedMesh(cloth(), new MeshLambertMaterial(look), flags.length);
  for (const [i, { at, colour, yaw }] of flags.entries()) {
    one.position.copy(at).setY(0.02);
    one.rotation.set(0.9 + 0.65 * ctx.rnd(), yaw, 0, 'YXZ');
    one.updateMatrix();
    poles.setMatrixAt(i, one.matrix);
    cloths.setMatrixAt(i, one.matrix);
    cloths.setColorAt(i, new Color(colour).multiplyScalar(0.75));
  }
  one.rotation.order = 'XYZ';
  group.add(poles, cloths);
}

/** Longer than anybody looks. */
const LASTING_S = 1e6;

function smoulder(l: LandState, t: number): void {
  const { ctx, losses } = l;
  const spots: FireTarget[] = [...ctx.builds.values()]
    .filter(({ look }) => look !== 'ok')
    .map((b) => ({ b, p: b.pos }));
  for (const u of ctx.units.values())
    if (u.machine && (u.dead || (u.engine && u.engine.look !== 'ok'))) spots.push({ p: ctx.unitWorld(u).clone() });
  if (spots.length < 2) spots.push(...losses.wrecks.slice(0, 2).map(({ at }) => ({ p: at })));
  for (const spot of spots.slice(0, mostFires(l))) ignite(l, spot, t, LASTING_S, spot.b ? 1.1 : 0.8);
}

const placeOf = ({ ctx }: LandState, u: SquadState): Vector3 => (u.petAt ?? ctx.unitWorld(u)).clone();

function feel(l: LandState, u: SquadState, winner: Side | null, t: number): void {
  const { ctx } = l;
  u.state = 'idle';
  u.target = null;
  if (!winner) return;
  redraw(u);
  if (u.side === winner) {
    u.cheer = true;
    const stars = { col: 0xffd54a, speed: 4, up: 3, life: 1.2, size: 0.08, grav: 5, frame: FR.star };
    if (u.led) ctx.vfx().burst(placeOf(l, u).setY(1.4), 20, stars);
  } else if (!u.led && ctx.rnd() < 0.5) {
    // Somebody stays with the flag.
    const [, ...others] = u.soldiers.filter(({ slot, dieAt }) => slot >= 0 && dieAt === null);
    for (const soldier of others) if (ctx.rnd() < 0.5) soldier.dieAt = t + 1.2 * ctx.rnd();
  }
}

/** Whom the camera follows: a winner before the viewer's own, and a pet before troops. */
export function heroOf({ ctx }: Pick<LandState, 'ctx'>, winner: Side | null): SquadState | undefined {
  const worth = (u: SquadState) => (u.side === winner ? 4 : 0) + (u.mine ? 2 : 0) + (u.kind === 'commander' ? 1 : 0);
  return [...ctx.units.values()].filter((u) => u.led && !u.dead && !u.gone).sort((a, b) => worth(b) - worth(a))[0];
}

export function lookAround(l: LandState, winner: Side | null): void {
  const { ctx, losses, after } = l;
  const t = ctx.now();
  ctx.hudOff();
  const hero = heroOf(l, winner);
  ctx.camHero(hero?.id);
  const shot = { zoom: 0.26, pitch: 0.42, az: -0.55, inT: 1.2, hold: 2, outT: 1.6, kind: 'after' } as const;
  if (hero) ctx.camTo(placeOf(l, hero).setY(0), shot);
  clearAfter(l);
  after.group = new Group();
  after.parent.add(after.group);
  const ground = !ctx.openSea?.();
  if (ground) {
    layWeapons(l, after.group);
    layFlags(l, winner, after.group);
    smoulder(l, t);
  }
  const squads = [...ctx.units.values()];
  for (const u of squads) if (!u.dead && !u.gone && !u.machine) feel(l, u, winner, t);
  const men = squads.filter(({ machine }) => !machine).slice(0, 8);
  if (ground)
    plantArrows(l, [...losses.wrecks.slice(0, 40).map(({ at }) => at), ...men.map((u) => ctx.unitWorld(u).clone())]);
  ctx.later(t + 0.3, () => l.toasts.show(T('残局：随便转动、拉近拉远看看战场'), '#ffe08a'));
}
