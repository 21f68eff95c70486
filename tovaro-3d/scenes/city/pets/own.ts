/**
 * Where the own pet is: in its street, at the head of its army, or somewhere else. What the player is told about it
 * hangs where it is seen, and nobody waits for one that is at sea.
 */

import { Object3D } from 'three';
import { setHeadroom } from '../../../layers/pets/headroom.ts';
import { freePicture } from '../../../layers/pets/reactions/keep-inside.ts';
import { isElsewhere } from '../../../model/pets.ts';
import type { CityContext } from '../context.ts';
import { groundHeight } from '../settings.ts';
import { tagScale } from './tags.ts';

export interface OwnPet {
  /** Itself, or its place at the head of its army; null while it is not seen. */
  at: Object3D | null;
  /** It is at sea, in another city, or fights: it is not about to show. */
  away: boolean;
}

/** The height of a general with its flag and its plate. */
const GENERAL = 2.6;

/** In each frame, after the pets have been placed. */
export function createOwnPet(ctx: CityContext): () => void {
  const { own, pets, layers } = ctx;
  const head = new Object3D();
  setHeadroom(head, GENERAL);

  /** Its place with its army: not with one that marches without it. */
  function withArmy(key: string | undefined): Object3D | null {
    const { marches } = layers;
    // Hosts may name the own pet as a leader without calling its army the player's.
    const at = marches.leaderPos('mine', true) ?? (key ? marches.leaderPos(key, true) : null);
    if (!at) return null;
    head.position.set(at.x, groundHeight(ctx.tileAt(Math.floor(at.x), Math.floor(at.z))), at.z);
    return head;
  }

  /** It speaks from the saddle, and nobody sees it nod. */
  function speak(): void {
    const { reactor } = layers;
    reactor.follow(ctx.scene, head.position, GENERAL, 1.2 * tagScale(head.position.distanceTo(ctx.camera.position)));
    reactor.apply();
    reactor.keepInside(ctx.camera, freePicture(ctx.size, ctx.panels.insets));
  }

  return () => {
    const pet = ctx.data.me?.pet;
    const drawn = pets.get('__me');
    const { marches } = layers;
    const marching = !drawn && pet && (marches.leadsMine() || Boolean(pet.key && marches.leads(pet.key)));
    const before = own.at;
    own.at = drawn?.group ?? (marching ? withArmy(pet.key) : null);
    own.away = !own.at && (marching === true || isElsewhere(pet?.pos?.scene, ctx.data.city.iso3));
    if (own.at === head) speak();
    // Nobody is left to whom its thoughts would belong.
    else if (before && !own.at) layers.reactor.react('none');
  };
}
