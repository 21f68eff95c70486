/*
 * Feeds the readers of host values with good and broken input, and checks that what cannot be read
 * ends in a fallback, undefined, NaN or an empty result instead of an exception.
 */
import { expect, test } from 'vitest';
import {
  finite,
  known,
  localText,
  lookup,
  numeric,
  parseColor,
  parsePath,
  parseTime,
  record,
  text,
} from './outside.ts';

test('words from outside find own entries only', () => {
  const table = { hall: 1 };
  const read = (word: unknown) => [lookup(table, word, 0), known(table, word, 'none')];
  expect(read('hall')).toEqual([1, 'hall']);
  // The first three are found on the prototype of plain objects, so a bare `table[word]` would
  // return something for them; only own keys count.
  for (const word of ['constructor', '__proto__', 'toString', null, {}, 7]) expect(read(word)).toEqual([0, 'none']);
});

test('fields are read by the type of their record only', () => {
  const pet = { name: 'Lek', age: 3 };
  expect(record<{ name: string }>(pet).name).toBe('Lek');
  // @ts-expect-error Hosts are not told of it.
  expect(record<{ name: string }>(pet).age).toBe(3);
  // @ts-expect-error Nobody says what this is.
  expect(record(pet).name).toBe('Lek');
  expect(record<typeof pet>([pet])).toEqual({});
});

test('times, colours, numbers and names in every form the host sends', () => {
  const noon = Date.UTC(2026, 0, 1, 12);
  // Without a zone it is noon on the server, wherever the phone is.
  const forms = [noon, '2026-01-01T12:00:00Z', '2026-01-01T19:00+07:00', '2026-01-01T12:00:00.000', '2026-01-01 12:00'];
  // 19:00 at +07:00 is 12:00 UTC, and the last two forms get a Z before they are parsed, so the
  // result does not hang on the time zone of the machine.
  expect(forms.map(parseTime)).toEqual(Array(5).fill(noon));
  // 1e18 is finite but lies beyond the 8.64e15 milliseconds that a Date can hold.
  for (const bad of [null, '', 'soon', {}, Number.POSITIVE_INFINITY, 1e18]) expect(parseTime(bad)).toBeNaN();
  expect([parseColor('#ff8000', 0), parseColor('FF8000', 0), parseColor(0xff8000, 0)]).toEqual(Array(3).fill(0xff8000));
  for (const bad of ['red', '#fff', undefined, Number.NaN]) expect(parseColor(bad, 5)).toBe(5);
  expect([finite('3', 1), finite(Number.NaN, 1), finite(0, 1), finite(null)]).toEqual([1, 1, 0, undefined]);
  // `Number('')` would be 0, so empty text has to be sorted out before the conversion.
  expect([numeric('3.5'), numeric(3), numeric(''), numeric('x'), numeric(null)]).toEqual([
    3.5,
    3,
    undefined,
    undefined,
    undefined,
  ]);
  expect([text(12), text('a'), text({}, '?')]).toEqual(['12', 'a', '?']);
  expect(localText({ en: 'Lotus', th: 'บัว' }, ['th', 'en'])).toBe('บัว');
  expect(localText({ en: 'Lotus' }, ['my', 'zh'])).toBe('Lotus');
  expect(localText(null, ['en'], 'none')).toBe('none');
  expect(record([1])).toEqual({});
});

test('a path has pairs and records, and what is no place is left out', () => {
  // `[6, null]` falls out because only texts are converted: `Number(null)` would make it a place
  // at y 0. Of `[8, 9, 10]` the third entry is ignored.
  const path = [
    [1, 2],
    { x: 3, y: '4.5', at: 'gate' },
    [5],
    [6, null],
    { x: Number.NaN, y: 7 },
    'north',
    null,
    [8, 9, 10],
  ];
  expect(parsePath(path)).toEqual([
    { x: 1, y: 2 },
    { x: 3, y: 4.5 },
    { x: 8, y: 9 },
  ]);
  for (const none of [null, 'home', { x: 1, y: 2 }]) expect(parsePath(none)).toEqual([]);
});
