import type { Browser, Page } from '@playwright/test';
import { film } from './camera.ts';
import { test as base } from './wallet.ts';

export interface Phone {
  page: Page;
  /** Shows the phone's camera these codes, one after another and then again. */
  see(codes: string[]): Promise<void>;
}

/** A second and a third app, each in a browser of its own: a browser has only one film for its camera. */
export const test = base.extend<{ openPhone: () => Promise<Phone> }>({
  openPhone: async (
    { playwright, devnet, baseURL, viewport, isMobile, contextOptions, launchOptions },
    provide,
    info,
  ) => {
    const browsers: Browser[] = [];
    await provide(async () => {
      const file = info.outputPath(`camera-${browsers.length}.y4m`);
      const see = (codes: string[]) => film(file, codes);
      await see(['nothing yet']);
      const browser = await playwright.chromium.launch({
        ...launchOptions,
        args: [
          ...(launchOptions.args ?? []),
          '--use-fake-ui-for-media-stream',
          '--use-fake-device-for-media-stream',
          `--use-file-for-fake-video-capture=${file}`,
        ],
      });
      browsers.push(browser);
      const context = await browser.newContext({
        ...contextOptions,
        baseURL,
        viewport,
        isMobile,
        permissions: ['camera'],
      });
      // What reads the codes must come with the app, not from somebody else's server
      await context.route(/^https?:\/\/(?!localhost)/, (route) => route.abort());
      const page = await context.newPage();
      await page.addInitScript((url) => {
        globalThis.ZUN_DEVNET = url;
      }, devnet.url);
      return { page, see };
    });
    for (const browser of browsers) await browser.close();
  },
});
