/** The own pet as the scenes other than the city are told of it when they are built. */

import { lookup, type Outside } from '../../core/outside.ts';
import { PET_COLORS } from '../../scenes/city/settings.ts';
import type { BridgeState } from '../state.ts';

interface PetOptions {
  petLook?: Outside;
  petColorName: string | null;
  petColor?: number;
}

export function petOptions(s: BridgeState): PetOptions {
  const { look, color } = s.pets.me?.pet ?? {};
  const petColor = lookup(PET_COLORS, color, undefined);
  return {
    petColorName: color ?? null,
    ...(look && { petLook: look }),
    ...(petColor !== undefined && { petColor }),
  };
}
