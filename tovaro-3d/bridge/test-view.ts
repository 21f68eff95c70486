/** A view for tests: a real `Quil` on a clock the test turns, over scenes that keep what they are told, or real ones. */

import { afterEach, beforeEach, vi } from 'vitest';
import type { HostMessage, QuilMethods } from '../messages.ts';
import { createQuil } from './quil.ts';
import { type Recording, standIns } from './test-scenes.ts';

type Posted<T extends HostMessage['type']> = Extract<HostMessage, { type: T }>;

export interface TestView {
  root: HTMLElement;
  quil: QuilMethods;
  posted: HostMessage[];
  /** The messages of a type posted since the last look at them. */
  take<T extends HostMessage['type']>(type: T): Posted<T>[];
  scenes: Recording[];
  /** The arguments of every call of a member, on the scene built last. */
  calls(member: string): unknown[][];
  /** What the scene built last was given to report with. */
  options<T>(): T;
}

export function openView(real = false): TestView {
  const root = document.createElement('div');
  root.style.cssText = 'width:160px;height:200px';
  document.body.append(root);
  const posted: HostMessage[] = [];
  const scenes: Recording[] = [];
  const quil = createQuil(
    root,
    (text) => posted.push(JSON.parse(text)),
    real ? undefined : standIns((scene) => scenes.push(scene)),
  );
  return {
    root,
    quil,
    posted,
    scenes,
    take: <T extends HostMessage['type']>(type: T) => {
      const found = posted.filter((message): message is Posted<T> => message.type === type);
      for (const message of found) posted.splice(posted.indexOf(message), 1);
      return found;
    },
    calls: (member) => (scenes.at(-1)?.calls ?? []).filter(([name]) => name === member).map(([, ...args]) => args),
    options: <T>() => scenes.at(-1)?.given.at(-1) as T,
  };
}

/** Stops the clock; only `pass` moves it. */
function stopClock(): void {
  vi.useFakeTimers({
    now: Date.UTC(2026, 10, 23, 10),
    toFake: [
      'Date',
      'performance',
      'setTimeout',
      'clearTimeout',
      'setInterval',
      'clearInterval',
      'requestAnimationFrame',
      'cancelAnimationFrame',
    ],
  });
}

/** The running test's view. */
export let view: TestView;

/** Gives each test of a file a view of its own, on a stopped clock. */
export function freshViews({ real = false } = {}): void {
  beforeEach(() => {
    stopClock();
    view = openView(real);
  });
  afterEach(() => {
    view.quil.dispose();
    view.root.remove();
    vi.useRealTimers();
  });
}

const realTimeout = window.setTimeout.bind(window);
const settle = () => new Promise((resolve) => realTimeout(resolve));

/** Lets time pass, with the steps that wait for the end of a command before and after it. */
export async function pass(ms = 0): Promise<void> {
  await settle();
  vi.advanceTimersByTime(ms);
  await settle();
}

/** A summary of a city that comes in chunks. */
export function citySummary(iso3 = 'THA', size = 320, more: Record<string, unknown> = {}) {
  return { city: { iso3, name: iso3, width: size, height: size, chunkSize: 32 }, ...more };
}

export function chunk(cx: number, cy: number, more: Record<string, unknown> = {}) {
  const rows = Array.from({ length: 32 }, () => '32g');
  return { cx, cy, x0: cx * 32, y0: cy * 32, w: 32, h: 32, rows, ...more };
}
