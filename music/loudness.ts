/** Loudness as broadcasters measure it (ITU-R BS.1770): what the ear weighs, without the pauses. */

const biquad = (b0: number, b1: number, b2: number, a1: number, a2: number) => {
  let [s1, s2] = [0, 0];
  return (x: number) => {
    const y = b0 * x + s1;
    s1 = b1 * x - a1 * y + s2;
    s2 = b2 * x - a2 * y;
    return y;
  };
};

const RATE = 48_000;

const level = (power: number) => 10 * Math.log10(power + 1e-12) - 0.691;
const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/** The power of each stretch of four steps, as the ear weighs it. */
function stretches(wave: Float32Array, step: number): number[] {
  const head = biquad(1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585);
  const ear = biquad(1, -2, 1, -1.99004745483398, 0.99007225036621);
  const steps: number[] = [];
  let sum = 0;
  wave.forEach((x, i) => {
    sum += ear(head(x)) ** 2;
    if ((i + 1) % step > 0) return;
    steps.push(sum / step);
    sum = 0;
  });
  return steps.slice(3).map((_, i) => mean(steps.slice(i, i + 4)));
}

/** In LUFS, of one channel at 48 kHz. */
export function loudness(wave: Float32Array): number {
  const heard = stretches(wave, RATE / 10).filter((power) => level(power) > -70);
  const loud = heard.filter((power) => level(power) > level(mean(heard)) - 10);
  return level(mean(loud));
}

/** The loudest tenth of a second: how far a short sound stands out. */
export const loudest = (wave: Float32Array): number => level(Math.max(...stretches(wave, RATE / 40)));

/** What a phone's own speaker leaves of it: nothing below 250 Hz. */
export function onPhone(wave: Float32Array): Float32Array {
  const turn = (2 * Math.PI * 250) / RATE;
  const alpha = Math.sin(turn) / Math.SQRT2;
  const b = (1 + Math.cos(turn)) / 2 / (1 + alpha);
  const cut = () => biquad(b, -2 * b, b, (-2 * Math.cos(turn)) / (1 + alpha), (1 - alpha) / (1 + alpha));
  const [once, twice] = [cut(), cut()];
  return wave.map((x) => twice(once(x)));
}
