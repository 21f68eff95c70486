/** The sea chart's shared state: one record that every concern of the scene reads and writes. */

import type { Box3, Vector3 } from 'three';
import type { Point } from '../../core/motion.ts';
import type { Quality } from '../../core/quality.ts';
import type { Labels } from '../../layers/live/labels.ts';
import type { MeRecord, PetRecord } from '../../model/types.ts';
import type { SkewClock } from '../../services/clock.ts';
import type { Stage } from '../stage/stage.ts';
import type { SeaSceneOptions } from './api.ts';
import type { Boat, Mooring } from './boats/boat.ts';
import type { CargoInfo, DockedBoat, Navy, NpcShip, PirateFleet } from './boats/records.ts';
import type { SeaView } from './camera/view.ts';
import type { SeaGrid } from './chart/grid.ts';
import type { SeaRouter } from './chart/router.ts';
import type { SeaLayers } from './layers.ts';
import type { SeaIsland, SeaSummary, SeaZone } from './summary.ts';
import type { SeaUniforms } from './uniforms.ts';

/** What the host pushed last. */
interface SeaData {
  me: MeRecord | null;
  /** Other pets at sea. */
  others: PetRecord[];
  /** Boats at the port. */
  docked: DockedBoat[];
  /** The host's trading ships; null until it has told of any, and the timetable stands in for them. */
  ships: NpcShip[] | null;
  cargo: CargoInfo | null;
  pirates: PirateFleet[];
  /** The own fleet, while it is at sea. */
  navy: Navy | null;
}

export interface SeaContext {
  /** The renderer, the camera, the frame: the same as in the scenes under a roof. */
  stage: Stage;
  opts: SeaSceneOptions;
  quality: Quality;
  low: boolean;
  summary: SeaSummary;
  grid: SeaGrid;
  router: SeaRouter;
  /** The middle of all zones. */
  centre: Point;
  /** How far from it the first zone begins that is not open; 9999 without one. */
  lockRadius: number;
  data: SeaData;
  skewClock: SkewClock;
  /** Server time of this frame in ms, for pets, the timetable and all that moves. */
  now: number;
  /** Server time of this frame on the clock that the host's ships and fleets keep. */
  shipNow: number;
  /** That clock, by the times in their own records; null while these tell none. */
  shipClock: SkewClock | null;
  /** Seconds for waves and the like, wrapped. */
  seconds: number;
  /** 0 by day, 1 by night. */
  night: number;
  view: SeaView;
  /** The point of the water that the camera looks at. */
  target: Vector3;
  /** The own pet, on its boat or ashore, in the world; null while it is not on the chart. */
  me: (Point & { ashore: boolean }) | null;
  /** The own fleet, likewise. */
  fleet: Point | null;
  /** By `boatKey`, in the order in which they came. */
  boats: Map<string, Boat>;
  /** Where pets' and fishing boats lie, by the same keys. */
  moorings: Map<string, Mooring>;
  /** Every name and sign is shown with these, in each frame: all are one draw call. */
  labels: Labels;
  uniforms: SeaUniforms;
  /** Large buildings: the camera slides in front of them. Small things never push it. */
  obstacles: Set<Box3>;
  layers: SeaLayers;
}

/** The zone around a place. */
export function zoneAt({ summary, centre }: SeaContext, x: number, y: number): SeaZone | undefined {
  const away = Math.hypot(x - centre.x, y - centre.y);
  return summary.zones.find(({ ring }) => ring[0] <= away && away < ring[1]);
}

/** The island on or right beside which a place lies. */
export function islandAt({ summary }: SeaContext, x: number, y: number): SeaIsland | undefined {
  return summary.islands.find(({ bounds: b }) => x >= b.x0 - 1 && x <= b.x1 + 1 && y >= b.y0 - 1 && y <= b.y1 + 1);
}
