/** Where the player looks at the chart from. Hands and the host change it; the frame moves the camera after it. */

import { clamp } from '../../../core/motion.ts';

export interface SeaView {
  /** From the target to the camera: 0 stands south of it and looks north, π/2 in the east. */
  yaw: number;
  /** Radians above the horizon. */
  pitch: number;
  dist: number;
  /** Follows the own boat or fleet. */
  follow: boolean;
  /** A hand has moved it since the last reset. */
  touched: boolean;
}

export const DEFAULT_VIEW: Readonly<SeaView> = {
  yaw: Math.PI / 2,
  pitch: 0.78,
  dist: 30,
  follow: true,
  touched: false,
};

export const NEAREST = 2.4;
export const FARTHEST = 480;

export const clampDist = (dist: number): number => clamp(dist, NEAREST, FARTHEST);
