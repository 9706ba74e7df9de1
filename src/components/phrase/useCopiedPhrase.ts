import { useEffect, useState } from 'react';
import { copyToClipboard } from '@/platform/sharing/copyToClipboard';
import { RestartableTimer } from '@/utils/async/RestartableTimer';

const FEEDBACK_TIME = 3_000;

/** `copy` copies the phrase, and `hasCopied` is then true for a few seconds. */
export function useCopiedPhrase(mnemonic: string) {
  const [hasCopied, setHasCopied] = useState(false);
  const [timer] = useState(() => new RestartableTimer());
  useEffect(() => () => timer.stop(), [timer]);

  const copy = async () => {
    const message = 'Recovery phrase copied to clipboard';
    if (!(await copyToClipboard(mnemonic, message, { isSecret: true }))) return;
    setHasCopied(true);
    timer.start(() => setHasCopied(false), FEEDBACK_TIME);
  };

  return { hasCopied, copy };
}
