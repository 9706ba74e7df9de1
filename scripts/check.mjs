// npm run check: what a change needs to hear at once. Everything else is in `npm test`.
import { ensureInstalled, run } from './lib/tools.mjs';

await ensureInstalled();

const checks = {
  Types: ['npm', ['run', '--silent', 'types']],
  Lint: ['eslint', ['.', '--max-warnings=0', '--cache', '--cache-location=.cache/eslint']],
  'Import rules': ['npm', ['run', '--silent', 'imports']],
  'Tests of what changed': ['jest', ['--onlyChanged', '--passWithNoTests', '--silent']],
};

const results = await Promise.all(
  Object.entries(checks).map(async ([name, [command, args]]) => {
    const failed = (await run(command, args)) !== 0;
    console.log(`${failed ? '✗' : '✓'} ${name}`);
    return failed;
  }),
);
process.exit(results.includes(true) ? 1 : 0);
