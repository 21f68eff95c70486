/** The door to the ships of a battle. Points are the field's own, times those of the battle's clock. */

import type { Group, Vector3 } from 'three';
import type { Point } from '../../../core/motion.ts';
import type { SeaWind, Side, WarEvent, WarShip, WarUnit } from '../records.ts';

/** A gun port that shoots. */
export interface Muzzle {
  p: Vector3;
  /** From here to the target. */
  yaw: number;
  heavy: boolean;
}

/** What the battle does when an event at sea asks it to: one of these. */
export interface NavalAction {
  broadside?: { ship: string; target: string; guns: number; hits: number };
  shake?: number;
  overboard?: { unit: string; lost: number };
  board?: { units: readonly string[] };
  volley?: { from: readonly string[]; to: readonly string[] };
}

export interface LandingPlan {
  /** The shore line. */
  beachX: number;
  /** Half the width of the field. */
  halfZ: number;
  bomb: { ships: readonly string[]; guns?: number; targets: readonly Vector3[]; seconds?: number } | null;
  land: {
    boats: number;
    crews: readonly (readonly { id: string; color: string | null }[])[];
    seconds?: number;
  } | null;
}

export interface Landing {
  /** Seconds until each squad is ashore, and until the opening ends. */
  landAt: ReadonlyMap<string, number>;
  total: number;
}

/** What others may know of a ship. */
interface ShipSeen {
  readonly d: WarShip;
  readonly mine: boolean;
}

export interface NavalLayer {
  readonly group: Group;
  readonly count: number;
  /** Adds ships, or merges what is new of them. The `doomed` sink only when an event says so. */
  set(ships: readonly WarShip[], doomed?: ReadonlySet<string>): void;
  /** The tier has changed: everything is drawn anew, and goes on as it was. */
  renew(): void;
  bindUnits(squads: readonly WarUnit[]): void;
  setWind(wind: SeaWind | undefined): void;
  clear(): void;
  /** The ship that carries a squad. */
  shipOf(unitId: string): ShipSeen | null;
  /** Where a squad stands on its deck, or is on its way to another one; null on land. */
  stand(unitId: string, out: Vector3): Vector3 | null;
  /** Where a commander stands at the bow. */
  bow(unitId: string, out: Vector3, isCommander?: boolean): Vector3 | null;
  /** The middle of a ship's deck, as the swell lifts it. */
  deckOf(ship: string, out: Vector3): Vector3 | null;
  /** Moves the place of one of its soldiers to within the rails. */
  ontoDeck(unitId: string, place: Vector3): void;
  frame(t: number, dt: number): void;
  event(event: WarEvent, t: number): NavalAction | null;
  /** The layer's own point: copy it. */
  shipLocal(id: string): Vector3 | null;
  shipAt(point: Vector3): { id: string; mine: boolean } | null;
  /** The ship whose plate covers a point of the picture, in parts of its height from the middle. */
  shipNamedAt(point: Point): { id: string; mine: boolean } | null;
  /** The middle of all ships afloat, and how far they reach along both axes of the field. */
  bounds(): { c: Vector3; x: number; z: number } | null;
  /** Whether it floats. */
  alive(id: string): boolean;
  isMine(id: string): boolean;
  isFlag(id: string): boolean;
  /** Shows the plates of both ships; the selected one, if it is the viewer's own, is marked with its guns' reach. */
  select(selected: string | null, tapped: string | null): void;
  landing(plan: LandingPlan): Landing | null;
  cancelLanding(): void;
  aftermath(winner: Side | null): void;
  /** `number` tells which gun it is when a ship's guns are asked one by one. */
  guns(id: string, target: Vector3, count: number, t: number, number?: number): Muzzle[];
  /** Where a ball comes down, on the ship or beside it. */
  aimPoint(id: string, hit: boolean, part?: string): Vector3 | null;
  impact(id: string, point: Vector3, hit: boolean, t: number): void;
  dispose(): void;
}
