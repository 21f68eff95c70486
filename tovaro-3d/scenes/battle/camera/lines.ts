/** Where the player lines up, as the camera needs to know it. */

import { defRows } from '../hands/deploy.ts';
import type { BattleState } from '../state.ts';

interface Lines {
  /** Their middle in cells. */
  x: number;
  y: number;
  rows: number;
  cols: number;
}

/** The rows and columns where the own squads may stand; the whole field if there are none. */
export function ownLines(s: BattleState): Lines {
  const { grid, mySide, battle } = s;
  const listed = battle?.deploy.cells;
  const rows = listed ? listed.map(([, y]) => y) : [...Array(grid.rows).keys()].filter((y) => defRows(s, mySide, y));
  const cols = listed ? listed.map(([x]) => x) : [0, grid.cols - 1];
  if (rows.length === 0) return { x: (grid.cols - 1) / 2, y: (grid.rows - 1) / 2, rows: grid.rows, cols: grid.cols };
  const [left, right, first, last] = [Math.min(...cols), Math.max(...cols), Math.min(...rows), Math.max(...rows)];
  return { x: (left + right) / 2, y: (first + last) / 2, rows: last - first + 1, cols: right - left + 1 };
}

/** Whether an upright screen shows the whole field too small for the player's fingers. Fleets fill it. */
export const needsLines = ({ battle, spectator, camera, grid }: BattleState): boolean =>
  camera.aspect < 1 && grid.terrain !== 'sea' && battle?.deploy.editable === true && !spectator;
