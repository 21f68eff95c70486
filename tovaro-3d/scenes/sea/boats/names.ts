/** The names of boats: the own ones first, then the nearest; one that would cover another stays away. */

import { Vector3 } from 'three';
import { pill, placeRects } from '../../../core/label.ts';
import { set } from '../../../core/set.ts';
import type { LabelKind } from '../../../layers/live/labels.ts';
import { fitLine } from '../../../services/text/text.ts';
import type { SeaContext } from '../context.ts';
import { SHIPS } from '../kinds.ts';
import type { Afloat } from './afloat.ts';

interface NameWords {
  name: string;
  tail: string;
  mine: boolean;
}

const NAME: LabelKind<NameWords> = {
  name: 'boat',
  width: 512,
  height: 128,
  size: 0.85,
  order: 19,
  steady: 26,
  near: 12,
  letters: 60,
  // Over the signs of places, and over other names that come too near.
  stacks: true,
  paint(g, { name, tail, mine }, width) {
    const line = fitLine(g, name, 60, 430, tail);
    const wide = g.measureText(line).width + 56;
    pill(g, mine ? 'rgba(150,70,10,.92)' : 'rgba(24,22,18,.72)', [(width - wide) / 2, 14, wide, 96]);
    if (mine) set(g, { strokeStyle: '#ffd860', lineWidth: 6 }).stroke();
    g.fillStyle = mine ? '#ffe27a' : '#ffffff';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillText(line, width / 2, 65);
  },
};

/** The own one lies over the signs, too: on the whole chart it tells where one is. */
const OWN_NAME: LabelKind<NameWords> = { ...NAME, name: 'own boat', order: 21 };

/** What a name takes on the screen, in pixels. */
const [WIDE, HIGH] = [70, 18];
/** From farther away the boats at the pier lose their names. */
const PIER_FROM = 70;

export function showNames({ stage, labels, view }: SeaContext, boats: Iterable<Afloat>): void {
  const { camera, el } = stage;
  const [w, h] = [el.clientWidth || 1, el.clientHeight || 1];
  const place = new Vector3();
  const tags = [...boats]
    .filter(({ wish, shown, mine, owner }) => {
      return wish.name !== '' && shown && (mine || owner !== 'docked_boat' || view.dist <= PIER_FROM);
    })
    .map((boat) => {
      const { at, pet, wish, ship } = boat;
      const ashore = typeof wish.pet === 'object' ? pet : null;
      const over = ashore ? ashore.clone().setY(ashore.y + 1.1) : at.clone().setY(SHIPS[ship].mast + 0.35);
      const distance = camera.position.distanceTo(over);
      place.copy(over).project(camera);
      const [x, y] = [((place.x + 1) * w - WIDE) / 2, ((1 - place.y) * h - HIGH) / 2];
      return { boat, over, distance, behind: place.z > 1, x, y, width: WIDE, height: HIGH };
    })
    .filter(({ behind }) => !behind)
    .sort((a, b) => Number(b.boat.mine) - Number(a.boat.mine) || a.distance - b.distance);
  for (const [i, free] of placeRects(tags).entries()) {
    const { boat, over } = tags[i]!;
    const { wish, mine } = boat;
    if (!free && !mine) continue;
    const words = { name: wish.name, tail: wish.tail ?? '', mine };
    labels.show(mine ? OWN_NAME : NAME, words, over.x, over.y, over.z, { of: boat });
  }
}
