/** What the own pet does in a room: it stands at the door and looks in, works, rests, or walks about its home. */

import { Group, type Object3D, type Raycaster, Vector3 } from 'three';
import type { PetParts } from '../../../art/pets/types.ts';
import type { Outside } from '../../../core/outside.ts';
import { freePicture } from '../../../layers/pets/reactions/keep-inside.ts';
import { createReactor, speechScale } from '../../../layers/pets/reactor.ts';
import { type Actor, scaleToHeight } from '../../stage/actor.ts';
import type { Stage, StageFrame } from '../../stage/stage.ts';
import type { RoomSceneOptions } from '../api.ts';
import type { Footprint } from '../furnish/context.ts';
import { layoutFor } from '../furnish/layout.ts';
import type { Home } from '../home/home.ts';
import type { Prop, RoomSize } from '../kit/kit.ts';
import type { BuiltRoom } from '../kit/room-kit.ts';
import { createSleeper } from './sleeper.ts';
import { createPetWalk } from './walk.ts';
import { isWork, workSpot } from './work-spot.ts';

export interface LifeOptions {
  stage: Stage;
  actor: Actor;
  built: BuiltRoom;
  size: RoomSize;
  home: Home | null;
  look: Pick<RoomSceneOptions, 'petLook' | 'petColorName'>;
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
  tapIdea(ray: Raycaster): boolean;
  update(frame: StageFrame): void;
  /** For diagnostics. */
  work(): Outside;
  dispose(): void;
}

const WORKER_HEIGHT = 0.85;
const BEAT_MS = 250;
const SPEECH = 0.42;
/** How high letters of speech are on the screen, at least. */
const LETTER_PX = 12;
/** How far a sleeper's eyes are open. */
const ASLEEP = 0.12;
const DOOR = 1.3;

/** The front wall beside the door: the pet goes out into the yard through the middle. */
function frontWall({ W, D }: RoomSize) {
  const w = W / 2 - DOOR / 2;
  return [-1, 1].map((side) => ({ id: 'front_wall', x: (side * (W / 2 + DOOR / 2)) / 2, z: D / 2, w, d: 0.2, rot: 0 }));
}

/** The house's own furniture, with what it only has because the player owns it. */
function standing(level: number, props: readonly Prop[]): Footprint[] {
  const known = layoutFor(level).fixed;
  const others = props
    .filter(({ id }) => !known.some((one) => one.id === id))
    .map(({ id, place: { bounds }, object: { position } }) => {
      const [{ x, z }, size] = [bounds.getCenter(new Vector3()).add(position), bounds.getSize(new Vector3())];
      return { id, x, z, w: size.x, d: size.z, rot: 0 };
    });
  return [...known.filter(({ rug }) => !rug), ...others];
}

export function createLife({ stage, actor, built, size, home, look, onSound }: LifeOptions): RoomLife {
  const { group, inner, parts, kit } = actor;
  const reactor = createReactor({ low: stage.low, onSound });
  const sleeper = createSleeper(stage.scene, group, built.props);
  const walk = home
    ? createPetWalk({
        W: size.W,
        z0: -size.D / 2,
        z1: size.D / 2 + home.yard,
        pet: group,
        low: stage.low,
        fixed: [...standing(home.level, built.props), ...frontWall(size)],
        moving: home.obstacles,
      })
    : null;

  /** A second pet that works; made when there is first something to do. */
  let worker: { group: Group; parts: PetParts } | null = null;
  let activity = '';
  let prop = '';
  let beatAt = 0;
  kit.hooks.beat = (_, kind) => {
    const now = performance.now();
    if (kind === 'step' || now - beatAt < BEAT_MS) return;
    beatAt = now;
    onSound(kind, 0.7);
  };

  function hire(): { group: Group; parts: PetParts } {
    const made = kit.buildLook(look.petLook, look.petColorName ?? undefined);
    scaleToHeight(made.root, WORKER_HEIGHT);
    const stand = new Group().add(made.root);
    stage.scene.add(stand);
    return { group: stand, parts: made };
  }

  const working = () => activity !== '' && worker !== null;

  /** What the pet says can be read from wherever the camera stands. */
  function speak(at: Vector3, headY: number): void {
    const { camera, el } = stage;
    const pixel =
      (2 * Math.tan((camera.fov * Math.PI) / 360) * camera.position.distanceTo(at)) / (el.clientHeight || 1);
    reactor.follow(stage.scene, at, headY, Math.max(SPEECH, speechScale(LETTER_PX * pixel)));
  }

  return {
    focus: () => (working() ? worker!.group : group),
    setActivity(wanted) {
      const next = isWork(wanted) ? wanted : '';
      if (next === activity) return;
      activity = next;
      if (next) {
        worker ??= hire();
        const spot = workSpot(next, built.props, size);
        prop = spot.prop;
        worker.group.position.set(spot.x, 0, spot.z);
        worker.group.rotation.y = spot.yaw;
        kit.dress(worker.parts, next);
      }
      if (worker) worker.group.visible = next !== '';
      group.visible = next === '';
    },
    setResting: sleeper.setResting,
    react: reactor.react,
    say: reactor.say,
    tapIdea(ray) {
      if (!reactor.hit(ray)) return false;
      reactor.clearIdea();
      return true;
    },
    update({ dt, t }) {
      const busy = working();
      walk?.setPaused(busy || sleeper.resting || home?.hands.furnishing === true);
      if (walk?.update(dt)) stage.poke();
      if (busy) {
        kit.animate(worker!.parts, t, dt, 0);
        speak(worker!.group.position, 0.95);
        reactor.apply(worker!.parts.root, worker!.parts);
        reactor.keepInside(stage.camera, freePicture(stage.el, stage.insets));
        return;
      }
      kit.animate(parts, t, dt, walk?.walking ? 1 : 0);
      group.position.y = stage.low || walk?.walking ? 0 : 0.02 * Math.abs(Math.sin(t / 0.9));
      sleeper.update(stage.low ? 1.3 : t);
      if (sleeper.resting) for (const eye of parts.eyes) eye.scale.y = ASLEEP * eye.userData.sy;
      speak(group.position, 1);
      inner.rotation.z = 0;
      reactor.apply(inner, parts);
      reactor.keepInside(stage.camera, freePicture(stage.el, stage.insets));
    },
    work: () => ({
      activity,
      prop,
      props: built.props.map(({ id, functions }) => `${id}:${functions.join('/')}`),
    }),
    dispose() {
      sleeper.dispose();
      reactor.dispose();
      kit.dispose();
    },
  };
}
