/** The city as every layer reads it, made from the server's summary or taken from a host that prepared it. */

import { type Also, isRecord, list, numeric, type Outside, record, text, type Unread } from '../core/outside.ts';
import type { CityRecord, CitySummary } from '../records.ts';
import { MAX_SIDE, parseGrid } from './grid.ts';
import { located, readContents, records, rects, withKind } from './records.ts';
import type { CityModel } from './types.ts';

/** A city from its summary. One that comes in chunks starts blank. */
export function parseCity(summary: unknown): CityModel {
  const source = record<CitySummary>(summary);
  const city = record<CityRecord & Also<'nodes'>>(source.city);
  const { tiles, legend } = city;
  const frame = readFrame(city);
  const { width, height } = frame;
  const whole = Array.isArray(tiles) ? tiles.length > 0 : Boolean(tiles);
  const chunked = !whole && frame.chunkSize !== undefined;
  return {
    ...frame,
    grid: chunked ? Array<string>(height).fill(' '.repeat(width)) : parseGrid(tiles, legend, width, height),
    chunked,
    ver: { '*': Date.now() },
    ...(isRecord(legend) && { legend: legend as Record<string, string> }),
    ...readLandmarks(source, width, height),
    ...readContents({ ...source, nodes: source.nodes ?? city.nodes }, width, height),
  };
}

/** A city that the host has already brought into this form, with all that it may have left out. */
export function adoptCity(prepared: unknown): CityModel {
  const model = record<CityModel>(prepared);
  const frame = readFrame(model);
  const { width, height } = frame;
  const { legend, sea, legionBases, baseNodes } = model;
  return {
    ...frame,
    grid: list(model.grid).map((row) => text(row)),
    chunked: model.chunked === true,
    ver: { '*': 0, ...(record<Outside>(model.ver) as Record<string, number>) },
    ...(isRecord(legend) && { legend: legend as Record<string, string> }),
    ...(isRecord(sea) && { sea }),
    ...(legionBases !== undefined && { legionBases }),
    ...(baseNodes !== undefined && { baseNodes: located(model, 'baseNodes').map(withKind) }),
    ...readLandmarks(model, width, height),
    ...readContents(model, width, height),
  };
}

function readFrame(city: Unread<CityRecord>): Pick<CityModel, 'iso3' | 'theme' | 'width' | 'height' | 'chunkSize'> {
  const chunkSize = Math.floor(numeric(city.chunkSize) ?? 0);
  return {
    iso3: text(city.iso3),
    theme: text(city.theme) || 'thai',
    width: side(city, 'width'),
    height: side(city, 'height'),
    ...(chunkSize > 0 && { chunkSize }),
  };
}

function side(city: Unread<CityRecord>, name: 'width' | 'height'): number {
  const tiles = Math.floor(numeric(city[name]) ?? 0);
  if (tiles < 0 || tiles > MAX_SIDE) throw new RangeError(`"${name}" is out of range`);
  return tiles;
}

/** What only a new summary changes. */
function readLandmarks(source: Unread<CitySummary>, width: number, height: number) {
  return {
    regions: records(source, 'regions'),
    boats: records(source, 'boats'),
    teleports: located(source, 'teleports'),
    gates: records(source, 'gates'),
    districts: records(source, 'districts'),
    officials: rects(source, 'officials', width, height).map(withKind),
  };
}
