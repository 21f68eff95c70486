/** What pets are made to do, and the sound of it all. */

import { finite, lookup, numeric, text, type Unread } from '../../core/outside.ts';
import type { AudioCommand, PlayCommand } from '../../messages.ts';
import type { LevelUp } from '../../scenes/city/api.ts';
import type { RoomScene } from '../../scenes/interiors/api.ts';
import { tellWaiting } from '../builders/room.ts';
import { portrait } from '../portrait.ts';
import { done, err, send } from '../report.ts';
import { withOffering } from '../rooms/offerings.ts';
import type { BridgeState } from '../state.ts';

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

type Play = Unread<PlayCommand>;

export const petCommands = {
  play(s: BridgeState, command: Play): void {
    const action = text(command.action);
    if (!action) err(s, 'BAD_MESSAGE', 'play.action');
    else if (s.mode === 'temple' || command.target === 'temple') worship(s, command, action);
    else {
      const motion = action.startsWith('festival:') ? 'happy' : lookup(WORLD_ANIM, action, action);
      playInCity(s, command, motion, action);
    }
  },

  fx(s: BridgeState, effect: Unread<PlayCommand & { kind: 'levelUp' }>): void {
    if (effect.kind === 'levelUp') playInCity(s, effect, 'level_up', 'level_up');
    else err(s, 'BAD_MESSAGE', 'fx.kind');
  },

  petReact(s: BridgeState, { kind, ms }: Unread<{ kind: string; ms: number }>): void {
    const time = finite(ms);
    const options = time === undefined ? {} : { ms: time };
    tellRoom(s, (room) => room.petReact?.(text(kind), options));
    s.live.world?.petReact(text(kind), options);
  },

  petBubble(s: BridgeState, speech: Unread<{ text: string; ms: number }>): void {
    const ms = finite(speech.ms, BUBBLE_MS);
    tellRoom(s, (room) => room.petBubble?.(text(speech.text), ms));
    s.live.world?.petBubble(text(speech.text), ms);
  },

  petPortrait(s: BridgeState, { size, look }: Unread<{ size: number; look: unknown }>): void {
    send(s, { type: 'petPortrait', ...portrait(s, finite(size, 256), look) });
  },

  audio(s: BridgeState, { music, sfx, base, mute }: Unread<AudioCommand>): void {
    if (typeof mute === 'boolean') s.settings.muted = mute;
    s.sound.set({ music, sfx, base, mute: s.settings.muted });
  },

  sfx(s: BridgeState, { name, volume }: Unread<{ name: string; volume: number }>): void {
    s.sound.ui(text(name), finite(volume, 1));
  },
};

/** What the pet does in a room waits until one sees it, also when another tier or language begins the room anew. */
function tellRoom(s: BridgeState, tell: (room: RoomScene) => void): void {
  if (s.mode !== 'room') return;
  s.indoors.waiting.push(tell);
  if (s.live.room) tellWaiting(s, s.live.room);
}

function targetOf({ target }: Play): string {
  return text(target) || 'me';
}

function levelUp({ level, label }: Play): LevelUp {
  return { level: numeric(level) ?? 0, label: text(label) };
}

/** Without a city the action counts as done, so that the host never waits. */
function playInCity(s: BridgeState, command: Play, motion: string, action: string): void {
  const { world } = s.live;
  const who = targetOf(command);
  const { id } = command;
  if (!world) {
    done(s, who, action, id);
    return;
  }
  world.play(who, motion, id, action, motion === 'level_up' ? levelUp(command) : undefined);
  // A new level is told first.
  const words = text(command.text);
  if (words) world.floatText(who, words);
}

function worship(s: BridgeState, command: Play, action: string): void {
  const { temple } = s.live;
  const { id } = command;
  if (!temple) {
    done(s, targetOf(command), action, id);
    return;
  }
  temple.play(lookup(TEMPLE_ANIM, action, action), id, action);
  const offered = withOffering(s.indoors.offerings, action);
  if (!offered) return;
  s.indoors.offerings = offered;
  temple.setState(offered);
}
