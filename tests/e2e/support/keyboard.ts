import type { Page } from '@playwright/test';

/** The controls that a finger can use and the Tab key never comes to. */
export async function outOfReach(page: Page): Promise<string[]> {
  const left = await page.evaluateHandle(() => {
    const roles = ['button', 'link', 'tab', 'switch', 'radio', 'checkbox'];
    const selector = ['button, input, textarea', ...roles.map((role) => `[role=${role}]`)].join();
    const top = [...document.querySelectorAll('dialog[open], [aria-modal=true]')].at(-1);
    const isUsable = (control: Element) =>
      control.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
      !control.closest('[aria-hidden=true], [inert], [aria-disabled=true], :disabled');
    const controls = new Set([...(top ?? document).querySelectorAll(selector)].filter(isUsable));
    const note = () => {
      for (const control of controls) {
        if (control.contains(document.activeElement) || !control.isConnected)
          controls.delete(control);
      }
      if (controls.size === 0) document.removeEventListener('focusin', note);
    };
    document.addEventListener('focusin', note);
    note();
    return controls;
  });
  const count = () => left.evaluate((controls) => controls.size);
  // Lists that scroll and framed pages are stops too
  for (let presses = 2 * (await count()) + 30; presses > 0 && (await count()) > 0; presses -= 5) {
    for (let i = 0; i < 5; i++) await page.keyboard.press('Tab');
  }
  return left.evaluate((controls) =>
    [...controls].map((control) => control.ariaLabel ?? control.textContent),
  );
}
