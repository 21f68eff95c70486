/** Places that somebody holds, nodes with their flags, and boards over jobs: `?model=holds`, `held-nodes`, `jobs`. */

import { stageOf } from '../../../art/pets/exhibit-stage.ts';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { Pieces } from '../../../core/pieces.ts';
import { solid } from '../../../core/shapes.ts';
import { bandOf } from '../hold-plate.ts';
import { createLabels, type Labels } from '../labels.ts';
import { readHolder } from './holder.ts';
import { createHolds } from './holds.ts';
import { createJobs } from './jobs.ts';
import { createNodeMarks, plantPole } from './nodes.ts';

type Stage = ReturnType<typeof stageOf>;

function show(
  params: ExhibitParams,
  far: number,
  make: (stage: Stage, labels: Labels) => (t: number) => void,
): Exhibit {
  const stage = stageOf(params, 1.5, far);
  const labels = createLabels();
  stage.scene.add(labels.mesh);
  const draw = make(stage, labels);
  return {
    object: stage.scene,
    stage,
    update(t) {
      labels.begin();
      draw(t + params.num('at', 0));
      labels.end(stage.camera);
    },
  };
}

const OWNERS = [
  { kind: 'rebel' },
  { kind: 'legion', name: 'ช้างเผือก', color: 'c0392b', emblem: 'elephant' },
  { kind: 'player', name: 'มะม่วง', color: '3db8ff' },
  { kind: 'pirate' },
  null,
];

const holds = (params: ExhibitParams) =>
  show(params, params.num('far', 40), ({ scene }, labels) => {
    const layer = createHolds(params.quality, labels);
    scene.add(layer.group);
    layer.set(
      OWNERS.map((owner, i) => {
        const level = 1 + 5 * i;
        const more = { battle: i === 3, mine: i === 2, full: i === 1 || i === 2 };
        const words = { level, band: bandOf(level), icon: '⛏', name: i === 4 ? '' : 'เหมืองหิน', ...more };
        const [x, z] = [6 * ((i % 3) - 1), i > 2 ? 5 : -5];
        return { id: `${i}`, x, z, top: 3.5, radius: 2.7, words: { ...words, holder: readHolder(owner)?.name ?? '' } };
      }),
    );
    let frame = 0;
    return (t) => {
      if (frame % 60 === 0) layer.produce('2', '+🪨3 +🪵2 +📦1');
      layer.update(1000 * t, 0, 0, 40, frame++);
    };
  });

const nodes = (params: ExhibitParams) =>
  show(params, params.num('far', 18), ({ scene }, labels) => {
    const layer = createNodeMarks(labels);
    const pieces = new Pieces();
    const held = OWNERS.slice(0, 4).map((owner, i) => {
      const { name, color, emblem } = readHolder(owner)!;
      const spot = { x: 3.2 * (i - 1.5), z: 0 };
      pieces.place(solid(12), 0x76695a, [spot.x, 0.35, 0], [1.3, 0.9, 1.1]);
      const pole = plantPole(pieces, spot, [1.3, 0.9, 1.1]);
      return { id: name, ...spot, top: 0.9, pole, name, flag: { color, emblem }, full: i === 1 };
    });
    scene.add(layer.group, pieces.build());
    return () => layer.update({ held, at: { x: 0, z: 0 } });
  });

const jobs = (params: ExhibitParams) =>
  show(params, params.num('far', 20), (_, labels) => {
    const layer = createJobs({ quality: params.quality, labels });
    const kinds = ['gather', 'craft', 'build', 'school', 'farm', 'other'];
    layer.set(
      [...kinds, ...kinds].map((kind, i) => ({
        id: i,
        kind,
        x: 2.4 * (i % 6) - 6.5,
        y: i < 6 ? 1 : -2,
        mine: i < 6,
        startedAt: 0,
        endsAt: 10_000 * (1 + (i % 6)),
      })),
    );
    let frame = 0;
    return (t) => layer.update({ now: 1000 * t, tick: frame++, at: { x: 0, z: 0 } });
  });

export const models: GalleryModels = { holds, 'held-nodes': nodes, jobs };
