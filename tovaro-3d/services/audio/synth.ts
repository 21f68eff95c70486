/**
 * The workshop of short sounds. An effect makes its own nodes, plays once and lets them go; the functions here
 * make effects and put them together, so that the catalogue reads like a list of recipes. Times are seconds,
 * frequencies Hz, and every peak is a factor on the volume asked for.
 */

export type Effect = (out: AudioNode, t: number, v: number) => void;

/** An exponential ramp can neither start nor end at nothing. */
const SILENCE = 0.0001;
/** A quicker start is heard as a click. */
const MIN_ATTACK = 0.006;

const noises = new WeakMap<BaseAudioContext, AudioBuffer>();

/** One second of white noise that every effect of a context reads from. */
function noiseOf(context: BaseAudioContext): AudioBuffer {
  let buffer = noises.get(context);
  if (!buffer) {
    buffer = context.createBuffer(1, context.sampleRate, context.sampleRate);
    const samples = buffer.getChannelData(0);
    for (let i = 0; i < samples.length; i++) samples[i] = Math.random() * 2 - 1;
    noises.set(context, buffer);
  }
  return buffer;
}

/** A gain that swells from silence to the peak and dies away again. */
function env(out: AudioNode, t: number, peak: number, attack: number, decay: number): GainNode {
  const gain = out.context.createGain();
  const top = t + Math.max(MIN_ATTACK, attack);
  // A source may start a sample before the ramp does, and that sample would be a click at full volume.
  gain.gain.value = 0;
  gain.gain.setValueAtTime(SILENCE, t);
  gain.gain.exponentialRampToValueAtTime(Math.max(SILENCE, peak), top);
  gain.gain.exponentialRampToValueAtTime(SILENCE, top + decay);
  gain.connect(out);
  return gain;
}

function filter(out: AudioNode, type: BiquadFilterType, frequency: number, q?: number): BiquadFilterNode {
  const node = out.context.createBiquadFilter();
  node.type = type;
  node.frequency.value = frequency;
  if (q !== undefined) node.Q.value = q;
  node.connect(out);
  return node;
}

function oscillator(out: AudioNode, wave: OscillatorType, from: number, to: number): OscillatorNode {
  const node = out.context.createOscillator();
  node.type = wave;
  node.connect(out);
  node.start(from);
  node.stop(to);
  return node;
}

type Tone = (f: number, peak: number, attack: number, decay: number, glide?: number) => Effect;

const tone =
  (wave: OscillatorType): Tone =>
  (f, peak, attack, decay, glide) =>
  (out, t, v) => {
    const end = t + attack + decay;
    const { frequency } = oscillator(env(out, t, peak * v, attack, decay), wave, t, end + 0.05);
    frequency.setValueAtTime(f, t);
    if (glide) frequency.exponentialRampToValueAtTime(glide, end);
  };

export const sine = tone('sine');
export const triangle = tone('triangle');
export const square = tone('square');
export const sawtooth = tone('sawtooth');

/**
 * A low tone that begins with an overtone. Nothing below some 250 Hz leaves a phone's own speaker, and there one hears
 * the overtone instead.
 */
export const deep: Tone = (f, peak, attack, decay, glide = f) => {
  const times = Math.ceil(350 / f);
  return mix(sine(f, peak, attack, decay, glide), sine(times * f, 0.85 * peak, attack, 0.5 * decay, times * glide));
};

type Hiss = (f: number, q: number, peak: number, attack: number, decay: number, sweep?: number) => Effect;

const hiss =
  (type: BiquadFilterType): Hiss =>
  (f, q, peak, attack, decay, sweep) =>
  (out, t, v) => {
    const end = t + attack + decay;
    const band = filter(env(out, t, peak * v, attack, decay), type, f, q);
    band.frequency.setValueAtTime(f, t);
    if (sweep) band.frequency.exponentialRampToValueAtTime(sweep, end);
    const noise = out.context.createBufferSource();
    noise.buffer = noiseOf(out.context);
    noise.loop = true;
    noise.connect(band);
    noise.start(t, Math.random() * 0.8);
    noise.stop(end + 0.05);
  };

export const low = hiss('lowpass');
export const high = hiss('highpass');
export const band = hiss('bandpass');

/** All parts at once. */
export const mix =
  (...parts: Effect[]): Effect =>
  (out, t, v) => {
    for (const part of parts) part(out, t, v);
  };

export const after =
  (seconds: number, ...parts: Effect[]): Effect =>
  (out, t, v) => {
    for (const part of parts) part(out, t + seconds, v);
  };

/** A recipe with chance in it: drawn anew each time it plays. */
export const fresh =
  (make: () => Effect): Effect =>
  (out, t, v) =>
    make()(out, t, v);

export const random = (from: number, to: number) => from + Math.random() * (to - from);

/** A stroke of work, heard a hundred times a minute: no two have quite the same pitch and force. */
export const stroke =
  (make: (pitch: number) => Effect): Effect =>
  (out, t, v) =>
    make(random(0.96, 1.04))(out, t, v * random(0.84, 1.19));

/** A part again and again; `late` puts off every second one, `loose` puts each off by up to so much. */
export const row =
  (count: number, gap: number, make: (index: number) => Effect, { late = 0, loose = 0 } = {}): Effect =>
  (out, t, v) => {
    for (let i = 0; i < count; i++) make(i)(out, t + i * gap + (i % 2) * late + random(0, loose), v);
  };

/** Several parts at chance moments. */
export const scatter =
  (count: number, from: number, to: number, make: () => Effect): Effect =>
  (out, t, v) => {
    for (let i = 0; i < count; i++) make()(out, t + random(from, to), v);
  };

/** A melody: one part for each pitch. */
export const notes = (pitches: readonly number[], gap: number, make: (f: number) => Effect): Effect =>
  row(pitches.length, gap, (i) => make(pitches[i]!));

/** A shouted syllable: one buzzing throat heard through two formants. */
export const voice =
  (f: number, d: number, volume = 1, formant1 = 700, formant2 = 1150): Effect =>
  (out, t, v) => {
    const mouth = env(out, t, 0.12 * volume * v, 0.02, d);
    const throat = out.context.createGain();
    for (const [formant, weight] of [
      [formant1, 1],
      [formant2, 0.6],
    ] as const) {
      const gain = out.context.createGain();
      gain.gain.value = weight;
      gain.connect(mouth);
      throat.connect(filter(gain, 'bandpass', formant, 5));
    }
    const { frequency } = oscillator(throat, 'sawtooth', t, t + d + 0.08);
    frequency.setValueAtTime(1.08 * f, t);
    frequency.exponentialRampToValueAtTime(0.85 * f, t + d);
  };

export const horn = (f: number, d: number, volume = 1): Effect =>
  mix(
    sawtooth(f, 0.07 * volume, 0.08, d),
    triangle(2 * f, 0.04 * volume, 0.1, 0.9 * d),
    sine(f / 2, 0.08 * volume, 0.06, d),
  );

export const thud = (f: number, volume = 1, d = 0.25): Effect =>
  mix(deep(f, 0.5 * volume, 0.003, d, 0.55 * f), low(700, 0.7, 0.35 * volume, 0.003, 0.6 * d));

export const clop = (volume = 1): Effect =>
  fresh(() =>
    mix(triangle(random(650, 850), 0.12 * volume, 0.001, 0.04, 420), band(1800, 2, 0.1 * volume, 0.001, 0.03)),
  );

/** A small xylophone note. */
export const wood = (f: number, volume = 1, d = 0.18): Effect =>
  mix(sine(f, 0.3 * volume, 0.006, d), sine(2.76 * f, 0.05 * volume, 0.006, 0.3 * d));

/** One cry of a gull. */
export const gullCall: Effect = (out, t, v) => {
  const beak = filter(env(out, t, 0.08 * v, 0.03, 0.24), 'lowpass', 2200);
  const { frequency } = oscillator(beak, 'triangle', t, t + 0.35);
  frequency.setValueAtTime(1150, t);
  frequency.exponentialRampToValueAtTime(850, t + 0.26);
};

/** A horse's cry: it climbs, falls and trembles all the way. */
export const whinny: Effect = (out, t, v) => {
  const nose = filter(env(out, t, 0.24 * v, 0.05, 1.05), 'bandpass', 1300, 1.5);
  const { frequency } = oscillator(nose, 'sawtooth', t, t + 1.2);
  frequency.setValueAtTime(700, t);
  frequency.linearRampToValueAtTime(1150, t + 0.2);
  frequency.exponentialRampToValueAtTime(420, t + 1.1);
  const tremble = out.context.createGain();
  tremble.gain.value = 60;
  tremble.connect(frequency);
  oscillator(tremble, 'sine', t, t + 1.2).frequency.value = 22;
};
