/** One endless piece of music or ambience that fades in when its file has come, and fades out when it is left. */

import { hold } from './mixer.ts';

export const FADE = 1.5;

export class Loop {
  private readonly gain: GainNode;
  private source: AudioBufferSourceNode | null = null;
  private alive = true;

  constructor(
    readonly name: string,
    bus: AudioNode,
    private level: number,
  ) {
    this.gain = bus.context.createGain();
    this.gain.gain.value = 0;
    this.gain.connect(bus);
  }

  get playing(): boolean {
    return this.source !== null;
  }

  /** Its file has come, or will never come. A loop that was left meanwhile stays silent. */
  begin(sound: AudioBuffer | null): void {
    if (!sound || !this.alive || this.source) return;
    const { context, gain } = this.gain;
    this.source = new AudioBufferSourceNode(context, { buffer: sound, loop: true });
    this.source.connect(this.gain);
    this.source.start();
    hold(gain, context.currentTime).linearRampToValueAtTime(this.level, context.currentTime + FADE);
  }

  setLevel(level: number): void {
    if (level === this.level) return;
    this.level = level;
    if (!this.source) return;
    const { context, gain } = this.gain;
    hold(gain, context.currentTime).setTargetAtTime(level, context.currentTime, 0.7);
  }

  leave(): void {
    this.alive = false;
    const { context, gain } = this.gain;
    hold(gain, context.currentTime).linearRampToValueAtTime(0, context.currentTime + FADE);
    setTimeout(() => {
      this.source?.stop();
      this.gain.disconnect();
    }, 2000);
  }
}
