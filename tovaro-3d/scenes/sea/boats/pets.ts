/** The own pet and others at sea: on their way, at their nets, or ashore on an island. */

import { text } from '../../../core/outside.ts';
import { PET_COLORS, petColor } from '../../../model/pets.ts';
import type { PetPlace, PetTask } from '../../../model/types.ts';
import { localName } from '../../../services/text/text.ts';
import type { SeaContext } from '../context.ts';
import { type BoatWish, boatKey } from './boat.ts';
import { asideOf, offShore } from './landings.ts';
import { atSea, voyageOf } from './voyage.ts';

interface Sailor {
  id: string;
  name: unknown;
  color: unknown;
  look: unknown;
  pos: PetPlace;
  task: PetTask | null | undefined;
  mine: boolean;
}

/** Tiles stand with their middle half a tile off. */
const MIDDLE = 0.5;
/** A boat of which nothing else is known points west, out to sea. */
const FIRST_YAW = -Math.PI / 2;

function wish({ id, name, color, look, pos, task, mine }: Sailor, ctx: SeaContext): BoatWish {
  const { ship, boat, yaw: course, moving, goal, ashore, net } = voyageOf(pos, task, ctx.now);
  const stop = offShore(ctx, ship, boat, moving);
  const owner = mine ? 'me' : 'pet';
  const key = boatKey(owner, id);
  const heading = ctx.boats.get(key)?.yaw ?? course ?? stop.line ?? FIRST_YAW;
  const { line = heading, ...aside } = asideOf(ctx, key, ship, boat, goal ?? { ...boat, yaw: heading });
  // It lies bow or stern first, as it came.
  const yaw = moving ? course! : Math.cos(heading - line) < 0 ? line + Math.PI : line;
  const [x, z] = [stop.x + aside.x + MIDDLE, stop.y + aside.y + MIDDLE];
  return {
    owner,
    id,
    ship,
    name: localName(name),
    mine,
    x,
    z,
    aside,
    moving,
    color: petColor({ look, color }, PET_COLORS.pink.soft),
    look: { look, color },
    yaw,
    ...(net !== undefined && { net }),
    pet: ashore ? { x: ashore.x + MIDDLE, y: ashore.y + MIDDLE } : true,
    shown: mine || ctx.layers.fog.lit(x, z),
  };
}

/** Their boats for this frame. Sets `ctx.me`. */
export function petBoats(ctx: SeaContext): BoatWish[] {
  const { data, opts } = ctx;
  const own = data.me?.pet;
  const boats: BoatWish[] = [];
  if (!own) ctx.me = null;
  else if (own.pos && atSea(own.pos)) {
    const { pos, task, look, color } = own;
    const boat = wish({ id: '', name: own.petName ?? own.name, color, look, pos, task, mine: true }, ctx);
    const ashore = typeof boat.pet === 'object';
    ctx.me = ashore ? { ...(boat.pet as { x: number; y: number }), ashore } : { x: boat.x, y: boat.z, ashore };
    boats.push(boat);
  }
  for (const pet of data.others) {
    const id = text(pet.key) || text(pet.petName);
    if (pet.mine || (opts.myKey && id === opts.myKey) || !atSea(pet.pos)) continue;
    const { color, look, pos, task } = pet;
    boats.push(wish({ id, name: pet.petName ?? pet.name, color, look, pos, task, mine: false }, ctx));
  }
  return boats;
}
