/** The mixing desk: three buses, and behind them what keeps a phone's small speaker from crackling. */

export interface Mixer {
  effects: GainNode;
  music: GainNode;
  ambience: GainNode;
  master: GainNode;
}

export interface Volumes {
  music: number;
  sfx: number;
  mute: boolean;
}

const SFX_LP_HZ = 6000;
const BED_LP_HZ = 5000;
/** What each bus plays at full volume: at the volumes that a host begins with, this is the balance of the town. */
const MUSIC = 0.35;
const AMBIENCE = 0.1;
const EFFECTS = 0.7;
/** The soft clipper sees mixed signals up to this size and lets none out above its ceiling (−3.1 dBFS). */
const CLIP_RANGE = 4;
const CEILING = 0.7;

function softClip(): Float32Array<ArrayBuffer> {
  const curve = new Float32Array(2048);
  for (let i = 0; i < curve.length; i++) {
    const x = ((i / (curve.length - 1)) * 2 - 1) * CLIP_RANGE;
    curve[i] = CEILING * Math.tanh(x / CEILING);
  }
  return curve;
}

export function createMixer(context: BaseAudioContext): Mixer {
  const clipper = context.createWaveShaper();
  clipper.curve = softClip();
  clipper.oversample = '2x';
  clipper.connect(context.destination);

  const gain = (to: AudioNode, value = 1) => {
    const node = context.createGain();
    node.gain.value = value;
    node.connect(to);
    return node;
  };
  const squeeze = (
    to: AudioNode,
    settings: Partial<Record<'threshold' | 'knee' | 'ratio' | 'attack' | 'release', number>>,
  ) => {
    const node = context.createDynamicsCompressor();
    for (const [name, value] of Object.entries(settings)) node[name as keyof typeof settings].value = value;
    node.connect(to);
    return node;
  };
  const soften = (to: AudioNode, hz: number) => {
    const node = context.createBiquadFilter();
    node.type = 'lowpass';
    node.frequency.value = hz;
    node.Q.value = 0.5;
    node.connect(to);
    return node;
  };

  const limiter = squeeze(gain(clipper, 1 / CLIP_RANGE), {
    threshold: -10,
    knee: 0,
    ratio: 20,
    attack: 0.001,
    release: 0.08,
  });
  const master = gain(squeeze(limiter, { threshold: -14, ratio: 4 }));
  const bed = soften(master, BED_LP_HZ);
  return { effects: gain(soften(master, SFX_LP_HZ)), music: gain(bed), ambience: gain(bed), master };
}

/** Holds a gain where it is now, so that a new course starts without a jump. */
export function hold(gain: AudioParam, now: number): AudioParam {
  const value = gain.value;
  gain.cancelScheduledValues(now);
  return gain.setValueAtTime(value, now);
}

export function applyVolumes(mixer: Mixer, { music, sfx, mute }: Volumes, timeConstant: number): void {
  const now = mixer.master.context.currentTime;
  const glide = (node: GainNode, to: number) => hold(node.gain, now).setTargetAtTime(to, now, timeConstant);
  glide(mixer.master, mute ? 0 : 1);
  glide(mixer.music, music * MUSIC);
  glide(mixer.ambience, sfx * AMBIENCE);
  glide(mixer.effects, sfx * EFFECTS);
}
