import { type KeyboardEvent, type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react';

interface TopLayerProps {
  children: ReactNode;
  /** Called when the layer is open, to focus an element in it. By default the layer itself has the focus. */
  onShow?: () => void;
  /** Called when Escape is pressed. */
  onRequestClose?: () => void;
}

/** A modal `<dialog>`: the browser shows it above everything else and makes the rest of the page inert. */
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
    return () => element?.close(); // also restores the focus
  }, []);

  /** Some browsers close the dialog on a second Escape, although `cancel` is prevented. */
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
      onKeyDownCapture={onKeyDown} // in the capture phase, as text fields stop the propagation of keys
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
