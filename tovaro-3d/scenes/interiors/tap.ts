/** What a tap means in a room: the pet's idea, a piece of furniture, or a prop with its functions. */

import type { Raycaster } from 'three';
import type { RoomContext } from './context.ts';
import type { Prop } from './kit/kit.ts';

function use({ stage, opts, spec, built }: RoomContext, prop: Prop): void {
  const plate = built.plateOf(prop);
  if (plate) built.plates.reveal(plate);
  opts.onSound?.('open', 0.5);
  stage.poke();
  opts.onTap?.({ prop: prop.id, functions: prop.functions, building: spec.id ?? spec.kind });
}

export function tap(ctx: RoomContext, ray: Raycaster): void {
  const { stage, opts, home, built, reactor } = ctx;
  if (reactor.hit(ray)) {
    reactor.clearIdea();
    opts.onPetTap?.();
    return;
  }
  if (home?.hands.furnishing) {
    home.hands.tap(ray);
    return;
  }
  // A plate is drawn over everything: whoever taps on one means its prop.
  const named = built.plates.list
    .map(({ label }) => label.sprite)
    .filter((sprite) => sprite.visible && 'prop' in sprite.userData);
  const plate = ray.intersectObjects(named, false)[0];
  if (plate) {
    use(ctx, plate.object.userData.prop as Prop);
    return;
  }
  const hit = ray.intersectObjects([...built.hits], false)[0];
  // Into the gap of a fixture one sees what stands behind it, but does not mean what one only just misses there.
  const most = hit ? Math.min(Number.MAX_VALUE, built.reach(ray.ray) + 0.3) : Number.POSITIVE_INFINITY;
  if (home?.hands.pick(ray, most)) {
    opts.onSound?.('open', 0.5);
    stage.poke();
    return;
  }
  if (hit) use(ctx, hit.object.userData.prop as Prop);
}
