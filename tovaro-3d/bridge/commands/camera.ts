/** Where the view looks, how much of it is covered, and whether it runs. */

import { finite, numeric, type Outside, record, text } from '../../core/outside.ts';
import type { ViewInsets } from '../../model/types.ts';
import type { CityScene } from '../../scenes/city/api.ts';
import { mapSnapshot } from '../flow/map.ts';
import { flyTo } from '../flow/marches.ts';
import { err, send } from '../report.ts';
import { type BridgeState, liveScene } from '../state.ts';
import type { BridgeMessage } from '../wire.ts';

/** From here a tile and its surroundings are seen well. */
const TILE_DIST = 26;

export const cameraCommands = {
  camera(s: BridgeState, command: BridgeMessage): void {
    const { world, sea } = s.live;
    const reset = command.cmd === 'reset';
    if (reset && s.mode !== 'world') {
      liveScene(s)?.resetView?.();
      return;
    }
    const scene = world ?? sea;
    if (!scene) return;
    if (reset) world?.resetCamera();
    if (typeof command.overview === 'boolean') scene.setOverview(command.overview);
    const view = givenView(command);
    scene.camera(view);
    if (world) aim(s, world, command);
    else if (command.follow === true) scene.follow();
    else centre(scene, command);
    // A given distance or pitch wins over the one that following chose.
    if (world) scene.camera(view);
    const zoom = finite(command.zoomBy, 0);
    if (zoom > 0) scene.zoomBy(zoom);
  },

  flyToXY(s: BridgeState, command: BridgeMessage): void {
    const { world } = s.live;
    if (!world) return;
    const tile = showTile(world, command, command);
    if (tile) send(s, { type: 'flyTo', ok: true, ...idOf(command), ...tile });
    else err(s, 'BAD_MESSAGE', 'flyToXY');
  },

  focusMine(s: BridgeState, command: BridgeMessage): void {
    const { world } = s.live;
    if (!world) return;
    const id = idOf(command);
    const at = world.minePos(id.id ?? '');
    if (!at) {
      send(s, { type: 'focusMine', ok: false, id: id.id ?? '', reason: 'NOT_FOUND' });
      return;
    }
    const tile = showTile(world, { ...at }, command);
    if (tile) send(s, { type: 'focusMine', ok: true, ...id, ...tile });
    else err(s, 'BAD_MESSAGE', 'focusMine');
  },

  viewport(s: BridgeState, command: BridgeMessage): void {
    const unit = command.unit === 'px' ? devicePixelRatio || 1 : 1;
    const side = (name: keyof ViewInsets) => {
      const given = finite(command[name]);
      return given === undefined ? s.vp[name] : Math.max(0, given / unit);
    };
    s.vp = { top: side('top'), bottom: side('bottom'), left: side('left'), right: side('right') };
    liveScene(s)?.setViewport?.(s.vp);
  },

  pause(s: BridgeState): void {
    setPaused(s, true);
  },

  resume(s: BridgeState): void {
    setPaused(s, false);
  },

  mapSnapshot(s: BridgeState, { value }: BridgeMessage): void {
    mapSnapshot(s, record(value).size);
  },
};

function setPaused(s: BridgeState, paused: boolean): void {
  s.paused = paused;
  liveScene(s)?.setPaused?.(paused);
  s.sound.setPaused(paused);
}

function givenView({ yaw, pitch, dist }: Outside): { yaw?: number; pitch?: number; dist?: number } {
  const given = Object.entries({ yaw, pitch, dist }).filter(([, value]) => finite(value) !== undefined);
  return Object.fromEntries(given);
}

function aim(s: BridgeState, world: CityScene, command: Outside): void {
  const { cmd, focus, follow, close, marchId, id, key } = command;
  if (cmd === 'flyTo') flyTo(s, command);
  else if (cmd === 'followMarch' || focus === 'march') {
    const march = [marchId, id, key].map((name) => text(name)).find((name) => name !== '');
    world.followMarch(march ?? 'mine', close === true || focus === 'march');
  } else if (follow === true) world.follow();
  else centre(world, command);
}

function centre(scene: { centerOn(x: number, y: number): void }, command: Outside): void {
  const x = finite(command.x);
  const y = finite(command.y);
  if (x !== undefined && y !== undefined) scene.centerOn(x, y);
}

function idOf({ id }: Outside): { id?: string } {
  return text(id) ? { id: text(id) } : {};
}

/** Moves the camera over a tile, and gives the tile; null for a place that is none. */
function showTile(world: CityScene, at: Outside, { dist }: Outside): { x: number; y: number } | null {
  const x = Math.floor(numeric(at.x) ?? Number.NaN);
  const y = Math.floor(numeric(at.y) ?? Number.NaN);
  if (!Number.isFinite(x + y)) return null;
  world.centerOn(x, y);
  world.camera({ dist: finite(dist, TILE_DIST) });
  return { x, y };
}
