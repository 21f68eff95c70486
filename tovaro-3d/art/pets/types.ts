/**
 * The shapes that everything about pets agrees on.
 *
 * A look is assembled out of many small meshes and then baked into a few, one for each joint:
 * `kitFor(tier)` (bake-kit.ts) gives the kit, `buildSprite(kit)` (sprite/build.ts) the rig, and a dragon is
 * put into it with `buildPet(kit, eggColorFor(hex))` (body/build.ts) and `dressDragon(rig, dragon)`
 * (dragon/dress.ts). `buildCrown(kit, id)` (crowns/build.ts), `attachItem(kit, rig, id)` (worn/attach.ts) and
 * `attachDragonItem(kit, dress, id)` (dragon/items.ts) add what it wears.
 *
 * Models stand on y = 0 and face +z. Mirrored pairs are listed −x first.
 */

import type {
  BufferGeometry,
  Group,
  Material,
  Mesh,
  MeshBasicMaterial,
  MeshPhysicalMaterialParameters,
  MeshStandardMaterial,
  Sprite,
  Texture,
} from 'three';
import type { Also, Unread } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import type { LookRecord } from '../../records.ts';
import type { PetSkeleton } from './skeleton.ts';

/** A look as the host sends it. Nothing in it can be trusted before `lookOf` has read it. */
export type PetLook = Unread<LookRecord & Also<'kind'>>;

export type PetForm = 'sprite' | 'dragon';
export type ItemId =
  'star_cap' | 'tech_coat' | 'star_backpack' | 'soft_ball' | 'magic_wand' | 'sneakers' | 'pet_shirt' | 'pet_dress';
export type CrownId = 'silver' | 'gold' | 'purplegold' | 'diamond' | 'black';

/** The look as it is drawn. */
export interface ResolvedLook {
  form: PetForm;
  /** "#" and six lower-case digits; only dragons show it. */
  hex: string;
  /** Sorted. */
  worn: ItemId[];
  /** Rarity words; empty for none. */
  weapon: string;
  shield: string;
  crown: CrownId | '';
}

export interface EggColor {
  hex: number;
  gold?: boolean;
}

/** What every pet builder makes its parts with. The kit decides how fine and of what material they become. */
export interface BuilderKit {
  /** Halos, sparkles and outline shells are built too. Baked pets go without. */
  readonly effects: boolean;
  /** The unit sphere for the largest parts. */
  readonly sphere: BufferGeometry;
  /** Unlit, back faces only. */
  readonly outlineMat: Material;
  /** A unit sphere, as fine as a ball of this radius can show; in tiles, as it is seen on a pet in the city. */
  ball(radius: number): BufferGeometry;
  /** How many edges a circle of this radius needs. */
  edges(radius: number): number;
  /** How many of the `most` steps along a bend or bevel this kit takes. */
  steps(most: number): number;
  /** A geometry that all models of this kit share; made at the first call with this key. */
  shape(key: string, make: () => BufferGeometry): BufferGeometry;
  texture(key: string, make: () => Texture): Texture;
  /** Registers what has to be freed with the kit, and hands it back. */
  track<T extends { dispose(): void }>(resource: T): T;
  /** The body material. */
  toon(color: number): MeshStandardMaterial;
  /** Unlit. */
  flat(color: number): MeshBasicMaterial;
  metal(color: number, roughness?: number): MeshStandardMaterial;
  /** Self-lit. */
  glow(color: number, strength?: number): MeshStandardMaterial;
  /** Any other finish. A bake keeps its colour, metalness, emissive colour and sides. */
  finish(parameters: MeshPhysicalMaterialParameters): MeshStandardMaterial;
}

export interface Aura {
  g: Group;
  ring: Mesh<BufferGeometry, MeshStandardMaterial>;
  r: number;
  /** Absent from baked pets. */
  halo: Sprite | null;
  /** Eight sparkles with their rest angles and heights; none on baked pets. */
  parts: { sprite: Sprite; angle: number; height: number }[];
}

/** The element sprite, the rig on which every look is assembled. */
export interface SpriteRig {
  /** Parent of `bodyG` and the feet. */
  root: Group;
  /** All that bobs. */
  bodyG: Group;
  body: Mesh;
  /** Shoulders: 0 on −x holds the shield, 1 on +x the weapon. */
  arms: [Group, Group];
  feet: [Mesh, Mesh];
  eyes: [Group, Group];
  shieldG: Group;
  weaponG: Group;
  /** Glowing materials with the strength they were built with. */
  glows: { material: MeshStandardMaterial; base: number }[];
  /** Groups that spin about their y axis. */
  orbit: Group[];
  /** The weapon's, then the shield's. */
  auras: [Aura, Aura];
}

/** The little dragon. In each pair 0 is on −x. */
export interface PetBodyParts {
  root: Group;
  body: Mesh;
  eyes: [Group, Group];
  paws: [Mesh, Mesh];
  feet: [Mesh, Mesh];
  /** Seconds at which the next blink is due. */
  blinkAt: number;
  dragon: {
    horns: [Group, Group];
    whiskers: [Group, Group];
    /** Pivots, with the turn they rest at. */
    wings: [Group, Group];
    tail: Group;
    /** Carries the pearl around; its parent stands above the head. */
    orb: Group;
  };
}

/** A dragon that has taken the sprite's place in the rig. */
export interface DragonDress {
  dragon: PetBodyParts;
  /** Maps the sprite's body space onto the dragon, for what was fitted to the sprite. */
  mount: Group;
  weaponHand: Group;
  shieldHand: Group;
}

/**
 * The rig of a finished pet. The origin of every group is the joint it turns about; layers pose the groups
 * and hang children on them, and never touch the geometry. Its right side is on −x.
 */
export interface PetParts {
  root: Group;
  body: Group;
  /** Empty: the mount of hats and head effects. */
  head: Group;
  /** None to two; `userData.sy` is the height scale of the open eye. */
  eyes: Group[];
  armR: Group;
  armL: Group;
  /** Empty: the mount of tools, in `armR`. */
  hand: Group;
  legR: Group;
  legL: Group;
  tail: Group;
  /** None or two. */
  wings: Group[];
  pearl: Group;
  /** What the look itself has on its head: a sprite's tuft, a cap or a crown. Hats take its place. */
  crest: Group;
  /** What the look holds: a sword or a toy in its left paw, a shield in its right. */
  weapon: Group;
  shield: Group;
  /** Puts both on its back, or into its paws again. */
  stow(away: boolean): void;
  /** The mount of clothes, in `body` and at its origin. */
  outfit: Group;
  /** The mount of a weapon on the back, likewise. */
  gear: Group;
  /** The mount of what its work shows around it, in `root`. */
  effects: Group;
  /** The fishing float, in `effects`; visible while the pet fishes. */
  float: Group;
  /** Holds the mesh of all that it wears for its work. */
  clothes: Group;
  /** Holds its translucent wings. While this is hidden, they are an opaque part of the body: one draw less. */
  details: Group;
  /** Draws it with a shape that will do where it is a few pixels tall; its wings must be part of the body then. */
  simplify(on: boolean): void;
  /** Says whether its joints stand as they did, so that only the pet as a whole moves. Without a word they may move. */
  hold(on: boolean): void;
  /** Joints and mounts are its bones, so that a pet's clothes need none of their own. */
  skeleton: PetSkeleton;
  /** Seconds by which its motions are ahead of the clock, so that no two pets move alike. */
  phase: number;
  look: ResolvedLook;
}

export type BeatKind = 'step' | 'chop' | 'pick' | 'hammer' | 'hoe' | 'cast' | 'reel' | 'saw';

export interface PetKit {
  buildLook(look: unknown, colorName: string | undefined, tier?: Quality): PetParts;
  /** Works on a look's bake for up to `budgetMs` (4) and tells whether it is ready. */
  lookReady(look: unknown, colorName: string | undefined, tier?: Quality, budgetMs?: number): boolean;
  dress(parts: PetParts, activity: string, inTemple?: boolean): void;
  setLoadout(parts: PetParts, loadout: unknown): void;
  animate(parts: PetParts, seconds: number, dt: number, walking: number): void;
  hooks: {
    beat?: (parts: PetParts, kind: BeatKind) => void;
    fx?: (parts: PetParts, kind: BeatKind) => void;
  };
  dispose(): void;
}
