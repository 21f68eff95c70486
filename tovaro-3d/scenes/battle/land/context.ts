/** What the land layer gets of the battle; all of it is read when it is asked for. */

import { set } from '../../../core/set.ts';
import { camTo, resetView, shakeCam } from '../camera/camera.ts';
import { hitUnit } from '../fight/hits.ts';
import { sfx } from '../fight/sound.ts';
import { cellPos, fwdYaw } from '../grid.ts';
import { isMine, posOf, unitWorld } from '../places.ts';
import { floatText } from '../screen/floats.ts';
import { sideName, warText } from '../screen/names.ts';
import type { BattleState } from '../state.ts';
import type { LandContext } from './api.ts';

/** The battle's clock during a hit-stop. */
const STOPPED = 0.08;

export function landContext(s: BattleState): LandContext {
  const { clock } = s;
  return {
    root: s.root,
    overlay: s.layers.effects,
    get units() {
      return s.units;
    },
    get builds() {
      return s.builds;
    },
    fwdYaw,
    tier: () => s.quality,
    vfx: () => s.vfx,
    now: () => clock.now,
    rnd: s.rnd,
    unitWorld: (squad, to) => unitWorld(s, squad, to),
    posOf: (id, to) => posOf(s, id, to),
    cellPos: (x, y) => cellPos(s.grid, x, y),
    isMine: (one) => isMine(s, one),
    mySide: () => s.mySide,
    wallRow: () => s.grid.wallRow,
    openSea: () => s.grid.terrain === 'sea',
    floatText: (...args) => floatText(s, ...args),
    shake: (amount, force) => shakeCam(s, amount, force),
    hitStop: (seconds) => clock.slowMo(STOPPED, seconds),
    camTo: (point, shot) => camTo(s, point, shot),
    camFree() {
      const { touched, userZoomed, shot } = s.cam;
      return !touched && !userZoomed && shot?.kind !== 'ult' && shot?.kind !== 'look' && s.steps.end === null;
    },
    camHero(id) {
      resetView(s);
      if (s.units.has(id ?? '')) set(s.cam, { pano: false, focus: id });
    },
    hudOff() {
      s.hud.on = false;
    },
    spectator: () => s.spectator,
    sideName: (side) => sideName(s, side),
    nameOf: (name) => warText(s, name),
    sfx: (name, at, volume) => sfx(s, name, at, volume),
    later: (at, act, patience) => clock.later(at, act, patience),
    hitUnit: (squad, t, amount) => hitUnit(s, squad, t, amount),
  };
}
