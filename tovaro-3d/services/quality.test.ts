/*
 * Checks how a GPU's name, the host's score and the device's facts lead to a quality tier. The
 * rating and choosing tests pass all their input in, so they give the same result on any machine.
 * The later ones ask the browser itself: one needs real WebGL 2, the other puts false values on
 * the navigator. The tier hint is shared by the whole module, so it is cleared after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { chooseTier, type GpuInfo, gpuInfo, gpuTier, lowEnd, setQualityHint, startQuality } from './quality.ts';

const gpu = (renderer: string, maxTex = 4096): GpuInfo => ({ renderer, maxTex, webgl2: true, parallel: true });

// The first matching row of patterns decides: "NVIDIA Tegra" is high through "nvidia", though a
// later row has "tegra" as low. "Mali-G71 MP2" drops to medium for its 2 cores, while "MP10" is
// not mistaken for 1. In the long Adreno 610 name, the driver's 744 must not be read as the model.
test.each([
  ['high', 'gpu:', 'Adreno (TM) 650'],
  ['high', 'gpu:', 'ANGLE (Qualcomm, Adreno (TM) 650, OpenGL ES 3.2 V@0502.0)'],
  ['medium', 'gpu:', 'Adreno (TM) 618'],
  ['medium', 'gpu:', 'Adreno (TM) 506'],
  ['low', 'gpu:', 'Adreno (TM) 308'],
  ['high', 'gpu:', 'Mali-G76 MP10'],
  ['high', 'gpu:', 'Mali-G610 MC6'],
  ['medium', 'gpu:', 'Mali-G52 MC2'],
  ['low', 'gpu:', 'Mali-T880'],
  ['low', 'gpu:', 'Mali-400 MP'],
  ['medium', 'gpu:', 'Mali-G31 MP2'],
  ['medium', 'gpu:', 'Mali-G310'],
  ['medium', 'gpu:', 'Mali-G71 MP2'],
  ['medium', 'gpu:', 'Mali-G615 MC2'],
  ['high', 'gpu:', 'Mali-G715-Immortalis MC11'],
  ['medium', 'gpu:', 'ANGLE (Qualcomm, Adreno (TM) 610, OpenGL ES 3.2 V@0512.0 Driver-512.744.0)'],
  ['medium', 'gpu:', 'PowerVR Rogue GE8320'],
  ['low', 'gpu:', 'PowerVR SGX 544MP'],
  ['high', 'gpu:', 'Intel(R) Iris(R) Xe Graphics'],
  ['high', 'gpu:', 'AMD Radeon RX 580'],
  ['medium', 'gpu:', 'Intel(R) UHD Graphics 620'],
  ['medium', 'gpu:', 'AMD Radeon(TM) Graphics'],
  ['high', 'gpu:', 'NVIDIA Tegra'],
  ['low', 'software:', 'Google SwiftShader'],
])('%s %s%s', (q, reason, name) => {
  // Names are matched in lower case, but the reason keeps the spelling of the driver.
  expect(gpuTier(gpu(name))).toEqual({ q, why: reason + name });
});

test('emulators are rated by the computer behind them, unknown GPUs by what they can do', () => {
  const translated = (name: string) => gpuTier(gpu(`Android Emulator OpenGL ES Translator (${name})`));
  expect(translated('Google SwiftShader')).toEqual({ q: 'low', why: 'software:Google SwiftShader' });
  expect(translated('Apple M1')).toEqual({ q: 'high', why: 'gpu:Apple M1' });
  // No pattern knows this name, so the texture size decides: 8192 gives high, where the default
  // 4096 would give medium.
  expect(gpuTier(gpu('Maleoon 910', 8192)).q).toBe('high');
  expect(gpuTier(null)).toEqual({ q: 'low', why: 'no_webgl' });
});

test('the start tier follows the host, else the device', () => {
  const strong = gpu('Apple GPU');
  const device = (cores: number, memory: number, reducedMotion = false) => ({ cores, memory, reducedMotion });
  // Weak in every respect, to show that a numeric score makes the device's facts count for
  // nothing.
  const phone = device(2, 2, true);
  expect(chooseTier(strong, phone, 75)).toEqual({ q: 'high', why: 'gpu:Apple GPU,score:75' });
  expect(chooseTier(gpu('Mali-G52'), phone, 75)).toEqual({ q: 'medium', why: 'gpu:Mali-G52,score:75,gpu_down1' });
  // A low GPU pulls a high score down by one step only, not to its own tier.
  expect(chooseTier(gpu('Mali-T880'), phone, 75).q).toBe('medium');
  // An unknown GPU is rated medium here, but such a guess may not pull the score down.
  expect(chooseTier(gpu('Maleoon 910'), phone, 75).q).toBe('high');
  expect([40, 39.9].map((score) => chooseTier(strong, phone, score).q)).toEqual(['medium', 'low']);

  // A score given as text is ignored, so the device decides; 3 GB alone is no reason to step down
  // while there are 8 cores.
  expect(chooseTier(strong, device(8, 3), '75').q).toBe('high');
  expect(chooseTier(strong, device(4, 3))).toEqual({ q: 'medium', why: 'gpu:Apple GPU,cores4/mem3' });
  expect(chooseTier(strong, device(4, 4)).q).toBe('high');
  expect(chooseTier(strong, device(2, 4))).toEqual({ q: 'low', why: 'gpu:Apple GPU,cores2/mem4' });
  expect(chooseTier(strong, device(8, 8, true))).toEqual({ q: 'medium', why: 'gpu:Apple GPU,reduced_motion' });
  // The limits only lower a tier: a GPU rated low is not lifted to medium by them.
  expect(chooseTier(gpu('Mali-T880'), device(4, 3, true)).q).toBe('low');
});

test('reads the real GPU once', () => {
  const info = gpuInfo();
  expect(info?.webgl2).toBe(true);
  expect(info?.maxTex).toBeGreaterThanOrEqual(2048);
  // The reason is only searched for the GPU's part, since the facts of the machine that runs the
  // test may add more.
  expect(startQuality()).toMatchObject({ gpu: info, why: expect.stringContaining(gpuTier(info).why) });
  expect(gpuInfo()).toBe(info);
});

afterEach(() => {
  vi.restoreAllMocks();
  setQualityHint(null);
});

test('low-end is a guess from the device until a tier is set', () => {
  const cores = vi.spyOn(navigator, 'hardwareConcurrency', 'get').mockReturnValue(8);
  // Configurable, or the property could not be deleted at the end; restoring the mocks does not
  // remove it.
  Object.defineProperty(navigator, 'deviceMemory', { value: 6, configurable: true });
  expect(lowEnd()).toBe(false);
  setQualityHint('low');
  expect(lowEnd()).toBe(true);
  // Two cores alone would now mean low-end, yet the tier that is set wins until it is cleared.
  cores.mockReturnValue(2);
  setQualityHint('medium');
  expect(lowEnd()).toBe(false);
  setQualityHint(null);
  expect(lowEnd()).toBe(true);
  Reflect.deleteProperty(navigator, 'deviceMemory');
});
