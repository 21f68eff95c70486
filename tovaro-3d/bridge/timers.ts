/** What the bridge does by itself, whatever the mode. */

import { needChunks } from './flow/chunks.ts';
import { reportNight } from './flow/night.ts';
import { poll } from './flow/polling.ts';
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
  ];
  return () => {
    for (const timer of timers) clearInterval(timer);
  };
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
  needChunks(s, x, y, true);
}
