/** The goods of the stalls near the pet, as small pictures on counters and shelves. */

import { type Group, type Mesh, PlaneGeometry, type Raycaster, type Scene } from 'three';
import { Place } from '../../art/kit/place.ts';
import { disposeTree } from '../../core/dispose.ts';
import { ASIDE, type PlacedStall, yawOf } from './layout.ts';
import { createPictures, type Pictures } from './pictures.ts';
import type { MarketStall } from './records.ts';

interface Card {
  stall: MarketStall;
  itemId: string;
  listingId: unknown;
}

const PER_STALL = 12;
/** The edge of a picture, in metres. */
const SIZE = 0.28;
/** The counter's top. */
const COUNTER = 0.945;
/** How far pictures lean back. */
const LEAN = -0.28;

export interface Cards {
  /** Shows the goods of the stalls nearest to `z`, and of the focused one. Does nothing while they are the same. */
  refresh(placed: readonly PlacedStall[], focus: string | null, z: number): void;
  /** Another folder of pictures; empty for none. */
  setBase(base: string): void;
  hit(ray: Raycaster): Card | null;
  clear(): void;
  dispose(): void;
}

/** Goods on display: a picture for each card, in their order, and the trays that they lean on. */
interface Display {
  cards: Card[];
  pictures: Mesh;
  trays: Group;
}

/**
 * Where the goods of a stall stand: in rows that rise like steps, so that one looks over each at the next, and below the
 * sign. The last row leaves the middle to whoever keeps the stall.
 */
function spotOf(k: number): readonly [x: number, y: number, z: number] {
  const [column, row] = [k % 4, k >> 2];
  const x = row < 2 ? -0.72 + 0.48 * column : (column < 2 ? -1 : 1) * (column % 3 ? 0.54 : 0.86);
  return [x, 0.95 + 0.165 * row, 0.58 - 0.24 * row];
}

/** Null when the stalls have nothing to sell. */
function layOut(stalls: readonly PlacedStall[], { material, cellOf }: Pictures): Display | null {
  const front = new Place();
  const wood = new Place();
  const cards: Card[] = [];
  for (const stall of stalls) {
    const { side, z, s } = stall;
    const p = [side * ASIDE, 0, z] as const;
    const [at, tray] = [front, wood].map((place) => place.at(p, [0, yawOf(stall), 0])) as [Place, Place];
    s.items.slice(0, PER_STALL).forEach((item, k) => {
      const [x, y, depth] = spotOf(k);
      const { u, v, w, h } = cellOf(item);
      const shape = new PlaneGeometry(1, 1);
      const uv = shape.getAttribute('uv');
      for (let i = 0; i < uv.count; i++) uv.setXY(i, u + uv.getX(i) * w, v + uv.getY(i) * h);
      const up = SIZE / 2;
      const centre = [x, y + 0.02 + up * Math.cos(LEAN), depth + up * Math.sin(LEAN)] as const;
      at.add(shape, centre, [SIZE, SIZE, 1], { material, tint: 0xffffff }, [LEAN, 0, 0]);
      const step = y + 0.025 - COUNTER;
      tray.box([x, COUNTER + step / 2, depth + 0.02], [0.31, step, 0.22], 0x4a2614);
      cards.push({ stall: s, itemId: item.itemId, listingId: item.listingId ?? null });
    });
  }
  if (cards.length === 0) return null;
  return { cards, pictures: front.pieces.build().children[0] as Mesh, trays: wood.pieces.build() };
}

export function createCards(scene: Scene, low: boolean, poke: () => void): Cards {
  const pictures = createPictures(low, show);
  let near: readonly PlacedStall[] = [];
  let key = '';
  let display: Display | null = null;

  function remove(): void {
    if (!display) return;
    disposeTree(display.pictures);
    disposeTree(display.trays);
    display = null;
  }

  function show(): void {
    remove();
    display = layOut(near, pictures);
    if (display) scene.add(display.pictures, display.trays);
    poke();
  }

  return {
    refresh(placed, focus, z) {
      near = [...placed].sort((a, b) => Math.abs(a.z - z) - Math.abs(b.z - z)).slice(0, low ? 4 : 6);
      const focused = placed.find(({ s }) => s.id === focus);
      if (focused && !near.includes(focused)) near = [...near, focused];
      const next = near.map(({ s }) => `${s.id}:${s.items.map(({ itemId, qty }) => `${itemId}x${qty}`)}`).join('|');
      if (next === key) return;
      key = next;
      show();
    },
    setBase: pictures.setBase,
    hit(ray) {
      if (!display) return null;
      const face = ray.intersectObject(display.pictures)[0]?.faceIndex;
      return face == null ? null : (display.cards[face >> 1] ?? null);
    },
    clear() {
      key = '';
      near = [];
      remove();
    },
    dispose() {
      remove();
      pictures.dispose();
    },
  };
}
