/** How the view begins and ends, and its settings, server time, language and words. */

import { finite, parseTime, text, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { InitRecord, InitSettings } from '../../messages.ts';
import { curLang, setDict, setLang } from '../../services/text/text.ts';
import { ensureScene } from '../builders/scene.ts';
import { needMissed, outdate } from '../flow/missed.ts';
import { reportNight } from '../flow/night.ts';
import { clear } from '../modes.ts';
import { err, later, send } from '../report.ts';
import { type BridgeState, newSent } from '../state.ts';
import { clock } from '../time.ts';
import { startTimers } from '../timers.ts';
import { forgetPlayer } from './city.ts';
import { startTier } from './quality.ts';

type Init = Unread<InitSettings & Pick<InitRecord, 'city' | 'sea' | 'parsed'>>;

export const setupCommands = {
  init(s: BridgeState, given: Init): void {
    const { settings, sound } = s;
    if (s.switching.isClosed) begin(s);
    if (text(given.lang)) setLang(given.lang);
    s.auto.deviceScore = finite(given.deviceScore) ?? s.auto.deviceScore;
    startTier(s, given);
    const { muted, pickSelf, autoRefresh, autoInterior } = given;
    const flags = {
      muted,
      pickSelf: pickSelf ?? true,
      autoRefresh: autoRefresh ?? false,
      autoInterior: autoInterior ?? true,
    };
    for (const [flag, value] of Object.entries(flags))
      if (typeof value === 'boolean') settings[flag as keyof typeof flags] = value;
    // Before a scene chooses its music. Only a change is told, since sound that is switched on starts at once.
    if (settings.muted !== sound.get().mute) sound.set({ mute: settings.muted });
    if (given.debugTools === true) settings.debugTools = true;
    const key = text(given.myKey) || settings.myKey;
    if (settings.myKey && key !== settings.myKey) forgetPlayer(s);
    settings.myKey = key;
    s.pets.followedTo = undefined;
    s.sent.sea = '';
    outdate(s);

    // A sea summary follows and opens the chart; a battle goes on until it is closed.
    const toSea = given.sea && !given.city;
    if (toSea) s.sent.charts.clear();
    if (toSea || s.live.war) return;
    const mode = given.mode === 'temple' ? 'temple' : 'world';
    if (mode !== s.mode || (!s.live.world && !s.live.temple)) {
      clear(s);
      s.mode = mode;
    }
    const { world } = s.live;
    if (world)
      later(s, () => {
        const { x, y } = world.getCamera();
        needMissed(s, x, y);
      });
    // A city in the same record follows, and may be another one. If it can't be read, the last one is shown.
    if (given.city || given.parsed) later(s, () => ensureScene(s));
    else ensureScene(s);
  },

  time(s: BridgeState, serverNow: unknown): void {
    if (Number.isNaN(parseTime(serverNow))) err(s, 'BAD_MESSAGE', 'time');
    clock(s, serverNow);
    reportNight(s, true);
  },

  lang(s: BridgeState, lang: unknown): void {
    const changed = setLang(lang);
    send(s, { type: 'lang', lang: curLang(), changed });
  },

  dict(s: BridgeState, { dict, replace }: Unread<{ dict: unknown; replace: boolean }>): void {
    const count = setDict(dict, replace === true);
    send(s, { type: 'dict', count, lang: curLang() });
  },

  /** Ends all that runs by itself. Later commands are still taken, in silence, until `init` begins anew. */
  dispose(s: BridgeState): void {
    clear(s);
    s.switching.isClosed = true;
    s.sound.dispose();
    s.stop();
  },
};

/** The records at hand are still true, but the host has stopped listening: it is told and asked everything again. */
function begin(s: BridgeState): void {
  s.switching.isClosed = false;
  s.settings.paused = false;
  set(s.sent, newSent());
  s.sound.open();
  s.sound.setPaused(false);
  s.stop = startTimers(s);
}
