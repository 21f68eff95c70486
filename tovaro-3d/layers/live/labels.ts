/**
 * Plates and boards over the live world. Each is painted when what it shows changes, and all are drawn with one call:
 *
 *     labels.begin(); // in every frame
 *     labels.show(NAME_PLATE, { name, time }, x, y, z);
 *     labels.end(camera);
 */

import {
  type Camera,
  DataArrayTexture,
  LinearFilter,
  Matrix4,
  PlaneGeometry,
  ShaderMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { InstancePool } from '../../core/instances.ts';
import type { Painter } from '../../core/label.ts';
import { onLang } from '../../services/text/text.ts';

export interface LabelKind<T extends object> {
  name: string;
  /** The pixels that `paint` fills: at most four times as wide as high, or they shrink. */
  width: number;
  height: number;
  /** Its height in tiles. */
  size: number;
  /** Those of a higher order lie over the others. */
  order: number;
  /** Farther away than this many tiles, usually 24, it keeps its size on the screen. */
  steady?: number;
  /** Hidden by what stands in front of it. */
  depthTest?: boolean;
  /** Its middle is where it is shown, not its foot. */
  centred?: boolean;
  paint: Painter<T>;
}

export interface Labels {
  /** Belongs into the scene. */
  mesh: InstancePool['mesh'];
  begin(): void;
  /** The words are plain data: the label is painted anew when they differ. */
  show<T extends object>(kind: LabelKind<T>, words: T, x: number, y: number, z: number, look?: LabelLook): void;
  end(camera: Camera): void;
  dispose(): void;
}

export interface LabelLook {
  scale?: number;
  opacity?: number;
  /** How many of its heights it hangs over its place. */
  lift?: number;
}

const WIDTH = 256;
const HEIGHT = 64;
const BYTES = 4 * WIDTH * HEIGHT;
const FIRST_ROOM = 32;

/** The painted labels, in the layers of one texture: a changed one is sent to the GPU by itself. */
class Pictures {
  texture = pictures(new Uint8Array(BYTES * FIRST_ROOM));
  /** From the longest unused to the last used. */
  private readonly known = new Map<string, { layer: number; frame: number }>();
  private readonly g = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT }).getContext(
    '2d',
    { willReadFrequently: true },
  )!;
  private frame = 0;
  private painted = 0;

  constructor(private readonly most: number) {}

  begin(): void {
    this.frame++;
    this.painted = 0;
  }

  layerOf<T extends object>(kind: LabelKind<T>, words: T): number | undefined {
    const key = kind.name + JSON.stringify(words);
    let picture = this.known.get(key);
    if (!picture) {
      if (this.painted++ >= this.most) return undefined;
      picture = { layer: this.paint(kind, words, this.room()), frame: 0 };
    }
    picture.frame = this.frame;
    this.known.delete(key);
    this.known.set(key, picture);
    return picture.layer;
  }

  forget(): void {
    this.known.clear();
  }

  /** A free layer, or that of a label which nobody sees. */
  private room(): number {
    const { depth } = this.texture.image;
    if (this.known.size < depth) return this.known.size;
    const [key, { layer, frame }] = this.known.entries().next().value!;
    if (frame < this.frame) {
      this.known.delete(key);
      return layer;
    }
    const wider = new Uint8Array(2 * depth * BYTES);
    wider.set(this.texture.image.data as Uint8Array);
    this.texture.dispose();
    this.texture = pictures(wider);
    for (let layer = 0; layer < depth; layer++) this.texture.addLayerUpdate(layer);
    return depth;
  }

  private paint<T extends object>({ width, height, paint }: LabelKind<T>, words: T, layer: number): number {
    const { g } = this;
    const fit = fitOf(width, height);
    g.save();
    g.clearRect(0, 0, WIDTH, HEIGHT);
    g.scale(fit, fit);
    paint(g, words, width, height);
    g.restore();
    const { data } = this.texture.image;
    (data as Uint8Array).set(g.getImageData(0, 0, WIDTH, HEIGHT).data, layer * BYTES);
    this.texture.addLayerUpdate(layer);
    this.texture.needsUpdate = true;
    return layer;
  }
}

const fitOf = (width: number, height: number) => Math.min(WIDTH / width, HEIGHT / height);

function pictures(data: Uint8Array<ArrayBuffer>): DataArrayTexture {
  const texture = new DataArrayTexture(data, WIDTH, HEIGHT, data.length / BYTES);
  texture.colorSpace = SRGBColorSpace;
  texture.minFilter = texture.magFilter = LinearFilter;
  texture.needsUpdate = true;
  return texture;
}

/**
 * The diagonal of an instance's matrix holds its width, its height, and how much of that hangs below its place;
 * `aPicture` the layer, the painted share of it, and the opacity. Four samples keep small letters from crumbling.
 */
const vertexShader = `
attribute vec4 aPicture;
attribute float aFront;
varying vec3 vAt;
varying float vOpacity;
void main() {
  vAt = vec3(uv.x * aPicture.y, (1.0 - uv.y) * aPicture.z, aPicture.x);
  vOpacity = aPicture.w;
  vec4 place = viewMatrix * vec4(instanceMatrix[3].xyz, 1.0);
  place.x += position.x * instanceMatrix[0].x;
  place.y += (position.y + 0.5 - instanceMatrix[2].z) * instanceMatrix[1].y;
  gl_Position = projectionMatrix * place;
  if (aFront > 0.5) gl_Position.z = -0.9999 * gl_Position.w;
}`;
const fragmentShader = `
precision highp sampler2DArray;
uniform sampler2DArray pictures;
varying vec3 vAt;
varying float vOpacity;
void main() {
  vec2 a = 0.25 * dFdx(vAt.xy);
  vec2 b = 0.25 * dFdy(vAt.xy);
  gl_FragColor = 0.25 * (
    texture(pictures, vec3(vAt.xy + a + b, vAt.z)) + texture(pictures, vec3(vAt.xy + a - b, vAt.z)) +
    texture(pictures, vec3(vAt.xy - a + b, vAt.z)) + texture(pictures, vec3(vAt.xy - a - b, vAt.z)));
  gl_FragColor.a *= vOpacity;
  #include <colorspace_fragment>
}`;

interface Shown extends Required<LabelLook> {
  kind: LabelKind<never>;
  layer: number;
  at: Vector3;
  distance: number;
}

/** `mostNew` labels are painted in one frame: the others show a moment later. */
export function createLabels(mostNew = Number.POSITIVE_INFINITY): Labels {
  const pictures = new Pictures(mostNew);
  const uniforms = { pictures: { value: pictures.texture } };
  const material = new ShaderMaterial({ uniforms, vertexShader, fragmentShader, transparent: true, depthWrite: false });
  material.name = 'labels';
  const pool = new InstancePool(new PlaneGeometry(1, 1), material, { extra: { aPicture: 4, aFront: 1 } });
  pool.mesh.renderOrder = 18;
  const stop = onLang(() => pictures.forget());
  const eye = new Vector3();
  const place = new Matrix4();
  let shown: Shown[] = [];

  return {
    mesh: pool.mesh,
    begin() {
      shown = [];
      pictures.begin();
    },
    show(kind, words, x, y, z, { scale = 1, opacity = 1, lift = 0 } = {}) {
      const layer = pictures.layerOf(kind, words);
      if (layer !== undefined) shown.push({ kind, layer, at: new Vector3(x, y, z), distance: 0, scale, opacity, lift });
    },
    end(camera) {
      uniforms.pictures.value = pictures.texture;
      eye.setFromMatrixPosition(camera.matrixWorld);
      for (const label of shown) label.distance = eye.distanceTo(label.at);
      shown.sort((a, b) => a.kind.order - b.kind.order || b.distance - a.distance);
      pool.begin();
      for (const { kind, layer, at, distance, scale, opacity, lift } of shown) {
        const { width, height, size, steady = 24, depthTest = false, centred = false } = kind;
        const high = size * scale * Math.max(1, distance / steady);
        place.makeScale((high * width) / height, high, (centred ? 0.5 : 0) - lift).setPosition(at);
        const fit = fitOf(width, height);
        const share = [(width * fit) / WIDTH, (height * fit) / HEIGHT] as const;
        pool.push(place, undefined, [layer, ...share, opacity, depthTest ? 0 : 1]);
      }
      pool.end();
    },
    dispose() {
      stop();
      pool.dispose();
      pool.mesh.geometry.dispose();
      material.dispose();
      pictures.texture.dispose();
    },
  };
}
