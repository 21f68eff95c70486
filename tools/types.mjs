// Writes the types of the host interface into one file without imports, for web shells written in TypeScript.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { parseAst } from 'vite';
import { root } from './setup.mjs';

const HEAD = `/**
 * The host interface of the town: \`QuilApi\` is the page's global \`Quil\`, \`HostMessage\` what it answers. At the
 * end stands that of the page for pictures of a pet.
 */`;

/** A module's own types by name, each with its comment, and the files from which it takes others. */
function read(file) {
  const text = readFileSync(file, 'utf8');
  const types = new Map();
  const taken = new Map();
  let from = 0;
  for (const { type, start, end, declaration, specifiers, source } of parseAst(text, { lang: 'ts' }).body) {
    if (type === 'ImportDeclaration')
      for (const { imported } of specifiers) taken.set(imported.name, join(dirname(file), source.value));
    const name = declaration?.id?.name ?? text.slice(start, end).match(/^(?:type|interface) (\w+)/)?.[1];
    // The comment right above it; one further up is the file's.
    const comment = text.slice(from, start).trimEnd().split('\n\n').at(-1).trim();
    if (name)
      types.set(name, `${text.slice(from, start).endsWith('\n\n') ? '' : comment}\n${text.slice(start, end)}`.trim());
    from = end;
  }
  return { types, taken };
}

/** The text of `files` with whatever they take from others written out before it. */
function bundleTypes(...files) {
  const written = new Map();
  const take = (from, name) => {
    const { types, taken } = read(from);
    const text = types.get(name);
    if (!text || written.has(name)) return;
    written.set(name, '');
    for (const [word] of text.matchAll(/\b[A-Z]\w+/g)) take(taken.get(word) ?? from, word);
    written.set(name, text);
  };
  for (const file of files) for (const name of read(file).types.keys()) take(file, name);
  return `${[HEAD, ...written.values()].join('\n\n')}\n`;
}

/** All that `quil.d.ts` says. */
export function hostTypes() {
  const records = join(root, 'tovaro-3d/records');
  return bundleTypes(
    join(root, 'tovaro-3d/messages.ts'),
    ...readdirSync(records).map((file) => join(records, file)),
    join(root, 'zezoduded-web/messages.ts'),
  );
}
