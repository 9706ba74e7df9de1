import type { PushNotification } from './types';

const BUTTON = 'border:0;background:none;color:inherit;font:inherit;cursor:pointer;';

let removeShown: (() => void) | undefined;

function element(tag: string, style: string, ...children: (Node | string)[]): HTMLElement {
  const made = document.createElement(tag);
  made.style.cssText = style;
  made.append(...children);
  return made;
}

/** A modal dialog, such as the lock, covers all that is not in it. Gives what removes the banner. */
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
 * For browsers: what a phone's system draws, and so outside the app's tree and above its lock. It sits low,
 * clear of the app's own toast and of the tabs, and stays until it is answered or the next one comes.
 */
export function showBanner({ title = '', body = '' }: PushNotification, onTap: () => void): void {
  const texts = [element('b', 'display:block', title), body];
  const open = element('button', `${BUTTON}flex:1;padding:12px 16px;text-align:left`, ...texts);
  const dismiss = element('button', `${BUTTON}width:48px;font-size:20px`, '×');
  const banner = element(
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
  removeShown?.();
  removeShown = keepOnTop(banner);
  banner.onclick = removeShown;
}
