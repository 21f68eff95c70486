/** What the town's own folk wear: the colours of coat, belt and hat. Their shapes stand in `figure.ts`. */

const GOLD = 0xd9a83a;

/** The order is that of the bits in the shape's masks. Whoever wears no coat has none of the colours. */
export const DYES = {
  spear: [0x9e2a22, GOLD, 0xb8322a],
  archer: [0x3c5a2e, 0x8a6a3a, 0x2e4422],
  drill: [0x8a3a22, GOLD, 0x8a3a22],
  smith: [0x5a4636, 0x3a2a1e, 0x7a2a1e],
  porter: [0x4a6a8a, 0xc9b48a, 0xc9a46a],
  shipwright: [0x6a5a3e, 0x3a2a1e, 0xd8ccb0],
  farmer: [0x3a5a7a, 0xb08a52, 0xc9a46a],
  vendor: [0xd9704a, 0xf2d27a, 0xc9a46a],
  monk: [0xe0822a, 0xc8641e, 0xe0822a],
  clerk: [0x2e4a6e, GOLD, 0x2e4a6e],
  plain: [0xffffff, 0xffffff, 0xffffff],
  cook: [0xf2efe6, 0xc8302a, 0xf8f6f0],
  weaver: [0x8a3a6a, GOLD, GOLD],
} as const satisfies Record<string, readonly [coat: number, belt: number, hat: number]>;

export type Outfit = keyof typeof DYES;

export const OUTFITS = Object.keys(DYES) as Outfit[];
