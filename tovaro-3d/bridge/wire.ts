/** The bridge's reports, and the form in which each travels to the host. */

import type { Point } from '../core/motion.ts';
import type { Outside } from '../core/outside.ts';
import type { HostMessage, ReadyMessage, TapTarget } from '../messages.ts';
import type { ChunkRequest } from '../model/types.ts';
import type { CityPick } from '../scenes/city/api.ts';
import type { RoomTap } from '../scenes/interiors/api.ts';
import { gpuInfo, startQuality } from '../services/quality.ts';

export const QUIL_VERSION = '2026-11-23.354';
export const PROTOCOL = 1;

/** What the bridge reports. Most reports are host messages already; these are not. */
export type Report =
  | { type: 'ready'; protocol: number }
  | { type: 'pick'; pick: CityPick; at: Point }
  | { type: 'needChunks'; iso3: string; requests: ChunkRequest[] }
  | { type: 'seaTap'; tap: Outside; scene: string }
  | ({ type: 'roomTap'; soon: string[] } & RoomTap)
  | { type: 'error'; code: string; message?: string }
  | Exclude<HostMessage, { type: 'ready' | 'tap' | 'needChunks' | 'error' }>;

export function toQuil(report: Report): HostMessage[] {
  switch (report.type) {
    case 'ready':
      return [ready(report.protocol)];
    case 'pick':
      return [{ type: 'tap', target: tapTarget(report.pick, report.at) }];
    case 'needChunks': {
      const { iso3, requests } = report;
      const sea = iso3.endsWith('~sea') && ({ sea: true } as const);
      return requests.map((request) => ({ type: 'needChunks', ...request, iso3, ...sea }));
    }
    case 'seaTap':
      return [{ type: 'tap', target: { ...report.tap, scene: report.scene } as unknown as TapTarget }];
    case 'roomTap': {
      const { building, prop, functions, soon } = report;
      if (functions.length === 0) return [];
      const target = { kind: 'func', func: functions[0], buildingId: building, prop, functions };
      return [{ type: 'tap', target: soon.length > 0 ? { ...target, soon } : target }];
    }
    case 'error': {
      const { code, message } = report;
      return [{ type: 'error', message: message ? `${code}: ${message}` : code, code }];
    }
    default:
      return [report];
  }
}

function ready(protocol: number): ReadyMessage {
  const gpu = gpuInfo();
  return {
    type: 'ready',
    // Older devices have WebGL, but not the second version, which every scene needs.
    webgl: gpu?.webgl2 === true,
    version: QUIL_VERSION,
    protocol,
    gpu: gpu && {
      renderer: gpu.renderer,
      maxTextureSize: gpu.maxTex,
      webgl2: gpu.webgl2,
      parallelShaderCompile: gpu.parallel,
    },
    suggestedQuality: startQuality().q,
  };
}

function tapTarget(pick: CityPick, at: Point): TapTarget {
  const { kind } = pick;
  const own = kind === 'pet' && pick.key === '__me';
  const id = kind === 'pet' ? pick.key : pick.id;
  const onTile = kind === 'tile';
  return {
    kind: onTile ? 'ground' : own ? 'me' : kind,
    id: own || id === '' ? undefined : id,
    x: onTile ? pick.x : at.x,
    y: onTile ? pick.y : at.y,
    ...(onTile && { tile: pick.tile }),
    ...(kind === 'annex' && { plotId: pick.plotId }),
    ...(kind === 'building' && { slipway: pick.slipway }),
    ...(kind === 'node' && { nodeKind: pick.nodeKind }),
    ...(Array.isArray(pick.cell) && { cell: pick.cell, tile: pick.tile }),
  };
}
