// npm test: everything. `npm test -- unit` or `npm test -- browser` runs one half.
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';

const only = process.argv[2];
const results = join(root, 'test-results');

await ensureInstalled();
rmSync(results, { recursive: true, force: true });
mkdirSync(results);

let passed = 0;
let failed = 0;

if (only !== 'browser') {
  console.log('Running the unit and screen tests…');
  const file = join(results, 'jest.json');
  const code = await run(
    'jest',
    ['--json', `--outputFile=${file}`, '--silent', '--testTimeout=30000'],
    {
      stdio: ['ignore', 'ignore', 'inherit'],
    },
  );
  if (!existsSync(file)) fail('The tests did not run; the lines above say why.');
  const report = JSON.parse(readFileSync(file, 'utf8'));
  passed += report.numPassedTests;
  failed += report.numFailedTests + report.numRuntimeErrorTestSuites;
  if (code !== 0 && failed === 0) failed += 1;
}

if (only !== 'unit') {
  console.log('Building the app for the browser journeys…');
  if (!process.env.KEEP_BUILD || !existsSync(join(root, 'dist/index.html'))) {
    if ((await run('node', ['scripts/build.mjs', 'web'])) !== 0) fail('No build, no journeys.');
  }
  const { findBrowser } = await import('./lib/browser.mjs');
  const browser = await findBrowser().catch((error) => fail(error.message));
  console.log(`Running the browser journeys with ${browser.path}…`);
  const file = join(results, 'playwright.json');
  const code = await run('playwright', ['test', '--reporter=line,json'], {
    env: { ...browser.env, CHROMIUM: browser.path, PLAYWRIGHT_JSON_OUTPUT_FILE: file },
  });
  if (!existsSync(file)) fail('The browser journeys did not run; the lines above say why.');
  const { stats, errors } = JSON.parse(readFileSync(file, 'utf8'));
  passed += stats.expected + stats.flaky;
  failed += stats.unexpected + errors.length;
  if (stats.flaky > 0) console.log(`${stats.flaky} passed only when tried again`);
  if (code !== 0 && failed === 0) failed += 1;
}

console.log(`\n${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);
