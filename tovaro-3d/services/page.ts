/**
 * Every global that the view reads or writes on its page. They are for people who look into a running view, and for
 * tools and tests: set in the browser's console, they switch something off, pin it or show it. Parts of the view tell
 * each other nothing through them.
 */

import type { Camera, Scene, WebGLRenderer } from 'three';

interface Switches {
  /** Pins the game hour; the host's "debug" command sets it too. */
  __quilHour?: number | undefined;
  /** Each render shows its scene, camera and renderer below. */
  __quilGrab?: unknown;
  /** Leaves materials and shadows as three would treat them. */
  __quilNoRenderFix?: unknown;
  /** Tears a scene down and builds the next one in the same frame. */
  __quilNoSplitSwitch?: unknown;

  // The city's.
  /** The first picture keeps the default direction. */
  __quilNoEntryYaw?: unknown;
  /** Nothing is built ahead around a march that is followed. */
  __quilNoChunkPrewarm?: unknown;
  /** Models of marches are made when they are first seen. */
  __quilNoMarchWarm?: unknown;
  /** The running marches can be looked into below; read when the city is made. */
  __quilDebug?: unknown;
  /** No rehearsal of what will be drawn later. */
  __quilNoWarmGroups?: unknown;
  /** Plants are drawn chunk by chunk; read when the city is made. */
  __quilNoVegPool?: unknown;
  /** Other pets are built in the frame that first draws them. */
  __quilNoSpawnSplit?: unknown;
  /** Name tags may lie on top of each other. */
  __quilNoDeclutter?: unknown;
}

interface Shown {
  __quilScene?: Scene;
  __quilCamera?: Camera;
  __quilR?: WebGLRenderer;

  /** The city's camera: what it wants, where it stands, what it looks at. */
  __quilCam?: () => unknown;
  /** A point of the page where a tap meets the shipyard's `kind`, or the city wall. */
  __quilHarborPt?: (kind: string) => unknown;
  __quilWallPt?: () => unknown;
  /** The ships of the battle on show. */
  __naval?: (() => unknown) | undefined;
  /** The marches: their columns as they are known now, the ground they see, and who leads where. */
  __quilMarch?: {
    columns(): unknown;
    tile(x: number, y: number): string;
    leaderPos(key: string): unknown;
    leads(key: string): boolean;
  };
  /** What the dressing shows now, by its parts. */
  __quilDress?: Readonly<Record<'craft' | 'guards' | 'yards' | 'fill', () => unknown>>;
}

export const page = globalThis as Switches & Shown;
