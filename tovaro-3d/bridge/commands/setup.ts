/** How the view begins and ends, and its settings, server time, language and words. */

import { finite, text } from '../../core/outside.ts';
import { curLang, setDict, setLang } from '../../services/text/text.ts';
import { ensureScene } from '../builders/scene.ts';
import { reportNight } from '../flow/night.ts';
import { clear } from '../modes.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock } from '../time.ts';
import type { BridgeMessage } from '../wire.ts';
import { startTier } from './quality.ts';

const FLAGS = ['muted', 'pickSelf', 'autoRefresh', 'autoInterior'] as const;

export const setupCommands = {
  init(s: BridgeState, message: BridgeMessage): void {
    if (message.lang) setLang(message.lang);
    s.auto.deviceScore = finite(message.deviceScore) ?? s.auto.deviceScore;
    startTier(s, message);
    for (const flag of FLAGS) {
      const value = message[flag];
      if (typeof value === 'boolean') s[flag] = value;
    }
    // Before a scene chooses its music. Only a change is told, since sound that is switched on starts at once.
    if (s.muted !== s.sound.get().mute) s.sound.set({ mute: s.muted });
    if (message.debugTools === true) s.debugTools = true;
    s.myKey = text(message.myKey) || s.myKey;

    // A sea summary follows and opens the chart; a battle goes on until it is closed.
    if (message.sea || s.live.war) return;
    const mode = message.mode === 'temple' ? 'temple' : 'world';
    if (mode !== s.mode || (!s.live.world && !s.live.temple)) {
      clear(s);
      s.mode = mode;
    }
    ensureScene(s);
  },

  time(s: BridgeState, message: BridgeMessage): void {
    clock(s, message.serverNow);
    reportNight(s, true);
  },

  lang(s: BridgeState, { lang }: BridgeMessage): void {
    const changed = setLang(lang);
    send(s, { type: 'lang', lang: curLang(), changed });
  },

  dict(s: BridgeState, { dict, replace }: BridgeMessage): void {
    const count = setDict(dict, replace === true);
    send(s, { type: 'dict', count, lang: curLang() });
  },

  /** Ends all that runs by itself. Later commands are still taken, in silence. */
  dispose(s: BridgeState): void {
    clear(s);
    s.sound.dispose();
    s.stop();
  },
};
