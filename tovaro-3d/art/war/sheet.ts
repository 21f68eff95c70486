/** Models side by side in rows, for the gallery: every kind, level and look in one picture. */

import { Box3, Group, type Object3D, Vector3 } from 'three';

/** Rows run from the front to the back, so that the low ones should come first. */
export function sheet(rows: readonly (readonly Object3D[])[], gap = 0.8): Group {
  const stand = new Group();
  let z = 0;
  for (const row of rows) {
    const boxes = row.map((model) => new Box3().setFromObject(model));
    const sizes = boxes.map((box) => box.getSize(new Vector3()));
    const width = sizes.reduce((sum, { x }) => sum + x + gap, -gap);
    const depth = Math.max(...sizes.map((size) => size.z));
    let x = -width / 2;
    for (const [i, model] of row.entries()) {
      model.position.x += x - boxes[i]!.min.x;
      model.position.z += z - depth / 2 - (boxes[i]!.min.z + boxes[i]!.max.z) / 2;
      x += sizes[i]!.x + gap;
      stand.add(model);
    }
    z -= depth + gap;
  }
  for (const model of stand.children) model.position.z -= (z + gap) / 2;
  return stand;
}
