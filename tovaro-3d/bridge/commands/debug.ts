/** Looking into a running view, and changing the time of day in test builds. */

import { wrap } from '../../core/motion.ts';
import { list, lookup, numeric, type Outside, type Unread } from '../../core/outside.ts';
import type { DebugCommand } from '../../messages.ts';
import { nightAt } from '../../services/clock.ts';
import { peekRenderer } from '../../services/gl/renderer.ts';
import { page } from '../../services/page.ts';
import { probe } from '../../services/probe.ts';
import { night, reportNight } from '../flow/night.ts';
import { err, pass, send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { serverNow } from '../time.ts';

const HOURS: Readonly<Record<string, number>> = {
  night: 0,
  midnight: 0,
  dusk: 19.5,
  dawn: 5.75,
  day: 12,
  noon: 12,
};

export const debugCommands = {
  debug(s: BridgeState, command: Unread<DebugCommand>): void {
    const { timeOfDay, night: darkness, motionProbe, probeTrace } = command;
    if (timeOfDay !== undefined || darkness !== undefined) {
      setTimeOfDay(s, command);
      return;
    }
    if (typeof motionProbe === 'boolean') {
      probe.setSender((report) => pass(s, report));
      probe.enable(motionProbe);
    }
    if (typeof probeTrace === 'string') probe.setTrace(probeTrace);
    send(s, { type: 'debug', state: stateOf(s) });
  },
};

function setTimeOfDay(s: BridgeState, { timeOfDay, night: darkness }: Unread<DebugCommand>): void {
  if (!s.settings.debugTools && !/[?&]quildebug=1(?!\w)/.test(location.search)) {
    err(s, 'DEBUG_OFF', 'timeOfDay/night 只在调试包可用（Quil.init 带 debugTools:true）');
    return;
  }
  const hour = timeOfDay === undefined ? hourAsDark(s, darkness) : hourOf(timeOfDay);
  page.__quilHour = hour === undefined ? undefined : wrap(hour, 24);
  reportNight(s, true);
  const state = { timeOfDay: page.__quilHour ?? 'auto', night: night(s) };
  send(s, { type: 'debug', state });
}

function hourOf(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) ? value : lookup(HOURS, value, undefined);
}

/** The first hour from noon on that comes closest to being so dark. */
function hourAsDark(s: BridgeState, value: unknown): number | undefined {
  const wanted = numeric(value);
  if (wanted === undefined) return undefined;
  const now = serverNow(s);
  let best = { hour: 12, off: 9 };
  for (let step = 0; step <= 240; step++) {
    page.__quilHour = (12 + step * 0.05) % 24;
    const off = Math.abs(nightAt(now) - Math.max(0, Math.min(1, wanted)));
    if (off < best.off) best = { hour: page.__quilHour, off };
  }
  return best.hour;
}

function stateOf(s: BridgeState): Outside {
  const { world, sea, temple, room } = s.live;
  const { ear } = s.hearing;
  const { city, store, external } = s.town;
  const { me, others, atSea } = s.pets;
  const { quality, autoInterior } = s.settings;
  const spec = s.indoors.room;
  const row = ear && city?.grid[Math.floor(ear.y)];
  const column = Math.floor(ear?.x ?? 0);
  return {
    sea: sea
      ? {
          ...sea.perfStats(),
          camera: sea.getCamera(),
          fog: sea.fogState(),
          scene: s.sea.summary?.scene,
          pets: atSea.length,
        }
      : null,
    perf: world?.perfStats() ?? null,
    audio: s.sound.get(),
    city: city && {
      iso3: city.iso3,
      w: city.width,
      h: city.height,
      legend: city.legend,
      stored: store.size,
      sample: row ? row.slice(Math.max(0, column - 10), column + 10) : null,
    },
    mode: s.mode,
    world: Boolean(world),
    temple: Boolean(temple),
    room: spec && { ...spec, triangles: room?.triangles() ?? 0, work: room?.work?.() },
    external,
    autoInterior,
    iso3: city?.iso3,
    chunked: city?.chunked,
    me: me?.pet ? { pos: me.pet.pos, task: me.pet.task?.kind } : null,
    others: others.length,
    skew: s.time.skew.get(),
    camera: world?.getCamera() ?? null,
    quality,
    gl: graphics(s),
  };
}

function graphics({ root }: BridgeState): Outside | null {
  const renderer = peekRenderer(root);
  if (!renderer) return null;
  const { memory, programs, render } = renderer.info;
  return {
    geometries: memory.geometries,
    textures: memory.textures,
    programs: list(programs).length,
    calls: render.calls,
    triangles: render.triangles,
    pixelRatio: renderer.getPixelRatio(),
  };
}
