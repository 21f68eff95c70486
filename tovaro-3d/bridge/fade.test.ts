import { afterEach, expect, test, vi } from 'vitest';
import { sceneFade } from './fade.ts';

afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

test('the card stays as long as its scene is being built, but not for ever', () => {
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'performance', 'setTimeout'] });
  const card = () => document.querySelector('[role=status]');
  const building = { now: true };
  const open = () => sceneFade(document.body, () => building.now, 'Teahouse', 'Going inside…');
  open();
  vi.advanceTimersByTime(20_000);
  expect(card()?.textContent).toBe('TeahouseGoing inside…');
  building.now = false;
  vi.advanceTimersByTime(1000);
  expect(card()).toBeNull();
  building.now = true;
  open();
  vi.advanceTimersByTime(90_000);
  expect(card()).toBeNull();
});
