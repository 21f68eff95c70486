import { expect, test } from 'vitest';
import { citySummary, freshViews, pass, view } from './test-view.ts';

freshViews();

test('a view that was closed begins again with "init"', async () => {
  const { quil, take } = view;
  quil.init(citySummary());
  quil.dispose();
  quil.init(citySummary());
  view.options<{ onView?(x: number, y: number): void }>().onView?.(5, 5);
  await pass(60_000);
  expect(take('needMines').length).toBeGreaterThan(0);
});
