import { defineConfig } from '@playwright/test';
import { wideFont } from './tests/e2e/support/wideFont.ts';

/**
 * Every run serves its own build on free ports, so it can't test that of another folder. Playwright stores the addresses
 * in `APP_URL` and `GALLERY_URL` before it loads the tests.
 */
const app = {
  command: 'node scripts/serve.mjs',
  wait: { stdout: /app is at (?<app_url>\S+)\s/ },
};

/** NO_GALLERY=1 skips the build of the component gallery, which only components.spec.ts needs. */
const gallery = {
  command: 'node scripts/gallery.mjs',
  env: { GALLERY_PORT: '0' },
  wait: { stdout: /gallery is at (?<gallery_url>\S+)\s/ },
  timeout: 300_000, // it is built first
};

export default defineConfig({
  testDir: 'tests/e2e',
  outputDir: 'test-results/browser',
  fullyParallel: true,
  workers: process.env.CI ? 4 : undefined,
  retries: process.env.CI ? 2 : 0, // a test may time out on a busy machine
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    baseURL: process.env.APP_URL,
    viewport: { width: 390, height: 844 },
    screenshot: 'only-on-failure',
    // On a busy machine a click can miss an element that is still moving
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
      env: { ...process.env, FONTCONFIG_FILE: wideFont() },
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
    },
  },
  webServer: process.env.NO_GALLERY ? [app] : [app, gallery],
});
