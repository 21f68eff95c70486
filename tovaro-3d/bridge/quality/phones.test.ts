/**
 * Whole sessions on phones whose pictures cost what they have pixels: where tier and resolution end. The renderer is
 * real, but draws nothing, and the clock passes as long as the phone would have taken.
 */

import { PerspectiveCamera, Scene } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import type { Quality } from '../../core/quality.ts';
import type { QuilMethods } from '../../messages.ts';
import { pixelRatioFor } from '../../scenes/city/settings.ts';
import { enterScene } from '../../services/gl/renderer.ts';
import { createQuil } from '../quil.ts';
import { standIns } from '../test-scenes.ts';
import { citySummary } from '../test-view.ts';

const [WIDTH, HEIGHT] = [390, 844];
/** What a picture costs besides its pixels, in ms, on a phone for which high is just right. */
const BASE: Record<Quality, number> = { low: 2, medium: 4, high: 6 };
const PER_PIXEL: Record<Quality, number> = { low: 4e-6, medium: 5e-6, high: 6e-6 };

// A real GPU's name: pictures that the processor draws begin a tier lower.
const { getParameter } = WebGL2RenderingContext.prototype;
const UNMASKED_RENDERER_WEBGL = 37446;
WebGL2RenderingContext.prototype.getParameter = function (name) {
  return name === UNMASKED_RENDERER_WEBGL ? 'Adreno (TM) 650' : getParameter.call(this, name);
};

interface Phone {
  quil: QuilMethods;
  /** How much slower it is than one for which high is just right. */
  slowness: number;
  /** No picture takes less. */
  least: number;
  tier(): Quality;
  ratio(): number;
  /** Lets so many seconds pass, and gives the pictures of each of the last ten. */
  play(seconds: number): number;
}

let quil: QuilMethods | undefined;

function phone(slowness: number): Phone {
  vi.useFakeTimers({ now: Date.UTC(2026, 10, 23, 10) });
  const root = document.createElement('div');
  root.style.cssText = 'width:8px;height:8px';
  vi.spyOn(window, 'devicePixelRatio', 'get').mockReturnValue(3);
  document.body.append(root);
  const picture = new Scene();
  const camera = new PerspectiveCamera();
  /** The scene on screen: how much its pictures cost, and who hears how fast it is. */
  let scene = { tier: 'high' as Quality, share: 1, told: (_: number): void => {} };
  let renderer!: NonNullable<ReturnType<typeof enterScene>>;
  const makers = standIns(() => {});
  quil = createQuil(root, () => {}, {
    ...makers,
    createWorldScene(el, city, options) {
      const tier = options.quality!;
      renderer = enterScene(el, { label: 'town', town: tier })!;
      renderer.setSize(8, 8);
      renderer.setPixelRatio(pixelRatioFor(tier, WIDTH, HEIGHT));
      scene = { tier, share: 1, told: (fps) => options.onFps?.(fps) };
      return makers.createWorldScene(el, city, options);
    },
    createRoomScene(el, spec, options) {
      renderer = enterScene(el, { label: 'room' })!;
      renderer.setSize(8, 8);
      renderer.setPixelRatio(options.reduced ? 1 : 1.75);
      scene = { tier: 'medium', share: 1 / 3, told: (fps) => options.onFps?.(fps) };
      return makers.createRoomScene(el, spec, options);
    },
  });
  const one: Phone = {
    quil,
    slowness,
    least: 1000 / 60,
    tier: () => scene.tier,
    ratio: () => renderer.getPixelRatio(),
    play(seconds) {
      let [frames, left, fps] = [0, 10_000, 0];
      for (let end = performance.now() + 1000 * seconds; performance.now() < end; ) {
        const { tier, share } = scene;
        const cost = BASE[tier] + PER_PIXEL[tier] * WIDTH * HEIGHT * one.ratio() ** 2;
        const ms = Math.max(one.least, cost * share * one.slowness);
        vi.advanceTimersByTime(ms);
        renderer.render(picture, camera);
        frames++;
        left -= ms;
        if (left > 0) continue;
        fps = (frames * 1000) / (10_000 - left);
        [frames, left] = [0, 10_000];
        scene.told(fps);
      }
      return fps;
    },
  };
  return one;
}

afterEach(() => {
  quil?.dispose();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const auto = { quality: 'auto', ...citySummary() } as const;

test.each([2, 3.5])('a phone that heats up after ten minutes, to %f times the cost', (heat) => {
  const one = phone(1);
  one.quil.init({ ...auto, deviceScore: 100 });
  expect(one.play(600)).toBeGreaterThan(58);
  const { tier, ratio } = one;
  const [before, sharp] = [tier(), ratio()];
  one.slowness = heat;
  expect(one.play(600)).toBeGreaterThan(50);
  expect(one.tier() !== before || ratio() < sharp).toBe(true);
});

test('whoever enters a room, or begins in one, has the same town as before', () => {
  const one = phone(2);
  one.quil.init({ ...auto, deviceScore: 50 });
  const town = [one.play(60), one.ratio()];
  one.quil.room({ kind: 'teahouse', id: 't' });
  one.play(10);
  one.quil.room();
  expect([one.play(60), one.ratio()]).toEqual(town);
  expect(town[0]).toBeGreaterThan(50);
  one.quil.dispose();

  const other = phone(2);
  other.quil.init({ ...auto, deviceScore: 50 });
  other.quil.room({ kind: 'teahouse', id: 't' });
  other.play(120);
  other.quil.room();
  expect([other.play(60), other.ratio()]).toEqual(town);
});

test('a player who picks high, and then medium, gets what the phone can draw of each', () => {
  const one = phone(2);
  one.quil.init({ ...auto, deviceScore: 50 });
  one.play(60);
  const medium = one.ratio();
  one.quil.setQuality('high');
  expect(one.play(240)).toBeGreaterThan(50);
  expect(one.tier()).toBe('high');
  one.quil.setQuality('medium');
  expect(one.play(240)).toBeGreaterThan(50);
  expect(one.ratio()).toBeCloseTo(medium, 1);
});

test.each([2.3, 3.5, 5, 10])(
  'a phone that is %f times too slow for high changes its tier once in five minutes',
  (slowness) => {
    const one = phone(slowness);
    one.quil.init({ ...auto, deviceScore: 100 });
    const changes: number[] = [];
    let [tier, fps] = [one.tier(), 0];
    for (let seconds = 10; seconds <= 1200; seconds += 10) {
      fps = one.play(10) || fps;
      if (one.tier() !== tier) changes.push(seconds);
      tier = one.tier();
    }
    for (const [i, at] of changes.slice(1).entries()) expect(at - changes[i]!).toBeGreaterThanOrEqual(300);
    // Down to the right tier, and one trial of the next.
    expect(changes.length).toBeLessThan(5);
    expect(fps).toBeGreaterThan(slowness < 7 ? 45 : 25);
  },
);

test('a phone that saves power, and shows 30 pictures whatever they cost, keeps tier and resolution', () => {
  const one = phone(0.5);
  one.least = 1000 / 30;
  one.quil.init({ ...auto, deviceScore: 100 });
  const [tier, ratio] = [one.tier(), one.ratio()];
  one.play(600);
  expect([one.tier(), one.ratio()]).toEqual([tier, ratio]);
});

test('a phone that was busy at first, or saved power, is relieved afterwards', () => {
  const one = phone(2);
  one.least = 1000 / 33;
  one.quil.init({ ...auto, deviceScore: 100 });
  one.play(30);
  one.least = 1000 / 60;
  one.play(240);
  expect(one.play(60)).toBeGreaterThan(50);
});

test('a weak phone that begins to save power does not fall through all tiers', () => {
  const one = phone(3.2);
  one.quil.init(auto);
  one.quil.setQuality('high');
  one.play(200);
  expect(one.ratio()).toBeCloseTo(1.2);
  one.quil.autoQuality(true);
  one.least = 1000 / 30;
  one.play(600);
  expect(one.tier()).toBe('medium');
});
