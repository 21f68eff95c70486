/** The shapes that only soldiers and mounts are made of; the plain ones are in core/shapes.ts. */

import {
  type BufferGeometry,
  CatmullRomCurve3,
  CylinderGeometry,
  ExtrudeGeometry,
  PlaneGeometry,
  Shape,
  SphereGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Vec3 } from '../../../core/pieces.ts';
import { sharedShape } from '../../../core/shapes.ts';

/** What a shape shows of its picture's height: scales on a narrow band keep their form with a narrow strip of it. */
export type Strip = readonly [from: number, to: number];
const ALL: Strip = [0, 1];

function cropped(shape: BufferGeometry, [from, to]: Strip): BufferGeometry {
  const uv = shape.getAttribute('uv');
  for (let i = 0; i < uv.count; i++) uv.setY(i, from + (to - from) * uv.getY(i));
  return shape;
}

/**
 * A part of the unit sphere, with angles in half turns: latitudes from `top` to `foot` (0 and 1 are the poles),
 * and `arc` of the way around with its middle at `side` (0 is the front, 0.5 is +x).
 */
export const patch = (w: number, h: number, top: number, foot: number, arc = 2, side = 0, strip = ALL) =>
  sharedShape(`patch ${w} ${h} ${top} ${foot} ${arc} ${side} ${strip}`, () => {
    const from = Math.PI * (0.5 + side - arc / 2);
    const ball = new SphereGeometry(0.5, w, h, from, Math.PI * arc, Math.PI * top, Math.PI * (foot - top));
    return cropped(ball, strip);
  });

/** The upper half of the unit sphere. */
export const dome = (w: number, h: number, strip = ALL) => patch(w, h, 0, 0.5, 2, 0, strip);

/** Height 1, with its two radii; an open one has no ends. Its seam is at the back. */
export const rod = (sides: number, top = 0.5, foot = 0.5, open = false, strip = ALL) =>
  sharedShape(`rod ${sides} ${top} ${foot} ${open} ${strip}`, () =>
    cropped(new CylinderGeometry(top, foot, 1, sides, 1, open, Math.PI), strip),
  );

/** A pointed ornament of deep gold. */
export const spike = (sides = 5) => rod(sides, 0, 0.5, false, [0, 0.3]);

/** A disc that faces +z, with its picture upright; a small one shows only a corner of it. */
export const plate = (sides: number, strip = ALL) =>
  sharedShape(`plate ${sides} ${strip}`, () => {
    const disc = new CylinderGeometry(0.5, 0.5, 1, sides).rotateY(Math.PI / 2).rotateX(Math.PI / 2);
    const uv = disc.getAttribute('uv');
    for (let i = 0; i < uv.count; i++) uv.setX(i, uv.getX(i) * (strip[1] - strip[0]));
    return cropped(disc, strip);
  });

/** A round band along a smooth curve. */
export const hose = (points: readonly Vec3[], radius: number, segments: number, sides: number) =>
  sharedShape(`hose ${points.flat()} ${radius} ${segments} ${sides}`, () => {
    const curve = new CatmullRomCurve3(points.map((point) => new Vector3(...point)));
    return new TubeGeometry(curve, segments, radius, sides);
  });

/**
 * Hanging cloth, facing +z and seen from both sides: narrow at the top, with folds that deepen downwards and a hem
 * that sweeps back.
 */
export const capeGeo = (w: number, h: number, folds: number, segX: number, segY: number) =>
  sharedShape(`cape ${w} ${h} ${folds} ${segX} ${segY}`, () => {
    const front = new PlaneGeometry(1, 1, segX, segY);
    const places = front.getAttribute('position');
    for (let i = 0; i < places.count; i++) {
      const x = places.getX(i);
      const t = 0.5 - places.getY(i);
      const fold = 0.035 * (0.3 + t) * Math.sin((x + 0.5) * Math.PI * folds);
      places.setXYZ(i, x * w * (0.7 + 0.5 * t), (0.5 - t) * h, fold - 0.12 * t * t);
    }
    front.computeVertexNormals();
    const back = front.clone().translate(0, 0, -0.006);
    (back.index!.array as Uint16Array).reverse();
    const normals = back.getAttribute('normal').array as Float32Array;
    for (let i = 0; i < normals.length; i++) normals[i]! *= -1;
    return mergeGeometries([front, back]);
  });

/** Such cloth around a round back. */
export const cloak = (w: number, h: number, folds: number, segX: number, segY: number) =>
  sharedShape(`cloak ${w} ${h} ${folds} ${segX} ${segY}`, () => {
    const cloth = capeGeo(w, h, folds, segX, segY).clone();
    const places = cloth.getAttribute('position');
    for (let i = 0; i < places.count; i++) {
      const t = 0.5 - places.getY(i) / h;
      places.setZ(i, places.getZ(i) + (2.2 - 1.7 * t) * places.getX(i) ** 2);
    }
    return cloth;
  });

/** A curved sword's, of length 1 from its guard at the origin, with the edge towards +x. */
export const blade = () =>
  sharedShape('sabre', () => {
    const outline = new Shape();
    outline.moveTo(0, 0);
    outline.lineTo(0.07, 0);
    outline.quadraticCurveTo(0.13, 0.5, 0.05, 0.95);
    outline.lineTo(0, 1);
    outline.quadraticCurveTo(0.02, 0.5, -0.03, 0);
    outline.lineTo(0, 0);
    const flat = { depth: 0.015, bevelEnabled: false, curveSegments: 6 };
    return new ExtrudeGeometry(outline, flat).translate(-0.02, 0, -0.0075);
  });
