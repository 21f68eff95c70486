/** A wild point with its people: `?model=wild-point&kind=cave&level=13&guards=garrison&state=counter&owner=rebel`. */

import { stageOf } from '../../../art/pets/exhibit-stage.ts';
import type { GalleryModels } from '../../../core/gallery.ts';
import { createLabels } from '../labels.ts';
import { createModels } from '../models.ts';
import { createPoints } from './points.ts';

export const models: GalleryModels = {
  'wild-point'(params) {
    const { num, word, quality } = params;
    const stage = stageOf(params, 1, num('far', 45));
    const labels = createLabels();
    const people = createModels(quality);
    const points = createPoints({ quality, labels, models: people });
    stage.scene.add(points.group, people.group, labels.mesh);
    const owner = { kind: word('owner', 'legion'), name: 'ช้างเผือก', color: 'c0392b', emblem: 'elephant' };
    const about = { kind: word('kind', 'mine'), level: num('level', 8), state: word('state', ''), owner };
    const comes = { counterAt: 3_725_000, garrison: { kind: word('guards', 'garrison') } };
    points.set([{ id: 'point', x: -0.5, y: -0.5, ...about, ...comes }]);
    const { x, z } = stage.camera.position;
    const draw = (t: number) => {
      labels.begin();
      people.begin(t);
      points.update({ now: 1000 * t, tick: 0, at: { x: 0, z: 0 }, eye: { x, z }, far: num('far', 45) });
      people.commit();
      labels.end(stage.camera);
    };
    // All models are there before the first picture.
    do draw(0);
    while (points.work() || people.work());
    return { object: points.group, stage, update: draw };
  },
};
