/** One mesh of the baked statue. */
export interface BakedMeta {
  name: string;
  vertices: number;
  triangles: number;
  /** Half the size and the middle of the box that positions count in. */
  scale: readonly [number, number, number];
  center: readonly [number, number, number];
}
