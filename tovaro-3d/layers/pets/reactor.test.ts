/*
 * Drives a reactor and a real pet through time that the tests move by hand, and checks what shows
 * and what moves. `performance.now` is replaced by a counter, so `after` can jump whole seconds:
 * it advances the counter, animates the pet, applies the reactor and reports the outcome. Two
 * tests go past the reactor to the helpers for sight and for shortening text.
 */
import { PerspectiveCamera, Raycaster, Scene, type Sprite, Vector2, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import { disposeTree } from '../../core/dispose.ts';
import { isInSight } from './reactions/keep-inside.ts';
import { shortened } from './reactions/marks.ts';
import { createReactor } from './reactor.ts';

let now = 0;
beforeEach(() => {
  now = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
});
afterEach(() => vi.restoreAllMocks());

function scene() {
  const stage = new Scene();
  const kit = createPetKit('low');
  const parts = kit.buildLook({ form: 'sprite' }, undefined);
  stage.add(parts.root);
  const sounds: string[] = [];
  const reactor = createReactor({ onSound: (name) => sounds.push(name) });
  reactor.follow(stage, new Vector3(), 2.3, 1);
  // The reactor's holder is the stage's last child, because `follow` adds it after the pet. This
  // relies on the order in the holder: mark, bubble, then stars.
  const [mark, bubble, ...stars] = stage.children.at(-1)!.children as Sprite[];
  /** Seconds pass, and a frame is drawn. */
  const after = (seconds: number) => {
    now += seconds * 1000;
    kit.animate(parts, now / 1000, 1 / 60, 0);
    reactor.apply(parts.root, parts);
    const { position, rotation } = parts.root;
    return {
      moves: [position.y, rotation.x, rotation.y, rotation.z].some((value) => Math.abs(value) > 1e-9),
      mark: mark!.visible,
      bubble: bubble!.visible,
      stars: stars.some((star) => star.visible),
    };
  };
  const end = () => {
    reactor.dispose();
    disposeTree(parts.root);
  };
  return { reactor, parts, stage, sounds, after, end };
}

const STILL = { moves: false, mark: false, bubble: false, stars: false };

test('each reaction ends by itself, and unknown words start none', () => {
  const { reactor, sounds, after, end } = scene();
  for (const [kind, seconds] of [
    ['ok', 0.95],
    ['no', 1.3],
    ['done', 1.7],
    ['talk', 2.5],
  ] as const) {
    reactor.react(kind);
    expect(after(0.2)).toEqual({ ...STILL, moves: true, stars: kind === 'done' });
    // Now 0.2 s past its length, the reaction is dropped before the pose is set, so this very
    // frame is still.
    expect(after(seconds)).toEqual(STILL);
  }
  expect(sounds).toEqual(['pet_ok', 'pet_no', 'pet_done', 'pet_talk']);
  // Two of these words exist on every plain object's prototype, so a bare property read would find
  // something for them.
  for (const word of ['wave', 'constructor', '__proto__', 'none']) reactor.react(word);
  expect(after(0.2)).toEqual(STILL);
  expect(sounds).toHaveLength(4);
  end();
});

test('the mark of an idea outlives other reactions until it is tapped', () => {
  const { reactor, parts, stage, after, end } = scene();
  reactor.react('idea');
  reactor.react('ok');
  // The nod is long over after 30 s; the movement left is the sway of a pet whose mark waits.
  expect(after(30)).toEqual({ ...STILL, moves: true, mark: true });
  reactor.react('no');
  after(0.1);
  // Shaking the head keeps its arm pose although the mark is up, because waving is left out for
  // `no`.
  expect(parts.armR.rotation.z).toBe(-1.35);

  const camera = new PerspectiveCamera();
  // The holder hangs at 2.3 and the mark about 0.35 above it, so a ray through the picture's
  // centre meets it.
  camera.position.set(0, 2.65, 5);
  camera.updateMatrixWorld();
  stage.updateMatrixWorld();
  const ray = new Raycaster();
  ray.setFromCamera(new Vector2(), camera);
  expect(reactor.hit(ray)).toBe(true);
  reactor.clearIdea();
  expect(reactor.hit(ray)).toBe(false);
  expect(after(2)).toEqual(STILL);

  reactor.react('idea', 5000);
  expect(after(4.9).mark).toBe(true);
  expect(after(0.2).mark).toBe(false);
  end();
});

test('a bubble stays for its time, the talk for four seconds of it', () => {
  const { reactor, sounds, after, end } = scene();
  reactor.say('สวัสดี', 20_000);
  expect(after(3.9)).toEqual({ ...STILL, moves: true, bubble: true });
  expect(after(0.2)).toEqual({ ...STILL, bubble: true });
  // 14.9 s after the words; the 20 s asked for were cut to 15, and the next step lands at 15.1.
  expect(after(10.8).bubble).toBe(true);
  expect(after(0.2)).toEqual(STILL);
  reactor.say('Hi', 500);
  // The 500 ms were raised to 800, so the bubble is still up at 0.7 s.
  expect(after(0.7).bubble).toBe(true);
  reactor.say('');
  expect(after(0)).toEqual(STILL);
  expect(sounds).toEqual(['pet_talk', 'pet_talk']);
  end();
});

test('words come into the picture for a pet that is in it, and stay over one that is elsewhere', () => {
  const camera = new PerspectiveCamera(50, 0.5);
  camera.position.set(0, 1, 5);
  camera.updateMatrixWorld();
  // The second pet is so near that its feet fall far below the picture, yet its head, at about
  // -1.07, counts as just beside it. The last stands behind the camera.
  const seen = [
    [0, 0, 0],
    [0, -1, 4.2],
    [9, 0, 0],
    [0, 0, 9],
  ].map(([x, y, z]) => isInSight(new Vector3(x, y, z), 1.6, camera));
  expect(seen).toEqual([true, true, false, false]);
});

test('long speech is cut between characters, never inside one', () => {
  const family = '👨‍👩‍👧‍👦';
  // This family is 11 units long: ten make 110, and an eleventh would make 121.
  expect(shortened(family.repeat(20))).toBe(family.repeat(10));
  expect(shortened('x'.repeat(120))).toHaveLength(120);
  expect(shortened(`${'x'.repeat(119)}👍`)).toBe('x'.repeat(119));
});
