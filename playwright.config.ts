import { defineConfig } from '@playwright/test';
import { wideFont } from './tests/e2e/support/wideFont.ts';

const port = Number(process.env.APP_PORT ?? 8104);
const galleryPort = Number(process.env.GALLERY_PORT ?? 8105);

/** NO_GALLERY=1 skips the build of the component gallery, which only components.spec.ts needs. */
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
  retries: process.env.CI ? 2 : 0, // a test may time out on a busy machine
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    baseURL: `http://localhost:${port}`,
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
  webServer: [
    {
      command: 'node scripts/serve.mjs',
      url: `http://localhost:${port}`,
      reuseExistingServer: !process.env.CI,
    },
    ...(process.env.NO_GALLERY ? [] : [gallery]),
  ],
});
