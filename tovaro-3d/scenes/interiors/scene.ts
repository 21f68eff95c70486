/** The inside of a building: a stage with an open front, its props and people, and the own pet looking in. */

import { setNightGlow } from '../../art/kit/night-glow.ts';
import type { Outside } from '../../core/outside.ts';
import { createReactor } from '../../layers/pets/reactor.ts';
import { nightAt } from '../../services/clock.ts';
import { createOrbitView } from '../../services/input/orbit.ts';
import { T } from '../../services/text/text.ts';
import { createActor } from '../stage/actor.ts';
import { createViewKeeper } from '../stage/kept-view.ts';
import { createStage } from '../stage/stage.ts';
import type { RoomScene, RoomSceneOptions, RoomSpec } from './api.ts';
import { createCamera } from './camera.ts';
import type { RoomContext } from './context.ts';
import { createGuests } from './guests.ts';
import { buildHome } from './home/home.ts';
import { listen } from './input.ts';
import { createRoomKit } from './kit/room-kit.ts';
import { live } from './life/life.ts';
import { fixedObstacles } from './life/obstacles.ts';
import { createSleeper } from './life/sleeper.ts';
import { createPetWalk } from './life/walk.ts';
import { setActivity, soundWork, tellWork } from './life/work.ts';
import { builderFor } from './rooms/builders.ts';
import { boxOf } from './shots.ts';
import { countTriangles } from './triangles.ts';

const PET_HEIGHT = 0.78;

function createContext(el: HTMLElement, spec: RoomSpec, opts: RoomSceneOptions): RoomContext | null {
  const stage = createStage(el, {
    ...opts,
    label: T('房间里面'),
    notice: T('正在进门…'),
    background: 0x1a120c,
    fade: 0.7,
  });
  if (!stage) return null;
  const { scene, low, insets, poke } = stage;
  // Lanterns burn inside at every hour.
  setNightGlow(0.55);

  const built = createRoomKit(scene, spec, low, opts.skew);
  const build = builderFor(spec);
  const home = build
    ? null
    : buildHome(built.kit, {
        scene,
        insets,
        night: nightAt(Date.now() + (opts.skew ?? 0)),
        poke,
        post: (message) => opts.onFurnish?.(message),
        err: (code) => opts.onError?.(code),
        worship: () => opts.onTap?.({ prop: 'shrine', functions: ['worship'], building: spec.id ?? spec.kind }),
      });
  const size = home ?? build!(built.kit);
  built.finish(size);

  const actor = createActor(opts, low, PET_HEIGHT);
  const { group } = actor;
  group.position.z = size.D / 2 - 0.9;
  group.rotation.y = Math.PI;
  scene.add(group);
  return {
    stage,
    opts,
    spec,
    built,
    size,
    home,
    orbit: createOrbitView(boxOf(size, home?.yard)),
    actor,
    reactor: createReactor({ low, onSound: opts.onSound }),
    sleeper: createSleeper(scene, group, built.props),
    walk:
      home &&
      createPetWalk({
        W: home.W,
        z0: -home.D / 2,
        z1: home.D / 2 + home.yard,
        pet: group,
        low,
        fixed: () => fixedObstacles(home, built.props),
        moving: home.obstacles,
      }),
    worker: null,
    activity: '',
    prop: '',
  };
}

export function createRoomScene(el: HTMLElement, spec: RoomSpec, options: RoomSceneOptions = {}): RoomScene | null {
  const ctx = createContext(el, spec, options);
  if (!ctx) return null;
  const { stage, built, home, orbit, actor, reactor, sleeper } = ctx;
  const { scene, camera } = stage;
  const guests = createGuests(scene, built.plates, built.seats);
  soundWork(ctx);
  listen(ctx);
  stage.open([
    ['camera', createCamera(ctx)],
    [
      'home',
      (frame) => {
        const [width, height] = [el.clientWidth, el.clientHeight];
        home?.update(frame, { camera, width, height, orbit: orbit.st, pet: actor.group.position });
      },
    ],
    ['plates', ({ dt }) => built.plates.tick(camera, el.clientHeight, dt)],
    ['pet', (frame) => live(ctx, frame)],
    ['room', ({ t }) => built.animate(t)],
  ]);

  const poked =
    <A extends unknown[]>(act: (...args: A) => void) =>
    (...args: A) => {
      act(...args);
      stage.poke();
    };
  return {
    ...createViewKeeper(stage, orbit, actor.group),
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    setViewport: stage.setViewport,
    setPaused: stage.setPaused,
    setGuests: poked(guests.set),
    setResting(resting) {
      if (resting !== sleeper.resting) poked(sleeper.setResting)(resting);
    },
    furnish: poked((command: Outside) => home?.furnish(command)),
    furnished: () => home?.furnished() ?? null,
    petReact: poked((kind: string, { ms }: { ms?: number }) => reactor.react(kind, ms)),
    petBubble: poked(reactor.say),
    setActivity: poked((activity: string) => setActivity(ctx, activity)),
    work: () => tellWork(ctx),
    setPerf(hide) {
      stage.setHidden(hide.includes('all'));
      stage.setLazy(stage.low && hide.includes('lazy'));
      const ratio = Number(hide.find((entry) => entry.startsWith('pr='))?.slice(3));
      stage.setPixelRatio(ratio > 0 ? ratio : null);
    },
    triangles: () => countTriangles(scene),
    dispose() {
      sleeper.dispose();
      reactor.dispose();
      actor.kit.dispose();
      home?.dispose();
      built.dispose();
      stage.dispose();
    },
  };
}
