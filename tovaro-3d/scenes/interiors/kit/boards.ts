/** Painted boards, charts and papers of a room, all on a few large pictures. */

import { LinearMipmapLinearFilter, MeshLambertMaterial, PlaneGeometry } from 'three';
import type { Place } from '../../../art/kit/place.ts';
import { CanvasAtlas } from '../../../core/label.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { writeLine } from '../../../services/text/text.ts';
import type { BoardPainter, SignText } from './kit.ts';

export interface Boards {
  add(place: Place, p: Vec3, size: readonly [number, number], key: string, paint: BoardPainter, r?: Vec3): void;
  dispose(): void;
}

const SHEET = 1024;

/** Lines of text on a painted ground. */
export function written({ sheet: [width, height], background, lines }: SignText): BoardPainter {
  return (g, w, h) => {
    g.scale(w / width, h / height);
    g.fillStyle = background;
    // Beyond the board too: its smaller copies mix in what lies beside it.
    g.fillRect(0, 0, 9 * width, 9 * height);
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    for (const { text, size, color, y } of lines) {
      g.fillStyle = color;
      writeLine(g, text, [width / 2, y], size, 0.92 * width);
    }
  };
}

export function createBoards(low: boolean): Boards {
  const cell = low ? 256 : 512;
  const perSheet = (SHEET / cell) ** 2;
  const sheets: { atlas: CanvasAtlas; material: MeshLambertMaterial }[] = [];
  const shapes = new Map<string, { shape: PlaneGeometry; sheet: number }>();

  function shapeFor(key: string, aspect: number, paint: BoardPainter) {
    const known = shapes.get(key);
    if (known) return known;
    const sheet = Math.floor(shapes.size / perSheet);
    if (!sheets[sheet]) {
      const atlas = new CanvasAtlas(SHEET, cell, cell);
      // Seen from across the room, writing would flicker without smaller copies of it.
      atlas.texture.generateMipmaps = true;
      atlas.texture.minFilter = LinearMipmapLinearFilter;
      sheets[sheet] = { atlas, material: new MeshLambertMaterial({ map: atlas.texture }) };
    }
    // The picture keeps the board's shape inside its square cell.
    const [w, h] = aspect > 1 ? [cell, cell / aspect] : [cell * aspect, cell];
    const { u, v, w: du, h: dv } = sheets[sheet].atlas.cell(key, (g) => paint(g, w, h));
    const shape = new PlaneGeometry(1, 1);
    const uv = shape.getAttribute('uv');
    const [share, rise] = [w / cell, h / cell];
    for (let i = 0; i < uv.count; i++)
      uv.setXY(i, u + uv.getX(i) * share * du, v + dv * (1 - rise) + uv.getY(i) * rise * dv);
    const made = { shape, sheet };
    shapes.set(key, made);
    return made;
  }

  return {
    add(place, p, [w, h], key, paint, r) {
      const { shape, sheet } = shapeFor(key, w / h, paint);
      place.add(shape, p, [w, h, 1], { material: sheets[sheet]!.material, tint: 0xffffff }, r);
    },
    dispose() {
      for (const { atlas } of sheets) atlas.dispose();
    },
  };
}
