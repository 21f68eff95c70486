/** The sea before the town as the server knows it: a chart of its own with islands, a port and fishing grounds. */

import { tileHash, valueNoise } from '../../tovaro-3d/core/random.ts';
import { createSeaGrid, type SeaGrid } from '../../tovaro-3d/scenes/sea/chart/grid.ts';
import { createRouter, type SeaRouter } from '../../tovaro-3d/scenes/sea/chart/router.ts';
import type { Name, Spot } from './records.ts';
import { type Bounds, bounds, type Rect, TileMap } from './tiles.ts';

/** Deep and shallow water, pier, beach, grass, forest, rock, path, reef, wreck, mainland, building. */
type SeaTile = 'D' | '~' | 'P' | 'b' | '.' | 'T' | 'M' | '=' | 'r' | 'x' | 'L' | 'O';

interface Island {
  id: string;
  kind: string;
  name: Name;
  cx: number;
  cy: number;
  bounds: Bounds;
  zone: string;
  landing: Spot & { boatX: number; boatY: number };
  building?: Rect & { door: Spot };
  discovered: boolean;
}

type Place = Spot & { id: string; zone: string };

export interface Sea {
  map: TileMap<SeaTile>;
  zones: { id: string; name: Name; center: Spot; ring: [number, number]; locked: boolean }[];
  islands: Island[];
  fishingSpots: Place[];
  wrecks: Place[];
  nodes: (Spot & { id: string; kind: string; region: string })[];
  port: Spot & { pier: Bounds; berths: (Rect & { id: string; kind: string })[] };
  /** Plans courses around its land. */
  router: SeaRouter;
}

const SIZE = 640;
const PORT: Spot = { x: 600, y: 320 };
const PIER: Bounds = { x0: 589, y0: 319, x1: 613, y1: 321 };

const name = (zh: string, en: string, th: string): Name => ({ zh, en, th });
/**
 * A larger scale stretches the pattern over more tiles. k goes into the hash, so shoreline, woods
 * and coast each pass their own number to vary independently of one another.
 */
const smooth = (x: number, y: number, scale: number, k: number) =>
  valueNoise(x / scale, y / scale, (a, b) => tileHash(a, b, k));

interface Shape {
  id: string;
  kind: string;
  name: Name;
  x: number;
  y: number;
  rx: number;
  ry: number;
  /** How far from the middle woods reach, and rocks. */
  woods: number;
  rocks: number;
  /** What grows and lies there. */
  nodes: string[];
  built?: boolean;
  discovered?: boolean;
}

const ISLANDS: Shape[] = [
  {
    id: 'rain',
    kind: 'rainforest',
    name: name('雨林岛', 'Rainforest Island', 'เกาะป่าฝน'),
    x: 470,
    y: 372,
    rx: 30,
    ry: 23,
    woods: 0.78,
    rocks: 0.14,
    nodes: ['hardwood_tree', 'hardwood_tree', 'berry_bush', 'tree', 'stone_quarry', 'beach'],
  },
  {
    id: 'light',
    kind: 'lighthouse',
    name: name('灯塔岛', 'Lighthouse Island', 'เกาะประภาคาร'),
    x: 528,
    y: 268,
    rx: 13,
    ry: 11,
    woods: 0,
    rocks: 0.2,
    built: true,
    discovered: true,
    nodes: ['stone_quarry', 'fish_spot', 'beach'],
  },
  {
    id: 'cove',
    kind: 'pirate_cove',
    name: name('海盗湾', 'Pirate Cove', 'อ่าวโจรสลัด'),
    x: 396,
    y: 214,
    rx: 20,
    ry: 16,
    woods: 0.5,
    rocks: 0.3,
    nodes: ['pirate_cache', 'tree', 'beach'],
  },
];

/**
 * The limit of 160 has to match the rings in laySea, where sea_near ends and sea_mid begins. The
 * lighthouse island lies about 89 tiles from the port and is near; the cove lies about 230 away
 * and is in the middle sea. Nothing is ever put into sea_far here.
 */
const zoneOf = ({ x, y }: Spot) => (Math.hypot(x - PORT.x, y - PORT.y) < 160 ? 'sea_near' : 'sea_mid');

/**
 * Paints one island onto the shared map and returns its records. The ground comes first, since the
 * landing is found by reading the painted tiles; then the path, then the building on top of it.
 */
function layIsland(map: TileMap<SeaTile>, shape: Shape): Pick<Sea, 'nodes'> & { island: Island } {
  const { id, kind, x: cx, y: cy, rx, ry, woods, rocks, built } = shape;
  const area = { x0: cx - rx - 8, y0: cy - ry - 8, x1: cx + rx + 8, y1: cy + ry + 8 };
  for (let y = area.y0; y <= area.y1; y++)
    for (let x = area.x0; x <= area.x1; x++) {
      // The distance from the middle, with 1 on the edge of the ellipse, shifted by noise so that
      // the shore wanders. At x 500, y 372 the rain island measures exactly 1: noise of 0.7 makes
      // it 1.08, shallow water, and noise of 0.3 makes it 0.92, beach.
      const out = Math.hypot((x - cx) / rx, (y - cy) / ry) + 0.4 * (smooth(x, y, 7, 5) - 0.5);
      if (out > 1.25) continue;
      // The cases run from the outside in and the first match wins. Rocks are tested before woods,
      // so the lighthouse island with woods 0 gets no trees even where noise pushes the value
      // below 0.
      if (out > 1) map.set(x, y, out > 1.12 && tileHash(x, y, 6) > 0.975 ? 'r' : '~');
      else if (out > 0.85) map.set(x, y, 'b');
      else if (out < rocks) map.set(x, y, 'M');
      else map.set(x, y, out < woods && smooth(x, y, 4, 7) > 0.25 ? 'T' : '.');
    }
  // Three by three tiles around the middle, cx - 1 to cx + 1, which puts the door at cx + 2, the
  // first tile of the path outside the east wall.
  const building = built ? { x: cx - 1, y: cy - 1, w: 3, h: 3 } : undefined;
  // A path runs from the middle to the shore that faces the port.
  let x = cx;
  // Walks east until the next tile is water; a missing tile counts as deep, which ends the walk at
  // the edge of the map. x is then the last tile before the water, where one lands, and the boat
  // lies at x + 1.
  while (!'~D'.includes(map.at(x + 1, cy) ?? 'D')) x++;
  map.fill({ x0: cx, y0: cy, x1: x - 1, y1: cy }, '=', '.TMb');
  if (building) map.fill(bounds(building), 'O');
  const island: Island = {
    id,
    kind,
    name: shape.name,
    cx,
    cy,
    zone: zoneOf(shape),
    discovered: shape.discovered ?? false,
    bounds: { x0: cx - rx, y0: cy - ry, x1: cx + rx, y1: cy + ry },
    landing: { x, y: cy, boatX: x + 1, boatY: cy },
    ...(building && { building: { ...building, door: { x: cx + 2, y: cy } } }),
  };
  // The nodes stand evenly spaced on an ellipse, starting at 1.2 radians. Beach and fishing nodes
  // sit far out at 0.84, just inside the 0.85 where the beach begins, the others at 0.52. The
  // first of the rain island's six nodes lands on 476, 383.
  const nodes = shape.nodes.map((what, i) => {
    const turn = 1.2 + (2 * Math.PI * i) / shape.nodes.length;
    const far = what === 'beach' || what === 'fish_spot' ? 0.84 : 0.52;
    const at = { x: Math.round(cx + far * rx * Math.cos(turn)), y: Math.round(cy + far * ry * Math.sin(turn)) };
    return { id: `${id}-${i}`, kind: what, ...at, region: `isle_${id}` };
  });
  return { island, nodes };
}

function layPort(map: TileMap<SeaTile>): Sea['port'] {
  for (let y = 0; y < SIZE; y++) {
    // The land draws back from the port: with noise at 0.5 the coast is at 612 in the pier's row
    // and at 620 from 240 rows away onwards, where the second term is capped at 8.
    const coast = PIER.x1 - 1 + Math.round(5 * (smooth(0, y, 19, 8) - 0.5) + Math.min(8, Math.abs(y - PORT.y) / 30));
    map.fill({ x0: coast - 5, y0: y, x1: coast - 1, y1: y }, '~');
    map.fill({ x0: coast, y0: y, x1: SIZE - 1, y1: y }, 'L');
  }
  // Drawn after the coast, so that the pier covers the shallows and the land it runs into.
  map.fill(PIER, 'P');
  map.fill({ ...PIER, x0: PIER.x1 + 1, x1: SIZE - 1 }, '=');
  // Berths lie every three tiles, one row off the pier. The north row starts at 598 and leaves the
  // outer end to the cargo berth, which covers 588 to 590. Numbering goes north first: b01 to b05,
  // then b06 to b12.
  const north = [598, 601, 604, 607, 610].map((x) => ({ x, y: PIER.y0 - 1 }));
  const south = [592, 595, 598, 601, 604, 607, 610].map((x) => ({ x, y: PIER.y1 + 1 }));
  const berths = [...north, ...south].map((at, i) => {
    return { id: `b${String(i + 1).padStart(2, '0')}`, kind: 'player', ...at, w: 1, h: 1 };
  });
  berths.push({ id: 'cargo', kind: 'cargo', x: 588, y: 316, w: 3, h: 2 });
  return { ...PORT, pier: PIER, berths };
}

/**
 * Islands, port and wrecks must all be on the map before gridOf reads it, because the router plans
 * on that grid.
 */
export function laySea(): Sea {
  const map = new TileMap<SeaTile>(SIZE, SIZE, 'D');
  const laid = ISLANDS.map((shape) => layIsland(map, shape));
  const port = layPort(map);
  const place = (id: string, x: number, y: number): Place => ({ id, x, y, zone: zoneOf({ x, y }) });
  const wrecks = [place('wreck-1', 552, 392), place('wreck-2', 408, 300)];
  for (const { x, y } of wrecks) map.fill({ x0: x - 1, y0: y, x1: x + 1, y1: y }, 'x');
  // A ring holds the inner and outer distance from the port, so each zone starts where the one
  // before it ends.
  const zone = (id: string, title: Name, ring: [number, number], locked = false) => {
    return { id, name: title, center: PORT, ring, locked };
  };
  const grid = gridOf(map);
  return {
    map,
    zones: [
      zone('sea_near', name('近海', 'Near Sea', 'ทะเลใกล้'), [0, 160]),
      zone('sea_mid', name('中海', 'Middle Sea', 'ทะเลกลาง'), [160, 320]),
      zone('sea_far', name('远海', 'Far Sea', 'ทะเลไกล'), [320, 720], true),
    ],
    islands: laid.map(({ island }) => island),
    nodes: laid.flatMap(({ nodes }) => nodes),
    fishingSpots: [
      ...[place('spot-1', 572, 338), place('spot-2', 560, 300), place('spot-3', 541, 345), place('spot-4', 500, 310)],
      ...[place('spot-5', 430, 268), place('spot-6', 415, 396)],
    ],
    wrecks,
    port,
    router: createRouter(grid),
  };
}

/**
 * Hands the whole map over as a single piece from 0, 0, with one entry per row that covers its
 * full width.
 */
function gridOf(map: TileMap<SeaTile>): SeaGrid {
  const grid = createSeaGrid(SIZE, SIZE, SIZE);
  grid.put({ x0: 0, y0: 0, rows: Array.from({ length: SIZE }, (_, y) => map.runs(0, y, SIZE)) });
  return grid;
}
