/*
 * Reads the sources below this folder as text and checks that their relative imports lead to the
 * same floor or a lower one.
 */
import { expect, test } from 'vitest';

/** From the ground up; a file imports from its own floor or from those below. */
const FLOORS = [
  'core',
  'records',
  'records.ts',
  'model',
  'messages.ts',
  'services',
  'art',
  'layers',
  'scenes',
  'bridge',
  'main.ts',
];

test('no import goes up a floor', () => {
  const files = import.meta.glob<string>('./**/*.ts', { query: '?raw', import: 'default', eager: true });
  const floorOf = (path: string) => FLOORS.indexOf(path.split('/')[0]!);
  const upward: string[] = [];
  let imports = 0;
  for (const [path, text] of Object.entries(files)) {
    const name = path.slice(2);
    // Files outside the list, such as this test, have floor -1 and are skipped; an import of one
    // never counts as upward.
    if (floorOf(name) < 0) continue;
    for (const [, target] of text.matchAll(/(?:from|import)\s*\(?\s*'(\.[^']+)'/g)) {
      const { pathname } = new URL(target!, `http://town/${name}`);
      imports++;
      if (floorOf(pathname.slice(1)) > floorOf(name)) upward.push(`${name} → ${pathname.slice(1)}`);
    }
  }
  // Guards against a glob or pattern that finds nothing and would let the test pass.
  expect(imports).toBeGreaterThan(500);
  expect(upward).toEqual([]);
});
