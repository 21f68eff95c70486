/** Which quality tier a device starts with. */

import { type Quality, RANK, stepDown } from '../core/quality.ts';

export interface GpuInfo {
  renderer: string;
  /** Largest texture side in texels, 0 when unknown. */
  maxTex: number;
  webgl2: boolean;
  /** Whether shaders can compile in parallel. */
  parallel: boolean;
}

interface GpuTier {
  q: Quality;
  why: string;
}

interface TierChoice extends GpuTier {
  gpu: GpuInfo | null;
}

/** What the platform tells about the device besides its GPU. */
interface DeviceFacts {
  cores: number;
  /** Gigabytes. */
  memory: number;
  reducedMotion: boolean;
}

function lower(a: Quality, b: Quality): Quality {
  return RANK[b] < RANK[a] ? b : a;
}

let known: GpuInfo | null | undefined;

/** The device's GPU, read once per page; null when there is no WebGL. */
export function gpuInfo(): GpuInfo | null {
  if (known === undefined) {
    try {
      known = readGpu();
    } catch {
      known = null;
    }
  }
  return known;
}

function readGpu(): GpuInfo | null {
  const canvas = document.createElement('canvas');
  const gl2 = canvas.getContext('webgl2');
  const gl = gl2 ?? canvas.getContext('webgl');
  if (!gl) return null;
  const debug = gl.getExtension('WEBGL_debug_renderer_info');
  const info = {
    renderer: String(gl.getParameter(debug ? debug.UNMASKED_RENDERER_WEBGL : gl.RENDERER) ?? ''),
    maxTex: Number(gl.getParameter(gl.MAX_TEXTURE_SIZE)) || 0,
    webgl2: gl2 !== null,
    parallel: gl.getExtension('KHR_parallel_shader_compile') !== null,
  };
  // Phones allow few contexts at a time; this one must not wait for the garbage collector.
  gl.getExtension('WEBGL_lose_context')?.loseContext();
  return info;
}

/**
 * GPU names in lower case; the first row that matches decides. Drivers add numbers of their own behind the name, and of
 * Mali's large families there are small ones with few cores.
 */
const GPUS: readonly (readonly [Quality, string, RegExp])[] = [
  ['low', 'software:', /swiftshader|llvmpipe|softpipe|software|microsoft basic/],
  [
    'high',
    'gpu:',
    /apple|nvidia|geforce|quadro|rtx|radeon (rx|pro)|intel.*(iris|arc|xe)|adreno\D*(6[4-9]|[78]\d)\d\b|mali-g(7[1-9]|[6-9]\d\d)\b(?! m[pc][1-4]\b)|immortalis|xclipse/s,
  ],
  ['medium', 'gpu:', /adreno\D*(5\d|6[0-3])\d\b|mali-g[3-9]\d|powervr.*(gm|ge|bxm|bxe)|intel|radeon/s],
  ['low', 'gpu:', /adreno\D*[34]\d\d\b|mali-t|mali-4|powervr sgx|videocore|tegra/s],
];

/** The tier a GPU is good for, and the reason as the host gets to read it. */
export function gpuTier(gpu: GpuInfo | null): GpuTier {
  if (!gpu) return { q: 'low', why: 'no_webgl' };
  // Phone emulators name their own driver first and the computer's GPU in parentheses.
  const name = /translator\s*\(([^)]*)\)/i.exec(gpu.renderer)?.[1] ?? gpu.renderer;
  const lowerName = name.toLowerCase();
  for (const [q, reason, names] of GPUS) if (names.test(lowerName)) return { q, why: reason + name };
  return { q: gpu.webgl2 && gpu.maxTex >= 8192 ? 'high' : 'medium', why: `unknown:${name}` };
}

function deviceFacts(): DeviceFacts | null {
  try {
    const { hardwareConcurrency, deviceMemory } = navigator as Navigator & { deviceMemory?: number };
    return {
      cores: hardwareConcurrency || 8,
      memory: deviceMemory || 8,
      reducedMotion: matchMedia('(prefers-reduced-motion: reduce)').matches,
    };
  } catch {
    return null;
  }
}

/** The tier to start with. `deviceScore` (0-100) is the host's own judgement of the phone. */
export function startQuality(deviceScore?: unknown): TierChoice {
  const gpu = gpuInfo();
  return { ...chooseTier(gpu, deviceFacts(), deviceScore), gpu };
}

export function chooseTier(gpu: GpuInfo | null, device: DeviceFacts | null, score?: unknown): GpuTier {
  const rated = gpuTier(gpu);
  const why = [rated.why];
  let { q } = rated;
  if (typeof score === 'number' && Number.isFinite(score)) {
    // The host saw the real phone; web views often report 4 cores and 2 GB whatever it has.
    q = score >= 70 ? 'high' : score >= 40 ? 'medium' : 'low';
    why.push(`score:${score}`);
    if (RANK[rated.q] < RANK[q] && !rated.why.startsWith('unknown')) {
      q = stepDown(q);
      why.push('gpu_down1');
    }
  } else if (device) {
    const { cores, memory } = device;
    const weak = cores <= 2 || memory <= 2;
    if (weak || (cores <= 4 && memory <= 3)) {
      q = weak ? 'low' : lower(q, 'medium');
      why.push(`cores${cores}/mem${memory}`);
    }
    if (device.reducedMotion) {
      q = lower(q, 'medium');
      why.push('reduced_motion');
    }
  }
  return { q, why: why.join(',') };
}

let hint: Quality | null = null;

/** The tier in force, told at its every change. */
export function setQualityHint(tier: Quality | null): void {
  hint = tier;
}

/** Whether to thin out: true on the low tier; before any tier is known, a cautious guess from the device. */
export function lowEnd(): boolean {
  if (hint) return hint === 'low';
  const device = deviceFacts();
  return device !== null && (device.cores <= 4 || device.memory <= 4 || device.reducedMotion);
}
