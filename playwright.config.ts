import { defineConfig } from '@playwright/test';
import { wideFont } from './tests/e2e/support/wideFont.ts';

const port = Number(process.env.APP_PORT ?? 8104);
const galleryPort = Number(process.env.GALLERY_PORT ?? 8105);

/** NO_GALLERY=1 saves building it, for journeys that don't look at it. */
const gallery = {
  command: 'node scripts/gallery.mjs',
  url: `http://localhost:${galleryPort}`,
  reuseExistingServer: !process.env.CI,
  timeout: 300_000, // it is built first
};

export default defineConfig({
  testDir: 'tests/e2e',
  outputDir: 'test-results/browser',
  fullyParallel: true,
  workers: process.env.CI ? 4 : undefined,
  retries: process.env.CI ? 2 : 0, // a busy machine can be too slow; a fault fails every time
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    screenshot: 'only-on-failure',
    // A finger waits for a sheet to arrive; a click on a busy machine can miss what still moves
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
      env: { ...process.env, FONTCONFIG_FILE: wideFont() },
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
    },
  },
  webServer: [
    {
      command: 'node scripts/serve.mjs',
      url: `http://localhost:${port}`,
      reuseExistingServer: !process.env.CI,
    },
    ...(process.env.NO_GALLERY ? [] : [gallery]),
  ],
});
