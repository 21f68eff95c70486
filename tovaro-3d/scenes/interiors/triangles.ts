import type { BufferGeometry, Object3D } from 'three';

/** The triangles of all that is shown, instances counted one by one; for diagnostics. */
export function countTriangles(root: Object3D): number {
  let count = 0;
  root.traverseVisible((object) => {
    const mesh = object as Object3D & { isMesh?: boolean; geometry: BufferGeometry; count?: number };
    if (!mesh.isMesh) return;
    const corners = mesh.geometry.index?.count ?? mesh.geometry.getAttribute('position')?.count ?? 0;
    count += (corners / 3) * (mesh.count ?? 1);
  });
  return Math.round(count);
}
