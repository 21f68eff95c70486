/** The sky itself: one sphere around the camera whose colours, stars and moon come from its shader. */

import { BackSide, Color, Mesh, ShaderMaterial, SphereGeometry } from 'three';

/** Opaque things are drawn in this order at last, so that the sky costs nothing where the town covers it. */
export const SKY_ORDER = 900;

interface SkyDome {
  mesh: Mesh;
  top: Color;
  horizon: Color;
  setStars(strength: number): void;
  dispose(): void;
}

const VERTEX = /* glsl */ `
varying vec3 vDirection;

void main() {
  vDirection = normalize(position);
  // As far away as anything can be.
  gl_Position = (projectionMatrix * modelViewMatrix * vec4(position, 1.0)).xyww;
}
`;

const FRAGMENT = /* glsl */ `
uniform vec3 top;
uniform vec3 hor;
uniform float stars;
varying vec3 vDirection;

float speck(vec3 v) {
  return fract(sin(dot(v, vec3(12.9898, 78.233, 45.164))) * 43758.5453);
}

void main() {
  float y = clamp(vDirection.y, -0.2, 1.0);
  vec3 color = mix(hor, top, pow(max(y, 0.0), 0.55));
  if (stars > 0.0) {
    vec3 p = vDirection * 260.0;
    vec3 cell = floor(p);
    if (speck(cell) >= 0.9955) {
      float point = 1.0 - smoothstep(0.25, 0.6, length(p - cell - 0.5));
      color += vec3(0.9, 0.95, 1.0) * stars * point * smoothstep(0.04, 0.35, y) * (0.55 + 0.45 * speck(cell + 7.0));
    }
    float moon = dot(normalize(vDirection), normalize(vec3(-0.62, 0.36, 0.70)));
    float halo = smoothstep(0.975, 1.0, moon);
    color += stars * vec3(1.0, 0.97, 0.86) * smoothstep(0.99935, 0.99965, moon);
    color += stars * vec3(0.30, 0.38, 0.62) * 0.55 * halo * halo * halo;
  }
  gl_FragColor = vec4(color, 1.0);
  #include <colorspace_fragment>
  // A dark sky has few steps from one colour to the next; a little noise hides them.
  gl_FragColor.rgb += (speck(vec3(gl_FragCoord.xy, 1.0)) - 0.5) / 255.0;
}
`;

export function createSkyDome(): SkyDome {
  const uniforms = { top: { value: new Color() }, hor: { value: new Color() }, stars: { value: 0 } };
  const material = new ShaderMaterial({
    uniforms,
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    side: BackSide,
    depthWrite: false,
    fog: false,
    toneMapped: false,
  });
  const mesh = new Mesh(new SphereGeometry(90, 24, 12), material);
  mesh.renderOrder = SKY_ORDER;
  mesh.frustumCulled = false;
  return {
    mesh,
    top: uniforms.top.value,
    horizon: uniforms.hor.value,
    setStars(strength) {
      uniforms.stars.value = strength;
    },
    dispose() {
      mesh.removeFromParent();
      mesh.geometry.dispose();
      material.dispose();
    },
  };
}
