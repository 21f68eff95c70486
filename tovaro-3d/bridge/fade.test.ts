import { afterEach, expect, test, vi } from 'vitest';
import { sceneFade } from './fade.ts';

afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

test('the card stays as long as its scene is being built, but not for ever', () => {
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'performance', 'setTimeout'] });
  const card = () => document.querySelector('[role=status]');
  const scene = { isBuilding: true, isPaused: false };
  const doing = { isBuilding: () => scene.isBuilding, isPaused: () => scene.isPaused };
  const open = () => sceneFade(document.body, doing, 'Teahouse', 'Going inside…');
  open();
  vi.advanceTimersByTime(20_000);
  expect(card()?.textContent).toBe('TeahouseGoing inside…');
  scene.isBuilding = false;
  vi.advanceTimersByTime(1000);
  expect(card()).toBeNull();
  scene.isBuilding = true;
  open();
  scene.isPaused = true;
  vi.advanceTimersByTime(90_000);
  expect(card()).not.toBeNull();
  scene.isPaused = false;
  vi.advanceTimersByTime(90_000);
  expect(card()).toBeNull();
});
