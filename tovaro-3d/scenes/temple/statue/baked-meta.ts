/** One mesh of the baked statue. */
export interface BakedMeta {
  name: string;
  vertices: number;
  triangles: number;
  /** Bytes of positions and of indices, in this order in the data. */
  posBytes: number;
  idxBytes: number;
  /** Half the size and the middle of the box that positions count in. */
  scale: readonly [number, number, number];
  center: readonly [number, number, number];
}
