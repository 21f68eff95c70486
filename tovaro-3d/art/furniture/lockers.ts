/** Walls of lockers, in rows and columns. The origin is on the floor in the middle, the front +z. */

import { GOLD, HALL, type Place, polish } from '../kit/place.ts';

const IRON = polish(0x5a564e);
const PITCH = 0.82;

interface LockerOptions {
  columns: number;
  rows: number;
  /** From the middle of a locker to the next. */
  pitch?: number;
  /** Fills a locker that stands open; gets its floor. Gives false for one that is shut. */
  open?: (floor: Place, column: number, row: number) => boolean;
  /** What is on a door; by default a paper label. */
  badge?: (door: Place, column: number, row: number) => void;
}

const paperLabel = (door: Place) => void door.box([0, 0.15, 0.01], [0.2, 0.09, 0.008], HALL.cream);

export function lockers(place: Place, options: LockerOptions): void {
  const { columns, rows, pitch = 0.86, open, badge = paperLabel } = options;
  const [w, h] = [columns * pitch + 0.2, 0.14 + PITCH * rows];
  place.box([0, 0.05, 0], [w + 0.12, 0.1, 0.66], 0x38230f);
  place.box([0, 0.05 + h / 2, -0.27], [w, h - 0.02, 0.06], HALL.teakDark);
  for (let i = 0; i <= columns; i++)
    place.box([(i - columns / 2) * pitch, 0.05 + h / 2, -0.02], [0.07, h - 0.04, 0.52], HALL.teakDark);
  for (let row = 0; row <= rows; row++) place.box([0, 0.1 + PITCH * row, -0.02], [w - 0.02, 0.07, 0.52], HALL.teakDark);
  const [wide, tall] = [pitch - 0.09, PITCH - 0.09];
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) {
      const cell = place.at([(column - (columns - 1) / 2) * pitch, 0.51 + PITCH * row, 0]);
      if (open?.(cell.at([0, -0.37, -0.02]), column, row)) {
        cell.box([0, 0, -0.23], [wide, tall, 0.02], 0x24160c);
        // Its door stands open into the room.
        const door = cell.at([-wide / 2, 0, 0.25], [0, -1.9, 0]).at([wide / 2, 0, 0]);
        door.box([0, 0, 0], [wide - 0.03, tall, 0.035], HALL.teak);
        continue;
      }
      cell.box([0, 0, 0.2], [wide, tall, 0.04], HALL.teak);
      cell.box([0, 0, 0.222], [wide - 0.2, tall - 0.2, 0.012], HALL.teakLight);
      cell.box([0, 0, 0.228], [wide - 0.28, tall - 0.28, 0.012], HALL.teak);
      cell.sph([wide / 2 - 0.085, 0, 0.25], [0.07, 0.07, 0.06], GOLD);
      for (const y of [-0.24, 0.24]) cell.box([0.045 - wide / 2, y, 0.225], [0.1, 0.05, 0.012], IRON);
      badge(cell.at([0, 0, 0.23]), column, row);
    }
  place.box([0, h + 0.1, 0], [w + 0.18, 0.14, 0.64], HALL.teakDark);
  place.box([0, h + 0.2, 0.02], [w + 0.34, 0.06, 0.7], HALL.teak);
}
