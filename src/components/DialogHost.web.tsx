import { useRef, useSyncExternalStore } from 'react';
import { Modal } from 'react-native';
import { dialogQueue } from '../platform/dialogQueue';
import { DialogCard } from './DialogCard';

/**
 * Draws the dialogs that `showDialog` queues, one after the other. While `hidden`, as behind the
 * lock screen, they wait. The toolkit's modal keeps the focus inside and gives it back afterwards.
 */
export function DialogHost({ hidden = false }: { hidden?: boolean }) {
  const dialog = useSyncExternalStore(dialogQueue.subscribe, dialogQueue.first);
  const card = useRef<{ focusDefault(): void }>(null);
  if (!dialog || hidden) return null;

  const close = (answer?: () => void) => {
    dialogQueue.remove(dialog);
    answer?.();
  };
  const dismiss = () => {
    const { buttons, options } = dialog;
    const answer = buttons.length === 1 ? buttons[0] : buttons.find((b) => b.style === 'cancel');
    if (answer) close(answer.onPress);
    else if (options?.cancelable) close(options.onDismiss);
  };

  return (
    <Modal
      key={dialog.id}
      transparent
      animationType="none"
      onShow={() => card.current?.focusDefault()}
      onRequestClose={dismiss}
    >
      <DialogCard ref={card} dialog={dialog} onPress={(button) => close(button.onPress)} />
    </Modal>
  );
}
