/** The players' houses: plots along the streets around green courtyards, at every level and in many styles. */

import type { Dice } from './dice.ts';
import { HOUSE_NAMES, HOUSE_STYLES, ME, MY_NAME, PET_NAMES, SHOP_NAMES } from './names.ts';
import { addField, addNode, addOfficial, addPlot, isFree, isOpen } from './place.ts';
import { addDistrict, legionOf } from './quarters.ts';
import type { Building, Facing, Plot, Town } from './records.ts';
import { iso } from './records.ts';
import { pave } from './streets.ts';
import { type Bounds, bounds, grown, type Rect, rect } from './tiles.ts';

/** Gives a plot its owner, house, shop and garden. */
export function settle(plot: Plot, dice: Dice, level = dice.pick([0, 1, 1, 1, 2, 2, 2, 2, 3, 3, 3, 4])): void {
  if (level === 0 && dice.chance(0.5)) return;
  const legion = legionOf(dice);
  const n = dice.int(0, 999);
  plot.owner = { key: `owner-${n}`, petName: dice.pick(PET_NAMES), ...(legion && { legion }) };
  if (dice.chance(0.08)) plot.pvp = { on: true };
  if (level === 0) return;
  const building: Building = { level, state: 'ready', style: dice.pick(HOUSE_STYLES), name: dice.pick(HOUSE_NAMES) };
  plot.building = building;
  if (dice.chance(plot.zone === 'commercial' ? 0.9 : 0.12)) building.shop = { name: dice.pick(SHOP_NAMES), open: true };
  if (level > 1 && dice.chance(0.4)) building.yardFields = [`y-${plot.id}-0`];
  if (level > 2 && dice.chance(0.15)) building.portal = 1;
}

/** Sets plots side by side along one edge of a block, their fronts to the street. */
function line(town: Town, block: Bounds, facing: Facing, dice: Dice, zone: Plot['zone'], manor: boolean): void {
  const upright = facing === 'east' || facing === 'west';
  const end = upright ? block.y1 : block.x1;
  const room = Math.min(block.x1 - block.x0, block.y1 - block.y0) + 1;
  let at = upright ? block.y0 : block.x0;
  while (at <= end) {
    const sizes: [number, number][] = manor
      ? [[dice.int(6, 7), 6]]
      : [
          [dice.pick([4, 4, 5]), room > 18 ? dice.pick([4, 5]) : 4],
          [4, 4],
        ];
    const place = sizes
      .map(([broad, deep]): Rect => {
        const [w, h] = upright ? [deep, broad] : [broad, deep];
        const x = upright ? (facing === 'east' ? block.x1 - w + 1 : block.x0) : at;
        const y = upright ? at : facing === 'south' ? block.y1 - h + 1 : block.y0;
        return { x, y, w, h };
      })
      .find((r) => r.x + r.w - 1 <= block.x1 && r.y + r.h - 1 <= block.y1 && isFree(town, bounds(r)));
    if (place) settle(addPlot(town, place, facing, zone), dice, manor ? 4 : undefined);
    at += place ? (upright ? place.h : place.w) + 1 : 1;
  }
}

/** What lies behind the houses: a garden, an orchard, a pond, or trees around a well. */
function greenCourt(town: Town, block: Bounds, dice: Dice): void {
  const court = grown(block, -5);
  const { x, y, w, h } = rect(court);
  if (w < 3 || h < 3) return;
  const use = dice.pick(['garden', 'orchard', 'flowerbed', 'pond', 'grove', 'grove', 'well']);
  if (use === 'grove' || use === 'well') town.map.fill(court, 'F', '.');
  if (use === 'well') {
    const spot = { x: x + (w >> 1), y: y + (h >> 1) };
    const around = grown({ x0: spot.x, y0: spot.y, x1: spot.x, y1: spot.y }, 1);
    town.map.fill(around, '.', 'F');
    if (isOpen(town, around)) addNode(town, 'well', spot);
  }
  const bed = { x, y, w: Math.min(w, 6), h: Math.min(h, 4) };
  if (!['grove', 'well'].includes(use) && isFree(town, bounds(bed), 1)) addField(town, bed, use);
}

/** A pond under trees. */
function layPark(town: Town, block: Bounds): void {
  const { x, y, w, h } = rect(block);
  town.map.fill(grown(block, -1), 'F', '.');
  const pond = { x: x + (w >> 1) - 3, y: y + (h >> 1) - 2, w: 6, h: 4 };
  town.map.fill(grown(bounds(pond), 1), '.', 'F');
  town.map.fill(bounds(pond), 'w', '.');
  town.map.fill({ x0: pond.x + 1, x1: pond.x + 4, y0: pond.y - 1, y1: pond.y + 4 }, 'w', '.');
}

const LOCAL = ['shop', 'teahouse', 'school', 'clinic', 'apartment', 'post_office', 'granary'];

/** Fills one block with homes; `away` counts the blocks between it and the centre. */
function layBlock(town: Town, block: Bounds, away: number, kind: 'manor' | 'main' | 'quiet', dice: Dice): void {
  if (away > 2 && dice.chance(0.2))
    addOfficial(town, dice.pick(LOCAL), { x: block.x0, y: block.y0, w: 8, h: 7 }, 'north');
  const { w, h } = rect(block);
  const parts = [block];
  // A broad block gets a lane through it.
  const x = ((block.x0 + block.x1) >> 1) + dice.int(-1, 1);
  const lane = { ...block, x0: x, x1: x + 1 };
  if (w > 19 && h < 21 && kind !== 'manor' && isOpen(town, lane)) {
    pave(town, lane);
    parts.splice(0, 1, { ...block, x1: x - 1 }, { ...block, x0: x + 2 });
  }
  for (const part of parts) {
    for (const facing of ['south', 'north', 'east', 'west'] as const) {
      const zone = kind === 'main' && dice.chance(0.3) ? 'commercial' : 'residential';
      line(town, part, facing, dice, zone, kind === 'manor');
    }
    greenCourt(town, part, dice);
  }
  addDistrict(town, kind === 'manor' ? 'manor' : 'residential', block);
}

export function layHomes(town: Town, dice: Dice): void {
  const { blocks, centre } = town.plan;
  for (const [c, column] of blocks.entries())
    for (const [r, block] of column.entries()) {
      const aside = Math.abs(c - centre.avenue - 0.5) - 0.5;
      const along = Math.abs(r - centre.street - 0.5) - 0.5;
      const away = Math.max(aside, along);
      // The four blocks around the centre are public ground.
      if (away === 0) continue;
      const corner = c === centre.avenue + 2 && r === centre.street + 2;
      if (corner || (away > 2 && dice.chance(0.07))) {
        layPark(town, block);
        continue;
      }
      const manor = away === 1 && c < centre.avenue && r === centre.street;
      layBlock(town, block, away, manor ? 'manor' : aside === 0 || along === 0 ? 'main' : 'quiet', dice);
    }
  growYards(town);
  keepAnimals(town);
  buildOne(town);
}

/** A barracks or stable in the back corner of a plot. */
function addAnnex({ x, y, w, h, facing, building }: Plot, id: string, level: number, size: number): void {
  const place = { x: facing === 'west' ? x + w - size : x, y: facing === 'north' ? y + h - size : y, w: size, h: size };
  building!.annexes = [{ id, level, facing, building: false, ...place }];
}

function keepAnimals(town: Town): void {
  const manors = town.plots.filter(({ w, h, building }) => w > 5 && h > 5 && building?.level === 4);
  for (const [i, id] of ['barracks', 'horse_stable', 'elephant_shed'].entries())
    if (manors[i]) addAnnex(manors[i], id, 2 + i, 3);
}

/** Fruit trees behind some houses. */
function growYards(town: Town): void {
  for (const plot of town.plots) {
    if (!plot.building?.yardFields) continue;
    town.fields.push({
      id: `y-${plot.id}-0`,
      x: plot.x,
      y: plot.y,
      w: 1,
      h: 1,
      ground: 'orchard',
      yardKind: 'orchard',
      crop: { seedId: 'mango_seed', stage: 'fruiting', growth: 1 },
      lease: null,
    });
  }
}

/** One house stands in scaffolding, near the square. */
function buildOne(town: Town): void {
  const { avenues, streets, centre } = town.plan;
  const x = avenues[centre.avenue]!.a;
  const y = streets[centre.street]!.a;
  const away = (plot: Plot) => Math.abs(plot.x - x) + Math.abs(plot.y - y);
  const [mine, site] = town.plots.filter((plot) => plot.building?.level === 2).sort((a, b) => away(a) - away(b));
  if (mine) {
    Object.assign(mine, { mine: true, owner: { key: ME, petName: MY_NAME } });
    addAnnex(mine, 'barracks', 3, 2);
  }
  if (!site) return;
  const times = { startedAt: iso(town.born - 1_800_000), endsAt: iso(town.born + 3_600_000) };
  Object.assign(site.building!, { state: 'building', toLevel: 3, ...times });
  town.jobs.push({ id: 'job-build', kind: 'build', icon: 'build', x: site.x + 2, y: site.y + 2, ...times });
}
