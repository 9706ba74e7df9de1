import type { Page } from '@playwright/test';

declare global {
  var TEXT_SIZE: number | undefined;
}

/**
 * A browser has no text size of the system's for the app to ask for. On this page it is told one, and
 * texts grow as on a phone; only mobile browsers can do that (`isMobile`).
 */
export async function allowTextSizes(page: Page) {
  await page.route(/\.js$/, async (route) => {
    const response = await route.fetch();
    const code = await response.text();
    const body = code.replaceAll('fontScale:1,', 'fontScale:globalThis.TEXT_SIZE??1,');
    await route.fulfill({ response, body });
  });
}

/** Shows the page on a phone of this width, to somebody who has set this text size. */
export async function resize(
  page: Page,
  [width, height, textSize]: readonly [number, number, number],
) {
  await page.evaluate((size) => {
    globalThis.TEXT_SIZE = size; // read when the window changes
    document.body.style.setProperty('-webkit-text-size-adjust', `${100 * size}%`);
    // On phones the tab bar does not grow either
    for (const tab of document.querySelectorAll<HTMLElement>('a[role="tab"]'))
      tab.style.setProperty('-webkit-text-size-adjust', '100%');
  }, textSize);
  await page.setViewportSize({ width, height });
}
