/** What the bridge can tell the chart, and ask it. */

import { clamp } from '../../core/motion.ts';
import { finite, isRecord, parseTime, record } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { FogRecord, PiratesRecord, SeaShipsRecord } from '../../records.ts';
import { quietSkew, wallNow } from '../../services/clock.ts';
import type { Gestures } from '../../services/input/gestures.ts';
import type { SeaScene } from './api.ts';
import { readCargo, readDocked, readFleets, readNavy, readShips } from './boats/records.ts';
import { DEFAULT_VIEW, FARTHEST, zoomTo } from './camera/view.ts';
import type { SeaContext } from './context.ts';

/** From where the whole chart is first looked at; the camera then finds the distance that fits. */
const OVERVIEW_DIST = 340;

/**
 * Gathers the calls of the page into one object over the shared context. Setters pass outside
 * values through readers into `data` or hand them to a layer; camera calls write to the shared
 * `view` and `target` in place, so whoever holds these objects sees the change.
 */
export function createInterface(ctx: SeaContext, gestures: Gestures): SeaScene {
  const { stage, view, target, data, layers } = ctx;

  function resetCamera(): void {
    gestures.stop();
    set(view, DEFAULT_VIEW);
  }

  // NaN equals nothing, so the first valid time is taken.
  let lastShipTime = Number.NaN;

  /** The ships' clock, by the time in one of their records. */
  function setShipTime(serverNow: unknown): void {
    // A repeated time must not be measured again, since the wall clock has moved on: 1000 told at
    // wall 900 gives a skew of 100, but the same 1000 at wall 930 would give 70.
    const told = parseTime(serverNow);
    // Ships and pirates of one answer are one measurement.
    if (Number.isNaN(told) || told === lastShipTime) return;
    lastShipTime = told;
    ctx.shipClock ??= quietSkew();
    ctx.shipClock.set(told - wallNow());
  }

  /** The page may be gone after a pause. */
  function save(): void {
    layers.fog.save();
    layers.streaming.save();
  }

  return {
    setSkew: (ms) => ctx.skewClock.set(ms),
    setChunks: layers.streaming.take,
    setMe(me) {
      data.me = me;
    },
    setPets(pets) {
      data.others = pets;
    },
    setDocked(boats) {
      data.docked = readDocked(boats);
    },
    setJobs: layers.jobs.set,
    setNodes(nodes) {
      ctx.summary.nodes = nodes;
      layers.landmarks.build();
    },
    setPirates(value) {
      data.pirates = readFleets(Array.isArray(value) ? value : record<PiratesRecord>(value).fleets);
      setShipTime(record<PiratesRecord>(value).serverNow);
    },
    setNavy(value) {
      data.navy = readNavy(value);
    },
    setShips(value) {
      const given = record<SeaShipsRecord>(value);
      const ships = Array.isArray(value) ? value : given.ships;
      // Without a list of ships the whole answer is dropped: clock, cargo and ships stay as they
      // were.
      if (!Array.isArray(ships)) return;
      if (given.serverNow === undefined) ctx.shipClock = null;
      else setShipTime(given.serverNow);
      // An answer without the `cargo` key keeps the last known cargo; a key with an empty value is
      // still read.
      if ('cargo' in given) data.cargo = readCargo(given.cargo);
      if (data.cargo?.everyMinutes) layers.boats.setSchedule(data.cargo);
      data.ships = readShips(ships);
    },
    setFog(value) {
      if (isRecord<FogRecord>(value)) layers.fog.take(value);
    },
    fogState: layers.fog.state,
    setViewport: stage.setViewport,
    setPaused(paused) {
      if (paused) save();
      stage.setPaused(paused);
    },
    follow() {
      view.follow = true;
      view.whole = false;
    },
    following: () => view.follow,
    centerOn(x, y) {
      view.follow = view.whole = false;
      // Half a tile leads to the middle: `centerOn(4, 7)` looks at x 4.5, z 7.5, and `getCamera`
      // then gives back 4.5 and 7.5.
      target.set(x + 0.5, 0, y + 0.5);
    },
    camera({ yaw, pitch, dist }) {
      // One usable number is enough to leave the whole view; values that are not finite keep the
      // old setting. A pitch of 2 becomes 1.35.
      if ([yaw, pitch, dist].some((given) => finite(given) !== undefined)) view.whole = false;
      view.yaw = finite(yaw, view.yaw);
      if (finite(pitch) !== undefined) view.pitch = clamp(pitch!, 0.35, 1.35);
      if (finite(dist) !== undefined) view.dist = clamp(dist!, 10, FARTHEST);
    },
    resetCamera,
    resetView: resetCamera,
    // True after `centerOn` or `setOverview(true)` too, since both end following.
    isCustom: () => view.touched || !view.follow,
    isBuilding: stage.isBuilding,
    setOverview(on) {
      view.follow = !on;
      view.whole = on;
      view.dist = on ? OVERVIEW_DIST : DEFAULT_VIEW.dist;
      // The port lies at the lower edge of the picture, and the islands above it.
      if (on) view.yaw = DEFAULT_VIEW.yaw;
    },
    getCamera: () => ({
      follow: view.follow,
      x: target.x,
      y: target.z,
      yaw: view.yaw,
      pitch: view.pitch,
      dist: view.dist,
    }),
    keepView: () => ({ ...view, x: target.x, z: target.z }),
    // `x` and `z` belong to `target`, so they are split off before the rest goes into `view`.
    resumeView({ x, z, ...kept }) {
      set(view, kept);
      target.set(x, 0, z);
    },
    // A factor of 2 asks for half the distance, which brings the view nearer.
    zoomBy: (factor) => zoomTo(view, view.dist / factor),
    perfStats() {
      const { calls, triangles } = stage.renderer.info.render;
      // Nothing waiting is not enough for `settled`: with no chunk there yet, the chart is still
      // empty.
      const waiting = layers.building.waiting();
      return {
        calls,
        triangles,
        chunks: ctx.grid.have.size,
        landChunks: layers.land.count(),
        boats: ctx.boats.size,
        inst: layers.props.counts(),
        landmarks: layers.landmarks.count(),
        skew: ctx.skewClock.get(),
        me: ctx.me,
        waiting,
        settled: waiting === 0 && ctx.grid.have.size > 0,
      };
    },
    dispose() {
      if (stage.signal.aborted) return;
      // Saving comes before the layers and the stage are taken down.
      save();
      layers.boats.dispose();
      layers.jobs.dispose();
      ctx.labels.dispose();
      stage.dispose();
    },
  };
}
