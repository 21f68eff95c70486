import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ClockEvent, gameHour, lampsAt, nightAt, onClockEvent, smoothSkew, wallNow } from './clock.ts';

const events: ClockEvent[] = [];

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance', 'Date'], now: Date.UTC(2026, 0, 1) });
  events.length = 0;
  onClockEvent((event) => events.push(event));
});

afterEach(() => {
  vi.useRealTimers();
  Reflect.deleteProperty(globalThis, '__quilHour');
});

/** Frames of 100 ms; gives the last offset. */
function run(clock: ReturnType<typeof smoothSkew>, seconds: number): number {
  for (let i = 0; i < seconds * 10; i++) {
    vi.advanceTimersByTime(100);
    clock.get();
  }
  return clock.get();
}

test('the server clock starts exactly and then follows by 50 ms per second', () => {
  const clock = smoothSkew();
  expect(clock.get()).toBe(0);
  clock.set(Number.NaN);
  clock.set(120_000);
  expect(clock.get()).toBe(120_000);

  clock.set(121_000);
  expect(run(clock, 10)).toBeCloseTo(120_500);
  expect(run(clock, 20)).toBe(121_000);

  clock.set(122_000);
  vi.advanceTimersByTime(5000);
  expect(clock.get()).toBeCloseTo(121_050);
});

test('the largest offset of ten minutes counts, since delays only make it smaller', () => {
  const clock = smoothSkew(1);
  clock.set(1000);
  vi.advanceTimersByTime(400_000);
  clock.set(800);
  expect(run(clock, 5)).toBe(1000);
  vi.advanceTimersByTime(200_000);
  clock.set(700);
  expect(run(clock, 5)).toBe(800);
  expect(run(clock, 60)).toBe(800);
});

test('old server times are ignored until three in a row prove them, new ones count at once', () => {
  const clock = smoothSkew();
  clock.set(10_000);
  clock.set(0);
  clock.set(0);
  // A good sample in between forgives both.
  clock.set(9900);
  clock.set(0);
  clock.set(0);
  expect(clock.get()).toBe(10_000);
  vi.advanceTimersByTime(16_000);
  clock.set(0);
  clock.set(0);
  expect(clock.get()).toBe(10_000);
  clock.set(0);
  expect(clock.get()).toBe(0);
  clock.set(3001);
  expect(clock.get()).toBe(3001);
  expect(events).toEqual([...Array(7).fill('clockStale'), 'clockReset', 'clockReset']);
});

test('after a change of the device’s clock two answers bring the time back, or a single one that is later', () => {
  const clock = smoothSkew();
  clock.set(0);
  // Five minutes forward: what the server says now lies far below what was known.
  vi.setSystemTime(Date.now() + 300_000);
  clock.set(-300_000);
  expect(clock.get()).toBe(0);
  vi.advanceTimersByTime(40_000);
  clock.set(-300_000);
  expect(clock.get()).toBe(-300_000);
  clock.set(-310_000);
  expect(clock.get()).toBe(-300_000);
  vi.setSystemTime(Date.now() - 300_000);
  clock.set(0);
  expect(clock.get()).toBe(0);
});

test('answers that were on their way while the device slept do not bring the time before it back', () => {
  const clock = smoothSkew();
  clock.set(0);
  vi.advanceTimersByTime(5000);
  // The page's own clock stands still meanwhile.
  vi.setSystemTime(Date.now() + 1_800_000);
  vi.advanceTimersByTime(16);
  wallNow();
  for (const age of [900, 500, 100, 50]) clock.set(-1_800_000 - age);
  expect(clock.get()).toBe(0);
  vi.advanceTimersByTime(3000);
  clock.set(-80);
  expect(Math.abs(run(clock, 10))).toBeLessThan(100);
});

test('the wall clock takes a changed system time at once and filters jitter', () => {
  wallNow();
  vi.setSystemTime(Date.now() + 2000);
  expect(wallNow()).toBeCloseTo(Date.now(), 3);
  vi.setSystemTime(Date.now() + 500);
  expect(wallNow()).toBeCloseTo(Date.now() - 499, 3);
});

test('a game day of two hours, with its nights', () => {
  const hours = [0, 5_040_000, 5_616_000, 6_624_000, 7_200_000, -576_000].map(gameHour);
  [6.5, 18.5, 20.5, 5, 6.5, 5].forEach((hour, i) => {
    expect(hours[i]).toBeCloseTo(hour, 9);
  });
  expect(gameHour(7_199_999.999)).toBeCloseTo(6.5);
  expect(nightAt(0)).toBeCloseTo(0.25);

  const pin = (hour: number) => Object.assign(globalThis, { __quilHour: hour });
  for (const [hour, shown, night] of [
    [25, 1, 1],
    [-1, 23, 1],
    [6, 6, 0.5],
    [12, 12, 0],
    [19, 19, 0.7],
    [19.5, 19.5, 0.8],
  ] as const) {
    pin(hour);
    expect(gameHour(0)).toBe(shown);
    expect(nightAt(0)).toBeCloseTo(night);
  }
  // They are lit before it is dark.
  pin(19);
  expect(lampsAt(0)).toBe(1);
});
