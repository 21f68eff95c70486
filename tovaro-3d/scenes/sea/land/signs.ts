/** Names over islands, fishing grounds, wrecks, the port and the zones. */

import { pill } from '../../../core/label.ts';
import { lerp, smooth01 } from '../../../core/motion.ts';
import type { LabelKind } from '../../../layers/live/labels.ts';
import { fitLine, localName, T, Tf } from '../../../services/text/text.ts';
import type { SeaContext } from '../context.ts';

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
  /** Shown from any distance. */
  far?: boolean;
  /** An island's id: its name shows once the island is known. */
  island?: string;
  /** It names a whole sea. */
  zone?: boolean;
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

const ZONE: LabelKind<Words> = { ...SIGN, name: 'sea zone', whole: true };

/** From farther away only the great names show. */
const NEAR = 90;

export function createSigns(ctx: SeaContext): Signs {
  const { summary, centre, labels, view } = ctx;
  const signs = new Map<string, SeaSign>();
  const zoneName = (id: string) => localName(summary.zones.find((zone) => zone.id === id)?.name) || id;
  const on = (x: number, y: number, height: number) => ({ x: x + 0.5, y: height, z: y + 0.5 });

  for (const { id, kind, name, zone, cx, cy } of summary.islands)
    signs.set(`island ${id}`, {
      text: localName(name),
      sub: zoneName(zone),
      hidden: T('未探索的岛'),
      ...on(cx, cy, kind === 'lighthouse' ? 12 : 7),
      size: 3,
      color: '#ffe9a8',
      always: true,
      far: true,
      island: id,
    });
  for (const { id, zone, x, y } of summary.spots) {
    const near = zone === 'sea_near';
    const words = { text: `🐟 ${T('渔场')}`, sub: zoneName(zone) };
    signs.set(`ground ${id}`, { ...words, ...on(x, y, 3.2), size: 2.4, color: '#bff3ff', always: near, far: near });
  }
  for (const { id, x, y } of summary.wrecks)
    signs.set(`wreck ${id}`, { text: T('沉船'), ...on(x, y, 3.4), size: 2, color: '#ffd0a0' });
  const { port } = summary;
  signs.set('port', {
    text: T('港口 · 回城'),
    ...on(port.pier.x1 + 3, port.y, 6.5),
    size: 2.4,
    color: '#ffffff',
    always: true,
    far: true,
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
      far: true,
      zone: true,
    });
  }

  return {
    set: (key, sign) => void signs.set(key, sign),
    update() {
      const { fog } = ctx.layers;
      // On the whole chart a narrow picture has no room for large names.
      const narrow = Math.min(1, 1.3 * ctx.stage.camera.aspect);
      const shrink = lerp(1, narrow, smooth01((view.dist - NEAR) / NEAR));
      for (const sign of signs.values()) {
        const { text, sub = '', hidden, x, y, z, size, color = '#fff6dc', always, far, island, zone } = sign;
        if (!far && view.dist > NEAR) continue;
        const lit = fog.lit(x, z) || (island !== undefined && fog.knows(island));
        if (!lit && !always) continue;
        const words = lit || !hidden ? { text, sub, color } : { text: hidden, sub: '', color };
        if (words.text) labels.show(zone ? ZONE : SIGN, words, x, y, z, { scale: size * shrink });
      }
    },
  };
}
