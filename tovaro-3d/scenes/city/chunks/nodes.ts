/** Resource nodes: what can be gathered, who holds it, and an unseen volume that answers taps. */

import { InstancedMesh, Matrix4, Mesh } from 'three';
import { clump } from '../../../art/env/leaves.ts';
import { ranch } from '../../../art/env/ranch.ts';
import { glass } from '../../../art/kit/place.ts';
import { add } from '../../../art/kit/prims.ts';
import { fishBasket } from '../../../art/props/goods.ts';
import { paintAtlas } from '../../../art/war/atlas.ts';
import { emblemOf } from '../../../art/war/flags/emblems.ts';
import { type Also, finite, isRecord, parseColor, text } from '../../../core/outside.ts';
import { type Pieces, shapeOf, type Vec3 } from '../../../core/pieces.ts';
import { box, cylinder, sharedShape, solid, sphere } from '../../../core/shapes.ts';
import type { HeldNode } from '../../../layers/live/api.ts';
import { plantPole } from '../../../layers/live/marks/nodes.ts';
import { tag } from '../../../model/chunk-site.ts';
import { petColor } from '../../../model/pets.ts';
import type { ResourceNode } from '../../../model/types.ts';
import type { HolderRecord, LegionRecord } from '../../../records.ts';
import { localName } from '../../../services/text/text.ts';
import { keyColor } from '../lookups.ts';
import { pickMaterial, treeMaterial } from '../materials.ts';
import { owns } from './buildings.ts';
import { type ChunkBuild, soundAt } from './chunk.ts';

/** The size of what answers a tap, standing on the node's tile. */
type PickSize = Vec3;
type NodeBuilder = (build: ChunkBuild, node: ResourceNode, x: number, z: number) => PickSize;

const LEAVES = 0x2f6b30;
const place = new Matrix4();

function ore({ pieces }: ChunkBuild, { kind }: ResourceNode, x: number, z: number): PickSize {
  const color = kind.includes('gold')
    ? 0xc3a46b
    : kind.includes('coal')
      ? 0x3a3530
      : kind.includes('iron')
        ? 0x8a6a5a
        : 0x76695a;
  pieces.place(solid(12), color, [x, 0.35, z], [1.3, 0.9, 1.1]);
  return [1.3, 0.9, 1.1];
}

function pit({ pieces }: ChunkBuild, _: ResourceNode, x: number, z: number): PickSize {
  pieces.place(cylinder(8), 0x5e4630, [x, 0.04, z], [1.1, 0.08, 1.1]);
  return [1.1, 0.2, 1.1];
}

/** One thick crown, so that a tree that can be felled stands out among those that only grow. */
function treeParts(pieces: Pieces, leaves: number, wood: number): void {
  pieces.place(clump(true), leaves, [0, 1.4, 0], [1.7, 1.4, 1.7]);
  pieces.place(clump(false), leaves, [0.45, 1.05, 0.3], 0.9, 1);
  pieces.place(clump(false), leaves, [-0.4, 1.1, -0.35], 0.9, 2);
  pieces.place(cylinder(8), wood, [0, 0.5, 0], [0.2, 1, 0.2]);
}

function tree({ pieces, ctx, quality, trees }: ChunkBuild, { kind }: ResourceNode, x: number, z: number): PickSize {
  const berry = kind.includes('berry');
  if (berry || quality === 'low') treeParts(pieces.frame([x, 0, z]), berry ? 0x5a8a3a : LEAVES, ctx.palette.wood);
  else trees.push({ x, z });
  return [1.6, 2.5, 1.6];
}

/** Trees that vanish one by one in front of the camera, in one draw. */
function grove({ ctx, group, trees }: ChunkBuild): void {
  if (trees.length === 0) return;
  const { wood } = ctx.palette;
  const shape = sharedShape(`node tree ${wood}`, () => shapeOf((pieces) => treeParts(pieces, LEAVES, wood)));
  const mesh = tag(new InstancedMesh(shape, treeMaterial, trees.length), { tree: true, noPick: true });
  for (const [i, { x, z }] of trees.entries()) mesh.setMatrixAt(i, place.makeTranslation(x, 0, z));
  mesh.computeBoundingSphere();
  group.add(mesh);
}

function wreck({ pieces }: ChunkBuild, node: ResourceNode, x: number, z: number): PickSize {
  pieces.place(box(), 0x4a3424, [x, -0.05, z], [2.6, 0.9, 1], [0.25, (3 * node.x + node.y) % 3, 0.35]);
  pieces.place(cylinder(8), 0x5a4030, [x - 0.2, 0.9, z + 0.1], [0.12, 2.2, 0.12], [0, 0, 0.5]);
  return [2.6, 1.2, 2];
}

function buoy({ pieces }: ChunkBuild, _: ResourceNode, x: number, z: number): PickSize {
  pieces.place(sphere(8, 6), 0xd83a2a, [x, 0.05, z], [0.5, 0.6, 0.5]);
  pieces.place(cylinder(8), 0xf2ece0, [x, 0.45, z], [0.12, 0.6, 0.12]);
  return [0.8, 0.9, 0.8];
}

/** Where boats are boarded: a bollard with rope, and a basket for the fish. */
function landing({ pieces }: ChunkBuild, _: ResourceNode, x: number, z: number): PickSize {
  pieces.place(cylinder(8), 0x5a3a20, [x, 0.47, z], [0.2, 0.7, 0.2]);
  pieces.place(cylinder(8), 0xc8a46a, [x + 0.32, 0.16, z + 0.12], [0.42, 0.07, 0.42]);
  pieces.place(cylinder(8), 0x3a2614, [x, 0.85, z], [0.26, 0.06, 0.26]);
  fishBasket(pieces, [x - 0.3, 0.12, z + 0.22], 0.85);
  return [1, 0.9, 1];
}

function beach({ pieces }: ChunkBuild, _: ResourceNode, x: number, z: number): PickSize {
  pieces.place(cylinder(8), 0xead9a8, [x, 0.03, z], [1.4, 0.06, 1.4]);
  return [1.4, 0.2, 1.4];
}

function unknown({ pieces }: ChunkBuild, _: ResourceNode, x: number, z: number): PickSize {
  add(pieces, cylinder(8), [x, 0.02, z], [1, 0.02, 1], glass(0xffffff, 0.6));
  return [1, 0.2, 1];
}

function herd(build: ChunkBuild, node: ResourceNode, x: number, z: number): PickSize {
  const { pieces, anim, quality } = build;
  const animal = node.kind.includes('elephant') ? 'elephant' : 'horse';
  const radius = ranch({ pieces: pieces.frame([x, 0, z]), anim, quality }, animal, finite(node.tier, 1));
  soundAt(build, `ranch:${x},${z}`, { x, y: z, kind: animal === 'elephant' ? 'elephants' : 'stables' });
  return [2 * radius, 1.2, 2 * radius];
}

/** The first rule that fits the kind decides. */
const RULES: readonly (readonly [RegExp, NodeBuilder])[] = [
  [/ranch/, herd],
  [/vein|quarry|seam|ore/, ore],
  [/pit|dig/, pit],
  [/tree|bush/, tree],
  [/^wreck$/, wreck],
  [/^fish_spot$/, buoy],
  [/^sea_spot$/, landing],
  [/beach/, beach],
];

/** Who holds a node, and what flies on their pole; nothing where nobody does. */
export function holderOf(node: ResourceNode): Pick<HeldNode, 'name' | 'flag' | 'full'> | null {
  const owner = isRecord<HolderRecord & Also<'name'>>(node.owner) ? node.owner : null;
  const legion = isRecord<LegionRecord>(node.legion) ? node.legion : null;
  if (!owner && !legion) return null;
  const name = localName(owner?.name) || localName(owner?.petName) || localName(legion?.name);
  const flag =
    legion?.color !== undefined && legion.color !== null
      ? { color: parseColor(legion.color, 0x2a8a3a), emblem: emblemOf(legion.emblem ?? 'elephant') }
      : { color: petColor(owner, keyColor(text(owner?.key) || text(legion?.id) || name)), emblem: 'plain' };
  return { name, flag, full: node.stashFull === true };
}

export function* buildNodes(build: ChunkBuild): Generator<void, void> {
  for (const node of build.city.nodes) {
    if (!owns(build, node)) continue;
    const [x, z] = [node.x + 0.5, node.y + 0.5];
    const make = RULES.find(([kinds]) => kinds.test(node.kind))?.[1] ?? unknown;
    const planted = build.trees.length;
    // The animals wear it.
    if (make === herd) yield* paintAtlas(build.quality !== 'high');
    const size = make(build, node, x, z);
    const [w, h, d] = size;
    const target = tag(new Mesh(box(), pickMaterial), { node: node.id, plant: build.trees.length > planted });
    target.position.set(x, h / 2, z);
    target.scale.set(w, h, d);
    build.group.add(target);
    const holder = holderOf(node);
    if (holder)
      build.chunk.held.push({ ...holder, id: node.id, x, z, top: h, pole: plantPole(build.pieces, { x, z }, size) });
    yield;
  }
  grove(build);
}
