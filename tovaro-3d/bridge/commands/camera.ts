/** Where the view looks, how much of it is covered, and whether it runs. */

import { finite, sentId, text, type Unread } from '../../core/outside.ts';
import type { CameraCommand, FlyToCommand, InsetsCommand } from '../../messages.ts';
import type { ViewInsets } from '../../model/types.ts';
import type { CityScene } from '../../scenes/city/api.ts';
import { mapSnapshot } from '../flow/map.ts';
import { flyTo } from '../flow/marches.ts';
import { centre, onMap } from '../flow/places.ts';
import { err, send } from '../report.ts';
import { type BridgeState, liveScene } from '../state.ts';

type Camera = Unread<CameraCommand>;
type FlyTo = Unread<FlyToCommand>;

/** From here a tile and its surroundings are seen well. */
const TILE_DIST = 26;

export const cameraCommands = {
  camera(s: BridgeState, command: Camera): void {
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
    else if (command.cmd === 'follow') scene.follow();
    else centre(s, command);
    // A given distance or pitch wins over the one that following chose.
    if (world) scene.camera(view);
    const zoom = finite(command.zoomBy, 0);
    if (zoom > 0) scene.zoomBy(zoom);
  },

  flyToXY(s: BridgeState, command: FlyTo): void {
    const { world } = s.live;
    if (!world) return;
    const tile = showTile(s, world, command, command.dist);
    const id = sentId(command.id);
    if (tile) send(s, { type: 'flyTo', ok: true, ...(id !== null && { id }), ...tile });
    else err(s, 'BAD_MESSAGE', 'flyToXY');
  },

  focusMine(s: BridgeState, { id: given, dist }: FlyTo): void {
    const { world } = s.live;
    if (!world) return;
    const id = sentId(given);
    const at = world.minePos(text(id));
    if (!at) {
      send(s, { type: 'focusMine', ok: false, id: id ?? '', reason: 'NOT_FOUND' });
      return;
    }
    const tile = showTile(s, world, at, dist);
    if (tile) send(s, { type: 'focusMine', ok: true, ...(id !== null && { id }), ...tile });
    else err(s, 'BAD_MESSAGE', 'focusMine');
  },

  viewport(s: BridgeState, command: Unread<InsetsCommand>): void {
    const { settings } = s;
    const unit = command.unit === 'px' ? devicePixelRatio || 1 : 1;
    const side = (name: keyof ViewInsets) => {
      const given = finite(command[name]);
      if (given === undefined && (command[name] ?? null) !== null) err(s, 'BAD_MESSAGE', `viewport.${name}`);
      return given === undefined ? settings.insets[name] : Math.max(0, given / unit);
    };
    settings.insets = { top: side('top'), bottom: side('bottom'), left: side('left'), right: side('right') };
    liveScene(s)?.setViewport?.(settings.insets);
  },

  pause(s: BridgeState): void {
    setPaused(s, true);
  },

  resume(s: BridgeState): void {
    setPaused(s, false);
  },

  mapSnapshot(s: BridgeState, { size }: Unread<{ size: number }>): void {
    mapSnapshot(s, size);
  },
};

function setPaused(s: BridgeState, paused: boolean): void {
  s.settings.paused = paused;
  liveScene(s)?.setPaused?.(paused);
  s.sound.setPaused(paused);
}

function givenView({ yaw, pitch, dist }: Camera): { yaw?: number; pitch?: number; dist?: number } {
  const given = Object.entries({ yaw, pitch, dist }).filter(([, value]) => finite(value) !== undefined);
  return Object.fromEntries(given);
}

function aim(s: BridgeState, world: CityScene, command: Camera): void {
  const { cmd, focus, close, marchId, id, key } = command;
  if (cmd === 'flyTo') flyTo(s, command);
  else if (cmd === 'followMarch' || focus === 'march') {
    const march = [marchId, id, key].map((name) => text(name)).find((name) => name !== '');
    world.followMarch(march ?? 'mine', close === true || focus === 'march');
  } else if (cmd === 'follow') world.follow();
  else centre(s, command);
}

/** Moves the camera over a tile, and gives the tile; null for a place that is none. */
function showTile(s: BridgeState, world: CityScene, place: unknown, dist: unknown): { x: number; y: number } | null {
  const at = onMap(s, place);
  if (!at) return null;
  const tile = { x: Math.floor(at.x), y: Math.floor(at.y) };
  world.centerOn(tile.x, tile.y);
  world.camera({ dist: finite(dist, TILE_DIST) });
  return tile;
}
