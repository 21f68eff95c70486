/** Which builder fills which kind of room; every other kind is the player's home. */

import { lookup } from '../../../core/outside.ts';
import type { RoomSpec } from '../api.ts';
import type { RoomBuilder } from '../kit/kit.ts';
import { workshopOf } from '../rooms.ts';
import { hall } from './hall.ts';

const ROOMS: Readonly<Record<string, RoomBuilder>> = {
  hall,
};

/** By the id of the workshop. */
const WORKSHOPS: Readonly<Record<string, RoomBuilder>> = {};

export function builderFor(spec: RoomSpec): RoomBuilder | undefined {
  if (spec.kind === 'workshop') return lookup(WORKSHOPS, workshopOf(spec), undefined);
  return lookup(ROOMS, spec.kind, undefined);
}
