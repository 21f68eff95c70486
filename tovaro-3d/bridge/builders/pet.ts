/** The own pet as the scenes other than the city are told of it when they are built. */

import type { PetLook } from '../../art/pets/types.ts';
import type { BridgeState } from '../state.ts';

interface PetOptions {
  petLook?: PetLook;
  petColorName: string | null;
}

export function petOptions(s: BridgeState): PetOptions {
  const { look, color } = s.pets.me?.pet ?? {};
  return {
    petColorName: color ?? null,
    ...(look && { petLook: look }),
  };
}
