import type { Page } from '@playwright/test';

const ROLES = ['button', 'link', 'tab', 'textbox', 'switch', 'radio', 'checkbox', 'img'] as const;

/** Finds accessibility problems: missing names, low contrast, and texts that are cut off. */
export async function findAccessibilityFaults(page: Page): Promise<string[]> {
  const nameless = await Promise.all(
    ROLES.map(async (role) => {
      // Elements inside a named element need no name
      const standalone = page.locator(':not(:is(button, [role="img"], [role="progressbar"]) *)');
      const found = await page.getByRole(role, { name: /^\s*$/ }).and(standalone).all();
      return Promise.all(found.map(async (one) => `No name: ${await one.ariaSnapshot()}`));
    }),
  );
  return [...nameless.flat(), ...(await findUnreadableTexts(page))];
}

/** Finds texts with a low contrast, and those that are cut off. */
export const findUnreadableTexts = async (page: Page): Promise<string[]> =>
  page.evaluate(unreadableTexts, await takePictures(page));

/** Takes screenshots with and without texts. Repeats this if the page has changed in between. */
async function takePictures(page: Page): Promise<string[]> {
  const take = async () => (await page.screenshot({ scale: 'css' })).toString('base64');
  const icon = '[aria-hidden="true"]';
  const content = `:not(${icon}, ${icon} *), ::placeholder { color: transparent !important; transition: none !important }`;
  let picture = await take();
  for (let attempt = 0; ; attempt++) {
    const hidden = await page.addStyleTag({ content });
    const withoutText = await take();
    await hidden.evaluate((style: HTMLElement) => style.remove());
    const last = picture;
    picture = await take();
    if (picture === last || attempt === 5) return [picture, withoutText];
  }
}

/**
 * Runs in the page. Compares screenshots with and without texts to find the real background, such as a gradient or an
 * image. Where they don't differ, the text is covered.
 */
async function unreadableTexts(pictures: string[]): Promise<string[]> {
  type Color = [red: number, green: number, blue: number];

  const [seen, behind] = (await Promise.all(
    pictures.map(async (png) => {
      const answer = await fetch(`data:image/png;base64,${png}`);
      const bitmap = await createImageBitmap(await answer.blob());
      const canvas = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!;
      canvas.drawImage(bitmap, 0, 0);
      return canvas.getImageData(0, 0, bitmap.width, bitmap.height);
    }),
  )) as [ImageData, ImageData];

  /**
   * Returns the average colour behind the text, and those behind its parts, which are a few letters wide. Empty if the
   * text is not visible.
   */
  function backgroundsOf(box: DOMRect): Color[] {
    const whole = { sum: [0, 0, 0] as Color, count: 0 };
    const parts: (typeof whole)[] = [];
    for (let y = Math.max(0, Math.ceil(box.top)); y < Math.min(seen.height, box.bottom); y++) {
      for (let x = Math.max(0, Math.ceil(box.left)); x < Math.min(seen.width, box.right); x++) {
        const at = 4 * (y * seen.width + x);
        const difference = [0, 1, 2].map((i) =>
          Math.abs(seen.data[at + i]! - behind.data[at + i]!),
        );
        if (Math.max(...difference) < 16) continue;
        const [row, column] = [Math.floor((y - box.top) / 20), Math.floor((x - box.left) / 40)];
        const part = (parts[100 * row + column] ??= { sum: [0, 0, 0], count: 0 });
        for (const area of [whole, part]) {
          for (const i of [0, 1, 2]) area.sum[i]! += behind.data[at + i]!;
          area.count++;
        }
      }
    }
    return [whole, ...parts.filter(Boolean)]
      .filter(({ count }) => count > 8)
      .map(({ sum, count }) => sum.map((channel) => channel / count) as Color);
  }

  const luminance = (color: Color) => {
    const [r, g, b] = color.map((channel) => {
      const c = channel / 255;
      return c <= 0.03928 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
    }) as Color;
    return 0.2126 * r + 0.7152 * g + 0.0722 * b;
  };

  /** The contrast by WCAG 2, including the opacity of the colour and of all parent elements. */
  function contrast(element: Element, color: string, background: Color): number {
    const [r, g, b, alpha = 1] = color.match(/[\d.]+/g)!.map(Number) as [...Color, number?];
    let opacity = alpha;
    for (let ancestor: Element | null = element; ancestor; ancestor = ancestor.parentElement) {
      opacity *= Number(getComputedStyle(ancestor).opacity);
    }
    const drawn = [r, g, b].map((c, i) => c * opacity + background[i]! * (1 - opacity)) as Color;
    const [one, other] = [luminance(drawn), luminance(background)];
    return (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);
  }

  /** Whether the text is truncated, or extends beyond a parent that doesn't scroll. */
  function isCut(element: Element, box: DOMRect): boolean {
    if (element.scrollWidth > element.clientWidth + 1 && element.clientWidth > 0) return true;
    for (let at: Element | null = element; at; at = at.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(at);
      if (/auto|scroll/.test(overflowX + overflowY)) return false;
      const edge = at.getBoundingClientRect();
      if (overflowX !== 'visible' && (box.right > edge.right + 8 || box.left < edge.left - 8))
        return true;
      if (overflowY !== 'visible' && (box.bottom > edge.bottom + 4 || box.top < edge.top - 4))
        return true;
    }
    return false;
  }

  /** Whether the text is scrolled out of view, so that the screenshots show something else at its position. */
  function isScrolledAway(element: Element, box: DOMRect): boolean {
    for (let at: Element | null = element; at; at = at.parentElement) {
      if (!/auto|scroll/.test(getComputedStyle(at).overflowY)) continue;
      const edge = at.getBoundingClientRect();
      if (box.bottom > edge.bottom + 1 || box.top < edge.top - 1) return true;
    }
    return false;
  }

  const faults: string[] = [];
  const modal =
    [...document.querySelectorAll('dialog[open], [aria-modal="true"]')].at(-1) ?? document.body;
  /** Returns false if the text is not visible. */
  const check = (text: string, element: Element, box: DOMRect, ink: string): boolean => {
    if (!modal.contains(element) || isScrolledAway(element, box)) return false;
    if (element.closest('[aria-hidden="true"], [inert], [aria-disabled="true"]')) return false;
    const [ratio, ...ratios] = backgroundsOf(box).map((color) => contrast(element, ink, color));
    if (ratio === undefined) return false;
    // A shadow or a gradient may take a little of the contrast of a few letters
    const worst = Math.min(...ratios);
    if (ratio < 4.5 || worst < 4)
      faults.push(`Contrast of ${Math.min(ratio, worst).toFixed(1)}: ${text}`);
    // Names may be truncated in a row with other texts, but amounts may not
    const row = element.closest('[aria-label], button');
    const isAlone = !row || (row.ariaLabel ?? row.textContent) === text;
    const isAmount = /^[-+~]?\$?\d[\d.,]*( \S+)?$/.test(text);
    if ((isAlone || isAmount) && isCut(element, box)) faults.push(`Cut off: ${text}`);
    return true;
  };

  /** Finds short words that are split over two lines. */
  const brokenWords = (node: Node) =>
    [...node.nodeValue!.matchAll(/(?<!\S)[^\s/-]{2,12}(?!\S)/g)].flatMap(({ 0: word, index }) => {
      const range = document.createRange();
      range.setStart(node, index);
      range.setEnd(node, index + word.length);
      const lines = new Set([...range.getClientRects()].map(({ top }) => Math.round(top)));
      return lines.size > 1 ? [`Broken: ${word}`] : [];
    });

  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const element = node.parentElement!;
    if (!node.nodeValue?.trim() || !element.checkVisibility()) continue;
    const range = document.createRange();
    range.selectNodeContents(node);
    const box = range.getBoundingClientRect();
    if (check(node.nodeValue, element, box, getComputedStyle(element).color))
      faults.push(...brokenWords(node));
  }
  for (const field of document.querySelectorAll('input, textarea')) {
    const { placeholder, value } = field as HTMLInputElement;
    if (!placeholder || value) continue;
    const ink = getComputedStyle(field, '::placeholder').color;
    check(placeholder, field, field.getBoundingClientRect(), ink);
  }
  return faults;
}
