/** Every effect by name, to be heard at a touch, with its wave: each should look and sound like no other. */

import { files } from '../music/files.ts';
import type { SoundEffect } from '../tovaro-3d/model/sounds.ts';
import { SFX } from '../tovaro-3d/services/audio/effects.ts';
import { createSoundEngine } from '../tovaro-3d/services/audio/engine.ts';
import { readFile, SoundFiles } from '../tovaro-3d/services/audio/files.ts';
import { Loop } from '../tovaro-3d/services/audio/loop.ts';
import { RENDER_RATE, renderEffect } from '../tovaro-3d/services/audio/render.ts';
import { ZONE_KINDS } from '../tovaro-3d/services/audio/zones.ts';

/**
 * Builds a page of effect buttons, each with its waveform, length and peak level, beside buttons
 * that loop recorded files and a choice of place for the background. The AudioContext on window is
 * replaced before the first engine is made, so contexts created through it from then on end in a
 * switchable high-pass. All cards exist before the first is rendered, so a click may reach one
 * that has not been measured. CEILING is drawn as two guide lines and limits nothing.
 */
const CEILING = 0.7;

/** What a phone's own speaker leaves out. */
const SMALL_HZ = 250;
const phone = document.querySelector<HTMLInputElement>('#phone')!;
const cuts: BiquadFilterNode[] = [];
/**
 * A high-pass at 0 Hz lets everything through, so the filters stay connected and only their
 * frequency changes.
 */
const cut = () => {
  for (const { frequency } of cuts) frequency.value = phone.checked ? SMALL_HZ : 0;
};
phone.addEventListener('change', cut);

/** Everything on this page leaves through here. */
window.AudioContext = class extends AudioContext {
  private out?: BiquadFilterNode;

  /**
   * The two filters are made on the first read and sit in series, which doubles the slope to 24 dB
   * per octave. The chain must end in super.destination, since this.destination would give back
   * the filter itself. A new filter starts at 350 Hz, so cut() has to run here to match the box.
   */
  override get destination(): AudioDestinationNode {
    if (!this.out) {
      const steep = new BiquadFilterNode(this, { type: 'highpass' });
      this.out = new BiquadFilterNode(this, { type: 'highpass' });
      this.out.connect(steep).connect(super.destination);
      cuts.push(this.out, steep);
      cut();
    }
    return this.out as unknown as AudioDestinationNode;
  }
};

let engine = createSoundEngine();
const grid = document.querySelector('main')!;
const all = document.querySelector<HTMLButtonElement>('#all')!;
const wait = (seconds: number) => new Promise((resolve) => setTimeout(resolve, seconds * 1000));

interface Card {
  name: SoundEffect;
  button: HTMLButtonElement;
  canvas: HTMLCanvasElement;
  note: HTMLElement;
  seconds: number;
}

function card(name: SoundEffect): Card {
  const button = document.createElement('button');
  const canvas = document.createElement('canvas');
  const note = document.createElement('small');
  button.type = 'button';
  button.append(name, canvas, note);
  grid.append(button);
  const made = { name, button, canvas, note, seconds: 1 };
  button.addEventListener('click', () => play(made));
  return made;
}

/**
 * The engine is looked up anew in each round of the wait, so one that replaced it after a change
 * of place is the one that plays. A card not yet measured lights up for 1 second.
 */
async function play({ name, button, seconds }: Card): Promise<void> {
  engine.set({});
  while (engine.get().state !== 'running') await wait(0.03);
  engine.ui(name);
  button.classList.add('on');
  await wait(seconds);
  button.classList.remove('on');
}

function draw({ canvas }: Card, wave: Float32Array): void {
  canvas.width = canvas.clientWidth * devicePixelRatio;
  canvas.height = canvas.clientHeight * devicePixelRatio;
  const { width, height } = canvas;
  const pen = canvas.getContext('2d')!;
  const y = (value: number) => (height / 2) * (1 - value);
  pen.fillStyle = '#dccdb2';
  for (const line of [-CEILING, 0, CEILING]) pen.fillRect(0, y(line), width, 1);
  pen.fillStyle = '#c2502e';
  // Each pixel column spans the lowest to the highest sample of its share: 24000 samples over 300
  // pixels give 80 a column. With fewer samples than pixels some shares are empty, their limits
  // are infinite, and fillRect draws nothing.
  for (let x = 0; x < width; x++) {
    const part = wave.subarray((x * wave.length) / width, ((x + 1) * wave.length) / width);
    const top = y(Math.max(...part));
    pen.fillRect(x, top, 1, Math.max(1, y(Math.min(...part)) - top));
  }
}

/** Music and life of a place, as loud as in the town: how effects stand out from them is heard here. */
const place = document.querySelector<HTMLSelectElement>('#place')!;
for (const kind of ['town', ...ZONE_KINDS, 'night']) place.add(new Option(kind));
place.addEventListener('change', () => {
  engine.dispose();
  engine = createSoundEngine();
  engine.set({ base: '/audio' });
  if (place.selectedIndex > 0) engine.setZone(place.value, place.value === 'night', false);
});

/** Every file alone goes round and round until another one or the same is touched. */
let speaker: AudioContext | undefined;
const recorded = new SoundFiles(readFile);
recorded.setBase('/audio');
let loop: Loop | null = null;
for (const name of files.keys()) {
  const button = document.createElement('button');
  button.type = 'button';
  button.textContent = name;
  button.addEventListener('click', async () => {
    speaker ??= new AudioContext();
    const next = loop?.name === name ? null : new Loop(name, speaker.destination, 0.4);
    loop?.leave();
    loop = next;
    for (const one of document.querySelectorAll('nav button'))
      one.classList.toggle('on', next !== null && one === button);
    // When next is null the argument is skipped along with the call, so stopping loads nothing.
    next?.begin(await recorded.load(speaker, name));
  });
  document.querySelector('nav')!.append(button);
}

let playing = false;
all.addEventListener('click', async () => {
  playing = !playing;
  all.textContent = playing ? 'Stop' : 'Play all';
  for (const one of cards) {
    // A stop is noticed only here, after the current effect and its pause have run out.
    if (!playing) return;
    one.button.scrollIntoView({ block: 'center' });
    await play(one);
    await wait(0.3);
  }
  playing = false;
  all.textContent = 'Play all';
});

const cards = (Object.keys(SFX) as SoundEffect[]).map(card);
for (const one of cards) {
  const wave = await renderEffect(one.name);
  // The end is the last sample above 0.001, about -60 dB, so a fading tail adds neither length nor
  // picture. A peak of 0.5 is shown as -6 dB.
  const last = wave.reduce((end, sample, i) => (Math.abs(sample) > 0.001 ? i : end), 0);
  const peak = wave.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  one.seconds = last / RENDER_RATE;
  one.note.textContent = `${one.seconds.toFixed(1)} s, ${Math.round(20 * Math.log10(peak))} dB`;
  draw(one, wave.subarray(0, last));
}
Object.assign(window, { shotReady: true });
