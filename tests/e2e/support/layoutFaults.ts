/*
 * Measures the screen on display against fixed distances in pixels and returns a sentence for each
 * deviation. The visible back arrow leads to the header, whose parts are checked first. From there
 * it climbs to the whole screen and checks the cards and headings below the header. An empty
 * result means that nothing deviates, or that there is no back arrow to start from.
 */
import type { Page } from '@playwright/test';

/** Finds what would jump when the user goes from one screen to the next: the header's parts, and the edge of the page. */
export const findLayoutFaults = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const MARGIN = 16;
    const TITLE_SIZE = 24;
    // Tests the element's centre, so an arrow that is covered by another screen or lies outside
    // the window doesn't count.
    const isOnTop = (element: Element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    };
    const arrow = [...document.querySelectorAll('[aria-label="Go back"]')].find(isOnTop);
    if (!arrow) return []; // the first screen of a tab, or a full-screen page such as a scanner

    const faults: string[] = [];
    const expectEqual = (what: string, found: number, expected: number) => {
      // A difference of up to 1 pixel is tolerated, which allows for rounding.
      if (Math.abs(found - expected) > 1) faults.push(`${what}: ${found} instead of ${expected}`);
    };
    const header = arrow.parentElement!;
    const title = header.querySelector('h1')!;
    const titleBox = title.parentElement!.getBoundingClientRect();
    expectEqual('Left edge of the arrow', arrow.getBoundingClientRect().left, MARGIN);
    expectEqual('Top of the arrow', arrow.getBoundingClientRect().top, 12);
    expectEqual('Left edge of the title', titleBox.left, 60);
    const text = document.createRange();
    text.selectNodeContents(title);
    const size = parseFloat(getComputedStyle(title).fontSize);
    // The width that the title would have at 24 pixels. A title of 18 pixels that is 150 wide
    // would need 150 * 24 / 18 = 200. If its box is wider than that, there was no reason to shrink
    // it, and the size is reported.
    const usualWidth = (text.getBoundingClientRect().width * TITLE_SIZE) / size;
    const isOneLine = text.getClientRects().length === 1;
    if (isOneLine && usualWidth < titleBox.width)
      expectEqual('Size of the title', size, TITLE_SIZE);

    let screen = header;
    // The screen is the nearest ancestor that is at least half as high as the window.
    while (screen.clientHeight < window.innerHeight / 2) screen = screen.parentElement!;
    const { bottom } = header.getBoundingClientRect();
    for (const element of screen.querySelectorAll('*')) {
      const box = element.getBoundingClientRect();
      if (box.top < bottom || box.height === 0 || !element.checkVisibility()) continue;
      const { backgroundColor, borderTopWidth, transform } = getComputedStyle(element);
      if (!/^none|^matrix\(1, 0, 0, 1,/.test(transform)) continue; // the glow around a field
      // A card is painted or has a top border, and nearly fills the width. In a window of 390
      // pixels that means between 335.4 and 390, so a card with margins of 16 (358) is included,
      // but a full-width background isn't.
      const isCard =
        (backgroundColor !== 'rgba(0, 0, 0, 0)' || borderTopWidth !== '0px') &&
        box.width > 0.86 * window.innerWidth &&
        box.width < window.innerWidth;
      const isHeading = element.matches('h1') && box.left < 2 * MARGIN;
      const name = element.textContent.slice(0, 20);
      if (isCard || isHeading) expectEqual(`Left edge of "${name}"`, box.left, MARGIN);
      // Only a card that starts less than 32 pixels below the header is taken for the first one.
      // Those further down have other content above them.
      if (isCard && box.top < bottom + 2 * MARGIN)
        expectEqual(`Space above "${name}"`, box.top - bottom, MARGIN);
    }
    return faults;
  });
