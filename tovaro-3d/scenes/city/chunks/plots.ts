/** Players' plots: their edging, fences, houses with front yards, scaffolds and annexes. */

import { Vector3 } from 'three';
import type { HouseExtras, LabelMaker } from '../../../art/buildings/api.ts';
import { houseLevel } from '../../../art/buildings/houses/levels.ts';
import { type Placement, placeHouse } from '../../../art/buildings/houses/placement.ts';
import { type Also, finite, list, record } from '../../../core/outside.ts';
import { Pieces } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { box, solid, sphere } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import { idOf, signed } from '../../../model/pick-tile.ts';
import type { Plot } from '../../../model/types.ts';
import type { OwnerRecord, ShopRecord } from '../../../records.ts';
import { localName, T } from '../../../services/text/text.ts';
import { whenDrawn } from '../context.ts';
import { fruitColor, pvpOfOwner } from '../lookups.ts';
import { buildAnnexes } from './annexes.ts';
import { owns } from './buildings.ts';
import type { ChunkBuild } from './chunk.ts';
import { type ConstructionInfo, constructionOf, countdown, renewSites } from './construction.ts';
import { cropState } from './fields.ts';
import { labelSprite } from './label-sprite.ts';

const present = (...values: unknown[]) => values.find((value) => value !== undefined && value !== null);

/** The sign, vegetable patch and private teleport that a house shows. */
export function extrasOf(plot: Plot): HouseExtras {
  const b = plot.building ?? {};
  const e = record<Also<'yard' | 'yardFields' | 'shop' | 'portal' | 'teleport'>>(b.extras);
  const beds = [...list(b.yardFields), ...list(b.yardOrchards)];
  const yard = beds.length > 0 ? beds : present(plot.yardFields, e.yard, e.yardFields);
  const shop = present(b.shop, plot.shop, e.shop);
  const open = shop === true || record<ShopRecord>(shop).open === true;
  const name = localName(typeof shop === 'string' ? shop : record<ShopRecord>(shop).name);
  return {
    shop: name || (open ? T('小店') : null),
    yard: Array.isArray(yard) ? yard.length > 0 : Boolean(yard),
    teleport: b.portal === true || finite(b.portal, 0) > 0 || Boolean(e.portal || e.teleport || plot.teleport),
  };
}

/** Stones, flowers and bushes on a plot that nobody owns. */
function wilderness({ ctx, pieces, chunk, quality }: ChunkBuild, { x, y, w, h }: Plot): void {
  const count = { low: 0, medium: 2, high: 4 }[quality];
  const { flowers, bush } = ctx.layers.vegetation.geos;
  for (let k = 0; k < count; k++) {
    const v = tileHash(x, y, 20 + k);
    const px = x + 0.5 + tileHash(x, y, 30 + k) * (w - 1);
    const pz = y + 0.5 + tileHash(x, y, 40 + k) * (h - 1);
    if (v < 0.35) {
      pieces.place(solid(12), 0x8a8478, [px, 0.08, pz], [0.3, 0.2, 0.26], 9 * v);
      chunk.deco.push({ x: px, z: pz, k: 'rock', r: 0.35, h: 0.3 });
    } else if (v < 0.75) pieces.place(flowers, 0xffffff, [px, 0.03, pz], 0.7);
    else pieces.place(bush, 0xffffff, [px, 0.03, pz], 0.6);
  }
}

function railFence({ pieces }: ChunkBuild, { x, y, w, h }: Plot): void {
  const side = (cx: number, cz: number, length: number, alongX: boolean): void => {
    const rail = alongX ? ([length, 0.05, 0.05] as const) : ([0.05, 0.05, length] as const);
    pieces.place(box(), 0x8a6a44, [cx, 0.3, cz], rail);
    const n = Math.max(1, Math.round(length / 0.6));
    for (let i = 0; i <= n; i++) {
      const d = (i / n - 0.5) * length;
      pieces.place(box(), 0x6a4a2c, [cx + (alongX ? d : 0), 0.2, cz + (alongX ? 0 : d)], [0.07, 0.4, 0.07]);
    }
  };
  for (const z of [y + 0.15, y + h - 0.15]) side(x + w / 2, z, w - 0.3, true);
  for (const px of [x + 0.15, x + w - 0.15]) side(px, y + h / 2, h - 0.3, false);
}

/** Fruit trees of the yard, in the house's own frame. */
function yardTrees(build: ChunkBuild, house: Pieces, plot: Plot, level: number): void {
  const prefix = `y-${plot.id}-`;
  const trees = build.city.fields.filter(
    (field) => field.id.startsWith(prefix) && field.yardKind === 'orchard' && field.crop,
  );
  const [ax, az] = houseLevel(level).bed;
  for (const [i, field] of trees.entries()) {
    const { ripe, growth } = cropState(build, field.crop, 0.2);
    const [x, z] = [ax - 0.5, az - 0.8 - 0.55 * finite(field.yardSlot, i)];
    const s = 0.22 + 0.16 * growth;
    house.place(build.ctx.layers.vegetation.geos.broad, 0xffffff, [x, 0, z], s);
    if (!ripe) continue;
    const color = fruitColor(field.crop!.seedId);
    for (let j = 0; j < 5; j++) {
      const a = 1.25 * j;
      const at = [x + 0.95 * s * Math.cos(a), (1.35 + 0.35 * (j % 2)) * s, z + 0.95 * s * Math.sin(a)] as const;
      house.place(sphere(8, 6), color, at, 0.11);
    }
  }
}

const RISE_SECONDS = 1.4;

/** A house that has grown a level rises out of the ground, with sparks, a sound and word to the host. */
function rise(build: ChunkBuild, plot: Plot, level: number, house: Pieces, { x, z }: Placement): void {
  const { ctx, chunk } = build;
  const group = tag(house.build(), { dyn: true });
  group.scale.y = 0.02;
  build.group.add(group);
  chunk.occluders.push(...house.occluders);
  let elapsed = 0;
  const grow = (dt: number): boolean => {
    elapsed += dt;
    const q = Math.min(1, elapsed / RISE_SECONDS);
    group.scale.y = 1 - (1 - q) ** 3 + 0.02 * (1 - q);
    return q < 1;
  };
  const celebrate = () => {
    const { effects, layers, opts, scene, target } = ctx;
    effects.push(grow);
    // Its chunk may have been built several times until somebody could look.
    if (ctx.houseSeen.get(plot.id) === level) return;
    ctx.houseSeen.set(plot.id, level);
    effects.push(layers.houses.celebrate(scene, new Vector3(x, 0, z), opts.reduced === true));
    const d = Math.hypot(x - target.x, z - target.z);
    if (d < 30) opts.onSound?.('build_done', Math.max(0.25, 1 - d / 30));
    const name = localName(plot.building?.name) || localName(record<OwnerRecord>(plot.owner).petName);
    opts.onHouseDone?.({ plotId: plot.id, level, name, mine: plot.mine === true });
  };
  chunk.whenShown.push(() => whenDrawn(ctx, celebrate));
}

const signOf = (plot: Plot) => signed('plot', idOf(plot), { x: plot.x + plot.w / 2, z: plot.y + plot.h / 2 });

function house(build: ChunkBuild, plot: Plot, level: number, at: Placement, grown: boolean): void {
  const { ctx, anim } = build;
  const { env, houses } = ctx.layers;
  const extras = extrasOf(plot);
  const { teleport } = extras;
  if (at.yard) {
    const frame = build.pieces.frame([plot.x + plot.w / 2, 0, plot.y + plot.h / 2], at.yaw);
    const seed = tileHash(plot.x, plot.y, 71);
    env.frontYard({ pieces: frame, anim }, { level, seed, low: ctx.low, teleport, ...at.yard });
  }
  // A house that rises stays an object of its own until the chunk is built again.
  const pieces = (grown ? new Pieces() : build.pieces).frame([at.x, 0, at.z], at.yaw, at.scale);
  const styled = env.house({ pieces, anim }, plot, level, at.room);
  const plate: LabelMaker = (text, wide) => tag(labelSprite(text, wide), { sign: signOf(plot) });
  houses.house({ pieces: styled, anim }, level, extras, plate, tileHash(plot.x, plot.y, 61));
  yardTrees(build, pieces, plot, level);
  if (grown) rise(build, plot, level, pieces, at);
}

function scaffold(build: ChunkBuild, plot: Plot, info: ConstructionInfo, at: Placement): void {
  const pieces = build.pieces.frame([at.x, 0, at.z], at.yaw, at.scale);
  build.ctx.layers.houses.construction({ pieces, anim: build.anim }, info.toLevel);
  const label = countdown(build.ctx, plot, info);
  const top = houseLevel(info.toLevel).site.plate * at.scale;
  label.sprite.position.set(at.x, top, at.z);
  build.group.add(tag(label.sprite, { sign: signOf(plot) }));
  build.anim.push(label.update);
}

function onePlot(build: ChunkBuild, plot: Plot): void {
  const { ctx, chunk } = build;
  const level = finite(plot.building?.level, 0);
  const owner = plot.owner;
  const info = constructionOf(ctx, plot);
  const state = !owner && level === 0 ? 'empty' : plot.zone === 'commercial' ? 'shop' : level > 0 ? 'house' : 'owned';
  ctx.layers.env.plotEdge(build, plot, state);
  if (state === 'empty') wilderness(build, plot);
  if (owner) {
    if (level === 0 && !info) railFence(build, plot);
    ctx.layers.raid.setPlot(plot, pvpOfOwner(ctx, record<OwnerRecord>(owner).key, plot.pvp));
    chunk.pvpPlots.push(plot.id);
  }
  const before = ctx.houseSeen.get(plot.id);
  const grown = !info && before !== undefined && level > before;
  if (!grown) chunk.whenShown.push(() => ctx.houseSeen.set(plot.id, level));
  const at = placeHouse(plot, info?.toLevel ?? level, info !== null, buildAnnexes(build, plot));
  if (info) {
    chunk.sites.push(plot.id);
    scaffold(build, plot, info, at);
  } else if (level > 0) house(build, plot, level, at, grown);
}

export function* buildPlots(build: ChunkBuild): Generator<void, void> {
  // Of a site that was told of meanwhile its plot knew nothing yet.
  build.chunk.whenShown.push(() => renewSites(build.ctx));
  for (const plot of build.city.plots) {
    if (!owns(build, plot)) continue;
    onePlot(build, plot);
    yield;
  }
}
