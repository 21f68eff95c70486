import { expect, test } from 'vitest';
import guide from '../../docs/host-interface.md?raw';
import messages from '../messages.ts?raw';
import { freshViews, view } from './test-view.ts';

freshViews();

const [, methods = '', answers = ''] = guide.split(/^## (?:Methods|Messages)$/m);
const words = (text: string, pattern: RegExp) => [...new Set([...text.matchAll(pattern)].map(([, word]) => word!))];

test('the guide for hosts has every method, and none that is gone', () => {
  const rows = words(methods, /^\| (`[^|]+) \|/gm).join();
  expect(words(rows, /`(\w+)`/g).sort()).toEqual(Object.keys(view.quil).sort());
});

test('the guide shows every message', () => {
  const declared = words(messages, /\btype:([^;}]+)/g).join();
  const shown = words(answers, /`(\{"type":.+?\})`/g).map((example) => JSON.parse(example).type);
  const types = words(declared, /'(\w+)'/g);
  expect(types.length).toBeGreaterThan(40);
  expect([...new Set(shown)].sort()).toEqual(types.sort());
});

test('the guide explains every code that the view can answer with', () => {
  const code = import.meta.glob<string>(['../**/*.ts', '!../**/*.test.ts', '!../{core,services,art}/**'], {
    query: '?raw',
    import: 'default',
    eager: true,
  });
  const codes = words(Object.values(code).join(), /['"`]([A-Z]+(?:_[A-Z]+)+)['"`:]/g);
  expect(codes).toContain('LAYER_FAILED');
  expect(codes.filter((word) => !answers.includes(word))).toEqual([]);
});
