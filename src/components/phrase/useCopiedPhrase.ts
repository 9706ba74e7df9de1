import { useEffect, useState } from 'react';
import { clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import { TimerSlot } from '@/utils/async/TimerSlot';

const SHOWN = 3_000;

/** Copies the phrase when asked, and tells for a moment that it did. */
export function useCopiedPhrase(mnemonic: string) {
  const [hasCopied, setHasCopied] = useState(false);
  const [timer] = useState(() => new TimerSlot());
  useEffect(() => () => timer.stop(), [timer]);

  const copy = async () => {
    try {
      await clipboard.setString(mnemonic);
    } catch {
      showDialog('Error', 'Failed to copy to clipboard');
      return;
    }
    setHasCopied(true);
    timer.start(() => setHasCopied(false), SHOWN);
    showDialog('Copied!', 'Recovery phrase copied to clipboard');
  };

  return { hasCopied, copy };
}
