import { showDialog } from '@/platform/dialogs/dialogs';
import {
  markMissingKeysReported,
  findUnreportedMissingKeys,
} from '@/services/accounts/record/missingKeys';
import { nameWithAddress } from '@/services/network/names/accountName';

const MAX_NAMES = 5;

/** Lists the accounts whose keys are missing on this phone. Shown at each start until the user has read it. */
export async function showMissingKeysNotice(): Promise<void> {
  const accounts = await findUnreportedMissingKeys();
  if (accounts.length === 0) return;
  const names = accounts.slice(0, MAX_NAMES).map(nameWithAddress);
  if (accounts.length > MAX_NAMES) names.push(`and ${accounts.length - MAX_NAMES} more`);
  const markRead = () =>
    markMissingKeysReported(accounts).catch((error) =>
      console.warn('Failed to note a read notice:', error),
    );
  showDialog(
    'Keys Not on This Phone',
    `You can see these accounts here, but not send from them:\n\n${names.join('\n')}\n\nKeys don't move with the system's backup. Import each account with its recovery phrase, or restore a backup made in the app.\n\nDon't erase your old phone before that: it may hold the only keys.`,
    [{ text: 'OK', onPress: markRead }],
    { cancelable: false },
  );
}
