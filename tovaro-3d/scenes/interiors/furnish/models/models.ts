/**
 * The placed pieces of a floor. Those that stand still are joined, however many there are; the one that is chosen,
 * carried or turning is an object of its own.
 */

import { Group } from 'three';
import { disposeTree } from '../../../../core/dispose.ts';
import { Pieces } from '../../../../core/pieces.ts';
import { set } from '../../../../core/set.ts';
import type { Draw, Footprint } from '../context.ts';
import { createShapes, objectOf, type Shape, type Shapes } from './shapes.ts';

export interface Model {
  id: string;
  itemId: string;
  shape: Shape;
  group: Group;
  /** The footprint at rest. */
  w: number;
  d: number;
  /** Where it turns to, in radians. */
  heading: number;
}

export interface Stand {
  id: string;
  itemId: string;
  x: number;
  z: number;
  /** Degrees. */
  rot: number;
  w?: number | undefined;
  d?: number | undefined;
}

export interface Models {
  readonly group: Group;
  readonly shapes: Shapes;
  /** By id, in the order of the list that they came in. */
  readonly all: Map<string, Model>;
  /** The still ones as they are drawn. */
  readonly standing: Pieces;
  readonly hanging: Pieces;
  joined: readonly Group[];
  /** The still ones are no longer those that were joined. */
  stale: boolean;
  /** These may move. */
  chosen: ReadonlySet<string>;
  bouncing: { id: string; start: number | null } | null;
  /** Whether the ceiling is there: what hangs from it comes and goes with it. */
  roofed: boolean;
}

const STEP = 0.1;
const HEAD = 0.6;
const radians = (degrees: number) => (degrees * Math.PI) / 180;

export function createModels(draw: Draw): Models {
  return {
    group: new Group(),
    shapes: createShapes(draw),
    all: new Map(),
    standing: new Pieces(),
    hanging: new Pieces(),
    joined: [],
    stale: false,
    chosen: new Set(),
    bouncing: null,
    roofed: true,
  };
}

export const isShown = ({ roofed }: Models, { shape }: Model): boolean => roofed || !shape.hangs;

export function dropModel(models: Models, id: string): void {
  const model = models.all.get(id);
  if (!model) return;
  disposeTree(model.group);
  models.all.delete(id);
  models.stale = true;
}

export function putModel(models: Models, { id, itemId, x, z, rot, w, d }: Stand): void {
  const known = models.all.get(id);
  const shape = models.shapes.of(itemId);
  const heading = radians(rot);
  const size = { w: w || shape.w, d: d || shape.d };
  models.stale = true;
  if (known?.itemId === itemId) {
    // A piece that is still turning goes on.
    known.group.position.set(x, 0, z);
    set(known, { heading, ...size });
    return;
  }
  dropModel(models, id);
  const group = objectOf(shape);
  // Until the pieces are joined anew it is only there for taps.
  group.visible = false;
  group.position.set(x, 0, z);
  group.rotation.y = heading;
  group.userData.piece = id;
  models.group.add(group);
  models.all.set(id, { id, itemId, shape, group, heading, ...size });
}

/** Replaces all pieces. */
export function setModels(models: Models, stands: readonly Stand[]): void {
  const { all } = models;
  const kept = new Set(stands.map(({ id }) => id));
  for (const id of [...all.keys()]) if (!kept.has(id)) dropModel(models, id);
  for (const stand of stands) putModel(models, stand);
  // They answer in the order of the list.
  const known = new Map(all);
  all.clear();
  for (const id of kept) all.set(id, known.get(id)!);
}

export function turnModel(models: Models, id: string, degrees: number): void {
  const model = models.all.get(id);
  if (model) model.heading = radians(degrees);
  models.stale = true;
}

/** The footprints of what a walking pet cannot step over or walk under, in the room's frame. */
export function obstaclesOf({ all, group }: Models): Footprint[] {
  return [...all.values()]
    .filter(({ shape: { box } }) => box.max.y > STEP && box.min.y < HEAD)
    .map(({ id, group: { position }, w, d, heading }) => {
      const { x, z } = position;
      return { id, x, z: z + group.position.z, w, d, rot: (heading * 180) / Math.PI };
    });
}

export function disposeModels({ group, shapes, all }: Models): void {
  disposeTree(group);
  all.clear();
  shapes.dispose();
}
