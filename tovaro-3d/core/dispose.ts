/** Who frees what on the GPU: everything below a root, except what is marked as shared. */

import { BufferGeometry, type Material, type Object3D, type Skeleton, type Texture } from 'three';

type Resource = BufferGeometry | Material | Texture;

/** Marks what outlives a scene (page-wide caches): `disposeTree` leaves it alone. */
export function shared<R extends Resource>(resource: R): R {
  resource.userData.shared = true;
  return resource;
}

export function isShared(resource: Resource): boolean {
  const { shared, quilKeep } = resource.userData;
  // Pictures that were baked on the GPU, and exist nowhere else, say `quilKeep`.
  return shared === true || quilKeep === true;
}

/**
 * Another geometry object over the same buffers, for instance attributes or triangles of its own. Freeing it leaves
 * the buffers to `source`, which has to outlive it.
 */
export function borrowGeometry(source: BufferGeometry, index?: number[]): BufferGeometry {
  const own = new BufferGeometry();
  const borrowed = Object.entries(source.attributes);
  for (const [name, attribute] of borrowed) own.setAttribute(name, attribute);
  own.setIndex(index ?? source.index);
  own.boundingBox = source.boundingBox;
  own.boundingSphere = source.boundingSphere;
  // Heard before the renderer's own listener, which frees every buffer it still finds.
  own.addEventListener('dispose', () => {
    for (const [name] of borrowed) own.deleteAttribute(name);
    if (!index) own.setIndex(null);
  });
  return own;
}

function isTexture(value: unknown): value is Texture {
  return typeof value === 'object' && value !== null && (value as Texture).isTexture === true;
}

/** Frees a material and its textures, unless shared. */
export function disposeMaterial(material: Material): void {
  if (isShared(material)) return;
  for (const value of Object.values(material)) if (isTexture(value) && !isShared(value)) value.dispose();
  const { uniforms } = material as Material & { uniforms?: Record<string, { value: unknown }> };
  for (const uniform of Object.values(uniforms ?? {}))
    if (isTexture(uniform.value) && !isShared(uniform.value)) uniform.value.dispose();
  material.dispose();
}

interface Drawn extends Omit<Object3D, 'dispose'> {
  isSprite?: boolean;
  isInstancedMesh?: boolean;
  isBatchedMesh?: boolean;
  geometry?: BufferGeometry;
  material?: Material | Material[];
  skeleton?: Skeleton;
  dispose?: () => void;
}

/**
 * Frees all that hangs below `root`, the root included: geometries, materials, textures, and the instance
 * buffers and bone textures that only their own objects know of. Takes the root out of its parent.
 */
export function disposeTree(root: Object3D): void {
  root.removeFromParent();
  root.traverse((object: Drawn) => {
    // All sprites of a page draw one geometry of three's own.
    if (object.geometry && !object.isSprite && !isShared(object.geometry)) object.geometry.dispose();
    for (const material of [object.material ?? []].flat()) disposeMaterial(material);
    for (const extra of [object.customDepthMaterial, object.customDistanceMaterial]) if (extra) disposeMaterial(extra);
    object.skeleton?.dispose();
    if (object.isInstancedMesh || object.isBatchedMesh || (object as { isLight?: boolean }).isLight) object.dispose?.();
  });
}
