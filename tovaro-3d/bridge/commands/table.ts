/** Every command the bridge carries out, by the type of its message. */

import type { BridgeState } from '../state.ts';
import type { BridgeMessage } from '../wire.ts';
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

export type Command = (s: BridgeState, message: BridgeMessage) => void;

export const commands: Readonly<Record<string, Command>> = {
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
