/**
 * Where the own pet is: in its street, at the head of its army, or somewhere else. What the player is told about it
 * hangs where it is seen, and nobody waits for one that is at sea.
 */

import { Object3D } from 'three';
import type { General } from '../../../layers/live/api.ts';
import { headroomOf, setHeadroom } from '../../../layers/pets/headroom.ts';
import { freePicture } from '../../../layers/pets/reactions/keep-inside.ts';
import { isElsewhere } from '../../../model/pets.ts';
import type { CityContext } from '../context.ts';
import { groundHeight } from '../settings.ts';
import { tagScale } from './tags.ts';

export interface OwnPet {
  /** Itself, or its place at the head of its army; null while it is not seen. */
  at: Object3D | null;
  /** The same, also while nobody looks there; null when there is nothing to look for. */
  place: Object3D | null;
  /** It is at sea, in another city, or fights, or there is none: it is not about to show. */
  away: boolean;
}

/** How high the plate of a general on foot reaches. */
const GENERAL = 2.6;

/** In each frame, after the pets have been placed. */
export function createOwnPet(ctx: CityContext): () => void {
  const { own, pets, layers } = ctx;
  const head = new Object3D();
  /** It has just gone over to its army, which shows it from the next frame on. */
  let joins = false;

  function placeHead({ x, z, seat = 0 }: General): void {
    head.position.set(x, groundHeight(ctx.tileAt(Math.floor(x), Math.floor(z))), z);
    setHeadroom(head, GENERAL + seat);
  }

  /** It speaks from the saddle, and nobody sees it nod. */
  function speak(): void {
    const { reactor } = layers;
    const near = tagScale(head.position.distanceTo(ctx.camera.position));
    reactor.follow(ctx.scene, head.position, headroomOf(head), 1.2 * near);
    reactor.apply();
    reactor.keepInside(ctx.camera, freePicture(ctx.size, ctx.panels.insets));
  }

  /** What the army's own record says of it. Hosts may name the own pet as a leader without calling its army the player's. */
  function withArmy<T>(find: (key: string) => T | null): T | null {
    const key = ctx.data.me?.pet?.key;
    return find('mine') ?? (key ? find(key) : null);
  }

  return () => {
    const { data, cam } = ctx;
    const { marches } = layers;
    const pet = data.me?.pet;
    const drawn = pets.get('__me');
    const marching = !drawn && pet && (marches.leadsMine() || Boolean(pet.key && marches.leads(pet.key)));
    const general = marching ? withArmy(marches.general) : null;
    if (general) placeHead(general);
    const before = own.at;
    own.place = drawn?.group ?? (general && head);
    own.at = general?.seat === undefined ? (drawn?.group ?? null) : head;
    joins = !own.at && marching === true && !joins;
    if (joins) own.at = before;
    own.away =
      !own.place && data.me !== null && (!pet || marching === true || isElsewhere(pet.pos?.scene, data.city.iso3));
    // A town that opens while an army is on its way shows where, but goes along only with one that can be seen.
    const unseen = marching && !general && !ctx.drawn && cam.follow ? withArmy(marches.leaderPos) : null;
    if (unseen) cam.free.set(unseen.x, 0, unseen.z);
    if (own.at === head) speak();
    // Nobody is left to whom its thoughts would belong.
    else if (before && !own.at) layers.reactor.react('none');
  };
}
