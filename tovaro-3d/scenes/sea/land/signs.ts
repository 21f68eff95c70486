/** Names over islands, fishing grounds, wrecks, the port and the zones. */

import { oval, pill } from '../../../core/label.ts';
import { lerp, smooth01 } from '../../../core/motion.ts';
import type { LabelKind } from '../../../layers/live/labels.ts';
import { fitLine, localName, T, Tf } from '../../../services/text/text.ts';
import type { SeaContext } from '../context.ts';
import type { SeaFigure } from '../port/landmarks.ts';
import type { SeaIsland, SeaPort, SeaSpot, SentId } from '../summary.ts';

/** What has a sign of its own. */
export type SignedPlace = SeaIsland | SeaSpot | SeaPort | SeaFigure;

interface SeaSign {
  text: string;
  /** A second line. */
  sub?: string;
  /** Stands there alone as long as the place is not explored. */
  hidden?: string;
  /** In the world. */
  x: number;
  y: number;
  z: number;
  /** Its height near by. */
  size: number;
  color?: string;
  /** Shown under the fog, too. */
  always?: boolean;
  /** From afar it shows whole, or as its fish alone: many words would hide the chart. */
  far?: 'name' | 'fish';
  /** What it belongs to: whoever taps the sign means that. */
  of?: SignedPlace;
}

interface Signs {
  /** Shows a sign from now on; another one with the same key takes its place. */
  set(key: string, sign: SeaSign): void;
  /** Between `ctx.labels.begin` and `end`. */
  update(): void;
}

interface Words {
  text: string;
  sub: string;
  color: string;
}

const SIGN: LabelKind<Words> = {
  name: 'sea sign',
  width: 512,
  height: 128,
  size: 0.55,
  order: 20,
  steady: 28,
  near: 14,
  letters: 52,
  centred: true,
  stacks: true,
  // The port's sign shows the way home, also to those who have just put out.
  stays: 0.3,
  paint(g, { text, sub, color }, width, height) {
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    const below = fitLine(g, sub, 34, 460);
    const [belowFont, belowWide] = [g.font, g.measureText(below).width];
    const line = fitLine(g, text, sub ? 52 : 58, 460);
    const wide = Math.max(g.measureText(line).width, belowWide) + 48;
    const high = sub ? 118 : 84;
    pill(g, 'rgba(14,44,60,0.62)', [(width - wide) / 2, (height - high) / 2, wide, high], 34);
    g.fillStyle = color;
    g.fillText(line, width / 2, sub ? 44 : 66);
    if (!sub) return;
    g.font = belowFont;
    g.fillStyle = '#d8eef6';
    g.fillText(below, width / 2, 92);
  },
};

/** It stays where its place is, and the others make room. */
const PLACE: LabelKind<Words> = { ...SIGN, name: 'sea place', first: true };
/** Where many islands lie close together, not all have room for a name. */
const ISLAND: LabelKind<Words> = { ...PLACE, name: 'sea island', yields: true };

const FISH: LabelKind<object> = {
  name: 'sea fish',
  width: 64,
  height: 64,
  size: 0.5,
  letters: 38,
  order: 17,
  steady: 28,
  near: 0,
  centred: true,
  paint(g, _, width, height) {
    // Phones draw the fish in its own dark blue.
    oval(g, 'rgba(226,244,250,0.85)', [width / 2, height / 2], width / 2);
    g.fillStyle = '#14506a';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    fitLine(g, '🐟', 38, width);
    g.fillText('🐟', width / 2, height / 2 + 3);
  },
};

/** From farther away only the great names show in words. */
const NEAR = 90;

export function createSigns(ctx: SeaContext): Signs {
  const { summary, centre, labels, view } = ctx;
  const signs = new Map<string, SeaSign>();
  const zoneName = (id: SentId) =>
    localName(summary.zones.find((zone) => String(zone.id) === String(id))?.name) || String(id);
  const on = (x: number, y: number, height: number) => ({ x: x + 0.5, y: height, z: y + 0.5 });

  for (const island of summary.islands) {
    const { id, kind, name, zone, cx, cy } = island;
    signs.set(`island ${id}`, {
      text: localName(name),
      sub: zoneName(zone),
      hidden: T('未探索的岛'),
      ...on(cx, cy, kind === 'lighthouse' ? 12 : 7),
      size: 3,
      color: '#ffe9a8',
      always: true,
      far: 'name',
      of: island,
    });
  }
  for (const spot of summary.spots) {
    const { id, zone, x, y } = spot;
    const near = zone === 'sea_near';
    const words = { text: `🐟 ${T('渔场')}`, sub: zoneName(zone) };
    const looks = { size: 2.4, color: '#bff3ff', always: near, ...(near && { far: 'fish' as const }) };
    signs.set(`ground ${id}`, { ...words, ...on(x, y, 3.2), ...looks, of: spot });
  }
  for (const wreck of summary.wrecks) {
    const { id, x, y } = wreck;
    signs.set(`wreck ${id}`, { text: T('沉船'), ...on(x, y, 3.4), size: 2, color: '#ffd0a0', of: wreck });
  }
  const { port } = summary;
  signs.set('port', {
    text: T('港口 · 回城'),
    ...on(port.pier.x1 + 3, port.y, 6.5),
    size: 2.4,
    color: '#ffffff',
    always: true,
    far: 'name',
    of: port,
  });
  for (const { id, name, ring, locked } of summary.zones) {
    const [inner, outer] = ring;
    if (inner > 400) continue;
    const r = (inner + Math.min(outer, inner + 80)) / 2;
    signs.set(`zone ${id}`, {
      text: locked ? Tf('{0}（未开放）', [localName(name)]) : localName(name),
      ...on(centre.x - 0.94 * r, centre.y - 0.34 * r, 1.5),
      size: 3.2,
      color: locked ? '#ffb0a0' : '#e8f6ff',
      always: true,
      far: 'name',
    });
  }

  return {
    set: (key, sign) => void signs.set(key, sign),
    update() {
      const { fog } = ctx.layers;
      // On the whole chart a narrow picture has no room for large names.
      const narrow = Math.min(1, 1.3 * ctx.stage.camera.aspect);
      const chart = smooth01((view.dist - NEAR) / NEAR);
      const shrink = lerp(1, narrow, chart);
      const afar = view.dist > NEAR;
      const [right, down] = [Math.sin(view.yaw), Math.cos(view.yaw)];
      for (const sign of signs.values()) {
        const { text, sub = '', hidden, x, y, z, size, color = '#fff6dc', always, far, of } = sign;
        if (afar && !far) continue;
        const island = of && 'bounds' in of ? of : null;
        const lit = fog.lit(x, z) || (island !== null && fog.knows(island.id));
        if (!lit && !always) continue;
        const scale = size * shrink;
        if (afar && far === 'fish') {
          labels.show(FISH, {}, x, y, z, { scale, of });
          continue;
        }
        const words = lit || !hidden ? { text, sub, color } : { text: hidden, sub: '', color };
        if (!words.text) continue;
        // On the chart an island's name hangs on its upper shore: it would cover a small one.
        const { x0, y0, x1, y1 } = island?.bounds ?? { x0: 0, y0: 0, x1: 0, y1: 0 };
        const up = (chart * (Math.abs(right) * (x1 - x0) + Math.abs(down) * (y1 - y0))) / 2;
        const kind = afar && of ? (island ? ISLAND : PLACE) : SIGN;
        labels.show(kind, words, x - right * up, y, z - down * up, { scale, of });
      }
    },
  };
}
