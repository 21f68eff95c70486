/** A ring that spreads from where the player has tapped water or land. */

import { Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import { sharedShape } from '../../../core/shapes.ts';
import type { SeaContext } from '../context.ts';
import { surfH } from '../land/ground.ts';
import type { SeaTap } from './tap.ts';

const PULSE_MS = 900;
const PULSES = 2.9;

const ring = () => sharedShape('tap ring', () => new RingGeometry(0.7, 1, 24).rotateX(-Math.PI / 2));

interface TapMarker {
  show(tap: SeaTap): void;
  update(): void;
}

export function createMarker({ stage, grid, view }: SeaContext): TapMarker {
  const material = new MeshBasicMaterial({ transparent: true, depthWrite: false, toneMapped: false });
  const mesh = new Mesh(ring(), material);
  mesh.renderOrder = 4;
  mesh.visible = false;
  stage.scene.add(mesh);
  let shownAt = 0;
  return {
    show({ kind, x, y, locked }) {
      if (kind !== 'sea' && kind !== 'land' && kind !== 'reef') return;
      // No boat gets there.
      material.color.set(kind === 'reef' || locked ? 0xff5a4a : 0xffffff);
      const ground = kind === 'land' ? Math.max(0, surfH(grid, x + 0.5, y + 0.5)) : 0;
      // Over the waves, too.
      mesh.position.set(x + 0.5, ground + 0.24, y + 0.5);
      mesh.visible = true;
      shownAt = performance.now();
    },
    update() {
      if (!mesh.visible) return;
      const pulses = (performance.now() - shownAt) / PULSE_MS;
      const share = pulses % 1;
      mesh.visible = pulses <= PULSES;
      mesh.scale.setScalar(Math.max(0.5, view.dist / 18) * 1.6 * (0.8 + 0.6 * share));
      material.opacity = 0.95 * (1 - 0.8 * share);
    },
  };
}
