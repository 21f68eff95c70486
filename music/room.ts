/** The room around the players: eight echoes that feed one another and lose their brightness on the way. */

import { around, filter, RATE, samples, type Wave } from './sound.ts';

export interface Room {
  /** Until the echo has died away. */
  seconds: number;
  /** How far apart its walls are: 1 is a living room. */
  size: number;
  /** Above this frequency the walls swallow more than they give back. */
  hz: number;
}

const PATHS = [0.0131, 0.0167, 0.0199, 0.0229, 0.0263, 0.0293, 0.0331, 0.0367];

export function inRoom(dry: Wave, { seconds, size, hz }: Room): Wave {
  const damping = 1 - Math.exp((-2 * Math.PI * hz) / RATE);
  const paths = PATHS.map((path, i) => ({
    line: new Float32Array(samples(path * size)),
    at: 0,
    echo: 0,
    loss: 10 ** ((-3 * path * size) / seconds),
    side: i % 2 ? -1 : 1,
  }));
  const rumble = filter();
  const level = 0.3 / Math.sqrt(seconds);
  return around(dry, (x) => {
    const input = rumble(x, 180).high;
    let sum = 0;
    let heard = 0;
    for (const path of paths) {
      path.echo += damping * (path.loss * path.line[path.at]! - path.echo);
      sum += path.echo;
      heard += path.side * path.echo;
    }
    // Each path hands its echo on to all others, so that a clap soon becomes a murmur.
    for (const path of paths) {
      path.line[path.at] = input + sum / 4 - path.echo;
      path.at = (path.at + 1) % path.line.length;
    }
    return level * heard;
  });
}
