import { IGNORED_TOUCH_MS, DOUBLE_TAP_RADIUS } from './doubleTap';

let lastTap: { x: number; y: number } | undefined;
let cover: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
let isPressing = false;
/** New content appeared during a press, so the cover must wait for its end. */
let isCoverPending = false;

function makeCover(): HTMLElement {
  const onPointerDown = ({ clientX, clientY }: PointerEvent) => {
    lastTap = { x: clientX, y: clientY };
    isPressing = true;
  };
  const onRelease = () => {
    isPressing = false;
    if (isCoverPending) placeCover();
  };
  document.addEventListener('pointerdown', onPointerDown, true);
  // The click event follows `pointerup`, and must still reach the pressed element
  document.addEventListener('click', onRelease, true);
  for (const end of ['pointerup', 'pointercancel'])
    document.addEventListener(end, () => setTimeout(onRelease), true);
  const element = document.createElement('div');
  element.ariaHidden = 'true';
  const size = `${2 * DOUBLE_TAP_RADIUS}px`;
  Object.assign(element.style, { position: 'fixed', width: size, height: size, zIndex: 1e9 });
  return element;
}

/** Call this whenever new content appears: it covers the place of the last tap for a moment. */
export function ignoreFirstTouches(): void {
  cover ??= makeCover();
  if (lastTap) queueMicrotask(placeCover); // a dialog that closes is removed by then
}

function placeCover(): void {
  isCoverPending = isPressing;
  if (isPressing) return;
  const { x, y } = lastTap!;
  Object.assign(cover!.style, {
    left: `${x - DOUBLE_TAP_RADIUS}px`,
    top: `${y - DOUBLE_TAP_RADIUS}px`,
  });
  // An open dialog is above everything else on the page
  const top = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body;
  top.append(cover!);
  clearTimeout(timer);
  // Start the time when the new content is visible, which may take long
  requestAnimationFrame(() => {
    clearTimeout(timer);
    timer = setTimeout(() => cover!.remove(), IGNORED_TOUCH_MS);
  });
}

/** Nothing to do here: the cover receives accidental taps. */
export const isAccidentalTouch = () => false;

/** In a browser nothing is signed without a PIN. */
export const ignoreTouchesUntilRead = () => {};
export const isTouchBeforeReading = () => false;
