/** Crowns: a beaded band with eight leaves and a ring of stones; the higher ones close over the head. */

import {
  AdditiveBlending,
  DoubleSide,
  Group,
  LatheGeometry,
  type Material,
  MeshBasicMaterial,
  Shape,
  Vector2,
} from 'three';
import { lookup } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { scaledKit } from '../bake-kit.ts';
import { moveWith } from '../joints.ts';
import { flattenTuft } from '../sprite/build.ts';
import { band, blob, plate, put, ring, skirt, softBox, star, stone } from '../sprite/forms.ts';
import type { BuilderKit, CrownId } from '../types.ts';
import { CROWNS, type CrownStyle } from './styles.ts';

const { PI, sin, cos } = Math;
/** How much smaller than it is built a crown sits on a pet. */
const SEEN = 0.4;
/**
 * Lays a ring down, so that it runs around the crown's upright axis.
 */
const FLAT: Vec3 = [PI / 2, 0, 0];
/**
 * Pairs of radius and height, from the lower lip to the upper; `addBand` turns them about the y
 * axis. The waist of 0.43 is the narrowest place, and the velvet has to fit inside it.
 */
const PROFILE = [
  [0.46, -0.15],
  [0.48, -0.13],
  [0.45, -0.1],
  [0.43, 0],
  [0.44, 0.1],
  [0.47, 0.14],
  [0.45, 0.15],
] as const;

interface Workshop {
  kit: BuilderKit;
  id: CrownId;
  style: CrownStyle;
  crown: Group;
  metal: Material;
  trim: Material;
  gem(color: number, strength?: number): Material;
}

/**
 * The finish is spread after `clearcoat: 1`, so `polished` lowers it to 0.8, while the two named
 * finishes set none and keep 1.
 */
function workshop(kit: BuilderKit, id: CrownId): Workshop {
  const style = CROWNS[id];
  const finishes = {
    purplegold: { roughness: 0.18, metalness: 0.35, clearcoatRoughness: 0.05, envMapIntensity: 1.4, iridescence: 0.5 },
    black: { roughness: 0.12, metalness: 0.8, clearcoatRoughness: 0.04, envMapIntensity: 1.6 },
  };
  const polished = { roughness: 0.1, metalness: 1, clearcoat: 0.8, envMapIntensity: 1.7 };
  const gems = new Map<string, Material>();
  return {
    kit,
    id,
    style,
    crown: new Group(),
    metal: kit.finish({ color: style.band, clearcoat: 1, ...lookup(finishes, id, polished) }),
    trim: kit.finish({ color: style.trim, roughness: 0.08, metalness: 1, clearcoat: 1, envMapIntensity: 1.8 }),
    // One material per colour and strength within a crown, so stones that match share it, and a
    // change to one shows on all of them.
    gem(color, strength = 1) {
      const key = `${color} ${strength}`;
      let material = gems.get(key);
      if (!material) {
        material = kit.finish({
          color,
          roughness: 0.02,
          clearcoat: 1,
          envMapIntensity: 2.2,
          emissive: color,
          emissiveIntensity: 0.35 * strength,
          ior: 2.2,
        });
        gems.set(key, material);
      }
      return material;
    },
  };
}

/**
 * Angle 0 lies at +x and a quarter turn at +z.
 */
const around = (angle: number, radius: number, y: number): Vec3 => [radius * cos(angle), y, radius * sin(angle)];

function addBand({ kit, crown, metal, trim }: Workshop): void {
  const edges = kit.edges(0.46);
  // The edge count belongs in the key, as kits of other detail need another hoop. On the high tier
  // the scaled radius is 0.46 * 0.4 = 0.184, which gives round(46 * 0.429) = 20 edges.
  const hoop = kit.shape(`crown band ${edges}`, () => {
    const points = PROFILE.map(([radius, y]) => new Vector2(radius, y));
    return new LatheGeometry(points, edges);
  });
  put(crown, hoop, metal);
  for (const [y, radius] of [
    [-0.135, 0.485],
    [0.135, 0.47],
  ] as const) {
    put(crown, ring(kit, radius, 0.022), trim, [0, y, 0], 1, FLAT);
    for (let i = 0; i < 36; i++) blob(kit, crown, trim, 0.016, around((i * PI) / 18, radius + 0.02, y));
  }
}

/**
 * The foot lies on y = 0 and the tip at 0.32, so a scaled leaf grows upwards from the band.
 */
function leafOutline(): Shape {
  const leaf = new Shape();
  leaf.moveTo(-0.11, 0);
  leaf.bezierCurveTo(-0.11, 0.12, -0.03, 0.2, 0, 0.32);
  leaf.bezierCurveTo(0.03, 0.2, 0.11, 0.12, 0.11, 0);
  leaf.closePath();
  return leaf;
}

/** Eight leaves, tall and short in turn, each with a rim, a stone and a ball on its tip. */
function addLeaves({ kit, crown, style, metal, trim, gem }: Workshop): void {
  const leaf = plate(kit, 'leaf', leafOutline, 0.025, { size: 0.012, steps: 1 });
  const { gems } = style;
  for (let i = 0; i < 8; i++) {
    // The first leaf, a tall one, stands at -z, over the big stone that `addStones` sets there.
    const angle = (i * PI) / 4 - PI / 2;
    const tall = i % 2 === 0;
    const size = tall ? 1.15 : 0.75;
    const turn: Vec3 = [0, -angle - PI / 2, 0];
    put(crown, leaf, metal, around(angle, 0.455, 0.14), size, turn);
    // The same leaf again, wider and taller but flatter, so that it shows as a rim past the edge
    // of the metal one.
    put(crown, leaf, trim, around(angle, 0.445, 0.14), [1.08 * size, 1.05 * size, 0.4 * size], turn);
    // Sits 0.03 above the tip: a tall leaf ends at 0.14 + 0.32 * 1.15 = 0.508, its ball is at
    // 0.538.
    blob(kit, crown, tall ? gem(gems[0]!, 1.2) : trim, tall ? 0.045 : 0.03, around(angle, 0.46, 0.17 + 0.32 * size));
    // Wraps around the list, which must hold at least one colour.
    const color = gems[(i + 1) % gems.length]!;
    put(crown, stone(kit), gem(color), around(angle, 0.475, 0.14 + 0.12 * size), 0.035, [0, -angle, 0]);
  }
}

function addStones({ kit, crown, style, trim, gem }: Workshop): void {
  const { tier, gems, top } = style;
  const count = tier >= 4 ? 16 : 8;
  for (let i = 0; i < count; i++) {
    const angle = (2 * PI * i) / count;
    // Turns a part's own z axis away from the middle of the crown.
    const outward: Vec3 = [0, PI / 2 - angle, 0];
    const large = tier >= 4 || i % 2 === 0;
    if (large) put(crown, ring(kit, 0.05, 0.012), trim, around(angle, 0.445, 0), 1, outward);
    const size = large ? 0.045 : 0.028;
    const material = gem(gems[i % gems.length]!, tier >= 5 ? 1.8 : 1);
    put(crown, stone(kit, tier >= 4 ? size : 0), material, around(angle, 0.46, 0), [size, size, 0.6 * size], outward);
  }
  put(crown, stone(kit, 0.1), gem(top, 1.6), [0, 0, -0.48], [0.085, 0.115, 0.055]);
}

function addArches({ kit, id, crown, trim, gem }: Workshop): void {
  const pearl = id === 'black' ? gem(0xff1f3d, 1.2) : trim;
  // Half a hoop; four of them, an eighth of a turn apart, meet the band in eight places.
  const arch = ring(kit, 0.43, 0.022, PI);
  for (let i = 0; i < 4; i++) {
    const turn = (i * PI) / 4;
    put(crown, arch, trim, [0, 0.14, 0], [1, 0.9, 1], [0, turn, 0]);
    // The ends, 0 and 8, are left out because they lie on the band. At 4 all arches cross, at
    // height 0.14 + 0.387 = 0.527, and the ball at 0.58 covers the pearls there.
    for (let j = 1; j < 8; j++) {
      const t = (j * PI) / 8;
      const out = 0.43 * cos(t);
      // Follows the arch by hand: 0.387 is 0.43 times the arch's stretch of 0.9, and the minus on
      // z matches a turn about y.
      blob(kit, crown, pearl, 0.017, [out * cos(turn), 0.14 + 0.387 * sin(t), -out * sin(turn)]);
    }
  }
  blob(kit, crown, id === 'diamond' ? gem(0xffffff, 1.5) : trim, 0.075, [0, 0.58, 0]);
  if (id === 'purplegold') {
    put(crown, star(kit, 0.11, 0.045, 0.03, { size: 0.012, steps: 3 }), trim, [0, 0.74, -0.02]);
    return;
  }
  put(crown, softBox(kit, 0.035, 0.2, 0.035, 0.012), trim, [0, 0.74, 0]);
  put(crown, softBox(kit, 0.14, 0.035, 0.035, 0.012), trim, [0, 0.76, 0]);
}

/** A faint red flame around the band. It would be a solid tube on a pet that is baked into plain colours. */
function addFlame({ kit, crown }: Workshop): void {
  // The baking kit of `kitFor` has its effects off, so its black crown goes without.
  if (!kit.effects) return;
  const flame = new MeshBasicMaterial({
    color: 0xff1f3d,
    transparent: true,
    opacity: 0.16,
    side: DoubleSide,
    depthWrite: false,
    blending: AdditiveBlending,
  });
  put(crown, skirt(kit, 0.5, 0.56, 0.5), kit.track(flame), [0, 0.2, 0]);
}

export function buildCrown(pets: BuilderKit, id: CrownId): Group {
  // Scaling the kit lowers only the number of edges; sizes and places below stay in the crown's
  // own units.
  const shop = workshop(scaledKit(pets, SEEN), id);
  const { kit, crown, style } = shop;
  addBand(shop);
  addLeaves(shop);
  addStones(shop);
  if (style.tier >= 3) addArches(shop);
  if (style.tier >= 4) {
    const velvet = kit.finish({
      color: style.velvet,
      roughness: 0.9,
      sheen: 1,
      sheenColor: 0xffffff,
      sheenRoughness: 0.4,
    });
    // The cushion's radius of 0.41 stays within the band's 0.43, and its top, 0.1 + 0.328 = 0.428,
    // under the crossing of the arches.
    put(crown, band(kit, 0, PI / 2, 0.41), velvet, [0, 0.1, 0], [0.41, 0.328, 0.41]);
  }
  if (id === 'black') addFlame(shop);
  return crown;
}

/** Sets a crown on a head: the sprite's body, or the mount of a dressed dragon. */
export function wearCrown(crown: Group, head: Group): void {
  crown.scale.setScalar(0.62);
  crown.position.set(0, 1.84, -0.05);
  crown.rotation.x = -0.12;
  flattenTuft(head);
  // The joint named here is what `piecesOf` hands down to every mesh of the crown, so that it
  // moves as one.
  head.add(moveWith('crest', crown));
}
