/** Which builder fills which kind of room; every other kind is the player's home. */

import { lookup } from '../../../core/outside.ts';
import type { RoomSpec } from '../api.ts';
import type { RoomBuilder } from '../kit/kit.ts';
import { workshopOf } from '../rooms.ts';
import { carpentry } from './carpentry.ts';
import { clinic } from './clinic.ts';
import { hall } from './hall.ts';
import { pottery } from './kiln.ts';
import { kitchen } from './kitchen.ts';
import { postOffice } from './post-office.ts';
import { school } from './school.ts';
import { shop } from './shop.ts';
import { smelter } from './smelter.ts';
import { teahouse } from './teahouse.ts';
import { weaving } from './weaving.ts';

const ROOMS: Readonly<Record<string, RoomBuilder>> = {
  hall,
  shop,
  teahouse,
  school,
  clinic,
  post_office: postOffice,
};

/** By the id of the workshop; every other one is a kitchen. */
const WORKSHOPS: Readonly<Record<string, RoomBuilder>> = {
  smelter,
  carpentry,
  weaving,
  kiln: pottery,
};

export function builderFor(spec: RoomSpec): RoomBuilder | undefined {
  if (spec.kind === 'workshop') return lookup(WORKSHOPS, workshopOf(spec), kitchen);
  return lookup(ROOMS, spec.kind, undefined);
}
