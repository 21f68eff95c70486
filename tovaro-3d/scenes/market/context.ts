/** The market street's shared record: every concern of the scene is a function over it. */

import type { Vector3 } from 'three';
import { clamp } from '../../core/motion.ts';
import type { Actor } from '../stage/actor.ts';
import type { Stage } from '../stage/stage.ts';
import type { MarketStreetOptions } from './api.ts';
import type { Cards } from './cards.ts';
import type { BuiltLane } from './lane.ts';
import type { LaneLayout, PlacedStall } from './layout.ts';
import type { Lane, OutsideStall } from './records.ts';
import type { Signs } from './signs.ts';

export interface MarketContext {
  stage: Stage;
  opts: MarketStreetOptions;
  pet: Actor;
  signs: Signs;
  cards: Cards;
  /** What the host has told of the stalls of all lanes, by their ids. */
  stalls: Map<string, OutsideStall>;
  lane: Lane;
  layout: LaneLayout;
  /** Null before the first lane. */
  built: BuiltLane | null;
  /** The id of the stall that the pet looks at. */
  focus: string | null;
  /** Where the pet walks to, and which way it looks at its stall. */
  target: Vector3;
  heading: number;
  walking: boolean;
  /** Seconds since the goods around the pet were chosen. */
  goodsAge: number;
  /** Where the camera stands before the player's own turns. */
  eye: Vector3;
  /** The camera is to stand where it belongs at once. */
  arrived: boolean;
}

export const stallOf = ({ layout }: MarketContext, id: string | null): PlacedStall | undefined =>
  layout.placed.find(({ s }) => s.id === id);

/** From 0 for a page wider than high to 1 for a phone held upright: panels only move and shrink the picture. */
export function uprightness({ stage: { el } }: MarketContext): number {
  return clamp((1.1 - el.clientWidth / Math.max(1, el.clientHeight)) / 0.6, 0, 1);
}
