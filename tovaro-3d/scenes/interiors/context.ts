/** A room's shared record: every concern of the scene is a function over it. */

import type { Reactor } from '../../layers/pets/api.ts';
import type { OrbitView } from '../../services/input/orbit.ts';
import type { Actor } from '../stage/actor.ts';
import type { Stage } from '../stage/stage.ts';
import type { RoomSceneOptions, RoomSpec } from './api.ts';
import type { Home } from './home/home.ts';
import type { RoomSize } from './kit/kit.ts';
import type { BuiltRoom } from './kit/room-kit.ts';
import type { Sleeper } from './life/sleeper.ts';
import type { PetWalk } from './life/walk.ts';
import type { Worker } from './life/work.ts';

export interface RoomContext {
  stage: Stage;
  opts: RoomSceneOptions;
  spec: RoomSpec;
  built: BuiltRoom;
  size: RoomSize;
  /** Null in rooms that are not the player's own. */
  home: Home | null;
  orbit: OrbitView;
  /** The own pet, and its answers to its player. */
  actor: Actor;
  reactor: Reactor;
  sleeper: Sleeper;
  /** Null where the pet only looks in. */
  walk: PetWalk | null;
  /** A second pet that works; made when there is first something to do. */
  worker: Worker | null;
  /** What it works at; empty while it does not. */
  activity: string;
  /** The prop where it works, or did last. */
  prop: string;
}
