/** What the bridge does by itself, whatever the mode. */

import { needChunks } from './flow/chunks.ts';
import { night, reportNight } from './flow/night.ts';
import { poll } from './flow/polling.ts';
import { rebuild } from './modes.ts';
import { send } from './report.ts';
import { type BridgeState, liveScene } from './state.ts';

/** Other players' houses, fields and stalls near the camera change so slowly. */
const DYNAMIC_MS = 20_000;

/** Gives the function that stops them all. */
export function startTimers(s: BridgeState): () => void {
  const timers = [
    setInterval(() => prefetch(s), 2000),
    setInterval(() => tellCustom(s), 250),
    setInterval(() => poll(s), 500),
    setInterval(() => refresh(s), DYNAMIC_MS),
    setInterval(() => reportNight(s), 15_000),
    setInterval(() => followSun(s), 15_000),
  ];
  return () => {
    for (const timer of timers) clearInterval(timer);
  };
}

/**
 * The light of a room is built into it, from the windows to the street before its door: once night has fallen or day
 * has come the room is built anew, but never under the hands of who furnishes it.
 */
function followSun(s: BridgeState): void {
  const { room, night: before, furnishing } = s.indoors;
  const now = night(s);
  const settled = now < 0.05 || now > 0.95;
  if (!s.live.room || room?.kind === 'market' || furnishing?.state.on || s.settings.paused) return;
  if (settled && Math.abs(now - before) > 0.3) rebuild(s);
}

/** The way of a followed march is there before the camera is. */
function prefetch(s: BridgeState): void {
  for (const { x, y } of s.live.world?.marchSpots() ?? []) needChunks(s, x, y);
}

/** Whether the player has moved the camera: the host then offers the way back. */
function tellCustom(s: BridgeState): void {
  const { mode } = s;
  const custom = liveScene(s)?.isCustom() ?? false;
  const told = `${mode}:${custom}`;
  if (told === s.sent.camView) return;
  s.sent.camView = told;
  send(s, { type: 'camView', custom, mode });
}

function refresh(s: BridgeState): void {
  const { world } = s.live;
  if (!world || !s.settings.autoRefresh || s.settings.paused || document.hidden) return;
  const { x, y } = world.getCamera();
  needChunks(s, x, y, () => true);
}
