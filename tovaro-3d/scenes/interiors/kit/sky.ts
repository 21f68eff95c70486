/** What the sky looks like around a building and through its windows. */

import { Color } from 'three';

const DAY = new Color(0xc4dcc4);
const EVENING = new Color(0xc98f78);
export const NIGHT = new Color(0x10162c);

/** How a colour looks outside, `night` from 0 to 1. */
export const afterDark = (colour: number, night: number): number =>
  new Color(colour).lerp(NIGHT, 0.84 * night).getHex();

/** The mist around the garden: green by day, warm in the evening, dark blue at night. */
export function skyColour(night: number): Color {
  return night < 0.5 ? DAY.clone().lerp(EVENING, 2 * night) : EVENING.clone().lerp(NIGHT, 2 * night - 1);
}

/** The sky as windows show it, a little bluer than the mist. */
export const windowSky = (night: number): number =>
  skyColour(night)
    .lerp(new Color(0x9fd0f0), 0.6 * (1 - night))
    .getHex();
