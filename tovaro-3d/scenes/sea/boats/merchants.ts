/** Fishing boats and the cargo ship, by the host's word or by the timetable. */

import { clamp, type Point } from '../../../core/motion.ts';
import { parseTime } from '../../../core/outside.ts';
import { hash1, textHash } from '../../../core/random.ts';
import { alongPoly } from '../chart/course.ts';
import type { SeaContext } from '../context.ts';
import { SHIPS } from '../kinds.ts';
import { createNpcFleet, type Schedule, type ShipPose } from '../ships/timetable.ts';
import type { SeaBerth, SeaPort } from '../summary.ts';
import { type BoatWish, boatKey, type Mooring } from './boat.ts';
import { isAfloat } from './landings.ts';
import type { Leg, NpcShip } from './records.ts';

export interface Merchants {
  /** Their boats for this frame. */
  boats(): BoatWish[];
  /** The cargo ship of this frame, where there is one. */
  cargo(): ShipPose | undefined;
  setSchedule(schedule: Schedule): void;
}

const FIGURE = 0x6a8ab8;
const NET_MS = 14_000;
/** Boats keep this far from the middle of a ground, outside its floats, so that a tap on the ground finds it. */
const OFF_GROUND = 3.6;
/** The floats of a ground lie no farther from its middle. */
const FLOATS = 3.2;
/** Who fishes within so many tiles of it belongs to a ground, and leaves so much water between its hull and others. */
const AT_GROUND = 6;
const GAP = 0.2;
const KEEL = [-SHIPS.npc_boat.length, 0, SHIPS.npc_boat.length];
/** Over so many tiles the cargo ship slides between its course and its mooring. */
const MOORING = 6;
/** So far it leaves astern, clear of pier and crane, before it turns. */
const ASTERN = 15;

/** Where a leg has led by `t`; null without one that can be sailed. */
export function onLeg({ path, start, end }: Leg, t: number): (Point & { yaw: number; moving: boolean }) | null {
  if (path.length < 2 || Number.isNaN(start) || Number.isNaN(end)) return null;
  const share = clamp((t - start) / Math.max(1, end - start), 0, 1);
  return { ...alongPoly(path, share), moving: share < 1 };
}

export function poseOf(ship: NpcShip, t: number): ShipPose {
  const { id, cargo, name, state, x, y, yaw, leg, berthId } = ship;
  const stay = [parseTime(ship.arriveAt), parseTime(ship.departAt)] as const;
  const pose: ShipPose = {
    id,
    kind: cargo ? 'cargo' : 'npc_boat',
    x,
    y,
    yaw,
    moving: false,
    net: 0,
    docked: state === 'docked',
    label: name,
    berthId,
    stay,
  };
  if (pose.docked) return pose;
  if (state !== 'fishing' && state !== 'net') return { ...pose, ...onLeg(leg, t) };
  const share = ((t - (leg.start || 0)) % NET_MS) / NET_MS;
  const swing = (textHash(String(id)) % 628) / 100 + 0.3 * Math.sin(t / 9000 + x);
  return { ...pose, net: share === 0 ? 0.001 : share, yaw: swing };
}

function berthOf({ berths }: SeaPort, id: string | undefined): SeaBerth | undefined {
  return berths.find((berth) => id && berth.id === id) ?? berths.find(({ kind }) => kind === 'cargo');
}

/** Where the cargo ship lies: its gangway reaches the pier, and its stern keeps clear of the pets' boats. */
export function mooringOf(port: SeaPort, berth: SeaBerth): Point {
  const north = (place: Point) => place.y < port.y;
  const pets = port.berths.filter((one) => one.kind === 'player' && north(one) === north(berth));
  const clear = Math.min(1e9, ...pets.map(({ x }) => x)) - 0.9 - SHIPS.cargo.length;
  return { x: Math.min(berth.x + berth.w / 2 + 1.5, clear), y: berth.y + berth.h / 2 + (north(berth) ? 0.6 : -0.6) };
}

export function createMerchants(ctx: SeaContext): Merchants {
  const { summary, data } = ctx;
  const fleet = createNpcFleet(summary, ctx.router);
  let cargo: ShipPose | undefined;

  /** Outside the floats of a ground; round it and farther out, if need be, to where nobody lies yet. */
  function besideGround(at: ShipPose, others: readonly Mooring[]): Point {
    const awayFrom = ({ x, y }: Point) => Math.hypot(at.x - x - 0.5, at.y - y - 0.5);
    const { spots } = summary;
    const spot = spots.find((one) => awayFrom(one) < FLOATS) ?? spots.find((one) => awayFrom(one) < AT_GROUND);
    if (!spot) return at;
    const [x, y, away] = [spot.x + 0.5, spot.y + 0.5, awayFrom(spot)];
    const angle = away < 0.05 ? 6.28 * hash1(spot.x, spot.y) : Math.atan2(at.y - y, at.x - x);
    const nearest = away < FLOATS ? OFF_GROUND : away;
    const around = (far: number, turn: number) => ({
      x: x + far * Math.cos(angle + turn),
      y: y + far * Math.sin(angle + turn),
    });
    const isBehindLand = (place: Point) => {
      const [u, v] = [at.x - place.x, at.y - place.y];
      const way = Array.from({ length: Math.ceil(Math.hypot(u, v)) }, (_, i) => i);
      return !isAfloat(ctx, place, Math.atan2(u, v), way);
    };
    // It gets there without a course, and slides over a beach only where there is no other room.
    let behind: Point | undefined;
    for (let far = nearest; far < nearest + 12; far++)
      for (let i = 0; i < 63; i++) {
        const place = around(far, (i % 2 ? 0.1 : -0.1) * Math.ceil(i / 2));
        const isClear = (other: Mooring) =>
          Math.hypot(other.x - place.x, other.y - place.y) > SHIPS.npc_boat.length + SHIPS[other.ship].length + GAP;
        // The first is where it was sent: a course may touch a beach.
        const isSent = far === nearest && i === 0;
        if (!others.every(isClear) || !(isSent || isAfloat(ctx, place, at.yaw, KEEL))) continue;
        if (isSent || !isBehindLand(place)) return place;
        behind ??= place;
      }
    return behind ?? around(nearest, 0);
  }

  /** Who fishes stays where it is, whoever else comes. */
  function fishing(pose: ShipPose): Point {
    const { grid, moorings } = ctx;
    const key = boatKey('npc_boat', pose.id);
    const before = moorings.get(key);
    const sent = besideGround(pose, []);
    const isNear = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y) < 1;
    const stays = (at: Mooring) => at.tiles === grid.version || isNear(at, sent) || isAfloat(ctx, at, at.line, KEEL);
    if (before && !pose.moving && isNear(before.stop, pose) && stays(before)) return before;
    moorings.delete(key);
    if (pose.moving) return sent;
    const { x, y } = besideGround(pose, [...moorings.values()]);
    moorings.set(key, { ship: 'npc_boat', stop: pose, line: pose.yaw, tiles: grid.version, x, y });
    return { x, y };
  }

  /** Near its berth it never turns round: it leaves astern if it came bow first. */
  function mooring(pose: ShipPose): Point & { yaw: number; moving: boolean } {
    const { docked, moving } = pose;
    const berth = berthOf(summary.port, pose.berthId);
    const away = berth ? Math.hypot(pose.x - berth.x, pose.y - berth.y) : ASTERN;
    if (!berth || (away >= ASTERN && !docked)) return pose;
    const near = docked ? 1 : Math.max(0, 1 - away / MOORING);
    const spot = mooringOf(summary.port, berth);
    const heading = ctx.boats.get(boatKey('cargo_ship', pose.id))?.yaw ?? pose.yaw;
    // Beside the pier it keeps along it, wherever the last turn of its course points.
    const line = near > 0 ? Math.PI / 2 : pose.yaw;
    // Docked it lies right there, whichever point of its berth it was sent to: half a tile more is in the pier.
    const from = docked && away < Math.hypot(berth.w, berth.h) ? pose : berth;
    return {
      x: pose.x + near * (spot.x - from.x),
      y: pose.y + near * (spot.y - from.y),
      yaw: Math.cos(heading - line) < 0 ? line - Math.PI : line,
      // Astern its wake would run ahead of it.
      moving: moving && Math.cos(heading - pose.yaw) > 0,
    };
  }

  function wish(pose: ShipPose): BoatWish {
    const { id, kind, net, docked, label = '' } = pose;
    const laden = kind === 'cargo';
    const { x, y, yaw, moving } = laden ? mooring(pose) : { ...pose, ...fishing(pose) };
    return {
      owner: laden ? 'cargo_ship' : 'npc_boat',
      id,
      ship: kind,
      color: FIGURE,
      name: label,
      mine: false,
      x,
      z: y,
      ...(!laden && { aside: { x: x - pose.x, y: y - pose.y } }),
      yaw,
      moving,
      pet: !laden,
      ...(net > 0 && { net }),
      shown: docked || ctx.layers.fog.lit(pose.x, pose.y),
    };
  }

  return {
    boats() {
      const poses = data.ships?.map((ship) => poseOf(ship, ctx.shipNow)) ?? fleet.at(ctx.now);
      cargo = poses.find(({ kind }) => kind === 'cargo');
      return poses.map(wish);
    },
    cargo: () => cargo,
    setSchedule: fleet.setSchedule,
  };
}
