/** Where the player looks at the chart from. Hands and the host change it; the frame moves the camera after it. */

import { clamp, lerp, smooth01 } from '../../../core/motion.ts';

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
  /** Shows the whole chart, whatever the shape of the picture. */
  whole: boolean;
}

export const DEFAULT_VIEW: Readonly<SeaView> = {
  yaw: Math.PI / 2,
  pitch: 0.78,
  dist: 30,
  follow: true,
  touched: false,
  whole: false,
};

export const NEAREST = 2.4;
export const FARTHEST = 480;

/** From here on the view flattens, down to the nearest distance. */
const NEAR = 9;
const STEEPEST = 1.32;

/** 1 at the nearest distance, 0 from afar. */
export const closeness = (dist: number): number => smooth01((NEAR - dist) / (NEAR - NEAREST));

/** How steeply the camera looks down in the end. */
export const pitchOf = ({ dist, pitch }: SeaView): number =>
  lerp(pitch, STEEPEST, smooth01((dist - 30) / 60)) * (1 - 0.72 * closeness(dist));

/** From here on one looks at the chart, not at a boat. */
const CHART_FROM = 90;

export const showsChart = ({ whole, dist }: SeaView): boolean => whole || dist > CHART_FROM;

/** Goes nearer or farther by the player's own hand. The whole of a large chart may be farther away than hands reach. */
export function zoomTo(view: SeaView, dist: number): void {
  view.dist = clamp(dist, NEAREST, Math.max(FARTHEST, view.dist));
  view.whole = false;
}
