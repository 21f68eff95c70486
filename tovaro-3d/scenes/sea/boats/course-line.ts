/** Where the own pet is going: dashes over the water or the ground, and a flag at their end. */

import { DoubleSide, MeshBasicMaterial, Object3D, type Vector3 } from 'three';
import { glow } from '../../../art/kit/glow.ts';
import { Place, U } from '../../../art/kit/place.ts';
import { InstancePool } from '../../../core/instances.ts';
import { clamp, type Point } from '../../../core/motion.ts';
import { plane } from '../../../core/shapes.ts';
import { alongPoly0, polyLen } from '../chart/course.ts';
import type { SeaContext } from '../context.ts';
import { surfH } from '../land/ground.ts';
import { OWN_BOAT } from './boat.ts';
import { atSea, doneBy } from './voyage.ts';

const DASH = 1;
const GAP = 0.7;
const MOST = 220;
const OVER_WAVES = 0.24;
/** The line leads from a boat that keeps aside for others back to its course, over so many tiles at most. */
const BACK = 12;

/** The share of the course at which a boat is. One that lay farther out than others is ahead of its time. */
function besideBoat(course: readonly Point[], done: number, boat: Vector3): number {
  const ahead = Math.min(BACK / polyLen(course), 1 - done);
  const from = alongPoly0(course, done);
  const to = alongPoly0(course, done + ahead);
  const [u, v] = [to.x - from.x, to.y - from.y];
  const along = (boat.x - 0.5 - from.x) * u + (boat.z - 0.5 - from.y) * v;
  return clamp(done + (ahead * along) / Math.max(1, u * u + v * v), done, 1);
}

export function createCourseLine(ctx: SeaContext): () => void {
  const { stage, data, grid, view } = ctx;
  const paint = { transparent: true, opacity: 0.9, depthWrite: false, side: DoubleSide, fog: false };
  const dashes = new InstancePool(plane(true), new MeshBasicMaterial({ color: 0xfff1a8, ...paint }), { limit: MOST });
  dashes.mesh.renderOrder = 6;
  const goal = new Place();
  goal.cyl([0, 1.2, 0], [0.11, 2.4, 0.11], 0x6a4a2a);
  goal.sph([0, 2.42, 0], [0.18, 0.18, 0.18], 0xf2c230);
  const cloth = goal.moving([0, 0, 0], (part) => {
    part.cone([0.55, 2, 0], [0.7, 1.1, 0.04], glow(0xf2c230, 0.5), [0, 0, -Math.PI / 2]);
  });
  goal.add(U.torus, [0, 0.05, 0], [1.7, 1.7, 1], glow(0xf2c230, 0.5), [Math.PI / 2, 0, 0]);
  const flag = goal.pieces.build();
  stage.scene.add(dashes.mesh, flag);
  const spot = new Object3D();

  return () => {
    const { pos, task } = data.me?.pet ?? {};
    const course = task?.kind === 'move' && atSea(pos) ? (task.path ?? []) : [];
    const done = course.length > 1 ? doneBy(task!, ctx.now) : 1;
    flag.visible = done < 1;
    dashes.begin();
    if (done < 1) {
      const walks = task!.activity === 'walk';
      const length = polyLen(course);
      const heightAt = (x: number, z: number) => (walks ? surfH(grid, x, z) : 0);
      const boat = walks ? undefined : ctx.boats.get(OWN_BOAT)?.at;
      const begun = boat ? besideBoat(course, done, boat) : done;
      const from = alongPoly0(course, begun);
      const back = Math.min(BACK, (1 - begun) * length);
      const [dx, dz] = boat ? [boat.x - from.x - 0.5, boat.z - from.y - 0.5] : [0, 0];
      for (let i = Math.ceil((begun * length) / (DASH + GAP)); i * (DASH + GAP) < length; i++) {
        const along = i * (DASH + GAP) + DASH / 2;
        const place = alongPoly0(course, along / length);
        const aside = Math.max(0, 1 - (along - begun * length) / back);
        const [x, y] = [place.x + aside * dx, place.y + aside * dz];
        const lean = aside > 0 ? 1 / back : 0;
        spot.position.set(x + 0.5, heightAt(x + 0.5, y + 0.5) + (walks ? 0.12 : OVER_WAVES), y + 0.5);
        spot.rotation.y = Math.atan2(Math.sin(place.yaw) - lean * dx, Math.cos(place.yaw) - lean * dz);
        spot.scale.set(0.12 * Math.max(1, view.dist / 30), 1, DASH);
        spot.updateMatrix();
        if (!dashes.push(spot.matrix)) break;
      }
      const { x, y } = course.at(-1)!;
      flag.position.set(x + 0.5, heightAt(x + 0.5, y + 0.5) + 0.02, y + 0.5);
      flag.scale.setScalar(Math.max(1, view.dist / 24));
      cloth.rotation.y = 0.25 * Math.sin(performance.now() / 300);
    }
    dashes.end();
  };
}
