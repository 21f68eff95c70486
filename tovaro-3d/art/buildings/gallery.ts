/**
 * Houses on the turntable: `?model=house&level=1,2,3,4`, with `shop=Noodles`, `yard=1`, `teleport=1` and `seed`;
 * `?model=scaffold&level=2`; `?model=celebration&after=0.5,1,2`.
 */

import { Group, type Sprite, Vector3 } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { Label } from '../../core/label.ts';
import { box } from '../../core/shapes.ts';
import type { Plot } from '../../model/types.ts';
import { exhibit } from '../kit/exhibit.ts';
import { annexesOf } from './camps/annexes.ts';
import { createCampKit } from './camps/kit.ts';
import { createHouseKit } from './houses/kit.ts';
import { placeHouse } from './houses/placement.ts';

const houses = createHouseKit();

/** Stands in for the town's own plates. */
function plate(words: string): Sprite {
  const label = new Label<string>({
    width: 256,
    height: 64,
    depthTest: true,
    paint(g, text, width) {
      g.fillStyle = '#5a1e0f';
      g.fillRect(4, 6, width - 8, 52);
      g.fillStyle = '#ffe9b0';
      g.font = 'bold 30px system-ui, sans-serif';
      g.textAlign = 'center';
      g.fillText(text, width / 2, 43, width - 20);
    },
  });
  label.set(words, words);
  return label.sprite;
}

function house({ num, word }: ExhibitParams): Exhibit {
  const extras = { shop: word('shop', ''), yard: num('yard', 0) > 0, teleport: num('teleport', 0) > 0 };
  return exhibit((site) => houses.house(site, num('level', 1), extras, plate, num('seed', 0.5)));
}

function celebration({ num }: ExhibitParams): Group {
  const object = new Group();
  const step = houses.celebrate(object, new Vector3(), num('low', 0) > 0);
  for (let t = 0; t < num('after', 1); t += 0.02) step(0.02);
  return object;
}

/** A house with an annex in a corner of its plot: 0 in the north-west, then clockwise. */
const annexed = ({ quality, num, word }: ExhibitParams): Exhibit =>
  exhibit((site) => {
    const [size, corner, level, at] = [num('plot', 4), num('size', 2), num('level', 2), num('corner', 0)];
    const [x, y] = [at === 1 || at === 2 ? size - corner : 0, at > 1 ? size - corner : 0];
    const annex = { id: word('id', 'barracks'), level: 3, x: x - size / 2, y: y - size / 2, w: corner, h: corner };
    const place = { id: 'a', x: -size / 2, y: -size / 2, w: size, h: size, facing: word('facing', 'south') };
    const plot = { ...place, building: { level, annexes: [annex] } } as unknown as Plot;
    const annexes = annexesOf(plot);
    const house = placeHouse(plot, level, false, annexes);
    site.pieces.frame([0, 0, 0]).place(box(), 0xb0a080, [0, -0.02, 0], [size, 0.04, size]);
    const pieces = site.pieces.frame([house.x, 0, house.z], house.yaw, house.scale);
    houses.house({ ...site, pieces }, level, { shop: null, yard: false, teleport: false }, plate, 0.5);
    for (const { id, cx, cz, yaw, scale, building } of annexes)
      createCampKit(quality).annex(
        { ...site, pieces: site.pieces.frame([cx, 0, cz], yaw, scale) },
        { id, level: 3, team: null, building },
      );
  });

export const models: GalleryModels = {
  house,
  scaffold: ({ num }) => exhibit((site) => houses.construction(site, num('level', 1))),
  celebration,
  annexed,
};
