/**
 * Plates and boards over the live world. Each is painted when what it shows changes, and all are drawn with one call:
 *
 *     labels.begin(); // in every frame
 *     labels.show(NAME_PLATE, { name, time }, x, y, z);
 *     labels.end(camera, height);
 */

import { type Camera, type Sprite, Vector3 } from 'three';
import { liftsOf, type Rect } from '../../core/label.ts';
import { clamp } from '../../core/motion.ts';
import { type Picture, type PictureKind, Signs } from './signs.ts';

/** Its pixels are at most four times as wide as high, or they shrink. */
export interface LabelKind<T extends object> extends PictureKind<T> {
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
  /** One that stacks and stays on the picture until its place is so far beyond the side, in halves of its width. */
  stays?: number;
  /** Hidden by what stands in front of it, but not by what it belongs to. */
  depthTest?: boolean;
  /** Its middle is where it is shown, not its foot. */
  centred?: boolean;
}

export interface Labels {
  /** Belongs into the scene. */
  mesh: Signs['mesh'];
  begin(): void;
  /** The words are plain data: the label is painted anew when they differ. */
  show<T extends object>(kind: LabelKind<T>, words: T, x: number, y: number, z: number, look?: LabelLook): void;
  /** `height` is that of the picture in pixels of the page; in `taken` lies what stacking labels make room for. */
  end(camera: Camera, height?: number, taken?: readonly Rect[]): void;
  /**
   * What the uppermost label stands for at a point of the last picture, which reaches from −1 to 1 to the right and up.
   * Farther away than `clear`, something stands in front of those that can be hidden.
   */
  at(camera: Camera, x: number, y: number, clear?: number): object | undefined;
  dispose(): void;
}

interface LabelLook {
  scale?: number;
  opacity?: number;
  /** How many of its heights it hangs over its place. */
  lift?: number;
  /** What it stands for: whoever taps it means that. Taps go through labels without. */
  of?: object;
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

/** What shows less is not there: others need not make room for it. */
const FAINT = 0.02;
/** So far from the middle of the picture, which reaches from −1 to 1, labels that stack may reach. */
const EDGE = 0.97;
/** While its place goes so far beyond the edge, a label fades. */
const LEAVES = 0.15;

interface Shown extends Required<Omit<LabelLook, 'of'>> {
  kind: LabelKind<never>;
  of: object | undefined;
  picture: Picture;
  at: Vector3;
  distance: number;
  /** Its height in tiles. */
  high: number;
}

/** So many of its heights above its place a label that yields is about to go, and so many farther up it is gone. */
const STRAYS = 2;
const LOST = 0.6;

/**
 * Lifts those that would cover each other, or what is taken. The picture's edge cuts none of them: half a name says
 * nothing. They stay whole, and go with their places.
 */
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
    const beyond = Math.max(Math.abs(at.x) - (kind.stays ?? 0), Math.abs(at.y)) - 1;
    const share = clamp(1 - beyond / LEAVES, 0, 1);
    label.opacity *= share;
    if (share === 0) return [];
    const width = (high * picture.filled * kind.width * e[0]!) / (kind.height * depth);
    const height = (high * e[5]!) / depth;
    const side = Math.max(0, EDGE - width / 2);
    const x = clamp(at.x, -side, side);
    label.at.addScaledVector(right, ((x - at.x) * depth) / e[0]!);
    const foot = at.y + (lift - (kind.centred ? 0.5 : 0)) * height;
    const y = Math.max(foot, -EDGE);
    label.lift += (y - foot) / height;
    return { label, x: x - width / 2, y, width, height: height * share, full: height };
  });
  const lift = (some: typeof rects, fixed: readonly Rect[]): Rect[] => {
    const rises = liftsOf(some, fixed, EDGE);
    return some.map((rect, i) => {
      rect.label.lift += rises[i]! / rect.full;
      return { ...rect, y: rect.y + rises[i]! };
    });
  };
  /** Those that would stray too far go, and the others make room for each other. */
  const settle = (some: typeof rects, fixed: readonly Rect[]): Rect[] => {
    if (some.some(({ label }) => label.kind.yields))
      for (const [i, rise] of liftsOf(some, fixed).entries()) {
        const rect = some[i]!;
        if (!rect.label.kind.yields) continue;
        const stays = clamp((STRAYS + LOST - rise / rect.full) / LOST, 0, 1);
        rect.label.opacity *= stays;
        // Others need less room over one that fades.
        rect.height *= stays;
      }
    return lift(
      some.filter(({ height }) => height > 0),
      fixed,
    );
  };
  const isFirst = ({ label }: (typeof rects)[number]) => label.kind.first === true;
  const held = settle(rects.filter(isFirst), taken);
  settle(
    rects.filter((rect) => !isFirst(rect)),
    [...taken, ...held],
  );
}

/** `mostNew` labels are painted in one frame: the others show a moment later. */
export function createLabels(mostNew = Number.POSITIVE_INFINITY): Labels {
  const signs = new Signs({ width: 256, height: 64, room: 32, mostNew, renderOrder: 18 });
  const eye = new Vector3();
  let shown: Shown[] = [];

  return {
    mesh: signs.mesh,
    begin() {
      shown = [];
      signs.begin();
    },
    show(kind, words, x, y, z, { scale = 1, opacity = 1, lift = 0, of } = {}) {
      const picture = signs.picture(kind, words);
      const place = { at: new Vector3(x, y, z), distance: 0, high: 0 };
      if (picture) shown.push({ kind, of, picture, ...place, scale, opacity, lift });
    },
    end(camera, height = Number.POSITIVE_INFINITY, taken = []) {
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
      const shows = ({ opacity }: Shown) => opacity > FAINT;
      shown = shown.filter(shows);
      stack(shown, camera, taken);
      shown = shown.filter(shows);
      shown.sort((a, b) => a.kind.order - b.kind.order || b.distance - a.distance);
      for (const { kind, picture, at, high, opacity, lift } of shown) {
        const { depthTest = false, centred = false } = kind;
        signs.hang(picture, at, { high, below: (centred ? 0.5 : 0) - lift, opacity, front: !depthTest });
      }
      signs.end();
    },
    at(camera, x, y, clear = Number.POSITIVE_INFINITY) {
      const corner = new Vector3();
      const covers = ({ kind, of, picture, at, distance, high, lift }: Shown): boolean => {
        if (!of || (kind.depthTest && distance > clear)) return false;
        const [wide, foot] = [high * picture.shape * picture.filled, (lift - (kind.centred ? 0.5 : 0)) * high];
        const seen = (right: number, up: number) => {
          corner.copy(at).applyMatrix4(camera.matrixWorldInverse);
          corner.x += right;
          corner.y += up;
          return corner.z < 0 ? corner.applyMatrix4(camera.projectionMatrix) : corner.setScalar(Number.NaN);
        };
        const { x: left, y: low } = seen(-wide / 2, foot);
        if (!(left <= x && low <= y)) return false;
        const { x: end, y: top } = seen(wide / 2, foot + high);
        return x <= end && y <= top;
      };
      return shown.filter(covers).pop()?.of;
    },
    dispose: () => signs.dispose(),
  };
}
