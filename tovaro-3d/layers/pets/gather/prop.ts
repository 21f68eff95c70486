/** What a gathering pet stands at, and what its work needs of the layer around it. */

import { type Matrix4, type Object3D, Vector3 } from 'three';
import type { BeatKind, PetParts } from '../../../art/pets/types.ts';
import type { Spot } from '../../../core/motion.ts';
import type { BurstName } from './bursts.ts';
import type { Glow } from './glow.ts';
import type { PartPools } from './parts.ts';

export type PropKind = 'tree' | 'rock' | 'fish' | 'farm' | 'bush' | 'fruit';

export interface GatherFx {
  /** Seconds that the layer has run, and those of this frame. Server time may jump; this never does. */
  readonly clock: number;
  readonly dt: number;
  draw: PartPools['draw'];
  flash: Glow['flash'];
  burst(name: BurstName, at: Vector3): void;
  /** Whether a field is flooded there; fields may arrive after their pets. */
  isFlooded(at: Vector3): boolean;
  /** A piece of work is done: a word rises over the pet. */
  gain(prop: Prop): void;
}

/** The work at one prop. It draws all it consists of in each `step`. */
export interface Work {
  beat?(kind: BeatKind): void;
  step(): void;
}

/** Once placed it keeps its place and turn; the pet walks around it when one hides the other. */
export interface Prop {
  readonly kind: PropKind;
  pet: Object3D;
  parts: PetParts;
  /** On the ground. */
  readonly at: Vector3;
  /** The direction from the pet's first place to the prop, which is the prop's own +z. */
  readonly turn: number;
  /** From the prop's own space into the world's. */
  readonly frame: Matrix4;
  /** Where the pet stood when the prop was placed, and how far it has walked around since. */
  readonly home: Spot;
  offset: Spot | null;
  walk: { from: Spot; to: Spot; start: number; seconds: number } | null;
  /** Since when pet and prop have hidden each other. */
  hiddenSince: number | null;
  /** The direction in which the pet works, and how far it has turned there. */
  yaw: number;
  facing: number;
  /** How far the line is cast, how high the water lies there, and whether none was in reach. */
  reach: number;
  water: number;
  dry: boolean;
  soughtAt: number;
  /** When the pet was last there. */
  seen: number;
  work: Work;
}

const point = new Vector3();

/** The place `distance` beyond the prop as the pet faces it. Good until the next call. */
export function beyond({ at, yaw }: Prop, distance: number, height: number): Vector3 {
  return point.set(at.x + Math.sin(yaw) * distance, height, at.z + Math.cos(yaw) * distance);
}

/** −1 once the pet has walked around to the far side. */
export const side = ({ yaw, turn }: Prop): 1 | -1 => (Math.cos(yaw - turn) < 0 ? -1 : 1);

/** Which phase a work is in, and for how long. */
export class Phase<Name extends string> {
  private since: number;

  constructor(
    private readonly fx: GatherFx,
    public name: Name,
  ) {
    this.since = fx.clock;
  }

  get age(): number {
    return this.fx.clock - this.since;
  }

  to(name: Name): void {
    this.name = name;
    this.since = this.fx.clock;
  }
}
