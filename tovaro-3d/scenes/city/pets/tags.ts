/** Name tags and legion plates: as large on screen as is readable, and never on top of each other. */

import { type Camera, type Ray, Vector3 } from 'three';
import { type Rect, risesOf, type ScreenRect, screenRectAt } from '../../../core/label.ts';
import { approach, clamp } from '../../../core/motion.ts';
import { isRecord, sameData, text } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { isCrafting } from '../../../layers/dress/crafts/jobs.ts';
import { fading, readable } from '../../../layers/live/labels.ts';
import { type Picture, type PictureKind, Signs } from '../../../layers/live/signs.ts';
import type { Lang } from '../../../model/types.ts';
import type { PetLegion } from '../../../records.ts';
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
/** Nearer to a pet than this the camera looks at its face. */
const FACE = 3.2;
/** What shows less is not there. */
const FAINT = 0.02;
/** Tags look for their places once in so many frames: they glide there more slowly than that. */
const LOOK_EVERY = 4;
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
  /** Where it lies on the picture, as it was asked last. */
  rect: ScreenRect;
}

/** The tags of a pet on the picture, as they lie there without a lift. */
interface Block extends Rect {
  pet: CityPet;
  /** Its distance from the camera. */
  away: number;
  name: ScreenRect;
  plate: ScreenRect | null;
  /** How far the block may rise. */
  most: number;
  namePicture: Picture | undefined;
  platePicture: Picture | undefined;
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
  /** How far it has risen over the tags of nearer pets, and is to rise; null where there is no room for it. */
  lift: number;
  goal: number | null;
  /** Where both lie on the picture, once they have been in it. */
  block: Block | null;
}

const tagOf = <Words extends object>(words: Words, wide: number): Tag<Words> => ({
  words,
  wide,
  high: 0,
  above: 0,
  opacity: 0,
  rect: { x: 0, y: 0, width: 0, height: 0, unit: [0, 0] },
});

export const petTags = (mine: boolean): PetTags => ({
  name: tagOf({ name: '', mine }, 0),
  plate: null,
  base: 0,
  read: { legion: null, lang: null },
  shown: -1,
  lift: 0,
  goal: 0,
  block: null,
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
function rectOf(pet: CityPet, { wide, high, above, rect }: Tag<object>, camera: Camera): ScreenRect | null {
  middle.y = 0.5 - above / high;
  return screenRectAt(placeOf(pet), wide * high, high, middle, camera, rect);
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
export function tagTop({ name, plate, base }: PetTags, camera: Camera): number {
  const tag = shows(plate) ? plate : name;
  // Seen from above, heights look shorter than what stands upright on the screen.
  const upright = Math.max(0.4, camera.matrixWorld.elements[5]!);
  return shows(tag) ? (base + (tag.above + tag.high / 2) / upright) * tag.opacity : 0;
}

export interface TagLayer {
  /** Tells what is written over a pet. */
  write(pet: CityPet, entry: PetEntry): void;
  /**
   * Hangs names and plates over all pets in the picture, once those and the camera stand where it is taken. They give way
   * to each other.
   */
  draw(dt: number): void;
  dispose(): void;
}

/** Where names and plates lie on the picture: what else is written there makes room for them. */
export function tagRects({ pets, camera }: CityContext): Rect[] {
  const rects: Rect[] = [];
  const add = (pet: CityPet, tag: Tag<object> | null) => {
    const rect = shows(tag) && rectOf(pet, tag, camera);
    if (!rect) return;
    // One that fades in pushes gently.
    rect.height *= tag.opacity;
    rects.push(rect);
  };
  for (const pet of pets.values()) {
    if (!pet.group.visible) continue;
    add(pet, pet.tags.name);
    add(pet, pet.tags.plate);
  }
  return rects;
}

const blockFor = (pet: CityPet, name: ScreenRect): Block => ({
  x: 0,
  y: 0,
  width: 0,
  height: 0,
  away: 0,
  most: 0,
  pet,
  name,
  plate: null,
  namePicture: undefined,
  platePicture: undefined,
});

/** How far a rectangle has left the picture: 1 inside, 0 a little beyond the edge. */
const inside = ({ x, y, width, height }: Rect, lift = 0): number =>
  clamp(1 - 10 * Math.max(-x - 0.96, x + width - 0.96, y + lift + height - 0.94), 0, 1);

export function createTags(ctx: CityContext): TagLayer {
  const { camera } = ctx;
  const signs = new Signs({ width: NAME.width, height: NAME.height, room: ROOM, mostNew: NEW, renderOrder: 20 });
  ctx.scene.add(signs.mesh);
  /** The same list in every frame: hundreds may be in the picture. */
  const blocks: Block[] = [];
  const ruler = document.createElement('canvas').getContext('2d')!;

  function setName({ name }: PetTags, words: string): void {
    if (name.words.name === words) return;
    name.words = { ...name.words, name: words };
    name.wide = nameWidth(ruler, name.words);
  }

  function setLegion(tags: PetTags, legion: unknown): void {
    const { read } = tags;
    const lang = curLang();
    if (legion === read.legion && lang === read.lang) return;
    // Each record brings the same legion anew.
    const same = sameData(legion, read.legion) && lang === read.lang;
    set(read, { legion, lang });
    if (same) return;
    tags.plate = null;
    if (!isRecord<PetLegion>(legion) || !text(legion.id)) return;
    const { color, emblem, role } = legion;
    const words = { name: localName(legion.name), color, emblem, role };
    tags.plate = tagOf(words, plateWidth(ruler, words));
  }

  /** Sizes a pet's tags by distance; null when none of them shows. */
  function blockOf(pet: CityPet): Block | null {
    const { tags, mine, group, entry } = pet;
    const away = group.position.distanceTo(camera.position);
    const near = tagScale(away) * (mine ? 1.12 : 1);
    const { height } = ctx.size;
    const { name: words, plate: legion } = tags;
    words.high = Math.max(NAME_SIZE.high * near, readable(NAME_LETTERS, away, camera, height));
    words.above = 0;
    tags.base = NAME_HEIGHT + 0.1 * (words.high / NAME_SIZE.high - 1);
    const name = rectOf(pet, words, camera);
    if (!name || !(mine || (away < GONE && inside(name) > 0))) return null;
    let plate: ScreenRect | null = null;
    if (legion) {
      legion.high = Math.max(PLATE_SIZE.high * near, readable(PLATE_LETTERS, away, camera, height));
      const pills = (words.high * NAME_SIZE.pill) / NAME_SIZE.high + (legion.high * PLATE_SIZE.pill) / PLATE_SIZE.high;
      legion.above = pills / 2 + GAP * near;
      plate = rectOf(pet, legion, camera);
    }
    const widest = plate && plate.width > name.width ? plate : name;
    const task = mine && !entry.moving ? entry.record.task : null;
    // What the own pet makes is written right above.
    const craft = task && isCrafting(task) ? CRAFT * name.height : 0;
    const top = (plate ? plate.y + plate.height : name.y + name.height) + craft;
    tags.block ??= blockFor(pet, name);
    const { block } = tags;
    block.x = widest.x;
    block.y = name.y;
    block.width = widest.width;
    block.height = top - name.y;
    block.away = away;
    block.plate = plate;
    block.most = HIGHEST * name.height;
    return block;
  }

  /** Finds each a place: the own ones first, then nearer ones before those behind them. */
  function giveWay(blocks: readonly Block[]): void {
    const rises = risesOf(blocks, ({ most }) => most);
    for (const [i, { pet, name }] of blocks.entries()) {
      const rise = rises[i]!;
      pet.tags.goal = rise === null ? null : rise / name.unit[1];
    }
  }

  /** Moves a pet's tags towards their place, or fades them out where there is none. */
  function settle({ pet, away, name, plate }: Block, dt: number): void {
    const { tags, mine } = pet;
    const { goal } = tags;
    const share = tags.shown < 0 ? 1 : approach(9, dt);
    tags.lift += ((goal ?? 0) - tags.lift) * share;
    tags.shown += ((goal === null ? 0 : 1) - tags.shown) * share;
    if (tags.shown < 0.02) tags.shown = 0;
    if (tags.shown > 0.98) tags.shown = 1;
    const fade = mine ? 1 : fading(away, GONE);
    const lift = tags.lift * name.unit[1];
    const named = inside(name, lift);
    tags.name.above = tags.lift;
    tags.name.opacity = tags.shown * fade * named;
    if (!tags.plate || !plate) return;
    tags.plate.above += tags.lift;
    // A plate goes with its name: alone at the picture's edge it would lie over other pets' tags.
    tags.plate.opacity = tags.shown * fade * Math.min(named, inside(plate, lift));
  }

  /** Shows nothing until there has been time to paint it. */
  function pictureOf<Words extends object>(kind: PictureKind<Words>, tag: Tag<Words> | null): Picture | undefined {
    return tag && shows(tag) && tag.wide > 0 ? signs.picture(kind, tag.words) : undefined;
  }

  function hang(pet: CityPet, tag: Tag<object> | null, picture: Picture | undefined): void {
    if (!tag || !picture) return;
    const { high, above, opacity } = tag;
    signs.hang(picture, placeOf(pet), { high, below: 0.5 - above / high, opacity, front: true });
  }

  return {
    write({ tags }, { name, record: { legion } }) {
      setName(tags, name);
      setLegion(tags, legion);
    },
    draw(dt) {
      let count = 0;
      for (const pet of ctx.pets.values()) {
        const { name, plate } = pet.tags;
        name.opacity = 0;
        if (plate) plate.opacity = 0;
        const block = pet.group.visible ? blockOf(pet) : null;
        if (block) blocks[count++] = block;
      }
      blocks.length = count;
      blocks.sort((a, b) => Number(b.pet.mine) - Number(a.pet.mine) || Math.sign(a.away - b.away));
      const looks = ctx.tick % LOOK_EVERY === 0 || blocks.some(({ pet }) => pet.tags.shown < 0);
      if (looks && !page.__quilNoDeclutter) giveWay(blocks);
      for (const block of blocks) settle(block, dt);
      // A face close by stays clear.
      const named = !ctx.hidden.has('labels') && ctx.cam.dist > FACE;
      signs.begin();
      for (const block of blocks) {
        const { tags } = block.pet;
        if (!named) tags.name.opacity = 0;
        block.namePicture = pictureOf(NAME, tags.name);
        block.platePicture = pictureOf(PLATE, tags.plate);
      }
      // Nearer ones lie over those behind them, and the own ones over all.
      for (let i = blocks.length - 1; i >= 0; i--) {
        const { pet, namePicture, platePicture } = blocks[i]!;
        hang(pet, pet.tags.name, namePicture);
        hang(pet, pet.tags.plate, platePicture);
      }
      signs.end();
    },
    dispose: () => signs.dispose(),
  };
}
