/*
 * Checks the encoded files in a browser and not their makers, since only the names in files are
 * used. Each sound is fetched, decoded and measured in turn. Whatever breaks a limit is gathered
 * first, so that one failure shows all the faults with their numbers.
 */
import { expect, test } from 'vitest';
import { files, RATE } from './files.ts';
import { loudness } from './loudness.ts';

async function decode(name: string): Promise<{ size: number; wave: Float32Array }> {
  const bytes = await (await fetch(`/audio/${name}.m4a`)).arrayBuffer();
  // Must be read before decoding, since decodeAudioData detaches the buffer and leaves its length
  // at 0.
  const size = bytes.byteLength;
  const sound = await new OfflineAudioContext(1, 1, RATE).decodeAudioData(bytes);
  return { size, wave: sound.getChannelData(0) };
}

/** How far the wave bends from its last sample into its first one, against its usual bends nearby. */
function click(wave: Float32Array): number {
  const span = RATE / 50;
  const round = [...wave.subarray(-span), ...wave.subarray(0, span)];
  const bends = round.slice(2).map((x, i) => Math.abs(x - 2 * round[i + 1]! + round[i]!));
  const usual = Math.sqrt(bends.reduce((sum, bend) => sum + bend ** 2, 0) / bends.length);
  // The seam lies between round[span - 1] and round[span]; these four bends are centred on the two
  // samples on either side of it.
  return Math.max(...bends.slice(span - 3, span + 1)) / usual;
}

function longestSilence(wave: Float32Array): number {
  let [silent, longest] = [0, 0];
  for (const x of wave) {
    silent = Math.abs(x) < 0.003 ? silent + 1 : 0;
    longest = Math.max(longest, silent);
  }
  return longest / RATE;
}

test('the shipped sounds are there, equally loud and unclipped, and the loops have no seam', async () => {
  let total = 0;
  const faults: object[] = [];
  for (const name of files.keys()) {
    const { size, wave } = await decode(name);
    const once = ['war_start', 'war_win', 'war_lose'].includes(name);
    const seconds = wave.length / RATE;
    const found = {
      name,
      seconds,
      loudness: loudness(wave),
      peak: wave.reduce((most, x) => Math.max(most, Math.abs(x)), 0),
      click: once ? 0 : click(wave),
      silence: once ? 0 : longestSilence(wave),
    };
    total += size;
    const long = once ? seconds > 3 && seconds < 15 : seconds >= 20 && seconds <= 60;
    // The peak may pass the master's ceiling of 0.8, which leaves room for what the encoder adds.
    if (!long || Math.abs(found.loudness + 18) > 0.5 || found.peak > 0.98 || found.click > 4 || found.silence > 1)
      faults.push(found);
  }
  expect(faults).toEqual([]);
  expect(total).toBeLessThan(6e6);
});
