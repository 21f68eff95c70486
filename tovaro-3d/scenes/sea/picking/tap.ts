/** What a tap on the chart has met, as the host is told. */

import type { Outside } from '../../../core/outside.ts';
import type { BoatOwner } from '../boats/boat.ts';
import type { SeaFigure } from '../port/landmarks.ts';
import type { SentId } from '../summary.ts';

export interface SeaTap extends Outside {
  kind:
    | BoatOwner
    | SeaFigure['kind']
    | 'sea_spot'
    | 'wreck'
    | 'port'
    | 'node'
    | 'island'
    | 'pier'
    | 'reef'
    | 'sea'
    | 'land';
  id?: SentId;
  mine?: boolean;
  nodeKind?: string;
  /** The island's id. */
  island?: SentId | null;
  x: number;
  y: number;
  /** The tile's letter. */
  tile?: string;
  zone?: SentId | null;
  /** The zone is not open yet. */
  locked?: boolean;
  /** The tile has not been explored. */
  fog?: true;
}
