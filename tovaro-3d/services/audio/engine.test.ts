/*
 * Drives the sound engine in a real browser and checks both what it reports and what would reach
 * the speaker. Before each test the global AudioContext is replaced by a metered one and the
 * engine gets a reader that serves only what the test has put into "files", so no test but the
 * last touches the network. Requests gather in "asked", messages to the host in "told" and
 * contexts in "opened"; all are emptied before the next test. Sound and state changes take time
 * and are polled for, while requests are often checked at once, which holds the engine to asking
 * within the call.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createSoundEngine, type SoundEngine, type SoundState } from './engine.ts';
import { readFile } from './files.ts';

/** Real contexts, heard through a meter in front of the speaker. */
const opened: MeteredContext[] = [];
/** How the platform holds sound back; iPhones have a word of their own. */
let blocked: '' | 'suspended' | 'interrupted' = '';
class MeteredContext extends AudioContext {
  private meter?: AnalyserNode;

  constructor(options?: AudioContextOptions) {
    super(options);
    opened.push(this);
    // Overriding the state alone would leave the real context running behind a word that says
    // otherwise, so it is really stopped as well.
    if (blocked) super.suspend();
  }

  /**
   * The first read puts an analyser in front of the real output and later reads return the same
   * one, so everything the engine connects to its destination passes the meter. It has to be
   * super.destination inside, or the getter would call itself. The cast holds as long as the
   * engine uses the result merely as a node to connect to.
   */
  override get destination(): AudioDestinationNode {
    if (!this.meter) {
      this.meter = this.createAnalyser();
      this.meter.connect(super.destination);
    }
    return this.meter as unknown as AudioDestinationNode;
  }

  override resume(): Promise<void> {
    // A held-back platform leaves the promise open instead of rejecting it, so code that waits for
    // it without a way out would hang here.
    return blocked ? new Promise(() => {}) : super.resume();
  }

  override get state(): AudioContextState {
    return blocked || super.state;
  }

  /**
   * The highest sample of the last 2048, some 43 ms at 48 kHz, and 0 as long as nothing has asked
   * for the destination. It is a glimpse and not an average, hence the polling.
   */
  level(): number {
    const wave = new Float32Array(2048);
    this.meter?.getFloatTimeDomainData(wave);
    return Math.max(...wave);
  }
}

/** A low tone as a WAV file. */
function tone(seconds = 1): ArrayBuffer {
  const [rate, header] = [8000, 44];
  const length = rate * seconds;
  const bytes = new DataView(new ArrayBuffer(header + 2 * length));
  const word = (at: number, letters: string) => {
    for (let i = 0; i < 4; i++) bytes.setUint8(at + i, letters.charCodeAt(i));
  };
  word(0, 'RIFF');
  // The size leaves out the first 8 bytes: one second is 16044 bytes in all, and 16036 is written.
  bytes.setUint32(4, bytes.byteLength - 8, true);
  word(8, 'WAVE');
  word(12, 'fmt ');
  // Two of the five words pack a pair of 16-bit fields, low half first: 0x10001 is PCM and one
  // channel, 0x100002 is 2 bytes a frame and 16 bits a sample.
  const format = [16, 0x10001, rate, 2 * rate, 0x100002];
  for (const [i, value] of format.entries()) bytes.setUint32(16 + 4 * i, value, true);
  word(36, 'data');
  bytes.setUint32(40, 2 * length, true);
  // A period of about 38 samples gives some 212 Hz, and the peak is about 0.6 of full scale, which
  // leaves room for the engine's volumes above the 0.1 that the tests wait for.
  for (let i = 0; i < length; i++) bytes.setInt16(header + 2 * i, 20_000 * Math.sin(i / 6), true);
  return bytes.buffer;
}

/**
 * Functions and not buffers, because decoding detaches the buffer it is given; a second read needs
 * a new one.
 */
let files: Record<string, () => ArrayBuffer> = {};
let asked: string[] = [];
let told: SoundState[] = [];
let engine: SoundEngine;

// Browsers play nothing before somebody has touched the page.
beforeAll(() => userEvent.click(document.body));

beforeEach(() => {
  vi.stubGlobal('AudioContext', MeteredContext);
  blocked = '';
  opened.length = 0;
  [files, asked, told] = [{}, [], []];
  engine = createSoundEngine(
    (state) => told.push(state),
    async (url) => {
      // Noted before the check, so that requests for absent files are counted too.
      asked.push(url);
      if (!files[url]) throw new Error('missing');
      return files[url]();
    },
  );
});
afterEach(() => {
  // Also runs after the test that has already disposed of the engine, so a second call has to be
  // harmless.
  engine.dispose();
  vi.unstubAllGlobals();
});

/**
 * An empty change is enough to make the engine open its context. Tests that need the meter or
 * running sound begin here; the ones about blocked sound cannot, as they would wait in vain.
 */
async function start(): Promise<MeteredContext> {
  engine.set({});
  await expect.poll(() => engine.get().state).toBe('running');
  return opened[0]!;
}

test('effects are counted, limited in number, and odd requests pass without a sound or an error', async () => {
  const context = await start();
  for (const volume of [0, -1, Number.NaN]) engine.play('coin', volume);
  // Names that every plain object inherits. They must be counted as unknown effects under keys of
  // their own, and not find a function or change a prototype.
  engine.ui('constructor');
  engine.ui('__proto__');
  expect(Object.keys(engine.get().sfx)).toEqual(['constructor', '__proto__']);
  expect(engine.get().sfx.constructor).toEqual({ ok: 0, drop: { nofn: 1 } });

  // Six of the seven sound and the last is dropped for want of a voice; click and war_clash still
  // pass, so the limit that is met here belongs to the one name.
  for (let i = 0; i < 7; i++) engine.play('coin');
  engine.ui('click');
  engine.play('war_clash');
  const { sfx } = engine.get();
  expect(sfx.coin).toEqual({ ok: 6, drop: { voices: 1 } });
  expect([sfx.click, sfx.war_clash]).toEqual([
    { ok: 1, drop: {} },
    { ok: 1, drop: {} },
  ]);
  // A busy machine may sleep through a short sound.
  await expect.poll(() => engine.ui('ship_horn') ?? context.level()).toBeGreaterThan(0.01);
  // play returns nothing, so the poll yields the count. It stays at 6 until an earlier coin has
  // ended and the next one gets its voice.
  await expect.poll(() => engine.play('coin') ?? engine.get().sfx.coin!.ok, { interval: 200 }).toBe(7);

  engine.set({ mute: true });
  engine.play('door');
  engine.set({ mute: false, music: 1.5, sfx: 'loud' });
  engine.setPaused(true);
  engine.play('door');
  expect(engine.get()).toMatchObject({ music: 1, mute: false, sfx: { door: { ok: 0, drop: { mute: 1, paused: 1 } } } });
  await expect.poll(() => engine.get().state).toBe('suspended');
  engine.setPaused(false);
  await expect.poll(() => engine.get().state).toBe('running');
  // The pause was the host's own wish, so neither it nor its end is reported back.
  expect(told).toEqual([]);
});

test('the music follows the zone; a missing file is silent and gets a new chance with another folder', async () => {
  files = { 'songs/town.m4a': tone };
  const context = await start();
  engine.setZone('market', false, false);
  engine.setZone('square', false, true);
  await expect.poll(() => asked).toEqual(['sfx-test/map.json', 'audio/town.m4a', 'audio/crowd.m4a']);
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(context.level()).toBeLessThan(0.001);

  engine.set({ base: 'songs' });
  // Only the music and the ambience of the present zone are asked for again; the table of recorded
  // effects is not.
  expect(asked.slice(3)).toEqual(['songs/town.m4a', 'songs/crowd.m4a']);
  await expect.poll(() => context.level()).toBeGreaterThan(0.1);
  engine.setZone('temple', false, false);
  await expect.poll(() => context.level()).toBeLessThan(0.001);
});

test('only what can be heard is read', async () => {
  files = { 'audio/sea.m4a': tone };
  engine.set({ mute: true });
  engine.setZone('market', false, false);
  engine.setZone('sea', false, false);
  expect(asked).toEqual([]);
  engine.set({ mute: false, sfx: 0 });
  // With effects at 0 the music alone is worth reading; the waves and the table follow once
  // effects have a volume.
  expect(asked).toEqual(['audio/sea.m4a']);
  engine.set({ sfx: 0.5 });
  expect(asked).toEqual(['audio/sea.m4a', 'audio/waves.m4a', 'sfx-test/map.json']);
  await expect.poll(() => opened[0]!.level()).toBeGreaterThan(0.1);

  engine.set({ mute: true });
  await expect.poll(() => opened[0]!.level()).toBeLessThan(0.001);
  engine.set({ mute: false });
  await expect.poll(() => opened[0]!.level()).toBeGreaterThan(0.1);
  expect(asked).toHaveLength(3);
});

test('of the music, only what plays and the last few pieces are kept', () => {
  files = Object.fromEntries(['town', 'sea', 'farm', 'mine', 'crystal'].map((name) => [`audio/${name}.m4a`, tone]));
  engine.set({ sfx: 0 });
  // Seven zones but five pieces: the second visits to sea and mine are served from what is kept.
  // By then town is the one heard longest ago, and it has to be read again.
  for (const place of ['market', 'sea', 'farm', 'mine', 'crystal', 'sea', 'mine']) engine.setZone(place, false, false);
  expect(asked).toHaveLength(5);
  engine.setZone('market', false, false);
  expect(asked.slice(5)).toEqual(['audio/town.m4a']);
});

test('after a battle the music of the town is still there', async () => {
  for (const name of [
    'farm',
    'wind_field',
    'sea',
    'waves',
    'crowd',
    'war_deploy',
    'war_start',
    'war_battle',
    'war_win',
  ])
    files[`audio/${name}.m4a`] = tone;
  await start();
  engine.setZone('farm', false, false);
  for (const place of ['docks', 'war_deploy', 'war_battle']) engine.setZone(place, false, false);
  engine.play('war_victory');
  await expect.poll(() => asked).toContain('audio/war_win.m4a');
  // The list starts anew here, so a request for the sea music after this line would mean that the
  // battle had pushed it out.
  asked = [];
  engine.endZone();
  engine.setZone('docks', false, false);
  expect(asked).not.toContain('audio/sea.m4a');
});

test('a battle that is won in silence has no music left', async () => {
  files = { 'audio/war_battle.m4a': tone };
  const context = await start();
  engine.setZone('war_battle', false, false);
  await expect.poll(() => context.level()).toBeGreaterThan(0.1);
  engine.set({ mute: true });
  engine.play('war_victory');
  engine.set({ mute: false });
  // Measured on the context's own clock, which stands still while sound is suspended; the second
  // that passes is one in which music could have come back.
  const heardAgain = context.currentTime + 1;
  await expect.poll(() => context.currentTime).toBeGreaterThan(heardAgain);
  await expect.poll(() => context.level()).toBeLessThan(0.001);
});

test('the result of a battle that the host plays in town leaves the music there', async () => {
  files = { 'audio/town.m4a': tone };
  const context = await start();
  engine.setZone('market', false, false);
  await expect.poll(() => context.level()).toBeGreaterThan(0.1);
  // In town the result may sound, or be muted as in the next lines, but it must not end the music
  // of the zone as it does in a battle.
  engine.ui('war_victory');
  engine.set({ mute: true });
  engine.ui('war_defeat');
  engine.set({ mute: false });
  const faded = context.currentTime + 2;
  await expect.poll(() => context.currentTime).toBeGreaterThan(faded);
  await expect.poll(() => context.level()).toBeGreaterThan(0.1);
});

test('a battle opens and ends with its own music, and no horn sounds into it', async () => {
  files = { 'audio/war_battle.m4a': tone };
  const context = await start();
  // Too soft for the meter, which waits for music.
  engine.play('war_horn', 0.001);
  engine.setZone('war_deploy', false, false);
  engine.setZone('war_battle', false, false);
  engine.setZone('war_battle', true, false);
  engine.play('war_horn');
  // The one that counts is the soft horn from before the battle; the second is dropped because the
  // opening music has taken its place.
  expect(engine.get().sfx.war_horn).toEqual({ ok: 1, drop: { sting: 1 } });
  await expect.poll(() => context.level()).toBeGreaterThan(0.1);
  engine.play('war_victory');
  expect(asked.filter((url) => /start|win/.test(url))).toEqual(['audio/war_start.m4a', 'audio/war_win.m4a']);
  await expect.poll(() => context.level()).toBeLessThan(0.001);
  // The same place is no reason for new music, another battle there is.
  engine.setZone('war_battle', true, false);
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(context.level()).toBeLessThan(0.001);
  engine.endZone();
  engine.setZone('war_battle', false, false);
  await expect.poll(() => context.level()).toBeGreaterThan(0.1);
});

test('the music of a result ends when the next battle opens', async () => {
  // Twenty seconds, so that the silence at the end comes from the engine stopping the piece and
  // not from the piece running out.
  files = { 'audio/war_lose.m4a': () => tone(20) };
  const context = await start();
  engine.setZone('war_battle', false, false);
  engine.play('war_defeat');
  await expect.poll(() => context.level()).toBeGreaterThan(0.1);
  engine.endZone();
  engine.setZone('war_deploy', false, false);
  await expect.poll(() => context.level()).toBeLessThan(0.001);
});

test.each(['suspended', 'interrupted'] as const)(
  'the host hears once that sound is %s, and once that a touch freed it',
  async (state) => {
    // Set before the engine opens its context, which happens in the next line and not when it is
    // created. Both words of the platform reach the host as "suspended".
    blocked = state;
    engine.set({});
    engine.play('coin');
    expect(engine.get().sfx.coin).toEqual({ ok: 0, drop: { notRunning: 1 } });
    await expect.poll(() => told).toEqual(['suspended']);
    // Lifted before the touch, since the engine's resume would otherwise get the promise that
    // never settles.
    blocked = '';
    window.dispatchEvent(new PointerEvent('pointerdown'));
    await expect.poll(() => told).toEqual(['suspended', 'running']);
  },
);

test('recorded effects take the place of made ones', async () => {
  // Only coin ends up recorded. The door points out of the folder and the last entry is no file
  // name, so neither is asked for; the clash is asked for but does not exist.
  const table = { coin: 'coin.mp3', door: '../door.mp3', war_clash: 'clash.m4a', constructor: 7 };
  files = {
    'sfx-test/map.json': () => new TextEncoder().encode(JSON.stringify(table)).buffer,
    'sfx-test/coin.mp3': tone,
  };
  await start();
  await expect.poll(() => engine.get().fileSfx).toEqual(['coin']);
  expect(asked).toEqual(['sfx-test/map.json', 'sfx-test/coin.mp3', 'sfx-test/clash.m4a']);
  engine.play('coin');
  expect(engine.get().sfx.coin!.ok).toBe(1);
});

test('after its end the engine opens no context again', async () => {
  await start();
  engine.dispose();
  // Each call from here to the touch is one that could open a context on a living engine.
  engine.set({ sfx: 1, base: 'other' });
  engine.setZone('town', false, false);
  engine.play('coin');
  engine.play('war_victory');
  engine.tick();
  engine.setPaused(false);
  window.dispatchEvent(new PointerEvent('pointerdown'));
  expect(opened.length).toBe(1);
  expect(opened[0]!.state).toBe('closed');
  expect(engine.get()).toMatchObject({ state: 'none', sfx: { coin: { drop: { noctx: 1 } } } });
});

test('a file is read from beside the page, and a missing one is an error only here', async () => {
  const page = new TextDecoder().decode(await readFile('/package.json'));
  expect(JSON.parse(page).name).toBe('tovaro-3d');
  // Here the error reaches the caller; inside the engine the same failure just leaves a sound
  // silent.
  await expect(readFile('http://127.0.0.1:1/none.m4a')).rejects.toThrow();
});
