/** The inside of a building: a stage with an open front, its props and people, and the own pet looking in. */

import { setNightGlow } from '../../art/kit/night-glow.ts';
import type { Outside } from '../../core/outside.ts';
import { nightAt } from '../../services/clock.ts';
import { aim } from '../../services/input/aim.ts';
import { createDoubleTap } from '../../services/input/double-tap.ts';
import { createOrbitView } from '../../services/input/orbit.ts';
import { T } from '../../services/text/text.ts';
import { createActor, focusOn } from '../stage/actor.ts';
import { createShotCamera } from '../stage/fit.ts';
import { createStage } from '../stage/stage.ts';
import type { RoomScene, RoomSceneOptions, RoomSpec } from './api.ts';
import { createGuests } from './guests.ts';
import { buildHome, type Home } from './home/home.ts';
import type { Prop } from './kit/kit.ts';
import { createRoomKit } from './kit/room-kit.ts';
import { createLife } from './life/life.ts';
import { builderFor } from './rooms/builders.ts';
import { boxOf, homeShot, roomShot } from './shots.ts';
import { countTriangles } from './triangles.ts';

const ENTRY_MS = 2600;
const PET_HEIGHT = 0.78;

export function createRoomScene(el: HTMLElement, spec: RoomSpec, options: RoomSceneOptions = {}): RoomScene | null {
  const stage = createStage(el, {
    ...options,
    label: T('房间里面'),
    notice: T('正在进门…'),
    background: 0x1a120c,
    fade: 0.7,
  });
  if (!stage) return null;
  const { scene, camera, canvas } = stage;
  const sound = (name: string, volume?: number) => options.onSound?.(name, volume);
  // Lanterns burn inside at every hour.
  setNightGlow(0.55);

  const built = createRoomKit(scene, spec, stage.low, options.skew);
  const build = builderFor(spec);
  const home: Home | null = build
    ? null
    : buildHome(built.kit, {
        scene,
        insets: stage.insets,
        night: nightAt(Date.now() + (options.skew ?? 0)),
        poke: stage.poke,
        post: (message) => options.onFurnish?.(message),
        err: (code) => options.onError?.(code),
        worship: () => options.onTap?.({ prop: 'shrine', functions: ['worship'], building: spec.id ?? spec.kind }),
      });
  const size = home ?? build!(built.kit);
  built.finish(size);

  const actor = createActor(options, stage.low, PET_HEIGHT);
  actor.group.position.z = size.D / 2 - 0.9;
  actor.group.rotation.y = Math.PI;
  scene.add(actor.group);
  const life = createLife({ stage, actor, built, size, home, look: options, onSound: sound });
  const guests = createGuests(scene, built.plates, built.seats);

  const framing = home ? homeShot(size, home.yard, spec.kind === 'house') : roomShot(size, built.props);
  const shot = createShotCamera(camera, framing);
  const { look } = framing;
  const orbit = createOrbitView(boxOf(size, home?.yard));
  orbit.setFocus(() => focusOn(life.focus()));
  orbit.setFree(home !== null);

  /** Two taps at one place bring the home's default view back. */
  const doubled = createDoubleTap();

  function tap(event: PointerEvent): void {
    const furnishing = home?.hands.furnishing === true;
    if (home && !furnishing && doubled(event)) {
      stage!.resetView();
      return;
    }
    const ray = aim(canvas, camera, event);
    if (life.tapIdea(ray)) {
      options.onPetTap?.();
      return;
    }
    if (furnishing) {
      home!.hands.tap(ray);
      return;
    }
    // A plate is drawn over everything: whoever taps on one means its prop, unless a tap called it up just now.
    const named = built.plates.list
      .map(({ label }) => label.sprite)
      .filter((sprite) => sprite.visible && 'prop' in sprite.userData);
    const plate = ray.intersectObjects(named, false)[0];
    if (plate && !built.plates.isCalled(plate.object)) {
      use(plate.object.userData.prop as Prop);
      return;
    }
    const hit = ray.intersectObjects([...built.hits], false)[0];
    // Into the gap of a fixture one sees what stands behind it, but does not mean what one only just misses there.
    const most = hit ? Math.min(Number.MAX_VALUE, built.reach(ray.ray) + 0.3) : Number.POSITIVE_INFINITY;
    if (home?.hands.pick(ray, most)) {
      sound('open', 0.5);
      stage!.poke();
      return;
    }
    const met = hit ?? plate;
    if (met) use(met.object.userData.prop as Prop);
  }

  function use(prop: Prop): void {
    const plate = built.plateOf(prop);
    if (plate) built.plates.reveal(plate);
    sound('open', 0.5);
    stage!.poke();
    options.onTap?.({ prop: prop.id, functions: prop.functions, building: spec.id ?? spec.kind });
  }

  /** The finger that drags a piece of furniture. */
  let finger: number | null = null;
  stage.control(orbit, {
    tap,
    claim(event) {
      if (home?.hands.down(aim(canvas, camera, event))) finger = event.pointerId;
      return finger !== null;
    },
    unclaim() {
      finger = null;
      home?.hands.putBack();
    },
  });
  const { signal } = stage;
  canvas.addEventListener(
    'pointermove',
    (event) => {
      if (event.pointerId === finger) home?.hands.move(aim(canvas, camera, event));
    },
    { signal },
  );
  for (const end of ['pointerup', 'pointercancel'] as const)
    canvas.addEventListener(
      end,
      (event) => {
        if (event.pointerId !== finger) return;
        finger = null;
        home?.hands.up();
      },
      { signal },
    );

  const stagePoint = look.clone();
  stage.open([
    [
      'camera',
      ({ dt }) => {
        const fit = shot.update(el.clientWidth, el.clientHeight, stage.insets, dt);
        const entry = 1 - (1 - Math.min(1, stage.entered() / ENTRY_MS)) ** 3;
        stagePoint.set(look.x, fit.eye, look.z + fit.dist * (1 + 0.35 * (1 - entry)));
        orbit.apply(camera, stagePoint, look, dt);
      },
    ],
    [
      'home',
      (frame) => home?.update(frame, { camera, width: el.clientWidth, height: el.clientHeight, orbit: orbit.st }),
    ],
    ['plates', ({ dt }) => built.plates.tick(camera, el.clientHeight, dt)],
    ['pet', life.update],
    ['room', ({ t }) => built.animate(t)],
  ]);

  const poked =
    <A extends unknown[]>(act: (...args: A) => void) =>
    (...args: A) => {
      act(...args);
      stage.poke();
    };
  return {
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    setViewport: stage.setViewport,
    setPaused: stage.setPaused,
    setGuests: poked(guests.set),
    setResting: poked(life.setResting),
    furnish: poked((command: Outside) => home?.furnish(command)),
    petReact: poked((kind: string, { ms }: { ms?: number }) => life.react(kind, ms)),
    petBubble: poked(life.say),
    setActivity: poked(life.setActivity),
    work: life.work,
    setPerf(hide) {
      stage.setHidden(hide.includes('all'));
      stage.setLazy(stage.low && hide.includes('lazy'));
      const ratio = Number(hide.find((entry) => entry.startsWith('pr='))?.slice(3));
      stage.setPixelRatio(ratio > 0 ? ratio : null);
    },
    triangles: () => countTriangles(scene),
    dispose() {
      life.dispose();
      home?.dispose();
      built.dispose();
      stage.dispose();
    },
  };
}
