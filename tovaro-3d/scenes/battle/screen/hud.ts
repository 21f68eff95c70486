/** The small HUD: force bars, time left, capture bar, the deployment's countdown, and the tip for a selected squad. */

import { clamp } from '../../../core/motion.ts';
import { cssColor, lookup } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { wallNow } from '../../../services/clock.ts';
import { clockTime, minutes } from '../../../services/text/countdown.ts';
import { T, Tf, translate } from '../../../services/text/text.ts';
import { other } from '../grid.ts';
import { UNIT_NAMES } from '../rules.ts';
import type { BattleState } from '../state.ts';
import { element, show, shown, style, write } from './element.ts';
import { type Force, forcesOf } from './forces.ts';
import { sideName, teamName, teamOf, teamOfHolder, warText } from './names.ts';

/** One side of the top bar. */
interface SideBar {
  flag: HTMLElement;
  label: HTMLElement;
  text: HTMLElement;
  fill: HTMLElement;
}

export interface Hud {
  /** Whether this battle has one; the look around after a battle does without. */
  on: boolean;
  top: HTMLElement;
  /** How high it is, or the deployment's bar in its place: long texts take several lines. */
  readonly topHigh: number;
  mine: SideBar;
  foe: SideBar;
  time: HTMLElement;
  deploy: HTMLElement;
  deployName: HTMLElement;
  countdown: HTMLElement;
  deployHint: HTMLElement;
  capture: HTMLElement;
  captureText: HTMLElement;
  captureFill: HTMLElement;
  captureShare: HTMLElement;
  tip: HTMLElement;
  /** How high its lines are: none without a selected squad, two on an upright screen. */
  tipHigh: number;
  /** Where it begins, in pixels under the top inset. */
  tipTop: number;
  march: HTMLElement;
  /** The numbers beside the bars, own side first. */
  counts: readonly [string, string];
}

/** Where the names of both sides begin, in pixels. */
export const TOP = 8;
/** Where the capture bar begins, unless long names reach farther down. */
const CAPTURE = 44;
/** From there to the tip, with a capture bar and without. */
const [CAPTURE_HIGH, NO_CAPTURE] = [28, 18];

const PLATE = 'background:#1a120cc4;border:1px solid #e8b84055;border-radius:12px;';
const ROW =
  'position:absolute;left:50%;transform:translateX(-50%);width:max-content;display:flex;align-items:center;' +
  'white-space:nowrap;';
const LINE =
  'position:absolute;left:50%;transform:translateX(-50%);width:max-content;max-width:94%;text-align:center;' +
  'font-size:13px;font-weight:700;color:#ffe8b0;text-shadow:0 1px 3px #000,0 0 2px #000;';
const CLOCK = 'font-family:ui-monospace,monospace;font-weight:700;color:#ffd860;text-align:center;';

/** Long names beside it take its room before they get shorter themselves. */
function bar(parent: HTMLElement, size: string, fromRight = false): HTMLElement {
  const frame = element(
    parent,
    `position:relative;${size};flex:0 9999 auto;min-width:34px;overflow:hidden;border-radius:5px;background:#0d0906;` +
      'box-shadow:inset 0 0 0 1px #0008,0 0 0 1px #e8b84044',
  );
  return element(frame, `position:absolute;top:0;bottom:0;${fromRight ? 'right' : 'left'}:0;width:0;border-radius:5px`);
}

const flag = (parent: HTMLElement) =>
  element(parent, 'flex:none;width:10px;height:10px;border-radius:3px;box-shadow:0 0 0 1px #0008');

/** Keeps what stands in a row apart; web views before Chromium 84 know no `gap` there. */
function spread(row: HTMLElement, gap: number): void {
  for (const part of [...row.children].slice(1)) (part as HTMLElement).style.marginLeft = `${gap}px`;
}

export function createHud(layer: HTMLElement): Hud {
  // The first frame fills it, and may be long in coming.
  layer.hidden = true;
  const top = element(layer, `${ROW}top:${TOP}px;padding:5px 11px;max-width:96%;box-sizing:border-box;${PLATE}`);
  const words =
    'position:relative;min-width:0;white-space:normal;text-align:center;line-height:1.1;font-size:12px;font-weight:700;' +
    'color:#f6ecd8';
  const mineFlag = flag(top);
  const mineLabel = element(top, words);
  const mineFill = bar(top, 'width:130px;height:9px');
  const time = element(top, `${CLOCK}font-size:14px;min-width:46px`);
  const foeFill = bar(top, 'width:130px;height:9px', true);
  const foeLabel = element(top, words);
  const foeFlag = flag(top);

  const deploy = element(layer, `${ROW}top:${TOP}px;padding:6px 14px;max-width:96%;box-sizing:border-box;${PLATE}`);
  const deployName = element(deploy, 'font-size:15px;font-weight:900;color:#ffe8b0');
  const countdown = element(deploy, `${CLOCK}font-size:17px`);
  const deployHint = element(deploy, 'font-size:11px;color:#e8dcc0;white-space:normal;text-wrap:balance');

  const capture = element(layer, `${ROW}padding:3px 10px;max-width:96%;box-sizing:border-box;${PLATE}`);
  const captureText = element(
    capture,
    'min-width:0;overflow:hidden;text-overflow:ellipsis;font-size:12px;font-weight:700;color:#f6ecd8',
  );
  const captureFill = bar(capture, 'width:110px;height:7px');
  const captureShare = element(capture, 'font-size:12px;font-weight:700;color:#f6ecd8;min-width:34px;text-align:right');

  spread(top, 7);
  spread(deploy, 9);
  spread(capture, 7);

  const tip = element(layer, LINE);
  const march = element(layer, `${LINE}top:96px`);
  const high = { top: 0, deploy: 0 };
  const hud: Hud = {
    on: false,
    top,
    // One takes the other's place without a change of size, so `sizes` hears nothing of it.
    get topHigh() {
      return shown(top) ? high.top : high.deploy;
    },
    time,
    deploy,
    deployName,
    countdown,
    deployHint,
    mine: { flag: mineFlag, label: mineLabel, text: element(mineLabel, ''), fill: mineFill },
    foe: { flag: foeFlag, label: foeLabel, text: element(foeLabel, ''), fill: foeFill },
    capture,
    captureText,
    captureFill,
    captureShare,
    tip,
    tipHigh: 0,
    tipTop: CAPTURE + NO_CAPTURE,
    march,
    counts: ['', ''],
  };
  const sizes = new ResizeObserver(() => {
    set(high, { top: top.offsetHeight, deploy: deploy.offsetHeight });
    hud.tipHigh = tip.offsetHeight;
  });
  for (const row of [top, deploy, tip]) sizes.observe(row);
  return hud;
}

/** Minutes and seconds, "04:07"; empty without an end. */
const timeLeft = (ms: number): string =>
  Number.isNaN(ms) ? '' : minutes(Math.max(0, Math.ceil(ms / 1000))).padStart(5, '0');

const percent = (share: number) => `${(100 * clamp(share, 0, 1)).toFixed(1)}%`;

/** Lets long words be parted, and names such as "mali.the.pet_99"; short words and numbers stay whole. */
const hyphened = (text: string) => text.replace(/[\p{Lu}\p{Ll}\d._]{8}(?=[\p{Lu}\p{Ll}\d._]{3})/gu, '$&\u00ad');

function showForces(s: BattleState): void {
  const { hud, mySide } = s;
  const { forces, squads } = forcesOf(s);
  const words = ({ now }: Force) => (squads ? Tf('{n} 队', { n: Math.round(now) }) : String(Math.round(now)));
  hud.counts = [`${sideName(s, mySide)} ${words(forces[0])}`, `${words(forces[1])} ${sideName(s, other(mySide))}`];
  for (const [i, side] of [hud.mine, hud.foe].entries()) {
    write(side.text, hyphened(hud.counts[i]!));
    style(side.fill, 'width', percent(forces[i]!.now / Math.max(1, forces[i]!.full)));
  }
}

function showCapture(s: BattleState): void {
  const { hud, capture, grid } = s;
  const { by, holder, shown } = capture;
  const place = T(grid.terrain === 'pass' ? '关隘' : '城中心');
  const held = holder ? Tf('{place}：{team}', { place, team: teamName(s, holder) }) : place;
  write(hud.captureText, by ? Tf('{team} 占领中', { team: teamName(s, by) }) : held);
  const team = teamOfHolder(s, by ?? holder);
  const side = (by ?? holder) === 'b' ? 'b' : 'a';
  style(hud.captureFill, 'background', team ? cssColor(teamOf(s, side, team)) : '#f2e6c0');
  style(hud.captureFill, 'width', percent(by ? shown : holder ? 1 : 0));
  write(hud.captureShare, by ? `${Math.round(100 * shown)}%` : '');
}

/** In every frame, after the picture's things have moved. */
export function hudTick(s: BattleState, _t: number): void {
  const { hud, layers, battle, phase } = s;
  layers.hud.hidden = !hud.on;
  if (!hud.on || !battle) return;
  // The demo's times are the phone's own.
  const now = wallNow() + (s.stopDemo ? 0 : (s.options.skew?.() ?? 0));
  const deploying = phase === 'deploy';
  const fighting = phase === 'battle' && battle.hud.top;
  style(layers.hud, 'top', `${s.insets.top}px`);
  show(hud.deploy, deploying && battle.hud.deploy);
  show(hud.top, fighting);
  // The fight has taken as long as it says with the result.
  if (deploying || !s.steps.over) write(deploying ? hud.countdown : hud.time, timeLeft(s.endsAt - now));
  if (fighting) showForces(s);

  const taking = fighting && s.capture.point !== null;
  show(hud.capture, taking);
  if (taking) showCapture(s);
  const under = Math.max(CAPTURE, TOP + hud.topHigh);
  style(hud.capture, 'top', `${under}px`);
  hud.tipTop = under + (taking ? CAPTURE_HIGH : NO_CAPTURE);
  style(hud.tip, 'top', `${hud.tipTop}px`);
  style(layers.effects, '--notices', `${Math.max(84, hud.tipTop + hud.tipHigh + 6)}px`);

  const left = s.marchUntil - now;
  show(hud.march, deploying && left > 0);
  if (deploying && left > 0)
    write(hud.march, Tf('部队行军中，{hm} 到（还有 {left}）', { hm: clockTime(s.marchUntil), left: timeLeft(left) }));
}

/** Spectators take no side: blue fights orange. */
const COLOURS = {
  player: [
    ['#3ab04a', '#5ad06a', '#2a8a3a'],
    ['#d8382a', '#f05a4a', '#a82a1a'],
  ],
  spectator: [
    ['#4a9ae8', '#7ab8f0', '#2a6ab0'],
    ['#e8a030', '#f0c060', '#b07010'],
  ],
} as const;

/** Writes the texts that stay, at each opening and after a change of language. */
export function relabel({ layers: { reset }, hud, spectator }: BattleState): void {
  reset.title = reset.ariaLabel = T('回到默认视角');
  write(hud.deployName, T('布阵'));
  write(hud.deployHint, T('把卡片拖到绿色格子上，一格一支部队'));
  hud.deployHint.hidden = spectator;
  for (const [i, side] of [hud.mine, hud.foe].entries()) {
    const [mark, light, deep] = COLOURS[spectator ? 'spectator' : 'player'][i]!;
    side.flag.style.background = mark;
    side.fill.style.background = `linear-gradient(${light},${deep})`;
  }
}

/** What to do with the selected squad. */
export function drawTip(s: BattleState): void {
  const { hud, units, hands, phase, battle, naval } = s;
  const u = units.get(hands.selected ?? '');
  show(hud.tip, u !== undefined && phase === 'battle' && battle?.hud.top === true);
  hud.tip.textContent = '';
  if (!u) return;
  const leader = warText(s, u.record.general?.name);
  const words = [
    Tf('已选：{name}', { name: translate(lookup(UNIT_NAMES, u.kind, u.kind)) }),
    leader && ` · ${leader}`,
    u.manual ? T('（手动）') : '',
    `  · ${T(naval?.shipOf(u.id) ? '点海面转向 · 点敌船集火' : '点地面走过去 · 点敌人攻击')}`,
  ];
  hud.tip.append(words.join(''));
  for (const [text, colour] of [
    ['▼ 被我克', '#7af07a'],
    ['▼ 克我', '#ff8a7a'],
  ] as const) {
    hud.tip.append('　');
    element(hud.tip, `display:inline-block;white-space:nowrap;color:${colour}`, T(text));
  }
}
