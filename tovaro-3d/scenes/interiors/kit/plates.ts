/**
 * Name plates over props, clerks and guests. They show at the entrance, after a tap and when the camera looks at
 * them, always at the same size on the screen, and give way to each other.
 */

import { type Camera, type Object3D, type PerspectiveCamera, Vector3 } from 'three';
import { Label, pill, placeRects } from '../../../core/label.ts';
import { clamp } from '../../../core/motion.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { fitLine, writeLine } from '../../../services/text/text.ts';

export interface Plate {
  label: Label<string>;
  /** Of its picture, in pixels. */
  width: number;
  /** Guests' names never fade. */
  always: boolean;
  /** The others give way to it. */
  title: boolean;
  /** When it was last called up, in page milliseconds; negative before. */
  shownAt: number;
  opacity: number;
}

/** A plate is as wide as its text; one that is longer gets smaller. */
const MOST_WIDTH = 400;
const HEIGHT = 48;
const MARGIN = 8;
const TEXT_SIZE = 26;
const SCREEN_HEIGHT = 20;
const ENTRY_MS = 2600;
const STAGGER_MS = 120;
const REVEAL_MS = 4000;
const FADE_MS = 600;
/** A plate swells when it is revealed. */
const POP_MS = 400;
const AIM_DISTANCE = 6.5;
/** What stays free beside a plate at the edge of the picture, in pixels. */
const EDGE = 3;
/** What stays free between two plates, in pixels. */
const [BESIDE, ABOVE] = [6, 4];

function paint(g: CanvasRenderingContext2D, text: string, width: number, height: number): void {
  pill(g, 'rgba(30,18,10,0.45)', [0, 0, width, height], 10);
  g.fillStyle = '#f6ead0';
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  // The ground lets pale walls and written boards shine through.
  g.shadowColor = 'rgb(30,18,10)';
  g.shadowBlur = 6;
  writeLine(g, text, [width / 2, height / 2 + 1], TEXT_SIZE, width - 2 * MARGIN);
}

let ruler: CanvasRenderingContext2D | undefined;

function widthFor(text: string): number {
  ruler ??= document.createElement('canvas').getContext('2d')!;
  const line = fitLine(ruler, text, TEXT_SIZE, MOST_WIDTH - 4 * MARGIN);
  return Math.min(Math.ceil(ruler.measureText(line).width) + 4 * MARGIN, MOST_WIDTH);
}

type PlateKind = Partial<Pick<Plate, 'always' | 'title'>>;

export interface Plates {
  readonly list: readonly Plate[];
  add(parent: Object3D, text: string, p: Vec3, kind?: PlateKind): Plate;
  reveal(plate: Plate): void;
  /** Takes the plates out that hang below an object. */
  removeFrom(parent: Object3D): void;
  tick(camera: PerspectiveCamera, height: number, dt: number): void;
}

const rank = ({ title, always }: Plate): number => (title ? 2 : Number(always));

const seen = new Vector3();

/** The width of a plate on the screen. */
const onScreen = (width: number) => (width * SCREEN_HEIGHT) / HEIGHT;

/** How far a plate moves aside to be read whole, in pixels from the picture's middle; what is out of view takes it along. */
function aside(x: number, width: number, half: number): number {
  const most = onScreen(width) / 2 + EDGE;
  const edge = Math.max(0, half - most);
  return clamp(clamp(x, -edge, edge) - x, -most, most);
}

export function createPlates(): Plates {
  const list: Plate[] = [];
  let entered = false;

  /** How clearly a plate wants to be seen, before it gives way to others. */
  function wanted(plate: Plate, camera: Camera, now: number): number {
    if (plate.always) return 0.85;
    const age = now - plate.shownAt;
    if (plate.shownAt >= 0 && age < REVEAL_MS + FADE_MS)
      return 0.9 * clamp((REVEAL_MS + FADE_MS - age) / FADE_MS, 0, 1);
    plate.label.sprite.getWorldPosition(seen);
    if (seen.distanceTo(camera.position) > AIM_DISTANCE) return 0;
    seen.project(camera);
    return seen.z < 1 && Math.abs(seen.x) < 0.22 && seen.y > -0.6 && seen.y < 0.8 ? 0.55 : 0;
  }

  return {
    list,
    add(parent, text, p, { always = false, title = false } = {}) {
      const width = widthFor(text);
      const label = new Label<string>({ width, height: HEIGHT, paint, renderOrder: 5 });
      label.set(text, text);
      label.sprite.position.set(...p);
      label.sprite.visible = always;
      label.sprite.material.opacity = 0;
      parent.add(label.sprite);
      const plate = { label, width, always, title, shownAt: -1, opacity: 0 };
      list.push(plate);
      return plate;
    },
    reveal(plate) {
      plate.shownAt = performance.now();
    },
    removeFrom(parent) {
      for (let i = list.length - 1; i >= 0; i--) {
        let object: Object3D | null = list[i]!.label.sprite;
        while (object && object !== parent) object = object.parent;
        if (object) list.splice(i, 1)[0]!.label.dispose();
      }
    },
    tick(camera, height, dt) {
      const now = performance.now();
      if (!entered && list.length > 0) {
        entered = true;
        let i = 0;
        for (const plate of list)
          if (!plate.always && plate.shownAt < 0) plate.shownAt = now + ENTRY_MS + STAGGER_MS * i++;
      }
      const shown = list
        .map((plate) => {
          const goal = wanted(plate, camera, now);
          const { sprite } = plate.label;
          const distance = sprite.getWorldPosition(seen).distanceTo(camera.position);
          const depth = -seen.applyMatrix4(camera.matrixWorldInverse).z;
          seen.applyMatrix4(camera.projectionMatrix);
          const half = (height * camera.aspect) / 2;
          const shift = aside(seen.x * half, plate.width, half);
          const wide = onScreen(plate.width);
          sprite.center.x = 0.5 - shift / wide;
          const [x, y] = [seen.x * half + shift - wide / 2, (seen.y * height) / 2];
          return { plate, goal, distance, depth, x, y, width: wide + BESIDE, height: SCREEN_HEIGHT + ABOVE };
        })
        .sort((a, b) => rank(b.plate) - rank(a.plate) || a.distance - b.distance);
      const seekers = shown.filter(({ goal, depth }) => goal > 0 && depth > 0);
      for (const [i, free] of placeRects(seekers).entries()) if (!free) seekers[i]!.goal = 0;
      for (const { plate, goal, depth } of shown) {
        plate.opacity += (goal - plate.opacity) * Math.min(1, 8 * dt);
        const { sprite } = plate.label;
        sprite.visible = plate.opacity > 0.02;
        sprite.material.opacity = plate.opacity;
        const pixel = (2 * Math.tan((camera.fov * Math.PI) / 360) * Math.max(0, depth)) / Math.max(1, height);
        const scale = sprite.parent?.getWorldScale(seen).x || 1;
        const age = now - plate.shownAt;
        const swell = plate.shownAt >= 0 && age >= 0 && age < POP_MS ? 0.12 * Math.sin((Math.PI * age) / POP_MS) : 0;
        const size = (SCREEN_HEIGHT * (1 + swell) * pixel) / scale;
        sprite.scale.set((size * plate.width) / HEIGHT, size, 1);
      }
    },
  };
}
