/**
 * What a frame of the battle does, in order: first the steps and timers that are due, then the camera, then everybody's
 * place and pose, and last what lies over the picture. A new pass is a line in this table. One that keeps failing is
 * reported once, and tried again.
 */

import type { Step } from '../../services/gl/guard.ts';
import { isCustom, placeCam } from './camera/camera.ts';
import { camFollow } from './camera/follow.ts';
import { avoidObstacles } from './camera/obstacles.ts';
import { resize } from './camera/resize.ts';
import { closeness } from './camera/view.ts';
import { easeCapture } from './field/capture.ts';
import { frameBuildings } from './field/structures.ts';
import { unitFx } from './fight/unit-fx.ts';
import { letGo } from './hands/selection.ts';
import { tickIntro } from './open/intro.ts';
import { tickBanner } from './screen/banners.ts';
import { tickFloats } from './screen/floats.ts';
import { hudTick } from './screen/hud.ts';
import { frameOverlays } from './screen/overlays.ts';
import { assignLods } from './squads/detail.ts';
import { frameCorpses } from './squads/fallen.ts';
import { frameUnits } from './squads/motion.ts';
import type { BattleState } from './state.ts';
import { runSteps } from './steps/pump.ts';

/** Its eases stay soft when frames are slow. */
const CAMERA_DT = 0.05;

function camera(s: BattleState, _t: number, dt: number): void {
  const { cam, layers } = s;
  const step = Math.min(CAMERA_DT, dt);
  s.gestures?.tick(dt);
  camFollow(s, step);
  avoidObstacles(s, step);
  // Also in a shot, whoever asked for it.
  const close = closeness(placeCam(s)) > 0;
  cam.close = close ? s.root.worldToLocal(s.camera.position.clone()) : null;
  const custom = isCustom(s);
  if (layers.reset.hidden === custom) layers.reset.hidden = !custom;
}

/** The own ship that the player means: the one tapped, else the one that carries the selected squad. */
function navy(s: BattleState, t: number, dt: number): void {
  const { ship, selected, tapped } = s.hands;
  s.naval?.select(ship ?? s.naval.shipOf(selected ?? '')?.d.id ?? null, tapped);
  s.naval?.frame(t, dt);
}

/** A second per unit of shaking: from 0.6 it is still in a second. */
const CALM = 0.6;

function shake(s: BattleState, _t: number, dt: number): void {
  const { cam } = s;
  if (cam.shot) placeCam(s);
  if (cam.shake <= 0) return;
  cam.shake = Math.max(0, cam.shake - CALM * dt);
  s.camera.position.x += (s.rnd() - 0.5) * cam.shake;
  s.camera.position.y += (s.rnd() - 0.5) * cam.shake;
}

/** `t` is the battle's clock, `dt` at most a tenth of a second. */
export const PASSES: readonly Step<[s: BattleState, t: number, dt: number]>[] = [
  ['size', resize],
  ['steps', runSteps],
  ['capture', easeCapture],
  ['timers', (s, t) => s.clock.run(t, (act) => s.guard.run('timer', act))],
  ['landing', tickIntro],
  ['navy', navy],
  [
    'water',
    (s, t) => {
      if (s.water) s.water.value = t;
    },
  ],
  ['camera', camera],
  ['details', assignLods],
  ['gait', (s, t) => s.models.tickAnim(t)],
  ['squads', frameUnits],
  ['selection', letGo],
  ['buildings', frameBuildings],
  ['fallen', frameCorpses],
  ['land', (s, t, dt) => s.land.frame(t, dt)],
  ['overlays', frameOverlays],
  ['batches', (s) => s.models.commit()],
  ['blasts', (s, t) => s.fx.update(t)],
  ['light', (s, t, dt) => s.vfx.update(t, dt)],
  ['unit effects', unitFx],
  ['shake', shake],
  ['banner', tickBanner],
  ['hud', hudTick],
  ['texts', tickFloats],
];
