/** The sea chart: what it is told when it is built, and what it tells. */

import { parseTime, record } from '../../core/outside.ts';
import type { SeaShipsRecord } from '../../records.ts';
import type { SeaSceneOptions } from '../../scenes/sea/api.ts';
import { frameRate } from '../quality/auto.ts';
import type { Stamped } from '../records.ts';
import { err, send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { tellClock } from '../time.ts';
import { jobsForChart } from '../town-records.ts';

export function buildSea(s: BridgeState): void {
  if (!s.sea.summary) return;
  const sea = s.scenes.createSeaScene(s.root, s.sea.summary, options(s, s.sea.summary.scene));
  if (!sea) return;
  s.live = { sea };
  tellClock(s, sea);
  if (s.sea.chunks.size > 0) sea.setChunks([...s.sea.chunks.values()]);
  sea.setMe(s.pets.me);
  sea.setPets(s.pets.atSea);
  if (s.sea.ships) sea.setShips(upToDate(s.sea.ships));
  if (s.sea.pirates) sea.setPirates(upToDate(s.sea.pirates));
  if (s.town.navy) sea.setNavy(s.town.navy);
  if (s.sea.fog) {
    // A chart without fog reads nothing else of a record: that comes first.
    const { off, ...explored } = s.sea.fog;
    sea.setFog(explored);
    if (off) sea.setFog({ off });
  }
  sea.setViewport(s.settings.insets);
  const port = s.town.city?.iso3 === s.sea.summary.iso3 ? s.town.city : null;
  sea.setDocked(s.sea.docked ?? port?.boats ?? []);
  sea.setJobs(jobsForChart(s));
  if (s.settings.paused) sea.setPaused(true);
}

/** The chart sets its ships' clock by the record's time, which was right when the record came. */
function upToDate({ data, at }: Stamped): unknown {
  const told = parseTime(record<SeaShipsRecord>(data).serverNow);
  if (Number.isNaN(told)) return data;
  return { ...record(data), serverNow: new Date(told + Date.now() - at).toISOString() };
}

function options(s: BridgeState, scene: string): SeaSceneOptions {
  return {
    quality: s.settings.quality,
    myKey: s.settings.myKey,
    onPick: (tap) => send(s, { type: 'seaTap', tap, scene }),
    onFps: (value) => frameRate(s, value),
    onSound: (name, volume) => s.sound.play(name, volume),
    onError: (code) => err(s, code),
    onNeedChunks: (rects) =>
      send(s, { type: 'needChunks', iso3: scene, requests: rects.map((rect) => ({ ...rect, tiles: true })) }),
    // What the town told last no longer holds: it tells its view again.
    onView(x, y) {
      s.sent.tile = '';
      send(s, { type: 'view', x, y, follow: s.live.sea?.following() ?? true });
    },
    onCamera(x, y, yaw) {
      s.sent.camera = '';
      send(s, { type: 'camera', x, y, yaw });
    },
  };
}
