import { FIRST_MOMENT, STRAYING } from './doubleTap';

let lastTap: { x: number; y: number } | undefined;
let cover: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

function makeCover(): HTMLElement {
  const noteTap = ({ clientX, clientY }: PointerEvent) => {
    lastTap = { x: clientX, y: clientY };
  };
  document.addEventListener('pointerdown', noteTap, true);
  const element = document.createElement('div');
  element.ariaHidden = 'true';
  const size = `${2 * STRAYING}px`;
  Object.assign(element.style, { position: 'fixed', width: size, height: size, zIndex: 1e9 });
  return element;
}

/** Covers the place of the last tap for a moment: something else lies there from now on. */
export function startFirstMoment(): void {
  cover ??= makeCover();
  if (lastTap) queueMicrotask(placeCover); // by then a dialog that closes is gone
}

function placeCover(): void {
  const { x, y } = lastTap!;
  Object.assign(cover!.style, { left: `${x - STRAYING}px`, top: `${y - STRAYING}px` });
  // An open dialog lies above all the rest of the page
  const top = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body;
  top.append(cover!);
  clearTimeout(timer);
  // What takes long to draw is seen only then
  requestAnimationFrame(() => {
    clearTimeout(timer);
    timer = setTimeout(() => cover!.remove(), FIRST_MOMENT);
  });
}

/** The cover takes it. */
export const takesSecondTap = () => false;
