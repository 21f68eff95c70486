// Makes one finished page of a folder. Host apps open it from inside their package, straight from the file system, so
// it gets one classic deferred script, relative addresses and older syntax.
import { join } from 'node:path';
import { leanShaders, missingIn } from './lean-shaders.mjs';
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
 * Parts of three.js that the pages never use, though no bundler can know it: saving as files, loading, tracks, morphing,
 * shared uniforms, headsets.
 */
const unusedParts = {
  name: 'unused-parts',
  transform(code, id) {
    if (!/\/three\/build\/three\.\w+\.js$/.test(id)) {
      const missing = !id.includes('/node_modules/') && missingIn(code);
      if (missing) this.error(`"${missing}" is left out of the finished pages: see tools/lean-shaders.mjs.`);
      return null;
    }
    const rest = leanShaders(code)
      .replace(/^\ttoJSON\([^)]*\) \{\n[\s\S]*?^\t\}\n/gm, '')
      .replace(/^(\w*KeyframeTrack|PropertyBinding|Loader)\.[\s\S]*?;\n/gm, '')
      .replace(/^function (WebGLUniformsGroups|WebGLMorphtargets)\([\s\S]*?^\}\n/gm, 'class $1 {\n\tdispose() {}\n}\n')
      .replace(/^class WebXRManager [\s\S]*?^\}\n/m, NO_HEADSET);
    return { code: rest, map: null };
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
      chunkSizeWarningLimit: 4000,
      rollupOptions: {
        output: { format: 'iife', entryFileNames: 'main.js', assetFileNames: '[name][extname]' },
      },
    },
  });
}
