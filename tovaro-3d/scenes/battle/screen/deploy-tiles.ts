/** The tiles of the deployment: where the player may place squads, and where the other side lines up. */

import { key, other } from '../grid.ts';
import { canPlace, defRows } from '../hands/deploy.ts';
import type { Cell } from '../records.ts';
import type { BattleState } from '../state.ts';
import { onCell, put } from './marks.ts';

const MINE = 0x7ac85a;
const THEIRS = 0x9a5040;
const BETWEEN = 0xb39e72;
const GOOD = 0xffe060;
const BAD = 0xff5040;

export function drawTiles(s: BattleState): void {
  const { grid, battle, mySide, hands, overlays } = s;
  const listed = battle!.deploy.cells && new Set(battle!.deploy.cells.map(key));
  const hovered = hands.drag?.cell;
  for (let y = 0; y < grid.rows; y++)
    for (let x = 0; x < grid.cols; x++) {
      const cell: Cell = [x, y];
      const onWall = y === grid.wallRow;
      const top = onWall ? grid.wallTop.get(x) : undefined;
      if (onWall && top === undefined && !listed?.has(key(cell))) continue;
      const mine = listed ? listed.has(key(cell)) : defRows(s, mySide, y);
      const under = hovered?.[0] === x && hovered[1] === y;
      if (grid.terrain === 'sea' && !mine && !under) continue;
      const colour = mine ? MINE : defRows(s, other(mySide), y) ? THEIRS : BETWEEN;
      const high = 0.03 + (top ?? 0);
      const paint = under ? (canPlace(s, cell) ? GOOD : BAD) : colour;
      put(overlays.marks.tiles, onCell(s, x, y, high), [high > 0.1 ? 0.45 : 1, 1, 1], paint);
    }
}
