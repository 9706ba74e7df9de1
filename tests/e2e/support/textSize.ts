import type { Page } from '@playwright/test';

declare global {
  var TEXT_SIZE: number | undefined;
}

/** Lets a test set the system's text size, which browsers don't provide. Requires `isMobile`. */
export async function allowTextSizes(page: Page) {
  await page.route(/\.js$/, async (route) => {
    const response = await route.fetch();
    const code = await response.text();
    const body = code.replaceAll('fontScale:1,', 'fontScale:globalThis.TEXT_SIZE??1,');
    await route.fulfill({ response, body });
  });
}

/** Simulates a phone with this width, height and text size. */
export async function resize(
  page: Page,
  [width, height, textSize]: readonly [number, number, number],
) {
  await page.evaluate((size) => {
    globalThis.TEXT_SIZE = size; // read when the window is resized
    document.body.style.setProperty('-webkit-text-size-adjust', `${100 * size}%`);
    // On phones the text size doesn't affect the tab bar
    for (const tab of document.querySelectorAll<HTMLElement>('a[role="tab"]'))
      tab.style.setProperty('-webkit-text-size-adjust', '100%');
  }, textSize);
  await page.setViewportSize({ width, height });
}
