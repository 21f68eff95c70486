// Installs what is missing. Runs on a bare Node, so it uses no package.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { findBrowser } from './browser.mjs';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Runs a command in the project; says whether it succeeded. */
export function run(command, args, options = {}) {
  const done = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
    ...options,
  });
  return done.status === 0;
}

/** Runs a program of an installed package, by its own script, so that no shell is involved. */
export function runTool(pack, name, args, options) {
  const home = join(root, 'node_modules', pack);
  const { bin } = JSON.parse(readFileSync(join(home, 'package.json'), 'utf8'));
  return run(process.execPath, [join(home, typeof bin === 'string' ? bin : bin[name]), ...args], {
    shell: false,
    ...options,
  });
}

export function fail(text) {
  console.error(text);
  process.exit(1);
}

/** The packages stand in node_modules exactly as the lock file names them. */
export function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19))
    fail(`Node 20.19 or later is needed; this is ${process.versions.node}.`);
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8');
  const stamp = join(root, 'node_modules', '.installed-lock');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return;
  console.log('Installing packages …');
  const flags = ['--no-audit', '--no-fund', '--loglevel=error'];
  if (!run('npm', ['ci', ...flags]) && !run('npm', ['install', '--no-package-lock', ...flags]))
    fail('The packages could not be installed: see npm’s message above.');
  writeFileSync(stamp, lock);
}

async function playwrightBrowser() {
  const { chromium } = await import(pathToFileURL(join(root, 'node_modules/playwright/index.mjs')).href);
  return existsSync(chromium.executablePath());
}

/** A browser for tests and pictures: one that is there, else Playwright's own, else Debian's. */
export async function installBrowser() {
  if (findBrowser() || (await playwrightBrowser())) return;
  console.log('Installing a browser …');
  if (runTool('playwright', 'playwright', ['install', 'chromium'], { timeout: 300_000 }) && (await playwrightBrowser()))
    return;
  const debian = existsSync('/etc/debian_version') && process.getuid?.() === 0;
  if (
    debian &&
    run('apt-get', ['update', '-qq']) &&
    run('apt-get', ['install', '-y', '-qq', 'chromium']) &&
    findBrowser()
  )
    return;
  fail('No browser found: install Chromium or Chrome, or name one in CHROMIUM_PATH.');
}
