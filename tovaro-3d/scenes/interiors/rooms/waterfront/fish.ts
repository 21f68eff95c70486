/** The colours of the catch in all rooms by the water. */
export const FISH = [0x8aa0b0, 0xc87a5a, 0x6a8a9a, 0xd8b060, 0x9a6a8a, 0xb0b8c0] as const;
