/** Rain around the point the camera looks at. The streaks fall in the vertex shader. */

import { BufferAttribute, BufferGeometry, LineBasicMaterial, LineSegments, type Vector3 } from 'three';
import { hook, inject } from '../../core/material.ts';

/** Height of the field of rain; a streak that reaches the ground starts again at the top. */
const HEIGHT = 14;

interface Rain {
  lines: LineSegments;
  /** Wetness 0 to 1 is how dense the rain looks; `speed` is how far it falls in a second. */
  update(at: Vector3, wet: number, speed: number, dt: number): void;
  dispose(): void;
}

export function createRain(streaks: number): Rain {
  const points = new Float32Array(streaks * 6);
  const ends = new Float32Array(streaks * 2);
  for (let i = 0; i < streaks; i++) {
    const seed = [40 * Math.random() - 20, HEIGHT * Math.random(), 40 * Math.random() - 20];
    points.set([...seed, ...seed], i * 6);
    ends[i * 2 + 1] = 1;
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(points, 3));
  geometry.setAttribute('aEnd', new BufferAttribute(ends, 1));
  const fallen = { value: 0 };
  const material = new LineBasicMaterial({ color: 0xc8d8e8, transparent: true, opacity: 0, depthWrite: false });
  hook(material, 'quilRain', (shader) => {
    shader.uniforms.uFallen = fallen;
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <common>',
      'attribute float aEnd;\nuniform float uFallen;',
    );
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <begin_vertex>',
      `transformed.y = mod(transformed.y - uFallen, ${HEIGHT.toFixed(1)});\ntransformed.xy += vec2(0.04, 0.45) * aEnd;`,
    );
  });
  const lines = new LineSegments(geometry, material);
  lines.frustumCulled = false;
  lines.visible = false;
  return {
    lines,
    update(at, wet, speed, dt) {
      lines.visible = wet > 0.05;
      if (!lines.visible) return;
      lines.position.set(at.x, 0, at.z);
      material.opacity = 0.45 * wet;
      fallen.value = (fallen.value + speed * dt) % HEIGHT;
    },
    dispose() {
      lines.removeFromParent();
      geometry.dispose();
      material.dispose();
    },
  };
}
