/** The pier's bollards, posts and plates, the crane, and the buildings behind it. Built once. */

import type { SeaContext } from '../context.ts';

export function createPort(_ctx: SeaContext): void {}
