/** Lends the battle to land and ships; all of it is read when it is asked for. */

import { set } from '../../core/set.ts';
import { attends, camTo, resetView, shakeCam } from './camera/camera.ts';
import type { BattleContext } from './context.ts';
import { hitUnit } from './fight/hits.ts';
import { sfx } from './fight/sound.ts';
import { CELL, cellPos } from './grid.ts';
import { isOurs, posOf, unitWorld } from './places.ts';
import { floatText } from './screen/floats.ts';
import { TOP } from './screen/hud.ts';
import { sideName, warText } from './screen/names.ts';
import type { BattleState } from './state.ts';

/** The battle's clock during a hit-stop. */
const STOPPED = 0.08;

export function lend(s: BattleState): BattleContext {
  const { clock } = s;
  return {
    root: s.root,
    camera: s.camera,
    overlay: s.layers.effects,
    get units() {
      return s.units;
    },
    get builds() {
      return s.builds;
    },
    tier: () => s.quality,
    low: () => s.low,
    fx: () => s.fx,
    vfx: () => s.vfx,
    now: () => clock.now,
    stepSec: () => s.stepMs / 1000,
    rnd: s.rnd,
    unitWorld: (squad, to) => unitWorld(s, squad, to),
    posOf: (id, to) => posOf(s, id, to),
    cellPos: (x, y, to) => cellPos(s.grid, x, y, to),
    unitLocal(id, to) {
      const u = s.units.get(id);
      if (!u?.placed || u.gone) return null;
      const { x, y } = u.shown ?? u.cur;
      return cellPos(s.grid, x, y, to);
    },
    isOurs: (one) => isOurs(s, one),
    mySide: () => s.mySide,
    wallRow: () => s.grid.wallRow,
    openSea: () => s.grid.terrain === 'sea',
    // Ships lie off the beach of an island.
    seaShift: () => (s.grid.terrain === 'island' ? -2.5 * CELL : 0),
    viewHeight: () => s.el.clientHeight,
    covered() {
      const { on, topHigh, tipTop, tipHigh } = s.hud;
      return s.insets.top + (on ? (tipHigh > 0 ? tipTop + tipHigh : TOP + topHigh + 3) : 0);
    },
    floatText: (at, text, look) => floatText(s, at, text, look),
    shake: (amount, force) => shakeCam(s, amount, force),
    hitStop: (seconds) => clock.slowMo(STOPPED, seconds),
    camTo: (point, shot) => camTo(s, point, shot),
    camFree() {
      const { touched, userZoomed, shot } = s.cam;
      return (
        !attends(s) && !touched && !userZoomed && shot?.kind !== 'ult' && shot?.kind !== 'look' && s.steps.end === null
      );
    },
    camHero(id) {
      // The closing shot would last through the look around.
      s.cam.shot = null;
      resetView(s);
      set(s.cam, s.units.has(id ?? '') ? { pano: false, focus: id } : { whole: true });
    },
    hudOff() {
      s.hud.on = false;
    },
    spectator: () => s.spectator,
    sideName: (side) => sideName(s, side),
    nameOf: (name) => warText(s, name),
    sfx: (name, at, volume) => sfx(s, name, at, volume),
    later: (at, act, patience) => clock.later(at, act, patience),
    smoke: (at, count, colour, big) => s.land.smoke(at, count, colour, big),
    hitUnit: (squad, t, amount) => hitUnit(s, squad, t, amount),
  };
}
