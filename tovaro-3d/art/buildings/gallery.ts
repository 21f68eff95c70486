/**
 * Houses on the turntable: `?model=house&level=1,2,3,4`, with `shop=Noodles`, `yard=1`, `teleport=1` and `seed`;
 * `?model=scaffold&level=2`; `?model=celebration&after=0.5,1,2`.
 */

import { Group, type Sprite, Vector3 } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { Label } from '../../core/label.ts';
import { box } from '../../core/shapes.ts';
import { exhibit } from '../kit/exhibit.ts';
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

export const models: GalleryModels = {
  house,
  scaffold: ({ num }) => exhibit((site) => houses.construction(site, num('level', 1))),
  celebration,
  annexed: ({ quality, num, word }) =>
    exhibit((site) => {
      const [P, S, level] = [num('plot', 4), num('corner', 2), num('level', 2)];
      const plot = { id: 'a', x: -P / 2, y: -P / 2, w: P, h: P, facing: 'south', building: {} } as never;
      const c = (S - P) / 2;
      const { x, z, yaw, scale } = placeHouse(plot, level, false, [{ cx: c, cz: c, w: S }]);
      site.pieces.frame([0, 0, 0]).place(box(), 0xb0a080, [0, -0.02, 0], [P, 0.04, P]);
      houses.house(
        { ...site, pieces: site.pieces.frame([x, 0, z], yaw, scale) },
        level,
        { shop: null, yard: false, teleport: false } as never,
        plate,
        0.5,
      );
      const id = word('id', 'barracks');
      const pieces = site.pieces.frame([c, 0, c], 0, (S / (id === 'elephant_shed' ? 5 : 4)) * 1.1);
      createCampKit(quality).annex({ ...site, pieces }, { id, level: 3, team: null, building: false });
    }),
};
