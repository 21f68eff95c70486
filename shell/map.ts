/** A town from above, one square per tile, to judge its layout: `?map=small`, `zoom` pixels per tile, `paths=1`. */

import type { Town } from './town/records.ts';
import { LEGEND, type Rect, type Tile } from './town/tiles.ts';
import { buildTown, type TownSize } from './town/town.ts';

const COLOURS: Record<(typeof LEGEND)[Tile], string> = {
  grass: '#93a35f',
  road: '#d3bc92',
  wall: '#8d3f2b',
  gate: '#3a1a10',
  official: '#dccba6',
  plot: '#b7a878',
  farm: '#a8bd62',
  forest: '#4a6a38',
  mine: '#8b7f6c',
  beach: '#e6d5a4',
  sea: '#35637c',
  water: '#5b97b4',
  mountain: '#655c50',
  bridge: '#8a6845',
  seapier: '#7a5636',
};
const ROOFS = ['#9a8a5a', '#b8964e', '#b8442a', '#3e7a4e', '#f0e0b0'];
const GROUNDS: Record<string, string> = {
  paddy: '#8fc4b8',
  orchard: '#5f8a3a',
  garden: '#8a6a3a',
  flowerbed: '#d88ab0',
  pond: '#4e88a3',
  field: '#b89a5a',
};

export function drawTown(town: Town, zoom: number): HTMLCanvasElement {
  const { map } = town;
  const canvas = document.createElement('canvas');
  canvas.width = map.width * zoom;
  canvas.height = map.height * zoom;
  const pen = canvas.getContext('2d')!;
  const box = ({ x, y, w, h }: Rect, colour: string, inset = 0) => {
    pen.fillStyle = colour;
    pen.fillRect((x + inset) * zoom, (y + inset) * zoom, (w - 2 * inset) * zoom, (h - 2 * inset) * zoom);
  };
  for (let y = 0; y < map.height; y++)
    for (let x = 0; x < map.width; x++) box({ x, y, w: 1, h: 1 }, COLOURS[LEGEND[map.at(x, y)!]]);
  for (const field of town.fields) if (!field.yardKind) box(field, GROUNDS[field.ground] ?? '#000', 0.1);
  const front = { north: [0.5, 0.1], south: [0.5, 0.9], west: [0.1, 0.5], east: [0.9, 0.5] } as const;
  for (const plot of town.plots) {
    const level = plot.building?.level ?? 0;
    if (plot.owner) box(plot, ROOFS[level]!, level ? 0.7 : 1.6);
    const [fx, fy] = front[plot.facing];
    box({ x: plot.x + plot.w * fx - 0.3, y: plot.y + plot.h * fy - 0.3, w: 0.6, h: 0.6 }, '#402010');
  }
  for (const stall of town.stalls) box({ ...stall, w: 1, h: 1 }, stall.status === 'free' ? '#fff' : '#d83a2a', 0.15);
  pen.font = `bold ${Math.max(9, zoom * 1.7)}px system-ui`;
  pen.textAlign = 'center';
  for (const official of town.officials) {
    if (official.kind !== 'market') box(official, '#a8352f', 0.3);
    pen.fillStyle = '#000';
    pen.fillText(
      official.workshop ?? official.kind,
      (official.x + official.w / 2) * zoom,
      (official.y + official.h / 2) * zoom,
    );
    box({ ...official.door, w: 1, h: 1 }, '#ffe040', 0.2);
  }
  for (const node of town.nodes) {
    box({ ...node, w: 1, h: 1 }, '#ff00d0', 0.05);
    pen.fillStyle = '#fff';
    if (zoom > 5) pen.fillText(node.kind, (node.x + 0.5) * zoom, node.y * zoom);
  }
  for (const { x, y } of town.teleports) box({ x, y, w: 1, h: 1 }, '#30d0ff');
  return canvas;
}

const address = new URLSearchParams(location.search);
if (address.has('map')) {
  const town = buildTown(address.get('map') as TownSize, Number(address.get('seed') ?? 7));
  document.body.append(drawTown(town, Number(address.get('zoom') ?? 5)));
  const { plots, stalls, nodes, fields, officials } = town;
  const counts = [plots, stalls, nodes, fields, officials].map((list) => list.length);
  const levels = [0, 1, 2, 3, 4].map((level) => plots.filter((plot) => (plot.building?.level ?? 0) === level).length);
  Object.assign(window, { shotReady: true, shotInfo: { counts, levels } });
}
