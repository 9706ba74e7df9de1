import { type KeyboardEvent, type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react';

interface TopLayerProps {
  children: ReactNode;
  /** The layer is up. Gives the focus to something in it; the layer itself has it until then. */
  onShow?: () => void;
  /** Escape was pressed. Without it nothing but unmounting closes the layer. */
  onRequestClose?: () => void;
}

/**
 * The browser's own top layer: it lies above everything, whatever its place in the page, and the rest of
 * the page can neither be clicked nor reached by keyboard or screen reader meanwhile.
 */
export function TopLayer({ children, onShow, onRequestClose }: TopLayerProps) {
  const dialog = useRef<HTMLDialogElement>(null);

  const open = useEffectEvent(() => {
    dialog.current?.showModal();
    dialog.current?.focus();
    onShow?.();
  });
  useLayoutEffect(() => {
    const element = dialog.current;
    open();
    return () => element?.close(); // the focus goes back to where it was
  }, []);

  /** Some browsers close it on a second Escape regardless. */
  const reopen = () => {
    if (dialog.current?.open === false) dialog.current.showModal();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const isOwn = (event.target as Element).closest('dialog') === dialog.current;
    if (event.key !== 'Escape' || !isOwn) return;
    event.preventDefault();
    onRequestClose?.();
  };

  return (
    <dialog
      ref={dialog}
      tabIndex={-1}
      style={fullWindow}
      onKeyDownCapture={onKeyDown} // a text field lets no key come back up
      onCancel={(event) => event.preventDefault()}
      onClose={reopen}
    >
      {children}
    </dialog>
  );
}

const fullWindow = {
  position: 'fixed',
  inset: 0,
  width: '100%',
  height: '100%',
  maxWidth: 'none',
  maxHeight: 'none',
  margin: 0,
  padding: 0,
  border: 0,
  background: 'transparent',
  outline: 'none',
  display: 'flex',
  flexDirection: 'column',
} as const;
