/**
 * Plates over places that are held and fought for: who has them, a red ring on the ground while they fight, and what
 * they yield as it comes in.
 */

import { DoubleSide, Group, Matrix4, MeshBasicMaterial, RingGeometry } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import type { Spot } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import { signed } from '../../../model/pick-tile.ts';
import { HOLD_PLATE, type HoldWords } from '../hold-plate.ts';
import type { Labels } from '../labels.ts';
import { YIELD } from './yields.ts';

export interface HoldMark extends Spot {
  id: string;
  /** How high its plate hangs. */
  top: number;
  /** How far the place reaches; the ring lies around it. */
  radius: number;
  words: HoldWords;
}

interface Holds {
  group: Group;
  set(marks: readonly HoldMark[]): void;
  /** Lets a text such as "+🪨3 +🪵2" rise from the plate of a place. */
  produce(id: string, text: string): void;
  /** Shows what lies around (x, z), with the camera `far` away from there; call it while the labels are filled. */
  update(serverMs: number, x: number, z: number, far: number, frame: number): void;
  dispose(): void;
}

/** The most plates, how many of them are opaque, and the most yields in the air. */
const MOST = {
  low: { plates: 20, clear: 6, yields: 4 },
  medium: { plates: 40, clear: 10, yields: 8 },
  high: { plates: 40, clear: 10, yields: 8 },
};
const RANGE = 60;
const RISE_MS = 1500;

/** As over rebel camps, but hidden by what stands in front of it: these lie all around the town. */
const PLATE = { ...HOLD_PLATE, depthTest: true };

interface Yield {
  id: string;
  text: string;
  since: number;
}

const place = new Matrix4();

export function createHolds(quality: Quality, labels: Labels): Holds {
  const { plates, clear, yields } = MOST[quality];
  const low = quality === 'low';
  const glow = new MeshBasicMaterial({ color: 0xff3a2a, transparent: true, depthWrite: false, side: DoubleSide });
  const rings = new InstancePool(new RingGeometry(1, 1.12, 48).rotateX(-Math.PI / 2), glow);
  rings.mesh.renderOrder = 4;
  const group = new Group().add(rings.mesh);
  group.name = 'holds';
  let marks: readonly HoldMark[] = [];
  let near: readonly HoldMark[] = [];
  let rising: Yield[] = [];

  /** The own places first, then those in battle, then the nearest. */
  function choose(x: number, z: number, far: number): void {
    const range = RANGE * Math.max(1, far / 30);
    near = marks
      .map((mark) => ({ mark, away: Math.hypot(mark.x - x, mark.z - z) }))
      .filter(({ away }) => away < range)
      .sort(
        ({ mark: { words: a }, away }, { mark: { words: b }, away: other }) =>
          Number(b.mine ?? false) - Number(a.mine ?? false) ||
          Number(b.battle ?? false) - Number(a.battle ?? false) ||
          away - other,
      )
      .slice(0, plates)
      .map(({ mark }) => mark);
    rings.begin();
    for (const { words, radius, ...at } of near)
      if (words.battle) rings.push(place.makeScale(radius, 1, radius).setPosition(at.x, 0.06, at.z));
    rings.end();
  }

  return {
    group,
    set(next) {
      marks = next;
    },
    produce(id, text) {
      if (!text || !marks.some((mark) => mark.id === id)) return;
      rising = [...rising, { id, text, since: performance.now() }].slice(-yields);
    },
    update(now, x, z, far, frame) {
      if (frame % (low ? 4 : 2) === 0) choose(x, z, far);
      glow.opacity = low ? 0.85 : 0.55 + 0.35 * Math.abs(Math.sin(now / 260));
      for (const [i, { id, words, top, ...at }] of near.entries())
        labels.show(PLATE, words, at.x, top, at.z, { opacity: i < clear ? 1 : 0.55, of: signed('mine', id, at) });
      const clock = performance.now();
      rising = rising.filter(({ since }) => clock - since < RISE_MS);
      for (const { id, text, since } of rising) {
        const mark = near.find((other) => other.id === id);
        if (!mark) continue;
        const risen = (clock - since) / RISE_MS;
        const look = { lift: 1.2 + 2.5 * risen, opacity: Math.min(1, (1 - risen) / 0.3) };
        labels.show(YIELD, { text }, mark.x, mark.top, mark.z, look);
      }
    },
    dispose() {
      rings.dispose();
      rings.mesh.geometry.dispose();
      glow.dispose();
      group.removeFromParent();
    },
  };
}
