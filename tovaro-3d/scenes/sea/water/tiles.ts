/** What the water's shader knows of the chart: how shallow it is, and where reefs break the waves. */

import { DataTexture, LinearFilter, RGBAFormat } from 'three';
import type { TileBounds } from '../../../model/types.ts';
import { distField } from '../chart/distance.ts';
import { type SeaGrid, TILE } from '../chart/grid.ts';

/** So many tiles off land the water is as deep as anywhere. */
const SLOPE = 8;

/** Shallowness by the distance to land, 0 to 255. */
const shallowAt = (away: number) => (away >= SLOPE ? 0 : Math.round(255 * (1 - away / SLOPE) ** 1.6));

interface WaterTiles {
  texture: DataTexture;
  refresh(area: TileBounds): void;
}

export function createWaterTiles(grid: SeaGrid): WaterTiles {
  const { width, height, tiles } = grid;
  // Two channels would do, but three sends parts of a picture only when it has four.
  const values = new Uint8Array(4 * width * height);
  const texture = new DataTexture(values, width, height, RGBAFormat);
  texture.magFilter = texture.minFilter = LinearFilter;
  texture.needsUpdate = true;
  // The first time it goes to the GPU as a whole, later only the rows that have changed.
  let sent = false;
  texture.onUpdate = () => {
    sent = true;
  };
  return {
    texture,
    refresh(area) {
      const { x0, y0, x1, y1 } = area;
      const wide = x1 - x0 + 1;
      const away = distField(grid, SLOPE, area);
      let changed = false;
      for (let y = y0; y <= y1; y++) {
        const row = y * width + x0;
        let other = false;
        for (let i = 0; i < wide; i++) {
          const at = 4 * (row + i);
          const shallow = shallowAt(away[(y - y0) * wide + i]!);
          const reef = tiles[row + i] === TILE.reef ? 255 : 0;
          other ||= values[at] !== shallow || values[at + 1] !== reef;
          values[at] = shallow;
          values[at + 1] = reef;
        }
        if (other && sent) texture.addUpdateRange(4 * row, 4 * wide);
        changed ||= other;
      }
      // Most of the sea is deep, as it was before it arrived.
      if (changed) texture.needsUpdate = true;
    },
  };
}
