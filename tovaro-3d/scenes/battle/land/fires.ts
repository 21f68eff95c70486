/** Burning squads, buildings and spots of ground: flames, embers and smoke, and a glow that is seen from afar. */

import { AdditiveBlending, type Group, Sprite, SpriteMaterial, Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { lightSpot } from '../../../core/label.ts';
import { clamp } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import type { BuildingState, SquadState } from '../squad.ts';
import { dust } from './clouds.ts';
import { faceOf, hasFace, onFace } from './faces.ts';
import { type LandState, scatter } from './state.ts';

/** On a squad or a building, or only somewhere. */
export interface FireTarget {
  u?: SquadState | undefined;
  b?: BuildingState | undefined;
  /**
   * Where the fire starts, give or take the scatter. It also takes over when a squad is dead or
   * gone, if there is no building.
   */
  p?: Vector3;
}

interface Fire extends FireTarget {
  p: Vector3;
  until: number;
  flameAt: number;
  smokeAt: number;
  power: number;
}

export interface Fires {
  burning: Fire[];
  readonly halos: readonly Sprite[];
}

/**
 * The figure for high is also the number of halos made, so each building on fire can have one on
 * any tier.
 */
const MOST: Readonly<Record<Quality, number>> = { low: 2, medium: 4, high: 7 };
/**
 * Seconds between two bursts of flame at full strength; a weaker fire waits longer.
 */
const FLAMES_S: Readonly<Record<Quality, number>> = { low: 0.2, medium: 0.13, high: 0.09 };
const SMOKE_S: Readonly<Record<Quality, number>> = { low: 0.7, medium: 0.45, high: 0.3 };
const SMOKE = { size: 0.4, life: 2.6, up: 1.1, speed: 0.25, grav: -0.25, alpha: 0.8, drag: 0.6 };
/** Seconds in which a fire dies down. */
const DYING = 1.5;

export function createFires(group: Group): Fires {
  const map = lightSpot([0, 'rgba(255,220,140,1)'], [0.35, 'rgba(255,140,40,0.7)'], [1, 'rgba(255,90,20,0)']);
  // Without size attenuation a halo keeps its size on the screen at any distance, which is what
  // makes a far fire visible.
  const look = { map, transparent: true, depthWrite: false, blending: AdditiveBlending, sizeAttenuation: false };
  const halos = Array.from({ length: MOST.high }, () => {
    // Each halo needs a material of its own because opacity is set per fire; the picture is
    // shared.
    const halo = new Sprite(new SpriteMaterial(look));
    halo.renderOrder = 6;
    halo.visible = false;
    return halo;
  });
  group.add(...halos);
  return { burning: [], halos };
}

export function clearFires({ fires }: LandState): void {
  // The halos stay in the group, hidden, and serve the next battle.
  fires.burning = [];
  for (const halo of fires.halos) halo.visible = false;
}

export const mostFires = ({ ctx }: LandState): number => MOST[ctx.tier()];

/** Lights a fire for some seconds, or keeps it going. The one that ends soonest makes room for a new one. */
export function ignite(l: LandState, { u, b, p }: FireTarget, t: number, seconds: number, power = 1): void {
  const { fires } = l;
  // A fire on a bare spot has neither squad nor building, so it matches nothing here and is lit as
  // a new one.
  const known = fires.burning.find((one) => (u && one.u === u) || (b && one.b === b));
  if (known) {
    // Only lengthens: with 5 seconds left, a call for 3 changes nothing. The power stays as it was
    // first lit.
    known.until = Math.max(known.until, t + seconds);
    return;
  }
  // Latest end first, so that cutting the tail drops those that end soonest. On medium, four fires
  // are cut to three before the new one is added.
  fires.burning.sort((one, other) => other.until - one.until);
  fires.burning.length = Math.min(fires.burning.length, mostFires(l) - 1);
  // Cloned because the scatter on the next line writes into it and must not move the building or
  // the caller's point.
  const at = (p ?? b?.pos ?? new Vector3()).clone();
  at.set(at.x + scatter(l, 0.8), at.y, at.z + scatter(l, 0.8));
  fires.burning.push({ u, b, p: at, until: t + seconds, flameAt: t, smokeAt: t, power });
}

/**
 * Works down from a living squad to a building and then to the fixed spot. The last returns the
 * fire's own vector, so callers may read the result but not write to it.
 */
function placeOf(l: LandState, fire: Fire): Vector3 {
  const { ctx } = l;
  // The squad is forgotten for good; from then on the fire stays with its building or at its spot.
  if (fire.u && (fire.u.dead || fire.u.gone)) fire.u = undefined;
  const { u, b, p } = fire;
  if (u)
    return ctx
      .unitWorld(u)
      .clone()
      .setY(u.machine ? 0.9 : 0.5);
  // Masonry burns on its face: inside it nobody would see the flames. What has fallen burns on the ground.
  if (b?.look === 'broken') return b.pos.clone().setY(0.4);
  if (b && hasFace(b)) {
    const face = faceOf(b);
    return onFace(b, face, 0, face.depth + 0.25, 0.45 * face.high);
  }
  if (b) return b.pos.clone().setY(b.kind === 'arrow_tower' ? 3 : 1.4);
  return p;
}

function flames(l: LandState, { b }: Fire, at: Vector3, share: number): void {
  const { ctx } = l;
  const vfx = ctx.vfx();
  const big = b ? 2.4 : 1;
  const q = { x: at.x + scatter(l, 0.5), y: at.y, z: at.z + scatter(l, 0.5) };
  vfx.burst(q, b ? 2 : 1, {
    col: ctx.rnd() < 0.5 ? 0xff7a1a : 0xffc040,
    speed: 0.3 * big,
    up: (1.6 + ctx.rnd()) * (b ? 1.4 : 1),
    life: 0.45 + 0.2 * ctx.rnd(),
    size: 0.28 * share * big,
    size1: 0.05,
    grav: -0.6,
    frame: FR.soft,
    stretch: 0,
  });
  if (b && ctx.rnd() < 0.35)
    vfx.flash({ ...q, y: at.y + 0.2 }, 2.4 * share, { col: 0xff8a2a, life: 0.35, alpha: 0.45 });
  if (ctx.rnd() < 0.25)
    vfx.burst(q, 1, { col: 0xffe080, speed: 0.6, up: 2.4, life: 0.6, size: 0.04, grav: -0.4, stretch: 0 });
}

export function frameFires(l: LandState, t: number): void {
  const { ctx, fires } = l;
  const tier = ctx.tier();
  // Ended fires go first, so the time left below is above zero.
  fires.burning = fires.burning.filter(({ until }) => until > t);
  // Their size is a share of the picture's height.
  const { clientWidth, clientHeight } = ctx.overlay;
  // Narrow pictures get smaller halos: at 400 by 800 the factor is 1.1 × 400 / 800 = 0.55. The
  // inner maximum avoids dividing by a height of zero.
  const glow = (l.ctx.low() ? 0.075 : 0.09) * Math.min(1, (1.1 * clientWidth) / Math.max(1, clientHeight));
  let used = 0;
  for (const fire of fires.burning) {
    const at = placeOf(l, fire);
    // Full strength until the last 1.5 seconds, then falling: 0.75 seconds before the end it is
    // 0.5. It stops at 0.3, so a fire goes out while still visible.
    const left = clamp((fire.until - t) / DYING, 0.3, 1);
    const share = left * fire.power;
    // Only buildings get a halo; squads and spots use none up.
    const halo = fire.b && fires.halos[used];
    if (halo) {
      used++;
      // The place shifts the slower wave, so that neighbouring fires don't pulse together.
      const flicker = 0.85 + 0.15 * Math.sin(11 * t + fire.p.x) + 0.08 * Math.sin(23 * t);
      const size = glow * flicker * left;
      halo.scale.set(size, 1.25 * size, 1);
      halo.position.copy(at).setY(at.y + 0.5);
      halo.material.opacity = 0.75 * left;
    }
    if (t >= fire.flameAt) {
      // On high a full fire bursts every 0.09 seconds, a weak one every 0.225 at the slowest.
      // Counting from now means that a long pause is not made up for with a heap of bursts.
      fire.flameAt = t + FLAMES_S[tier] / Math.max(0.4, share);
      flames(l, fire, at, share);
    }
    if (t < fire.smokeAt) continue;
    fire.smokeAt = t + SMOKE_S[tier];
    const col = ctx.rnd() < 0.5 ? 0x3a3430 : 0x55504a;
    // A tower's roof would hide it.
    const up = fire.b?.kind === 'arrow_tower' ? 1.8 : 0.5;
    dust(l, { x: at.x, y: at.y + up, z: at.z }, 2, { ...SMOKE, col, size1: (fire.b ? 2.4 : 1.4) * share });
  }
  // Halos are handed out afresh from the front each frame, so those left over from ended fires
  // must be hidden here.
  for (const [i, halo] of fires.halos.entries()) halo.visible = i < used;
}
