/**
 * Painted pictures that hang in the world and look at the camera. Each is painted when it first shows, into a layer of
 * one texture, and all are drawn with one call:
 *
 *     signs.begin(); // in every frame
 *     const picture = signs.picture(NAME, { name });
 *     if (picture) signs.hang(picture, place, { high: 0.5, below: 0, opacity: 1, front: true });
 *     signs.end();
 */

import {
  DataArrayTexture,
  LinearFilter,
  Matrix4,
  PlaneGeometry,
  ShaderMaterial,
  SRGBColorSpace,
  type Vector3Like,
} from 'three';
import { InstancePool } from '../../core/instances.ts';
import type { Painter } from '../../core/label.ts';
import { set } from '../../core/set.ts';
import { onLang } from '../../services/text/text.ts';

export interface PictureKind<T extends object> {
  name: string;
  /** The pixels that `paint` fills: in another shape than the layers' they shrink. */
  width: number;
  height: number;
  /** Words that change often: the old ones show until there is time to paint the new. */
  ticking?: readonly (keyof T)[];
  paint: Painter<T>;
}

export interface Picture {
  readonly layer: number;
  /** The last frame that showed it. */
  frame: number;
  /** The share of its width that is painted, by its middle row. */
  readonly filled: number;
  /** Its width for its height, and the shares of its layer that it takes. */
  readonly shape: number;
  readonly share: readonly [across: number, down: number];
  /** Its key without the words that change often. */
  readonly subject: string;
}

export interface Hanging {
  /** Its height in tiles, and the share of it that hangs below its place. */
  high: number;
  below: number;
  opacity: number;
  /** Nothing hides it; others are hidden by what stands in front of them, but not by what they belong to. */
  front: boolean;
}

interface SheetOptions {
  /** The size of a layer in pixels, and how many there are at first. */
  width: number;
  height: number;
  room: number;
  /** So many are painted in one frame: others come a moment later. */
  mostNew: number;
  renderOrder: number;
}

/** The layers of one texture: a changed one is sent to the GPU by itself. */
class Pictures {
  texture: DataArrayTexture;
  /** From the longest unused to the last used. */
  private readonly known = new Map<string, Picture>();
  /** The key of each subject's last picture. */
  private readonly latest = new Map<string, string>();
  private readonly g: CanvasRenderingContext2D;
  private frame = 0;
  private painted = 0;

  constructor(private readonly options: SheetOptions) {
    const { width, height, room } = options;
    const canvas = set(document.createElement('canvas'), { width, height });
    this.g = canvas.getContext('2d', { willReadFrequently: true })!;
    this.texture = this.layers(new Uint8Array(4 * width * height * room));
  }

  begin(): void {
    this.frame++;
    this.painted = 0;
  }

  of<T extends object>(kind: PictureKind<T>, words: T): Picture | undefined {
    let key = kind.name + JSON.stringify(words);
    let picture = this.known.get(key);
    if (!picture) {
      const ticks = (name: string) => kind.ticking?.includes(name as keyof T);
      const subject = kind.name + JSON.stringify(words, (name, value) => (ticks(name) ? undefined : value));
      if (this.painted < this.options.mostNew) {
        this.painted++;
        picture = this.paint(kind, words, this.room(), subject);
        this.latest.set(subject, key);
      } else {
        key = this.latest.get(subject) ?? '';
        picture = this.known.get(key);
        if (!picture) return undefined;
      }
    }
    picture.frame = this.frame;
    this.known.delete(key);
    this.known.set(key, picture);
    return picture;
  }

  forget(): void {
    this.known.clear();
    this.latest.clear();
  }

  private layers(data: Uint8Array<ArrayBuffer>): DataArrayTexture {
    const { width, height } = this.options;
    const texture = new DataArrayTexture(data, width, height, data.length / (4 * width * height));
    texture.colorSpace = SRGBColorSpace;
    texture.minFilter = texture.magFilter = LinearFilter;
    texture.needsUpdate = true;
    return texture;
  }

  /** A free layer, or that of a picture which nobody sees: those of the last frame may still be asked for in this one. */
  private room(): number {
    const { data, depth } = this.texture.image;
    if (this.known.size < depth) return this.known.size;
    const [key, { layer, frame, subject }] = this.known.entries().next().value!;
    if (frame < this.frame - 1) {
      this.known.delete(key);
      if (this.latest.get(subject) === key) this.latest.delete(subject);
      return layer;
    }
    const wider = new Uint8Array(2 * data!.byteLength);
    wider.set(data as Uint8Array);
    this.texture.dispose();
    this.texture = this.layers(wider);
    for (let layer = 0; layer < depth; layer++) this.texture.addLayerUpdate(layer);
    return depth;
  }

  private paint<T extends object>(kind: PictureKind<T>, words: T, layer: number, subject: string): Picture {
    const { g } = this;
    const { width, height } = this.options;
    const fit = Math.min(width / kind.width, height / kind.height);
    g.save();
    g.clearRect(0, 0, width, height);
    g.scale(fit, fit);
    kind.paint(g, words, kind.width, kind.height);
    g.restore();
    const pixels = g.getImageData(0, 0, width, height).data;
    (this.texture.image.data as Uint8Array).set(pixels, layer * pixels.length);
    this.texture.addLayerUpdate(layer);
    this.texture.needsUpdate = true;
    const wide = Math.round(kind.width * fit);
    const row = 4 * width * Math.floor((kind.height * fit) / 2);
    let edge = 0;
    while (edge < wide / 2 && !pixels[row + 4 * edge + 3] && !pixels[row + 4 * (wide - 1 - edge) + 3]) edge++;
    const share = [(kind.width * fit) / width, (kind.height * fit) / height] as const;
    return { layer, frame: 0, filled: 1 - (2 * edge) / wide, shape: kind.width / kind.height, share, subject };
  }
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
  else {
    vec4 before = projectionMatrix * vec4(place.xy, min(place.z + 1.5, 0.5 * place.z), 1.0);
    gl_Position.z = before.z / before.w * gl_Position.w;
  }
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

export class Signs {
  private readonly pictures: Pictures;
  private readonly pool: InstancePool;
  private readonly uniforms: { pictures: { value: DataArrayTexture } };
  private readonly stop: () => void;
  private readonly place = new Matrix4();
  /** What the shader reads of one, written anew for each. */
  private readonly values = [0, 0, 0, 0, 0];

  constructor(options: SheetOptions) {
    this.pictures = new Pictures(options);
    this.uniforms = { pictures: { value: this.pictures.texture } };
    const { uniforms } = this;
    const looks = { uniforms, vertexShader, fragmentShader, transparent: true, depthWrite: false };
    const material = set(new ShaderMaterial(looks), { name: 'signs' });
    this.pool = new InstancePool(new PlaneGeometry(1, 1), material, { extra: { aPicture: 4, aFront: 1 } });
    this.pool.mesh.renderOrder = options.renderOrder;
    this.stop = onLang(() => this.pictures.forget());
  }

  /** Belongs into the scene. */
  get mesh(): InstancePool['mesh'] {
    return this.pool.mesh;
  }

  begin(): void {
    this.pictures.begin();
    this.pool.begin();
  }

  /** The words are plain data: the picture is painted anew when they differ. None while there is no time for it. */
  picture<T extends object>(kind: PictureKind<T>, words: T): Picture | undefined {
    return this.pictures.of(kind, words);
  }

  /** Later ones lie over those before. */
  hang({ layer, shape, share }: Picture, { x, y, z }: Vector3Like, { high, below, opacity, front }: Hanging): void {
    this.place.makeScale(high * shape, high, below).setPosition(x, y, z);
    const { values } = this;
    values[0] = layer;
    values[1] = share[0];
    values[2] = share[1];
    values[3] = opacity;
    values[4] = front ? 1 : 0;
    this.pool.push(this.place, undefined, values);
  }

  end(): void {
    this.uniforms.pictures.value = this.pictures.texture;
    this.pool.end();
  }

  dispose(): void {
    this.stop();
    this.pool.dispose();
    this.pool.mesh.geometry.dispose();
    (this.pool.mesh.material as ShaderMaterial).dispose();
    this.pictures.texture.dispose();
  }
}
