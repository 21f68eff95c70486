/** The ships that the host tells of, read once. */

import type { Point } from '../../../core/motion.ts';
import {
  type Also,
  isRecord,
  list,
  numeric,
  parsePath,
  parsePoint,
  parseTime,
  record,
  text,
  type Unread,
} from '../../../core/outside.ts';
import type {
  BoatRecord,
  CargoRecord,
  FleetRecord,
  NavyRecord,
  NavyShipRecord,
  PirateFleetRecord,
  SeaShipRecord,
  VoyageRecord,
} from '../../../records.ts';
import { localName } from '../../../services/text/text.ts';
import { idOf, type SentId } from '../summary.ts';

/** A stretch of a voyage; the times are NaN where the host gives none. */
export interface Leg {
  path: readonly Point[];
  start: number;
  end: number;
}

export interface NpcShip extends Point {
  id: SentId;
  cargo: boolean;
  name: string;
  /** "sailing", "arriving", "leaving", "fishing", "net" or "docked". */
  state: string;
  yaw: number;
  leg: Leg;
  berthId: string;
  /** For the dock work, which reads them itself. */
  arriveAt: unknown;
  departAt: unknown;
}

export interface CargoInfo {
  inPort: boolean;
  /** NaN when unknown. */
  nextArriveAt: number;
  everyMinutes: number | undefined;
  stayMinutes: number | undefined;
}

export interface PirateFleet extends Point {
  id: SentId;
  name: string;
  level: number;
  /** The kinds of its ships, as the host names them. */
  ships: string[];
  yaw: number;
  leg: Leg;
}

export interface Navy {
  state: string;
  at: Point | null;
  sail: Leg | null;
  formation: string;
  /** The kinds of the ships that are afloat. */
  ships: string[];
}

export interface DockedBoat {
  key: string;
  petName: string;
  ship: 'boat' | 'big_ship' | 'galleon';
  away: boolean;
  mine: boolean;
  berth: string;
}

/** A server heading in degrees (0 = east, 90 = south) as the yaw of a model. */
function yawOfHeading(degrees: number): number {
  const turn = (degrees * Math.PI) / 180;
  return Math.atan2(Math.cos(turn), Math.sin(turn));
}

const leg = (path: unknown, start: unknown, end: unknown): Leg => ({
  path: parsePath(path),
  start: parseTime(start),
  end: parseTime(end),
});

function headingOf({ heading, yaw }: Unread<SeaShipRecord & Also<'yaw'>>): number {
  const degrees = numeric(heading);
  return degrees === undefined ? (numeric(yaw) ?? 0) : yawOfHeading(degrees);
}

export function readShips(value: unknown): NpcShip[] {
  return list(value).flatMap((entry) => {
    const ship = record<SeaShipRecord & Also<'phase' | 'startedAt' | 'endsAt'>>(entry);
    const at = parsePoint(ship);
    if (!at) return [];
    return {
      ...at,
      id: idOf(ship.id),
      cargo: ship.kind === 'cargo',
      name: localName(ship.name),
      state: text(ship.state) || text(ship.phase),
      yaw: headingOf(ship),
      leg: leg(ship.path, ship.legStart ?? ship.startedAt, ship.legEnd ?? ship.endsAt),
      berthId: text(ship.berthId),
      arriveAt: ship.arriveAt,
      departAt: ship.departAt,
    };
  });
}

export function readCargo(value: unknown): CargoInfo | null {
  if (!isRecord<CargoRecord>(value)) return null;
  return {
    inPort: value.inPort === true,
    nextArriveAt: parseTime(value.nextArriveAt),
    everyMinutes: numeric(value.everyMinutes),
    stayMinutes: numeric(value.stayMinutes),
  };
}

export function readFleets(value: unknown): PirateFleet[] {
  return list(value).flatMap((entry) => {
    const fleet = record<PirateFleetRecord>(entry);
    const at = parsePoint(fleet);
    if (!at) return [];
    return {
      ...at,
      id: idOf(fleet.id),
      name: localName(fleet.name),
      level: numeric(fleet.level) ?? 0,
      ships: list(fleet.ships).map((ship) => text(record<{ kind: unknown }>(ship).kind)),
      yaw: headingOf(fleet),
      leg: leg(fleet.path, fleet.legStart, fleet.legEnd),
    };
  });
}

/** Null while no fleet is at sea. */
export function readNavy(value: unknown): Navy | null {
  const { fleet, ships } = record<NavyRecord>(value);
  const { state, at, sail, formation } = record<FleetRecord>(fleet);
  const word = text(state);
  if (word === '' || word === 'port' || word === 'battle') return null;
  const voyage = isRecord<VoyageRecord>(sail) ? leg(sail.path, sail.departAt, sail.arriveAt) : null;
  const afloat = list(ships)
    .filter(isRecord<NavyShipRecord & Also<'item'>>)
    .filter(({ sunk }) => !sunk);
  const kinds = afloat.map(({ kind, item }) => text(kind) || text(item));
  return { state: word, at: parsePoint(at), sail: voyage, formation: text(formation), ships: kinds };
}

type OutsideBoat = BoatRecord & Also<'item' | 'kind' | 'out'>;

export function readDocked(boats: unknown): DockedBoat[] {
  return list(boats)
    .filter(isRecord<OutsideBoat>)
    .map((boat) => ({
      key: text(boat.key),
      petName: localName(boat.petName),
      ship: dockedShip(boat),
      away: Boolean(boat.atSea) || Boolean(boat.out),
      mine: boat.mine === true,
      berth: text(boat.berth),
    }));
}

function dockedShip({ item, ship, kind }: Unread<OutsideBoat>): DockedBoat['ship'] {
  if (item === 'boat' || item === 'big_ship' || item === 'galleon') return item;
  if (ship === 'galleon') return 'galleon';
  return ship === 'big' || ship === 'big_ship' || kind === 'big_ship' ? 'big_ship' : 'boat';
}
