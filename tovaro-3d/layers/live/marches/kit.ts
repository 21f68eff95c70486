/** What all concerns of the marches share: their records, the frame, and how things are put into the picture. */

import { Group } from 'three';
import { FlyingFlags } from '../../../art/war/flags/flying-flags.ts';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import type { Point } from '../../../core/motion.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import { sphere } from '../../../core/shapes.ts';
import { SHADE } from '../../../services/gl/shade.ts';
import type { General, LiveKit } from '../api.ts';
import type { Column } from './columns.ts';
import type { FieldArmy, Fighter } from './records.ts';
import type { Routes } from './way.ts';
import type { Wild } from './wild.ts';

/** A spot that can be tapped. */
export interface Hit {
  id: string;
  kind: 'march' | 'field' | 'wild';
  x: number;
  z: number;
  /** Above the ground. */
  h: number;
}

export interface MarchKit extends LiveKit {
  low: boolean;
  group: Group;
  flags: FlyingFlags;
  /** Round things that only the sun sees. */
  shade: InstancePool;
  routes: Routes;
  columns: Column[];
  field: FieldArmy[];
  fighting: Fighter[];
  wild: Wild;
  /** Server time of the last frame in ms; 0 before the first one. */
  now: number;
  /** The pets that walk at the head of a column now, and those that are still on their way there. */
  leading: Set<string>;
  chasing: Set<string>;
  /** The pets that are in the picture, by the kinds and ids of the armies that they lead: a march and a camp may share one. */
  generals: Map<string, General>;
  hits: Hit[];
  /** Nothing is shown: what would be needed is only asked for. */
  dry: boolean;
}

const shadeMaterial = shared(copyMaterial(plainMaterial));

export function createKit({ quality, labels, models }: LiveKit): MarchKit {
  const flags = new FlyingFlags();
  const shade = new InstancePool(sphere(8, 5), shadeMaterial);
  shade.mesh.layers.set(SHADE);
  shade.mesh.castShadow = true;
  const group = new Group().add(flags.mesh, shade.mesh);
  group.name = 'marches';
  const routes: Routes = { tileAt: null, nudge: (point: Point) => point };
  return {
    quality,
    low: quality === 'low',
    group,
    models,
    flags,
    labels,
    shade,
    routes,
    columns: [],
    field: [],
    fighting: [],
    wild: { camps: [], routs: [] },
    now: 0,
    leading: new Set(),
    chasing: new Set(),
    generals: new Map(),
    hits: [],
    dry: false,
  };
}
