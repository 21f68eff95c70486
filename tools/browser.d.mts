/**
 * Types for launching a local Chromium; undefined means none was found.
 */
export function findBrowser(): string | undefined;
export const browserArgs: string[];
