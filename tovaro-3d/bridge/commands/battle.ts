/** Battles and the ship showcase: where they open from, and where closing them leads back to. */

import { finite, list, type Outside, record, text } from '../../core/outside.ts';
import { ensureScene } from '../builders/scene.ts';
import { switchMode } from '../modes.ts';
import { err } from '../report.ts';
import type { BridgeState } from '../state.ts';
import type { BridgeMessage } from '../wire.ts';

export const battleCommands = {
  war(s: BridgeState, { value }: BridgeMessage): void {
    const command = record(value);
    const op = text(command.op) || (command.units && command.mySide ? 'open' : '');
    if (op === 'close') {
      closeBattle(s, command);
      return;
    }
    if (op === 'open' || op === 'demo') {
      s.warNaval = isNaval(command);
      if (s.mode !== 'war') {
        s.warFrom = origin(s);
        switchMode(s, 'war', undefined, true);
      }
    }
    if (s.mode !== 'war') {
      err(s, 'WAR_NOT_OPEN', '先 Quil.war({op:"open", ...})');
      return;
    }
    // Without 3D at its opening, the battle tries again with each command.
    if (!s.live.war) ensureScene(s);
    s.live.war?.cmd(command);
  },

  shipyard(s: BridgeState, { value }: BridgeMessage): void {
    const command = record(value);
    const op = text(command.op) || 'show';
    if (op === 'close') {
      if (s.mode !== 'shipyard') return;
      const back = s.yardFrom === 'sea' && s.seaSum ? 'sea' : 'world';
      s.yardFrom = 'world';
      s.yardShip = null;
      switchMode(s, back, undefined, true);
      return;
    }
    if (s.mode !== 'shipyard') {
      if (op !== 'show') return;
      s.yardFrom = origin(s);
      s.yardShip = null;
      switchMode(s, 'shipyard', undefined, true);
    }
    if (op === 'show' && list(command.ships).length > 0) s.yardShip = { ...s.yardShip, ships: command.ships };
    s.live.shipyard?.cmd(command);
  },
};

function origin(s: BridgeState): 'sea' | 'world' {
  return s.mode === 'sea' && s.seaSum ? 'sea' : 'world';
}

function isNaval({ field, terrain, kind }: Outside): boolean {
  const ground = record(field).terrain ?? terrain;
  return ground === 'sea' || ground === 'island' || kind === 'navy' || kind === 'isle';
}

function closeBattle(s: BridgeState, command: Outside): void {
  s.live.war?.cmd(command);
  const back = (s.warFrom === 'sea' || s.warNaval) && s.seaSum ? 'sea' : 'world';
  s.warFrom = 'world';
  s.warNaval = false;
  s.warZone = null;
  s.warExit = true;
  try {
    switchMode(s, back, undefined, true);
  } finally {
    s.warExit = false;
  }
  const { x, y } = record(record(record(s.myNavy).fleet).at);
  const at = { x: finite(x), y: finite(y) };
  if (at.x !== undefined && at.y !== undefined) s.live.sea?.centerOn(at.x, at.y);
}
