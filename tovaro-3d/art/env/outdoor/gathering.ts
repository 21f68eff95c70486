/** The pile of cut stone that grows while the own pet gathers at a quarry, by its minutes of work on this page. */

import { Mesh } from 'three';
import { record, text } from '../../../core/outside.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { type ChunkSite, tag } from '../../../model/chunk-site.ts';
import type { CityModel, MeRecord, ResourceNode } from '../../../model/types.ts';
import type { TaskDetail } from '../../../records.ts';
import { type Quarry, stoneOf } from './quarries.ts';
import { pileOf } from './quarry.ts';

/** What lies there at first, and at most. */
const FIRST = 4;
const MOST = 16;
const SECONDS_A_BLOCK = 6;
const NEAR = 3.5;
const WORDS = ['gather', 'mine', 'quarry', 'stone', 'dig', 'pick'];

/** Seconds by city and quarry. They last as long as the page: scenes and chunks come and go. */
const gathered = new Map<string, number>();

const keyOf = ({ iso3 }: CityModel, quarry: Quarry) => `${iso3} ${quarry.key}`;

export const blocksAfter = (seconds: number) => Math.min(MOST, FIRST + Math.floor(seconds / SECONDS_A_BLOCK));

/** The quarry where the own pet cuts stone now. */
export function quarryAtWork(me: MeRecord, city: CityModel): Quarry | undefined {
  const { task, pos } = me.pet ?? {};
  if (!task || !pos || pos.inside || typeof pos.x !== 'number') return;
  const kind = text(task.kind);
  const words = `${text(task.activity) || kind} ${kind}`.toLowerCase();
  if (!WORDS.some((word) => words.includes(word))) return;
  const id = text(record<TaskDetail>(task.detail).nodeId) || text(task.nodeId);
  const isNear = ({ kind, x, y }: ResourceNode) =>
    kind === 'stone_quarry' && Math.hypot(x + 0.5 - pos.x!, y + 0.5 - (pos.y ?? Number.NaN)) < NEAR;
  const node = city.nodes.find((node) => node.id === id) ?? city.nodes.find(isNear);
  if (node?.kind !== 'stone_quarry') return;
  return stoneOf(city).quarries.find(({ nodes }) => nodes.includes(node));
}

export function gather(me: MeRecord, city: CityModel, dt: number): void {
  const quarry = quarryAtWork(me, city);
  if (!quarry) return;
  const key = keyOf(city, quarry);
  gathered.set(key, (gathered.get(key) ?? 0) + dt);
}

/** The pile of a quarry, around (x, z): what is always there stands still. */
export function stonePile({ city, pieces, group, anim }: ChunkSite, quarry: Quarry, x: number, z: number): void {
  pileOf(pieces.frame([x, 0, z]), 0, FIRST);
  const shape = shapeOf((pile) => pileOf(pile, FIRST, MOST));
  const each = shape.index!.count / (MOST - FIRST);
  const more = tag(new Mesh(shape, plainMaterial), { dyn: true, noPick: true });
  more.position.set(x, 0, z);
  group.add(more);
  const key = keyOf(city, quarry);
  const grow = () => {
    const count = blocksAfter(gathered.get(key) ?? 0) - FIRST;
    more.visible = count > 0;
    shape.setDrawRange(0, each * count);
  };
  grow();
  anim.push(grow);
}
