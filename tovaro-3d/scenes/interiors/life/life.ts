/** What the own pet does in a room: it stands at the door and looks in, works, rests, or walks about its home. */

import type { Object3D } from 'three';
import type { Outside } from '../../../core/outside.ts';
import { createReactor } from '../../../layers/pets/reactor.ts';
import type { RoomSize } from '../kit/kit.ts';
import type { BuiltRoom } from '../kit/room-kit.ts';
import type { Actor } from '../stage/actor.ts';
import type { Stage, StageFrame } from '../stage/stage.ts';

export interface LifeOptions {
  stage: Stage;
  actor: Actor;
  built: BuiltRoom;
  size: RoomSize;
  onSound(name: string, volume?: number): void;
}

export interface RoomLife {
  /** The pet that is shown now: the camera turns around it. */
  focus(): Object3D;
  setActivity(activity: string): void;
  setResting(resting: boolean): void;
  react(kind: string, ms?: number): void;
  say(text: string, ms?: number): void;
  /** A tap on the pet's mark of an idea; true when it was met, and clears it. */
  tapIdea(ray: import('three').Raycaster): boolean;
  update(frame: StageFrame): void;
  /** For diagnostics. */
  work(): Outside;
  dispose(): void;
}

export function createLife({ stage, actor, built, onSound }: LifeOptions): RoomLife {
  const { group, inner, parts, kit } = actor;
  const reactor = createReactor({ low: stage.low, onSound });
  let activity = '';
  return {
    focus: () => group,
    setActivity(next) {
      activity = next;
    },
    setResting() {},
    react: reactor.react,
    say: reactor.say,
    tapIdea(ray) {
      if (!reactor.hit(ray)) return false;
      reactor.clearIdea();
      return true;
    },
    update({ dt, t }) {
      kit.animate(parts, t, dt, 0);
      group.position.y = stage.low ? 0 : 0.02 * Math.abs(Math.sin(t / 0.9));
      reactor.follow(stage.scene, group.position, 1, 0.42);
      inner.rotation.z = 0;
      reactor.apply(inner, parts);
    },
    work: () => ({
      activity,
      prop: '',
      props: built.props.map(({ id, functions }) => `${id}:${functions.join('/')}`),
    }),
    dispose() {
      reactor.dispose();
      kit.dispose();
    },
  };
}
