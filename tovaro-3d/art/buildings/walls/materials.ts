/** The wall's materials. They are the page's, like their programs, and serve every city that opens. */

import { DoubleSide, MeshBasicMaterial, MeshLambertMaterial } from 'three';
import { shared } from '../../../core/dispose.ts';
import { hook, inject } from '../../../core/material.ts';
import { moving } from '../../kit/moving.ts';
import { opening } from '../../kit/opening.ts';
import { brickTexture } from './brick.ts';

/** The darkness, from 0 to 1. */
export const dark = { uNight: { value: 0 } };

/** The flat faces of one chunk's walls, with and without bricks. */
export const wallMaterial = opening(
  shared(new MeshLambertMaterial({ vertexColors: true, map: shared(brickTexture()) })),
);

/** Walls in views from afar. */
export const liteMaterial = opening(shared(new MeshLambertMaterial({ vertexColors: true })));

/** Never drawn, but hit by taps. */
export const pickMaterial = shared(new MeshBasicMaterial({ visible: false }));

/**
 * Flags and flames. `aWave` is the way a corner may go, as long as its share of the motion; `aEmit` is 1 for
 * flames.
 */
export const flutterMaterial = moving(
  shared(new MeshLambertMaterial({ vertexColors: true, side: DoubleSide })),
  'citywall-anim',
  `
    vEmit = aEmit;
    float ph = position.x * 1.37 + position.z * 0.91;
    if (aEmit > 0.5) {
      float f = 0.6 * sin(uTime * 17.0 + ph * 5.0) + 0.4 * sin(uTime * 26.0 + ph * 2.0);
      transformed += aWave.y * vec3(0.025 * sin(uTime * 9.0 + ph), 0.08 * f, 0.025 * cos(uTime * 7.0 + ph));
    } else {
      float a = length(aWave);
      transformed += aWave * (0.22 * sin(uTime * 4.0 - a * 4.5 + ph) + 0.06 * sin(uTime * 9.0 - a * 7.0 + ph));
    }
  `,
);
hook(opening(flutterMaterial), 'flames', (shader) => {
  Object.assign(shader.uniforms, dark);
  shader.vertexShader = inject(
    shader.vertexShader,
    '#include <common>',
    'attribute vec3 aWave;\nattribute float aEmit;\nvarying float vEmit;',
  );
  const head = inject(shader.fragmentShader, '#include <common>', 'varying float vEmit;\nuniform float uNight;');
  shader.fragmentShader = inject(
    head,
    '#include <emissivemap_fragment>',
    // More would turn them white.
    'totalEmissiveRadiance += diffuseColor.rgb * vEmit * (0.9 + 0.2 * uNight);',
  );
});
