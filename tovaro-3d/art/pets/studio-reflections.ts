/**
 * What polished pets reflect: a dim room with a few soft windows. Three would render a room and blur it step by
 * step, which takes weak phones longer than all the rest of a picture. Blurred round lights are round lights too,
 * so every step is written down here at once.
 */

import { CompressedCubeTexture, DataUtils, HalfFloatType, Vector3 } from 'three';
import type { Vec3 } from '../../core/pieces.ts';

const SIZE = 64;
/** The light of the room at its middle, and how much more comes from above. */
const ROOM = 0.17;
const SKY = 0.07;

/** Direction, brightness and sharpness of each window. */
const WINDOWS: [towards: Vec3, light: number, sharpness: number][] = [
  [[-0.3, 0.55, 0.8], 3.5, 26],
  [[0.9, 0.5, 0.25], 2, 18],
  [[-0.95, 0.5, -0.2], 2, 18],
  [[0.3, 0.6, -0.75], 2.5, 22],
  [[0, 1, -0.2], 0.5, 12],
];

/** The six sides of a cube: what its columns and rows run along, and where it lies. */
const SIDES: [right: Vec3, down: Vec3, out: Vec3][] = [
  [
    [0, 0, -1],
    [0, -1, 0],
    [1, 0, 0],
  ],
  [
    [0, 0, 1],
    [0, -1, 0],
    [-1, 0, 0],
  ],
  [
    [1, 0, 0],
    [0, 0, 1],
    [0, 1, 0],
  ],
  [
    [1, 0, 0],
    [0, 0, -1],
    [0, -1, 0],
  ],
  [
    [1, 0, 0],
    [0, -1, 0],
    [0, 0, 1],
  ],
  [
    [-1, 0, 0],
    [0, -1, 0],
    [0, 0, -1],
  ],
];

/** The lights as a surface sees them that blurs its reflections to this sharpness. */
function seenThrough(blur: number) {
  return WINDOWS.map(([towards, light, sharpness]) => {
    const wider = (sharpness * blur) / (sharpness + blur);
    return { towards: new Vector3(...towards).normalize(), light: (light * wider) / sharpness, sharpness: wider };
  });
}

function paint(side: (typeof SIDES)[number], size: number, blur: number): Uint16Array {
  const [right, down, out] = side.map((axis) => new Vector3(...axis)) as [Vector3, Vector3, Vector3];
  const lights = seenThrough(blur);
  const pixels = new Uint16Array(size * size * 4).fill(DataUtils.toHalfFloat(1));
  const direction = new Vector3();
  for (let i = 0; i < size * size; i++) {
    const u = (2 * (i % size) + 1) / size - 1;
    const v = (2 * Math.floor(i / size) + 1) / size - 1;
    direction.copy(out).addScaledVector(right, u).addScaledVector(down, v).normalize();
    let sum = ROOM + SKY * direction.y;
    for (const { towards, light, sharpness } of lights)
      sum += light * Math.exp(sharpness * (direction.dot(towards) - 1));
    pixels.fill(DataUtils.toHalfFloat(sum), i * 4, i * 4 + 3);
  }
  return pixels;
}

/** Sharp at its first level, and as a surface of full roughness sees it at its last. */
export function studioReflections(): CompressedCubeTexture {
  const levels = Math.log2(SIZE);
  const images = SIDES.map((side) => ({
    width: SIZE,
    height: SIZE,
    mipmaps: Array.from({ length: levels + 1 }, (_, level) => {
      const size = SIZE >> level;
      const roughness = 1 - Math.sqrt(1 - level / levels);
      // The last level also tells how much light falls on a surface from all around.
      return { data: paint(side, size, Math.max(2, 0.5 / (roughness ** 4 + 1e-4))), width: size, height: size };
    }),
  }));
  const texture = new CompressedCubeTexture(images, undefined, HalfFloatType);
  texture.isPMREMTexture = true;
  texture.needsUpdate = true;
  return texture;
}
