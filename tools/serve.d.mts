/**
 * Types for the local page server; port 0 picks a random port.
 */
export const libraries: string[];
export function serve(port?: number, options?: object): Promise<{ url: string; close(): Promise<void> }>;
