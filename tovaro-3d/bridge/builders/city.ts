/** The city scene: what it is told when it is built, and what it tells. */

import type { Point } from '../../core/motion.ts';
import { isElsewhere, posAt } from '../../model/pets.ts';
import { readBounds } from '../../model/tiles.ts';
import type { CityPick, CitySceneOptions } from '../../scenes/city/api.ts';
import { evictFar, needAll, needChunks } from '../flow/chunks.ts';
import { inDistrict } from '../flow/district.ts';
import { mapSend } from '../flow/map.ts';
import { sentMarch } from '../flow/marches.ts';
import { needMissed } from '../flow/missed.ts';
import { sndZone } from '../flow/zone.ts';
import { frameRate } from '../quality/auto.ts';
import { done, err, send } from '../report.ts';
import { type BridgeState, reduced } from '../state.ts';
import { due, serverNow, tellClock } from '../time.ts';
import { tellAll } from '../town-records.ts';

/** How long the own pet keeps quiet while the player looks at something else. */
const HUSH_MS = 8000;
/** So near to the camp its slots may come into view. */
const CAMP_RANGE = 50;

export function buildCity(s: BridgeState): void {
  if (!s.town.city) return;
  const world = s.scenes.createWorldScene(s.root, s.town.city, options(s));
  if (!world) return;
  s.live = { world };
  tellClock(s, world);
  world.setMe(s.pets.me);
  world.setOthers(s.pets.others);
  world.setViewport(s.settings.insets);
  if (s.settings.paused) world.setPaused(true);
  if (s.settings.hidden.length > 0) world.setPerf(s.settings.hidden);
  tellAll(s, world);
  showLevel(s);
  mapSend(s);
}

/** A level that the own pet has gained, wherever it was then: it is celebrated once both are in town. */
export function showLevel(s: BridgeState): void {
  const { risen: level, risenIn, me } = s.pets;
  const { world } = s.live;
  const { token } = s.switching;
  if (level === 0 || !world || risenIn === token || isElsewhere(me?.pet?.pos?.scene, s.town.city!.iso3)) return;
  s.pets.risenIn = token;
  world.play('me', 'level_up', undefined, 'level_up', { level });
}

/** Where the own pet was last in town. */
function ashore(s: BridgeState): Point | null {
  const { ashore: pet } = s.pets;
  return pet && posAt(pet.task, pet.pos, serverNow(s));
}

function options(s: BridgeState): CitySceneOptions {
  return {
    reduced: reduced(s),
    quality: s.settings.quality,
    get pickSelf() {
      return s.settings.pickSelf;
    },
    houses: s.town.houses,
    ashore: ashore(s),
    isCovered: () => [s.switching.card, s.switching.cover].some((one) => one?.isConnected),
    realGains: s.pets.gains,
    onPick: (pick, at) => onPick(s, pick, at),
    onAnimDone: (target, action, id) => done(s, target, action, id),
    onLevelUp() {
      s.pets.risen = 0;
    },
    onHouseDone: ({ plotId, level, name, mine }) => send(s, { type: 'houseDone', plotId, level, name, mine }),
    onError: (code) => onError(s, code),
    onOverview3d: (on) => send(s, { type: 'overview3d', on }),
    onFps: (value) => frameRate(s, value),
    onSound: (name, volume) => s.sound.play(name, volume),
    onPetTap: () => send(s, { type: 'petTap' }),
    onView: (x, y) => onView(s, x, y),
  };
}

/** A route stays blocked, and is told once, however often its record comes or the scene is built. */
function onError(s: BridgeState, code: string): void {
  const { faults } = s.sent;
  if (faults.has(code)) return;
  if (code.startsWith('CARAVAN_ROUTE_BLOCKED')) faults.add(code);
  err(s, code);
}

function onPick(s: BridgeState, pick: CityPick, at: Point): void {
  const own = pick.kind === 'pet' && pick.key === '__me';
  const march = pick.kind === 'march';
  if (march) s.hearing.picked = { id: String(pick.id), at: Date.now() };
  else if (!own) {
    s.hearing.picked = null;
    if (pick.kind !== 'tile') s.live.world?.mutePet(HUSH_MS);
  }
  send(s, { type: 'pick', pick: march ? { ...pick, id: sentMarch(s, pick.id) } : pick, at });
}

/** Comes with every frame of the city: nothing here may cost much unless something changed. */
function onView(s: BridgeState, x: number, y: number): void {
  if (!Number.isFinite(x) || !Number.isFinite(y)) return;
  const now = Date.now();
  needChunks(s, x, y);
  needAll(s, x, y);
  needMissed(s, x, y);
  needCamp(s, x, y, now);
  evictFar(s, x, y);
  if (!s.hearing.ear || due(s.hearing.ear.at, now, 500)) {
    s.hearing.ear = { x, y, at: now };
    sndZone(s);
  }
  const follow = s.live.world?.following() ?? true;
  const tile = { x: Math.floor(x), y: Math.floor(y) };
  if (follow) inDistrict(s, tile.x, tile.y);

  const { sent } = s;
  const tileKey = `${tile.x},${tile.y}`;
  if (tileKey !== sent.tile && due(sent.viewAt, now, 250)) {
    sent.tile = tileKey;
    sent.viewAt = now;
    send(s, { type: 'view', ...tile, follow });
  }
  if (s.live.world && (now < sent.cameraAt || now - sent.cameraAt >= 100)) tellCamera(s, now);
}

function tellCamera(s: BridgeState, now: number): void {
  const { x, y, yaw } = s.live.world!.getCamera();
  const key = `${x.toFixed(1)},${y.toFixed(1)},${yaw.toFixed(2)}`;
  if (key === s.sent.camera) return;
  s.sent.camera = key;
  s.sent.cameraAt = now;
  send(s, { type: 'camera', x: round(x, 10), y: round(y, 10), yaw: round(yaw, 1000) });
}

function round(value: number, steps: number): number {
  return Math.round(value * steps) / steps;
}

/** Asks for the legions' camp slots while the camera is near the camp. */
function needCamp(s: BridgeState, x: number, y: number, now: number): void {
  if (!s.town.city || !s.town.camp || !due(s.sent.campAt, now, s.town.campSlots ? 60_000 : 8000)) return;
  const bounds = readBounds(s.town.camp.bounds);
  if (!bounds) return;
  const { x0, y0, x1, y1 } = bounds;
  const near = x > x0 - CAMP_RANGE && x < x1 + CAMP_RANGE && y > y0 - CAMP_RANGE && y < y1 + CAMP_RANGE;
  if (!near) return;
  s.sent.campAt = now;
  send(s, { type: 'needCamp', iso3: s.town.city.iso3, ...bounds });
}
