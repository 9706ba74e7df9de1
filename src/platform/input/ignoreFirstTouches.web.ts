import { FIRST_MOMENT, STRAYING } from './doubleTap';

let lastTap: { x: number; y: number } | undefined;
let cover: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
let isPressing = false;
/** Something has opened under a finger that was down already. */
let isDue = false;

function makeCover(): HTMLElement {
  const noteTap = ({ clientX, clientY }: PointerEvent) => {
    lastTap = { x: clientX, y: clientY };
    isPressing = true;
  };
  const noteEnd = () => {
    isPressing = false;
    if (isDue) placeCover();
  };
  document.addEventListener('pointerdown', noteTap, true);
  // Where a click comes, it comes right after, and belongs to what was pressed
  document.addEventListener('click', noteEnd, true);
  for (const end of ['pointerup', 'pointercancel'])
    document.addEventListener(end, () => setTimeout(noteEnd), true);
  const element = document.createElement('div');
  element.ariaHidden = 'true';
  const size = `${2 * STRAYING}px`;
  Object.assign(element.style, { position: 'fixed', width: size, height: size, zIndex: 1e9 });
  return element;
}

/** Covers the place of the last tap for a moment: something else lies there from now on. */
export function ignoreFirstTouches(): void {
  cover ??= makeCover();
  if (lastTap) queueMicrotask(placeCover); // by then a dialog that closes is gone
}

function placeCover(): void {
  isDue = isPressing;
  if (isPressing) return;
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
