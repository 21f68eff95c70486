/*
 * Builds the sample town once per size and checks the finished result from several sides: the
 * chunk messages, the ids, the ground under each record, the kinds of houses and the ways to
 * doors. The town, its `Ways` and the market are made while the tests are being collected and are
 * shared by the whole block. The tests only read them, so they can run in any order or alone. Most
 * checks collect the offenders into a list and compare it with an empty one, so that a failure
 * names them.
 */
import { describe, expect, it } from 'vitest';
import { middle } from './plan.ts';
import type { Spot } from './records.ts';
import { bounds } from './tiles.ts';
import { buildTown, SIZES, type TownSize } from './town.ts';
import { Ways } from './ways.ts';
import { chunksIn } from './wire.ts';

describe.each(Object.keys(SIZES) as TownSize[])('the %s sample town', (size) => {
  // Seed and birth time are fixed, so a failing run can be repeated with the same town.
  const town = buildTown(size, 7, 1_800_000_000_000);
  const { map } = town;
  const ways = new Ways(town);
  const market = town.officials.find((official) => official.kind === 'market')!;

  it('answers every chunk, and the chunks hold the whole town once', () => {
    // The request covers the whole map. Rows are asked for explicitly, because without that flag a
    // chunk carries only their hash.
    const { chunks } = chunksIn(town, { x0: 0, y0: 0, x1: map.width - 1, y1: map.height - 1 }, true, town.born);
    let tiles = 0;
    const counts = { plots: 0, fields: 0, stalls: 0, nodes: 0 };
    for (const chunk of chunks as ({ w: number; h: number; rows: string[] } & Record<
      keyof typeof counts,
      object[]
    >)[]) {
      expect(chunk.rows).toHaveLength(chunk.h);
      for (const row of chunk.rows) {
        // A run is an optional number and one letter. `matchAll` skips what does not fit, such as
        // digits at the end of a row, so the joined runs are compared with the row to show that
        // nothing was skipped.
        const runs = [...row.matchAll(/(\d*)(\D)/g)];
        expect(runs.map((run) => run[0]).join('')).toBe(row);
        // A single tile is written without a number, which counts as 1: "12.3=#" gives 12 + 3 + 1
        // = 16.
        const length = runs.reduce((sum, [, n]) => sum + Number(n || 1), 0);
        expect(length).toBe(chunk.w);
        tiles += length;
      }
      for (const list of Object.keys(counts) as (keyof typeof counts)[]) counts[list] += chunk[list].length;
    }
    expect(tiles).toBe(map.width * map.height);
    const { plots, fields, stalls, nodes } = town;
    // A chunk lists a record by its top-left tile, so a plot that reaches across a chunk border
    // must still be counted once.
    expect(counts).toEqual({ plots: plots.length, fields: fields.length, stalls: stalls.length, nodes: nodes.length });
  });

  it('gives every id once', () => {
    const { officials, plots, fields, stalls, nodes, gates, teleports, districts, regions } = town;
    for (const list of [officials, plots, fields, stalls, nodes, gates, teleports, districts, regions]) {
      const ids = list.map(({ id }) => id);
      // Keeps the second and later uses of an id. Ids must be unique within their own list; the
      // same id in two lists passes.
      expect(ids.filter((id, i) => ids.indexOf(id) !== i)).toEqual([]);
    }
  });

  it('stands on its own ground, not on roads, water or its neighbours', () => {
    // Records without a size, such as single-tile ones, count as 1 by 1. A rectangle that reaches
    // off the map is astray too, since `only` fails there.
    const astray = (list: { id: string; x: number; y: number; w?: number; h?: number }[], ground: string) =>
      list
        .filter(({ x, y, w = 1, h = 1 }) => !map.only(bounds({ x, y, w, h }), ground))
        .map(({ id, x, y }) => [id, x, y]);
    // Fields with a `yardKind` lie on plot ground, all others on farm ground.
    const yards = town.fields.filter((field) => field.yardKind);
    expect(astray(town.officials, 'O')).toEqual([]);
    expect(astray(town.plots, 'P')).toEqual([]);
    expect(astray(yards, 'P')).toEqual([]);
    expect(
      astray(
        town.fields.filter((field) => !field.yardKind),
        'f',
      ),
    ).toEqual([]);
    expect(astray(town.stalls, 'O.')).toEqual([]);
    const atSea = town.nodes.filter(({ kind }) => ['fish_spot', 'sea_spot', 'wreck'].includes(kind));
    expect(astray(atSea, '~p')).toEqual([]);
    expect(
      astray(
        town.nodes.filter((node) => !atSea.includes(node)),
        '.FMc',
      ),
    ).toEqual([]);
    // The letters cannot show two houses on the same tiles, so each tile is claimed here. The
    // market is left out, so a house on its ground is not reported.
    const taken = new Set<string>();
    const twice: string[] = [];
    for (const { id, x, y, w, h } of [...town.officials.filter(({ kind }) => kind !== 'market'), ...town.plots])
      for (let ty = y; ty < y + h; ty++)
        for (let tx = x; tx < x + w; tx++) {
          // A set compares objects by identity, so the tile is kept as text.
          const tile = `${tx},${ty}`;
          if (taken.has(tile)) twice.push(`${id} at ${tile}`);
          taken.add(tile);
        }
    expect(twice).toEqual([]);
  });

  it('has a house of every kind and level', () => {
    // A workshop is known by its own field and a crystal by its id. The undefined entries that
    // this adds do no harm, as only wanted names are looked up.
    const kinds = new Set(
      town.officials.flatMap(({ id, kind, workshop }) => [kind, workshop, /crystal/.exec(id)?.[0]]),
    );
    const wanted =
      'hall temple pagoda shop teahouse post_office school clinic apartment depot granary stable watchtower board ' +
      'market market_board festival_square parade_ground fish_market lighthouse fisher_hut lumber_hut farm_office ' +
      'mine_cave crystal smelter carpentry kitchen weaving kiln shipyard';
    expect(wanted.split(' ').filter((kind) => !kinds.has(kind))).toEqual([]);
    // A plot without a building counts as level 0, so the town needs an empty plot as well as all
    // four levels.
    const levels = new Set(town.plots.map(({ building }) => building?.level ?? 0));
    expect([...levels].sort()).toEqual([0, 1, 2, 3, 4]);
    expect(town.plots.filter(({ mine }) => mine)).toHaveLength(1);
    expect(town.plots.filter(({ building }) => building?.state === 'building')).toHaveLength(1);
  });

  it('leads from every gate to the market by road alone', () => {
    const paved = (spot: Spot) => '=GbO'.includes(map.at(spot.x, spot.y)!);
    for (const gate of town.gates) {
      const way = ways.find(
        { x: middle({ a: gate.x, b: gate.x + gate.w - 1 }), y: gate.y + (gate.h >> 1) },
        market.door,
      )!;
      expect(way, gate.id).toBeDefined();
      // A way holds only its corners, so the tiles between them are filled in here. From (10,4) to
      // (10,7) there are 3 steps, which visit y = 4, 5, 6 and 7.
      for (let i = 1; i < way.length; i++) {
        const a = way[i - 1]!;
        const b = way[i]!;
        const steps = Math.abs(b.x - a.x) + Math.abs(b.y - a.y);
        for (let k = 0; k <= steps; k++) {
          const spot = { x: a.x + ((b.x - a.x) * k) / steps, y: a.y + ((b.y - a.y) * k) / steps };
          expect(paved(spot), `${gate.id} at ${spot.x},${spot.y}`).toBe(true);
        }
      }
    }
  });

  it('has a way to every door', () => {
    // Plots are tried only in the small town. They have their top-left tile as target, which
    // `Ways` closes, so `near` has to find an open tile beside them.
    const doors = [
      ...town.officials.filter(({ enterable }) => enterable).map(({ id, door }) => ({ id, at: door })),
      ...(size === 'small' ? town.plots.map((plot) => ({ id: plot.id, at: plot })) : []),
    ];
    const shut = doors.filter(({ at }) => {
      const spot = ways.near(at);
      return !spot || !ways.find(spot, market.door);
    });
    expect(shut).toEqual([]);
  });
});
