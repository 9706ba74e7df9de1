import { useRef, useSyncExternalStore } from 'react';
import { TopLayer } from '@/platform/views/TopLayer.web';
import { dialogQueue } from '@/platform/dialogs/dialogQueue';
import { ignoreFirstTouches } from '@/platform/input/ignoreFirstTouches';
import { useIgnoreFirstTouches } from '@/platform/input/useIgnoreFirstTouches';
import type { DialogButton } from '@/platform/types';
import { DialogCard } from '@/components/ui/overlays/DialogCard';

/** Shows the dialogs of `showDialog`, one after another, above everything else. */
export function DialogHost() {
  const dialog = useSyncExternalStore(dialogQueue.subscribe, () => dialogQueue.visible()[0]);
  useIgnoreFirstTouches(dialog && String(dialog.id), ignoreFirstTouches);
  const card = useRef<{ focusDefault(): void }>(null);
  if (!dialog) return null;

  const close = (act?: DialogButton['onPress']) => dialogQueue.answer(dialog, () => act?.());
  const dismiss = () => {
    const { buttons, options } = dialog;
    const button = buttons.length === 1 ? buttons[0] : buttons.find((b) => b.style === 'cancel');
    if (button) close(button.onPress);
    else if (options?.cancelable) close(options.onDismiss);
  };

  return (
    <TopLayer key={dialog.id} onShow={() => card.current?.focusDefault()} onRequestClose={dismiss}>
      <DialogCard ref={card} dialog={dialog} onPress={(button) => close(button.onPress)} />
    </TopLayer>
  );
}
