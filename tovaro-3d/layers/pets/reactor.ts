/** The own pet's answers to its player: it nods, shakes itself, spins under stars, waves with an idea, speaks. */

import { Group } from 'three';
import type { Rect } from '../../core/label.ts';
import { clamp } from '../../core/motion.ts';
import { lookup } from '../../core/outside.ts';
import { tag } from '../../model/chunk-site.ts';
import type { Reactor } from './api.ts';
import { keepInside } from './reactions/keep-inside.ts';
import { BUBBLE_LINE, bubbleTexture, floating, ideaTexture, LETTERS, starTexture } from './reactions/marks.ts';
import { LASTS, moveReacting, type Reaction } from './reactions/motions.ts';

export interface ReactorOptions {
  onSound?: ((name: string, volume: number) => void) | undefined;
  /** Fewer stars. */
  low?: boolean;
}

const MARK = 0.62;
const LONGEST_TALK = 4000;
/** All of the picture but its edge. */
const PICTURE: Rect = { x: -0.96, y: -0.96, width: 1.92, height: 1.92 };

/** The scale at which letters of speech are this high. */
export const speechScale = (height: number): number => (height * BUBBLE_LINE) / (LETTERS * MARK);

export function createReactor({ onSound, low = false }: ReactorOptions = {}): Reactor {
  const holder = tag(new Group(), { noPick: true });
  holder.renderOrder = 20;
  const mark = floating(ideaTexture());
  mark.scale.setScalar(MARK);
  const bubble = floating();
  const star = starTexture();
  const stars = Array.from({ length: low ? 4 : 7 }, () => floating(star));
  holder.add(mark, bubble, ...stars);

  /** In seconds of the page's clock. The mark and the bubble outlive the reaction that brought them. */
  let kind: Reaction | null = null;
  let start = 0;
  let lasts = 0;
  let markEnds = 0;
  let bubbleEnds = 0;
  let bubbleWidth = 0;
  let bubbleHeight = 0;
  const clock = () => performance.now() / 1000;

  function showStars(on: boolean): void {
    for (const one of stars) one.visible = on;
  }

  function begin(next: Reaction, ms?: number): void {
    kind = next;
    start = clock();
    lasts = ms !== undefined && ms > 0 && Number.isFinite(ms) ? ms / 1000 : LASTS[next];
    showStars(next === 'done');
    if (next === 'idea') {
      mark.visible = true;
      markEnds = start + lasts;
    }
    onSound?.(`pet_${next}`, 0.9);
  }

  function moveStars(elapsed: number, share: number): void {
    stars.forEach(({ position, scale, material }, i) => {
      const angle = (2 * Math.PI * i) / stars.length + 2.2 * elapsed;
      const radius = 0.45 + 0.5 * elapsed;
      position.set(radius * Math.cos(angle), -0.6 + 0.9 * elapsed + 0.15 * (i % 2), radius * Math.sin(angle));
      scale.setScalar(0.24 * (1 - 0.6 * share));
      material.opacity = 1 - share;
    });
  }

  return {
    react(word, ms) {
      if (word === 'none') {
        kind = null;
        mark.visible = bubble.visible = false;
        showStars(false);
        return;
      }
      if (lookup(LASTS, word, 0)) begin(word as Reaction, ms);
    },

    say(text, ms = 3000) {
      bubble.visible = text !== '';
      if (!bubble.visible) return;
      const texture = bubbleTexture(text);
      bubble.material.map?.dispose();
      bubble.material.map = texture;
      bubble.material.needsUpdate = true;
      // Letters keep their size, however many lines there are.
      bubbleHeight = (MARK * texture.image.height) / BUBBLE_LINE;
      bubbleWidth = (MARK * texture.image.width) / BUBBLE_LINE;
      bubbleEnds = clock() + clamp(ms, 800, 15_000) / 1000;
      if (kind !== 'talk') begin('talk', Math.min(ms, LONGEST_TALK));
    },

    follow(parent, at, headY, scale) {
      if (holder.parent !== parent) parent.add(holder);
      holder.position.set(at.x, at.y + headY, at.z);
      holder.scale.setScalar(scale);
    },

    apply(root, parts) {
      const now = clock();
      const elapsed = now - start;
      const share = elapsed / Math.max(0.01, lasts);
      if (kind && share >= 1) {
        kind = null;
        showStars(false);
      }
      if (now > markEnds) mark.visible = false;
      if (now > bubbleEnds) bubble.visible = false;
      if (kind === 'done') moveStars(elapsed, share);
      moveReacting(root, parts, kind, elapsed, share, mark.visible);
      mark.position.y = 0.35 + 0.06 * Math.sin(3 * now);
      bubble.position.y = (mark.visible ? 1.15 : 0.55) + (bubbleHeight - MARK) / 2;
      bubble.scale.set(bubbleWidth, bubbleHeight, 1);
    },

    keepInside: (camera, free = PICTURE) => keepInside(holder, [mark, bubble], camera, free),
    hit: (ray) => mark.visible && holder.parent !== null && ray.intersectObject(mark, false).length > 0,
    ideaOn: () => mark.visible,

    clearIdea() {
      if (kind === 'idea') kind = null;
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
