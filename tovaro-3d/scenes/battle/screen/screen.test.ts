import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import { setLang } from '../../../services/text/text.ts';
import type { WarScene } from '../api.ts';
import { createWarScene } from '../scene.ts';

drawNothing();

let war: WarScene;
let skew: number;
const el = document.createElement('div');
el.style.cssText = 'position:fixed;left:0;top:0;width:360px;height:640px';

beforeEach(() => {
  setLang('en');
  document.body.append(el);
  skew = 0;
  war = createWarScene(el, { quality: 'low', skew: () => skew })!;
  war.setPaused(true);
});
afterEach(() => {
  war.dispose();
  el.remove();
  setLang('zh');
});

const squad = (id: string, more = {}) => ({
  id,
  side: id[0],
  kind: 'infantry',
  men: 40,
  menMax: 50,
  pos: [3, id[0] === 'a' ? 3 : 10],
  ...more,
});
const open = (more: object) => {
  war.cmd({ op: 'open', id: 1, mySide: 'a', phase: 'battle', stepMs: 500, units: [], ...more });
  war.bench(1);
};

/** What a player reads, in the order of the page. */
function read(): string[] {
  const walker = document.createTreeWalker(el, NodeFilter.SHOW_TEXT);
  const words: string[] = [];
  while (walker.nextNode()) {
    const parent = walker.currentNode.parentElement!;
    if (parent.checkVisibility({ visibilityProperty: true })) words.push(walker.currentNode.textContent!);
  }
  return words.filter((word) => word !== '⟲');
}

test('the bars count men as the server does, else by the squads, else the squads', () => {
  const units = [squad('a1'), squad('a2', { state: 'rout' }), squad('b1', { kind: 'ram', hp: 5, hpMax: 9 })];
  open({ units: [...units, squad('b2')] });
  expect(read()).toEqual(['Ours 40', '40 Enemy']);
  open({ units });
  expect(read()).toEqual(['Ours ×2', '×1 Enemy']);
  open({ units, forces: { a: { start: 900, alive: 700 }, b: { start: 400, alive: 10 } } });
  expect(read()).toEqual(['Ours 700', '10 Enemy']);
  open({ units, spectator: true, sideLabels: 'Red / <b>Blue</b>', forces: { a: { start: 9, alive: 7 } } });
  expect(read()[0]).toMatch(/^Red /);
  expect(el.querySelector('b')).toBeNull();
  open({ units, hud: false });
  expect(read()).toEqual([]);
  for (const spectator of [false, true]) {
    open({ units, phase: 'deploy', hud: true, spectator });
    // Only players have cards to drag.
    expect(read().some((word) => word.includes('green'))).toBe(!spectator);
  }
});

test('a battle counts down by the time of its host, whatever its phone says', () => {
  const battle = { endsAt: Date.now() - 210_000 };
  expect(read()).toEqual([]);
  open({ battle });
  expect(read()[1]).toMatch(/^00:/);
  // The host learns it a moment later.
  skew = -300_000;
  war.bench(1);
  expect(read()[1]).toMatch(/^01:/);
  open({ battle, serverNow: Date.now() });
  expect(read()[1]).toMatch(/^01:/);
});

test('long names of sides and legions stay on the screen, and take no room that short ones need', async () => {
  const field = { terrain: 'city', capture: { pos: [3, 12], r: 1 } };
  const teams = [{ id: 'L2', side: 'b', name: 'Guardians of the Old Town by the River' }];
  const watched = { field, teams, capture: { holder: 'L2' }, units: [squad('a1'), squad('b1')], spectator: true };
  const box = (word: RegExp) => {
    const found = [...el.querySelectorAll('div')].find((one) => !one.firstElementChild && word.test(one.textContent));
    return found!.getBoundingClientRect();
  };
  open({ ...watched, sideLabels: ['Golden Lotus Legion', 'Guardians of the Old Town'] });
  for (const word of [/^Golden/, /Old Town$/, /^The city centre/]) {
    expect(box(word).left).toBeGreaterThan(0);
    expect(box(word).right).toBeLessThan(360);
  }
  // What is to be taken stands under the last line of both.
  const between = () => {
    war.bench(1);
    return box(/^The city centre/).top - box(/Old Town$/).bottom;
  };
  await expect.poll(between).toBeGreaterThan(0);
  const two = box(/^Golden/).height;
  open({ ...watched, sideLabels: ['Red', 'Blue'] });
  const one = box(/^Red/).height;
  expect(one).toBeLessThan(0.6 * two);
  // Beside a long one a short name stays whole, and so does its number.
  open({ ...watched, sideLabels: ['Reds', 'Guardians of the Old Town by the River'] });
  expect(box(/^Reds/).height).toBeLessThan(2.2 * one);
  // A name without spaces is parted.
  open({ ...watched, sideLabels: ['Golden Lotus Legion', 'somchai.rattanakosin99'] });
  const name = [...el.querySelectorAll('div')].filter((one) => /somchai/.test(one.textContent)).at(-1)!;
  expect(name.scrollWidth).toBeLessThanOrEqual(name.offsetWidth);
});

test('what is told of a squad in the picture is not cut off at its edge', () => {
  const units = Array.from({ length: 14 }, (_, row) => squad(`a${row}`, { pos: [3, row] }));
  open({ units });
  war.cmd({ n: 1, events: units.map(({ id }) => ({ kind: 'rout', id })) });
  war.bench(40);
  const words = [...el.querySelectorAll('div')].filter((one) => one.textContent === 'Routed');
  expect(words).toHaveLength(14);
  for (let zoom = 0.3; zoom < 0.6; zoom += 0.03) {
    war.cmd({ op: 'camera', cmd: 'look', unitId: 'a7', zoom, pitch: 1, az: 0 });
    war.bench(2);
    for (const { left, right } of words.map((one) => one.getBoundingClientRect())) {
      const middle = (left + right) / 2;
      if (middle > 0 && middle < 360) expect([left > -1, right < 361]).toEqual([true, true]);
    }
  }
});

test.each([
  ['field', {}],
  ['city', { capture: { pos: [3, 12], r: 1 } }],
])('what is told of squads in a %s stands under the bars, however long the names on them', async (terrain, more) => {
  const field = { terrain, ...more };
  const units = Array.from({ length: 14 }, (_, row) => squad(`a${row}`, { pos: [3, row] }));
  open({ field, units, spectator: true, sideLabels: ['White Elephant Legion', 'Guardians of the Old Town'] });
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
  war.cmd({ n: 1, events: units.map(({ id }) => ({ kind: 'rout', id })) });
  war.cmd({ op: 'camera', cmd: 'look', unitId: 'a7', zoom: 0.4, pitch: 1, az: 0 });
  war.bench(60);
  const boxes = (words: RegExp) =>
    [...el.querySelectorAll('div')]
      .filter((one) => words.test(one.textContent))
      .map((one) => one.getBoundingClientRect());
  const bars = boxes(/Old Town$|^The city centre$/);
  const told = boxes(/^Routed$/);
  expect(told).toHaveLength(14);
  expect(Math.min(...told.map(({ top }) => top))).toBeGreaterThan(Math.max(...bars.map(({ bottom }) => bottom)));
});

test('the result swells in the middle of the screen', () => {
  open({ units: [squad('a1'), squad('b1')] });
  const animate = vi.spyOn(Element.prototype, 'animate');
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(30);
  const banner = animate.mock.contexts.findIndex((one) => (one as Element).textContent.startsWith('Victory'));
  const middles = [0, 100, 200].map((time) => {
    animate.mock.results[banner]!.value.currentTime = time;
    const { left, right } = (animate.mock.contexts[banner] as Element).getBoundingClientRect();
    return Math.round((left + right) / 2);
  });
  animate.mockRestore();
  expect(middles).toEqual([180, 180, 180]);
});

test('a pet’s skill can be read where other texts rise', () => {
  open({ units: [squad('a1'), squad('a2', { pos: [4, 3] })] });
  war.cmd({ n: 1, events: [{ kind: 'rout', id: 'a2' }], skills: [{ commander: 'a1', skill: 'shield' }] });
  war.bench(40);
  const caption = el.querySelector<HTMLElement>('[data-part=caption]')!;
  const word = [...el.querySelectorAll('div')].find((one) => one.textContent === 'Routed')!;
  const { x, y, width, height } = caption.getBoundingClientRect();
  Object.assign(word.style, { transform: 'none', left: `${x}px`, top: `${y}px`, padding: `${height}px ${width}px` });
  for (const one of [word, caption]) one.style.pointerEvents = 'auto';
  expect(caption.contains(document.elementFromPoint(x + width / 2, y + height / 2))).toBe(true);
});

test('the result stands over both sides’ last count, and goes by itself', () => {
  open({ units: [squad('a1'), squad('b1')], battle: { endsAt: Date.now() + 210_000 } });
  const stats = { a: { start: 50, losses: 12, wounded: 7 }, b: { start: 50, standing: 0 } };
  war.cmd({ op: 'end', winner: 'a', stats });
  war.bench(120);
  expect(read()).toContain('Victory!');
  expect(read()).toEqual(expect.arrayContaining(['Ours 31/50 left', 'Enemy 0/50 left']));
  const [, clock] = read();
  expect(clock).toMatch(/^03:/);
  skew = 60_000;
  war.bench(60 * 4);
  expect(read()).not.toContain('Victory!');
  expect(read()[1]).toBe(clock);
});
