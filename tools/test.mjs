// npm test: type check, lint and all tests. Arguments go to the test runner (a folder, a file, -t "name").
import { fail, installBrowser, installPackages, runTool } from './setup.mjs';

installPackages();
await installBrowser();
if (!runTool('typescript', 'tsc', ['--noEmit'])) fail('The type check failed.');
const { checkGuide } = await import('./guide.mjs');
checkGuide();
if (!runTool('@biomejs/biome', 'biome', ['check', '--error-on-warnings', '.']))
  fail('The linter found faults; "npm run format" mends the layout.');
if (!runTool('vitest', 'vitest', ['run', ...process.argv.slice(2)])) fail('A test failed.');
