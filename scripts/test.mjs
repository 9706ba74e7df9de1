// npm test: runs all tests. `npm test -- unit` and `npm test -- browser` run one kind, and files or folders only those:
// `npm test -- src/services/swap tests/e2e/paying/send.spec.ts`.
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join, relative, resolve } from 'node:path';
import { buildIfOutdated } from './lib/build.mjs';
import { ensureInstalled, fail, root, run, testSettings } from './lib/tools.mjs';

const args = process.argv.slice(2);
/**
 * Counts only as the first argument; anywhere else, "unit" is taken for a file.
 */
const kind = ['unit', 'browser'].find((name) => name === args[0]);
const named = kind ? args.slice(1) : args;
/**
 * Everything from the first dash on goes to the test runner: "unit src/a -t swap" gives the file
 * src/a and the options -t and swap. Files must therefore come before options.
 */
const end = named.findIndex((arg) => arg.startsWith('-'));
const files = end < 0 ? named : named.slice(0, end);
/** For example `-t` (Jest) or `-g` (Playwright) with a part of the tests' names. */
const options = end < 0 ? [] : named.slice(end);
for (const file of files) if (!existsSync(resolve(file))) fail(`There is no ${file}.`);
/**
 * The path is made absolute first, so it may be written relative to the current folder. A folder
 * above tests/e2e, such as tests, doesn't count as a journey and goes to Jest.
 */
const isJourney = (file) => relative(root, resolve(file)).startsWith(join('tests', 'e2e'));
const journeys = files.filter(isJourney);
const units = files.filter((file) => !isJourney(file));
const results = join(root, 'test-results');

await ensureInstalled();
mkdirSync(results, { recursive: true });
/** Deletes only this report, as browser tests in another terminal use the folder, too. */
function reportFile(name) {
  const file = join(results, name);
  // An old report has to go, because its existence after the run is what shows that the runner got
  // as far as writing results.
  rmSync(file, { force: true });
  return file;
}

let passed = 0;
let failed = 0;

// With files named, each kind runs only if one of them belongs to it. Without, both run unless a
// kind is given.
if (kind !== 'browser' && (units.length > 0 || files.length === 0)) {
  console.log('Running the unit and screen tests…');
  const file = reportFile('jest.json');
  const code = await run(
    'jest',
    ['--json', `--outputFile=${file}`, '--silent', ...units, ...options],
    {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: testSettings,
    },
  );
  if (!existsSync(file)) fail('The tests did not run; the lines above say why.');
  const report = JSON.parse(readFileSync(file, 'utf8'));
  passed += report.numPassedTests;
  // A suite that breaks before its tests run has no failed tests, so it is counted by itself.
  failed += report.numFailedTests + report.numRuntimeErrorTestSuites;
  // The runner can fail without a failed test. Counting one keeps the summary and the exit code
  // from showing success.
  if (code !== 0 && failed === 0) failed += 1;
}

if (kind !== 'unit' && (journeys.length > 0 || files.length === 0)) {
  console.log('Building the app for the browser journeys…');
  if (!(await buildIfOutdated('web'))) fail('The app could not be built; the lines above say why.');
  // Imported at the top, this module would be evaluated before ensureInstalled has run, and for
  // unit tests, too.
  const { findBrowser } = await import('./lib/browser.mjs');
  const browser = await findBrowser().catch((error) => fail(error.message));
  console.log(`Running the browser journeys with ${browser.path}…`);
  const file = reportFile('playwright.json');
  const env = { ...browser.env, CHROMIUM: browser.path, PLAYWRIGHT_JSON_OUTPUT_FILE: file };
  // Only set if journeys are named and none has "components" in its path; a full run doesn't set
  // it.
  if (journeys.length > 0 && !journeys.some((name) => name.includes('components')))
    env.NO_GALLERY = '1';
  const code = await run('playwright', ['test', '--reporter=line,json', ...journeys, ...options], {
    env,
  });
  if (!existsSync(file)) fail('The browser journeys did not run; the lines above say why.');
  const { stats, errors } = JSON.parse(readFileSync(file, 'utf8'));
  passed += stats.expected + stats.flaky;
  // Playwright lists errors outside of tests separately, such as a spec file that can't be loaded.
  failed += stats.unexpected + errors.length;
  if (stats.flaky > 0) console.log(`${stats.flaky} passed only after a retry`);
  // By now the count may include failed unit tests; then the whole run fails anyway and nothing is
  // added.
  if (code !== 0 && failed === 0) failed += 1;
}

console.log(`\n${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);
