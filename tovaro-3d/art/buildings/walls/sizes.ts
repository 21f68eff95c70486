/** How large the parts of the city wall are, in tiles. Guards and patrols stand on them. */

/** The wall's body stands this far on either side of the tile's centre line. */
export const HALF_THICK = 0.65;
export const PLINTH_TOP = 0.5;
export const BODY_TOP = 2.42;
/** The walk on the wall. */
export const WALK = 2.6;
/** The platforms of corner towers, of the towers along a wall, and of a gatehouse's piers. */
export const CORNER_TOP = 3.9;
export const TOWER_TOP = 3.35;
export const PIER_TOP = 3.55;
/** A gatehouse reaches this far from the wall's centre line. */
export const GATE_HALF_DEPTH = 0.975;
/** Each pier of a gatehouse covers this many tiles beyond the opening. */
export const PIER_TILES = 2;
/** Towers stand this far apart along a straight wall. */
export const TOWER_EVERY = 16;
