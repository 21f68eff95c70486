/** What a building of the kind "workshop" can be. */
export const WORKSHOPS = ['smelter', 'carpentry', 'weaving', 'kiln', 'kitchen', 'shipyard'] as const;
export type Workshop = (typeof WORKSHOPS)[number];

export const isWorkshop = (word: string): boolean => WORKSHOPS.some((workshop) => workshop === word);
