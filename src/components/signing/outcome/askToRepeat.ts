import { showDialog } from '@/platform/dialogs/dialogs';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import { describeEarlier } from '@/services/transactions/send/tell/outcomeTexts';

/**
 * Asks whether something that has gone through earlier should be made again. `done` says what it was, for example "sent
 * 12.50 ZUN to bob.zun".
 */
export const askToRepeat = (
  earlier: SendOutcome,
  done = 'made the same request',
  again = 'Send Again',
): Promise<boolean> =>
  new Promise((resolve) =>
    showDialog(`${again}?`, `You ${done} ${describeEarlier(earlier)}`, [
      { text: 'Cancel', style: 'cancel', onPress: () => resolve(false) },
      { text: again, onPress: () => resolve(true) },
    ]),
  );
