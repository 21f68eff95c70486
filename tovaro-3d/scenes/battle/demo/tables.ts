/** What the demo's fighters are worth, and who they are. The live battle never computes an outcome. */

import type { EngineKind } from '../../../art/war/engines/kinds.ts';
import type { SoldierKind } from '../../../art/war/troops/kinds.ts';
import type { Side } from '../records.ts';
import type { Defence } from '../rules.ts';

export type DemoKind = SoldierKind | EngineKind | Defence;

export const FIGHTERS: Readonly<Record<DemoKind, { hp: number; atk: number; men: number }>> = {
  recruit: { hp: 600, atk: 45, men: 120 },
  infantry: { hp: 1000, atk: 70, men: 120 },
  archer: { hp: 700, atk: 55, men: 100 },
  cavalry_horse: { hp: 900, atk: 80, men: 60 },
  cavalry_elephant: { hp: 1500, atk: 110, men: 20 },
  engineer: { hp: 600, atk: 45, men: 60 },
  catapult: { hp: 600, atk: 160, men: 0 },
  ram: { hp: 900, atk: 260, men: 0 },
  ladder: { hp: 500, atk: 0, men: 0 },
  tower_cart: { hp: 800, atk: 45, men: 0 },
  cannon: { hp: 500, atk: 190, men: 0 },
  arrow_tower: { hp: 1600, atk: 50, men: 0 },
  battery: { hp: 1600, atk: 120, men: 0 },
  palisade: { hp: 900, atk: 0, men: 0 },
  wall: { hp: 2400, atk: 0, men: 0 },
  gate: { hp: 5200, atk: 0, men: 0 },
};

export const GEN = [
  ...['มะลิ', 'ข้าวปั้น', 'ทองดี', 'น้ำผึ้ง', 'ขนุน', 'บัวลอย'],
  ...['ใบเตย', 'กะทิ', 'ส้มโอ', 'ฟักทอง', 'ชาเย็น', 'ลูกชุบ'],
];
export const COLORS = ['orange', 'gold', 'pink', 'blue', 'white', 'green'];
export const GRADES = ['common', 'fine', 'rare', 'epic'];

interface DemoTeam {
  id: string;
  side: Side;
  name: Readonly<Record<string, string>>;
  color?: string;
  emblem?: string;
}

const legion = (id: string, side: Side, names: readonly string[], color: string, emblem: string): DemoTeam => {
  const [zh, en, th] = names as [string, string, string];
  return { id, side, name: { zh, en, th }, color, emblem };
};

export const DEMO_TEAMS: readonly DemoTeam[] = [
  legion('L1', 'a', ['赤剑军团', 'Red Swords', 'กองดาบแดง'], '#d8382a', 'sword'),
  legion('L2', 'b', ['蓝象军团', 'Blue Elephants', 'กองช้างคราม'], '#3a6ad8', 'elephant'),
  legion('L3', 'a', ['金莲军团', 'Golden Lotus', 'กองบัวทอง'], '#e0a020', 'lotus'),
  { id: 'garrison', side: 'b', name: { zh: '守军', en: 'Garrison', th: 'กองรักษาการณ์' } },
  { id: 'volunteers', side: 'b', name: { zh: '义军', en: 'Volunteers', th: 'กองอาสา' } },
];

/** They fill the field in the stress test. */
export const MORE_TEAMS: readonly DemoTeam[] = [
  legion('L4', 'a', ['青龙军团', 'Jade Nagas', 'กองนาคหยก'], '#2a9a8a', 'naga'),
  legion('L5', 'b', ['紫星军团', 'Violet Stars', 'กองดาวม่วง'], '#8a4ad0', 'star'),
];
