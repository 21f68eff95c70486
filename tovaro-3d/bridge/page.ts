/** Page globals that the bridge shares with scenes and with people who look into a running view. */

export interface PageGlobals {
  /** What the celebration of a level shows. */
  __quilPlay?: unknown;
  /** Pins the game clock. */
  __quilHour?: number | undefined;
  /** Tears a scene down and builds the next one in the same frame. */
  __quilNoSplitSwitch?: unknown;
}

export const page = globalThis as PageGlobals;
