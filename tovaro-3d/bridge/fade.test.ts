import { afterEach, expect, test, vi } from 'vitest';
import { sceneFade } from './fade.ts';

afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
  document.body.removeAttribute('style');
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

  // What stands already still has to be drawn after a pause. Until then no finger reaches it.
  scene.isBuilding = false;
  scene.isPaused = true;
  document.body.style.height = '100px';
  const cover = open();
  vi.advanceTimersByTime(9000);
  const isHeld = () => cover.contains(document.elementFromPoint(innerWidth / 2, 50));
  expect([card(), isHeld()]).toEqual([cover, true]);
  scene.isPaused = false;
  vi.advanceTimersByTime(250);
  expect([card(), isHeld()]).toEqual([cover, false]);
  vi.advanceTimersByTime(1000);
  expect(card()).toBeNull();
});
