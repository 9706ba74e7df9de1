import type { PushNotification } from './types';

const BUTTON = 'border:0;background:none;color:inherit;font:inherit;cursor:pointer;';

let removeCurrent: (() => void) | undefined;

function createElement(tag: string, style: string, ...children: (Node | string)[]): HTMLElement {
  const created = document.createElement(tag);
  created.style.cssText = style;
  created.append(...children);
  return created;
}

/**
 * A modal dialog, such as the lock screen, covers everything outside of it, so the banner moves into the topmost
 * dialog. Returns a function that removes the banner.
 */
function keepOnTop(banner: HTMLElement): () => void {
  const place = () =>
    (document.elementFromPoint(0, 0)?.closest('dialog') ?? document.body).append(banner);
  const dialogs = new MutationObserver(place);
  dialogs.observe(document.body, { subtree: true, attributeFilter: ['open'] });
  place();
  return () => {
    dialogs.disconnect();
    banner.remove();
  };
}

/**
 * Imitates a phone's notification banner in a browser: outside of React and above the lock screen, as on a phone. It
 * leaves room for the app's toasts and tabs, and stays until it is pressed or replaced by the next one.
 */
export function showBanner({ title = '', body = '' }: PushNotification, onTap: () => void): void {
  const texts = [createElement('b', 'display:block', title), body];
  const open = createElement(
    'button',
    `${BUTTON}flex:1;padding:12px 16px;text-align:left`,
    ...texts,
  );
  const dismiss = createElement('button', `${BUTTON}width:48px;font-size:20px`, '×');
  const banner = createElement(
    'div',
    'position:fixed;right:12px;bottom:104px;z-index:2147483647;display:flex;' +
      'width:min(366px,100vw - 24px);border-radius:16px;background:#374151;color:#fff;' +
      'font:14px/20px system-ui,sans-serif;box-shadow:0 6px 24px rgba(0,0,0,.35)',
    open,
    dismiss,
  );
  banner.role = 'region';
  banner.ariaLabel = 'Notification';
  dismiss.ariaLabel = 'Dismiss notification';
  open.onclick = onTap;
  removeCurrent?.();
  removeCurrent = keepOnTop(banner);
  banner.onclick = removeCurrent;
}
