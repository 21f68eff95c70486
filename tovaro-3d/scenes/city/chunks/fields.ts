/** Farm fields by their ground: paddies, orchards, gardens, flower beds, lotus ponds, dry fields. */

import { cropRows } from '../../../art/env/crops/field.ts';
import { hangFruit } from '../../../art/env/plants.ts';
import { add } from '../../../art/kit/prims.ts';
import { clamp } from '../../../core/motion.ts';
import { lookup, parseTime, record } from '../../../core/outside.ts';
import { tileHash } from '../../../core/random.ts';
import { box, cone, cylinder, sphere } from '../../../core/shapes.ts';
import type { Field } from '../../../model/types.ts';
import type { LeaseRecord } from '../../../records.ts';
import { fruitColor, pvpOfOwner } from '../lookups.ts';
import { paddyWater, stillWater } from '../materials.ts';
import { owns } from './buildings.ts';
import type { ChunkBuild } from './chunk.ts';

/** A field with what its crop looks like now. */
interface Sown {
  build: ChunkBuild;
  field: Field;
  cx: number;
  cz: number;
  w: number;
  h: number;
  ripe: boolean;
  growth: number;
  thirsty: boolean;
}

export function cropState(build: ChunkBuild, crop: Field['crop'], least: number): { ripe: boolean; growth: number } {
  if (!crop) return { ripe: false, growth: 0 };
  const { stage, readyAt, growth } = crop;
  const { ctx, chunk } = build;
  const at = parseTime(readyAt);
  const ripe = stage === 'ripe' || stage === 'fruiting' || at <= ctx.now;
  if (!ripe && at < chunk.renewAt) chunk.renewAt = at;
  return { ripe, growth: clamp(typeof growth === 'number' ? growth : ripe ? 1 : 0.5, least, 1) };
}

function slab({ build, cx, cz, w, h }: Sown, color: number, thick = 0.06, height = 0.03): void {
  build.pieces.place(box(), color, [cx, height, cz], [w - 0.1, thick, h - 0.1]);
}

/** Bare soil: pale when thirsty, overgrown when nobody leases it. */
function soil({ field, thirsty }: Sown, color: number): number {
  if (!field.lessee) return 0x7f8f4e;
  return thirsty ? 0xb09c74 : color;
}

function dike({ build, cx, cz, w, h }: Sown): void {
  for (const side of [-1, 1]) {
    build.pieces.place(box(), 0x8a6a44, [cx, 0.08, cz + side * (h / 2 - 0.06)], [w, 0.12, 0.12]);
    build.pieces.place(box(), 0x8a6a44, [cx + side * (w / 2 - 0.06), 0.08, cz], [0.12, 0.12, h]);
  }
}

/** Ridges under the rows of what grows here; a field at rest has them closer together. */
function ridges({ build, field, cx, w, h, thirsty }: Sown, color: number, height: number): void {
  const planted = field.crop ? cropRows(field, build.ctx.low) : null;
  const rows = planted ?? Array.from({ length: 2 * h - 1 }, (_, r) => field.y + 0.5 + 0.5 * r);
  const own = !field.lessee ? 0x73833f : thirsty ? 0xa08a62 : color;
  for (const z of rows) build.pieces.place(box(), own, [cx, height, z], [w - 0.3, 0.06, planted ? 0.3 : 0.14]);
}

function paddy(sown: Sown): void {
  const { build, cx, cz, w, h, thirsty } = sown;
  slab(sown, thirsty ? 0x9a8a68 : 0x5e4a32, 0.04, 0.02);
  dike(sown);
  if (!thirsty) add(build.pieces, box(), [cx, 0.05, cz], [w - 0.3, 0.01, h - 0.3], paddyWater(build.ctx.low));
}

function orchard(sown: Sown): void {
  const { build, field, cx, cz, growth, ripe } = sown;
  slab(sown, 0x6a5a3a);
  if (!field.crop) {
    build.pieces.place(cone(7), 0x6aa84a, [cx, 0.2, cz], [0.25, 0.4, 0.25]);
    return;
  }
  const s = 0.55 + 0.6 * growth;
  const tree = build.pieces.soft().frame([cx, 0, cz], 0, s);
  tree.place(build.ctx.layers.vegetation.geos.broad, 0xffffff, [0, 0, 0]);
  if (ripe) hangFruit(tree.telling(), fruitColor(field.crop.seedId), 0.24);
}

function garden(sown: Sown): void {
  slab(sown, soil(sown, 0x5e4630));
  ridges(sown, 0x543620, 0.07);
}

function flowerbed(sown: Sown): void {
  const { build, field, w, h } = sown;
  slab(sown, soil(sown, 0x5e4630));
  if (field.crop) return;
  const { x, y } = field;
  for (let k = 0; k < Math.max(2, w * h); k++) {
    const at = [
      x + 0.35 + (k % w) + 0.3 * tileHash(x, y, k),
      0,
      y + 0.35 + Math.floor(k / w) + 0.3 * tileHash(y, x, k),
    ] as const;
    build.pieces.place(build.ctx.layers.vegetation.geos.flowers, 0xffffff, at, 0.5);
  }
}

function pond(sown: Sown): void {
  const { build, field, cx, cz, w, h } = sown;
  add(build.pieces, box(), [cx, 0.02, cz], [w - 0.2, 0.02, h - 0.2], stillWater(build.ctx.low));
  dike(sown);
  if (field.crop) return;
  const { x, y } = field;
  for (let k = 0; k < 4; k++) {
    const px = x + 0.4 + tileHash(x, y, k) * (w - 0.8);
    const pz = y + 0.4 + tileHash(y, x, k) * (h - 0.8);
    build.pieces.place(cylinder(8), 0x4f7a3a, [px, 0.04, pz], [0.35, 0.01, 0.35]);
    if (k % 2 === 0) build.pieces.place(sphere(8, 6), 0xf2b8c8, [px, 0.1, pz], [0.12, 0.16, 0.12]);
  }
}

function dry(sown: Sown): void {
  slab(sown, soil(sown, 0x5e4630));
  ridges(sown, 0x554028, 0.06);
}

const GROUNDS: Record<string, (sown: Sown) => void> = { paddy, orchard, garden, flowerbed, pond };

/** Keeps watch over the own player's field, with a red flag in its hand. */
function scarecrow({ build, field, w }: Sown): void {
  const at = build.pieces.frame([field.x + w - 0.35, 0, field.y + 0.35]);
  const straw = 0xe0c070;
  const wood = 0xc8a060;
  const red = 0xe8402a;
  at.place(cylinder(8), wood, [0, 0.6, 0], [0.06, 1.2, 0.06]);
  at.place(box(), wood, [0, 0.95, 0], [0.9, 0.05, 0.05]);
  at.place(sphere(8, 6), straw, [0, 0.78, 0], [0.32, 0.42, 0.22]);
  at.place(sphere(8, 6), 0xf0d8a8, [0, 1.18, 0], 0.26);
  at.place(cone(7), 0xd8b060, [0, 1.33, 0], [0.5, 0.14, 0.5]);
  at.place(box(), red, [0, 1.03, 0], [0.3, 0.06, 0.24]);
  for (const side of [-0.48, 0.48]) at.place(sphere(8, 6), straw, [side, 0.92, 0], [0.12, 0.16, 0.12]);
  at.place(cylinder(8), wood, [0.48, 1.2, 0], [0.03, 0.6, 0.03]);
  at.place(box(), red, [0.62, 1.38, 0], [0.26, 0.18, 0.02]);
  at.place(sphere(8, 6), 0xe8c040, [0.48, 1.52, 0], 0.07);
}

/** Fields of house yards belong to their house. */
const isYardField = ({ id }: Field) => id.startsWith('y-');

export function* buildFields(build: ChunkBuild): Generator<void, void> {
  const { ctx, city, chunk } = build;
  for (const field of city.fields) {
    if (!owns(build, field) || isYardField(field)) continue;
    if (field.lessee) {
      ctx.layers.raid.setField(field, pvpOfOwner(ctx, field.lessee.key, record<LeaseRecord>(field.lease).pvp));
      chunk.pvpFields.push(field.id);
    }
    // A field larger than a chunk is a fault of the record; it must not cost more than one.
    const [w, h] = [clamp(field.w || 1, 1, 64), clamp(field.h || 1, 1, 64)];
    const sown: Sown = {
      build,
      field,
      w,
      h,
      cx: field.x + w / 2,
      cz: field.y + h / 2,
      ...cropState(build, field.crop, 0.15),
      thirsty: field.crop?.watered === false,
    };
    if (field.lessee?.mine) scarecrow(sown);
    if (field.crop && field.ground !== 'orchard') {
      const crop = sown.ripe ? { ...field.crop, stage: 'ripe' } : field.crop;
      ctx.layers.env.drawCrop(build, { ...field, w, h, crop });
    }
    lookup(GROUNDS, field.ground, dry)(sown);
    yield;
  }
}
