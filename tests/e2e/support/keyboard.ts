/*
 * Presses Tab again and again and reports which controls never got the focus. The set of controls
 * lives in the page, where a focus listener removes those that are reached, while the test presses
 * the keys and looks at how many are left.
 */
import type { Page } from '@playwright/test';

/** Returns the visible controls that can't be reached with the Tab key. */
export async function findUnreachableControls(page: Page): Promise<string[]> {
  const unreached = await page.evaluateHandle(() => {
    const roles = ['button', 'link', 'tab', 'switch', 'radio', 'checkbox'];
    const selector = ['button, input, textarea', ...roles.map((role) => `[role=${role}]`)].join();
    // If dialogs are open, only the controls in the last one of the document count.
    const top = [...document.querySelectorAll('dialog[open], [aria-modal=true]')].at(-1);
    const isUsable = (control: Element) =>
      control.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
      !control.closest('[aria-hidden=true], [inert], [aria-disabled=true], :disabled');
    const controls = new Set([...(top ?? document).querySelectorAll(selector)].filter(isUsable));
    const removeReached = () => {
      for (const control of controls) {
        // Focus on an element inside a control counts as reaching it. Controls that have left the
        // page are dropped, as they can't be reached any more.
        if (control.contains(document.activeElement) || !control.isConnected)
          controls.delete(control);
      }
      if (controls.size === 0) document.removeEventListener('focusin', removeReached);
    };
    document.addEventListener('focusin', removeReached);
    // The element that has the focus already won't fire another event.
    removeReached();
    return controls;
  });
  const count = () => unreached.evaluate((controls) => controls.size);
  // More presses than controls, as scrollable lists and iframes also get the focus
  for (let presses = 2 * (await count()) + 30; presses > 0 && (await count()) > 0; presses -= 5) {
    // The set is checked after every 5 presses. With 10 controls there are at most 2 * 10 + 30 =
    // 50 presses, which is 10 rounds.
    for (let i = 0; i < 5; i++) await page.keyboard.press('Tab');
  }
  return unreached.evaluate((controls) =>
    [...controls].map((control) => control.ariaLabel ?? control.textContent),
  );
}
