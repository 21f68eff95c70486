/*
 * Checks how words are looked up, how the language changes, how templates are filled and how texts
 * are fitted to a width. The dictionary, the host's words and the current language are module
 * state that the tests share, and the hook after each test puts the last two back. The tests of
 * widths share one canvas context too, so one that sets another font has to restore the first.
 * Limits such as the width of "Elephant…" are measured there, since pixels depend on the machine's
 * fonts.
 */
import { afterEach, expect, test } from 'vitest';
import { battleWords } from './battle-words.ts';
import { craftWords } from './craft-words.ts';
import { wrapText } from './fit.ts';
import { marketWords, tradeWords } from './room-words.ts';
import {
  addDict,
  curLang,
  fitLine,
  fitText,
  localName,
  onLang,
  setDict,
  setLang,
  Tf,
  translate,
  type Word,
} from './text.ts';
import { roomWords, worldWords } from './words.ts';

// Rows from `addDict` outlast this, so 茶 stays known to later tests, and so do listeners that a
// test does not end.
afterEach(() => {
  setDict(null, true);
  setLang('zh');
});

/**
 * Leaves the language at Burmese, the last of the four, for whatever the test does next.
 */
function inEach(source: string): string[] {
  return ['zh', 'en', 'th', 'my'].map((lang) => {
    setLang(lang);
    return translate(source);
  });
}

test('texts fall back from the host to the dictionary, from Burmese to English, and last to Chinese', () => {
  expect(inEach('木材')).toEqual(['木材', 'Wood', 'ไม้', 'Wood']);
  // A name that every plain object inherits must not be taken for a row, so it comes back as it
  // is.
  expect(inEach('constructor')).toEqual(Array(4).fill('constructor'));
  // The empty Thai text counts as missing. Thai players read Chinese before English, so they get 茶
  // and not "Tea".
  addDict({ 茶: ['Tea', '', 'လက်ဖက်ရည်'] });
  expect(inEach('茶')).toEqual(['茶', 'Tea', '茶', 'လက်ဖက်ရည်']);

  // Neither key is a language, so the words are read by source text. The bare 'fish' names no
  // language and is not counted, which leaves two.
  expect(setDict({ 木材: { my: 'သစ်', zh: '木头' }, 鱼: 'fish' })).toBe(2);
  expect(inEach('木材')).toEqual(['木头', 'Wood', 'ไม้', 'သစ်']);
  // With nothing but languages and `version` as keys, the words are read by language. The empty
  // word and the empty source are skipped, so Timber alone counts and the earlier Burmese word
  // stays.
  expect(setDict({ my: { 木材: '' }, en: { 木材: 'Timber', '': 'x' }, version: 3 })).toBe(1);
  expect(inEach('木材')).toEqual(['木头', 'Timber', 'ไม้', 'သစ်']);
  expect(setDict({ version: 3 }, true)).toBe(0);
  expect(inEach('木材')[3]).toBe('Wood');
});

test('names from the host in the player’s language, else in the one that players know best', () => {
  const read = (name: unknown) =>
    ['zh', 'en', 'th', 'my'].map((lang) => {
      setLang(lang);
      return localName(name, '?');
    });
  expect(read({ zh: '莲花', en: 'Lotus' })).toEqual(['莲花', 'Lotus', '莲花', 'Lotus']);
  expect(read({ zh: '莲花', en: 'Lotus', th: 'บัว', my: 'ကြာ' })).toEqual(['莲花', 'Lotus', 'บัว', 'ကြာ']);
  expect(read('Lotus')).toEqual(Array(4).fill('Lotus'));
  expect(read({})).toEqual(Array(4).fill('?'));
  // Blanks are no name, and none turns the direction of what stands beside it.
  expect(read({ zh: '  ', en: ' \u202eLotus\u2069' })).toEqual(Array(4).fill('Lotus'));
  expect(read(' \u202e ')).toEqual(Array(4).fill(''));
});

test('language tags, and whom a change reaches', () => {
  const heard: string[] = [];
  // This listener comes first and throws at every change, so the list below also shows that the
  // next one is still called.
  const stopBroken = onLang(() => {
    throw new Error('no canvas');
  });
  const stop = onLang((lang) => heard.push(lang));
  expect(['TH-th', 'th', 'my-MM', 'burmese', 'fr', 'en-GB', null].map((tag) => [setLang(tag), curLang()])).toEqual([
    [true, 'th'],
    [false, 'th'],
    [true, 'my'],
    [false, 'my'],
    [true, 'zh'],
    [true, 'en'],
    [true, 'zh'],
  ]);
  // The same words once more, and those of another language, change nothing on the screen.
  for (let i = 0; i < 2; i++) setDict({ 鱼: { zh: '大鱼', th: 'ปลา' } }, true);
  // While Chinese is shown, English words cannot be on the screen, so this calls nobody. `heard`
  // gets five entries from the tags and one from the first `setDict` above.
  setDict({ 鱼: { en: 'Big fish' } });
  stop();
  stopBroken();
  setLang('en');
  expect(heard).toEqual(['th', 'my', 'zh', 'en', 'zh', 'zh']);
});

test('templates take their arguments in any language', () => {
  expect(Tf('下一班货船 {0}', ['12:30'])).toBe('下一班货船 12:30');
  setLang('en');
  expect(Tf('下一班货船 {0}', ['12:30'])).toBe('Next cargo ship 12:30');
  // "$&" must arrive as written and not as a replacement pattern. {2} has no value and leaves
  // nothing, while {10} has two digits and stays.
  expect(Tf('{1}-{0}-{2}-{10}' as Word, [0, '$&'])).toBe('$&-0--{10}');
  expect(Tf('{n} 队 {who}' as Word, { n: 0 })).toBe('0 队 {who}');
});

/**
 * The tables are joined as lists, because merging them into one object would hide a source text
 * that two of them have.
 */
const rows = [roomWords, worldWords, marketWords, tradeWords, battleWords, craftWords].flatMap((table) =>
  Object.entries(table),
);

test('every text has one row, which has both languages and keeps its placeholders, signs and blanks', () => {
  expect(rows.map(([source]) => source).sort()).toEqual(Object.keys(Object.fromEntries(rows)).sort());
  // Sorted, since a translation may put its placeholders in another order.
  const signs = (text: string) => text.match(/\{\w+\}|[⚔⛵🚣⚓🏮🎆🏆🏯🛡→✦]/gu)?.sort() ?? [];
  for (const [source, row] of rows)
    for (const word of row.map(String)) {
      expect(word.trim()).not.toBe('');
      expect(signs(word)).toEqual(signs(source));
      // Chinese brackets bring a blank of their own.
      if (!/^（/.test(source)) expect(word.search(/\S/)).toBe(source.search(/\S/));
    }
});

const g = document.createElement('canvas').getContext('2d')!;
g.font = '20px sans-serif';
const width = (text: string) => g.measureText(text).width;

test('texts are cut to a width between whole letters', () => {
  expect(fitText(g, 'Wood', 500)).toBe('Wood');
  expect(fitText(g, null, 0)).toBe('');
  expect(fitText(g, 'Wood', 1)).toBe('…');
  const cut = fitText(g, 'Elephant train', width('Elephant…'));
  expect(cut).toBe('Elephant…');
  // Each of these letters carries a vowel and a tone mark.
  const thai = 'กี่กี่กี่กี่';
  // Each letter is three code points, so a cut between code points would leave a bare consonant or
  // a lone vowel before the dots and fail the pattern.
  for (let most = width('…'); most < width(thai); most += 2) expect(fitText(g, thai, most)).toMatch(/^(กี่)*…$/);
});

test('a line gets smaller, then shorter, and keeps its countdown', () => {
  const time = ' · 10:05';
  g.font = 'bold 26px system-ui, sans-serif';
  const full = width(`Somchai Saetang${time}`);
  // A line shrinks to about 0.64 of its size at the least. So 1.1 needs no change, 0.8 is reached
  // by shrinking alone, and 0.45 needs a cut as well.
  const lines = [1.1, 0.8, 0.45].map((share) => {
    const most = share * full;
    const line = fitLine(g, 'Somchai Saetang', 26, most, time);
    // `fitLine` leaves its last font set, so both the size and the width are read in the font that
    // the line was fitted in.
    return [line, Number.parseInt(g.font.split(' ')[1]!, 10), width(line) <= most];
  });
  expect(lines[0]).toEqual([`Somchai Saetang${time}`, 26, true]);
  expect(lines[1]).toEqual([`Somchai Saetang${time}`, expect.any(Number), true]);
  expect(lines[1]![1]).toBeLessThan(26);
  expect(lines[2]).toEqual([expect.stringMatching(/^S.*… · 10:05$/), expect.any(Number), true]);
  g.font = '20px sans-serif';
});

test('texts are wrapped at blanks, else between letters, and end with dots when they go on', () => {
  const room = width('The quick brown');
  expect(wrapText(g, 'The quick brown fox jumps over the lazy dog', room, 9)).toEqual([
    'The quick brown',
    'fox jumps over',
    'the lazy dog',
  ]);
  const two = wrapText(g, 'The quick brown fox jumps over the lazy dog', room);
  expect(two).toEqual(['The quick brown', expect.stringMatching(/^fox jumps.*…$/)]);
  expect(wrapText(g, '大象今日价目', width('大象今'))).toEqual(['大象今', '日价目']);
  // The long word starts a line of its own and is broken between letters, and its last piece still
  // takes the "b" behind it.
  expect(wrapText(g, 'a Donaudampfschiff b', width('Donaud'), 9).join('|')).toMatch(/^a\|Donaud\|.+\|.* b$/);
  // Thai has blanks between phrases only: lines end between its words.
  const thai = 'สวัสดีครับ วันนี้อากาศดีมากเลยนะ';
  expect(wrapText(g, thai, width('สวัสดีครับ วันนี้'), 9)[0]).toBe('สวัสดีครับ วันนี้');
  // An empty first line is kept, later ones are dropped.
  expect(wrapText(g, '\nsecond\n\nthird', 500, 9)).toEqual(['', 'second', 'third']);
  expect(wrapText(g, undefined, 10)).toEqual(['']);
});
