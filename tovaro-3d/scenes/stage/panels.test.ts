import { expect, test } from 'vitest';
import { createPanels } from './panels.ts';

test('the first picture stands between the panels; later the picture glides there', () => {
  const panels = createPanels();
  panels.tell({ top: 60, bottom: -5, left: 'wide' });
  expect(panels.insets).toEqual({ top: 60, bottom: 0, left: 0, right: 0 });
  expect([panels.bare, panels.glide(0.016)]).toEqual([0, false]);
  // A sheet opens, and closes again before the picture has arrived.
  panels.tell({ top: 60, bottom: 400 });
  const way: number[] = [];
  for (let i = 0; i < 20; i++) {
    panels.glide(0.016);
    way.push(panels.insets.bottom);
  }
  panels.tell({ bottom: 0 });
  while (panels.glide(0.016)) way.push(panels.insets.bottom);
  const steps = way.map((to, i) => Math.abs(to - (way[i - 1] ?? 0)));
  expect(Math.max(...way)).toBeGreaterThan(300);
  expect(Math.max(...steps)).toBeLessThan(50);
  expect(panels.insets).toEqual(panels.told);
});
