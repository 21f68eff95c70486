/** The public heart of the town: square and hall, temple, market, craftsmen, and the houses of the main streets. */

import type { Dice } from './dice.ts';
import { LEGIONS, PET_NAMES, PLACE_NAMES } from './names.ts';
import { addField, addOfficial, findRoom } from './place.ts';
import type { District, Facing, Stall, Town } from './records.ts';
import { iso } from './records.ts';
import { pave } from './streets.ts';
import { type Bounds, bounds, rect } from './tiles.ts';

export function addDistrict(town: Town, kind: string, ...areas: Bounds[]): District {
  const known = town.districts.find((district) => district.kind === kind);
  if (known) {
    known.bounds.push(...areas);
    return known;
  }
  const district: District = { id: kind, kind, name: PLACE_NAMES[kind]!, bounds: areas };
  town.districts.push(district);
  return district;
}

/** The paved square with the town hall on its north side. */
function laySquare(town: Town, block: Bounds): void {
  town.map.fill(block, 'O');
  const { x, y, w } = rect(block);
  addOfficial(town, 'hall', { x: x + ((w - 12) >> 1), y: y + 1, w: 12, h: 10 }, 'south');
  for (const [i, board] of ['board', 'market_board'].entries())
    addOfficial(town, board, { x: block.x1, y: block.y1 - 4 - 5 * i, w: 1, h: 3 }, 'west');
  town.teleports.push({
    id: 'teleport-main',
    kind: 'main',
    x: block.x1 - 5,
    y: block.y1 - 3,
    name: PLACE_NAMES.square!,
  });
  addDistrict(town, 'square', { ...block, x0: block.x0 - 5, y1: block.y1 + 5 });
}

/** The temple faces the main street; pagodas behind it, lotus ponds on its lawn. */
function layTemple(town: Town, block: Bounds): void {
  const { x0, y0, x1, y1 } = block;
  const temple = { x: x0 + 2, y: y0 + 6, w: 12, h: 10 };
  const court = { x0: x0 + 2, y0: temple.y + temple.h, x1: x0 + 13, y1 };
  town.map.fill(court, 'O');
  for (const pagoda of [
    { x: x0 + 2, y: y0 + 1, w: 4, h: 4 },
    { x: x0 + 15, y: y0, w: 7, h: 7 },
  ])
    addOfficial(town, 'pagoda', pagoda, 'south');
  addOfficial(town, 'temple', temple, 'south');
  // The lawn to the east of the temple stays free: a lotus pond belongs there.
  for (const y of [y1 - 3, y1 - 8])
    if (y > temple.y + 7 + 1)
      addField(town, { x: x0 + 15, y, w: Math.min(7, x1 - x0 - 15), h: 3 }, 'pond', lotus(town));
  addDistrict(town, 'temple', block);
}

const lotus = (town: Town) => ({
  owner: { key: 'monks', petName: PLACE_NAMES.temple!.th, mine: false },
  until: iso(town.born + 30 * 86_400_000),
  seedId: 'lotus_seed',
  stage: 'ripe',
  growth: 240,
  growMinutes: 240,
  ripeAt: iso(town.born - 3_600_000),
});

const LANES = ['food', 'general', 'tool', 'material', 'furniture'];

/** The market: a gate on the main street, a lane through the middle and cross lanes with stalls on both sides. */
function layMarket(town: Town, block: Bounds, dice: Dice): void {
  const area = { x0: block.x0 + 1, y0: block.y0, x1: block.x1 - 1, y1: block.y1 - 1 };
  const mid = (area.x0 + area.x1 + 1) >> 1;
  const lanes: { lane: string; rect: Bounds }[] = [];
  for (let y = area.y0 + 6; y + 4 <= area.y1; y += 5)
    lanes.push({
      lane: LANES[lanes.length % LANES.length]!,
      rect: { x0: area.x0 + 1, x1: area.x1 - 1, y0: y, y1: y + 2 },
    });
  const last = lanes.at(-1)!.rect;
  const spine = { x0: mid - 2, x1: mid + 1, y0: area.y0, y1: last.y1 };
  const market = addOfficial(town, 'market', rect(area), 'north', {
    enterable: false,
    layout: { gate: { ...spine, y1: area.y0 + 3 }, square: { ...spine, y0: area.y0 + 4 }, streets: lanes },
  });
  market.door = { x: mid, y: area.y0 - 1 };
  for (const { lane, rect: street } of lanes)
    for (const side of ['south', 'north'] as const) {
      const y = side === 'south' ? street.y0 - 1 : street.y1 + 1;
      for (let x = street.x0; x <= street.x1; x += 2)
        if (x < spine.x0 - 1 || x > spine.x1 + 1) addStall(town, x, y, side, lane, dice);
    }
  addDistrict(town, 'market', block);
}

export function addStall(town: Town, x: number, y: number, facing: Facing, lane: string, dice: Dice): void {
  const fate = dice.unit();
  const status: Stall['status'] = fate < 0.2 ? 'free' : fate < 0.45 ? 'npc' : 'rented';
  const seller = dice.int(0, PET_NAMES.length - 1);
  town.stalls.push({
    id: `stall-${town.stalls.length + 1}`,
    x,
    y,
    facing,
    lane,
    status,
    npc: status === 'npc',
    owner: status === 'rented' ? { key: `seller-${seller}`, petName: PET_NAMES[seller]! } : null,
    ...(status === 'rented' && { until: iso(town.born + 86_400_000) }),
  });
}

/**
 * Workshops with yards behind them. Those that need fire stand along a lane, their yards at the avenue; two more face
 * the streets in the north and south, back to back.
 */
function layCrafts(town: Town, block: Bounds): void {
  const { x0, x1, y0, y1 } = block;
  const [yard, deep, broad] = [6, 6, 7];
  const east = x1 - broad + 1;
  pave(town, { x0: x0 + yard + deep, x1: east - 1, y0, y1 });
  const pitch = (y1 - y0 + 2) / 3;
  for (const [i, workshop] of ['smelter', 'kitchen', 'kiln'].entries()) {
    const place = { x: x0 + yard, y: y0 + Math.floor(i * pitch), w: deep, h: broad };
    addOfficial(town, 'workshop', place, 'east', { workshop });
  }
  addOfficial(town, 'workshop', { x: east, y: y0, w: broad, h: deep }, 'north', { workshop: 'carpentry' });
  addOfficial(town, 'workshop', { x: east, y: y1 - deep + 1, w: broad, h: deep }, 'south', { workshop: 'weaving' });
  addDistrict(town, 'crafts', block);
}

/**
 * The houses of public use along the main streets: which block (counted from the centre, without a middle one),
 * which of its sides they front, how broad and how deep they are, and how much pavement lies before them.
 */
const FRONTS: [kind: string, column: number, row: number, side: Facing, broad: number, deep: number, court: number][] =
  [
    ['school', -1, -2, 'east', 10, 8, 3],
    ['clinic', 1, -2, 'west', 7, 7, 2],
    ['post_office', 1, -2, 'west', 7, 7, 2],
    ['festival_square', -1, 2, 'east', 12, 12, 0],
    ['teahouse', 1, 2, 'west', 7, 7, 3],
    ['shop', 1, 2, 'west', 7, 7, 1],
    ['depot', 2, 1, 'north', 12, 14, 0],
    ['granary', -2, 1, 'north', 8, 7, 2],
    ['stable', -2, -1, 'south', 10, 8, 0],
    ['apartment', 2, -1, 'south', 10, 8, 0],
  ];

function layFronts(town: Town): void {
  const { blocks, centre } = town.plan;
  for (const [kind, column, row, side, broad, built, court] of FRONTS) {
    const deep = built + court;
    const block =
      blocks[centre.avenue + (column < 0 ? column + 1 : column)]?.[centre.street + (row < 0 ? row + 1 : row)];
    if (!block) continue;
    const upright = side === 'east' || side === 'west';
    const w = upright ? deep : broad;
    const h = upright ? broad : deep;
    const strip = {
      x0: side === 'east' ? block.x1 - w + 1 : block.x0,
      x1: side === 'west' ? block.x0 + w - 1 : block.x1,
      y0: side === 'south' ? block.y1 - h + 1 : block.y0,
      y1: side === 'north' ? block.y0 + h - 1 : block.y1,
    };
    const ground = findRoom(town, strip, w, h);
    if (!ground) continue;
    town.map.fill(bounds(ground), 'O');
    const place = {
      x: ground.x + (side === 'west' ? court : 0),
      y: ground.y + (side === 'north' ? court : 0),
      w: upright ? built : broad,
      h: upright ? broad : built,
    };
    addOfficial(town, kind, place, side);
    if (kind === 'depot') addDistrict(town, 'depot', bounds(place));
  }
}

export function layQuarters(town: Town, dice: Dice): void {
  const { blocks, centre } = town.plan;
  const { avenue: c, street: r } = centre;
  layTemple(town, blocks[c]![r]!);
  laySquare(town, blocks[c + 1]![r]!);
  layMarket(town, blocks[c]![r + 1]!, dice);
  layCrafts(town, blocks[c + 1]![r + 1]!);
  layFronts(town);
}

export const legionOf = (dice: Dice) => (dice.chance(0.6) ? dice.pick(LEGIONS) : undefined);
