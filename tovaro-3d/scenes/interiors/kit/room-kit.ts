/** Puts the builders' toolbox together, and keeps what the scene needs of a finished room. */

import {
  Box3,
  Color,
  Group,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Ray,
  type Scene,
  Vector3,
} from 'three';
import { hangPictures, sideWallArt } from '../../../art/furniture/wall-art.ts';
import { createBoards, written } from '../../../art/kit/boards.ts';
import { matte, Place } from '../../../art/kit/place.ts';
import { type Glow, shadeSoftly, softShade } from '../../../art/kit/soft-shade.ts';
import { disposeTree, shared } from '../../../core/dispose.ts';
import { Pieces } from '../../../core/pieces.ts';
import { box } from '../../../core/shapes.ts';
import { gameHour, nightAt, wallNow } from '../../../services/clock.ts';
import { T } from '../../../services/text/text.ts';
import type { RoomSpec } from '../api.ts';
import { blob, clerk } from './figures.ts';
import { flame, lantern } from './fire.ts';
import type { Anim, Prop, RoomKit, RoomSize, Seat, ShownFurniture } from './kit.ts';
import { createLights } from './lights.ts';
import { createPlates, type Plate, type Plates } from './plates.ts';
import { buildShell } from './shell.ts';
import { windowSky } from './sky.ts';

/** What taps and the camera can ask of a finished room. */
export interface BuiltRoom {
  kit: RoomKit;
  plates: Plates;
  props: readonly Prop[];
  /** Invisible boxes around the props: a tap into the gaps of a shelf meets it, too. */
  hits: readonly Object3D[];
  /** Where guests sit. */
  seats: readonly Seat[];
  plateOf(prop: Prop): Plate | undefined;
  /** How far the nearest part of any prop is along a ray; a tap into a gap meets none. */
  reach(ray: Ray): number;
  /** Leaves out what covers the room, or shows it again. */
  uncover(on: boolean): void;
  /** Another list of furniture; nothing where none is shown. */
  refurnish(furniture: readonly unknown[]): void;
  /** Runs what moves. */
  animate: Anim;
  /** Hangs the lights and brings what stands still into the scene, as few meshes; in portions. */
  finish(size: RoomSize): Generator<void>;
  dispose(): void;
}

/** Where the low tier's flames and swings stand still: in the middle of their motion. */
const POSE_T = 1.3;
const hitMaterial = shared(new MeshBasicMaterial());
const size = new Vector3();
const local = new Ray();
const inverse = new Matrix4();
const point = new Vector3();

/** The room with what stands before it; trees farther off need no shade of their own. */
function around({ W, D, H }: RoomSize): Box3 {
  return new Box3(new Vector3(-W / 2 - 1, -1, -D / 2 - 1), new Vector3(W / 2 + 1, H + 1, D / 2 + 6));
}

function hitBox(bounds: Box3, prop: Prop): Mesh {
  const hit = new Mesh(box(), hitMaterial);
  hit.visible = false;
  bounds.getCenter(hit.position);
  bounds.getSize(size);
  hit.scale.set(Math.max(0.2, size.x), Math.max(0.2, size.y), Math.max(0.2, size.z));
  hit.userData.prop = prop;
  return hit;
}

/**
 * `skew` is how far the server's clock runs ahead of this device's, in milliseconds, and `night` how dark it is
 * outside when one enters.
 */
export function createRoomKit(
  scene: Scene,
  spec: RoomSpec,
  low: boolean,
  skew = 0,
  night = nightAt(wallNow() + skew),
): BuiltRoom {
  scene.background = new Color(windowSky(night));
  const pieces = Pieces.forPlace();
  const room = new Place(pieces);
  const plates = createPlates();
  const lights = createLights(scene, low);
  const boards = createBoards(low ? 256 : 512);
  const anims: Anim[] = [];
  const still: Anim[] = [];
  const props: Prop[] = [];
  const hits: Object3D[] = [];
  const seats: Seat[] = [];
  const glows: Glow[] = [];
  const covers: ((room: Place) => void)[] = [];
  /** What of it moves, and the meshes of what stands still, with how much of each is no cover. */
  const hung: Object3D[] = [];
  const bare = new Map<Mesh, number>();
  let roofed = true;
  /** What comes later is shaded by itself. */
  let finished = false;
  let furniture: ShownFurniture | undefined;
  const plateOf = new Map<Prop, Plate>();
  const anim = (move: Anim, always = false) => void (low && !always ? still : anims).push(move);

  /** An object where a place is, for plates. */
  const anchors = new Map<Place, Group>();
  const anchorOf = (place: Place): Group => {
    let anchor = anchors.get(place);
    if (!anchor) {
      anchor = new Group();
      anchors.set(place, anchor);
      place.pieces.attach(anchor);
    }
    return anchor;
  };

  const kit: RoomKit = {
    spec,
    low,
    night,
    room,
    seat: (p, turn) => void seats.push({ p, turn }),
    anim,
    roofed: () => roofed,
    furniture(shown) {
      furniture = shown;
    },
    hour: () => gameHour(wallNow() + skew),
    fns: (wanted) => (spec.functions ? wanted.filter((id) => spec.functions!.includes(id)) : [...wanted]),
    interactive(id, functions, p, build, options = {}) {
      const { r, text, plate = 1.6, worker, loose = false, title = false } = options;
      const place = new Place(loose ? new Pieces() : pieces.frame(p, r ?? 0), new Box3(), new Matrix4(), []);
      const others = plates.list.length;
      build(place);
      const object = loose ? place.pieces.build() : new Group();
      object.position.set(...p);
      if (r) object.rotation.set(...r);
      if (finished) {
        softShade(object);
        if (low) matte(object);
      }
      scene.add(object);
      const prop: Prop = { id, functions: [...functions], place, object, ...(worker && { worker }) };
      props.push(prop);
      if (!place.bounds.isEmpty()) {
        const hit = hitBox(place.bounds, prop);
        object.add(hit);
        hits.push(hit);
      }
      const own = text && plates.add(object, T(text), [0, plate, 0], { title });
      // Those of its clerks stand for it, too.
      const all = plates.list.slice(others);
      for (const { label } of all) label.sprite.userData.prop = prop;
      const named = own || all[0];
      if (named) plateOf.set(prop, named);
      return prop;
    },
    remove(id) {
      const prop = props.find((one) => one.id === id);
      if (!prop) return;
      props.splice(props.indexOf(prop), 1);
      const hit = hits.findIndex(({ userData }) => userData.prop === prop);
      if (hit >= 0) hits.splice(hit, 1);
      plates.removeFrom(prop.object);
      disposeTree(prop.object);
    },
    npc(place, p, colour = 0xd9b38c, role) {
      const figure = clerk(place, p, colour, anim);
      if (role) plates.add(anchorOf(figure.place), T(role), [0, 1.35, 0]);
      return figure;
    },
    petBlob(place, colour, p, turn, name) {
      const pet = blob(place, colour, p, turn);
      if (name) plates.add(anchorOf(pet), name, [0, 1, 0], { always: true });
    },
    cover: (build) => void covers.push(build),
    shell(shell, coffered = false) {
      buildShell(kit, shell, coffered);
      // After dark the room lights up the path before its doors.
      glows.push({ p: [0, 0.6, shell.D / 2 + 1.6], power: 0.8 * night, reach: 4 });
      hangPictures(room, sideWallArt(spec.kind, spec.level ?? 1, shell.W, shell.D, shell.H), night);
    },
    lantern(p) {
      glows.push({ p, power: 0.6, reach: 2 });
      kit.cover((room) => lantern(room, p));
    },
    glow: (p, power, reach) => void glows.push({ p, power, reach }),
    flame: (place, p, size, count) => flame(place, p, size, count, anim),
    fireLight(p, power) {
      // Without a light of its own, a fire at least colours what is around it.
      if (!lights.fire(p, power, anim)) glows.push({ p, power: 0.15 * power, reach: 1.8 });
    },
    dusk: lights.dusk,
    board(place, p, [w, h], key, paint, r) {
      const { shape, material } = boards.board(key, w / h, paint);
      place.add(shape, p, [w, h, 1], { material, tint: 0xffffff }, r);
    },
    sign: (place, p, size, text, r) => kit.board(place, p, size, JSON.stringify(text), written(text), r),
  };

  return {
    kit,
    plates,
    props,
    hits,
    seats,
    plateOf: (prop) => plateOf.get(prop),
    reach(ray) {
      let nearest = Number.POSITIVE_INFINITY;
      for (const { object, place } of props) {
        local.copy(ray).applyMatrix4(inverse.copy(object.matrixWorld).invert());
        for (const part of place.boxes ?? []) {
          const at = local.intersectBox(part, point);
          if (at) nearest = Math.min(nearest, at.distanceTo(local.origin));
        }
      }
      return nearest;
    },
    refurnish: (list) => furniture?.set(list),
    uncover(on) {
      roofed = !on;
      for (const object of hung) object.visible = !on;
      for (const [mesh, length] of bare) {
        mesh.geometry.setDrawRange(0, on ? length : Number.POSITIVE_INFINITY);
        mesh.visible = !on || length > 0;
      }
    },
    animate(t) {
      for (const move of anims) move(t);
    },
    *finish(size) {
      const lengths = pieces.lengths();
      const before = pieces.objects.length;
      for (const build of covers) build(room);
      yield;
      hung.push(...pieces.objects.slice(before));
      for (const move of still) move(POSE_T);
      lights.fit(size);
      const group = yield* pieces.assemble();
      for (const mesh of group.children as Mesh[])
        if (mesh.userData.merged) bare.set(mesh, lengths.get(mesh.material as Material) ?? 0);
      scene.add(group);
      yield* shadeSoftly(scene, glows, around(size));
      if (low) matte(scene);
      finished = true;
    },
    dispose() {
      boards.dispose();
      furniture?.dispose();
      lights.dispose();
    },
  };
}
