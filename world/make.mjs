// node world/make.mjs: writes countries.json, the outlines for the host's world map.
// natural-earth.json holds the countries of Natural Earth 5 at 1:110 million, which is in the public domain
// (naturalearthdata.com): its order, its names and six decimals of its coordinates.
import { readFileSync, writeFileSync } from 'node:fs';

const at = (name) => new URL(name, import.meta.url);

/** Where the most spoken language is not the one that a country writes its name in. */
const LANGUAGE = { BY: 'be', GH: 'en', KZ: 'kk', NA: 'en', NE: 'fr', SN: 'fr', SS: 'en' };

/** Names that the platform lacks, or knows only as the neighbours say them. */
const ENDONYM = {
  ATA: 'Antarctica',
  CYN: 'Kuzey Kıbrıs',
  KOS: 'Kosova',
  PRK: '조선',
  PSX: 'فلسطين',
  RWA: 'Rwanda',
  SOL: 'Soomaaliland',
};

function endonym({ adm0_a3: id, iso_a2: region }) {
  if (ENDONYM[id]) return ENDONYM[id];
  const language = LANGUAGE[region] ?? new Intl.Locale(`und-${region}`).maximize().baseName;
  return new Intl.DisplayNames(language, { type: 'region', fallback: 'none' }).of(region);
}

const area = (ring) => Math.abs(ring.slice(1).reduce((sum, [x, y], i) => sum + ring[i][0] * y - x * ring[i][1], 0));

/** How far a point lies from a ring's edge, negative outside. */
function depth(ring, x, y) {
  let inside = false;
  let nearest = Number.POSITIVE_INFINITY;
  for (const [i, [bx, by]] of ring.entries()) {
    if (i === 0) continue;
    const [ax, ay] = ring[i - 1];
    if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) inside = !inside;
    const [dx, dy] = [bx - ax, by - ay];
    const share = Math.max(0, Math.min(1, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy || 1)));
    nearest = Math.min(nearest, Math.hypot(ax + share * dx - x, ay + share * dy - y));
  }
  return inside ? nearest : -nearest;
}

/** Where a country's name stands: on its largest piece of land, in the middle of that where the source has it at sea. */
function labelPlace({ label_x: x, label_y: y, polygons }) {
  const [land] = polygons.map(([outer]) => outer).sort((a, b) => area(b) - area(a));
  if (depth(land, x, y) > 0) return [x, y];
  const [xs, ys] = [land.map(([lon]) => lon), land.map(([, lat]) => lat)];
  const [left, low] = [Math.min(...xs), Math.min(...ys)];
  const [wide, high] = [Math.max(...xs) - left, Math.max(...ys) - low];
  let best = [x, y];
  let deepest = 0;
  for (let i = 1; i < 60; i++)
    for (let j = 1; j < 60; j++) {
      const place = [left + (wide * i) / 60, low + (high * j) / 60].map((value) => Number(value.toFixed(6)));
      const deep = depth(land, ...place);
      if (deep > deepest) [best, deepest] = [place, deep];
    }
  return best;
}

const countries = JSON.parse(readFileSync(at('natural-earth.json'), 'utf8')).map((country) => {
  const [lon, lat] = labelPlace(country);
  return {
    id: country.adm0_a3,
    name: country.name_zh,
    en: country.name_en,
    endonym: endonym(country),
    lon,
    lat,
    // A polygon's further rings are holes: other countries lie there, with outlines of their own.
    rings: country.polygons.map(([outer]) => outer),
  };
});
writeFileSync(at('countries.json'), `[\n${countries.map((country) => JSON.stringify(country)).join(',\n')}\n]\n`);
