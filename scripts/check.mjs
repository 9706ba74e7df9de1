// npm run check: the fast checks for a change. `npm test` runs all tests.
import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { ensureInstalled, root, run, testSettings } from './lib/tools.mjs';

await ensureInstalled();

/** The tests in this folder or, if it has none, in the nearest one above: those of a screen are often above its parts. */
function nearestTests(folder) {
  const names = existsSync(join(root, folder)) ? readdirSync(join(root, folder)) : [];
  const tests = names.filter((name) => /\.test\.tsx?$/.test(name));
  if (tests.length > 0) return tests.map((name) => join(folder, name));
  return folder === '.' ? [] : nearestTests(dirname(folder));
}

/** The tests nearest to uncommitted changes. All tests that depend on a change would often be half of them. */
function testsOfChanges() {
  const options = ['status', '--porcelain', '--untracked-files=all', '--no-renames'];
  const lines = execFileSync('git', options, { cwd: root, encoding: 'utf8' }).trimEnd().split('\n');
  const changed = lines.map((line) => line.slice(3));
  return [...new Set(changed.flatMap((file) => nearestTests(dirname(file))))];
}

const checks = {
  Types: ['npm', ['run', '--silent', 'types']],
  Lint: ['eslint', ['.', '--max-warnings=0', '--cache', '--cache-location=.cache/eslint']],
  'Import rules': ['npm', ['run', '--silent', 'imports']],
  Format: [
    'prettier',
    ['--check', '--log-level=warn', '--cache', '--cache-location=.cache/prettier', '.'],
  ],
};
const tests = testsOfChanges();
if (tests.length > 0) {
  checks['Tests of what changed'] = [
    'jest',
    ['--silent', '--reporters=./tests/support/jest/shortReporter.js', '--runTestsByPath', ...tests],
  ];
}

const results = await Promise.all(
  Object.entries(checks).map(async ([name, [command, args]]) => {
    const failed = (await run(command, args, { env: testSettings })) !== 0;
    console.log(`${failed ? '✗' : '✓'} ${name}`);
    return failed;
  }),
);
process.exit(results.includes(true) ? 1 : 0);
