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

const countries = JSON.parse(readFileSync(at('natural-earth.json'), 'utf8')).map((country) => ({
  id: country.adm0_a3,
  name: country.name_zh,
  en: country.name_en,
  endonym: endonym(country),
  lon: country.label_x,
  lat: country.label_y,
  // A polygon's further rings are holes: other countries lie there, with outlines of their own.
  rings: country.polygons.map(([outer]) => outer),
}));
writeFileSync(at('countries.json'), `[\n${countries.map((country) => JSON.stringify(country)).join(',\n')}\n]\n`);
