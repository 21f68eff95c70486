/** What the page and its host tell each other. Hosts get these types in one file with those of the town. */

/** The pet of which pictures are made. */
export interface PetSheet {
  /** A word such as "gold", or "#e07040". */
  color?: string;
  /** Rarity words; empty for none. */
  weapon?: string;
  shield?: string;
  crown?: string;
  /** What it wears; an empty list for nothing. */
  items: string[];
}

/** What a pose leaves out is as the pet stands at rest. */
export interface FramePose {
  /** Comes back with the picture. */
  name: string;
  /** Seconds of the pet's own motion. */
  t?: number;
  /** Together the height above the ground. */
  hop?: number;
  lift?: number;
  /** In radians: about its own axis, and to the side. */
  yaw?: number;
  tilt?: number;
  /** Size across and in depth, and in height. */
  sx?: number;
  sy?: number;
  /** 1 is open, 0.1 shut. */
  eyes?: number;
}

/** `SPB`, which the host lends the page to answer through. */
export interface FrameReceiver {
  /** `png` is base64 without the prefix of a data address. */
  frame(name: string, png: string): void;
  done(status: 'ok' | 'fail'): void;
  log(text: string): void;
}

/** `SPBake`, the page's own global. */
export type BakePet = (pet: PetSheet, poses: readonly FramePose[], scale: number) => Promise<void>;
