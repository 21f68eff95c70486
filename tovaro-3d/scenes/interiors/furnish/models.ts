/**
 * The placed pieces of a floor. Those that stand still are joined, however many there are; the one that is chosen,
 * carried or turning is an object of its own.
 */

import { Box3, Group, type Object3D, type Raycaster, Vector3 } from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import { turnTowards } from '../../../core/motion.ts';
import { Pieces } from '../../../core/pieces.ts';
import { set } from '../../../core/set.ts';
import type { Footprint, Meeting } from './context.ts';
import { objectOf, type Shape, type Shapes } from './shapes.ts';

export interface Model {
  id: string;
  itemId: string;
  shape: Shape;
  group: Group;
  /** The footprint at rest. */
  w: number;
  d: number;
  /** Where it turns to, in radians. */
  heading: number;
}

/**
 * A piece as the caller wants it. Without `w` or `d`, or with 0 there, the drawn footprint of the
 * shape is used instead.
 */
export interface Stand {
  id: string;
  itemId: string;
  x: number;
  z: number;
  /** Degrees. */
  rot: number;
  w?: number | undefined;
  d?: number | undefined;
}

const BOUNCE_S = 0.3;
const STEP = 0.1;
const HEAD = 0.6;
const radians = (degrees: number) => (degrees * Math.PI) / 180;
/**
 * Scratch objects that each ray test in `at` overwrites, so a result has to be used up before the
 * next box is tried.
 */
const meeting = new Vector3();
const reach = new Box3();

export interface Models {
  readonly group: Group;
  readonly all: ReadonlyMap<string, Model>;
  /** Replaces all pieces. */
  set(stands: readonly Stand[]): void;
  put(stand: Stand): void;
  drop(id: string): void;
  turn(id: string, degrees: number): void;
  /** These pieces may move; all others are joined. */
  free(ids: readonly (string | null | undefined)[]): void;
  bounce(id: string): void;
  /** The footprints of what a walking pet cannot step over or walk under. */
  obstacles(): Footprint[];
  at(ray: Raycaster): Meeting | null;
  /** Whether the ceiling is there: what hangs from it comes and goes with it. */
  roof(on: boolean): void;
  /** Moves what turns or bounces; true while something does. */
  update(t: number, dt: number): boolean;
  dispose(): void;
}

/**
 * `put`, `drop`, `turn`, `free`, `bounce` and `roof` write down the wish and mark the common
 * meshes as stale; the next `update` joins once for all of them. The shapes stay the caller's to
 * dispose of.
 */
export function createModels(shapes: Shapes): Models {
  const group = new Group();
  const all = new Map<string, Model>();
  const pieces = new Pieces();
  const hanging = new Pieces();
  let joined: Group[] = [];
  let roofed = true;
  let chosen = new Set<string>();
  let bouncing: { id: string; start: number | null } | null = null;
  let stale = false;

  // With a share of 1, `turnTowards` gives the end of the turn, so the difference is what is left
  // of it. Below 0.0001 radians a piece counts as still and can be joined.
  const turning = ({ group: { rotation }, heading }: Model) =>
    Math.abs(turnTowards(rotation.y, heading, 1) - rotation.y) > 1e-4;
  const isShown = ({ shape }: Model) => roofed || !shape.hangs;
  const isFree = (model: Model) => chosen.has(model.id) || bouncing?.id === model.id || turning(model);

  function drop(id: string): void {
    const model = all.get(id);
    if (!model) return;
    disposeTree(model.group);
    all.delete(id);
    stale = true;
  }

  // A known piece with the same item keeps its object and its present angle: only `heading`
  // changes, and `update` turns it there. A new piece, or one whose item has changed, starts at
  // its final angle. So 90 degrees on a known piece at 0 is a turn to 1.571 radians, but on a new
  // one it is there at once.
  function put({ id, itemId, x, z, rot, w, d }: Stand): void {
    const known = all.get(id);
    const shape = shapes.of(itemId);
    const heading = radians(rot);
    const size = { w: w || shape.w, d: d || shape.d };
    stale = true;
    if (known?.itemId === itemId) {
      // A piece that is still turning goes on.
      known.group.position.set(x, 0, z);
      set(known, { heading, ...size });
      return;
    }
    drop(id);
    const own = objectOf(shape);
    // Until the pieces are joined anew it is only there for taps.
    own.visible = false;
    own.position.set(x, 0, z);
    own.rotation.y = heading;
    own.userData.piece = id;
    group.add(own);
    all.set(id, { id, itemId, shape, group: own, heading, ...size });
  }

  /** Writes the still pieces anew into common meshes. */
  function join(): void {
    // Cleared first, and `update` calls this last, so whatever is changed afterwards asks for
    // another join.
    stale = false;
    for (const one of joined) disposeTree(one);
    pieces.clear();
    hanging.clear();
    for (const model of all.values()) {
      const free = isFree(model);
      // The own object of a still piece is hidden, or it would be drawn twice, once here and once
      // in the common mesh.
      model.group.visible = free && isShown(model);
      if (free) continue;
      // The position or angle may have changed since the matrix was last worked out, and the
      // common mesh takes its place from that matrix.
      model.group.updateMatrix();
      for (const { geometry, material } of model.shape.parts)
        (model.shape.hangs ? hanging : pieces).in(material).put(geometry, 0xffffff, model.group.matrix);
    }
    joined = [pieces.build(), hanging.build()];
    joined[1]!.visible = roofed;
    group.add(...joined);
  }

  return {
    group,
    all,
    // Pieces that remain in the list keep their objects. Where an id comes twice, the later stand
    // decides how it looks and the first one its place in the order.
    set(stands) {
      const kept = new Set(stands.map(({ id }) => id));
      for (const id of [...all.keys()]) if (!kept.has(id)) drop(id);
      for (const stand of stands) put(stand);
      // They answer in the order of the list.
      const known = new Map(all);
      // A Map keeps a known key at its old place, so the order of the list needs an emptied map.
      // Each kept id has just been put, so the lookup finds it.
      all.clear();
      for (const id of kept) all.set(id, known.get(id)!);
    },
    put,
    drop,
    turn(id, degrees) {
      const model = all.get(id);
      if (model) model.heading = radians(degrees);
      stale = true;
    },
    free(ids) {
      const next = new Set(ids.filter((id): id is string => id != null));
      // The same ids again cost nothing, which matters because the slot editor calls this on each
      // repaint.
      if (next.size === chosen.size && [...next].every((id) => chosen.has(id))) return;
      for (const id of chosen) {
        const model = all.get(id);
        // A chosen piece may have been lifted by its owner. It goes back to the floor before the
        // next join, which would otherwise fix it in the air.
        if (model && !next.has(id)) model.group.position.y = 0;
      }
      chosen = next;
      stale = true;
    },
    bounce(id) {
      // The start stays null until `update` brings the time, since there is no clock here.
      bouncing = { id, start: null };
      stale = true;
    },
    // With these limits a rug 0.05 high is left out, as is a lamp whose lowest point is at 2; a
    // table from 0 to 0.7 counts. The angle is the one a piece turns to, not the one it has just
    // now.
    obstacles: () =>
      [...all.values()]
        .filter(({ shape: { box } }) => box.max.y > STEP && box.min.y < HEAD)
        .map(({ id, group: { position }, w, d, heading }) => {
          const { x, z } = position;
          // `group` is the group of the whole floor here; the pattern above takes only `position`
          // out of the piece's own.
          return { id, x, z: z + group.position.z, w, d, rot: (heading * 180) / Math.PI };
        }),
    at(ray) {
      // Pieces may have been moved since the last drawn frame, and rays are tested against the
      // world matrices.
      group.updateWorldMatrix(true, true);
      const shown = [...all.values()].filter(isShown);
      const groups = shown.map((model) => model.group as Object3D);
      // Rays also meet invisible objects, so joined pieces are found by their hidden own ones. The
      // common meshes are left out, as they carry no id.
      const hit = ray.intersectObjects(groups, true)[0];
      if (hit) {
        let object: Object3D | null = hit.object;
        while (object && object.userData.piece === undefined) object = object.parent;
        return { id: object?.userData.piece as string, distance: hit.distance, missed: false };
      }
      // Nothing was hit directly: the nearest box, widened by 0.06, counts as a near miss. The box
      // is copied first because all pieces of an item share it.
      let best: Meeting | null = null;
      for (const model of shown) {
        reach.copy(model.shape.box).applyMatrix4(model.group.matrixWorld).expandByScalar(0.06);
        const point = ray.ray.intersectBox(reach, meeting);
        const distance = point?.distanceTo(ray.ray.origin) ?? Number.POSITIVE_INFINITY;
        if (distance < (best?.distance ?? Number.POSITIVE_INFINITY)) best = { id: model.id, distance, missed: true };
      }
      return best;
    },
    roof(on) {
      if (on === roofed) return;
      roofed = on;
      stale = true;
    },
    update(t, dt) {
      let moved = false;
      for (const model of all.values()) {
        if (!turning(model)) continue;
        const left = turnTowards(model.group.rotation.y, model.heading, 1) - model.group.rotation.y;
        // At a `dt` of 0.05 a step covers 0.6 of what is left: 1 radian becomes 0.4, then 0.16.
        // The cap at 1 keeps a long frame from overshooting, and the last 0.01 is done in one go,
        // so that the turn ends.
        model.group.rotation.y += Math.abs(left) < 0.01 ? left : left * Math.min(1, 12 * dt);
        moved = true;
        if (!turning(model)) stale = true;
      }
      if (bouncing) {
        bouncing.start ??= t;
        const share = (t - bouncing.start) / BOUNCE_S;
        // The size swells to 1.08 halfway, after 0.15 seconds, and is exactly 1 at the end, before
        // the piece is joined again with that scale.
        all.get(bouncing.id)?.group.scale.setScalar(share < 1 ? 1 + 0.08 * Math.sin(Math.PI * share) : 1);
        moved = true;
        if (share >= 1) {
          bouncing = null;
          stale = true;
        }
      }
      if (!stale) return moved;
      join();
      return true;
    },
    dispose() {
      disposeTree(group);
      all.clear();
    },
  };
}
