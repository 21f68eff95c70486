/** The words of the sample town: its people, houses, legions and public buildings. */

import type { Legion, Name } from './records.ts';

/** The key and name of the player's own pet. */
export const ME = 'pet-me';
export const MY_NAME = 'มะม่วง';

export const PET_NAMES =
  'มะลิ ขนุน ข้าวปั้น ถั่วงอก น้ำตาล ฟักทอง มะนาว กล้วยหอม ปลาทู ชมพู่ ลำไย บัวลอย ข้าวเหนียว ทองหยอด ใบเตย ไข่มุก Momo Kaew Taro Biscuit Pepper Mochi Sunny Nori Ginger Coco 小米 豆豆 年糕 汤圆 芒果 椰子 Saffron Lotus Tiger Pomelo Basil Honey Chili Papaya Jasmine'.split(
    ' ',
  );

export const HOUSE_NAMES = ['บ้านสวนมะลิ', 'Riverside house', 'บ้านริมคลอง', '芒果小院', 'Blue gate house', 'บ้านใต้ต้นไทร'];
export const SHOP_NAMES = ['ก๋วยเตี๋ยวเรือ', 'Sweet mango', 'กาแฟโบราณ', '椰子糖铺', 'ร้านผ้าไหม', 'Lucky noodles', 'ขนมครก'];
export const HOUSE_STYLES = ['red', 'green', 'thatch', 'orange', 'blue', 'wood', 'teal', 'brown'];

export const LEGIONS: Legion[] = [
  {
    id: 'lg-elephant',
    name: { zh: '白象军团', en: 'White Elephant', th: 'กองช้างเผือก' },
    color: 'c0392b',
    emblem: 'elephant',
  },
  { id: 'lg-lotus', name: { zh: '莲花军团', en: 'Lotus', th: 'กองดอกบัว' }, color: 'd8507a', emblem: 'lotus' },
  { id: 'lg-sun', name: { zh: '旭日军团', en: 'Rising Sun', th: 'กองตะวัน' }, color: 'e8a020', emblem: 'sun' },
  { id: 'lg-dragon', name: { zh: '河龙军团', en: 'River Dragon', th: 'กองพญานาค' }, color: '2a8a5a', emblem: 'dragon' },
  { id: 'lg-star', name: { zh: '北斗军团', en: 'North Star', th: 'กองดาวเหนือ' }, color: '2a5a9a', emblem: 'star' },
  { id: 'lg-sword', name: { zh: '铁剑军团', en: 'Iron Sword', th: 'กองดาบเหล็ก' }, color: '6a4a9a', emblem: 'sword' },
];

const name = (zh: string, en: string, th: string): Name => ({ zh, en, th });

export const PLACE_NAMES: Record<string, Name> = {
  hall: name('市政厅', 'Town Hall', 'ศาลากลาง'),
  temple: name('金莲寺', 'Golden Lotus Temple', 'วัดบัวทอง'),
  pagoda: name('白塔', 'White Pagoda', 'เจดีย์ขาว'),
  market: name('大集市', 'Grand Market', 'ตลาดใหญ่'),
  board: name('公告栏', 'Notice Board', 'ป้ายประกาศ'),
  market_board: name('集市公告栏', 'Market Board', 'ป้ายตลาด'),
  festival_square: name('节庆广场', 'Festival Square', 'ลานเทศกาล'),
  shop: name('百货铺', 'General Store', 'ร้านค้า'),
  teahouse: name('茶馆', 'Teahouse', 'โรงน้ำชา'),
  post_office: name('邮局', 'Post Office', 'ที่ทำการไปรษณีย์'),
  school: name('学堂', 'School', 'โรงเรียน'),
  clinic: name('医馆', 'Clinic', 'คลินิก'),
  apartment: name('公寓', 'Apartments', 'อาคารที่พัก'),
  depot: name('中央大仓', 'Central Depot', 'คลังกลาง'),
  granary: name('粮仓', 'Granary', 'ยุ้งฉาง'),
  stable: name('马厩', 'Stable', 'คอกม้า'),
  watchtower: name('瞭望塔', 'Watchtower', 'หอคอย'),
  parade_ground: name('校场', 'Parade Ground', 'ลานสวนสนาม'),
  fish_market: name('鱼市', 'Fish Market', 'ตลาดปลา'),
  lighthouse: name('灯塔', 'Lighthouse', 'ประภาคาร'),
  fisher_hut: name('渔屋', 'Fisher Hut', 'กระท่อมชาวประมง'),
  lumber_hut: name('伐木屋', 'Lumber Hut', 'กระท่อมคนตัดไม้'),
  farm_office: name('农务所', 'Farm Office', 'สำนักงานเกษตร'),
  mine_cave: name('矿洞', 'Mine', 'เหมือง'),
  dock: name('码头', 'Dock', 'ท่าเรือ'),
  smelter: name('冶炼坊', 'Smelter', 'โรงหลอม'),
  carpentry: name('木工坊', 'Carpentry', 'โรงไม้'),
  kitchen: name('大厨房', 'Kitchen', 'โรงครัว'),
  weaving: name('织造坊', 'Weaving House', 'โรงทอผ้า'),
  kiln: name('陶窑', 'Kiln', 'โรงปั้น'),
  shipyard: name('造船厂', 'Shipyard', 'อู่ต่อเรือ'),
  square: name('中央广场', 'Central Square', 'จัตุรัสกลางเมือง'),
  crafts: name('工匠区', 'Craftsmen', 'ย่านช่าง'),
  residential: name('居民区', 'Old Town', 'ย่านที่อยู่อาศัย'),
  manor: name('庄园区', 'Manors', 'ย่านคฤหาสน์'),
  docks: name('港口', 'Harbour', 'ท่าเรือ'),
  camp: name('兵营区', 'Barracks', 'ค่ายทหาร'),
  legion: name('军团区', 'Legion Grounds', 'เขตกองทัพ'),
  north: name('北门', 'North Gate', 'ประตูเหนือ'),
  east: name('东门', 'East Gate', 'ประตูตะวันออก'),
  south: name('南门', 'South Gate', 'ประตูใต้'),
  west: name('西门', 'West Gate', 'ประตูตะวันตก'),
};
