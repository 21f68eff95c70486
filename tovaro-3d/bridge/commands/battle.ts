/** Battles and the ship showcase: where they open from, and where closing them leads back to. */

import { list, record, text, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import { isAfloat } from '../../model/pets.ts';
import type { FleetRecord, NavyRecord, ShowcaseRecord } from '../../records.ts';
import type { WarGiven } from '../../scenes/battle/api.ts';
import { ensureScene } from '../builders/scene.ts';
import { centre } from '../flow/places.ts';
import { isPetAfloat, switchMode } from '../modes.ts';
import type { Origin } from '../records.ts';
import { err } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock } from '../time.ts';

export const battleCommands = {
  war(s: BridgeState, given: unknown): void {
    const command = record<WarGiven>(given);
    const op = text(command.op) || (command.units && command.mySide ? 'open' : '');
    // Steps come every two seconds: only what changes the picture makes its frame rate tell nothing for a while.
    if (['open', 'demo', 'close'].includes(op)) s.auto.interruptedAt = performance.now();
    if (op === 'close') {
      closeBattle(s, command);
      return;
    }
    if (op === 'open' || op === 'demo') {
      clock(s, command.serverNow);
      if (s.mode !== 'war') {
        // Its music begins before it stands: not that of deploying when one joins a fight.
        const zone = op === 'open' && command.phase !== 'deploy' ? 'war_battle' : null;
        set(s.battle, { from: origin(s), city: s.town.city?.iso3, zone });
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

  shipyard(s: BridgeState, given: unknown): void {
    const { showcase } = s;
    const command = record<ShowcaseRecord>(given);
    const op = text(command.op) || 'show';
    if (op === 'close') {
      if (s.mode !== 'shipyard') return;
      const back = wayBack(s, showcase.from);
      showcase.from = 'world';
      showcase.shown = null;
      switchMode(s, back, undefined, true);
      return;
    }
    if (s.mode !== 'shipyard') {
      if (op !== 'show') return;
      showcase.from = origin(s);
      showcase.shown = null;
      switchMode(s, 'shipyard', undefined, true);
    }
    if (op === 'show' && list(command.ships).length > 0) showcase.shown = { ...showcase.shown, ships: command.ships };
    s.live.shipyard?.cmd(command);
  },
};

function origin(s: BridgeState): Origin {
  return (s.mode === 'sea' && s.sea.summary) || (s.mode !== 'world' && isPetAfloat(s)) ? 'sea' : 'world';
}

/** A chart that was open for the own pet's voyage has closed with it meanwhile: nothing may tell of the landing again. */
function wayBack({ sea, pets }: BridgeState, from: Origin): Origin {
  const place = pets.me?.pet?.pos;
  if (sea.sailedWithPet && place && !isAfloat(place.scene)) {
    sea.sailedWithPet = false;
    pets.followedTo = undefined;
    return 'world';
  }
  return from === 'sea' && sea.summary ? 'sea' : 'world';
}

function closeBattle(s: BridgeState, command: Unread<WarGiven>): void {
  // Leave buttons are tapped twice.
  if (s.mode !== 'war') return;
  const { battle } = s;
  s.live.war?.cmd(command);
  // The host may have led the player into another city meanwhile, whose sea this chart is not.
  const back = battle.city === s.town.city?.iso3 ? wayBack(s, battle.from) : 'world';
  set(battle, { from: 'world', city: undefined, zone: null, closing: true });
  try {
    switchMode(s, back, undefined, true);
  } finally {
    battle.closing = false;
  }
  const { state, at } = record<FleetRecord>(record<NavyRecord>(s.town.navy).fleet);
  // In port it lies in the harbour, wherever it was last.
  if (s.live.sea && text(state) && state !== 'port') centre(s, at);
}
