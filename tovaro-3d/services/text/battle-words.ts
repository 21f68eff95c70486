/** Every word that a battle shows: Chinese source text → English, Thai. */

import type { TextTable } from './text.ts';

/**
 * The Chinese text is the key, so punctuation and spaces belong to it: changing even a full-width
 * "！" to "!" makes another key. Each pair holds English first, then Thai. Names in braces must
 * stay the same in the key and both translations, but may change place: "{side}援军到达" begins with
 * the side, while its Thai has it in the middle. Some translations begin with a space, as "
 * (manual)" does, and would lose their distance from any text before them if trimmed. The closing
 * "satisfies" checks the table's shape yet keeps its exact keys in the type.
 */
export const battleWords = {
  // Names of the sides.
  我方: ['Ours', 'ฝ่ายเรา'],
  敌方: ['Enemy', 'ศัตรู'],
  甲方: ['Side A', 'ฝ่าย A'],
  乙方: ['Side B', 'ฝ่าย B'],
  攻方: ['Attackers', 'ฝ่ายบุก'],
  守方: ['Defenders', 'ฝ่ายรับ'],
  守军: ['Garrison', 'กองรักษาการณ์'],
  义军: ['Volunteers', 'กองอาสา'],

  // The top of the screen.
  布阵: ['Deploy', 'จัดทัพ'],
  '把卡片拖到绿色格子上，一格一支部队': [
    'Drag cards onto green tiles, one unit per tile',
    'ลากการ์ดไปวางบนช่องสีเขียว ช่องละหนึ่งหน่วย',
  ],
  '{n} 队': ['×{n}', '×{n}'],
  关隘: ['The pass', 'ด่าน'],
  城中心: ['The city centre', 'ใจกลางเมือง'],
  '{team} 占领中': ['{team} capturing', '{team} กำลังยึด'],
  '{place}：{team}': ['{place}: {team}', '{place}: {team}'],
  '部队行军中，{hm} 到（还有 {left}）': [
    'Troops marching, arrive {hm} ({left} left)',
    'กองทัพกำลังเดินทาง ถึง {hm} น. (อีก {left})',
  ],
  回到默认视角: ['Reset view', 'กลับสู่มุมมองปกติ'],

  // The selected squad.
  '已选：{name}': ['Selected: {name}', 'เลือกแล้ว: {name}'],
  '（手动）': [' (manual)', ' (สั่งเอง)'],
  '点海面转向 · 点敌船集火': [
    'Tap sea to steer · tap enemy ship to focus fire',
    'แตะทะเลเพื่อหันเรือ · แตะเรือศัตรูเพื่อระดมยิง',
  ],
  '点地面走过去 · 点敌人攻击': ['Tap ground to move · tap enemy to attack', 'แตะพื้นเพื่อเดิน · แตะศัตรูเพื่อโจมตี'],
  '▼ 被我克': ['▼ We counter', '▼ เราได้เปรียบ'],
  '▼ 克我': ['▼ Counters us', '▼ เราเสียเปรียบ'],

  // Banners.
  '开战！': ['Battle!', 'เปิดศึก!'],
  '城门已破！': ['Gate broken!', 'ประตูเมืองแตกแล้ว!'],
  我军溃退: ['Our troops are routed', 'ทัพเราแตกพ่าย'],
  '敌军溃退！': ['Enemy routed!', 'ทัพศัตรูแตกพ่าย!'],
  '城墙破口！': ['Wall breached!', 'กำแพงเมืองทะลุแล้ว!'],
  '第 {n} 波：{team} 攻城': ['Wave {n}: {team} on the attack', 'ระลอกที่ {n}: {team} บุกเมือง'],
  '{team} 攻城': ['{team} on the attack', '{team} บุกเมือง'],
  我方援军到达: ['Our reinforcements arrive', 'กำลังเสริมฝ่ายเรามาถึง'],
  敌方援军到达: ['Enemy reinforcements arrive', 'กำลังเสริมศัตรูมาถึง'],
  '{side}溃退！': ['{side}: routed!', '{side} แตกพ่าย!'],
  '{side}援军到达': ['{side}: reinforcements arrive', 'กำลังเสริมของ {side} มาถึง'],
  '{team} 占领关隘！': ['{team} captured the pass!', '{team} ยึดด่านได้!'],
  '{team} 占领城中心！': ['{team} captured the city centre!', '{team} ยึดใจกลางเมืองได้!'],
  进攻的军团解散了: ['The attacking legion disbanded', 'กองทัพที่บุกสลายตัวแล้ว'],
  '{side} 剩 {n}/{m}': ['{side} {n}/{m} left', '{side} เหลือ {n}/{m}'],
  平局: ['Draw', 'เสมอ'],
  '胜利！': ['Victory!', 'ชัยชนะ!'],
  战败: ['Defeat', 'พ่ายแพ้'],
  '{side}胜利！': ['{side}: victory!', '{side} ชนะ!'],

  // Texts over squads.
  '溃兵归队 +{n}': ['Rallied +{n}', 'รวมพลกลับ +{n}'],
  '援兵 +{n}': ['Reinforcements +{n}', 'กำลังเสริม +{n}'],
  眩晕: ['Stunned', 'มึนงง'],
  '暴击!': ['Critical!', 'คริติคอล!'],
  闪避: ['Dodge', 'หลบ'],
  格挡: ['Block', 'ป้องกัน'],
  溃退: ['Routed', 'แตกพ่าย'],
  落水: ['Overboard', 'ตกน้ำ'],
  '落水 -{n}': ['Overboard -{n}', 'ตกน้ำ -{n}'],
  负伤撤回: ['Wounded, withdrawing', 'บาดเจ็บ ถอนตัว'],
  待命: ['Holding', 'รอคำสั่ง'],

  // Skills, and what they bring.
  穿透重击: ['Piercing Strike', 'หมัดทะลวง'],
  星落眩晕: ['Starfall Stun', 'ดาวตกมึนงง'],
  包子震击: ['Bun Slam', 'ซาลาเปากระแทก'],
  三连射: ['Triple Shot', 'ยิงสามดอก'],
  银辉护体: ['Silver Aegis', 'โล่แสงเงิน'],
  王者威压: ['Royal Presence', 'บารมีราชา'],
  钻石壁垒: ['Diamond Bulwark', 'ปราการเพชร'],
  黄金之心: ['Heart of Gold', 'หัวใจทองคำ'],
  紫电追击: ['Violet Lightning', 'สายฟ้าม่วง'],
  剑气斩: ['Sword Wave', 'คลื่นดาบ'],
  天雷: ['Heavenly Thunder', 'อสนีบาต'],
  爱心冲击: ['Heart Blast', 'พลังหัวใจ'],
  箭雨: ['Arrow Rain', 'ฝนธนู'],
  护盾: ['Shield', 'โล่'],
  号令: ['Rally', 'ปลุกใจ'],
  ' 减伤 {p}%': [' dmg taken −{p}%', ' ลดความเสียหาย {p}%'],
  ' 攻 +{p}%': [' ATK +{p}%', ' โจมตี +{p}%'],

  // Squads and defences; those that the town shows too stand with its words.
  主将: ['Commander', 'แม่ทัพ'],
  骑兵·马: ['Cavalry (horse)', 'ทหารม้า'],
  骑兵·象: ['War elephants', 'ช้างศึก'],
  攻城车: ['Battering ram', 'รถกระทุ้ง'],

  // Formations and counters.
  那伽冲阵: ['Naga Charge', 'นาคทะลวง'],
  莲花阵: ['Lotus Formation', 'ค่ายกลบัว'],
  佛塔方阵: ['Stupa Square', 'ค่ายกลเจดีย์'],
  锋矢阵: ['Arrowhead', 'หัวลูกศร'],
  鱼鳞阵: ['Fish Scale', 'เกล็ดปลา'],
  方圆阵: ['Square', 'จัตุรัส'],
  横阵: ['Line', 'แถวหน้ากระดาน'],
  攻: ['ATK', 'โจมตี'],
  防: ['DEF', 'ป้องกัน'],
  '{who}：{form}': ['{who}: {form}', '{who}: {form}'],
  '{who}变阵：{form}': ['{who}: now {form}', '{who} แปรขบวนเป็น {form}'],
  '克制{x} +{p}%': ['Counter{x} +{p}%', 'ได้เปรียบ{x} +{p}%'],
  '被克制{x} −{p}%': ['Countered{x} −{p}%', 'เสียเปรียบ{x} −{p}%'],

  // Sieges, and the field after a battle.
  云梯搭上城墙: ['Ladder on the wall', 'พาดบันไดขึ้นกำแพงแล้ว'],
  '着火了！': ['On fire!', 'ไฟไหม้!'],
  '烧塌了！': ['Burnt down!', 'ไหม้จนถล่มแล้ว!'],
  '登上墙头！': ['On the wall!', 'ขึ้นกำแพงได้แล้ว!'],
  '登城！': ['Over the wall!', 'ปีนเข้าเมือง!'],
  '残局：随便转动、拉近拉远看看战场': [
    'Aftermath: turn and zoom to look around the field',
    'หลังศึก: หมุนและซูมดูสนามรบได้ตามใจ',
  ],

  // Over ships.
  战船: ['Ship', 'เรือรบ'],
  '击沉！': ['Sunk!', 'จมแล้ว!'],
  我方战船沉没: ['Our ship sank', 'เรือของเราจม'],
} satisfies TextTable;
