// Holds the guide for hosts against the published types: whoever copies an example into TypeScript sees it compile.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fail, root, runTool } from './setup.mjs';
import { hostTypes } from './types.mjs';

const folder = join(root, '.cache/guide');
const guide = readFileSync(join(root, 'docs/host-interface.md'), 'utf8');
const write = (name, text) => writeFileSync(join(folder, name), text);

function check(name, complaint) {
  const options = ['--noEmit', '--strict', '--ignoreConfig', '--target', 'es2022'];
  if (!runTool('typescript', 'tsc', [...options, join(folder, name)])) fail(complaint);
}

/**
 * Methods take records of any type. Here only their own will do, so that no misspelt field passes: the comment over a
 * method names it.
 */
function strict(types) {
  const typed = types.replace(/\/\*\* (.+) \*\/\n( +\w+\(\w+\?: )Records\)/g, (_, comment, method) => {
    const own = [...comment.matchAll(/`(\w+)`/g)].map(([, name]) => name).join(' | ');
    return `${method}Arg<${own} | (${own})[]>)`;
  });
  return typed.replaceAll(' | Records)', ')').replace(/ \| object\b(\[\])?/g, '');
}

export function checkGuide() {
  mkdirSync(folder, { recursive: true });
  const types = hostTypes();
  write('quil.d.ts', types);
  write('strict.d.ts', strict(types));

  // They are pasted one after the other.
  const chapters = guide.slice(guide.indexOf('\n## A small town to copy\n'), guide.indexOf('\n## Methods\n'));
  write(
    'examples.ts',
    `import type { CitySummary, InitSettings, QuilApi } from './strict.d.ts';
declare const Quil: Omit<QuilApi, 'init'> & { init(settings: InitSettings & CitySummary): void };
${[...chapters.matchAll(/^```js\n([\s\S]*?)^```/gm)].map(([, example]) => example).join('\n')}`,
  );
  const [, pictures] = guide.split('\n## Pictures of a pet for your app\n');
  write(
    'pictures.ts',
    `import type { BakePet, FrameReceiver } from './quil.d.ts';
declare const SPBake: BakePet;
declare const window: { SPB: FrameReceiver };
${pictures.match(/^```js\n([\s\S]*?)^```/m)[1]}`,
  );
  for (const name of ['examples.ts', 'pictures.ts'])
    check(name, 'The guide for hosts has an example that the published types refuse.');

  // Messages are shortened there, but may not name what is never sent.
  write(
    'messages.ts',
    `import type { HostMessage } from './quil.d.ts';
type Part<T> = T extends object ? { [K in keyof T]?: Part<T[K]> } : T;
export const messages: Part<HostMessage>[] = [
${[...guide.matchAll(/`(\{"type":.+?\})`/g)].map(([, message]) => message).join(',\n')}
];
`,
  );
  check('messages.ts', 'The guide for hosts shows a message that the view never sends.');
}
