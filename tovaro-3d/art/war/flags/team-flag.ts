/** A legion's flag: its emblem on its colour. All that shows one legion's flag shares one material. */

import { DoubleSide, LinearMipmapLinearFilter, MeshLambertMaterial, PlaneGeometry, type Texture } from 'three';
import { shared } from '../../../core/dispose.ts';
import { Kept } from '../../../core/kept.ts';
import { canvasTexture } from '../../../core/label.ts';
import { cssColor, lookup } from '../../../core/outside.ts';
import { sharedShape } from '../../../core/shapes.ts';
import type { Finish } from '../../kit/glow.ts';
import { moving } from '../../kit/moving.ts';
import { BANNERS } from './banners.ts';
import { drawEmblem, emblemOf } from './emblems.ts';

/** How a legion is drawn; those who follow none have a banner in place of an emblem. */
export interface TeamLook {
  color: number;
  emblem: string;
}

const WIDTH = 256;
const HEIGHT = 192;

/** Paints the flag into any picture, this wide and three quarters as high. */
export const paintFlag = (
  g: CanvasRenderingContext2D,
  { color, emblem }: TeamLook,
  x: number,
  y: number,
  width: number,
): void => paintOn(g, cssColor(color), emblem, x, y, width);

/** Paints a flag on cloth of any CSS colour: "transparent" leaves its dye to others. */
export function paintOn(
  g: CanvasRenderingContext2D,
  ground: string,
  emblem: string,
  x: number,
  y: number,
  width: number,
): void {
  g.save();
  g.translate(x, y);
  g.scale(width / WIDTH, width / WIDTH);
  const banner = lookup(BANNERS, emblem, null);
  if (banner) banner(g, ground);
  else {
    g.fillStyle = ground;
    g.fillRect(0, 0, WIDTH, HEIGHT);
    g.strokeStyle = '#e8b840';
    g.lineWidth = 14;
    g.strokeRect(7, 7, WIDTH - 14, HEIGHT - 14);
    drawEmblem(g, emblem, WIDTH / 2, HEIGHT / 2, 72);
  }
  g.restore();
}

function painted(look: TeamLook): Texture {
  const texture = canvasTexture(WIDTH, HEIGHT, (g) => paintFlag(g, look, 0, 0, WIDTH));
  // Flags are seen from far away and at a slant.
  texture.generateMipmaps = true;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.anisotropy = 4;
  return texture;
}

/**
 * How far a cloth flutters is the fourth channel of its colour; 1 for what hangs still. It is free where u is 1.
 */
const flutter = `
  float far = uv.x * (1.0 - step(0.99, color.a)) * color.a;
  float phase = 0.7 * position.x + 0.3 * position.z;
  transformed += normal * far * (sin(3.6 * uTime + phase - 6.0 * uv.x) + 0.4 * sin(5.9 * uTime + phase));
`;

function flagMaterial(look: TeamLook): MeshLambertMaterial {
  const map = shared(painted(look));
  const material = new MeshLambertMaterial({ map, vertexColors: true, side: DoubleSide, flatShading: true });
  material.name = 'team flag';
  return moving(shared(material), 'team flag', flutter);
}

/** What goes is freed. Where it still hangs it comes back by itself, and is then freed with its scene. */
function letGo(material: MeshLambertMaterial): void {
  for (const resource of [material, material.map!]) {
    delete resource.userData.shared;
    resource.dispose();
  }
}

const flags = new Kept(64, letGo);

function flagOf({ color, emblem }: TeamLook): MeshLambertMaterial {
  const look = { color, emblem: emblemOf(emblem) };
  return flags.get(`${look.color}:${look.emblem}`, () => flagMaterial(look));
}

/** The flag as a paint for a plane; `ripple` is how far its free end flutters. */
export const flagPaint = (look: TeamLook, ripple = 0): Finish => ({
  material: flagOf(look),
  tint: [1, 1, 1, ripple || 1],
});

/** Cloth of edge 1 that hangs from x = 0. */
export const cloth = () => sharedShape('team flag cloth', () => new PlaneGeometry(1, 1, 6, 1).translate(0.5, 0, 0));
