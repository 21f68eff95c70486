/**
 * The words of the town. Each visible text is written in the program as its Chinese source text and looked up
 * when it is drawn, so that a change of language or an override from the host shows with the next drawing.
 */

import { isRecord, localText, lookup, type Outside, sameData } from '../../core/outside.ts';
import type { Lang } from '../../model/types.ts';
import { battleWords } from './battle-words.ts';
import { craftWords } from './craft-words.ts';
import { marketWords, tradeWords } from './room-words.ts';
import { roomWords, worldWords } from './words.ts';

export { fitLine, fitText, graphemes, letterSpacing, writeLine } from './fit.ts';

/** Chinese source text → English, Thai and perhaps Burmese. An empty text counts as missing. */
export type TextTable = Readonly<Record<string, readonly [en: string, th: string, my?: string]>>;

interface Language {
  /** What the tags of a phone's settings begin with. */
  tags: readonly string[];
  /** Its place in a row of the tables; the source text has none. */
  column: 0 | 1 | 2 | null;
  /** What its players read where a text is missing, likeliest first. */
  else: readonly Lang[];
}

/** A new language begins with its row; a tag that none knows means the first. */
export const LANGUAGES: Readonly<Record<Lang, Language>> = {
  zh: { tags: ['zh'], column: null, else: ['en'] },
  en: { tags: ['en'], column: 0, else: ['zh'] },
  th: { tags: ['th'], column: 1, else: ['zh', 'en'] },
  my: { tags: ['my', 'bur'], column: 2, else: ['en', 'zh'] },
};
const LANGS = Object.keys(LANGUAGES) as Lang[];

const WORDS = { ...roomWords, ...worldWords, ...marketWords, ...tradeWords, ...battleWords, ...craftWords };

/** All that the view itself says: a text without a row does not compile. `Extract` keeps the compiler's answer short. */
export type Word = Extract<keyof typeof WORDS, string>;

const dictionary = new Map<string, TextTable[string]>();
/** The host's own words. */
const overrides = new Map(LANGS.map((lang) => [lang, new Map<string, string>()]));
const listeners = new Set<(lang: Lang) => void>();
let current: Lang = 'zh';

/** Adds rows to the dictionary; a later row replaces an earlier one with the same source text. */
export function addDict(table: TextTable): void {
  for (const [source, row] of Object.entries(table)) dictionary.set(source, row);
}

addDict(WORDS);

export function curLang(): Lang {
  return current;
}

/** A name from the host, which is a text or one text per language, as the player reads it. */
export function localName(name: unknown, fallback = '', lang: string = current): string {
  return localText(name, [lang, ...lookup(LANGUAGES, lang, LANGUAGES.th).else], fallback);
}

/** Takes a language tag such as "th-TH"; tells whether the language changed. */
export function setLang(tag: unknown): boolean {
  const lang = readTag(tag);
  if (lang === current) return false;
  current = lang;
  notify();
  return true;
}

function readTag(tag: unknown): Lang {
  const word = typeof tag === 'string' ? tag.toLowerCase() : '';
  return LANGS.find((lang) => LANGUAGES[lang].tags.some((begin) => word.startsWith(begin))) ?? LANGS[0]!;
}

/** Calls back after every change of language or words. Gives the function that ends it. */
export function onLang(callback: (lang: Lang) => void): () => void {
  listeners.add(callback);
  return () => listeners.delete(callback);
}

function notify(): void {
  for (const callback of [...listeners]) {
    try {
      callback(current);
    } catch {
      // One label that cannot redraw must not keep the others in the old language.
    }
  }
}

/** The text in the current language; Chinese where nobody has translated it. */
export function T(source: Word): string {
  return translate(source);
}

/** The text in the current language for one from outside, which may be none of ours. */
export function translate(source: string): string {
  for (const lang of spoken()) {
    const { column } = LANGUAGES[lang];
    const word = overrides.get(lang)!.get(source) ?? (column !== null && dictionary.get(source)?.[column]);
    if (word) return word;
  }
  return source;
}

/** The languages whose words can be on the screen: whoever reads Chinese before another one gets the source text. */
function spoken(): Lang[] {
  const others = LANGUAGES[current].else;
  return [current, ...(current === 'zh' ? [] : others.slice(0, others.indexOf('zh')))];
}

/** What a template names: by words, or a list for "{0}" to "{9}". */
type Values = Readonly<Record<string, unknown>> | readonly unknown[];

/** `T` of a template, with the values in the places of their names. A number without a value leaves nothing. */
export function Tf(template: Word, values: Values): string {
  const given = new Map(Object.entries(values));
  return T(template).replace(/\{(\w+)\}/g, (whole, name) =>
    given.has(name) || /^\d$/.test(name) ? String(given.get(name) ?? '') : whole,
  );
}

/** The host's words that can be on the screen, in an order of their own. */
function shownWords(): [string, string][][] {
  return spoken().map((lang) => [...overrides.get(lang)!].sort(([a], [b]) => (a < b ? -1 : 1)));
}

/**
 * Takes the host's own words, either by language ({ en: { 木材: "Wood" } }) or by source text
 * ({ 木材: { en: "Wood" } }), and gives the number taken. `replace` drops all earlier ones first.
 */
export function setDict(words: unknown, replace = false): number {
  const before = shownWords();
  if (replace) for (const words of overrides.values()) words.clear();
  let taken = 0;
  const take = (lang: Lang, source: string, word: unknown) => {
    if (source === '' || typeof word !== 'string' || word === '') return;
    overrides.get(lang)!.set(source, word);
    taken++;
  };
  if (isRecord<Outside>(words)) {
    const keys = Object.keys(words);
    if (keys.length > 0 && keys.every((key) => key === 'version' || LANGS.some((lang) => lang === key))) {
      for (const lang of LANGS) {
        const table = words[lang];
        if (isRecord<Outside>(table)) for (const [source, word] of Object.entries(table)) take(lang, source, word);
      }
    } else {
      for (const [source, row] of Object.entries(words))
        if (isRecord<Outside>(row))
          for (const lang of LANGS) if (Object.hasOwn(row, lang)) take(lang, source, row[lang]);
    }
  }
  // Hosts send the same words with each connection, and whoever listens draws everything anew.
  if (!sameData(before, shownWords())) notify();
  return taken;
}
