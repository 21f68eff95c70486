/** One picture of the whole city on the ground, for the farthest views. */

import {
  CanvasTexture,
  Color,
  LinearMipmapLinearFilter,
  LinearSRGBColorSpace,
  Mesh,
  MeshBasicMaterial,
  NearestFilter,
  PlaneGeometry,
} from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import type { CityContext } from '../context.ts';
import { paintTiles } from '../map-image.ts';

/** What shows all of a large city is made anew at most so often: its chunks arrive one by one. */
export const REBUILD_MS = 2500;
/** Land that has not arrived looks like far-off country; as linear light. */
export const UNKNOWN = [58, 76, 50] as const;
const DAY = new Color(0xffffff);
const NIGHT = new Color(0x6a78a8);

/** Draws colours as they are on the map. No light falls on them: they dim by themselves. */
export const createMapMaterial = (vertexColors = false) =>
  new MeshBasicMaterial({ fog: false, toneMapped: false, vertexColors });

export function dim({ color }: MeshBasicMaterial, night: number): void {
  color.lerpColors(DAY, NIGHT, night);
}

/** Whether the plane lies under what is built. */
export const isPlaneSeen = ({ overview, cam, tier }: CityContext) => overview && cam.dist > 0.75 * tier.overviewMax;

interface CityPlane {
  update(on: boolean): void;
  dispose(): void;
}

export function createCityPlane(ctx: CityContext): CityPlane {
  let plane: Mesh<PlaneGeometry, MeshBasicMaterial> | null = null;
  let painted: unknown = null;
  let paintedAt = 0;

  function paint(): CanvasTexture {
    const { canvas: tiles } = paintTiles(ctx);
    const canvas = document.createElement('canvas');
    canvas.width = tiles.width;
    canvas.height = tiles.height;
    const g = canvas.getContext('2d')!;
    g.fillStyle = `rgb(${UNKNOWN})`;
    g.fillRect(0, 0, canvas.width, canvas.height);
    g.drawImage(tiles, 0, 0);
    g.fillStyle = 'rgba(96,32,20,0.45)';
    for (const { x, y, w, h } of ctx.data.city.officials) g.fillRect(x, y, w, h);
    const texture = new CanvasTexture(canvas);
    // The map's bytes are linear light.
    texture.colorSpace = LinearSRGBColorSpace;
    texture.magFilter = NearestFilter;
    texture.minFilter = LinearMipmapLinearFilter;
    texture.anisotropy = 2;
    return texture;
  }

  return {
    update(on) {
      if (!on) {
        if (plane) plane.visible = false;
        return;
      }
      const { city } = ctx.data;
      if (!plane) {
        // Water lies lower: without a depth of its own the plane is a floor under everything.
        plane = new Mesh(new PlaneGeometry(1, 1).rotateX(-Math.PI / 2), createMapMaterial());
        plane.material.depthWrite = false;
        plane.renderOrder = -1;
        plane.name = 'city plane';
        ctx.scene.add(plane);
      }
      // Every merge of chunks yields a new model.
      if (painted !== city && (!painted || performance.now() - paintedAt > REBUILD_MS)) {
        painted = city;
        paintedAt = performance.now();
        plane.material.map?.dispose();
        plane.material.map = paint();
        plane.material.needsUpdate = true;
      }
      dim(plane.material, ctx.layers.sky.night);
      plane.scale.set(city.width, 1, city.height);
      plane.position.set(city.width / 2, -0.06, city.height / 2);
      plane.visible = true;
    },
    dispose() {
      if (plane) disposeTree(plane);
      plane = null;
    },
  };
}
