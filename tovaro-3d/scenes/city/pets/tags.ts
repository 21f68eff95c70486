/** Name tags and legion plates: as large on screen as is readable, and never on top of each other. */

import type { Camera, CanvasTexture, Group, Intersection, Sprite } from 'three';
import { Kept } from '../../../core/kept.ts';
import { Label, pastOthers, placeRects, type Rect, screenRect, signSprite } from '../../../core/label.ts';
import { approach, clamp } from '../../../core/motion.ts';
import { isRecord } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { isCrafting } from '../../../layers/dress/crafts/jobs.ts';
import { fading, readable } from '../../../layers/live/labels.ts';
import type { Lang } from '../../../model/types.ts';
import { page } from '../../../services/page.ts';
import { curLang, localName } from '../../../services/text/text.ts';
import type { CityContext } from '../context.ts';
import type { CityPet, PetEntry } from './pet.ts';
import { NAME_LETTERS, PLATE_LETTERS, paintName, paintPlate } from './tag-pictures.ts';

const NAME_HEIGHT = 1.75;
/** Up to the first distance and from the second on tags keep their size on screen, or they would fill it. */
const CLOSE = 6;
const STEADY = 12;
/** Other pets' are gone at this one. */
const GONE = 36;
/** The heights of the two pictures, and of what is painted on them. */
const NAME = { high: 0.475, pill: 0.356 } as const;
const PLATE = { high: 0.36, pill: 0.283 } as const;
/** Between the two. */
const GAP = 0.08;
/** A tag rises over others by at most this many names: farther up it would seem to be somebody else's. */
const HIGHEST = 3;
const KEPT_PLATES = 64;
/** The height of what a pet's craft is called, in names. */
const CRAFT = 1.2;

export interface PetTags {
  name: Label<string>;
  /** The share of the name's sprite that is painted: short names need little room. */
  wide: number;
  plate: Sprite | null;
  plateKey: string;
  /** The legion as it was read last, and in which language. */
  read: { legion: unknown; lang: Lang | null };
  /** How much a crowded tag shows, 0 to 1; below 0 before its first frame. */
  shown: number;
  /** How far it has risen over the tags of nearer pets. */
  lift: number;
}

export function nameTag(mine: boolean): PetTags {
  const name = new Label<string>({
    width: 512,
    height: 128,
    size: 0.475,
    renderOrder: mine ? 22 : 20,
    paint: (g, words, width) => void (tags.wide = paintName(g, words, mine) / width),
  });
  const tags: PetTags = {
    name,
    wide: 0,
    plate: null,
    plateKey: '',
    read: { legion: null, lang: null },
    shown: -1,
    lift: 0,
  };
  return tags;
}

/** How large a tag is drawn that is seen from this far away. */
export const tagScale = (distance: number): number => Math.min(distance / CLOSE, Math.max(1, distance / STEADY));

/** Whether a ray that meets a name meets what is painted of it. */
export function meetsName({ wide }: PetTags, { uv }: Intersection): boolean {
  return uv !== undefined && Math.abs(uv.x - 0.5) <= wide / 2 && Math.abs(uv.y - 0.5) <= NAME.pill / NAME.high / 2;
}

/**
 * Shows a sprite this much higher on the screen than its place, in world units. From above, tags that lay one over
 * the other in the world would cover each other.
 */
function raise(sprite: Sprite, by: number): void {
  sprite.center.y = 0.5 - by / sprite.scale.y;
}

function raised({ center, scale }: Sprite): number {
  return (0.5 - center.y) * scale.y;
}

/** How high above the pet's place something has to float to be seen over its tags, as far as they show. */
export function tagTop({ name, plate, shown }: PetTags, camera: Camera): number {
  const sprite = plate ?? name.sprite;
  const { position, scale, material, visible } = sprite;
  // Seen from above, heights look shorter than what stands upright on the screen.
  const upright = Math.max(0.4, camera.matrixWorld.elements[5]!);
  const top = position.y + (raised(sprite) + scale.y / 2) / upright;
  return visible ? top * material.opacity * clamp(shown, 0, 1) : 0;
}

export interface TagLayer {
  /** Gives a pet the plate of its legion, sizes its tags by distance. */
  update(pet: CityPet, entry: PetEntry): void;
  /** Takes back as much of a pet's tags as had given way to others last. */
  fade(tags: PetTags): void;
  /** Lets tags give way to each other, after all pets have been placed. */
  declutter(dt: number): void;
  /** Frees what hangs on a pet. */
  release(tags: PetTags): void;
  dispose(): void;
}

/** How far a sprite has left the picture: 1 inside, 0 a little beyond the edge. */
function edgeFactor(sprite: Sprite, camera: Camera, wide = 1): number {
  const rect = screenRect(sprite, camera);
  if (!rect) return 0;
  const { x, y, width, height } = narrowed(rect, wide);
  return clamp(1 - 10 * Math.max(-x - 0.96, x + width - 0.96, y + height - 0.94), 0, 1);
}

/** The middle part of a rectangle. */
const narrowed = (rect: Rect, share: number): Rect => ({
  ...rect,
  x: rect.x + (rect.width * (1 - share)) / 2,
  width: rect.width * share,
});

function show(sprite: Sprite, opacity: number): void {
  sprite.material.opacity = opacity;
  sprite.visible = opacity > 0.02;
}

/** Where names and plates lie on the picture: what else is written there makes room for them. */
export function tagRects({ pets, camera }: CityContext): Rect[] {
  const drawn = (sprite: Sprite | null, wide = 1): Rect[] => {
    const rect = sprite?.visible && screenRect(sprite, camera);
    // One that fades in pushes gently.
    return rect ? [{ ...narrowed(rect, wide), height: rect.height * sprite.material.opacity }] : [];
  };
  return [...pets.values()].flatMap(({ group, tags }) =>
    group.visible ? [...drawn(tags.name.sprite, tags.wide), ...drawn(tags.plate)] : [],
  );
}

interface Block extends Rect {
  tags: PetTags;
  /** The height of one unit of the world there, and how far the block may rise. */
  unit: number;
  most: number;
}

export function createTags(ctx: CityContext): TagLayer {
  // Where one that has gone still hangs, it comes back by itself.
  const plates = new Kept<CanvasTexture>(KEPT_PLATES, (texture) => texture.dispose());
  const { camera } = ctx;

  function setLegion(group: Group, tags: PetTags, value: unknown): void {
    const { read } = tags;
    if (value === read.legion && curLang() === read.lang) return;
    set(read, { legion: value, lang: curLang() });
    const legion = isRecord(value) && value.id ? value : null;
    const name = legion ? localName(legion.name) : '';
    const key = legion ? [legion.id, name, legion.color, legion.emblem, legion.role].map(String).join('|') : '';
    if (key === tags.plateKey) return;
    tags.plateKey = key;
    if (tags.plate) {
      tags.plate.removeFromParent();
      tags.plate.material.dispose();
      tags.plate = null;
    }
    if (!legion) return;
    tags.plate = signSprite(
      plates.get(key, () => paintPlate(legion, name)),
      20,
    );
    group.add(tags.plate);
  }

  function scale(pet: CityPet): void {
    const { tags, mine, group } = pet;
    const { sprite } = tags.name;
    const d = group.position.distanceTo(camera.position);
    const near = tagScale(d) * (mine ? 1.12 : 1);
    const { clientHeight } = ctx.el;
    const high = Math.max(NAME.high * near, readable(NAME_LETTERS, d, camera, clientHeight));
    const fade = mine ? 1 : fading(d, GONE);
    if (fade === 0) {
      for (const one of [sprite, tags.plate]) if (one) show(one, 0);
      return;
    }
    const place = (one: Sprite, size: number, above: number, most: number, wide?: number): void => {
      const { width, height } = one.material.map!.image as HTMLCanvasElement;
      one.scale.set((size * width) / height, size, 1);
      one.position.y = NAME_HEIGHT + 0.1 * (high / NAME.high - 1);
      raise(one, above + tags.lift);
      show(one, most > 0.02 && !mine ? Math.min(most, fade * edgeFactor(one, camera, wide)) : most);
    };
    place(sprite, high, 0, fade, tags.wide);
    if (!tags.plate) return;
    const plate = Math.max(PLATE.high * near, readable(PLATE_LETTERS, d, camera, clientHeight));
    const pills = (high * NAME.pill) / NAME.high + (plate * PLATE.pill) / PLATE.high;
    // A plate goes with its name: alone at the picture's edge it would lie over other pets' tags.
    place(tags.plate, plate, pills / 2 + GAP * near, sprite.material.opacity);
  }

  /** The block of a pet's tags on screen, as it stands without its lift. */
  function blockOf({ tags, mine, entry }: CityPet): Block | null {
    const whole = screenRect(tags.name.sprite, camera);
    if (!whole) return null;
    const name = narrowed(whole, tags.wide);
    const plate = tags.plate?.visible ? screenRect(tags.plate, camera) : null;
    const { x, width } = plate && plate.width > name.width ? plate : name;
    const task = mine && !entry.moving ? entry.record.task : null;
    // What the own pet makes is written right above.
    const craft = task && isCrafting(task) ? CRAFT * name.height : 0;
    const top = (plate ? plate.y + plate.height : name.y + name.height) + craft;
    const unit = whole.unit[1];
    return { x, y: name.y - tags.lift * unit, width, height: top - name.y, tags, unit, most: HIGHEST * name.height };
  }

  function fade({ name, plate, shown }: PetTags): void {
    for (const sprite of [name.sprite, plate]) if (sprite) show(sprite, sprite.material.opacity * clamp(shown, 0, 1));
  }

  function declutter(dt: number): void {
    if (page.__quilNoDeclutter) return;
    const rank = (pet: CityPet) => (pet.mine ? -1 : pet.group.position.distanceToSquared(camera.position));
    const blocks = [...ctx.pets.values()]
      .filter((pet) => pet.group.visible && pet.tags.name.sprite.visible)
      .sort((a, b) => rank(a) - rank(b))
      .map(blockOf)
      .filter((block) => block !== null);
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

  return {
    update(pet, entry) {
      pet.tags.name.set(entry.name, entry.name);
      setLegion(pet.group, pet.tags, entry.record.legion);
      scale(pet);
    },
    fade,
    declutter,
    release(tags) {
      tags.name.dispose();
      tags.plate?.removeFromParent();
      tags.plate?.material.dispose();
    },
    dispose: () => plates.clear(),
  };
}
