import type { Page } from '@playwright/test';

const ROLES = ['button', 'link', 'tab', 'textbox', 'switch', 'radio', 'checkbox', 'img'] as const;

/** What is wrong with the page for people who see badly, or not at all. */
export async function visibleFaults(page: Page): Promise<string[]> {
  const nameless = await Promise.all(
    ROLES.map(async (role) => {
      // What stands in something with a name needs none
      const alone = page.locator(':not(:is(button, [role="img"], [role="progressbar"]) *)');
      const found = await page.getByRole(role, { name: /^\s*$/ }).and(alone).all();
      return Promise.all(found.map(async (one) => `No name: ${await one.ariaSnapshot()}`));
    }),
  );
  return [...nameless.flat(), ...(await page.evaluate(unreadableTexts, await takePictures(page)))];
}

/** The page with and without its texts. Once more, if anything else changed meanwhile. */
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
 * Runs in the page. What lies behind a text is seen only in a picture without it: a gradient, a blur, an
 * image. Where the pictures don't differ, the text is covered by something else.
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

  /** The average colour behind the letters, if any of them can be seen. */
  function backgroundOf(box: DOMRect): Color | undefined {
    const sum: Color = [0, 0, 0];
    let count = 0;
    for (let y = Math.max(0, Math.ceil(box.top)); y < Math.min(seen.height, box.bottom); y++) {
      for (let x = Math.max(0, Math.ceil(box.left)); x < Math.min(seen.width, box.right); x++) {
        const at = 4 * (y * seen.width + x);
        const difference = [0, 1, 2].map((i) =>
          Math.abs(seen.data[at + i]! - behind.data[at + i]!),
        );
        if (Math.max(...difference) < 16) continue;
        for (const i of [0, 1, 2]) sum[i]! += behind.data[at + i]!;
        count++;
      }
    }
    return count > 8 ? (sum.map((channel) => channel / count) as Color) : undefined;
  }

  const luminance = (color: Color) => {
    const [r, g, b] = color.map((channel) => {
      const c = channel / 255;
      return c <= 0.03928 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
    }) as Color;
    return 0.2126 * r + 0.7152 * g + 0.0722 * b;
  };

  /** By WCAG 2, of a text as it is drawn: its colour may be translucent, and so may be what it stands in. */
  function contrast(element: Element, ink: string, background: Color): number {
    const [r, g, b, alpha = 1] = ink.match(/[\d.]+/g)!.map(Number) as [...Color, number?];
    let opacity = alpha;
    for (let at: Element | null = element; at; at = at.parentElement) {
      opacity *= Number(getComputedStyle(at).opacity);
    }
    const drawn = [r, g, b].map((c, i) => c * opacity + background[i]! * (1 - opacity)) as Color;
    const [one, other] = [luminance(drawn), luminance(background)];
    return (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);
  }

  /** Shortened to the lines that it may have, or beyond the edge of something that does not scroll. */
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

  /** Where it would stand, the pictures show another text. */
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
  /** False where the text is not seen. */
  const check = (text: string, element: Element, box: DOMRect, ink: string): boolean => {
    if (!modal.contains(element) || isScrolledAway(element, box)) return false;
    if (element.closest('[aria-hidden="true"], [inert], [aria-disabled="true"]')) return false;
    const background = backgroundOf(box);
    if (!background) return false;
    const ratio = contrast(element, ink, background);
    if (ratio < 4.5) faults.push(`Contrast of ${ratio.toFixed(1)}: ${text}`);
    // In a row that says more than this, long names are shortened to fit, but no amounts
    const row = element.closest('[aria-label], button');
    const isAlone = !row || (row.ariaLabel ?? row.textContent) === text;
    const isAmount = /^[-+~]?\$?\d[\d.,]*( \S+)?$/.test(text);
    if ((isAlone || isAmount) && isCut(element, box)) faults.push(`Cut off: ${text}`);
    return true;
  };

  /** Words that begin on one line and end on the next. Addresses and amounts with all their digits may. */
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
