/**
 * The live layers: armies, caravans, jobs and whatever else the host tells of while the town stands. A new one is its
 * file in `layers/live/` and its row here; what it is told comes through `interface.ts`.
 */

import {
  type LiveFrame,
  type LiveKit,
  type LiveLayer,
  quietCamp,
  quietCaravans,
  quietHarbour,
  quietJobs,
  quietMarches,
  quietMines,
  quietNodes,
} from '../../layers/live/api.ts';
import { createCampLayer } from '../../layers/live/camp/camp.ts';
import { createCaravanLayer } from '../../layers/live/caravans/caravans.ts';
import { createHarbourLayer } from '../../layers/live/harbour/harbour.ts';
import { createMarches } from '../../layers/live/marches/marches.ts';
import { createJobs } from '../../layers/live/marks/jobs.ts';
import { createNodeMarks } from '../../layers/live/marks/nodes.ts';
import { createPoints } from '../../layers/live/points/points.ts';
import type { CityContext } from './context.ts';
import { guarded } from './guard.ts';

interface Row<L extends LiveLayer> {
  make(kit: LiveKit, ctx: CityContext): L;
  /** Answers for one that has been switched off. */
  quiet(): L;
  /** Rests while one looks from high above. */
  near?: true;
}

const row = <L extends LiveLayer>(one: Row<L>): Row<L> => one;

/** In the order in which they are updated. */
const LIVE = {
  marches: row({ make: createMarches, quiet: quietMarches }),
  caravans: row({ make: createCaravanLayer, quiet: quietCaravans }),
  jobs: row({ make: createJobs, quiet: quietJobs, near: true }),
  nodes: row({ make: ({ labels }) => createNodeMarks(labels), quiet: quietNodes, near: true }),
  mines: row({ make: createPoints, quiet: quietMines }),
  camp: row({ make: ({ quality, labels }) => createCampLayer(quality, labels), quiet: quietCamp }),
  harbour: row({ make: ({ quality }, { tileAt }) => createHarbourLayer(quality, tileAt), quiet: quietHarbour }),
};

type LiveName = keyof typeof LIVE;
export type LiveLayers = { [K in LiveName]: ReturnType<(typeof LIVE)[K]['make']> };
/** Those that may claim a tap. */
export type TappedLayer = { [K in LiveName]: LiveLayers[K] extends { pick: unknown } ? K : never }[LiveName];

const NAMES = Object.keys(LIVE) as LiveName[];

/** Makes all of them; one that keeps failing is switched off. */
export function createLive(kit: LiveKit, ctx: CityContext): LiveLayers {
  const make = (name: LiveName): LiveLayer => {
    const { make, quiet }: Row<LiveLayer> = LIVE[name];
    const layer = make(kit, ctx);
    if (layer.group) ctx.scene.add(layer.group);
    return guarded(ctx, name, layer, quiet());
  };
  return Object.fromEntries(NAMES.map((name) => [name, make(name)])) as unknown as LiveLayers;
}

export const liveOf = ({ layers }: CityContext): LiveLayer[] => NAMES.map((name) => layers[name]);

/** Call it while labels and models are filled. From high above people are shown farther around. */
export function updateLayers(ctx: CityContext): void {
  const { layers, now, tick, overview, target, camera, chunks } = ctx;
  const seen = overview ? [] : [...chunks.values()].filter(({ shown }) => shown);
  const frame: LiveFrame = {
    now,
    tick,
    at: target,
    radius: overview ? 90 : 60,
    eye: camera.position,
    far: camera.position.distanceTo(target),
    held: seen.flatMap(({ held }) => held),
  };
  for (const name of NAMES) {
    const layer: LiveLayer = layers[name];
    const { near }: Pick<Row<LiveLayer>, 'near'> = LIVE[name];
    if (near && layer.group) layer.group.visible = !overview;
    if (!near || !overview) layer.update(frame);
  }
}
