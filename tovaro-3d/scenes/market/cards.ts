/** The goods of the stalls near the pet, as small pictures on counters and shelves. */

import {
  DoubleSide,
  type Intersection,
  type Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Raycaster,
  type Scene,
} from 'three';
import { Place } from '../../art/kit/place.ts';
import { disposeTree } from '../../core/dispose.ts';
import { CanvasAtlas, pill } from '../../core/label.ts';
import { lookup } from '../../core/outside.ts';
import { graphemes } from '../../services/text/text.ts';
import { ASIDE, type PlacedStall, yawOf } from './layout.ts';
import { type MarketItem, streetHash } from './records.ts';

export interface Card {
  stallId: string;
  itemId: string;
  listingId: unknown;
}

const TIERS = { common: '#9a9a9a', good: '#5aa04a', rare: '#3a7ad0', epic: '#9a5ad0' };
const PER_STALL = 12;
const MOST_PICTURES = 100;

type Picture = HTMLImageElement | 'failed';

export interface Cards {
  /** Shows the goods of the stalls nearest to `z`, and of the focused one. Does nothing while they are the same. */
  refresh(placed: readonly PlacedStall[], focus: string | null, z: number): void;
  /** Another folder of pictures; empty for none. */
  setBase(base: string): void;
  hit(ray: Raycaster): Card | null;
  clear(): void;
  dispose(): void;
}

export function createCards(scene: Scene, low: boolean, poke: () => void): Cards {
  const cell = low ? 64 : 128;
  // One cell for every picture that can be in view: six stalls and the focused one hold 84 kinds at most.
  const atlas = new CanvasAtlas(cell * 10, cell, cell);
  const material = new MeshBasicMaterial({ map: atlas.texture, alphaTest: 0.5, side: DoubleSide });
  const pictures = new Map<string, Picture>();
  let base = '';
  let key = '';
  let cards: Card[] = [];
  let shown: Mesh | null = null;
  let trays: ReturnType<Place['pieces']['build']> | null = null;
  let again: (() => void) | null = null;
  let disposed = false;

  function placeholder(g: CanvasRenderingContext2D, { itemId, name, tier }: MarketItem): void {
    const edge = 0.06 * cell;
    pill(g, `hsl(${streetHash(itemId) % 360}, 45%, 62%)`, edge, edge, cell - 2 * edge, cell - 2 * edge, 0.16 * cell);
    g.lineWidth = edge;
    g.strokeStyle = lookup(TIERS, tier, TIERS.common);
    g.stroke();
    g.fillStyle = '#2a1a10';
    g.font = `bold ${Math.round(0.3 * cell)}px system-ui, sans-serif`;
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillText(
      graphemes(name || itemId)
        .slice(0, 2)
        .join(''),
      cell / 2,
      cell / 2,
      cell - 4 * edge,
    );
  }

  /** Asks for an item's picture once; the cards are painted anew when it has come. */
  function request(itemId: string): void {
    if (!base || pictures.has(itemId)) return;
    if (pictures.size >= MOST_PICTURES * 4) pictures.delete(pictures.keys().next().value!);
    const picture = new Image();
    const from = base;
    picture.crossOrigin = 'anonymous';
    picture.onload = () => {
      if (disposed || from !== base) return;
      again?.();
    };
    picture.onerror = () => {
      if (from === base) pictures.set(itemId, 'failed');
    };
    pictures.set(itemId, picture);
    picture.src = `${base.replace(/\/?$/, '/')}${encodeURIComponent(itemId.replace(/\p{Surrogate}/gu, '\ufffd'))}.webp`;
  }

  /** The item's cell: its picture once it is there, a coloured tile until then. */
  function cellFor(item: MarketItem) {
    request(item.itemId);
    const picture = pictures.get(item.itemId);
    const ready = picture instanceof HTMLImageElement && picture.complete && picture.naturalWidth > 0;
    return atlas.cell(`${ready} ${item.itemId}`, (g) => {
      if (ready) g.drawImage(picture, 0, 0, cell, cell);
      else placeholder(g, item);
    });
  }

  function remove(): void {
    if (shown) disposeTree(shown);
    if (trays) disposeTree(trays);
    shown = trays = null;
    cards = [];
  }

  function build(stalls: readonly PlacedStall[]): void {
    remove();
    const front = new Place();
    const wood = new Place();
    for (const stall of stalls) {
      const { side, z, s } = stall;
      const p = [side * ASIDE, 0, z] as const;
      const [at, tray] = [front, wood].map((place) => place.at(p, [0, yawOf(stall), 0])) as [Place, Place];
      s.items.slice(0, PER_STALL).forEach((item, k) => {
        const column = k % 4;
        const row = k < 8 ? k >> 2 : -1;
        const [x, y, depth] =
          row < 0 ? [-0.72 + 0.48 * column, 1.6, -0.42] : [-0.72 + 0.48 * column, 0.95 + 0.04 * row, 0.5 - 0.36 * row];
        const { u, v, w, h } = cellFor(item);
        const shape = new PlaneGeometry(1, 1);
        const uv = shape.getAttribute('uv');
        for (let i = 0; i < uv.count; i++) uv.setXY(i, u + uv.getX(i) * w, v + uv.getY(i) * h);
        const lean = -0.28;
        const centre = [x, y + 0.02 + 0.17 * Math.cos(lean), depth + 0.17 * Math.sin(lean)] as const;
        at.add(shape, centre, [0.34, 0.34, 1], { material, tint: 0xffffff }, [lean, 0, 0]);
        tray.box([x, y + 0.012, depth + 0.04], [0.4, 0.025, 0.24], 0x4a2614);
        cards.push({ stallId: s.id, itemId: item.itemId, listingId: item.listingId ?? null });
      });
    }
    if (cards.length === 0) return;
    shown = front.pieces.build().children[0] as Mesh;
    trays = wood.pieces.build();
    scene.add(shown, trays);
  }

  return {
    refresh(placed, focus, z) {
      const near = [...placed].sort((a, b) => Math.abs(a.z - z) - Math.abs(b.z - z)).slice(0, low ? 4 : 6);
      const focused = placed.find(({ s }) => s.id === focus);
      if (focused && !near.includes(focused)) near.push(focused);
      const next = near.map(({ s }) => `${s.id}:${s.items.map(({ itemId, qty }) => `${itemId}x${qty}`)}`).join('|');
      if (next === key) return;
      key = next;
      again = () => {
        build(near);
        poke();
      };
      again();
    },
    setBase(next) {
      if (next === base) return;
      base = next;
      pictures.clear();
      again?.();
    },
    hit(ray) {
      const met: Intersection | undefined = shown ? ray.intersectObject(shown)[0] : undefined;
      return met?.faceIndex == null ? null : (cards[met.faceIndex >> 1] ?? null);
    },
    clear() {
      key = '';
      again = null;
      remove();
    },
    dispose() {
      disposed = true;
      remove();
      atlas.dispose();
      material.dispose();
    },
  };
}
