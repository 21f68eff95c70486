/** Unit shapes, made once for the page. Everything built of pieces is a scaled and turned one of these. */

import {
  BoxGeometry,
  type BufferGeometry,
  CircleGeometry,
  ConeGeometry,
  CylinderGeometry,
  DodecahedronGeometry,
  Float32BufferAttribute,
  IcosahedronGeometry,
  OctahedronGeometry,
  PlaneGeometry,
  SphereGeometry,
  TetrahedronGeometry,
  TorusGeometry,
} from 'three';
import { shared } from './dispose.ts';

const cache = new Map<string, BufferGeometry>();

/** A geometry made at the first call with this key and shared from then on. */
export function sharedShape(key: string, make: () => BufferGeometry): BufferGeometry {
  let shape = cache.get(key);
  if (!shape) {
    shape = shared(make());
    cache.set(key, shape);
  }
  return shape;
}

/** Edge 1, around the origin. */
export const box = () => sharedShape('box', () => new BoxGeometry(1, 1, 1));

/**
 * Radius 0.5, height 1, around the origin. `top` scales the upper radius. Few-sided ones stand with a
 * corner on the axes; `turned` puts the faces there instead.
 */
export const cylinder = (segments = 8, top = 1, turned = false) =>
  sharedShape(`cylinder ${segments} ${top} ${turned}`, () =>
    turn(new CylinderGeometry(0.5 * top, 0.5, 1, segments), segments, turned),
  );

/** Radius 0.5, height 1, around the origin; four segments make a pyramid. */
export const cone = (segments = 7, turned = false) =>
  sharedShape(`cone ${segments} ${turned}`, () => turn(new ConeGeometry(0.5, 1, segments), segments, turned));

/** Flat faces on a round base, radius 0.5, height 1, around the origin; open below. */
export const peak = (segments = 7) =>
  sharedShape(`peak ${segments}`, () => faceted(new ConeGeometry(0.5, 1, segments, 1, true)));

/** Flat faces on a square base of edge 1, height 1, around the origin; open below. */
export const pyramid = () =>
  sharedShape('pyramid', () => faceted(new ConeGeometry(Math.SQRT1_2, 1, 4, 1, true).rotateY(Math.PI / 4)));

/** Radius 0.5. */
export const sphere = (segments = 8, rings = Math.max(2, Math.round(segments * 0.75))) =>
  sharedShape(`sphere ${segments} ${rings}`, () => new SphereGeometry(0.5, segments, rings));

/** A solid of 4, 8, 12 or 20 faces, radius 0.5; 12 is the town's rock. */
export const solid = (faces: 4 | 8 | 12 | 20 = 12) =>
  sharedShape(`solid ${faces}`, () => {
    if (faces === 4) return new TetrahedronGeometry(0.5);
    if (faces === 8) return new OctahedronGeometry(0.5);
    return faces === 12 ? new DodecahedronGeometry(0.5) : new IcosahedronGeometry(0.5);
  });

/** Radius 0.5 to the middle of the tube, lying in the xy plane. */
export const ring = (tube = 0.1, around = 16, sides = 6, arc = 2 * Math.PI) =>
  sharedShape(`ring ${tube} ${around} ${sides} ${arc}`, () => new TorusGeometry(0.5, tube, sides, around, arc));

/** Edge 1, facing +z; `flat` lays it down facing up. */
export const plane = (flat = false) =>
  sharedShape(`plane ${flat}`, () => {
    const sheet = new PlaneGeometry(1, 1);
    return flat ? sheet.rotateX(-Math.PI / 2) : sheet;
  });

/** Radius 0.5, facing +z; `flat` lays it down facing up. */
export const disc = (segments = 16, flat = false) =>
  sharedShape(`disc ${segments} ${flat}`, () => {
    const sheet = new CircleGeometry(0.5, segments);
    return flat ? sheet.rotateX(-Math.PI / 2) : sheet;
  });

/** A lying disc of warm light: what shines in its colour fades from the middle to the rim. */
export const lightPool = () =>
  sharedShape('light pool', () => {
    const sheet = new CircleGeometry(0.5, 12).rotateX(-Math.PI / 2);
    const rim = Array.from({ length: sheet.attributes.position!.count - 1 }, () => [1, 1, 1, 0]);
    return sheet.setAttribute('color', new Float32BufferAttribute([[1, 0.86, 0.66, 1], ...rim].flat(), 4));
  });

function faceted(smooth: BufferGeometry): BufferGeometry {
  const shape = smooth.toNonIndexed();
  shape.computeVertexNormals();
  return shape;
}

function turn(shape: BufferGeometry, segments: number, turned: boolean): BufferGeometry {
  return turned ? shape.rotateY(Math.PI / segments) : shape;
}
