/** Fishing boats and a cargo ship that keep a timetable, until the host tells of its own ships. */

import type { Point } from '../../../core/motion.ts';
import { hash1 } from '../../../core/random.ts';
import { alongPoly, polyLen } from '../chart/course.ts';
import type { SeaRouter } from '../chart/router.ts';
import type { SeaSummary, SentId } from '../summary.ts';

/** A trading ship at a moment, in the world. */
export interface ShipPose extends Point {
  id: SentId;
  kind: 'npc_boat' | 'cargo';
  yaw: number;
  moving: boolean;
  /** Share of a cast of the net; 0 is none. */
  net: number;
  docked: boolean;
  /** When it docks and leaves, in ms. */
  stay?: readonly [from: number, to: number];
  /** Of the host's ships only. */
  label?: string;
  berthId?: string;
}

export interface Schedule {
  everyMinutes?: number | undefined;
  stayMinutes?: number | undefined;
}

interface NpcFleet {
  /** The ships that are on the chart at a server time in ms. */
  at(t: number): ShipPose[];
  setSchedule(schedule: Schedule): void;
}

const MINUTE = 60_000;
const FISHERS = 4;
/** How long a boat sails to a ground and fishes there. */
const TRIP_MS = 16 * MINUTE;
const NET_MS = 14_000;
/** Tiles a second. */
const FISHER_SPEED = 2.2;
const CARGO_SPEED = 2.4;
/** How far from the middle of a ground boats fish. */
const AROUND = 5;

/** The courses are asked for anew each time: the router keeps them, and finds others when islands have arrived. */
export function createNpcFleet(summary: SeaSummary, router: SeaRouter, options: Schedule = {}): NpcFleet {
  const near = summary.spots.filter(({ zone }) => zone === 'sea_near');
  const grounds = near.length >= 2 ? near : summary.spots;
  const fishers = Math.min(FISHERS, grounds.length);
  const { port } = summary;
  const berth = port.berths.find(({ kind }) => kind === 'cargo') ?? { x: port.pier.x0 - 6, y: port.y };
  const entry = { x: Math.max(8, berth.x - 330), y: berth.y + 14 };
  const mooring = { x: berth.x + 0.5, y: berth.y + 0.5 };
  let every = 180 * MINUTE;
  let stay = 30 * MINUTE;

  function setSchedule({ everyMinutes, stayMinutes }: Schedule): void {
    if (everyMinutes && everyMinutes > 0) every = everyMinutes * MINUTE;
    if (stayMinutes !== undefined && stayMinutes >= 0) stay = stayMinutes * MINUTE;
  }
  setSchedule(options);

  /** Where a boat fishes at the end of a trip. It sets out from there on the next. */
  function catchAt(boat: number, trip: number): Point {
    const drawn = (n: number) => Math.floor(hash1(31 * boat + 5, n) * grounds.length) % grounds.length;
    const index = drawn(trip);
    const { x, y } = grounds[index === drawn(trip - 1) ? (index + 1 + boat) % grounds.length : index]!;
    const angle = 2 * Math.PI * hash1(boat, trip);
    return { x: x + AROUND * Math.cos(angle), y: y + AROUND * Math.sin(angle) };
  }

  function fisher(boat: number, t: number): ShipPose {
    const time = t + hash1(boat, 7) * TRIP_MS;
    const trip = Math.floor(time / TRIP_MS);
    const since = time - trip * TRIP_MS;
    const course = router.route(catchAt(boat, trip - 1), catchAt(boat, trip));
    const sailing = (polyLen(course) / FISHER_SPEED) * 1000;
    const common = { id: `npc${boat}`, kind: 'npc_boat', docked: false } as const;
    if (since < sailing) return { ...common, ...alongPoly(course, since / sailing), moving: true, net: 0 };
    const { x, y } = alongPoly(course, 1);
    const before = alongPoly(course, 0.98);
    const fishing = since - sailing;
    const yaw = Math.atan2(x - before.x, y - before.y) + 0.3 * Math.sin(fishing / 9000 + boat);
    return { ...common, x, y, yaw, moving: false, net: (fishing % NET_MS) / NET_MS };
  }

  function cargoShip(t: number): ShipPose | null {
    const course = router.route(entry, mooring);
    const way = Math.max(1, (polyLen(course) / CARGO_SPEED) * 1000);
    const slot = Math.floor((t + way) / every) * every;
    const since = t - slot;
    if (since > stay + way) return null;
    const common = { id: 'cargo', kind: 'cargo', net: 0, stay: [slot, slot + stay] } as const;
    if (since < 0) return { ...common, ...alongPoly(course, 1 + since / way), moving: true, docked: false };
    if (since <= stay) {
      const { x, y } = alongPoly(course, 1);
      return { ...common, x, y, yaw: alongPoly(course, 0.999).yaw, moving: false, docked: true };
    }
    const { x, y, yaw } = alongPoly(course, 1 - (since - stay) / way);
    return { ...common, x, y, yaw: yaw + Math.PI, moving: true, docked: false };
  }

  return {
    at(t) {
      const cargo = cargoShip(t);
      return [...Array.from({ length: fishers }, (_, boat) => fisher(boat, t)), ...(cargo ? [cargo] : [])];
    },
    setSchedule,
  };
}
