/** The own pet's answers to its player: it nods, shakes itself, spins under stars, waves with an idea, speaks. */

import { Group, type Sprite, Vector3 } from 'three';
import type { Rect } from '../../core/label.ts';
import { clamp } from '../../core/motion.ts';
import { lookup } from '../../core/outside.ts';
import { tag } from '../../model/chunk-site.ts';
import type { Sound } from '../../model/sounds.ts';
import type { Reactor } from './api.ts';
import { isInSight, keepInside } from './reactions/keep-inside.ts';
import { BUBBLE_LINE, bubbleTexture, floating, ideaTexture, LETTERS, starTexture } from './reactions/marks.ts';
import { LASTS, moveReacting, type Reaction } from './reactions/motions.ts';

interface ReactorOptions {
  onSound?: ((name: Sound, volume: number) => void) | undefined;
  /** Fewer stars. */
  low?: boolean;
}

/**
 * Height of the mark, and of a bubble with one line, before the holder's own scale.
 */
const MARK = 0.62;
/**
 * Milliseconds, like the `ms` that callers pass, and not seconds like the clock.
 */
const LONGEST_TALK = 4000;
/** All of the picture but its edge. */
const PICTURE: Rect = { x: -0.96, y: -0.96, width: 1.92, height: 1.92 };

/** The scale at which letters of speech are this high. */
export const speechScale = (height: number): number => (height * BUBBLE_LINE) / (LETTERS * MARK);

interface Reacting {
  kind: Reaction;
  /** Seconds of the page's clock, as all times here. */
  start: number;
  lasts: number;
}

const clock = () => performance.now() / 1000;

/** Around the pet, outwards and up, until they are gone. */
function moveStars(stars: readonly Sprite[], elapsed: number, share: number): void {
  stars.forEach(({ position, scale, material }, i) => {
    const angle = (2 * Math.PI * i) / stars.length + 2.2 * elapsed;
    const radius = 0.45 + 0.5 * elapsed;
    // Every second star flies 0.15 higher, so that they don't form a flat ring.
    position.set(radius * Math.cos(angle), -0.6 + 0.9 * elapsed + 0.15 * (i % 2), radius * Math.sin(angle));
    scale.setScalar(0.24 * (1 - 0.6 * share));
    material.opacity = 1 - share;
  });
}

/**
 * One holder carries the mark, the bubble and the stars. Calls start reactions and set end times;
 * `apply` reads them against the clock in each frame, so no timers have to be cancelled.
 * `keepInside` changes what `follow` has set and therefore has to come after it.
 */
export function createReactor({ onSound, low = false }: ReactorOptions = {}): Reactor {
  const holder = tag(new Group(), { noPick: true });
  holder.renderOrder = 20;
  const mark = floating(ideaTexture());
  mark.scale.setScalar(MARK);
  const bubble = floating();
  const star = starTexture();
  const stars = Array.from({ length: low ? 4 : 7 }, () => floating(star));
  holder.add(mark, bubble, ...stars);

  // Kept apart from the holder, which hangs at head height: the difference of the two is how tall
  // the pet counts in `keepInside`.
  const feet = new Vector3();
  let reacting: Reacting | null = null;
  /** The mark and the bubble outlive the reaction that brought them. */
  let markEnds = 0;
  let bubbleEnds = 0;

  function turnTo(next: Reacting | null): void {
    reacting = next;
    // As every change of reaction passes here, the stars vanish with whatever ends or replaces
    // `done`.
    for (const one of stars) one.visible = next?.kind === 'done';
  }

  function begin(kind: Reaction, ms?: number): void {
    const start = clock();
    // A missing, zero, negative or infinite time falls back to the reaction's usual length.
    const lasts = ms !== undefined && ms > 0 && Number.isFinite(ms) ? ms / 1000 : LASTS[kind];
    turnTo({ kind, start, lasts });
    if (kind === 'idea') {
      mark.visible = true;
      markEnds = start + lasts;
    }
    onSound?.(`pet_${kind}`, 0.9);
  }

  return {
    react(word, ms) {
      if (word === 'none') {
        turnTo(null);
        mark.visible = bubble.visible = false;
        return;
      }
      // No reaction lasts 0 seconds, so 0 can stand for an unknown word.
      if (lookup(LASTS, word, 0)) begin(word as Reaction, ms);
    },

    say(text, ms = 3000) {
      bubble.visible = text !== '';
      if (!bubble.visible) return;
      const texture = bubbleTexture(text);
      // Each speech draws a new texture, and three.js frees the old one only when told.
      bubble.material.map?.dispose();
      bubble.material.map = texture;
      // The first speech takes the material from no map to a map, which needs another shader.
      bubble.material.needsUpdate = true;
      // Letters keep their size, however many lines there are.
      const { width, height } = texture.image;
      // Two lines make 162 pixels, so the bubble is 0.62 * 162 / 112, about 0.9 high.
      bubble.scale.set((MARK * width) / BUBBLE_LINE, (MARK * height) / BUBBLE_LINE, 1);
      bubbleEnds = clock() + clamp(ms, 800, 15_000) / 1000;
      // Words that arrive while the pet is talking change the bubble but neither restart the
      // movement nor repeat the sound.
      if (reacting?.kind !== 'talk') begin('talk', Math.min(ms, LONGEST_TALK));
    },

    follow(parent, at, headY, scale) {
      if (holder.parent !== parent) parent.add(holder);
      feet.set(at.x, at.y, at.z);
      holder.position.set(at.x, at.y + headY, at.z);
      // Sets the scale afresh, since `keepInside` multiplies it; otherwise the holder would shrink
      // further with each frame.
      holder.scale.setScalar(scale);
    },

    apply(root, parts) {
      const now = clock();
      const elapsed = now - (reacting?.start ?? now);
      const share = elapsed / Math.max(0.01, reacting?.lasts ?? 1);
      // Comes before the pose, so that an ended reaction is passed on as null and the pet returns
      // to rest instead of freezing in its last position.
      if (share >= 1) turnTo(null);
      if (now > markEnds) mark.visible = false;
      if (now > bubbleEnds) bubble.visible = false;
      if (reacting?.kind === 'done') moveStars(stars, elapsed, share);
      if (root && parts) moveReacting(root, parts, reacting?.kind ?? null, elapsed, share, mark.visible);
      mark.position.y = 0.35 + 0.06 * Math.sin(3 * now);
      // Half of the height beyond one line is added, so a longer speech grows upwards and not down
      // into the pet or the mark.
      bubble.position.y = (mark.visible ? 1.15 : 0.55) + (bubble.scale.y - MARK) / 2;
    },

    // The call inside goes to the imported function, not to this method. Stars are not measured,
    // but move along with the holder.
    keepInside(camera, free = PICTURE) {
      // Over an empty street it would point at nobody.
      if (isInSight(feet, holder.position.y - feet.y, camera)) keepInside(holder, [mark, bubble], camera, free);
    },
    // A three.js raycaster also hits invisible objects, hence the first check.
    hit: (ray) => mark.visible && holder.parent !== null && ray.intersectObject(mark, false).length > 0,
    ideaOn: () => mark.visible,

    clearIdea() {
      // Another reaction that is playing meanwhile goes on to its end.
      if (reacting?.kind === 'idea') turnTo(null);
      mark.visible = false;
    },

    dispose() {
      holder.removeFromParent();
      star.dispose();
      for (const { material } of [mark, bubble, ...stars]) {
        material.map?.dispose();
        material.dispose();
      }
    },
  };
}
