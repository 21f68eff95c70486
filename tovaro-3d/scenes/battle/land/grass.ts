/** Grass of a field: tufts of four blades that are seen from both sides. */

import { BufferGeometry, Float32BufferAttribute } from 'three';
import { sharedShape } from '../../../core/shapes.ts';

const FOOT = [0.12, 0.24, 0.04];
const TIP = [0.46, 0.68, 0.16];
/** How each blade is turned, and how far it leans. */
const BLADES = [
  [0, 1],
  [2.1, -0.6],
  [4.2, 0.5],
  [1, 0.2],
] as const;

export const tuft = () =>
  sharedShape('tuft of grass', () => {
    const corners: number[] = [];
    const colours: number[] = [];
    for (const [turn, lean] of BLADES) {
      const point = (x: number, y: number) => [x * Math.cos(turn), y, -x * Math.sin(turn)];
      const [left, right, tip] = [point(-0.05, 0), point(0.05, 0), point(0.12 * lean, 0.32 + 0.1 * lean)];
      corners.push(...left, ...right, ...tip, ...right, ...left, ...tip);
      colours.push(...FOOT, ...FOOT, ...TIP, ...FOOT, ...FOOT, ...TIP);
    }
    return new BufferGeometry()
      .setAttribute('position', new Float32BufferAttribute(corners, 3))
      .setAttribute('color', new Float32BufferAttribute(colours, 3));
  });
