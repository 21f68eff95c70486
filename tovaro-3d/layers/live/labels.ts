/**
 * Plates and boards over the live world. Each is painted when what it shows changes, and all are drawn with one call:
 *
 *     labels.begin(); // in every frame
 *     labels.show(NAME_PLATE, { name, time }, x, y, z);
 *     labels.end(camera, height);
 */

import {
  type Camera,
  DataArrayTexture,
  LinearFilter,
  Matrix4,
  PlaneGeometry,
  ShaderMaterial,
  type Sprite,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { InstancePool } from '../../core/instances.ts';
import { liftsOf, type Painter, type Rect } from '../../core/label.ts';
import { clamp } from '../../core/motion.ts';
import { set } from '../../core/set.ts';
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
  /** Nearer than this many tiles it keeps its size on the screen, too: it would fill the picture. */
  near: number;
  /** The size of its letters in those pixels: on the screen they never get too small to be read. */
  letters?: number;
  /** Fades out towards this distance. */
  gone?: number;
  /** Rises where it would cover another of those that do, or the name of a pet. */
  stacks?: boolean;
  /** One that stacks and finds its place before the others. */
  first?: boolean;
  /** One that stacks and is left out where it would hang so far over its place that it seems to be somebody else's. */
  yields?: boolean;
  /** One that stacks and names a whole region: it moves aside rather than be cut by the picture's edge. */
  whole?: boolean;
  /** Words that change often: the old ones show until there is time to paint the new. */
  ticking?: readonly (keyof T)[];
  /** Hidden by what stands in front of it, but not by what it belongs to. */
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
  /** `height` is that of the picture in pixels of the page; in `taken` lies what stacking labels make room for. */
  end(camera: Camera, height?: number, taken?: readonly Rect[]): void;
  dispose(): void;
}

interface LabelLook {
  scale?: number;
  opacity?: number;
  /** How many of its heights it hangs over its place. */
  lift?: number;
}

/** The smallest letters that are read on a phone, in pixels of the page. */
const READABLE = 10;
/** How many tiles a label takes to fade. */
const FADE = 12;

/** How high a label is on whose picture letters can just be read; they take the share `letters` of its height. */
export const readable = (letters: number, distance: number, camera: Camera, height: number): number =>
  (2 * READABLE * distance) / (letters * Math.max(1, height) * camera.projectionMatrix.elements[5]!);

/** Nearer than this many tiles such a sign keeps its size on the screen. */
const SIGN_NEAR = 12;

/** Sizes a sprite of the scene that takes so many tiles; its letters stay readable from afar. */
export function sizeSign(
  { position, scale }: Sprite,
  [wide, high]: readonly [wide: number, high: number],
  letters: number,
  camera: Camera,
  height: number,
): void {
  const distance = position.distanceTo(camera.position);
  const k = Math.max(Math.min(1, distance / SIGN_NEAR), readable(letters, distance, camera, height) / high);
  scale.set(wide * k, high * k, 1);
}

/** How much of a label shows that is gone at a distance. */
export const fading = (distance: number, gone: number): number => clamp((gone - distance) / FADE, 0, 1);

const WIDTH = 256;
const HEIGHT = 64;
const BYTES = 4 * WIDTH * HEIGHT;
const FIRST_ROOM = 32;
/** What shows less is not there: others need not make room for it. */
const FAINT = 0.02;
/** So high on the picture, which reaches from −1 to 1, a label may be lifted. */
const TOP = 0.97;
/** So far to each side a whole one may reach. */
const SIDE = 0.97;

interface Picture {
  layer: number;
  /** The last one that showed it. */
  frame: number;
  /** The share of its width that is painted, by its middle row. */
  filled: number;
  /** Its key without the words that change often. */
  subject: string;
}

/** The painted labels, in the layers of one texture: a changed one is sent to the GPU by itself. */
class Pictures {
  texture = pictures(new Uint8Array(BYTES * FIRST_ROOM));
  /** From the longest unused to the last used. */
  private readonly known = new Map<string, Picture>();
  /** The key of each subject's last picture. */
  private readonly latest = new Map<string, string>();
  private readonly g = set(document.createElement('canvas'), { width: WIDTH, height: HEIGHT }).getContext('2d', {
    willReadFrequently: true,
  })!;
  private frame = 0;
  private painted = 0;

  constructor(private readonly most: number) {}

  begin(): void {
    this.frame++;
    this.painted = 0;
  }

  of<T extends object>(kind: LabelKind<T>, words: T): Picture | undefined {
    let key = kind.name + JSON.stringify(words);
    let picture = this.known.get(key);
    if (!picture) {
      const ticks = (name: string) => kind.ticking?.includes(name as keyof T);
      const subject = kind.name + JSON.stringify(words, (name, value) => (ticks(name) ? undefined : value));
      if (this.painted < this.most) {
        this.painted++;
        const layer = this.room();
        picture = { layer, frame: 0, filled: this.paint(kind, words, layer), subject };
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

  /** A free layer, or that of a label which nobody sees. */
  private room(): number {
    const { depth } = this.texture.image;
    if (this.known.size < depth) return this.known.size;
    const [key, { layer, frame, subject }] = this.known.entries().next().value!;
    if (frame < this.frame) {
      this.known.delete(key);
      if (this.latest.get(subject) === key) this.latest.delete(subject);
      return layer;
    }
    const wider = new Uint8Array(2 * depth * BYTES);
    wider.set(this.texture.image.data as Uint8Array);
    this.texture.dispose();
    this.texture = pictures(wider);
    for (let layer = 0; layer < depth; layer++) this.texture.addLayerUpdate(layer);
    return depth;
  }

  /** Gives the share of its width that it fills. */
  private paint<T extends object>({ width, height, paint }: LabelKind<T>, words: T, layer: number): number {
    const { g } = this;
    const fit = fitOf(width, height);
    g.save();
    g.clearRect(0, 0, WIDTH, HEIGHT);
    g.scale(fit, fit);
    paint(g, words, width, height);
    g.restore();
    const pixels = g.getImageData(0, 0, WIDTH, HEIGHT).data;
    (this.texture.image.data as Uint8Array).set(pixels, layer * BYTES);
    this.texture.addLayerUpdate(layer);
    this.texture.needsUpdate = true;
    const wide = Math.round(width * fit);
    const row = 4 * WIDTH * Math.floor((height * fit) / 2);
    let edge = 0;
    while (edge < wide / 2 && !pixels[row + 4 * edge + 3] && !pixels[row + 4 * (wide - 1 - edge) + 3]) edge++;
    return 1 - (2 * edge) / wide;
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

interface Shown extends Required<LabelLook> {
  kind: LabelKind<never>;
  picture: Picture;
  at: Vector3;
  distance: number;
  /** Its height in tiles. */
  high: number;
}

/** So many of its heights above its place a label that yields is about to go, and so many farther up it is gone. */
const STRAYS = 2;
const LOST = 0.6;

/** Lifts those that would cover each other, or what is taken. */
function stack(shown: readonly Shown[], camera: Camera, taken: readonly Rect[]): void {
  const { elements: e } = camera.projectionMatrix;
  const at = new Vector3();
  const right = new Vector3().setFromMatrixColumn(camera.matrixWorld, 0);
  const rects = shown.flatMap((label) => {
    const { kind, picture, high, lift } = label;
    if (!kind.stacks) return [];
    at.copy(label.at).applyMatrix4(camera.matrixWorldInverse);
    const depth = e[11]! * at.z + e[15]!;
    if (depth <= 0) return [];
    at.applyMatrix4(camera.projectionMatrix);
    const width = (high * picture.filled * kind.width * e[0]!) / (kind.height * depth);
    const height = (high * e[5]!) / depth;
    let { x } = at;
    if (kind.whole) {
      // A place out of view takes its label along.
      const edge = Math.max(0, SIDE - width / 2);
      x += clamp(clamp(x, -edge, edge) - x, -width / 2, width / 2);
      label.at.addScaledVector(right, ((x - at.x) * depth) / e[0]!);
    }
    return {
      label,
      x: x - width / 2,
      y: at.y + (lift - (kind.centred ? 0.5 : 0)) * height,
      width,
      height,
      full: height,
    };
  });
  const lift = (some: typeof rects, fixed: readonly Rect[]): Rect[] => {
    const rises = liftsOf(some, fixed, TOP);
    return some.map((rect, i) => {
      rect.label.lift += rises[i]! / rect.full;
      return { ...rect, y: rect.y + rises[i]! };
    });
  };
  const held = [
    ...taken,
    ...lift(
      rects.filter(({ label }) => label.kind.first),
      taken,
    ),
  ];
  const rest = rects.filter(({ label }) => !label.kind.first);
  if (rest.some(({ label }) => label.kind.yields))
    for (const [i, rise] of liftsOf(rest, held).entries()) {
      const rect = rest[i]!;
      if (!rect.label.kind.yields) continue;
      const stays = clamp((STRAYS + LOST - rise / rect.full) / LOST, 0, 1);
      rect.label.opacity *= stays;
      // Others need less room over one that fades.
      rect.height *= stays;
    }
  lift(
    rest.filter(({ height }) => height > 0),
    held,
  );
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
      const picture = pictures.of(kind, words);
      const place = { at: new Vector3(x, y, z), distance: 0, high: 0 };
      if (picture) shown.push({ kind, picture, ...place, scale, opacity, lift });
    },
    end(camera, height = Number.POSITIVE_INFINITY, taken = []) {
      uniforms.pictures.value = pictures.texture;
      eye.setFromMatrixPosition(camera.matrixWorld);
      for (const label of shown) {
        const { size, steady = 24, near, letters, gone = Number.POSITIVE_INFINITY, height: whole } = label.kind;
        const distance = eye.distanceTo(label.at);
        const high = size * label.scale * Math.max(1, distance / steady) * (distance < near ? distance / near : 1);
        const least = letters ? readable(letters / whole, distance, camera, height) : 0;
        label.distance = distance;
        label.high = Math.max(high, least);
        label.opacity *= fading(distance, gone);
      }
      shown = shown.filter(({ opacity }) => opacity > FAINT);
      stack(shown, camera, taken);
      shown.sort((a, b) => a.kind.order - b.kind.order || b.distance - a.distance);
      pool.begin();
      for (const { kind, picture, at, high, opacity, lift } of shown) {
        if (opacity <= FAINT) continue;
        const { width, height, depthTest = false, centred = false } = kind;
        place.makeScale((high * width) / height, high, (centred ? 0.5 : 0) - lift).setPosition(at);
        const fit = fitOf(width, height);
        const share = [(width * fit) / WIDTH, (height * fit) / HEIGHT] as const;
        pool.push(place, undefined, [picture.layer, ...share, opacity, depthTest ? 0 : 1]);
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
