/** Pets that fish from the shore, with a line to their float, or go out to sea in their own boats. */

import { Vector3 } from 'three';
import type { BoatKind } from '../../art/env/boats.ts';
import type { PetParts } from '../../art/pets/types.ts';
import { record, text } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import type { PetTask } from '../../model/types.ts';
import type { TaskDetail } from '../../records.ts';
import type { SeaKit, Shore } from './api.ts';
import { createAttachments } from './attach.ts';
import { type Course, courseOf } from './sea/course.ts';
import { makeLine, poseLine } from './sea/line.ts';
import { findSea, type SeaWay } from './sea/open-sea.ts';
import { phaseOf } from './sea/phase.ts';
import { CAPS, FIGURES, makeBoat, SEA, sail } from './sea/trip.ts';

interface Trip {
  /** Of the task that it belongs to. */
  id: string;
  way: SeaWay | null;
  /** When the way was sought last, on the pet's clock. */
  soughtAt: number;
  course: Course | null;
  /** From the pet's place to where it is now, while it is afloat. */
  offset: Vector3;
  afloat: boolean;
  /** The pet was turned towards the sea. */
  turned: boolean;
}

/** Far away a boat leaves no foam. */
const STILL = CAPS.low;

function boatOf(task: PetTask, own: unknown): BoatKind {
  const ship = record<TaskDetail>(task.detail).ship ?? task.ship ?? own;
  return ship === 'big_ship' ? ship : 'boat';
}

export function createSeaKit(quality: Quality): SeaKit {
  const caps = CAPS[quality];
  const trips = new Map<string, Trip>();
  const props = createAttachments({
    line: ['effects', makeLine],
    boat: ['root', makeBoat('boat')],
    big_ship: ['root', makeBoat('big_ship')],
  });

  /** What was found out for a task holds until the next one. */
  function tripOf(key: string, activity: string, task: PetTask, kind: BoatKind): Trip {
    const id = [activity, text(task.id) || text(task.startedAt), kind].join(' ');
    let trip = trips.get(key);
    if (trip?.id !== id) {
      trip = { id, way: null, soughtAt: 0, course: null, offset: new Vector3(), afloat: false, turned: false };
      trips.set(key, trip);
    }
    return trip;
  }

  /** Looks for the sea until it is found, and once a second for a better way while tiles are still to arrive. */
  function seek(trip: Trip, { tileAt, x, z }: Shore, seconds: number): void {
    if (trip.way?.sure || (trip.way && Math.abs(seconds - trip.soughtAt) < 1)) return;
    trip.soughtAt = seconds;
    const way = findSea(tileAt, x, z);
    const { way: before } = trip;
    const same = before && way && before.x === way.x && before.z === way.z && before.end === way.end;
    if (!same) trip.course = null;
    trip.way = way;
  }

  function comeAshore(parts: PetParts, trip: Trip): void {
    if (trip.turned) {
      parts.root.rotation.y = 0;
      parts.effects.position.set(0, 0, 0);
    }
    if (!trip.afloat) return;
    props.drop(parts, 'boat', 'big_ship');
    parts.hand.visible = true;
    trip.afloat = false;
  }

  function fish(parts: PetParts, trip: Trip, { yaw, height }: Shore, seconds: number): void {
    comeAshore(parts, trip);
    // Without a float of its own the pet fishes in a water that it already faces.
    trip.turned = parts.float.visible && trip.way !== null;
    if (trip.turned) {
      parts.root.rotation.y = Math.atan2(trip.way!.x, trip.way!.z) - yaw;
      // The float lies on the sea, not on the ground that the pet stands on.
      parts.effects.position.set(0, SEA - height, trip.way!.shore - 1);
    }
    if (parts.float.visible) poseLine(parts, props.hang(parts, 'line'), seconds);
    else props.drop(parts, 'line');
  }

  function forget(key: string, parts: PetParts): void {
    const trip = trips.get(key);
    if (!trip) return;
    comeAshore(parts, trip);
    props.drop(parts);
    trips.delete(key);
  }

  return {
    forget,

    pose(parts, key, task, { seconds, serverMs, near }, shore) {
      const activity = text(task?.activity) || text(task?.kind);
      if (!task || (activity !== 'fish' && activity !== 'sea_fish')) {
        forget(key, parts);
        return;
      }
      const kind = boatOf(task, shore.boat);
      const before = trips.get(key);
      const trip = tripOf(key, activity, task, kind);
      if (before && before !== trip) comeAshore(parts, before);
      seek(trip, shore, seconds);
      if (activity === 'fish' || !trip.way) {
        fish(parts, trip, shore, seconds);
        return;
      }
      props.drop(parts, 'line');
      // The rod stays at home.
      parts.hand.visible = parts.float.visible = false;
      trip.course ??= courseOf(
        shore,
        trip.way,
        FIGURES[kind],
        FIGURES[kind].distance * (record<TaskDetail>(task.detail).far ? 1.5 : 1),
        [...trips.values()].flatMap((other) => (other.afloat && other.course ? other.course : [])),
      );
      trip.afloat = trip.turned = true;
      const phase = phaseOf(task, serverMs);
      const boat = props.hang(parts, kind);
      const { course, offset } = trip;
      sail({ parts, boat, course, phase, shore, seconds, caps: near ? caps : STILL }, offset);
    },

    offsetOf(key) {
      const trip = trips.get(key);
      return trip?.afloat ? trip.offset : null;
    },

    dispose: () => trips.clear(),
  };
}
