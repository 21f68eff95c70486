/**
 * Pets that guard a field lean on a stick and look about; those who help a friend wave now and then. When a
 * raider comes, a guard takes its stand, and then shows how it ended.
 */

import { Group, MeshBasicMaterial } from 'three';
import type { PetParts } from '../../art/pets/types.ts';
import { shared } from '../../core/dispose.ts';
import { shortAngle, smooth01 } from '../../core/motion.ts';
import { parseTime, record, text } from '../../core/outside.ts';
import { type Pieces, shapeOf } from '../../core/pieces.ts';
import { cylinder, sharedShape, sphere } from '../../core/shapes.ts';
import type { RaidEvent } from '../../records.ts';
import type { GuardInfo, GuardKit, Moment } from './api.ts';
import { createAttachments, OVER_TAGS, type Prop, thing } from './attach.ts';

/** Seconds from the first cry to the end, and when the outcome shows. */
const ALERT = 3.8;
const OUTCOME = 2.4;
/** A raid that was seen later than this is old news. */
const FRESH_MS = 40_000;
const MOST_REMEMBERED = 20;

const { sin, abs, min, max, PI } = Math;

const loud = shared(new MeshBasicMaterial({ vertexColors: true, transparent: true, depthTest: false }));
const sweat = shared(new MeshBasicMaterial({ color: 0x9fd8ff }));

/** Its length below the hand reaches the ground. */
const stickShape = (below: number) => (pieces: Pieces) => {
  const length = below + 0.8;
  pieces.place(cylinder(6, 0.78), 0x8a5a2e, [0, length / 2 - below, 0], [0.08, length, 0.08]);
  pieces.place(sphere(8, 6), 0x5a3418, [0, length - below, 0], 0.13);
};

function makeStick({ armR, hand }: PetParts): Prop {
  const below = Math.round(20 * (armR.position.y + hand.position.y)) / 20;
  return { object: thing(sharedShape(`guard stick ${below}`, () => shapeOf(stickShape(below)))) };
}

/** Red with a white rim, which comes first and so lies behind. */
function cry(pieces: Pieces): void {
  for (const [color, rim] of [
    [0xffffff, 0.08],
    [0xff3a2a, 0],
  ] as const) {
    pieces.place(cylinder(8, 1.6), color, [0, 0.32, 0], [0.12 + rim, 0.4 + rim, 0.12 + rim]);
    pieces.place(sphere(8, 6), color, [0, 0, 0], 0.15 + rim);
  }
}

/** Over the head: a cry, and for those who lose, a drop of sweat. */
interface Mark extends Prop {
  cry: Prop['object'];
  drop: Prop['object'];
}

function makeMark(): Mark {
  const object = new Group();
  object.position.y = 0.5;
  const mark = {
    object,
    cry: thing(
      sharedShape('raid cry', () => shapeOf(cry)),
      loud,
    ),
    drop: thing(sphere(8, 6), sweat),
  };
  mark.drop.scale.set(0.12, 0.18, 0.12);
  mark.drop.position.set(0.42, -0.5, 0.3);
  mark.cry.renderOrder = OVER_TAGS;
  object.add(mark.cry, mark.drop);
  return mark;
}

/** Left, right and back, once in six seconds: 1 is all the way to the left. */
export function glance(seconds: number): number {
  const q = ((seconds % 6) + 6) % 6;
  if (q < 2.6) return smooth01((q - 1) / 0.6);
  return q < 4.4 ? 1 - 2 * smooth01((q - 2.6) / 0.8) : smooth01((q - 4.4) / 0.6) - 1;
}

interface Alert {
  start: number;
  defended: boolean;
}

export function createGuardKit(): GuardKit {
  const seen = new Map<string, Set<string>>();
  const alerts = new Map<string, Alert>();
  const props = createAttachments({ stick: ['hand', makeStick], mark: ['head', makeMark] });

  /** True once for each raid. */
  function isNews(key: string, raid: string): boolean {
    if (raid === '') return false;
    let known = seen.get(key);
    if (!known) seen.set(key, (known = new Set()));
    if (known.has(raid)) return false;
    known.add(raid);
    if (known.size > MOST_REMEMBERED) known.delete(known.values().next().value!);
    return true;
  }

  function hear(key: string, info: GuardInfo, { seconds, serverMs, near }: Moment): void {
    const raid = record<RaidEvent>(info.raid);
    if (!isNews(key, text(raid.raidId)) || !near) return;
    const concerned = raid.defender === 'self' || info.guarding || info.helping;
    if (concerned && serverMs - parseTime(raid.at) < FRESH_MS)
      alerts.set(key, { start: seconds, defended: raid.result === 'defended' });
  }

  /** Leaning on the stick. */
  function stand(parts: PetParts, helping: boolean, near: boolean, seconds: number): void {
    const { armR, armL, body, head } = parts;
    const stick = props.hang(parts, 'stick').object;
    armR.rotation.set(-0.35, 0, 0.12);
    stick.rotation.set(0.35, 0, -0.12);
    if (helping) armL.rotation.set(0.55, 0, 0.35);
    else armL.rotation.set(-1.35, 0, -0.85);
    if (!near) return;
    const wave = seconds % 9;
    if (helping && wave < 0.9) armL.rotation.set(-2.6, 0, -0.2 + 0.35 * sin((wave / 0.9) * 3 * PI));
    // Its face is on its body; the hat hurries ahead.
    head.rotation.y = 0.25 * glance(seconds);
    body.rotation.y = 0.5 * glance(seconds - 0.15);
  }

  function fight(parts: PetParts, age: number): void {
    const { armR, armL, body, head, legL, legR } = parts;
    const stick = props.hang(parts, 'stick').object;
    const spread = smooth01((age - 0.2) / 0.3);
    legL.rotation.z = 0.35 * spread;
    legR.rotation.z = -0.35 * spread;
    body.position.y = -0.07 * spread + 0.012 * abs(sin(14 * age));
    armR.rotation.x = -0.35 - 1.15 * spread;
    stick.rotation.x = 0.35 + 2.25 * spread;
    armL.rotation.set(-1.35 + 0.2 * spread, 0, -0.85 + 0.55 * spread);
    head.rotation.x = -0.12 * spread;
  }

  function triumph(parts: PetParts, age: number): void {
    parts.body.position.y = 0.28 * sin(min(1, age / 0.6) * PI);
    parts.armR.rotation.set(-2.9, 0, 0.1);
    props.hang(parts, 'stick').object.rotation.set(2.7, 0, 0);
    parts.armL.rotation.set(-2.6, 0, -0.4);
  }

  function despair({ head, body, armL }: PetParts, age: number): void {
    const down = smooth01(age / 0.5);
    head.rotation.x = 0.2 * down;
    body.rotation.x = 0.3 * down;
    body.position.y = -0.04 * down;
    armL.rotation.set(0.1, 0, 0.15);
  }

  function alarm(parts: PetParts, { start, defended }: Alert, seconds: number, turn: number): void {
    const age = seconds - start;
    const { object, cry, drop } = props.hang(parts, 'mark');
    cry.visible = age < OUTCOME;
    drop.visible = !cry.visible && !defended;
    object.scale.setScalar(1 + 1.5 * max(0, 0.4 - age));
    parts.body.rotation.y = turn * smooth01(age / 0.35);
    parts.head.rotation.y = 0;
    if (age < OUTCOME) fight(parts, age);
    else if (defended) triumph(parts, age - OUTCOME);
    else despair(parts, age - OUTCOME);
  }

  function forget(key: string, parts: PetParts): void {
    alerts.delete(key);
    props.drop(parts);
  }

  return {
    forget,

    pose(parts, key, info, moment, yaw) {
      const { seconds, near } = moment;
      if (info.raid) hear(key, info, moment);
      const alert = alerts.get(key);
      const age = alert ? seconds - alert.start : -1;
      const alarmed = alert !== undefined && age >= 0 && age <= ALERT;
      if (!alarmed) {
        alerts.delete(key);
        props.drop(parts, 'mark');
      }
      if (!info.guarding && !info.helping && !alarmed) {
        props.drop(parts);
        return;
      }
      // Pets side by side look about each in their own time.
      const ahead = 0.9 * (key.charCodeAt(0) % 7);
      stand(parts, !info.guarding && Boolean(info.helping), near, seconds + ahead);
      if (alarmed) alarm(parts, alert, seconds, info.toward === null ? 0 : shortAngle(info.toward - yaw));
    },

    dispose() {
      seen.clear();
      alerts.clear();
    },
  };
}
