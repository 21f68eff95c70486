/// <reference types="vitest/config" />
import { fileURLToPath } from 'node:url';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { browserArgs, findBrowser } from './tools/browser.mjs';
import { libraries } from './tools/serve.mjs';

/**
 * The root comes from this file's own place, so the patterns below match from whatever folder the
 * tests are started. The libraries are bundled before the run, because Vite reloads the page when
 * it finds a new one midway, which can break a running test. Chromium supplies the canvas and
 * WebGL that the tests draw with.
 */
export default defineConfig({
  root: fileURLToPath(new URL('.', import.meta.url)),
  server: { host: '127.0.0.1' },
  optimizeDeps: { include: libraries },
  test: {
    include: [
      'tovaro-3d/**/*.test.ts',
      'zezoduded-web/**/*.test.ts',
      'world/**/*.test.ts',
      'music/**/*.test.ts',
      'shell/**/*.test.ts',
    ],
    // Software draws the pictures, maybe on a busy machine. Waiting long costs nothing where a test passes.
    testTimeout: 240_000,
    hookTimeout: 240_000,
    expect: { poll: { timeout: 120_000 } },
    browser: {
      enabled: true,
      connectTimeout: 300_000,
      headless: true,
      screenshotFailures: false,
      viewport: { width: 390, height: 844 },
      provider: playwright({ launchOptions: { executablePath: findBrowser(), args: browserArgs } }),
      instances: [{ browser: 'chromium' }],
    },
  },
});
