/** The door between the bridge and the sea chart. */

import type { Outside, Unread } from '../../core/outside.ts';
import type { SceneApi, SceneReports, SceneSettings } from '../../model/scene-api.ts';
import type { MeRecord, PetRecord, TileBounds, ViewInsets } from '../../model/types.ts';
import type { ChunkRecord } from '../../records.ts';
import type { CameraView } from '../city/api.ts';
import type { SeaView } from './camera/view.ts';
import type { SeaNode } from './summary.ts';

export interface SeaSceneOptions extends SceneReports, SceneSettings {
  myKey?: string;
  onPick?(tap: Outside): void;
  onNeedChunks?(rects: TileBounds[]): void;
  onView?(x: number, y: number): void;
  onCamera?(x: number, y: number, yaw: number): void;
}

/** The view, and the point it looks at, for the chart that is built in this one's place. */
interface KeptView extends SeaView {
  x: number;
  z: number;
}

export interface SeaScene extends SceneApi {
  setSkew(ms: number): void;
  setChunks(chunks: Unread<ChunkRecord>[]): void;
  setMe(me: MeRecord | null): void;
  setPets(pets: PetRecord[]): void;
  setShips(data: unknown): void;
  setPirates(data: unknown): void;
  setNavy(data: unknown): void;
  setFog(data: unknown): void;
  setDocked(boats: unknown[]): void;
  setJobs(jobs: unknown[]): void;
  /** What can be gathered on the islands. */
  setNodes(nodes: SeaNode[]): void;
  setViewport(insets: ViewInsets): void;
  setPaused(paused: boolean): void;
  following(): boolean;
  camera(view: { yaw?: number; pitch?: number; dist?: number }): void;
  centerOn(x: number, y: number): void;
  follow(): void;
  zoomBy(factor: number): void;
  setOverview(on: boolean): void;
  resetCamera(): void;
  resetView(): void;
  getCamera(): CameraView;
  keepView(): KeptView;
  resumeView(kept: KeptView): void;
  perfStats(): Outside;
  fogState(): unknown;
}
