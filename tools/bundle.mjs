// Makes one finished page of a folder. Host apps open it from inside their package, straight from the file system, so
// it gets one classic deferred script, relative addresses and older syntax.
import { join } from 'node:path';
import { leanShader, missingIn, SHADERS } from './lean-shaders.mjs';
import { root } from './setup.mjs';

const classicScript = {
  name: 'classic-script',
  enforce: 'post',
  transformIndexHtml: {
    order: 'post',
    handler: (html) => html.replace(/<script type="module" crossorigin/g, '<script defer'),
  },
};

/** What three.js asks of its headsets' part, when none is worn. */
const NO_HEADSET = `class WebXRManager extends EventDispatcher {
	enabled = false;
	isPresenting = false;
	cameraAutoUpdate = false;
	getEnvironmentBlendMode() {}
	setAnimationLoop() {}
	dispose() {}
}
`;

/**
 * Parts of three.js that the pages never use, though no bundler can know it, and what stands in their place: shaders'
 * lines, saving as files, loading, tracks, morphing, shared uniforms, headsets.
 */
const UNUSED_PARTS = [
  [SHADERS, leanShader],
  [/^\ttoJSON\([^)]*\) \{\n[\s\S]*?^\t\}\n/gm, ''],
  [/^(\w*KeyframeTrack|PropertyBinding|Loader)\.[\s\S]*?;\n/gm, ''],
  [/^function (WebGLUniformsGroups|WebGLMorphtargets)\([\s\S]*?^\}\n/gm, 'class $1 {\n\tdispose() {}\n}\n'],
  [/^class WebXRManager [\s\S]*?^\}\n/m, NO_HEADSET],
];

/** The patterns that have matched nothing yet; null while nobody has asked for three.js. */
let idle = null;

const unusedParts = {
  name: 'unused-parts',
  buildStart() {
    idle = null;
  },
  transform(code, id) {
    if (!/\/three\/build\/three\.\w+\.js$/.test(id)) {
      const missing = !id.includes('/node_modules/') && missingIn(code);
      if (missing) this.error(`"${missing}" is left out of the finished pages: see tools/lean-shaders.mjs.`);
      return null;
    }
    idle ??= new Set(UNUSED_PARTS.map(([pattern]) => pattern));
    let rest = code;
    for (const [pattern, instead] of UNUSED_PARTS) {
      const before = rest;
      rest = before.replace(pattern, instead);
      if (rest !== before) idle.delete(pattern);
    }
    return { code: rest, map: null };
  },
  buildEnd(error) {
    if (!error && idle?.size > 0)
      this.error(`This three.js has nothing like ${[...idle].join(' or ')}: see tools/bundle.mjs.`);
  },
};

export async function bundle(folder, outDir) {
  const { build } = await import('vite');
  await build({
    root: join(root, folder),
    configFile: false,
    base: './',
    logLevel: 'warn',
    plugins: [unusedParts, classicScript],
    build: {
      outDir: join(root, outDir),
      emptyOutDir: true,
      target: 'chrome80',
      modulePreload: false,
      assetsInlineLimit: 0,
      // Whoever ships the pages ships the libraries in them, whose notices have to go along.
      license: { fileName: 'licenses.md' },
      chunkSizeWarningLimit: 4000,
      rollupOptions: {
        output: { format: 'iife', entryFileNames: 'main.js', assetFileNames: '[name][extname]' },
      },
    },
  });
}
