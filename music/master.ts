/** The last hand on every file: equally loud, never clipped, and with its seam where it is quietest. */

import { loudness } from './loudness.ts';
import { around, filter, samples, type Wave } from './sound.ts';

const LOUDNESS = -18;
/** Below full scale, since the encoder may add a little to a peak. */
const CEILING = 0.8;

/** Turns the sound down around each peak, and so slowly that nobody hears it. */
function limit(ring: Wave): Wave {
  const reach = samples(0.015);
  const { length } = ring;
  const gain = new Float32Array(length).fill(1);
  ring.forEach((x, i) => {
    const room = CEILING / Math.abs(x);
    if (room >= 1) return;
    for (let k = i - reach; k <= i + reach; k++) {
      const at = (k + length) % length;
      gain[at] = Math.min(room, gain[at]!);
    }
  });
  let sum = 0;
  for (let k = -reach; k < reach; k++) sum += gain[(k + length) % length]!;
  return ring.map((x, i) => {
    sum += gain[(i + reach) % length]!;
    const smooth = sum / (2 * reach + 1);
    sum -= gain[(i - reach + length) % length]!;
    return x * smooth;
  });
}

/** Where a loop begins, it may be heard that a player's resampler starts anew: best in a quiet moment. */
function fromQuiet(ring: Wave, within: number): Wave {
  const span = samples(0.004);
  let best = 0;
  let least = Number.POSITIVE_INFINITY;
  for (let back = 0; back < samples(within); back += span / 4) {
    let size = 0;
    for (let i = -span; i < span; i++) size += Math.abs(ring[(ring.length - back + i) % ring.length]!);
    if (size < least) [least, best] = [size, back];
  }
  const out = new Float32Array(ring.length);
  out.set(ring.subarray(ring.length - best));
  out.set(ring.subarray(0, ring.length - best), best);
  return out;
}

export function master(ring: Wave, quiet = 0.1): Wave {
  const rumble = filter();
  let out = around(ring, (x) => rumble(x, 55).high);
  // A limited sound is a little quieter than it was: a second and a third turn make up for it.
  for (let turn = 0; turn < 3; turn++) {
    const gain = 10 ** ((LOUDNESS - loudness(out)) / 20);
    out = limit(out.map((x) => gain * x));
  }
  return fromQuiet(out, quiet);
}

/** What is played once ends in silence. */
export function once(sound: Wave): Wave {
  const fade = samples(0.6);
  return sound.map((x, i) => x * Math.min(1, (sound.length - 1 - i) / fade));
}
