/**
 * The inside of a building: a stage with an open front, its props and people, and the own pet looking in. The room is
 * built in portions, by its kind or as the player's home; what the host says meanwhile waits in its order. Whatever it
 * holds is freed with the scene, which may close half-built.
 */

import { setNightGlow } from '../../art/kit/night-glow.ts';
import { createReactor } from '../../layers/pets/reactor.ts';
import { nightAt } from '../../services/clock.ts';
import { createOrbitView } from '../../services/input/orbit.ts';
import { T } from '../../services/text/text.ts';
import { createActor } from '../stage/actor.ts';
import { createViewKeeper } from '../stage/kept-view.ts';
import { createStage, type Stage } from '../stage/stage.ts';
import type { Guest, RoomScene, RoomSceneOptions, RoomSpec } from './api.ts';
import { createCamera } from './camera.ts';
import type { RoomContext } from './context.ts';
import type { FurnishCommand } from './furnish/context.ts';
import { createGuests, type Guests } from './guests.ts';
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
/** A piece of furniture is as small on a phone: a finger that comes down this near means it. */
const THUMB_PX = 20;

/** What is to be freed with the scene, the last first: it may close at any time, half-built or not. */
type Owned = { dispose(): void }[];

/**
 * Each `yield` gives the browser a turn, and the scene may be closed there. So whatever needs
 * freeing goes into `owned` before the next one.
 */
function* createContext(
  stage: Stage,
  spec: RoomSpec,
  opts: RoomSceneOptions,
  owned: Owned,
): Generator<void, RoomContext> {
  const { scene, low, insets, poke } = stage;
  // Lanterns burn inside at every hour.
  setNightGlow(0.55);

  const built = createRoomKit(scene, spec, low, opts.skew);
  owned.unshift(built);
  const build = builderFor(spec);
  // A kind without a builder is a home. `yield*` passes the home's own pauses on to the stage.
  const home = build
    ? null
    : yield* buildHome(built.kit, {
        scene,
        insets,
        night: nightAt(Date.now() + (opts.skew ?? 0)),
        poke,
        post: (message) => opts.onFurnish?.(message),
        err: (code) => opts.onError?.(code),
        // A fixed width on the screen covers more of the room the further away it is, so the reach
        // is worked out for each distance.
        thumb: (distance) => THUMB_PX * stage.pixelAt(distance),
        worship: () => opts.onTap?.({ prop: 'shrine', functions: ['worship'], building: spec.id ?? spec.kind }),
      });
  if (home) owned.unshift(home);
  // A home carries its own measures and serves as the size; otherwise the builder returns them.
  // One of the two is always there.
  const size = home ?? build!(built.kit);
  yield;
  yield* built.finish(size);

  const actor = createActor(opts, low, PET_HEIGHT);
  owned.unshift(actor.kit);
  yield;
  const { group } = actor;
  // Just inside the open front: in a room 9 deep it stands at z = 3.6.
  group.position.z = size.D / 2 - 0.9;
  group.rotation.y = Math.PI;
  scene.add(group);
  const reactor = createReactor({ low, onSound: opts.onSound });
  const sleeper = createSleeper(scene, group, built.props);
  // Put in front of the pet's kit, so both are freed before the pet they work with.
  owned.unshift(sleeper, reactor);
  return {
    stage,
    opts,
    spec,
    built,
    size,
    home,
    orbit: createOrbitView(boxOf(size, home?.yard)),
    actor,
    reactor,
    sleeper,
    walk:
      home &&
      createPetWalk({
        W: home.W,
        z0: -home.D / 2,
        z1: home.D / 2 + home.yard,
        pet: group,
        low,
        // A function, so that the obstacles are gathered from the home as it is when asked, not as
        // it was when built.
        fixed: () => fixedObstacles(home, built.props),
        moving: home.obstacles,
      }),
    worker: null,
    activity: '',
    prop: '',
  };
}

export function createRoomScene(el: HTMLElement, spec: RoomSpec, options: RoomSceneOptions = {}): RoomScene | null {
  const stage = createStage(el, {
    ...options,
    label: T('房间里面'),
    notice: T('正在进门…'),
    background: 0x1a120c,
    fade: 0.7,
  });
  // Without a stage there is nothing to free yet, and the caller has to cope with null.
  if (!stage) return null;
  const { scene, camera } = stage;
  // Made out here so that `dispose` reaches it even while the generator is halfway through.
  const owned: Owned = [];
  /** Null until the room stands. */
  let room: { ctx: RoomContext; guests: Guests } | null = null;

  stage.build(function* () {
    const ctx = yield* createContext(stage, spec, options, owned);
    const { built, home, orbit, actor } = ctx;
    // Set only when the whole context exists, so the methods below see either no room or a
    // complete one.
    room = { ctx, guests: createGuests(scene, built.plates, built.seats, options.petKey) };
    soundWork(ctx);
    listen(ctx);
    stage.open([
      ['camera', createCamera(ctx)],
      [
        'home',
        (frame) => {
          // Read anew for each frame, as the element may have changed its size.
          const [width, height] = [el.clientWidth, el.clientHeight];
          home?.update(frame, { camera, width, height, orbit: orbit.st, pet: actor.group.position });
        },
      ],
      ['plates', ({ dt }) => built.plates.tick(camera, el.clientHeight, dt)],
      ['pet', (frame) => live(ctx, frame)],
      ['room', ({ t }) => built.animate(t)],
    ]);
  });

  // Turns an action into a method that may be called at any time: the call is kept with its
  // arguments until the room is built. The poke afterwards asks for a new picture, so actions need
  // not do it themselves.
  const later =
    <A extends unknown[]>(act: (inside: NonNullable<typeof room>, ...args: A) => void) =>
    (...args: A) =>
      stage.whenBuilt(() => {
        if (room) act(room, ...args);
        stage.poke();
      });
  const rest = later(({ ctx }, resting: boolean) => ctx.sleeper.setResting(resting));
  return {
    ...createViewKeeper(stage, () => room && { orbit: room.ctx.orbit, pet: room.ctx.actor.group }),
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    isBuilding: stage.isBuilding,
    draw: stage.draw,
    whenBuilt: stage.whenBuilt,
    whenSeen: stage.whenSeen,
    setViewport: stage.setViewport,
    setPaused: stage.setPaused,
    setGuests: later(({ guests }, list: Guest[]) => guests.set(list)),
    refurnish: later(({ ctx }, furniture: readonly unknown[]) => ctx.built.refurnish(furniture)),
    setResting(resting) {
      // Asking for the state it is already in does nothing and wakes nothing. Before the room
      // stands there is no state to compare with, so every call waits its turn and the last one
      // holds.
      if (resting !== room?.ctx.sleeper.resting) rest(resting);
    },
    furnish: later(({ ctx }, command: FurnishCommand) => ctx.home?.furnish(command)),
    // Null while building and in rooms that are not homes.
    furnished: () => room?.ctx.home?.furnished() ?? null,
    petReact: later(({ ctx }, kind: string, { ms }: { ms?: number }) => ctx.reactor.react(kind, ms)),
    petBubble: later(({ ctx }, text: string, ms?: number) => ctx.reactor.say(text, ms)),
    setActivity: later(({ ctx }, activity: string) => setActivity(ctx, activity)),
    work: () => (room ? tellWork(room.ctx) : {}),
    setPerf(hide) {
      stage.setHidden(hide.includes('all'));
      stage.setLazy(stage.low && hide.includes('lazy'));
      // 'pr=1.5' gives 1.5. A missing entry gives NaN and a bare 'pr=' gives 0; both fail the test
      // below and pass null instead of a ratio.
      const ratio = Number(hide.find((entry) => entry.startsWith('pr='))?.slice(3));
      stage.setPixelRatio(ratio > 0 ? ratio : null);
    },
    triangles: () => countTriangles(scene),
    dispose() {
      // The newest goes first, as later things were built upon earlier ones; the stage that
      // carries them all goes last.
      for (const one of owned) one.dispose();
      stage.dispose();
    },
  };
}
