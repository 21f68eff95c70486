/** What a place yields, as it rises from its plate. */

import { lookup } from '../../../core/outside.ts';
import { fitLine } from '../../../services/text/text.ts';
import type { LabelKind } from '../labels.ts';

const ICONS: Readonly<Record<string, string>> = {
  stone: '🪨',
  coal: '⚫',
  iron_ore: '⛓',
  copper_ore: '🟤',
  gold_ore: '🟡',
  crystal_white: '💎',
  gem: '💠',
  wood: '🪵',
  hardwood: '🪵',
  rice: '🌾',
  wheat: '🌾',
  vegetable: '🥬',
  banana: '🍌',
  mango: '🥭',
  small_fish: '🐟',
  big_fish: '🐠',
  pearl: '🦪',
  shell: '🐚',
  spice: '🌶️',
  coconut: '🥥',
  durian: '🍈',
  coral: '🪸',
  pirate_coin: '🪙',
  tuna: '🐟',
  crab: '🦀',
  kelp: '🌿',
};

export const itemIcon = (item: string): string => lookup(ICONS, item, '📦');

export const YIELD: LabelKind<{ text: string }> = {
  name: 'yield',
  width: 256,
  height: 64,
  size: 0.95,
  near: 24,
  letters: 34,
  order: 19,
  depthTest: true,
  paint(g, { text }, width, height) {
    const line = fitLine(g, text, 34, width - 16);
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.lineJoin = 'round';
    g.lineWidth = 7;
    g.strokeStyle = 'rgba(60,36,8,0.9)';
    g.strokeText(line, width / 2, 0.53 * height);
    g.fillStyle = '#ffe27a';
    g.fillText(line, width / 2, 0.53 * height);
  },
};
