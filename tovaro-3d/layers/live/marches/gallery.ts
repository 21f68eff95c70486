/**
 * Marches without a town: `?model=march&kind=cavalry_horse&home=1&result=lose`, with `more=ram.archer` for the other
 * armies of the column; `?model=rebels&strength=8&state=fighting`; `?model=field-army&kind=catapult`. `t=1.5` stops the time.
 */

import { stageOf } from '../../../art/pets/exhibit-stage.ts';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { wrap } from '../../../core/motion.ts';
import type { Outside } from '../../../core/outside.ts';
import { createLabels } from '../labels.ts';
import { createModels } from '../models.ts';
import { createMarches } from './marches.ts';

const START = 1_000_000;
/** Seconds of a march that are shown again and again. */
const PLAY = 6;

function show(params: ExhibitParams, feed: Outside, distance: number): Exhibit {
  const stage = stageOf(params, 0.6, distance);
  const labels = createLabels();
  const people = createModels(params.quality);
  const marches = createMarches({ quality: params.quality, labels, models: people });
  stage.scene.add(people.group, marches.group, labels.mesh);
  marches.set(feed);
  const draw = (t: number) => {
    labels.begin();
    people.begin(START / 1000 + t);
    marches.update({ now: START + 1000 * t, at: { x: 0, z: 0 }, radius: 60 });
    people.commit();
    labels.end(stage.camera);
  };
  // All models are there before the first picture.
  do draw(0);
  while (people.work());
  return { object: marches.group, stage, update: (t) => draw(params.num('t', wrap(t, PLAY))) };
}

const LOOKS: Readonly<Record<string, object>> = {
  dragon: { form: 'dragon', color: 'red', gear: { weapon: 'rare' } },
  sprite: { form: 'sprite', color: 'blue', gear: { weapon: 'epic', shield: 'fine' } },
  rider: { form: 'sprite', color: 'gold', ride: 'elephant' },
};

function march(params: ExhibitParams): Exhibit {
  const { num, word } = params;
  const legion = { color: word('team', 'c0392b'), emblem: word('emblem', 'elephant') };
  const kinds = [word('kind', 'infantry'), ...word('more', '').split('.').filter(Boolean)];
  const marches = kinds.map((kind, i) => ({
    id: `march ${i}`,
    kind,
    level: num('level', 2),
    men: num('men', 80),
    menMax: 100,
    mine: true,

    owner: { key: 'pet', petName: 'มะม่วง', legion },
    general: { look: LOOKS[word('look', 'dragon')], color: 'blue' },

    dir: num('home', 0) ? 'back' : 'out',
    result: word('result', ''),
    wounded: num('wounded', 0),
    loot: num('loot', 0),
    path: [
      [-16, -0.5],
      [16, -0.5],
    ],
    departAt: START - 14_000,
    arriveAt: START + 18_000,
  }));
  return show(params, { marches }, num('far', 24));
}

const rebels = (params: ExhibitParams): Exhibit => {
  const { num, word } = params;
  const units = [
    { kind: 'infantry', men: 60 },
    { kind: word('kind', 'archer'), men: 40 },
  ];
  const camp = {
    id: `rebels ${Math.random()}`,
    x: -0.5,
    y: -0.5,
    level: num('strength', 5),
    state: word('state', ''),
    units,
  };
  return show(params, { wild: { camps: [camp] } }, num('far', 24));
};

const fieldArmy = (params: ExhibitParams): Exhibit => {
  const { num, word } = params;
  const legion = { color: word('team', '2a5a9a'), emblem: word('emblem', 'lotus') };
  const owner = { key: 'pet', petName: 'Momo', legion, look: LOOKS[word('look', 'sprite')] };
  const army = { armyId: 'army', kind: word('kind', 'infantry'), level: num('level', 2), men: 80, menMax: 100, owner };
  return show(params, { marches: [], field: [{ ...army, x: -0.5, y: -0.5 }] }, num('far', 24));
};

export const models: GalleryModels = { march, rebels, 'field-army': fieldArmy };
