/** The music and the background sounds belong to where the listener is. */

import { roomZone, zoneKindAt } from '../../services/audio/zones.ts';
import type { BridgeState } from '../state.ts';
import { night } from './night.ts';

/** From here on it sounds like night. */
const NIGHT = 0.6;

export function sndZone(s: BridgeState): void {
  const zone = zoneOf(s);
  if (zone) s.sound.setZone(...zone);
}

function zoneOf(s: BridgeState): [kind: string, night: boolean, nearSea: boolean] | null {
  if (s.mode === 'war') return [s.battle.zone || 'war_deploy', false, false];
  if (s.mode === 'room') return [roomZone(s.indoors.room?.kind), false, false];
  if (s.mode === 'temple') return ['temple', false, false];
  const dark = night(s) > NIGHT;
  if (s.mode === 'sea') return ['sea', dark, true];
  if (!s.hearing.ear) return null;
  const { kind, nearSea } = zoneKindAt(s.town.city, s.hearing.ear.x, s.hearing.ear.y);
  return [s.hearing.spot ?? kind, dark, nearSea];
}
