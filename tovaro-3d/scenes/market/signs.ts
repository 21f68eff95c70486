/** The written things of a lane: a sign over every stall, its name at the far end, and the ways to the next lanes. */

import { MeshLambertMaterial, PlaneGeometry } from 'three';
import { vacantPaper, vacantText } from '../../art/env/stall-goods.ts';
import type { Place } from '../../art/kit/place.ts';
import { CanvasAtlas } from '../../core/label.ts';
import { cssColor } from '../../core/outside.ts';
import type { Vec3 } from '../../core/pieces.ts';
import { fitText, T, Tf } from '../../services/text/text.ts';
import { isVacant, type Lane, type MarketStall, STREETS } from './records.ts';

const CELL = { width: 256, height: 64 };

type Painter = (g: CanvasRenderingContext2D, width: number, height: number) => void;

/** Writes a line in the largest size that fits: long words get smaller before they get shorter. */
function write(g: CanvasRenderingContext2D, text: string, y: number, most: number, least: number, weight = 'bold') {
  const room = CELL.width - 20;
  let size = most;
  const font = () => (g.font = `${weight} ${size}px system-ui, sans-serif`);
  font();
  while (size > least && g.measureText(text).width > room) {
    size -= 1;
    font();
  }
  g.fillText(fitText(g, text, room), CELL.width / 2, y);
}

/** A picture, and a key that names all it depends on: a stall changes hands, a lane gives way to the next. */
type Sign = readonly [key: string, paint: Painter];

function stallSign(stall: MarketStall, colour: number): Sign {
  const vacant = isVacant(stall);
  const words = stall.title || stall.owner?.petName || stall.npc?.name || T(vacantText(stall.id));
  const second = vacant ? stall.label : '';
  const paper = vacant ? vacantPaper(stall.id) : '#f2e2b8';
  const paint: Painter = (g, w, h) => {
    g.fillStyle = paper;
    g.fillRect(0, 0, w, h);
    g.fillStyle = cssColor(colour);
    g.fillRect(0, 0, w, 7);
    g.fillRect(0, h - 7, w, 7);
    g.fillStyle = vacant ? '#7a6a5a' : '#5a2a10';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    if (!second) {
      write(g, words, 33, 34, 16);
      return;
    }
    write(g, words, 24, 28, 14);
    g.fillStyle = '#6a5a4a';
    write(g, second, 47, 15, 10, 'normal');
  };
  return [[words, second, paper, colour, vacant].join('\n'), paint];
}

const plate = (text: string, paper: string, ink: string): Sign => [
  `${text}\n${paper}`,
  (g, w, h) => {
    g.fillStyle = paper;
    g.fillRect(0, 0, w, h);
    g.strokeStyle = ink;
    g.globalAlpha = 0.5;
    g.lineWidth = 3;
    g.strokeRect(5, 5, w - 10, h - 10);
    g.globalAlpha = 1;
    g.fillStyle = ink;
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    write(g, text, h / 2 + 1, 32, 15);
  },
];

export interface Signs {
  stall(place: Place, stall: MarketStall, colour: number, p: Vec3, size: readonly [number, number], r: Vec3): void;
  lane(place: Place, lane: Lane, p: Vec3): void;
  /** The way to another lane; `side` is where its arrow points. */
  way(place: Place, lane: Lane, side: -1 | 1, p: Vec3): void;
  dispose(): void;
}

const nameOf = (lane: Lane) => T(STREETS.find((street) => street.lane === lane)!.name);

/** Room for thirty stalls, the lane's name and both ways. */
export function createSigns(): Signs {
  const atlas = new CanvasAtlas(1024, CELL.width, CELL.height);
  const material = new MeshLambertMaterial({ map: atlas.texture });

  function put(place: Place, [key, paint]: Sign, p: Vec3, [w, h]: readonly [number, number], r?: Vec3): void {
    const cell = atlas.cell(key, (g) => paint(g, CELL.width, CELL.height));
    const shape = new PlaneGeometry(1, 1);
    const uv = shape.getAttribute('uv');
    for (let i = 0; i < uv.count; i++) uv.setXY(i, cell.u + uv.getX(i) * cell.w, cell.v + uv.getY(i) * cell.h);
    place.add(shape, p, [w, h, 1], { material, tint: 0xffffff }, r);
  }

  return {
    stall: (place, stall, colour, p, size, r) => put(place, stallSign(stall, colour), p, size, r),
    lane: (place, lane, p) => put(place, plate(nameOf(lane), '#7a1e14', '#f2d27a'), p, [3.2, 0.8]),
    way(place, lane, side, p) {
      const text = Tf('去{lane}', { lane: nameOf(lane) });
      put(place, plate(side < 0 ? `← ${text}` : `${text} →`, '#f2e2b8', '#5a2a10'), p, [1.3, 0.33]);
    },
    dispose() {
      atlas.dispose();
      material.dispose();
    },
  };
}
