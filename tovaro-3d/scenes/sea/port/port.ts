/** The pier's bollards, posts and plates, the crane, and the buildings behind it. Built once. */

import { Box3, Vector3 } from 'three';
import { createBoards, written } from '../../../art/kit/boards.ts';
import { GOLD, HALL, Place } from '../../../art/kit/place.ts';
import { roofTier } from '../../../art/kit/roof.ts';
import { T } from '../../../services/text/text.ts';
import { TILE } from '../chart/grid.ts';
import type { SeaContext } from '../context.ts';
import { LAND_H } from '../land/ground.ts';
import type { SeaBerth, SeaPort } from '../summary.ts';

const DECK = LAND_H[TILE.pier]!;
const SHORE = LAND_H[TILE.mainland]!;
const TILES = 0xa8432f;

/** What a berth is called: its number, or its id where that has none. */
export function berthNumber(id: string): string {
  const digits = id.replace(/\D/g, '').replace(/^0+/, '');
  return digits || id;
}

function pier(place: Place, { pier: p, berths, y }: SeaPort): void {
  for (const [edge, out] of [
    [p.y0, -1],
    [p.y1 + 1, 1],
  ] as const) {
    for (let x = p.x0; x <= p.x1; x += 2) {
      place.cyl([x + 0.5, DECK + 0.16, edge - 0.16 * out], [0.18, 0.32, 0.18], 0x4a3a2a);
      place.cyl([x + 0.5, DECK + 0.32, edge - 0.16 * out], [0.26, 0.06, 0.26], 0x5a4a38);
    }
    for (let x = p.x0; x <= p.x1; x += 3) place.cyl([x + 0.5, -0.2, edge + 0.1 * out], [0.2, 1.4, 0.2], 0x5a3a20);
  }
  for (const berth of berths) {
    const away = berth.y < y ? -1 : 1;
    if (berth.kind === 'cargo') {
      const [cx, cz] = [berth.x + berth.w / 2, berth.y + berth.h / 2];
      for (const side of [-1, 1]) {
        place.cyl([cx + 3.6 * side, 0.35, cz], [0.42, 1.5, 0.42], 0x3a2e24);
        place.cyl([cx + 3.6 * side, 0.95, cz], [0.5, 0.14, 0.5], 0xe8c040);
        place.cyl([cx + 3.6 * side, 1.08, cz], [0.3, 0.14, 0.3], 0x3a2e24);
      }
      continue;
    }
    // Boats lie with their bows to the sea: what they are tied to stands half-way to the next one.
    const next = berths.filter((other) => other.y === berth.y && other.x > berth.x).map((other) => other.x - berth.x);
    const [x, z] = [berth.x + 0.5 + Math.min(3, ...next) / 2, berth.y + 0.5 + 2.1 * away];
    place.cyl([x, 0.15, z], [0.22, 1.5, 0.22], 0x5a3a20);
    place.cyl([x, 0.62, z], [0.3, 0.07, 0.3], 0xc8b48a);
    place.cone([x, 0.98, z], [0.28, 0.18, 0.28], 0xe8e0cc);
  }
}

function warehouse(place: Place): void {
  place.box([0, 1.4, 0], [6, 2.8, 4.5], 0xd8c49a);
  place.box([0, 0.2, 0], [6.2, 0.4, 4.7], HALL.stone);
  for (const x of [-3, 0, 3]) place.box([x, 1.5, 2.26], [0.2, 2.7, 0.08], HALL.teakDark);
  for (const x of [-1.5, 1.5]) {
    place.box([x, 1.1, 2.27], [1.7, 2, 0.06], HALL.teak);
    for (const k of [-0.4, 0.4]) place.box([x + k, 1.1, 2.31], [0.06, 1.9, 0.02], HALL.teakDark);
    place.box([x, 2.4, 2.28], [1.3, 0.3, 0.05], 0x2a3a46);
  }
  roofTier(place.pieces, [0, 2.75, 0], [7.4, 1.7, 5.6], { colour: TILES, trim: HALL.gold, hang: true, chofa: true });
}

/** The way back into the city. */
function gate(place: Place): void {
  for (const side of [-1, 1]) {
    place.box([0, 2, 1.6 * side], [0.7, 4, 0.7], 0x9b4a33);
    place.box([0, 0.25, 1.6 * side], [0.95, 0.5, 0.95], HALL.stone);
    for (const y of [0.7, 3.6]) place.box([0, y, 1.6 * side], [0.8, 0.12, 0.8], HALL.gold);
  }
  place.box([0, 4.1, 0], [0.9, 0.5, 4.6], 0x9b4a33);
  place.box([0, 4.4, 0], [1, 0.12, 4.8], GOLD);
  const roof = place.at([0, 4.45, 0], [0, Math.PI / 2, 0]);
  roofTier(roof.pieces, [0, 0, 0], [2, 0.9, 5.2], { colour: TILES, trim: HALL.gold, hang: true, chofa: true });
}

function crane(place: Place, { x0, y0 }: SeaPort['pier'], berth: SeaBerth): void {
  const foot = [x0 + 0.6, y0 + 0.4] as const;
  const [dx, dz] = [berth.x + berth.w / 2 - foot[0], berth.y + berth.h / 2 - foot[1]];
  const length = Math.hypot(dx, dz) || 1;
  const yellow = 0xd8a428;
  const at = place.at([foot[0], DECK, foot[1]], [0, Math.atan2(-dz, dx), 0]);
  at.box([0, 0.15, 0], [1.3, 0.3, 1.3], 0x4a3a2e);
  at.box([0, 2.9, 0], [0.42, 5.5, 0.42], yellow);
  for (let i = 0; i < 6; i++) at.box([0, 0.9 + 0.8 * i, 0.22], [0.5, 0.06, 0.06], 0xb8862c, [0, 0, i % 2 ? 0.9 : -0.9]);
  at.box([0.1, 4.9, 0.5], [0.8, 0.8, 0.6], 0xf2ece0);
  at.box([0.51, 4.95, 0.5], [0.03, 0.4, 0.46], 0x2a3a46);
  at.box([0.55 * length, 5.6, 0], [1.15 * length, 0.26, 0.26], yellow);
  at.box([0.28 * length, 6.15, 0], [0.62 * length, 0.05, 0.05], 0x3a3a3a, [0, 0, -1 / length]);
  at.box([0, 6.1, 0], [0.14, 1, 0.14], yellow);
  at.box([-0.9, 5.4, 0], [0.8, 0.6, 0.8], 0x3a3a3a);
  at.box([length, 4.3, 0], [0.05, 2.5, 0.05], 0x2a2a2a);
  at.box([length, 2.95, 0], [0.3, 0.25, 0.3], 0x6a6a6a);
}

export function createPort({ summary, stage, obstacles }: SeaContext): void {
  const { port } = summary;
  if (!port.built) return;
  const { y0, x1, y1 } = port.pier;
  const cargo = port.berths.find(({ kind }) => kind === 'cargo');
  const still = Place.shapeOf((place) => {
    pier(place, port);
    if (cargo) crane(place, port.pier, cargo);
    const shore = place.at([x1 + 2, SHORE, (y0 + y1) / 2 + 0.5]);
    warehouse(shore.at([4, 0, -7], [0, -Math.PI / 2, 0]));
    gate(shore.at([1, 0, 0]));
    for (let i = 0; i < 6; i++) {
      const at = shore.at([2 + 1.1 * (i % 3), 0.4 + 0.8 * Math.floor(i / 3), 5], [0, 0.1 * i, 0]);
      at.box([0, 0, 0], [1, 0.8, 1], [0x8a5a2a, 0x5a7a9a, 0xa84a3a][i % 3]!);
      at.box([0, 0, 0], [1.04, 0.1, 1.04], HALL.teakDark);
    }
  });
  stage.scene.add(still);
  const [x, z] = [x1 + 6, (y0 + y1) / 2 - 6.5];
  obstacles.add(new Box3(new Vector3(x - 2.8, 0, z - 3.7), new Vector3(x + 2.8, SHORE + 4.4, z + 3.7)));

  const boards = createBoards(256);
  const plates = new Place();
  const plate = (text: string, x: number, z: number, w: number, aspect = 2) => {
    const lines = [{ text, size: 38, color: '#4a3020', y: 33 }];
    const painted = written({ sheet: [64 * aspect, 64], background: '#e9dcbc', frame: '#6a4a2a', lines });
    const { shape, material } = boards.board(text, aspect, painted);
    plates.add(shape, [x, DECK + 0.03, z], [w, w / aspect, 1], { material, tint: 0xffffff }, [-Math.PI / 2, 0, 0]);
  };
  for (const { id, kind, x, y, w, h } of port.berths) {
    const north = y < port.y;
    if (kind !== 'cargo') plate(berthNumber(id), x + 0.5, north ? y0 + 0.45 : y1 + 0.55, 0.8);
    else plate(T('货船'), x + w / 2, y + h / 2 + (north ? 2.1 : -2.1), 2.1, 3.5);
  }
  stage.scene.add(plates.pieces.build());
}
