/** A picture of the own pet, or of a look the player tries on. */

import { WebGLRenderer } from 'three';
import type { PetLook } from '../art/pets/types.ts';
import { isRecord, text } from '../core/outside.ts';
import { peekRenderer } from '../services/gl/renderer.ts';
import type { BridgeState } from './state.ts';

interface Portrait {
  /** A PNG address, empty when there is an error. */
  image: string;
  size: number;
  /** The look's revision, so that the host can tell which look it got. */
  rev: string;
  error?: string;
}

export function portrait(s: BridgeState, size: number, given: unknown): Portrait {
  const pet = s.pets.me?.pet;
  const look = isRecord<PetLook>(given) ? given : pet?.look;
  const answer = { size, rev: text(look?.rev) };
  try {
    return { image: draw(s, look, pet?.color, size), ...answer };
  } catch (error) {
    return { image: '', ...answer, error: error instanceof Error ? error.message : String(error) };
  }
}

function draw(s: BridgeState, look: PetLook | undefined, color: string | undefined, size: number): string {
  const shared = peekRenderer(s.root);
  if (shared) return s.scenes.renderPortrait(shared, look, color, size);
  const own = createRenderer();
  try {
    return s.scenes.renderPortrait(own, look, color, size);
  } finally {
    own.dispose();
    own.forceContextLoss();
  }
}

function createRenderer(): WebGLRenderer {
  try {
    return new WebGLRenderer({ alpha: true, antialias: true });
  } catch {
    throw new Error('NO_WEBGL');
  }
}
