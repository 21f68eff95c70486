/**
 * The records of the host's server, with the fields that the view reads. Methods take any record: name these types
 * where the compiler is to check yours.
 */

export type * from './records/basics.ts';
export type * from './records/battle.ts';
export type * from './records/country.ts';
export type * from './records/furniture.ts';
export type * from './records/indoors.ts';
export type * from './records/pets.ts';
export type * from './records/sea.ts';
export type * from './records/town.ts';
