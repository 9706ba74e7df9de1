import type { Page } from '@playwright/test';
import { writeCameraVideo } from './camera.ts';
import { endRoutes, test as base } from './wallet.ts';

export interface Phone {
  page: Page;
  /** Shows the codes to the phone's camera, in a loop. */
  showToCamera(codes: string[]): Promise<void>;
}

/** Opens the app in a browser of its own, as each browser has only one fake camera. */
export const test = base.extend<{ openPhone: () => Promise<Phone> }>({
  openPhone: async (
    { playwright, devnet, baseURL, viewport, isMobile, contextOptions, launchOptions },
    provide,
    info,
  ) => {
    const pages: Page[] = [];
    await provide(async () => {
      const file = info.outputPath(`camera-${pages.length}.y4m`);
      const showToCamera = (codes: string[]) => writeCameraVideo(file, codes);
      await showToCamera(['nothing yet']);
      const browser = await playwright.chromium.launch({
        ...launchOptions,
        args: [
          ...(launchOptions.args ?? []),
          '--use-fake-ui-for-media-stream',
          '--use-fake-device-for-media-stream',
          `--use-file-for-fake-video-capture=${file}`,
        ],
      });
      const context = await browser.newContext({
        ...contextOptions,
        baseURL,
        viewport,
        isMobile,
        permissions: ['camera'],
      });
      // The decoder for QR codes must be part of the app
      await context.route(/^https?:\/\/(?!localhost)/, (route) => route.abort());
      const page = await context.newPage();
      pages.push(page);
      await page.addInitScript((url) => {
        globalThis.ZUN_DEVNET = url;
      }, devnet.url);
      return { page, showToCamera };
    });
    for (const page of pages) {
      await endRoutes(page);
      await page.context().browser()!.close();
    }
  },
});
