/** Name tags and legion plates: as large on screen as is readable, and never on top of each other. */

import { type Camera, type Ray, Vector3 } from 'three';
import { pastOthers, placeRects, type Rect, type ScreenRect, screenRectAt } from '../../../core/label.ts';
import { approach, clamp } from '../../../core/motion.ts';
import { isRecord } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { isCrafting } from '../../../layers/dress/crafts/jobs.ts';
import { fading, readable } from '../../../layers/live/labels.ts';
import { type PictureKind, Signs } from '../../../layers/live/signs.ts';
import type { Lang } from '../../../model/types.ts';
import { page } from '../../../services/page.ts';
import { curLang, localName } from '../../../services/text/text.ts';
import type { CityContext } from '../context.ts';
import type { CityPet, PetEntry } from './pet.ts';
import {
  NAME,
  NAME_LETTERS,
  type NameWords,
  nameWidth,
  PLATE,
  PLATE_LETTERS,
  type PlateWords,
  plateWidth,
} from './tag-pictures.ts';

const NAME_HEIGHT = 1.75;
/** Up to the first distance and from the second on tags keep their size on screen, or they would fill it. */
const CLOSE = 6;
const STEADY = 12;
/** Other pets' are gone at this one. */
const GONE = 36;
/** The heights of the two pictures, and of what is painted on them. */
const NAME_SIZE = { high: 0.475, pill: 0.356 } as const;
const PLATE_SIZE = { high: 0.36, pill: 0.283 } as const;
/** Between the two. */
const GAP = 0.08;
/** A tag rises over others by at most this many names: farther up it would seem to be somebody else's. */
const HIGHEST = 3;
/** The height of what a pet's craft is called, in names. */
const CRAFT = 1.2;
/** What shows less is not there. */
const FAINT = 0.02;
/** Names that are painted in one frame, and places for them at first. */
const NEW = 4;
const ROOM = 16;

interface Tag<Words extends object> {
  words: Words;
  /** The width of what is painted, for the height of the picture. */
  wide: number;
  /** The height of the picture in tiles, and how much higher on the screen than its place its middle hangs. */
  high: number;
  above: number;
  opacity: number;
}

export interface PetTags {
  name: Tag<NameWords>;
  plate: Tag<PlateWords> | null;
  /** How high over the pet's place both hang. */
  base: number;
  /** The legion as it was read last, and in which language. */
  read: { legion: unknown; lang: Lang | null };
  /** How much a crowded tag shows, 0 to 1; below 0 before its first frame. */
  shown: number;
  /** How far it has risen over the tags of nearer pets. */
  lift: number;
}

const tagOf = <Words extends object>(words: Words, wide: number): Tag<Words> => ({
  words,
  wide,
  high: 0,
  above: 0,
  opacity: 0,
});

export const petTags = (mine: boolean): PetTags => ({
  name: tagOf({ name: '', mine }, 0),
  plate: null,
  base: 0,
  read: { legion: null, lang: null },
  shown: -1,
  lift: 0,
});

/** How large a tag is drawn that is seen from this far away. */
export const tagScale = (distance: number): number => Math.min(distance / CLOSE, Math.max(1, distance / STEADY));

const shows = (tag: Tag<object> | null): tag is Tag<object> => tag !== null && tag.opacity > FAINT;

const place = new Vector3();
const middle = { x: 0.5, y: 0.5 };

/** Actions tilt a pet, and its tags with it. */
function placeOf({ group, tags }: CityPet): Vector3 {
  return place
    .set(0, tags.base * group.scale.y, 0)
    .applyQuaternion(group.quaternion)
    .add(group.position);
}

/** Where what is painted of a tag lies on the picture. */
function rectOf(pet: CityPet, { wide, high, above }: Tag<object>, camera: Camera): ScreenRect | null {
  middle.y = 0.5 - above / high;
  return screenRectAt(placeOf(pet), wide * high, high, middle, camera);
}

const seen = new Vector3();

/** How far away a ray from the camera meets a pet's name or plate. */
export function tagDistance(pet: CityPet, { origin, direction }: Ray, camera: Camera): number {
  const { name, plate } = pet.tags;
  const { x, y } = seen.copy(origin).add(direction).project(camera);
  const meets = (tag: Tag<object> | null, painted: number): boolean => {
    const rect = shows(tag) && rectOf(pet, tag, camera);
    if (!rect) return false;
    const [dx, dy] = [x - rect.x - rect.width / 2, y - rect.y - rect.height / 2];
    return Math.abs(dx) <= rect.width / 2 && Math.abs(dy) <= (rect.height * painted) / 2;
  };
  const isMet = meets(name, NAME_SIZE.pill / NAME_SIZE.high) || meets(plate, 1);
  return isMet ? placeOf(pet).distanceTo(origin) : Number.POSITIVE_INFINITY;
}

/** How high above the pet's place something has to float to be seen over its tags, as far as they show. */
export function tagTop({ name, plate, base, shown }: PetTags, camera: Camera): number {
  const tag = plate ?? name;
  // Seen from above, heights look shorter than what stands upright on the screen.
  const upright = Math.max(0.4, camera.matrixWorld.elements[5]!);
  const top = base + (tag.above + tag.high / 2) / upright;
  return shows(tag) ? top * tag.opacity * clamp(shown, 0, 1) : 0;
}

export interface TagLayer {
  /** Gives a pet the plate of its legion, sizes its tags by distance. */
  update(pet: CityPet, entry: PetEntry): void;
  /** Takes back as much of a pet's tags as had given way to others last. */
  fade(tags: PetTags): void;
  /** Lets tags give way to each other, after all pets have been placed. */
  declutter(dt: number): void;
  /** Hangs all that show over their pets, once those stand where the picture has them. */
  draw(): void;
  dispose(): void;
}

/** Where names and plates lie on the picture: what else is written there makes room for them. */
export function tagRects({ pets, camera }: CityContext): Rect[] {
  const rects: Rect[] = [];
  for (const pet of pets.values()) {
    if (!pet.group.visible) continue;
    for (const tag of [pet.tags.name, pet.tags.plate]) {
      const rect = shows(tag) && rectOf(pet, tag, camera);
      // One that fades in pushes gently.
      if (rect) rects.push(set(rect, { height: rect.height * tag.opacity }));
    }
  }
  return rects;
}

interface Block extends Rect {
  tags: PetTags;
  /** The height of one unit of the world there, and how far the block may rise. */
  unit: number;
  most: number;
}

export function createTags(ctx: CityContext): TagLayer {
  const { camera } = ctx;
  const signs = new Signs({ width: NAME.width, height: NAME.height, room: ROOM, mostNew: NEW, renderOrder: 20 });
  ctx.scene.add(signs.mesh);
  const ruler = document.createElement('canvas').getContext('2d')!;
  const drawn: CityPet[] = [];

  function setName({ name }: PetTags, words: string): void {
    if (name.words.name === words) return;
    name.words = { ...name.words, name: words };
    name.wide = nameWidth(ruler, name.words);
  }

  function setLegion(tags: PetTags, legion: unknown): void {
    const { read } = tags;
    const lang = curLang();
    if (legion === read.legion && lang === read.lang) return;
    set(read, { legion, lang });
    tags.plate = null;
    if (!isRecord(legion) || !legion.id) return;
    const { color, emblem, role } = legion;
    const words = { name: localName(legion.name), color, emblem, role };
    tags.plate = tagOf(words, plateWidth(ruler, words));
  }

  /** How far a tag has left the picture: 1 inside, 0 a little beyond the edge. */
  function edgeFactor(pet: CityPet, tag: Tag<object>): number {
    const rect = rectOf(pet, tag, camera);
    if (!rect) return 0;
    const { x, y, width, height } = rect;
    return clamp(1 - 10 * Math.max(-x - 0.96, x + width - 0.96, y + height - 0.94), 0, 1);
  }

  function scale(pet: CityPet): void {
    const { tags, mine, group } = pet;
    const { name, plate } = tags;
    const d = group.position.distanceTo(camera.position);
    const fade = mine ? 1 : fading(d, GONE);
    name.opacity = fade;
    if (plate) plate.opacity = fade;
    if (fade === 0) return;
    const near = tagScale(d) * (mine ? 1.12 : 1);
    const { height } = ctx.size;
    name.high = Math.max(NAME_SIZE.high * near, readable(NAME_LETTERS, d, camera, height));
    name.above = tags.lift;
    tags.base = NAME_HEIGHT + 0.1 * (name.high / NAME_SIZE.high - 1);
    if (!mine) name.opacity *= edgeFactor(pet, name);
    if (!plate) return;
    plate.high = Math.max(PLATE_SIZE.high * near, readable(PLATE_LETTERS, d, camera, height));
    const pills = (name.high * NAME_SIZE.pill) / NAME_SIZE.high + (plate.high * PLATE_SIZE.pill) / PLATE_SIZE.high;
    plate.above = pills / 2 + GAP * near + tags.lift;
    // A plate goes with its name: alone at the picture's edge it would lie over other pets' tags.
    plate.opacity = name.opacity;
    if (!mine && shows(plate)) plate.opacity = Math.min(plate.opacity, fade * edgeFactor(pet, plate));
  }

  /** The block of a pet's tags on screen, as it stands without its lift. */
  function blockOf(pet: CityPet): Block | null {
    const { tags, mine, entry } = pet;
    const name = rectOf(pet, tags.name, camera);
    if (!name) return null;
    const plate = shows(tags.plate) ? rectOf(pet, tags.plate, camera) : null;
    const { x, width } = plate && plate.width > name.width ? plate : name;
    const task = mine && !entry.moving ? entry.record.task : null;
    // What the own pet makes is written right above.
    const craft = task && isCrafting(task) ? CRAFT * name.height : 0;
    const top = (plate ? plate.y + plate.height : name.y + name.height) + craft;
    const unit = name.unit[1];
    return { x, y: name.y - tags.lift * unit, width, height: top - name.y, tags, unit, most: HIGHEST * name.height };
  }

  function fade({ name, plate, shown }: PetTags): void {
    const share = clamp(shown, 0, 1);
    name.opacity *= share;
    if (plate) plate.opacity *= share;
  }

  const rank = (pet: CityPet) => (pet.mine ? -1 : pet.group.position.distanceToSquared(camera.position));

  function declutter(dt: number): void {
    if (page.__quilNoDeclutter) return;
    const blocks: Block[] = [];
    const candidates = [...ctx.pets.values()].filter(({ group, tags }) => group.visible && shows(tags.name));
    for (const pet of candidates.sort((a, b) => rank(a) - rank(b))) {
      const block = blockOf(pet);
      if (block) blocks.push(block);
    }
    const places = placeRects(blocks, (block, placed) => pastOthers(block, placed, block.most));
    for (const [i, { tags, unit }] of blocks.entries()) {
      const place = places[i];
      const share = tags.shown < 0 ? 1 : approach(9, dt);
      tags.lift += ((place ? place[1] / unit : 0) - tags.lift) * share;
      tags.shown += ((place ? 1 : 0) - tags.shown) * share;
      if (tags.shown < 0.02) tags.shown = 0;
      if (tags.shown > 0.98) tags.shown = 1;
      fade(tags);
    }
  }

  function hang<Words extends object>(pet: CityPet, kind: PictureKind<Words>, tag: Tag<Words> | null): void {
    if (!tag || !shows(tag) || tag.wide === 0) return;
    const picture = signs.picture(kind, tag.words);
    const { high, above, opacity } = tag;
    if (picture) signs.hang(picture, placeOf(pet), { high, below: 0.5 - above / high, opacity, front: true });
  }

  return {
    update(pet, entry) {
      setName(pet.tags, entry.name);
      setLegion(pet.tags, entry.record.legion);
      scale(pet);
    },
    fade,
    declutter,
    draw() {
      drawn.length = 0;
      for (const pet of ctx.pets.values())
        if (pet.group.visible && (shows(pet.tags.name) || shows(pet.tags.plate))) drawn.push(pet);
      // Nearer ones lie over those behind them, and the own ones over all.
      drawn.sort((a, b) => rank(b) - rank(a));
      signs.begin();
      for (const pet of drawn) {
        hang(pet, NAME, pet.tags.name);
        hang(pet, PLATE, pet.tags.plate);
      }
      signs.end();
    },
    dispose: () => signs.dispose(),
  };
}
