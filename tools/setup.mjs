// Installs what is missing. Runs on a bare Node, so it uses no package.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { findBrowser } from './browser.mjs';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

function start(command, args, options) {
  return spawnSync(command, args, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32', ...options });
}

/** Runs a command in the project; says whether it succeeded. */
export function run(command, args, options = {}) {
  return start(command, args, options).status === 0;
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
  if (major < 20 || (major === 20 && minor < 19)) fail(`Node 22 or later is needed; this is ${process.versions.node}.`);
  if (major < 22) console.error(`Node ${process.versions.node} is no longer supported: install 22 or later.`);
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8');
  const stamp = join(root, 'node_modules', '.installed-lock');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return;
  console.log('Installing packages …');
  const flags = ['--no-audit', '--no-fund', '--loglevel=error'];
  const { status, stderr } = start('npm', ['ci', ...flags], {
    stdio: ['inherit', 'inherit', 'pipe'],
    encoding: 'utf8',
  });
  process.stderr.write(stderr ?? '');
  // A registry may lack a version that the lock file names. Whatever else is wrong, such as a package that is not the one
  // of the lock file, must not be installed without it.
  const lacking = status !== 0 && /\b(ETARGET|E404)\b/.test(stderr ?? '');
  if (status !== 0 && !(lacking && run('npm', ['install', '--no-package-lock', ...flags])))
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
