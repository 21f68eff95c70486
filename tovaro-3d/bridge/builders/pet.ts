/** The own pet as the scenes other than the city are told of it when they are built. */

import type { PetLook } from '../../art/pets/types.ts';
import type { BridgeState } from '../state.ts';

interface PetOptions {
  petLook?: PetLook;
  petColorName: string | null;
  noPet: boolean;
}

export function petOptions(s: BridgeState): PetOptions {
  const { pet } = s.pets.me ?? {};
  const { look, color } = pet ?? {};
  return {
    petColorName: color ?? null,
    // A stranger in its place would be an invention.
    noPet: !pet,
    ...(look && { petLook: look }),
  };
}
