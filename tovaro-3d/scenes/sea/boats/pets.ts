/** The own pet and others at sea: on their way, at their nets, or ashore on an island. */

import type { Point } from '../../../core/motion.ts';
import { text } from '../../../core/outside.ts';
import { PET_COLORS, petColor } from '../../../model/pets.ts';
import type { PetPlace, PetTask } from '../../../model/types.ts';
import { localName } from '../../../services/text/text.ts';
import type { SeaContext } from '../context.ts';
import { FIRST_YAW } from './afloat.ts';
import { type BoatWish, boatKey } from './boat.ts';
import { besideOthers, type Lying, offShore } from './landings.ts';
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

/** `lying` are the boats that lie still; this one joins them. */
function wish({ id, name, color, look, pos, task, mine }: Sailor, ctx: SeaContext, lying: Lying[]): BoatWish {
  const { ship, boat, yaw: course, moving, ashore, net } = voyageOf(pos, task, ctx.now);
  const { line, ...stop } = offShore(ctx, ship, boat);
  const owner = mine ? 'me' : 'pet';
  let place: Point = stop;
  let yaw = course;
  if (!moving) {
    const heading = course ?? ctx.boats.get(boatKey(owner, id))?.yaw ?? line ?? FIRST_YAW;
    if (line !== undefined) yaw = Math.cos(heading - line) < 0 ? line + Math.PI : line;
    place = besideOthers(ctx, { ship, x: stop.x, y: stop.y }, line ?? heading, lying);
    lying.push({ ship, x: place.x, y: place.y });
  }
  const [x, z] = [place.x + MIDDLE, place.y + MIDDLE];
  return {
    owner,
    id,
    ship,
    name: localName(name),
    mine,
    x,
    z,
    moving,
    color: petColor({ look, color }, PET_COLORS.pink.soft),
    look: { look, color },
    ...(yaw !== undefined && { yaw }),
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
  const lying: Lying[] = [];
  if (!own) ctx.me = null;
  else if (own.pos && atSea(own.pos)) {
    const { pos, task, look, color } = own;
    const boat = wish({ id: '', name: own.petName ?? own.name, color, look, pos, task, mine: true }, ctx, lying);
    const ashore = typeof boat.pet === 'object';
    ctx.me = ashore ? { ...(boat.pet as { x: number; y: number }), ashore } : { x: boat.x, y: boat.z, ashore };
    boats.push(boat);
  }
  for (const pet of data.others) {
    const id = text(pet.key) || text(pet.petName);
    if (pet.mine || (opts.myKey && id === opts.myKey) || !atSea(pet.pos)) continue;
    const { color, look, pos, task } = pet;
    boats.push(wish({ id, name: pet.petName ?? pet.name, color, look, pos, task, mine: false }, ctx, lying));
  }
  return boats;
}
