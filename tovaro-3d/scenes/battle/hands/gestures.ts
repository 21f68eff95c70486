/** The player's fingers: they turn the camera, tap the field and drag squads into place. */

import { MathUtils } from 'three';
import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { createDoubleTap } from '../../../services/input/double-tap.ts';
import { createGestures, type Gestures } from '../../../services/input/gestures.ts';
import { resetView, slide, slides } from '../camera/camera.ts';
import { unitAtCell } from '../places.ts';
import type { BattleState } from '../state.ts';
import { dragEnd, dragTo } from './deploy.ts';
import { cellAt } from './pick.ts';
import { warTapAt } from './taps.ts';

const FARTHEST = 1.35;
const [LOWEST, HIGHEST] = [0.12, 1.42];
/** A finger on a squad drags it only when it goes farther than this, in pixels. */
const DRAG_PX = 12;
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

interface Press {
  finger: number;
  unitId: string;
  x: number;
  y: number;
  moved: boolean;
}

/** Listens until the scene ends. */
export function listen(s: BattleState): Gestures {
  const canvas = s.renderer.domElement;
  const { cam } = s;
  const { signal } = s.abort;
  const doubled = createDoubleTap();
  let press: Press | null = null;

  /** During the deployment a finger on an own squad takes it along. */
  function claim({ pointerId, clientX, clientY }: PointerEvent): boolean {
    press = null;
    if (s.phase !== 'deploy' || s.spectator || !s.battle?.deploy.editable) return false;
    const at = cellAt(s, clientX, clientY);
    const squad = at && unitAtCell(s, at, 0.75);
    if (!squad?.mine) return false;
    press = { finger: pointerId, unitId: squad.id, x: clientX, y: clientY, moved: false };
    return true;
  }

  function move({ pointerId, clientX, clientY }: PointerEvent): void {
    if (press?.finger !== pointerId) return;
    press.moved ||= Math.hypot(clientX - press.x, clientY - press.y) > DRAG_PX;
    if (press.moved) dragTo(s, press.unitId, clientX, clientY, false);
  }

  function release({ pointerId, clientX, clientY, type }: PointerEvent): void {
    if (press?.finger !== pointerId) return;
    const { moved } = press;
    press = null;
    if (moved) dragEnd(s, type === 'pointerup');
    else if (type === 'pointerup') warTapAt(s, clientX, clientY);
  }

  const gestures = createGestures(
    canvas,
    {
      claim,
      unclaim() {
        if (press?.moved) dragEnd(s, false);
        // Fingers on a squad mean it.
        if (press) cam.focus = press.unitId;
        press = null;
      },
      begin: (kind) => begin(s, kind),
      pan(dx, dy) {
        if (slides(s)) {
          slide(s, dx, dy);
          return;
        }
        cam.yaw -= 0.0075 * dx;
        cam.pitch = clamp(cam.pitch + 0.0055 * dy, LOWEST, HIGHEST);
      },
      tilt(dy) {
        cam.pitch = clamp(cam.pitch + 0.0055 * dy, LOWEST, HIGHEST);
      },
      rotate(da) {
        cam.yaw -= da;
      },
      zoom(f) {
        cam.zoom = clamp(cam.zoom / f ** 1.45, nearestZoom(s), FARTHEST);
        if (f > 1) cam.zoomInT = 0.6;
      },
      tap(event) {
        const twice = doubled(event);
        // By the second the picture may already go along with a squad: it means what the first one meant.
        if (!twice || s.phase === 'deploy') warTapAt(s, event.clientX, event.clientY);
        if (s.phase !== 'deploy' || cam.lines === 1 || !twice) return;
        const { whole } = cam;
        resetView(s);
        cam.whole = !whole;
      },
    },
    signal,
  );
  canvas.addEventListener('pointermove', move, { signal });
  canvas.addEventListener('pointerup', release, { signal });
  canvas.addEventListener('pointercancel', release, { signal });
  return gestures;
}
