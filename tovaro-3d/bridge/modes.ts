/** One mode, one scene: how the view goes from one to the next. */

import { set } from '../core/set.ts';
import type { Mode } from '../messages.ts';
import { clearExceptCanvas } from '../services/gl/renderer.ts';
import { page } from '../services/page.ts';
import { localName, T, type Word } from '../services/text/text.ts';
import { ensureScene } from './builders/scene.ts';
import { sceneFade } from './fade.ts';
import { sndZone } from './flow/zone.ts';
import { restartCounters } from './quality/auto.ts';
import { coverWith, takePicture, uncoverWhenReady } from './quality/cover.ts';
import { err, send } from './report.ts';
import { type BridgeState, liveScene } from './state.ts';

/** Between these one goes through a door, and taking down and building up are too much for one frame. */
const HEAVY: ReadonlySet<Mode> = new Set(['world', 'room', 'temple']);

/** Takes the scene down, with all that stands over the picture, and the one that waits for its frame. */
export function clear(s: BridgeState): void {
  const scene = s.live[s.mode];
  s.live = {};
  s.switching.token++;
  s.switching.buildWaits = false;
  scene?.dispose();
  clearExceptCanvas(s.root);
  s.switching.cover?.remove();
}

/** Whether the own pet is on the sea of the chart at hand. */
export function isPetAfloat({ pets, sea }: BridgeState): boolean {
  return sea.summary !== null && sea.summary.scene === pets.me?.pet?.pos?.scene;
}

/**
 * `force` builds the scene anew even if it is open. With `'words'` only the language has changed: the card over it says
 * nothing, since nobody goes anywhere.
 */
export function switchMode(s: BridgeState, m: Mode, inside?: string | null, force: boolean | 'words' = false): void {
  if (s.live.war && m !== 'war' && !s.battle.closing) {
    err(s, 'WAR_OPEN_KEEP', `战场开着，忽略切到 ${m}（要离开先 Quil.war({op:'close'})）`);
    return;
  }
  restartCounters(s);
  if (!force && m === s.mode && (s.live.world || s.live.sea || s.live.temple || s.live.room)) return;

  const prev = s.mode;
  clear(s);
  s.mode = m;
  if (prev !== m) s.town.marker = null;
  // The next visit to the market begins at its entrance.
  if (prev === 'room' && m !== 'room') s.indoors.market.focus = null;
  if (m === 'sea' && isPetAfloat(s)) {
    s.pets.followedTo = s.sea.summary!.scene;
    s.sea.sailedWithPet ||= s.settings.autoInterior;
  }
  const { token } = s.switching;
  s.switching.buildWaits = prev !== m && HEAVY.has(prev) && HEAVY.has(m) && !page.__quilNoSplitSwitch;
  if (s.switching.buildWaits)
    requestAnimationFrame(() => {
      if (s.switching.token !== token || s.mode !== m) return;
      s.switching.buildWaits = false;
      ensureScene(s);
      sndZone(s);
    });
  else ensureScene(s);

  send(s, { type: 'mode', mode: m, inside });
  if (prev !== m || force) cover(s, prev, inside, force === 'words');
  if (prev !== m && HEAVY.has(prev) && HEAVY.has(m)) s.sound.ui(m === 'world' ? 'leave' : 'door');
  sndZone(s);
}

/** What one reads until the scene stands. */
const WORDS: Readonly<Record<Mode, Word>> = {
  world: '回到城里…',
  sea: '正在出海…',
  room: '正在进门…',
  temple: '正在进门…',
  war: '正在列阵…',
  shipyard: '正在进船厂…',
};

/** The building that one is in. */
function inside({ mode, indoors }: BridgeState): string | null {
  return (mode === 'room' && indoors.room?.id) || indoors.enteredWithPet;
}

/** Hides the scene until it can be seen. Who was in the city before does not come back to it. */
function cover(s: BridgeState, prev: Mode, entered?: string | null, isSilent = false): void {
  if (s.switching.isClosed) return;
  const { mode } = s;
  const building = s.town.city?.officials.find(({ id }) => id === entered);
  const title = !isSilent && (mode === 'room' || mode === 'temple') ? localName(building?.name) : '';
  const words = isSilent || (mode === 'world' && prev === 'world') ? '' : T(WORDS[mode]);
  const isBuilding = () => s.mode === mode && s.live[mode]?.isBuilding?.() === true;
  s.switching.card = sceneFade(s.root, { isBuilding, isPaused: () => s.settings.paused }, title, words);
}

/** Gives the function that lets the next scene look where this one does. */
export function keepView(s: BridgeState): () => void {
  const city = s.live.world?.keepCamera();
  const sea = s.live.sea?.keepView();
  const indoors = (s.live.room ?? s.live.temple)?.keepView();
  return () => {
    if (city) s.live.world?.resumeCamera(city);
    if (sea) s.live.sea?.resumeView(sea);
    if (indoors) (s.live.room ?? s.live.temple)?.resumeView(indoors);
  };
}

/**
 * Builds the scene on screen anew from the records at hand, where it stands. A battle keeps its units and only
 * renews its models.
 */
export function rebuild(s: BridgeState, keepPicture = true): void {
  if (s.mode === 'war') {
    s.live.war?.setQuality(s.settings.quality);
    return;
  }
  const lookOn = keepView(s);
  const { world } = s.live;
  const { card, cover: before } = s.switching;
  // Behind the door's card there is no picture worth keeping yet.
  const keeps = keepPicture && !card?.isConnected;
  // Nor is one of a city without land that nobody has seen yet: what was on screen before it stays.
  const isBare = keeps && world?.isBuilding?.() && !world.overviewOn() && world.perfStats().chunks === 0;
  const picture = isBare ? before?.isConnected && before : keeps && takePicture(s);
  clear(s);
  if (picture) coverWith(s, picture);
  ensureScene(s);
  if (picture) uncoverWhenReady(s);
  else if (liveScene(s) && !isBare) cover(s, s.mode, inside(s));
  lookOn();
}

/** After a change of language or texts, every label is written again; several changes at once need one rebuild. */
export function relabel(s: BridgeState): void {
  const { switching } = s;
  // A scene that is built from now on has the new words, and a battle finds them by itself.
  switching.oldWords = s.mode === 'war' ? undefined : liveScene(s);
  if (switching.relabelTimer || !switching.oldWords) return;
  switching.relabelTimer = window.setTimeout(() => {
    const { oldWords } = switching;
    set(switching, { relabelTimer: 0, oldWords: undefined });
    if (!oldWords || oldWords !== liveScene(s)) return;
    const lookOn = keepView(s);
    switchMode(s, s.mode, inside(s), 'words');
    lookOn();
  });
}
