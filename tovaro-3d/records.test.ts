import { expect, test } from 'vitest';

test('what hosts are asked for is read somewhere', () => {
  const files = import.meta.glob<string>(['./**/*.ts', '!./**/*.test.ts', '!./**/gallery.ts', '!./messages.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  });
  const code = Object.entries(files).map(
    ([path, text]) => [path, text.replace(/\/\*[\s\S]*?\*\/|\/\/.*/g, '')] as const,
  );
  const isType = ([path]: readonly [string, string]) => path.startsWith('./records');
  const read = new Set(code.filter((file) => !isType(file)).flatMap(([, text]) => text.match(/\w+/g) ?? []));
  const published = code
    .filter(isType)
    .flatMap(([, text]) => [...text.matchAll(/(\w+)\??: /g)].map(([, name]) => name!));
  expect(published.length).toBeGreaterThan(500);
  expect(published.filter((name) => !read.has(name))).toEqual([]);
});
