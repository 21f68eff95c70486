/** Isles on the horizon: those that the host tells of, or a few of our own. */

import { type Also, finite, isRecord, list, record, text, type Unread } from '../../../core/outside.ts';
import type { Pieces } from '../../../core/pieces.ts';
import { box, cone, cylinder, solid } from '../../../core/shapes.ts';
import type { IsleRecord } from '../../../records.ts';
import { type Draw, karst, type Planter } from './scenery.ts';

interface Isle {
  /** Its direction from the middle of the sea, its distance beyond the battle, and its size. */
  angle: number;
  far: number;
  k: number;
  kind: string;
}

const MOST = 6;

type OutsideIsle = IsleRecord & Also<'heading' | 'angle'>;

/** `dir` is in degrees of the grid: 0 is its x, which runs along our z. */
function told(isle: Unread<OutsideIsle>, draw: Draw): Isle {
  const given = [isle.dir, isle.heading, isle.angle].find((way) => way !== undefined && way !== null);
  const degrees = given === undefined ? 360 * draw() : finite(given, 0);
  const dist = finite(isle.dist, 30);
  const size = finite(isle.size, 0);
  const shrunk = Math.max(2.5, Math.min(5, 0.12 * size)) * (1 - Math.min(0.4, Math.max(0, dist) / 600));
  return {
    angle: Math.PI / 2 - (degrees * Math.PI) / 180,
    far: 3 + Math.min(12, Math.max(0, dist) * 0.05),
    k: size > 0 ? shrunk : 3 + Math.max(0, 6 - 0.08 * Math.max(0, dist)),
    kind: text(isle.kind),
  };
}

const ours = (draw: Draw): Isle => ({ angle: 2 * Math.PI * draw(), far: 4 + 10 * draw(), k: 3 + 4 * draw(), kind: '' });

export function isles(
  p: Pieces,
  plant: Planter,
  draw: Draw,
  { fx, fz, low }: { fx: number; fz: number; low: boolean },
  seaBg: unknown,
): void {
  const given = (Array.isArray(seaBg) ? seaBg : list(record<Also<'isles'>>(seaBg).isles))
    .filter(isRecord<OutsideIsle>)
    .slice(0, MOST);
  const all =
    given.length > 0 ? given.map((isle) => told(isle, draw)) : Array.from({ length: low ? 2 : 3 }, () => ours(draw));
  for (const { angle, far, k, kind } of all) {
    const [x, z] = [Math.cos(angle) * (fx + far + 1.2 * k), Math.sin(angle) * (fz + far + 0.9 * k)];
    isle(p.frame([x, 0, z]), (at, size) => plant('palm', [x + at[0], at[1], z + at[2]], size), draw, k, kind, low);
  }
}

function isle(
  p: Pieces,
  palm: (at: readonly [number, number, number], size: number) => void,
  draw: Draw,
  k: number,
  kind: string,
  low: boolean,
): void {
  const is = (words: RegExp) => words.test(kind);
  const [rocky, volcanic, flat] = [is(/rock|reef|cliff/), is(/volcan|fire/), is(/sand|shoal|beach/)];
  p.place(cylinder(9, 0.8), rocky ? 0x9a948a : 0xe2cf96, [0, -0.1, 0], [2.2 * k, 0.5, 1.6 * k]);
  if (volcanic) {
    p.place(cylinder(7, 0.24), 0x3a3430, [0, 0.7 * k, 0], [1.6 * k, 1.5 * k, 1.3 * k]);
    p.place(cylinder(7, 0.7), 0xe05a24, [0, 1.44 * k, 0], [0.4 * k, 0.08 * k, 0.33 * k]);
    for (const i of [0, 1, 2])
      p.frame([0, 0.95 * k, 0], 2.1 * i).place(
        box(),
        0xc84a20,
        [0, 0, 0.37 * k],
        [0.07 * k, 0.9 * k, 0.03 * k],
        [-0.4, 0, 0],
      );
  } else if (rocky) {
    p.place(solid(12), 0x8a857a, [0, 0.5 * k, 0], [1.1 * k, 1.7 * k, 0.9 * k], 1);
    p.place(solid(12), 0x77726a, [0.5 * k, 0.3 * k, 0.1 * k], [0.8 * k, 1.1 * k, 0.7 * k], 2);
  } else if (!flat) {
    karst(p, [0, 0, 0], [0.9 * k, 1.5 * k, 0.8 * k], k);
    karst(p, [0.55 * k, 0, 0.1 * k], [0.6 * k, 0.85 * k, 0.55 * k], 2 * k);
  }
  if (is(/pirate|cove|fort/)) {
    p.place(cylinder(6), 0x3a2a1a, [-0.75 * k, 0.6 * k, 0.3 * k], [0.25, 1.2 * k, 0.25]);
    p.place(box(), 0x1a1a1a, [-0.75 * k + 0.95, 1.2 * k - 0.6, 0.3 * k], [1.8, 1.1, 0.1]);
    p.place(solid(12), 0xf2f2ea, [-0.75 * k + 0.95, 1.2 * k - 0.6, 0.3 * k], [0.6, 0.6, 0.2]);
  }
  if (is(/light/)) {
    const tower = p.frame([-0.7 * k, 0, 0.35 * k]);
    tower.place(cylinder(8, 0.75), 0xf2eee6, [0, 0.7 * k, 0], [1.1, 1.4 * k, 1.1]);
    tower.place(cylinder(8), 0xc83a2a, [0, 0.75 * k, 0], [1.02, 0.5, 1.02]);
    tower.place(cylinder(8), 0xffe0a0, [0, 1.4 * k + 0.2, 0], [0.7, 0.5, 0.7]);
    tower.place(cone(8), 0xc83a2a, [0, 1.4 * k + 0.75, 0], [1.1, 0.6, 1.1]);
  }
  if (!low && !rocky && !volcanic) for (let i = 0; i < 3; i++) palm([(draw() - 0.5) * 1.6 * k, 0.1, 0.6 * k], 1.1);
}
