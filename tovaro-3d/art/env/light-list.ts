/** What shines after dark around one chunk, as it is being collected. */

import type { LampPost, PostKind } from '../props/lamp-posts.ts';
import type { TileSource } from './ground-tiles.ts';
import type { LightSource } from './light-map.ts';

/** A glow in the air around a lamp: its centre, size in tiles and 24-bit colour. */
export interface HaloPoint {
  x: number;
  y: number;
  z: number;
  s: number;
  c: number;
}

export interface ChunkLights {
  /** All whose light falls on the chunk's ground, those of its neighbours included. */
  lights: LightSource[];
  /** New posts and glows that stand inside the chunk. */
  posts: LampPost[];
  halos: HaloPoint[];
}

export const WARM = [255, 176, 92] as const;
export const LANTERN = [255, 120, 70] as const;
export const WINDOW = [255, 196, 120] as const;
export const BLUE = [120, 190, 255] as const;
export const FIRE = [255, 140, 60] as const;

/** Farther than the widest pool of light reaches from its lamp's tile or building. */
export const REACH = 6;

/** Collects what shines on one chunk; posts and glows beyond its edge belong to the neighbours. */
export class LightList implements ChunkLights {
  readonly lights: LightSource[] = [];
  readonly posts: LampPost[] = [];
  readonly halos: HaloPoint[] = [];

  constructor(readonly site: TileSource) {}

  light(x: number, z: number, r: number, c: LightSource['c'], a: number): void {
    const { x0, y0, x1, y1 } = this.site;
    if (x + r > x0 && x - r < x1 && z + r > y0 && z - r < y1) this.lights.push({ x, z, r, c, a });
  }

  post(x: number, z: number, kind: PostKind, yaw = 0): void {
    if (this.holds(x, z)) this.posts.push({ x, z, kind, yaw });
  }

  halo(x: number, y: number, z: number, s: number, c: number): void {
    if (this.holds(x, z)) this.halos.push({ x, y, z, s, c });
  }

  /** Does a thing on tiles lie near enough to shine on the chunk? */
  near(thing: { x: number; y: number; w: number; h: number }): boolean {
    const { x0, y0, x1, y1 } = this.site;
    return (
      thing.x + thing.w >= x0 - REACH && thing.x < x1 + REACH && thing.y + thing.h >= y0 - REACH && thing.y < y1 + REACH
    );
  }

  private holds(x: number, z: number): boolean {
    const { x0, y0, x1, y1 } = this.site;
    return x >= x0 && x < x1 && z >= y0 && z < y1;
  }
}
