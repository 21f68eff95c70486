/** The slide that follows a gesture whose fingers lifted while they were still moving. */

import { clamp } from '../../core/motion.ts';

/** What hands do to a camera: pixels of pan and tilt, the natural log of a zoom factor, radians of turn. */
interface HandMotion {
  x: number;
  y: number;
  zoom: number;
  turn: number;
  tilt: number;
}

/** Web views deliver touches in bursts, so a speed is taken over this much real movement, never between two events. */
const WINDOW_MS = 100;
const SHORTEST_SPAN_S = 0.05;
/** A finger that rested this long before it lifted meant to stop. */
const REST_MS = 70;

const still = (): HandMotion => ({ x: 0, y: 0, zoom: 0, turn: 0, tilt: 0 });

function faster(speed: HandMotion, pan: number, zoom: number, turn: number, tilt: number): boolean {
  return (
    Math.abs(speed.x) + Math.abs(speed.y) > pan ||
    Math.abs(speed.zoom) > zoom ||
    Math.abs(speed.turn) > turn ||
    Math.abs(speed.tilt) > tilt
  );
}

export class Inertia {
  running = false;
  /** Per second. */
  speed = still();
  private recent: { time: number; motion: HandMotion }[] = [];

  record(time: number, motion: Partial<HandMotion>): void {
    this.recent.push({ time, motion: { ...still(), ...motion } });
    this.forgetBefore(time - WINDOW_MS);
  }

  forget(): void {
    this.recent = [];
  }

  stop(): void {
    this.running = false;
    this.speed = still();
    this.forget();
  }

  /** The hands are off: slide on when they were still moving. */
  release(time: number): void {
    const last = this.recent[this.recent.length - 1];
    this.forgetBefore(time - WINDOW_MS);
    const moves = this.recent;
    this.stop();
    if (!last || time - last.time > REST_MS || moves.length < 2) return;
    const span = Math.max(SHORTEST_SPAN_S, (time - moves[0]!.time) / 1000);
    const speed = (part: keyof HandMotion, limit: number) =>
      clamp(moves.reduce((sum, { motion }) => sum + motion[part], 0) / span, -limit, limit);
    this.speed = {
      x: speed('x', 1600),
      y: speed('y', 1600),
      zoom: speed('zoom', 2.5),
      turn: speed('turn', 2.5),
      tilt: speed('tilt', 900),
    };
    this.running = this.isFast();
  }

  /** Whether the view slides so fast that a hand would want to halt it; what is slower has all but arrived. */
  isFast(): boolean {
    return faster(this.speed, 60, 0.25, 0.2, 60);
  }

  /** A wheel notch glides on a little; notches in a row add up. */
  nudgeZoom(speed: number): void {
    this.speed = { ...still(), zoom: clamp(this.speed.zoom + speed, -4, 4) };
    this.running = true;
  }

  /** How far it goes in `dt` seconds, however many they are: slow phones slide as far as others, and no longer. */
  glide(dt: number): HandMotion {
    const { x, y, zoom, turn, tilt } = this.speed;
    const left = Math.exp(-7.5 * dt);
    const zoomLeft = Math.exp(-9 * dt);
    const way = (1 - left) / 7.5;
    this.speed = { x: x * left, y: y * left, zoom: zoom * zoomLeft, turn: turn * left, tilt: tilt * left };
    if (!faster(this.speed, 8, 0.02, 0.02, 8)) this.stop();
    return { x: x * way, y: y * way, zoom: (zoom * (1 - zoomLeft)) / 9, turn: turn * way, tilt: tilt * way };
  }

  private forgetBefore(time: number): void {
    while (this.recent.length > 0 && this.recent[0]!.time < time) this.recent.shift();
  }
}
