import type { Pieces } from '../../core/pieces.ts';

/**
 * Where a model goes: its frame stands on the ground with its origin at the footprint's centre, the front
 * towards +z, one unit a tile. A city chunk satisfies this with a frame of its pieces.
 */
export interface ModelSite {
  pieces: Pieces;
  /** Functions of the server time in seconds, called in every frame. */
  anim: ((seconds: number) => void)[];
}
