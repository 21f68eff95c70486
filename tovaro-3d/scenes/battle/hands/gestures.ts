/** The player's fingers: they turn the camera, tap the field and drag squads into place. */

import { MathUtils } from 'three';
import { clamp, type Point } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { createGestures, type Gestures } from '../../../services/input/gestures.ts';
import { resetView, slide, slides } from '../camera/camera.ts';
import { byHand } from '../camera/going-on.ts';
import type { BattleState } from '../state.ts';
import { dragEnd, dragTo } from './deploy.ts';
import { feetOf, metAt } from './pick.ts';
import { warTapAt } from './taps.ts';

const FARTHEST = 1.35;
const [LOWEST, HIGHEST] = [0.12, 1.42];
/** After a finger has turned the camera at sea, no shot takes it away for so many seconds. */
const CINE_REST = 6;

/** As near as still shows a commander's face, also on a phone held upright. */
function nearestZoom({ camera, cam }: BattleState): number {
  const half = Math.tan((MathUtils.DEG2RAD * camera.fov) / 2) * Math.min(1, camera.aspect || 1);
  return Math.max(1.9, 0.75 / half) / Math.max(1, cam.base);
}

/** Every gesture hands the camera to the player. */
function begin(s: BattleState, kind: 'pan' | 'pinch' | 'wheel'): void {
  const { cam, naval, clock } = s;
  if (kind === 'pan' && naval) cam.followFrom = clock.now + CINE_REST;
  else set(cam, { followOff: true, follow: null });
  if (kind !== 'pan') set(cam, { pano: false, userZoomed: true });
  set(cam, { shot: null, shake: 0, goal: false, touched: true });
}

/** By an angle around the field, and by pixels up or down. */
function turn({ cam }: BattleState, angle: number, dy: number): void {
  cam.yaw -= angle;
  cam.pitch = clamp(cam.pitch + 0.0055 * dy, LOWEST, HIGHEST);
}

/** Listens until the scene ends. */
export function listen(s: BattleState): Gestures {
  const { cam } = s;
  /** The squad under a claimed finger, where it stands, and where the finger came down: it means what was there. */
  let press: { unitId: string; feet: Point; x: number; y: number } | null = null;

  return createGestures(
    s.renderer.domElement,
    {
      /** During the deployment a finger on an own squad takes it along. */
      claim({ clientX: x, clientY: y }) {
        if (s.phase !== 'deploy' || s.spectator || !s.battle?.deploy.editable) return false;
        const squad = metAt(s, x, y)?.squad;
        press = squad?.mine ? { unitId: squad.id, feet: feetOf(s, squad), x, y } : null;
        return press !== null;
      },
      drag({ clientX, clientY }) {
        const { unitId, feet, x, y } = press!;
        // Pets stand ahead of their squads, and are tall. Some move the pet to another cell, others point at the cell:
        // half way suits both.
        dragTo(s, unitId, clientX + (feet.x - x) / 2, clientY + (feet.y - y) / 2, false);
      },
      drop(_, dragged) {
        if (dragged) dragEnd(s, true);
        else warTapAt(s, press!.x, press!.y);
      },
      unclaim(pinches) {
        // The host may be dragging a card meanwhile.
        if (!s.hands.drag?.native) dragEnd(s, false);
        // Fingers on a squad mean it.
        if (pinches) cam.focus = press!.unitId;
      },
      begin: (kind) => begin(s, kind),
      pan: (dx, dy) =>
        byHand(s, () => {
          if (slides(s)) slide(s, dx, dy);
          else turn(s, 0.0075 * dx, dy);
        }),
      tilt: (dy) => byHand(s, () => turn(s, 0, dy)),
      rotate: (da) => byHand(s, () => turn(s, da, 0)),
      zoom(f) {
        byHand(s, () => {
          cam.zoom = clamp(cam.zoom / f ** 1.45, nearestZoom(s), FARTHEST);
        });
        if (f > 1) cam.zoomInT = 0.6;
      },
      tap: ({ clientX, clientY }) => warTapAt(s, clientX, clientY),
      doubleTap() {
        if (s.phase !== 'deploy' || cam.lines === 1) return false;
        const { whole } = cam;
        resetView(s);
        cam.whole = !whole;
        return true;
      },
    },
    s.abort.signal,
  );
}
