/**
 * Every command the bridge carries out, under the type of its message. What a command takes is what `Quil` has to
 * hand it: this table is the border between the two.
 */

import type { BridgeState } from '../state.ts';
import { battleCommands } from './battle.ts';
import { cameraCommands } from './camera.ts';
import { cityCommands } from './city.ts';
import { debugCommands } from './debug.ts';
import { layerCommands } from './layers.ts';
import { petCommands } from './pet.ts';
import { playerCommands } from './players.ts';
import { qualityCommands } from './quality.ts';
import { roomCommands } from './rooms.ts';
import { seaCommands } from './sea.ts';
import { setupCommands } from './setup.ts';

export const commands = {
  ...setupCommands,
  ...qualityCommands,
  ...cityCommands,
  ...playerCommands,
  ...layerCommands,
  ...seaCommands,
  ...roomCommands,
  ...battleCommands,
  ...cameraCommands,
  ...petCommands,
  ...debugCommands,
};

export type CommandName = keyof typeof commands;

/** What a command takes besides the bridge's state: one value, or nothing. */
export type DataOf<N extends CommandName> = (typeof commands)[N] extends (s: BridgeState, ...data: infer D) => void
  ? D
  : never;

export type BridgeMessage = { [N in CommandName]: { type: N; data?: DataOf<N>[0] } }[CommandName];
