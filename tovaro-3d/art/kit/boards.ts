/** Painted boards, charts, papers and signs, many of them on one picture, so that they are drawn together. */

import {
  type BufferGeometry,
  LinearMipmapLinearFilter,
  type Material,
  MeshLambertMaterial,
  PlaneGeometry,
} from 'three';
import { shared } from '../../core/dispose.ts';
import { CanvasAtlas } from '../../core/label.ts';
import { writeLine } from '../../services/text/text.ts';

interface TextLine {
  text: string;
  /** Pixels. */
  size: number;
  color: string;
  y: number;
}

export interface SignText {
  /** Pixels across and down; sizes and heights of the lines are told in them. */
  sheet: readonly [number, number];
  background: string;
  /** A line around the sign. */
  frame?: string;
  lines: readonly TextLine[];
}

export type BoardPainter = (g: CanvasRenderingContext2D, width: number, height: number) => void;

interface Boards {
  /** A board that is `aspect` times as wide as high: a plane of edge 1, facing +z. Equal keys share their picture. */
  board(key: string, aspect: number, paint: BoardPainter): { shape: BufferGeometry; material: Material };
  dispose(): void;
}

const SHEET = 1024;

/** The size in which a line keeps to `room` pixels of height: marks stand far above and below letters of Burmese. */
function lowered(g: CanvasRenderingContext2D, text: string, size: number, room: number): number {
  g.font = `bold ${size}px system-ui, sans-serif`;
  const { actualBoundingBoxAscent: up, actualBoundingBoxDescent: down } = g.measureText(text);
  return size * Math.min(1, room / (2 * Math.max(up, down)));
}

/** Lines of text on a painted ground. */
export function written({ sheet: [width, height], background, frame, lines }: SignText): BoardPainter {
  return (g, w, h) => {
    g.scale(w / width, h / height);
    // Beyond the board too: its smaller copies mix in what lies beside it.
    g.fillStyle = frame ?? background;
    g.fillRect(0, 0, 9 * width, 9 * height);
    if (frame) {
      const edge = 0.08 * height;
      g.fillStyle = background;
      g.fillRect(edge, edge, width - 2 * edge, height - 2 * edge);
    }
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    for (const { text, size, color, y } of lines) {
      g.fillStyle = color;
      writeLine(g, text, [width / 2, y], lowered(g, text, size, 1.84 * Math.min(y, height - y)), 0.92 * width);
    }
  };
}

/** `cell` is the length in pixels of a board's longer side; what is `lasting` belongs to the page. */
export function createBoards(cell: 256 | 512, lasting = false): Boards {
  const perSheet = (SHEET / cell) ** 2;
  const sheets: { atlas: CanvasAtlas; material: MeshLambertMaterial }[] = [];
  const made = new Map<string, ReturnType<Boards['board']>>();

  function openSheet() {
    const atlas = new CanvasAtlas(SHEET, cell, cell);
    // Seen from afar, writing would flicker without smaller copies of it.
    atlas.texture.generateMipmaps = true;
    atlas.texture.minFilter = LinearMipmapLinearFilter;
    const material = new MeshLambertMaterial({ map: atlas.texture, name: 'boards' });
    if (lasting) for (const resource of [atlas.texture, material]) shared(resource);
    const sheet = { atlas, material };
    sheets.push(sheet);
    return sheet;
  }

  return {
    board(key, aspect, paint) {
      const known = made.get(key);
      if (known) return known;
      const { atlas, material } = made.size % perSheet === 0 ? openSheet() : sheets.at(-1)!;
      // The picture keeps the board's shape inside its square cell.
      const [w, h] = aspect > 1 ? [cell, cell / aspect] : [cell * aspect, cell];
      const { u, v, w: du, h: dv } = atlas.cell(key, (g) => paint(g, w, h));
      const shape = new PlaneGeometry(1, 1);
      const uv = shape.getAttribute('uv');
      const [share, rise] = [w / cell, h / cell];
      for (let i = 0; i < uv.count; i++)
        uv.setXY(i, u + uv.getX(i) * share * du, v + dv * (1 - rise) + uv.getY(i) * rise * dv);
      const board = { shape, material };
      made.set(key, board);
      return board;
    },
    dispose() {
      for (const { atlas } of sheets) atlas.dispose();
    },
  };
}
