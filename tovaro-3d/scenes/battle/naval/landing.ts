/** The opening of an assault on an island: ships bombard the shore, and boats row to the beach. */

import { type Group, type Material, MeshBasicMaterial, Object3D, Vector3 } from 'three';
import { BENCHES, longboatShape } from '../../../art/war/ships/longboat.ts';
import { shipMaterial } from '../../../art/war/ships/shapes.ts';
import { borrowGeometry } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { clamp, smooth01 } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { sphere } from '../../../core/shapes.ts';
import { type BattleContext, fewer } from '../context.ts';
import type { Side } from '../records.ts';
import type { Landing, LandingPlan } from './api.ts';
import { crewColour } from './crews.ts';
import { type Stance, TOOL } from './figures.ts';
import { guns } from './gunnery.ts';
import type { ShipState } from './ship.ts';
import type { NavalPart, NavalState } from './state.ts';
import { afloatShips } from './whereabouts.ts';

/** A gun that will fire at the shore. */
interface Shot {
  at: number;
  ship: ShipState;
  target: Vector3;
}

interface Ball {
  from: Vector3;
  to: Vector3;
  start: number;
  lasts: number;
  rise: number;
}

interface Boat {
  from: Vector3;
  to: Vector3;
  start: number;
  rows: number;
  /** The colour of each pet. */
  crew: readonly string[];
}

export interface LandingState extends NavalPart {
  readonly shots: Set<Shot>;
  readonly balls: Set<Ball>;
  readonly boats: Set<Boat>;
  readonly flying: InstancePool;
  /** Belongs to the tier. */
  hulls: InstancePool | null;
}

export function createLanding(group: Group, _ctx: BattleContext): LandingState {
  const flying = new InstancePool(sphere(6, 4), new MeshBasicMaterial({ color: 0x1a1a1a }));
  group.add(flying.mesh);
  const landing: LandingState = {
    shots: new Set(),
    balls: new Set(),
    boats: new Set(),
    flying,
    hulls: null,
    clear() {
      for (const some of [landing.shots, landing.balls, landing.boats]) some.clear();
    },
    renew() {
      landing.hulls?.mesh.geometry.dispose();
      landing.hulls?.dispose();
      landing.hulls = null;
    },
    dispose() {
      landing.renew();
      (flying.mesh.material as Material).dispose();
      flying.dispose();
    },
  };
  return landing;
}

/** An island's beach lies before the rows of side "a": whoever watches, these are the ones who land. */
export const LANDS: Side = 'a';

/** Seconds of an opening that the host describes, or not. */
const told = (seconds = 4) => clamp(seconds, 2, 8);

function bombard(n: NavalState, { bomb, beachX, halfZ }: LandingPlan, fleet: readonly ShipState[], now: number): void {
  const { ctx, landing, ships } = n;
  const rnd = () => ctx.rnd();
  const onBeach = () => new Vector3(beachX + 1 + 6 * rnd(), 0.2, (rnd() - 0.5) * 1.6 * halfZ);
  const shoot = (ship: ShipState, target: Vector3, after: number) =>
    landing.shots.add({ ship, target, at: now + after });
  if (!bomb) {
    let k = 0;
    for (const wave of [0, 1, 2])
      for (const ship of fleet)
        for (let gun = 0; gun < fewer(n, 2, 4); gun++)
          shoot(ship, onBeach(), 0.6 + 1.1 * wave + 0.18 * gun + 0.05 * k++);
    return;
  }
  const named = bomb.ships.flatMap((id) => ships.get(id) ?? []).filter((ship) => fleet.includes(ship));
  const shooters = named.length > 0 ? named : fleet;
  const wanted = Math.min(fewer(n, 14, 32), Math.round(bomb.guns ?? 4 * shooters.length));
  const count = Math.max(2 * shooters.length, wanted);
  const lasts = Math.max(0.8, told(bomb.seconds) - 1.6);
  for (let i = 0; i < count; i++) {
    const aim = bomb.targets[i % bomb.targets.length];
    const target = aim ? new Vector3(aim.x + 1.6 * (rnd() - 0.5), 0.2, aim.z + 1.6 * (rnd() - 0.5)) : onBeach();
    shoot(shooters[i % shooters.length]!, target, 0.3 + (i / (count - 1)) * lasts + 0.08 * rnd());
  }
}

/** When the first boat leaves, unless a bombardment says it. */
const LEAVES = 3.6;
/** Seconds of an opening that no host describes. */
const PLAIN = 7.2;
const MOST_PETS = 4;

/** Boats as the host wishes them: each squad comes ashore with its boat. */
function sendBoats(n: NavalState, plan: LandingPlan, fleet: readonly ShipState[], now: number): Landing {
  const { bomb, land, beachX, halfZ } = plan;
  const { crews, boats, seconds } = land!;
  const lasts = told(seconds);
  const first = bomb ? told(bomb.seconds) - 0.4 : LEAVES;
  const rows = Math.max(1.6, lasts - 0.9);
  const spread = Math.min(0.9, 0.25 * lasts);
  const count = clamp(Math.round(boats || crews.length), 1, fewer(n, 4, 8));
  const landAt = new Map<string, number>();
  for (let i = 0; i < count; i++) {
    const ship = fleet[i % fleet.length]!;
    const { pos } = ship;
    const own = crewColour(n, ship);
    const start = first + (i / count) * spread;
    const squads = crews.filter((_, j) => j % count === i).flat();
    for (const { id } of squads) landAt.set(id, start + rows);
    const z = 0.15 * pos.z + (count > 1 ? (i / (count - 1) - 0.5) * 1.3 * halfZ : 0);
    n.landing.boats.add({
      from: new Vector3(pos.x + 1.5, 0, pos.z + (i % 2 === 0 ? -1 : 1)),
      to: new Vector3(beachX - 0.6, 0, beachedAt(n, squads) ?? z),
      start: now + start,
      rows,
      crew: squads.length > 0 ? squads.slice(0, MOST_PETS).map(({ color }) => color ?? own) : [own, own, own],
    });
  }
  return { landAt, total: first + spread + rows + 0.3 };
}

const place = new Vector3();

/** A boat lands in front of the places that its squads will take. */
function beachedAt({ ctx }: NavalState, squads: readonly { id: string }[]): number | null {
  const zs = squads.flatMap(({ id }) => ctx.unitLocal(id, place)?.z ?? []);
  return zs.length > 0 ? zs.reduce((sum, z) => sum + z, 0) / zs.length : null;
}

function sendSome(n: NavalState, { beachX }: LandingPlan, fleet: readonly ShipState[], now: number): Landing {
  for (const [i, ship] of fleet.entries())
    for (let r = 0; r < fewer(n, 1, 2); r++) {
      const { pos } = ship;
      const own = crewColour(n, ship);
      const z = 0.6 * pos.z + 2.5 * (r - 0.5) + 1.5 * (i - fleet.length / 2);
      n.landing.boats.add({
        from: new Vector3(pos.x + 1.5, 0, pos.z + 2 * (r - 0.5)),
        to: new Vector3(beachX - 0.6, 0, z),
        start: now + LEAVES + 0.3 * i + 0.4 * r,
        rows: 3,
        crew: [own, own, own],
      });
    }
  return { landAt: new Map(), total: PLAIN };
}

/** Starts it; null when none of the ships floats. */
export function land(n: NavalState, plan: LandingPlan): Landing | null {
  const now = n.ctx.now();
  const fleet = afloatShips(n).filter(({ d }) => d.side === LANDS);
  if (fleet.length === 0) return null;
  bombard(n, plan, fleet, now);
  return plan.land ? sendBoats(n, plan, fleet, now) : sendSome(n, plan, fleet, now);
}

/** Ends it at once. */
export function cancelLanding({ landing }: NavalState): void {
  landing.clear();
}

/** A shot that comes later than this, as after a pause, is not fired. */
const LATE = 0.5;

function fire(n: NavalState, { ship, target }: Shot, t: number): void {
  const { ctx, landing } = n;
  const { p: from, yaw } = guns(n, ship.d.id, target, 1, t, Math.floor(8 * ctx.rnd()))[0] ?? {
    p: ship.pos.clone().setY(ship.look.deck),
    yaw: ship.yaw,
  };
  ctx.fx().muzzle(from, yaw, t, 1.1);
  ctx.vfx().flash(from, 1.3, { col: 0xffc070, life: 0.18 });
  ctx.smoke(from, 1, 0xf0eee6, 0.8);
  ctx.sfx('war_cannon', from);
  const far = from.distanceTo(target);
  landing.balls.add({ from, to: target, start: t, lasts: 0.9 + 0.02 * far, rise: 3 + 0.12 * far });
}

const SAND = { col: 0xd8c08a, speed: 2.2, up: 3.5, life: 0.8, size: 0.24 };

function burst(n: NavalState, { to }: Ball, t: number): void {
  const [fx, vfx] = [n.ctx.fx(), n.ctx.vfx()];
  const over = (y: number) => ({ ...to, y: to.y + y });
  vfx.burst(to, fewer(n, 5, 12), SAND);
  vfx.flash(over(0.5), 1.6, { col: 0xffb060, life: 0.2 });
  fx.debris(over(0.3), fewer(n, 3, 7), t, 0.8);
  n.ctx.smoke(over(0.6), 1, 0x3a3430);
  n.ctx.sfx('war_explode', to, 0.7);
}

const spot = new Object3D();

function fly(n: NavalState, t: number): void {
  const { shots, balls, flying } = n.landing;
  for (const shot of shots) {
    if (shot.at > t) continue;
    shots.delete(shot);
    if (t - shot.at <= LATE) fire(n, shot, t);
  }
  flying.begin();
  spot.rotation.set(0, 0, 0);
  spot.scale.setScalar(0.4);
  for (const ball of balls) {
    const q = (t - ball.start) / ball.lasts;
    if (q >= 1) {
      balls.delete(ball);
      burst(n, ball, t);
      continue;
    }
    spot.position.lerpVectors(ball.from, ball.to, q).y += Math.sin(Math.PI * q) * ball.rise;
    spot.updateMatrix();
    flying.push(spot.matrix);
  }
  flying.end();
}

/** Shares of the way: its soldiers have left the boat, and it is gone. */
const [LEFT, GONE] = [1.05, 1.4];
const PET = 0.24;

const rower: Stance = { x: 0, y: 0, z: 0, yaw: 0, lean: 0, step: 0, left: 0, right: 0, tool: 0, stroke: 0 };

/** They paddle together, every other one on the other side, and bend into each stroke. */
function row(n: NavalState, { crew }: Boat, t: number): void {
  const stroke = Math.sin(6 * t);
  for (const [j, colour] of crew.entries()) {
    const left = j % 2 === 0;
    const [near, far] = [-0.9 - 0.5 * stroke, -1.3 - 0.4 * stroke];
    set(rower, {
      y: BENCHES.high,
      z: BENCHES.at[BENCHES.at.length - 1 - j] ?? 0,
      lean: 0.12 + 0.14 * stroke,
      stroke,
      left: left ? near : far,
      right: left ? far : near,
      tool: left ? TOOL.paddleLeft : TOOL.paddleRight,
    });
    n.crews.figures.put(colour, spot.matrix, PET, rower);
  }
}

export function frameLanding(n: NavalState, t: number): void {
  const { landing, group, ctx } = n;
  fly(n, t);
  if (!landing.hulls && landing.boats.size > 0) {
    landing.hulls = new InstancePool(borrowGeometry(longboatShape(ctx.low())), shipMaterial);
    group.add(landing.hulls.mesh);
  }
  landing.hulls?.begin();
  let place = 0;
  for (const boat of landing.boats) {
    const { from, to, start, rows } = boat;
    const q = (t - start) / rows;
    if (q > GONE) landing.boats.delete(boat);
    place++;
    if (q < 0 || q > GONE) continue;
    spot.position.lerpVectors(from, to, smooth01(q));
    spot.position.y = 0.04 * Math.sin(3 * t + place) - (q > LEFT ? (0.7 * (q - LEFT)) / (GONE - LEFT) : 0);
    spot.rotation.set(0.03 * Math.sin(6 * t), Math.atan2(to.x - from.x, to.z - from.z), 0);
    spot.scale.setScalar(1);
    spot.updateMatrix();
    landing.hulls!.push(spot.matrix);
    if (q < LEFT) row(n, boat, t);
  }
  landing.hulls?.end();
}
