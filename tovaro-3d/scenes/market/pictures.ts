/** The goods' pictures, all on one texture. Until one has come, a coloured tile stands in for it. */

import { DoubleSide, type Material, MeshBasicMaterial } from 'three';
import { CanvasAtlas, pill } from '../../core/label.ts';
import { lookup } from '../../core/outside.ts';
import { graphemes } from '../../services/text/text.ts';
import { type MarketItem, streetHash } from './records.ts';

const TIERS = { common: '#9a9a9a', good: '#5aa04a', rare: '#3a7ad0', epic: '#9a5ad0' };
/** As many are kept, also of goods that are out of view. */
const MOST = 400;

export interface Pictures {
  material: Material;
  /** Another folder of pictures; empty for none. */
  setBase(base: string): void;
  cellOf(item: MarketItem): ReturnType<CanvasAtlas['cell']>;
  dispose(): void;
}

function paintTile(g: CanvasRenderingContext2D, { itemId, name, tier }: MarketItem, size: number): void {
  const edge = 0.06 * size;
  pill(g, `hsl(${streetHash(itemId) % 360}, 45%, 62%)`, [edge, edge, size - 2 * edge, size - 2 * edge], 0.16 * size);
  g.lineWidth = edge;
  g.strokeStyle = lookup(TIERS, tier, TIERS.common);
  g.stroke();
  g.fillStyle = '#2a1a10';
  g.font = `bold ${Math.round(0.3 * size)}px system-ui, sans-serif`;
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  const letters = graphemes(name || itemId).slice(0, 2);
  g.fillText(letters.join(''), size / 2, size / 2, size - 4 * edge);
}

/** `changed` is told when cells have to be asked for anew. */
export function createPictures(low: boolean, changed: () => void): Pictures {
  const size = low ? 64 : 128;
  // One cell for every picture that can be in view: six stalls and the focused one hold 84 kinds at most.
  const atlas = new CanvasAtlas(size * 10, size, size);
  const material = new MeshBasicMaterial({ map: atlas.texture, alphaTest: 0.5, side: DoubleSide });
  const pictures = new Map<string, HTMLImageElement>();
  let base = '';

  /** Asks for an item's picture once, be it that there is none. */
  function request(itemId: string): void {
    if (!base || pictures.has(itemId)) return;
    if (pictures.size >= MOST) pictures.delete(pictures.keys().next().value!);
    const picture = new Image();
    const from = base;
    picture.crossOrigin = 'anonymous';
    picture.onload = () => {
      if (from === base) changed();
    };
    pictures.set(itemId, picture);
    picture.src = `${base.replace(/\/?$/, '/')}${encodeURIComponent(itemId.replace(/\p{Surrogate}/gu, '\ufffd'))}.webp`;
  }

  return {
    material,
    setBase(next) {
      if (next === base) return;
      base = next;
      pictures.clear();
      changed();
    },
    cellOf(item) {
      request(item.itemId);
      const picture = pictures.get(item.itemId);
      const ready = picture?.complete === true && picture.naturalWidth > 0;
      return atlas.cell(`${ready} ${item.itemId}`, (g) => {
        if (ready) g.drawImage(picture, 0, 0, size, size);
        else paintTile(g, item, size);
      });
    },
    dispose() {
      // What still comes is for nobody.
      base = '';
      atlas.dispose();
      material.dispose();
    },
  };
}
