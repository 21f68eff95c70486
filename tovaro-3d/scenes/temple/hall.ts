/** The hall around the statue: red columns, a lacquered altar, lanterns and banners that hardly move. */

import { type Group, type Material, MeshStandardMaterial } from 'three';
import { type Finish, glow } from '../../art/kit/glow.ts';
import { Place } from '../../art/kit/place.ts';
import { Pieces } from '../../core/pieces.ts';
import { cone, cylinder, ring, sphere } from '../../core/shapes.ts';

interface HallPaints {
  /** Shared with the statue: all gold breathes together. */
  gold: MeshStandardMaterial;
  /** Everything else, in its own colours. */
  plain: Material;
}

export const hallPaints = (): HallPaints => ({
  gold: new MeshStandardMaterial({
    color: 0xe8ac48,
    metalness: 0.85,
    roughness: 0.32,
    emissive: 0x5a3a0a,
    emissiveIntensity: 0.12,
  }),
  plain: new MeshStandardMaterial({ vertexColors: true, metalness: 0.08, roughness: 0.66 }),
});

const RED = 0x7a2418;
const LACQUER = 0x5a1a12;

/** What hangs, and how far it swings, in radians. */
interface Hanging {
  group: Group;
  reach: number;
  phase: number;
}

interface Hall {
  /** Floor, walls, columns, beams and altar. */
  room: Group;
  hanging: Hanging[];
}

export function buildHall({ gold: metal, plain }: HallPaints): Hall {
  const gold: Finish = { material: metal, tint: 0xffffff };
  const dull = (tint: number): Finish => ({ material: plain, tint });
  const hall = new Place(new Pieces().in(plain));
  shell(hall, gold, dull);
  for (const x of [-4.2, -2.4, 2.4, 4.2])
    for (const z of [-3.6, 1.5]) {
      const column = hall.at([x, 0, z]);
      column.add(cylinder(20, 0.88), [0, 4, 0], [0.5, 8, 0.5], dull(RED));
      column.add(cylinder(20, 1.28), [0, 7.8, 0], [0.5, 0.3, 0.5], gold);
      column.add(cylinder(20, 0.8), [0, 0.13, 0], [0.68, 0.26, 0.68], gold);
      for (const y of [1.25, 6.7]) column.add(cylinder(20), [0, y, 0], [0.52, 0.06, 0.52], gold);
    }
  aisle(hall, gold, dull);
  altar(hall.at([0, 0, -1.6]), gold, dull);
  return { room: hall.pieces.build(), hanging: [...lanterns(gold, dull), ...banners(gold, dull)] };
}

type Dull = (tint: number) => Finish;

/** The way from the door: a tall picture shows all of it, with cushions for those who come to pray. */
function aisle(hall: Place, gold: Finish, dull: Dull): void {
  const carpet = hall.at([0, 0, 3.45]);
  carpet.box([0, 0.012, 0], [2.1, 0.014, 8.5], gold);
  carpet.box([0, 0.016, 0], [1.98, 0.016, 8.6], dull(0xa02c20));
  for (let i = 0; i < 9; i++) {
    const z = 0.95 * (i - 4);
    carpet.box([0, 0.018, z], [0.42, 0.016, 0.42], gold, [0, Math.PI / 4, 0]);
    carpet.box([0, 0.02, z], [0.34, 0.016, 0.34], dull(0x7a1c16), [0, Math.PI / 4, 0]);
  }
  for (const side of [-1, 1])
    for (let i = 0; i < 5; i++) {
      const cushion = hall.at([1.62 * side, 0, 1.1 + 1.25 * i]);
      cushion.box([0, 0.05, 0], [0.62, 0.1, 0.62], dull(i % 2 ? 0xc8862c : 0xb03a28));
      cushion.add(sphere(12, 6), [0, 0.1, 0], [0.58, 0.07, 0.58], dull(i % 2 ? 0xd89a3c : 0xc04a34));
      const lamp = hall.at([1.2 * side, 0, 1.72 + 1.25 * i]);
      lamp.add(cylinder(12), [0, 0.03, 0], [0.2, 0.06, 0.2], gold);
      lamp.add(cylinder(8), [0, 0.14, 0], [0.05, 0.18, 0.05], gold);
      lamp.add(cylinder(12, 1.6), [0, 0.25, 0], [0.13, 0.06, 0.13], gold);
      lamp.add(sphere(8), [0, 0.34, 0], [0.07, 0.15, 0.07], glow(0xffb040, 1.4));
    }
}

function shell(hall: Place, gold: Finish, dull: Dull): void {
  hall.box([0, -0.05, 0], [14, 0.1, 16], dull(0x3a2014));
  // Polished boards: their seams catch the candlelight.
  for (let i = 0; i < 26; i++)
    hall.box([-6.25 + 0.5 * i, 0.001, 0], [0.485, 0.006, 16], dull(i % 3 ? 0x6e4028 : 0x7a4830));
  hall.box([0, 4.5, -5.25], [14, 9, 0.1], dull(0x5a1c12));
  for (const side of [-1, 1]) {
    hall.box([side * 6.55, 4.5, 1], [0.1, 9, 16], dull(0x4a1810));
    hall.box([side * 6.48, 1.2, 1], [0.06, 0.08, 16], gold);
  }
  hall.box([0, 9, 1], [14, 0.2, 16], dull(0x2c120c));
  for (const z of [-4, -1.5, 1, 3.5]) {
    hall.box([0, 8.3, z], [13, 0.42, 0.34], dull(RED));
    hall.box([0, 8.07, z], [13, 0.05, 0.38], gold);
  }
  hall.box([0, 1.2, -5.18], [13, 0.08, 0.06], gold);
  // Behind the statue the wall carries a field of small gold flowers.
  for (let row = 0; row < 9; row++)
    for (let i = 0; i < 13; i++) {
      const x = (i - 6 + (row % 2 ? 0.5 : 0)) * 0.92;
      const flower = hall.at([x, 1.75 + 0.62 * row, -5.19], [0, 0, Math.PI / 4]);
      flower.box([0, 0, 0], [0.13, 0.13, 0.015], gold);
      flower.box([0, 0, 0.004], [0.055, 0.055, 0.02], dull(RED));
    }
}

function altar(altar: Place, gold: Finish, dull: Dull): void {
  altar.box([0, 0.45, 0], [3.6, 0.9, 1], dull(LACQUER));
  altar.box([0, 0.92, 0], [3.8, 0.06, 1.1], gold);
  altar.box([0, 0.04, 0], [3.76, 0.08, 1.08], gold);
  for (const x of [-1.35, -0.45, 0.45, 1.35]) {
    const panel = altar.at([x, 0.48, 0.5]);
    panel.box([0, 0, 0.006], [0.72, 0.56, 0.012], dull(0x7a2a1c));
    for (const side of [-1, 1]) {
      panel.box([0, 0.28 * side, 0.014], [0.74, 0.02, 0.02], gold);
      panel.box([0.36 * side, 0, 0.014], [0.02, 0.56, 0.02], gold);
    }
    panel.box([0, 0, 0.016], [0.17, 0.17, 0.016], gold, [0, 0, Math.PI / 4]);
  }
  const burner = altar.at([0, 0.95, 0.15]);
  burner.add(cylinder(20, 1.4), [0, 0.14, 0], [0.4, 0.28, 0.4], dull(0x6a4a22));
  burner.add(ring(0.05, 24, 8), [0, 0.28, 0], [0.56, 0.56, 0.56], gold, [Math.PI / 2, 0, 0]);
  burner.add(cylinder(20), [0, 0.27, 0], [0.5, 0.02, 0.5], dull(0xb8ab98));
  for (const a of [0.6, 2.7, 4.8])
    burner.add(sphere(8), [0.16 * Math.sin(a), 0, 0.16 * Math.cos(a)], [0.09, 0.1, 0.09], gold);
}

const PHASES = [0.3, 4.1, 2.2, 5.6, 1.4, 3.3, 0.9];

function hung(place: Place, p: readonly [number, number, number], reach: number, phase: number): Hanging {
  const group = place.pieces.build();
  group.position.set(...p);
  return { group, reach, phase };
}

function lanterns(gold: Finish, dull: Dull): Hanging[] {
  const spots = [
    [-3, -2],
    [3, -2],
    [-3, 1],
    [3, 1],
    [0, 0.5],
  ] as const;
  return spots.map(([x, z], i) => {
    const lantern = new Place(new Pieces());
    lantern.add(cylinder(6), [0, -0.6, 0], [0.02, 1.2, 0.02], dull(0x2a1a10));
    lantern.add(sphere(18, 12), [0, -1.5, 0], [0.64, 0.8, 0.64], { material: paper, tint: 0xffffff });
    for (const y of [-1.08, -1.92]) lantern.add(cylinder(14), [0, y, 0], [0.3, 0.08, 0.3], gold);
    lantern.add(cone(8), [0, -2.1, 0], [0.07, 0.3, 0.07], dull(0xc03a20), [Math.PI, 0, 0]);
    return hung(lantern, [x, 7.6, z], 0.05, PHASES[i]!);
  });
}

const paper = new MeshStandardMaterial({
  color: 0xb02a1a,
  roughness: 0.6,
  emissive: 0xa02c10,
  emissiveIntensity: 0.75,
});

function banners(gold: Finish, dull: Dull): Hanging[] {
  return [-1.9, 1.9].map((x, i) => {
    const banner = new Place(new Pieces());
    banner.box([0, -1.3, 0], [0.55, 2.6, 0.01], dull(0xc89a3a));
    banner.box([0, -2.55, 0], [0.6, 0.12, 0.02], dull(0x8a2a18));
    banner.box([0, 0.02, 0], [0.66, 0.05, 0.05], gold);
    for (let k = 0; k < 5; k++)
      banner.box([0, -0.45 - 0.42 * k, 0.008], [0.16, 0.16, 0.008], dull(0x8a2a18), [0, 0, Math.PI / 4]);
    return hung(banner, [x, 6.8, -3.6], 0.035, PHASES[5 + i]!);
  });
}
