/** The city's shipyard and the own fleet as the host tells them, read once. */

import { NAVY_KINDS, type NavyKind } from '../../../art/war/ships/navy.ts';
import { clamp } from '../../../core/motion.ts';
import {
  type Also,
  finite,
  isRecord,
  list,
  numeric,
  record,
  sentId,
  text,
  type Unread,
} from '../../../core/outside.ts';
import type {
  BerthRecord,
  FleetRecord,
  NavyRecord,
  NavyShipRecord,
  ShipyardRecord,
  SlipwayRecord,
} from '../../../records.ts';

interface Works {
  kind: NavyKind;
  /** How much of it stands, from 0 to 1. */
  progress: number;
  complete: boolean;
}

export interface Slipway {
  id: string | number;
  x: number;
  y: number;
  /** Where the bow points, in degrees from +x towards +y; none looks for the sea. */
  heading: number | undefined;
  ship: Works | null;
}

interface Place {
  x: number;
  y: number;
  heading: number | undefined;
}

export interface Yard {
  id: string | number;
  slipways: Slipway[];
  berths: ReadonlyMap<string, Place>;
}

export interface MooredShip {
  id: string | number;
  kind: NavyKind;
  x: number;
  y: number;
  heading: number;
}

type OutsideShip = NonNullable<SlipwayRecord['ship']>;
type OutsideNavyShip = NavyShipRecord & Also<'item'>;

const MOST_SLIPWAYS = 12;
const MOST_SHIPS = 40;

const DONE = /(^|[^a-z])(done|ready|built|finish|complete)/i;
const UNDERWAY = /build|craft|progress|work|incomplete|unfinish/i;

const isNavy = (kind: string): kind is NavyKind => NAVY_KINDS.includes(kind as NavyKind);

/** A share, or per cent when it is above 1; a server that counts so means one per cent by 1. */
function shareOf(value: unknown, inPercent: boolean): number | undefined {
  const progress = finite(value);
  return progress === undefined ? undefined : clamp(inPercent || progress > 1 ? progress / 100 : progress, 0, 1);
}

/** Whether any ship of a yard has come farther than a share can say. */
export const isInPercent = (yard: unknown): boolean =>
  list(record<ShipyardRecord>(yard).slipways).some(
    (slipway) => finite(record<OutsideShip>(record<SlipwayRecord>(slipway).ship ?? slipway).progress, 0) > 1,
  );

export function readWorks(ship: Unread<OutsideShip>, inPercent = false): Works | null {
  const kind = text(ship.kind);
  if (!isNavy(kind)) return null;
  const state = text(ship.state);
  const told = shareOf(ship.progress, inPercent);
  if (DONE.test(state)) return { kind, progress: 1, complete: true };
  if (UNDERWAY.test(state)) return { kind, progress: Math.min(0.95, told ?? 0.5), complete: false };
  return { kind, progress: told ?? 1, complete: (told ?? 1) >= 1 };
}

const readPlace = ({ x, y, heading }: Unread<BerthRecord>): Place => ({
  x: finite(x, 0),
  y: finite(y, 0),
  heading: numeric(heading),
});

/** Null for a city without a shipyard. */
export function readYard(data: unknown, inPercent = isInPercent(data)): Yard | null {
  if (!isRecord<ShipyardRecord>(data)) return null;
  const berths = list(data.berths).filter(isRecord<BerthRecord>);
  return {
    id: sentId(data.id) ?? 'shipyard',
    slipways: list(data.slipways)
      .slice(0, MOST_SLIPWAYS)
      .map((value, i) => {
        const slipway = record<SlipwayRecord & OutsideShip>(value);
        // One that names a kind is its own ship.
        const ship = isRecord<OutsideShip>(slipway.ship) ? slipway.ship : slipway;
        return { id: sentId(slipway.id) ?? `slip${i + 1}`, ...readPlace(slipway), ship: readWorks(ship, inPercent) };
      }),
    berths: new Map(berths.map((berth) => [text(berth.id), readPlace(berth)])),
  };
}

/** Who goes by another name is a warship, or with "galleon" in it the largest of all. */
function kindOf(ship: Unread<OutsideNavyShip>): NavyKind {
  const kind = text(ship.kind) || text(ship.item);
  if (isNavy(kind)) return kind;
  return kind.includes('galleon') ? 'flagship' : 'warship';
}

/** The ships of a fleet that lies in port, each at its berth. */
export function readMoored(navy: unknown, yard: Yard | null): MooredShip[] {
  const { fleet, ships } = record<NavyRecord>(navy);
  const { state, inPort } = record<FleetRecord & Also<'inPort'>>(fleet);
  if (!yard || (state !== 'port' && inPort !== true)) return [];
  return list(ships)
    .filter(isRecord<OutsideNavyShip>)
    .filter(({ sunk }) => sunk !== true)
    .slice(0, MOST_SHIPS)
    .flatMap((ship) => {
      const { berth } = ship;
      const place = isRecord<BerthRecord>(berth) ? readPlace(berth) : yard.berths.get(text(berth));
      if (!place) return [];
      const { x, y, heading = 90 } = place;
      return [{ id: sentId(ship.id) ?? text(ship.item), kind: kindOf(ship), x, y, heading }];
    });
}
