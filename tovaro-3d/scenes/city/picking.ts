/** What a tap means: one ray, the layers asked in a fixed order, blocked ground moved to where a pet can stand. */

import {
  Box3,
  type InstancedMesh,
  type Intersection,
  Matrix4,
  type Object3D,
  Plane,
  Raycaster,
  type Sprite,
  Vector3,
} from 'three';
import { isOpenAt } from '../../art/kit/opening.ts';
import type { Point } from '../../core/motion.ts';
import { type MeshTags, tagsOf } from '../../model/chunk-site.ts';
import { idOf, pickTile, type Signed } from '../../model/pick-tile.ts';
import { aim } from '../../services/input/aim.ts';
import type { CityPick } from './api.ts';
import { focusOn, joinMarch } from './camera/state.ts';
import type { Deco } from './chunks/chunk.ts';
import type { CityContext } from './context.ts';
import type { TappedLayer } from './live.ts';
import { walkableAt } from './paths.ts';
import type { CityPet } from './pets/pet.ts';
import { tagDistance } from './pets/tags.ts';
import { rawTile } from './tiles.ts';
import { isCut } from './veg-cut.ts';

const RINGS = 8;
/** So much of its usual reach a finger comes near an army that it surely means. */
const CLEARLY = 0.5;
/** Plates shine through what stands so close before them. */
const THROUGH = 1.5;
/** Small things so close behind a wall or a roof's edge are still meant. */
const BEHIND = 1.2;
const GROUND = new Plane(new Vector3(0, 1, 0), 0);

const tileOf = (p: Vector3): Point => ({ x: Math.floor(p.x), y: Math.floor(p.z) });

/** A blocked tile gives way to the nearest walkable one; the host sends the pet by the same rule. */
export function snapWalk(ctx: CityContext, pick: CityPick | null): CityPick | null {
  if (pick?.kind !== 'tile' || pick.x === undefined || pick.y === undefined) return pick;
  const { x, y } = pick;
  if (walkableAt(ctx, x, y)) return pick;
  for (let r = 1; r <= RINGS; r++) {
    let best: Point | null = null;
    let least = Number.POSITIVE_INFINITY;
    for (let dy = -r; dy <= r; dy++)
      for (let dx = -r; dx <= r; dx++) {
        if (Math.max(Math.abs(dx), Math.abs(dy)) !== r) continue;
        const d = dx * dx + dy * dy;
        if (d >= least || !walkableAt(ctx, x + dx, y + dy)) continue;
        least = d;
        best = { x: x + dx, y: y + dy };
      }
    if (best) return { kind: 'tile', ...best, tile: rawTile(ctx.data.city, best.x, best.y).trim() || 'g' };
  }
  return pick;
}

/** The first tree, bush or rock that the ray meets before `reach`, as upright cylinders. */
function decoHit(ctx: CityContext, { origin, direction: d }: Raycaster['ray'], reach: number): Deco | null {
  let best = reach;
  let found: Deco | null = null;
  const flat = d.x * d.x + d.z * d.z;
  for (const chunk of ctx.chunks.values())
    for (const deco of chunk.deco) {
      if (deco.plant && isCut(deco.x, deco.z, deco.plant)) continue;
      const [ox, oz] = [origin.x - deco.x, origin.z - deco.z];
      let t = flat > 1e-6 ? -(ox * d.x + oz * d.z) / flat : 0;
      const height = origin.y + d.y * t;
      if (d.y < 0 && height > deco.h) t = (deco.h - origin.y) / d.y;
      else if (d.y < 0 && height < 0) t = -origin.y / d.y;
      if (t <= 0 || t >= best || Math.hypot(ox + d.x * t, oz + d.z * t) > deco.r) continue;
      best = t;
      found = deco;
    }
  return found;
}

const instance = new Matrix4();

/** Whoever taps where a plant has vanished in front of the camera means what now shows there. */
function hasVanished({ object, instanceId }: Intersection): boolean {
  const { veg, plant } = tagsOf(object);
  if (plant) return isCut(object.position.x, object.position.z);
  if (!veg || instanceId === undefined) return false;
  (object as InstancedMesh).getMatrixAt(instanceId, instance);
  const { elements: m } = instance;
  return isCut(m[12]!, m[14]!, m[5]!);
}

/** Whoever taps through what has opened before the own pet means what shows there. */
function isOpen({ object, point }: Intersection): boolean {
  const { merged, ground } = tagsOf(object);
  return merged === true && !ground && isOpenAt(point);
}

/** Whether a plate or hint can be read: those of streets that are far away in the haze are not drawn. */
function isRead(object: Object3D): boolean {
  for (let one: Object3D | null = object; one; one = one.parent) if (!one.visible) return false;
  return (object as Sprite).material.opacity > 0.5;
}

export function createPicking(ctx: CityContext, hints: Object3D): (event: PointerEvent) => void {
  const ray = new Raycaster();
  const { layers, opts } = ctx;

  /** What the tap's ray meets in the chunks, nearest first; null until somebody asks. */
  let met: Intersection[] | null = null;
  /** Those among it that are plates. */
  let near: Intersection[] = [];
  /** Where the tap touches the picture, which reaches from −1 to 1 to the right and up. */
  const touched = new Vector3();

  const report = (pick: CityPick, at: Point) => opts.onPick?.(pick, at);

  function things(): Intersection[] {
    if (met) return met;
    const groups = [...ctx.chunks.values()].map((chunk) => chunk.group);
    const hits = ray.intersectObjects(groups, true);
    near = hits.filter(({ object }) => tagsOf(object).sign);
    met = hits.filter((hit) => hit.object.type !== 'Sprite' && !hasVanished(hit) && !isOpen(hit));
    return met;
  }

  /** The plates of houses, or from above the names of buildings. */
  function plates(): Intersection[] {
    if (!ctx.overview) return things() && near;
    const shown = [...ctx.lite.values()].filter(({ visible }) => visible);
    const named = shown.flatMap(({ children }) => children.filter((child) => tagsOf(child).sign));
    return ray.intersectObjects(named, false);
  }

  /** The building, wall or fence that one sees. Nobody aims at leaves. */
  function solid(): Intersection | undefined {
    return things().find(({ object }) => {
      const { ground, veg, tree, node, annex, slot } = tagsOf(object);
      if (ground || veg || tree || node || annex || slot) return false;
      return marked(object, 'citywall') || !marked(object, 'noPick');
    });
  }

  function isHidden({ distance }: Intersection): boolean {
    const seen = solid();
    return seen !== undefined && distance > seen.distance + BEHIND;
  }

  /** Whether what one sees stands on the ground of what was hit: a ranch's fence, the tents of a legion. */
  function standsOn({ object }: Intersection): boolean {
    const seen = solid();
    if (!seen) return false;
    const { min, max } = new Box3().setFromObject(object);
    const { x, z } = seen.point;
    return x >= min.x && x <= max.x && z >= min.z && z <= max.z;
  }

  function nearestPet(distanceOf: (pet: CityPet) => number): CityPet | null {
    let best: CityPet | null = null;
    let least = Number.POSITIVE_INFINITY;
    for (const pet of ctx.pets.values()) {
      // Pets right before the camera are not drawn, and not meant.
      const distance = pet.group.visible ? distanceOf(pet) : least;
      if (distance >= least) continue;
      least = distance;
      best = pet;
    }
    return best;
  }

  function bodyDistance({ group, mine }: CityPet): number {
    const hit = ray.intersectObject(group, true).find(({ object }) => !('isSprite' in object) || object.visible);
    // The own pet shines through roofs, and so does what pets show over their heads.
    const isSeen = hit && (mine || 'isSprite' in hit.object || !isHidden(hit));
    return isSeen ? hit.distance : Number.POSITIVE_INFINITY;
  }

  function answerIdea(): true {
    layers.reactor.clearIdea();
    opts.onPetTap?.();
    return true;
  }

  function meet(pet: CityPet): boolean {
    if (pet.mine && layers.reactor.ideaOn()) return answerIdea();
    focusOn(ctx, pet.key);
    if (pet.mine && !opts.pickSelf) return false;
    report({ kind: 'pet', key: pet.key }, tileOf(pet.group.position));
    return true;
  }

  /** Whoever taps a name does not mean the ground far behind it, even where the own pet answers no taps. */
  function takeName(pet: CityPet | null | undefined): boolean {
    if (pet) meet(pet);
    return Boolean(pet);
  }

  const takePet = (): boolean => {
    const pet = nearestPet(bodyDistance);
    return pet !== null && meet(pet);
  };

  /** What the uppermost plate or hint under the finger stands for. */
  function signUnder(): Signed | undefined {
    const clear = ctx.overview ? Number.POSITIVE_INFINITY : (solid()?.distance ?? Number.POSITIVE_INFINITY);
    const label = layers.labels.at(ctx.camera, touched.x, touched.y, clear + THROUGH) as Signed | undefined;
    const hanging = () => [
      ...ray.intersectObjects(hints.children),
      ...plates().filter(({ distance }) => distance < clear),
    ];
    return label ?? tagsOf(hanging().find(({ object }) => isRead(object))?.object ?? hints).sign;
  }

  const takeSign = (): boolean => {
    const sign = signUnder();
    if (!sign) return false;
    const { kind, id = '', x, y } = sign;
    if (kind === undefined) return reportGround(ground(new Vector3(x + 0.5, 0, y + 0.5)), { x, y });
    if (kind === 'pet') return takeName(ctx.pets.get(String(id)));
    if (kind === 'march') joinMarch(ctx.cam, String(id));
    if (kind === 'node') reportNode(id, { x, y });
    else report({ kind, id }, { x, y });
    return true;
  };

  /** A layer's answer carries its tile in x and y; the rest is the pick. */
  const takeLayer = (answer: Record<string, unknown> | null, kind?: string): boolean => {
    if (!answer) return false;
    const { x, y, d: _distance, ...pick } = answer;
    report({ ...pick, ...(kind && { kind }) } as CityPick, { x: Math.floor(Number(x)), y: Math.floor(Number(y)) });
    return true;
  };

  /** An army that is not farther away than something else. */
  const takeMarch = (most = Number.POSITIVE_INFINITY, share = 1): boolean => {
    const answer = layers.marches.pick(ray, share);
    if (!answer || Number(answer.d) > most) return false;
    const kind = String(answer.kind ?? 'march');
    const id = String(answer.id);
    if (kind === 'march') joinMarch(ctx.cam, id);
    report({ kind, id }, { x: Math.floor(Number(answer.x)), y: Math.floor(Number(answer.z)) });
    return true;
  };

  const takeCaravan = (): boolean => {
    if (!layers.caravans.group.visible) return false;
    const hit = ray.intersectObject(layers.caravans.entries, true).find(({ object }) => object.userData.route);
    if (!hit) return false;
    report({ kind: 'caravan_entry', id: String(hit.object.userData.route) }, tileOf(hit.point));
    return true;
  };

  /** What lies at a point of the map, with a place to stand on. */
  function ground(at: Vector3): CityPick | null {
    return snapWalk(ctx, pickTile(ctx.data.city, at.x, at.z) as CityPick | null);
  }

  /** The tile to which a tap sends the own pet, and the camera with it; taps on all else leave the view alone. */
  function walkTo(pick: CityPick | null): Point | null {
    if (pick?.kind !== 'tile') return null;
    focusOn(ctx, '__me');
    return { x: pick.x!, y: pick.y! };
  }

  function reportGround(pick: CityPick | null, at: Point): boolean {
    if (!pick) return false;
    report(pick, walkTo(pick) ?? at);
    return true;
  }

  function reportNode(id: string | number, at: Point): void {
    const node = ctx.data.city.nodes.find((one) => one.id === id || idOf(one) === id);
    const nodeKind = node?.kind;
    report({ kind: 'node', id: node ? idOf(node) : id, ...(nodeKind && { nodeKind }) }, at);
  }

  /** The marks of a hit or of the object it belongs to. */
  function marked(object: Object3D | null, mark: keyof MeshTags): MeshTags | null {
    for (let o = object; o; o = o.parent) if (tagsOf(o)[mark] !== undefined) return tagsOf(o);
    return null;
  }

  function takeMarked(hits: Intersection[]): boolean {
    for (const mark of ['node', 'annex', 'slot'] as const)
      for (const hit of hits) {
        const tags = marked(hit.object, mark);
        if (!tags || (isHidden(hit) && !standsOn(hit))) continue;
        const at = tileOf(hit.point);
        if (mark === 'annex') report({ kind: 'annex', ...tags.annex! }, at);
        else if (mark === 'slot') report({ kind: 'legion_slot', id: tags.slot! }, at);
        else reportNode(tags.node!, at);
        return true;
      }
    return false;
  }

  function takeDecoration(hit: Intersection): boolean {
    const deco = decoHit(ctx, ray.ray, hit.distance + 0.6);
    const tile = rawTile(ctx.data.city, Math.floor(hit.point.x), Math.floor(hit.point.z));
    const kind = deco?.k ?? (tile === 'F' ? 'tree' : tile === 'q' ? 'rock' : null);
    if (!kind) return false;
    const at = deco ? new Vector3(deco.x, 0, deco.z) : hit.point;
    const pick = ground(at);
    const cell = tileOf(at);
    // Among trees that only grow, whoever taps beside one that can be felled means that one.
    if (pick?.kind === 'node') reportNode(pick.id!, cell);
    else report({ ...pick, kind, cell: [cell.x, cell.y] }, walkTo(pick) ?? cell);
    return true;
  }

  const takeChunks = (): boolean => {
    const hits = things();
    const open = hits.filter(({ object }) => !marked(object, 'noPick'));
    if (takeMarked(open)) return true;
    const first = open[0];
    const wall = hits.find(({ object }) => marked(object, 'citywall'));
    if (
      wall &&
      (!first || wall.distance < first.distance - 0.01) &&
      reportGround(ground(wall.point), tileOf(wall.point))
    )
      return true;
    if (first) return takeDecoration(first) || reportGround(ground(first.point), tileOf(first.point));
    const below = ctx.overview ? ray.ray.intersectPlane(GROUND, new Vector3()) : null;
    return below !== null && reportGround(ground(below), tileOf(below));
  };

  /** The live layers among them, in order. */
  const LIVE: Readonly<Record<TappedLayer, () => boolean>> = {
    harbour: () => takeLayer(layers.harbour.pick(ray)),
    mines() {
      const mine = layers.mines.pick(ray);
      // Armies camp before the fences of mines.
      return mine !== null && (takeMarch(Number(mine.d), CLEARLY) || takeLayer(mine, 'mine'));
    },
    camp: () => takeLayer(layers.camp.pick(ray)),
    marches: () => takeMarch(),
  };

  /** Who may claim a tap, in order. */
  const ORDER: readonly (() => boolean)[] = [
    () => layers.reactor.hit(ray) && answerIdea(),
    () => takeName(nearestPet((pet) => tagDistance(pet, ray.ray, ctx.camera))),
    takeSign,
    takePet,
    ...Object.values(LIVE),
    takeCaravan,
    takeChunks,
  ];

  return (event) => {
    // Until the first picture the screen may still show another city.
    if (!ctx.drawn) return;
    const { origin, direction } = aim(ctx.renderer.domElement, ctx.camera, event, ray).ray;
    touched.copy(origin).add(direction).project(ctx.camera);
    ORDER.some((claim) => claim());
    met = null;
  };
}
