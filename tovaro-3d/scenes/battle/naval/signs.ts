/** Plates, names and numbers over the ships: one picture for all of them, one call. Their size is that on the screen. */

import { type Group, Matrix4, MeshBasicMaterial, PlaneGeometry, type Vector3 } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { CanvasAtlas, type Painter } from '../../../core/label.ts';
import { hook, inject } from '../../../core/material.ts';
import { set } from '../../../core/set.ts';
import type { Tint } from '../../../core/triangles.ts';

export const FONT = 'system-ui, "Noto Sans Thai", sans-serif';

/** The picture, and its cells. */
const ATLAS = 1024;
export const SIGN = { w: 341, h: 92 };
/** So many different plates it surely holds beside the digits and banners. */
export const MOST_PLATES = 26;

/** Where something lies, seen from its anchor: right, up, width and height, in parts of the screen's height. */
type Place = readonly [right: number, up: number, width: number, height: number];

/** The part of a cell that is shown: from the left, and its width. */
type Part = readonly [from: number, width: number];

/** What a cell shows. */
interface Sign {
  key: string;
  paint: Painter<void>;
  part?: Part;
  tint?: Tint;
  /** How much it shows: 0 to 1. */
  shown?: number;
}

interface NumberSign {
  digits: Digits;
  right: number;
  up: number;
  high: number;
  tint: Tint;
  shown?: number;
}

/** Digits by their size in pixels: each stands in a box of its own. */
interface Digits {
  font: number;
  box: number;
  /** From one digit to the next. */
  step: number;
  outline: number;
}
export const SMALL: Digits = { font: 25, box: 28, step: 15, outline: 4 };
export const LARGE: Digits = { font: 62, box: 48, step: 37, outline: 9 };
const SIGNS = '0123456789/−';

const paintDigits =
  ({ font, box, outline }: Digits, signs: string): Painter<void> =>
  (g, _, __, height) => {
    set(g, { font: `900 ${font}px ${FONT}`, textAlign: 'center', textBaseline: 'middle' });
    set(g, { lineWidth: outline, lineJoin: 'round', strokeStyle: 'rgb(20,12,8)', fillStyle: '#fff' });
    for (const [i, sign] of [...signs].entries())
      for (const draw of ['strokeText', 'fillText'] as const) g[draw](sign, (i + 0.5) * box, height / 2);
  };

const HEAD = 'attribute vec4 aPlace;\nattribute vec4 aCell;\nattribute float aShown;\nvarying float vShown;';
const STAND = `vShown = aShown;
vec4 anchor = projectionMatrix * modelViewMatrix * vec4(instanceMatrix[3].xyz, 1.0);
vec2 corner = 2.0 * (aPlace.xy + position.xy * aPlace.zw);
gl_Position = anchor + vec4(corner * vec2(projectionMatrix[0][0] / projectionMatrix[1][1], 1.0) * anchor.w, 0.0, 0.0);`;

function signMaterial(atlas: CanvasAtlas): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ map: atlas.texture, transparent: true, depthTest: false });
  set(material, { depthWrite: false, fog: false, toneMapped: false });
  return hook(material, 'signs over ships', (shader) => {
    const head = inject(shader.vertexShader, '#include <common>', HEAD);
    const cell = inject(head, '#include <uv_vertex>', 'vMapUv = aCell.xy + uv * aCell.zw;');
    shader.vertexShader = inject(cell, '#include <project_vertex>', STAND);
    shader.fragmentShader = inject(
      inject(shader.fragmentShader, '#include <common>', 'varying float vShown;'),
      '#include <color_fragment>',
      'diffuseColor.a *= vShown;',
    );
  });
}

const at = new Matrix4();
const values = new Array<number>(9).fill(0);
const EDGE = 0.5 / ATLAS;

export class Signs {
  private readonly atlas = new CanvasAtlas(ATLAS, SIGN.w, SIGN.h);
  private readonly material = signMaterial(this.atlas);
  private readonly pool = new InstancePool(new PlaneGeometry(1, 1).translate(0.5, 0.5, 0), this.material, {
    capacity: 128,
    tinted: true,
    extra: { aPlace: 4, aCell: 4, aShown: 1 },
  });

  constructor(group: Group) {
    this.pool.mesh.renderOrder = 32;
    group.add(this.pool.mesh);
  }

  begin(): void {
    this.pool.begin();
  }

  /** A painted cell, or a part of it; later ones lie over earlier ones. */
  put(anchor: Vector3, place: Place, { key, paint, part: [from, width] = [0, 1], tint, shown = 1 }: Sign): void {
    const { u, v, w, h } = this.atlas.cell(key, paint);
    for (let i = 0; i < 4; i++) values[i] = place[i]!;
    // Half a pixel inside, so that nothing of its neighbours shows.
    values[4] = u + from * w + EDGE;
    values[5] = v + EDGE;
    values[6] = width * w - 2 * EDGE;
    values[7] = h - 2 * EDGE;
    values[8] = shown;
    this.pool.push(at.makeTranslation(anchor), tint, values);
  }

  /** A number whose digits are `high` tall with their box; it ends at `right`, or has its middle there. */
  number(anchor: Vector3, text: string, { digits, right, up, high, tint, shown }: NumberSign): void {
    const { font, box, step } = digits;
    const scale = high / SIGN.h;
    const row = Math.floor(SIGN.w / box);
    let x = right - scale * (step * text.length + (box - step) / 2);
    for (const sign of text) {
      const i = SIGNS.indexOf(sign);
      const first = i - (i % row);
      const paint = paintDigits(digits, SIGNS.slice(first, first + row));
      const part = [((i % row) * box) / SIGN.w, box / SIGN.w] as const;
      this.put(anchor, [x, up, scale * box, high], { key: `digits ${font} ${first}`, paint, part, tint, shown });
      x += scale * step;
    }
  }

  end(): void {
    this.pool.end();
  }

  dispose(): void {
    this.pool.mesh.geometry.dispose();
    this.pool.dispose();
    this.material.dispose();
    this.atlas.dispose();
  }
}
