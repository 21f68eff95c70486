/** Music and ambience: they follow the place where the listener is, and the turns of a battle. */

import type { SoundContext } from './context.ts';
import { FADE, Loop } from './loop.ts';
import { hold } from './mixer.ts';
import { openDesk } from './output.ts';
import { zoneFor } from './zones.ts';

const ACCENT_DELAY_MS = 2500;

export function playFile(sound: AudioBuffer, out: AudioNode, level: number, at = 0): void {
  const gain = new GainNode(out.context, { gain: level });
  gain.connect(out);
  const source = new AudioBufferSourceNode(out.context, { buffer: sound });
  source.connect(gain);
  source.onended = () => gain.disconnect();
  source.start(at);
}

/** Reads the files that can be heard now. The others may never be needed, and phones pay for them. */
export function loadHeard(s: SoundContext): void {
  const { desk, volumes, files } = s;
  if (!desk || volumes.mute) return;
  const { context } = desk;
  const heard = volumes.sfx > 0 ? [...s.ambience.values()] : [];
  if (s.music && volumes.music > 0) heard.unshift(s.music);
  for (const loop of heard)
    if (!loop.playing) files.load(context, loop.name).then((sound) => s.desk && loop.begin(sound));
  // The music counts as used last: of what goes, one would miss it most.
  files.keep(heard.map((loop) => loop.name).reverse());
  if (s.asked || volumes.sfx === 0) return;
  s.asked = true;
  files.replacements(context, (effect, sound) => s.recorded.set(effect, sound)).catch(() => {});
}

/**
 * A piece of music that answers an event. That of a result takes the place of the battle's own; a host may also play it
 * in town, where the music goes on.
 */
export function sting(s: SoundContext, name: string): void {
  const ends = name !== 'war_start';
  if (ends && s.place.startsWith('war_')) {
    // Also while nothing can be heard, or it would be there again afterwards.
    s.music?.leave();
    s.music = null;
  }
  if (s.volumes.mute || s.paused) return;
  const desk = openDesk(s);
  if (!desk) return;
  s.stungAt = performance.now();
  const { context, mixer } = desk;
  let out = mixer.music;
  if (ends) {
    out = s.result = new GainNode(context);
    out.connect(mixer.music);
  }
  if (s.volumes.music === 0) return;
  s.files.load(context, name, true).then((sound) => {
    if (sound && s.desk) playFile(sound, out, 1);
  });
}

export function enterZone(s: SoundContext, kind: string, night: boolean, nearSea: boolean): void {
  const place = `${kind}|${Number(night)}|${Number(nearSea)}`;
  if (place === s.place) return;
  const wasBattle = s.place.startsWith('war_battle');
  s.place = place;
  if (kind === 'war_battle' && !wasBattle) sting(s, 'war_start');
  const zone = zoneFor(kind, night, nearSea);
  s.zone = zone;
  const desk = openDesk(s);
  if (!desk) return;
  const { context, mixer } = desk;
  if (kind.startsWith('war_') && s.result) {
    // In town the last battle's result may play to its end; under the next battle it may not.
    const now = context.currentTime;
    hold(s.result.gain, now).linearRampToValueAtTime(0, now + FADE);
    s.result = null;
  }
  if (s.music?.name !== zone.music) {
    s.music?.leave();
    s.music = new Loop(zone.music, mixer.music, 1);
  }
  surround(s, mixer.ambience, zone.amb);
  loadHeard(s);
  s.nextAccent = Math.max(s.nextAccent, performance.now() + ACCENT_DELAY_MS);
}

function surround({ ambience }: SoundContext, bus: AudioNode, sounds: readonly (readonly [string, number])[]): void {
  const wanted = new Map(sounds);
  for (const [name, loop] of ambience) {
    if (wanted.has(name)) continue;
    loop.leave();
    ambience.delete(name);
  }
  for (const [name, level] of wanted) {
    const loop = ambience.get(name);
    if (loop) loop.setLevel(level);
    else ambience.set(name, new Loop(name, bus, level));
  }
}
