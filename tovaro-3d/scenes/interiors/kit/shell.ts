/** The room itself: floor, walls, ceiling, and the frame of the open front that the camera looks through. */

import { C, GOLD, type Paint, type Place } from '../../../art/kit/place.ts';
import type { ShellSpec } from './kit.ts';

export function buildShell(room: Place, spec: ShellSpec, coffered: boolean): void {
  const { W, D, H, floor, wall, wainscot, ceiling, col = C.red } = spec;
  const trim: Paint = spec.trim === undefined || spec.trim === C.gold ? GOLD : spec.trim;
  const [x, z] = [W / 2, D / 2];
  room.box([0, -0.05, 0], [W, 0.1, D], floor);
  // Boards that catch the light a little differently: a large floor would look like paper.
  const boards = Math.round(W / 0.5);
  for (let i = 0; i < boards; i += 2)
    room.box([-x + (i + 0.5) * (W / boards), 0.001, 0], [W / boards - 0.012, 0.004, D], shaded(floor, 0.94));
  room.box([0, H / 2, -z], [W, H, 0.15], wall);
  room.box([0, 0.5, -z + 0.09], [W, 1, 0.04], wainscot);
  room.box([0, 1.02, -z + 0.11], [W, 0.05, 0.03], trim);
  for (const side of [-1, 1]) {
    room.box([side * x, H / 2, 0], [0.15, H, D], wall);
    room.box([side * (x - 0.09), 0.5, 0], [0.04, 1, D], wainscot);
    room.box([side * (x - 0.11), 1.02, 0], [0.03, 0.05, D], trim);
  }
  room.box([0, H + 0.05, 0], [W, 0.1, D], ceiling);
  if (coffered) coffers(room, W, D, H);

  const front = z - 0.25;
  for (const side of [-1, 1]) {
    const at = side * (x - 0.25);
    room.cyl([at, H / 2, front], [0.32, H, 0.32], col);
    room.cyl([at, H - 0.12, front], [0.44, 0.18, 0.44], GOLD);
    room.cyl([at, 0.08, front], [0.44, 0.16, 0.44], GOLD);
  }
  room.box([0, H - 0.15, front], [W, 0.3, 0.3], col);
  room.box([0, H - 0.32, front], [W, 0.05, 0.32], GOLD);
}

function coffers(room: Place, W: number, D: number, H: number): void {
  const [w, d] = [W / 4 - 0.35, D / 3 - 0.35];
  for (let i = 0; i < 4; i++)
    for (let j = 0; j < 3; j++) {
      const cell = room.at([((i - 1.5) * W) / 4, H, ((j - 1) * D) / 3 - 0.2]);
      for (const side of [-1, 1]) {
        cell.box([0, -0.02, (side * d) / 2], [w, 0.06, 0.08], GOLD);
        cell.box([(side * w) / 2, -0.02, 0], [0.08, 0.06, d], GOLD);
      }
      cell.cyl([0, -0.03, 0], [0.5, 0.05, 0.5], GOLD);
      cell.cone([0, -0.12, 0], [0.18, 0.14, 0.18], GOLD, [Math.PI, 0, 0]);
    }
}

export function shaded(colour: number, share: number): number {
  const channel = (shift: number) => Math.round(Math.min(255, ((colour >> shift) & 255) * share)) << shift;
  return channel(16) | channel(8) | channel(0);
}
