/** A home as its scene builds it, for tests. */

import { Raycaster, Scene, Vector3 } from 'three';
import { finish as finishJob } from '../../../core/frame.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import type { RoomSpec } from '../api.ts';
import { createRoomKit } from '../kit/room-kit.ts';
import { buildHome } from './home.ts';

/** With what it told the host. */
export function openHome(spec: Omit<RoomSpec, 'kind'>) {
  const said: SceneMessage[] = [];
  const errors: string[] = [];
  const scene = new Scene();
  const built = createRoomKit(scene, { kind: 'house', ...spec }, true);
  const job = buildHome(built.kit, {
    scene,
    night: 0,
    insets: { top: 0, bottom: 0, left: 0, right: 0 },
    post: (message) => void said.push(message),
    err: (code) => void errors.push(code),
    poke() {},
    thumb: () => 0.3,
    worship: () => void said.push({ type: 'worship' }),
  });
  const home = finishJob(job);
  scene.updateMatrixWorld(true);
  /** What a command is answered with. */
  const tell = (command: Record<string, unknown>) => {
    said.length = 0;
    home.furnish(command);
    scene.updateMatrixWorld(true);
    return [...said];
  };
  /** Brings what never moves into the scene. */
  const finish = () => {
    finishJob(built.finish(home));
    scene.updateMatrixWorld(true);
  };
  return { built, home, scene, errors, said, tell, finish, props: () => built.props.map(({ id }) => id) };
}

/** Looks straight down on a point of the floor. */
export const above = (x: number, z: number) => new Raycaster(new Vector3(x, 8, z), new Vector3(0, -1, 0));
