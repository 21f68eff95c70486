/** Wood grain on whatever of a ship is as brown as timber. */

import { CanvasTexture, type Material, RepeatWrapping, SRGBColorSpace } from 'three';
import { shipMaterial } from '../../art/war/ships/shapes.ts';
import { shared } from '../../core/dispose.ts';
import { derive, inject } from '../../core/material.ts';
import { MinStd } from '../../core/random.ts';

const WIDE = 128;
const HIGH = 256;

function paintGrain(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [WIDE, HIGH];
  const draw = canvas.getContext('2d')!;
  // The fixed seed gives the same grain each time. All strokes draw on one sequence, so an added
  // call of r changes everything painted after it.
  const random = new MinStd(9);
  const r = () => random.ratio();
  draw.fillStyle = '#fff';
  // The shader multiplies by this picture, so white leaves the timber's colour as it is.
  draw.fillRect(0, 0, WIDE, HIGH);
  for (let line = 0; line < 70; line++) {
    const y0 = HIGH * r();
    draw.strokeStyle = `rgba(60,30,10,${0.06 + 0.16 * r()})`;
    draw.lineWidth = 0.6 + 2 * r();
    draw.beginPath();
    // Over the full width the sine runs through 6.4, close to a whole turn of 6.28, so a line
    // nearly meets itself where the picture repeats.
    for (let x = 0; x <= WIDE; x += 8) draw.lineTo(x, y0 + 3 * Math.sin(0.05 * x + line) + 1.5 * (r() - 0.5));
    draw.stroke();
  }
  draw.strokeStyle = 'rgba(50,25,8,0.25)';
  draw.lineWidth = 1.5;
  for (let knot = 0; knot < 6; knot++) {
    draw.beginPath();
    draw.ellipse(WIDE * r(), HIGH * r(), 4 + 4 * r(), 2 + 2 * r(), 0, 0, 2 * Math.PI);
    draw.stroke();
  }
  draw.fillStyle = 'rgba(40,20,5,0.18)';
  for (let y = 32; y < HIGH; y += 32) draw.fillRect(0, y, WIDE, 1.5);
  return canvas;
}

/** The planks run along the ship, on its sides as on its decks. */
export function grainedMaterial(): { material: Material; dispose(): void } {
  const grain = new CanvasTexture(paintGrain());
  grain.colorSpace = SRGBColorSpace;
  // The shader looks the grain up by places on the ship, which run below 0 and above 1.
  grain.wrapS = grain.wrapT = RepeatWrapping;
  // All ships wear it: it outlives each of them.
  const material = shared(
    derive(shipMaterial, 'grain', (shader) => {
      shader.uniforms.uGrain = { value: grain };
      const vertex = inject(shader.vertexShader, '#include <common>', 'varying vec3 vTimber;');
      // Taken from the position before it is transformed, so the grain stays fixed to the ship as
      // it rocks.
      shader.vertexShader = inject(vertex, '#include <begin_vertex>', 'vTimber = position;');
      // The steps multiply to 0 or 1, so a colour is timber only if it passes them all. (0.5,
      // 0.35, 0.2) has hue 0.083, fullness 0.43 and lightness 0.35 and passes; grey has hue 0 and
      // fails.
      const fragment = inject(
        shader.fragmentShader,
        '#include <common>',
        `uniform sampler2D uGrain;
      varying vec3 vTimber;
      float isTimber(vec3 c) {
        float high = max(c.r, max(c.g, c.b));
        float low = min(c.r, min(c.g, c.b));
        float hue = (c.g - c.b) / max(6.0 * (high - low), 1e-4);
        float light = 0.5 * (high + low);
        float full = (high - low) / max(1.0 - abs(2.0 * light - 1.0), 1e-4);
        return step(high, c.r) * step(0.02, hue) * step(hue, 0.13) * step(0.2, full) * step(full, 0.55) * step(0.08, light) * step(light, 0.62);
      }`,
      );
      // The cross product of the two derivatives tells which way the surface faces. Where it faces
      // mostly up or down, planks lie side by side along x, elsewhere along y. The square root
      // brings the linear vertex colour roughly back to the scale on which isTimber's limits are
      // set.
      shader.fragmentShader = inject(
        fragment,
        '#include <specularmap_fragment>',
        `vec3 face = abs(cross(dFdx(vTimber), dFdy(vTimber)));
      float across = face.y > max(face.x, face.z) ? vTimber.x : vTimber.y;
      vec3 grain = texture2D(uGrain, vec2(0.9 * vTimber.z, 0.9 * across)).rgb;
      diffuseColor.rgb *= mix(vec3(1.0), grain, isTimber(sqrt(vColor.rgb)));`,
      );
    }),
  );
  return {
    material,
    dispose() {
      // Disposing of a material does not free the textures in its uniforms, so the grain goes
      // separately.
      grain.dispose();
      material.dispose();
    },
  };
}
