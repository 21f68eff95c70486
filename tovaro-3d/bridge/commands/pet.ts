/** What pets are made to do, and the sound of it all. */

import { finite, lookup, text } from '../../core/outside.ts';
import { page } from '../page.ts';
import { portrait } from '../portrait.ts';
import { done, err, send } from '../report.ts';
import { withOffering } from '../rooms/offerings.ts';
import type { BridgeState } from '../state.ts';
import type { BridgeMessage } from '../wire.ts';

/** How the city shows what belongs into the temple; all other actions have a motion of their own. */
const WORLD_ANIM: Readonly<Record<string, string>> = {
  flower: 'wai',
  candle: 'wai',
  gold_leaf: 'wai',
  donate: 'wai',
  circle: 'wave',
  fortune: 'wai',
  alms: 'wai',
  skill_up: 'jump',
};

const TEMPLE_ANIM: Readonly<Record<string, string>> = { donate: 'gold_leaf', circle: 'wai', alms: 'wai' };

const BUBBLE_MS = 3000;

export const petCommands = {
  play(s: BridgeState, message: BridgeMessage): void {
    const action = text(message.action);
    const target = text(message.target) || 'me';
    const { id } = message;
    page.__quilPlay = message;
    if (!action) err(s, 'BAD_MESSAGE', 'play.action');
    else if (s.mode === 'temple' || target === 'temple') worship(s, target, action, id);
    else {
      const motion = action.startsWith('festival:') ? 'happy' : lookup(WORLD_ANIM, action, action);
      playInCity(s, target, motion, id, action, text(message.text));
    }
  },

  fx(s: BridgeState, message: BridgeMessage): void {
    if (message.kind !== 'levelUp') {
      err(s, 'BAD_MESSAGE', 'fx.kind');
      return;
    }
    page.__quilPlay = { level: message.level, label: message.label };
    playInCity(s, text(message.target) || 'me', 'level_up', message.id, 'level_up', text(message.text));
  },

  petReact(s: BridgeState, message: BridgeMessage): void {
    const ms = finite(message.ms);
    const options = ms === undefined ? {} : { ms };
    s.live.room?.petReact?.(text(message.kind), options);
    s.live.world?.petReact(text(message.kind), options);
  },

  petBubble(s: BridgeState, message: BridgeMessage): void {
    const ms = finite(message.ms, BUBBLE_MS);
    s.live.room?.petBubble?.(text(message.text), ms);
    s.live.world?.petBubble(text(message.text), ms);
  },

  petPortrait(s: BridgeState, { size, look }: BridgeMessage): void {
    send(s, { type: 'petPortrait', ...portrait(s, finite(size, 256), look) });
  },

  audio(s: BridgeState, { music, sfx, base, muted, mute }: BridgeMessage): void {
    for (const flag of [muted, mute]) if (typeof flag === 'boolean') s.muted = flag;
    s.sound.set({ music, sfx, base, mute: s.muted });
  },

  sfx(s: BridgeState, { name, volume }: BridgeMessage): void {
    s.sound.ui(text(name), finite(volume, 1));
  },
};

/** Without a city the action counts as done, so that the host never waits. */
function playInCity(s: BridgeState, who: string, motion: string, id: unknown, action: string, words: string): void {
  const { world } = s.live;
  if (!world) {
    done(s, who, action, id);
    return;
  }
  if (words) world.floatText(who, words);
  world.play(who, motion, id, action);
}

function worship(s: BridgeState, target: string, action: string, id: unknown): void {
  const { temple } = s.live;
  if (!temple) {
    done(s, target, action, id);
    return;
  }
  temple.play(lookup(TEMPLE_ANIM, action, action), id, action);
  const offered = withOffering(s.pendingTemple, action);
  if (!offered) return;
  s.pendingTemple = offered;
  temple.setState(offered);
}
