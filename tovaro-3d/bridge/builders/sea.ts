/** The sea chart: what it is told when it is built, and what it tells. */

import { record, text } from '../../core/outside.ts';
import type { SeaSceneOptions } from '../../scenes/sea/api.ts';
import { frameRate } from '../quality/auto.ts';
import { err, send } from '../report.ts';
import type { BridgeState, Stamped } from '../state.ts';

export function buildSea(s: BridgeState): void {
  if (!s.seaSum) return;
  const sea = s.scenes.createSeaScene(s.root, s.seaSum, options(s, s.seaSum.scene));
  if (!sea) return;
  s.live = { sea };
  sea.setSkew(s.skew);
  if (s.seaChunks.size > 0) sea.setChunks([...s.seaChunks.values()]);
  sea.setMe(s.me);
  sea.setPets(s.seaPets);
  if (s.seaShips) sea.setShips(upToDate(s.seaShips));
  if (s.seaPirates) sea.setPirates(upToDate(s.seaPirates));
  if (s.myNavy) sea.setNavy(s.myNavy);
  for (const fog of s.seaFog) sea.setFog(fog);
  sea.setViewport(s.vp);
  sea.setDocked(s.seaDock ?? s.city?.boats ?? []);
  sea.setJobs(s.lastJobs ?? []);
  if (s.paused) sea.setPaused(true);
}

/** The chart sets its ships' clock by the record's time, which was right when the record came. */
function upToDate({ data, at }: Stamped): unknown {
  const told = Date.parse(text(record(data).serverNow));
  if (!Number.isFinite(told)) return data;
  return { ...record(data), serverNow: new Date(told + Date.now() - at).toISOString() };
}

function options(s: BridgeState, scene: string): SeaSceneOptions {
  return {
    quality: s.quality,
    myKey: s.myKey,
    onPick: (tap) => send(s, { type: 'seaTap', tap, scene }),
    onFps: (value) => frameRate(s, value),
    onSound: (name, volume) => s.sound.play(name, volume),
    onError: (code) => err(s, code),
    onNeedChunks: (rects) =>
      send(s, { type: 'needChunks', iso3: scene, requests: rects.map((rect) => ({ ...rect, tiles: true })) }),
    onView: (x, y) => send(s, { type: 'view', x, y, follow: s.live.sea?.following() ?? true }),
    onCamera: (x, y, yaw) => send(s, { type: 'camera', x, y, yaw }),
  };
}
