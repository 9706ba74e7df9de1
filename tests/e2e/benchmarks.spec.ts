import { execFile } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { promisify } from 'node:util';
import { test } from '@playwright/test';

// Nothing else runs them regularly. With a single round the results mean nothing, so they aren't compared with the goals
for (const name of readdirSync('scripts/bench')) {
  test(`the benchmark ${name} still runs`, async () => {
    test.slow();
    await promisify(execFile)('node', [`scripts/bench/${name}`], {
      env: { ...process.env, BENCH_TRIAL: '1', BUILT_APP: 'dist' },
      timeout: 240_000,
    });
  });
}
